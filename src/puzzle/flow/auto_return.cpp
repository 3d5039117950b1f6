#include "engine/tween/tween.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"

/// A point that got caught on another band goes home by itself after a while, and frees that band again.
namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::AutoRubberReturn {

using Engine::Ease, Engine::Sequence, Engine::TweenTo;
using Rubber::Point::Flags;

struct Settings {
  float undoCooldown = 1;                              // seconds that it hangs
  float PathLength = 0, Tension = 20, Frequency = 10;  // how its band trembles on the way
  FIELDS(undoCooldown, PathLength, Tension, Frequency)
};

struct UndoHistoryItem {
  int PointId;
  float Timer = 0;
};

class Processor final : public Loop {
  const Level::IProcessor& Board() const { return *Puzzle().gameplay->level; }

  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    RunTick(Phase::PostLateUpdate);
    co_return;
  }
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([this] { return !LevelExtensions::HasActiveAnimatedRubbers(Board()); }, t);
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    StopTick();
    _history.clear();
    co_return;
  }

  void OnTick(float deltaTime) override {
    RefreshHistory();
    for (auto& item : _history) item.Timer += deltaTime;
    for (std::size_t i = _history.size(); i-- > 0;)
      if (_history[i].Timer >= settings->undoCooldown) Undo(i);
  }

  static bool Hangs(const Rubber::Point::IProcessor& point) {
    return point.Has(Flags::Stuck) && !point.Has(Flags::Busy);
  }

  void RefreshHistory() {
    std::erase_if(_history,
                  [this](auto& item) { return !Hangs(LevelExtensions::FindPoint(Board(), item.PointId)); });
    for (auto& rubber : Board().rubbers)
      for (auto& point : rubber->path->Points())
        if (point->IsActive() && Hangs(*point) &&
            std::ranges::find(_history, point->GetID(), &UndoHistoryItem::PointId) == _history.end())
          _history.push_back({point->GetID()});
  }

  void Undo(std::size_t index) {
    Ref point = LevelExtensions::FindPoint(Board(), _history[index].PointId);
    _history.erase(_history.begin() + static_cast<std::ptrdiff_t>(index));
    auto& connector = Pin::FindConnector(LevelExtensions::FindPin(Board(), *point), *point);
    if (!point || connector.point != *point) return;
    point->Set(Flags::Busy, true);
    auto move = TweenTo([=] { return point->Position(); }, [=](Vector3 place) { point->SetPosition(place); },
                        connector.Position(), 0.1f);
    auto bend = TweenTo([=] { return point->RadiusIndex(); },
                        [=](float index) { point->SetRadiusIndex(index); }, 1, 0.1f);
    Sequence::New()
        .Append(move.SetEase(Ease::InSine))
        .Join(bend.SetEase(Ease::InSine))
        .OnComplete([=] {
          point->Set(Flags::Busy, false);
          point->Set(Flags::Stuck, false);
        })
        .SetTarget(*point);
    LevelExtensions::FindRubber(Board(), *point)
        .animator->vibration->Play({}, settings->PathLength, settings->Tension, settings->Frequency);
  }

  Asset<Settings> settings;
  FIELDS(settings)

  std::vector<UndoHistoryItem> _history;  // those that hang, in the order in which they got caught
};

static const NamedComponent<Processor> loop("Puzzle.AutoReturn");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::AutoRubberReturn
