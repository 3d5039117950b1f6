#include "puzzle/hud/hud.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/byte_record.h"
#include "toolkit/date_time.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Gems for nothing, every few hours.
class OfferGift final : public Loop {
  struct State {
    DateTime timerEndTime;
    GiftButtonState BtnState{};
    void Reset() { timerEndTime = {}; }
    FIELDS(timerEndTime, BtnState)
  };

  Task<> Run(AsyncTokenEXT t) override {
    ToolKit::Deserialize(_state, Saver(), SaverKeys::GiftBtnState);
    auto& config = Config();
    using enum GiftButtonState;
    if (Puzzle().info->CurrentLevelNumber <= config.GiftButtonUnlockLevelNumber) {
      Set(InactiveLevel);
    } else if (_state.BtnState == InactiveLevel) {
      Set(Active);
    } else {
      Set(_state.BtnState == Active ? Active : InactiveTime);  // a damaged one, too: then the clock decides
    }
    Saver().Save();
    Button().SetLevel(config.GiftButtonUnlockLevelNumber + 1);  // as whoever stands there finds it open
    ShowUntilCovered(Button(), t);
    t.OnCancel([] { Hud().GemsTransporter->Reset(); });
    while (_state.BtnState != InactiveLevel) co_await (_state.BtnState == Active ? Give(t) : Wait(t));
    co_await Forever(t);
  }

  Task<> Give(CancellationToken t) {
    co_await Button().AsyncWaitForClick(t);
    _state.timerEndTime = DateTime::Now() + Config().GiftButtonUnlockTime * DateTime::Hour;
    Set(GiftButtonState::InactiveTime);
    int gems = Config().GiftButtonReward;
    auto& transporter = *Hud().GemsTransporter;
    transporter.StartPoint().SetPosition(Button().Rect->Center());
    // Its save keeps the new state, too.
    Helpers::RewardsHelper::GemsHelper(transporter, income)
        .AsyncAddGems(gems, std::min(gems, 50), 0.05f, t)
        .Forget();
  }

  Task<> Wait(CancellationToken t) {
    for (;;) {
      auto left = _state.timerEndTime - DateTime::Now();
      // Much more than all of it: the clock was wrong when it began, and not only set right by some seconds.
      if (left < 0 || left > Config().GiftButtonUnlockTime * DateTime::Hour + DateTime::Minute) {
        Set(GiftButtonState::Active);
        Saver().Save();
        co_return;
      }
      Button().SetTime(TimeSpan(static_cast<double>(left) / DateTime::Second));
      co_await Delay(1, t);
    }
  }

  void Set(GiftButtonState state) {
    _state.BtnState = state;
    ToolKit::Serialize(_state, Saver(), SaverKeys::GiftBtnState);
    Button().SetupState(state);
  }

  static GiftButtonView& Button() { return *Hud().GiftButton; }

  ToolKit::SoftCurrencyKey income;
  FIELDS(income)
  State _state;
};
static const NamedComponent<OfferGift> offerGift("Map.Gift");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
