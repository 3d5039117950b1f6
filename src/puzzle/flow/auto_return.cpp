#include "puzzle/flow/stuck_points.h"
#include "puzzle/level/game.h"

/// A point that got caught on another band goes home by itself after a while, and frees that band again.
namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::AutoRubberReturn {

struct Settings {
  float undoCooldown = 1;                              // how many seconds it hangs
  float PathLength = 0, Tension = 20, Frequency = 10;  // how its band trembles on the way
  FIELDS(undoCooldown, PathLength, Tension, Frequency)
};

class Processor final : public Loop {
  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    RunTick(Phase::PostLateUpdate);
    co_return;
  }
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return !LevelExtensions::HasActiveAnimatedRubbers(Board()); }, t);
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    StopTick();
    _stuck.clear();
    co_return;
  }

  void OnTick(float deltaTime) override {
    _stuck.Refresh(Board(), ReturnBlock::IsAny() ? 0 : deltaTime);
    for (std::size_t i = _stuck.size(); i-- > 0;)
      if (_stuck[i].seconds >= settings->undoCooldown) Undo(i);
  }

  void Undo(std::size_t index) {
    Ref point = LevelExtensions::FindPoint(Board(), _stuck[index].pointId);
    _stuck.erase(_stuck.begin() + static_cast<std::ptrdiff_t>(index));
    if (ReturnToPin(Board(), *point))
      LevelExtensions::FindRubber(Board(), *point)
          .animator->vibration->Play({}, settings->PathLength, settings->Tension, settings->Frequency);
  }

  Asset<Settings> settings;
  FIELDS(settings)

  StuckPoints _stuck;
};

static const NamedComponent<Processor> loop("Puzzle.AutoReturn");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::AutoRubberReturn
