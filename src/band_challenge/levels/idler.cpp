/*
 * Makes the dish rock once the points of the bands have stayed unchanged for longer than Delay. A
 * loaded level starts the watch: it subscribes to the points for as long as _level lasts, and
 * ticks to compare the time. A change sets the clock back through Rest, which also stops the
 * rocking. Unloading, deactivation or a board without active bands ends the watch until the next
 * load.
 */
#include "band_challenge/game/game.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/variants/ab_splitter.h"
#include "shell/game.h"

namespace Vadirivu::RubberChallenge::Levels {

/// The dish beside a board rocks when the player has done nothing for a while, until he goes on.
class StackIdler final : public ActivatableProcessorBase<Sprocklet::Game::Bridge::IProcessor> {
  bool GetBaseActiveState() const override { return true; }
  void OnActivate() override {
    auto& loader = *VodavaVozazu::Puzzle().gameplay->loader;
    loader.Loaded.Subscribe(ActivatableToken(), [this](int) { Watch(); });
    loader.Unloaded.Subscribe(ActivatableToken(), [this] { End(); });
  }
  void OnDeactivate() override { End(); }

  void Watch() {
    if (!AB.Validate()) return;
    _level.Restart();
    for (auto& band : VodavaVozazu::Board().rubbers)
      for (auto& point : band->path->Points())
        for (auto* changed : {&point->Changed, &point->Collapsed})
          changed->Subscribe(_level.Token(), [this] { Rest(); });
    Rest();
    RunTick(Phase::PostLateUpdate);
  }
  void End() {
    StopTick();
    _level.Cancel();
    Rest();
  }
  /// From now on he does nothing.
  void Rest() {
    _since = Engine::FrameLoop::Get().Now();
    // Rest also runs when nothing rocks, so the flag lets StopIdle through just once for each
    // StartIdle.
    if (std::exchange(_isPlaying, false)) Dish().StopIdle();
  }
  void OnTick(float) override {
    if (!VodavaVozazu::LevelExtensions::HasActiveRubbers(VodavaVozazu::Board())) return End();
    // The clock runs on while the dish is inactive: if it appears after 7 quiet seconds with a
    // Delay of 5, it rocks at the next tick.
    if (_isPlaying || Engine::FrameLoop::Get().Now() - _since <= Delay || !Dish().IsActive()) return;
    Dish().StartIdle();
    _isPlaying = true;
  }

  static Stack& Dish() { return *Challenge().gameplay->stack; }

  ABValidator AB;
  float Delay = 5;
  FIELDS(AB, Delay)

  CancellationSource _level{Token()};
  double _since = 0;
  bool _isPlaying = false;
};
static const NamedComponent<StackIdler> stackIdler("Bridge.StackIdler");

}  // namespace Vadirivu::RubberChallenge::Levels
