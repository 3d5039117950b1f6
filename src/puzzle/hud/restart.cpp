#include "puzzle/hud/hud.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/splash/splash.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// A level can't be lost, but a player may want to begin anew: the button comes with the first band that gets
/// caught, and goes with the last touch. A run that fails starts the level again.
class OfferRestart final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (IsLevel(LevelFlags::Tutorial)) co_return;
    WaitForButton(t).Forget();
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
  }

  Task<> WaitForButton(CancellationToken t) {
    _isWasted = LevelExtensions::AnyEmptyRubber(Board());
    if (alsoCovered)
      for (auto& band : Board().rubbers)
        for (auto& point : band->path->Points())
          point->Collapsed.Subscribe(
              t, [this, &point = *point] { _isWasted |= point.Has(Rubber::Point::Flags::PathCovered); });
    co_await WaitUntil([this] { return _isWasted || LevelExtensions::AnyFail(Board()); }, t);
    ShowUntil(*Hud().RestartBtn, t);
    co_await Hud().RestartBtn->AsyncWaitForClick(t);
    Track();
    Counters().splashView->ShowImmediately();  // the next run takes it away
    Fail();
  }
  bool alsoCovered = false;  // after a touch on a band on which others lie
  FIELDS(alsoCovered)
  bool _isWasted = false;

  static void Track() {
    auto& info = *Puzzle().info;
    if (info.IsChallengeOpened()) {
      OmbKitWrapper::TrackRestartChallenge(info.ChallengeID, info.ChallengeNumber);
    } else {
      OmbKitWrapper::TrackRestartLevel(info.CurrentLevelNumber);
    }
  }
};
static const NamedComponent<OfferRestart> offerRestart("Hud.Restart");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
