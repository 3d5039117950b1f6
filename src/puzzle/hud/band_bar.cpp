#include "puzzle/hud/hud.h"
#include "services/progress/won_level.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// A bar fills with the bands that are collected, each in its colour. It remembers its progress when the game
/// is closed.
class CountBands final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    _collected = Saver().Deserialize<int>(SaverKeys::RubbersCollectedOnLevel);
    Begin(t);
    Puzzle().gameplay->loader->Loaded.Subscribe(t, [this, t](int) { Begin(t); });
    ShowUntil(Bar(), t);
    co_await WaitForLastBand(t);
    co_await Delay(0.6f, t);  // it is seen full
  }
  /// Not when the program is closed: then the next run goes on from there.
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    _listening.Cancel();
    SetCollected(0);
    co_return;
  }

  void Begin(const CancellationToken& t) {
    _listening.Restart();
    if (t.IsCancelled()) return;
    _all = static_cast<int>(Board().rubbers.size());
    if (std::ranges::all_of(Board().rubbers, [](auto& band) { return band->HasActivePoints(); }))
      _collected = 0;                              // an update may have brought a new board
    if (WonLevel::IsPending()) _collected = _all;  // the game was closed behind the win
    CountAll();
    Bar().SetValueImmediately(Progress());
    Bar().SetQuickFillProgress(Progress());
    for (auto& rubber : Board().rubbers)
      rubber->provider->Collected.Subscribe(
          _listening.Token(), [this, rubber](auto, int count, const auto&) { OnCollected(*rubber, count); });
  }

  /// Gates make several of one, or take some away.
  void OnCollected(const Rubber::IProcessor& rubber, int count) {
    SetCollected(std::max(_collected + count, 0));
    CountAll();
    Bar().SetQuickFillProgress(Progress());
    Bar().AnimateColor(rubber.view->material->MainColor().Value(), 0.5f, Engine::Ease::InOutSine, 0.3f);
    Bar().SetValue(Progress(), 0.4f, Engine::Ease::OutSine);
    Bar().DisableAttention();
    Bar().EnableAttention(1);
  }

  /// With what gates have added, so that the bar is never full before the last band.
  void CountAll() {
    auto isLeft = [](auto& rubber) {
      return !rubber->path->Points().empty() && !rubber->provider->IsCollected();
    };
    if (_all > 0)
      _all = std::max(_all, _collected + static_cast<int>(std::ranges::count_if(Board().rubbers, isLeft)));
    Bar().SetMultiplier(static_cast<float>(_all));
  }

  void SetCollected(int count) {
    _collected = count;
    Saver().Serialize(count, SaverKeys::RubbersCollectedOnLevel);
  }
  float Progress() const {
    return _all > 0 ? std::clamp(static_cast<float>(_collected) / static_cast<float>(_all), 0.f, 1.f) : 0;
  }

  static RubbersCounterProgressBar& Bar() { return *Hud().RubbersCounterProgressBar; }

  int _collected = 0, _all = 0;
  CancellationSource _listening{Token()};
};
static const NamedComponent<CountBands> countBands("Hud.CountBands");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
