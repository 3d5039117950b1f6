/*
 * Lets the player spin for one prize on top of a won level's gems. Show takes up the stored spin
 * or draws a new one and sets the wheel to it; Earn turns the wheel, adds the prize to the gems
 * and waits for the button. Both work on _state, which goes to the Saver before and after the
 * turn. Earn needs the slots that Show has set up.
 */
#include "puzzle/hud/hud.h"
#include "rewards/distributors.h"
#include "rewards/give.h"
#include "rewards/win/win.h"
#include "services/progress/wardrobe.h"

namespace Vadirivu::Win::Boost {

/// A turn of the wheel. Its prize is chosen before, and waits for the player if the game is closed during the
/// film.
class Wheel final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { rewards->Init(); }

  void Show(const CancellationToken& until) override {
    auto& wheel = Turning();
    if (Saver().Has<std::string>(SaverKeys::PuzzleFortuneWheelSequenceState)) {
      ToolKit::Deserialize(_state, Saver(), SaverKeys::PuzzleFortuneWheelSequenceState);
      // The player has got that skin elsewhere since, or it is one of another version.
      auto& prize = _state.Reward;
      if (prize.Type == RouletteRewardType::RubberSkin &&
          !Wardrobe::CanWin(prize.Rubber.Collection, prize.Rubber.SkinID)) {
        rewards->FindReward(_state);
        Save();
      }
    } else {
      _state.Reset();
      rewards->FindReward(_state);
      Save();
    }
    wheel.SetupSlots(rewards->GetRewardSlots(_state));
    wheel.SetupStopSpinSlotIndex(_state.RewardIndex);
    ShowUntil(wheel, until);
  }
  // True from the moment the wheel starts, not when it stops, so a spin cut short by closing the
  // game still counts.
  bool IsEarned() const override { return _state.IsAlreadySpinned; }

  Task<int> Earn(int gems, CancellationToken token) override {
    auto& screen = Data().screen;
    if (_state.IsAlreadySpinned) {
      Turning().SpinImmediately();
    } else {
      // Saved before the wheel moves: if the game closes during the spin, the restored state leads
      // to SpinImmediately and not to a second spin.
      _state.IsRolling = _state.IsAlreadySpinned = true;
      Save();
      Turning().Spin();
      co_await WaitUntil([this] { return !Turning().IsRolling(); }, token);
      _state.IsRolling = false;
      Save();
    }
    screen.PlaySidesConfettiParticles();
    auto reward = _state.Reward;
    // With 40 gems, a Gems prize of 25 makes 65 and a Mult of 3 makes 120; a skin leaves 40.
    if (reward.Type == RouletteRewardType::Gems) gems += reward.Gems;
    if (reward.Type == RouletteRewardType::Mult) gems *= reward.Mult;
    screen.Gems->SetupStart(gems);
    if (reward.Type == RouletteRewardType::RubberSkin) {  // he sees the band before he wears it
      Sprocklet::UI::Dress(*screen.Rubber, reward.Rubber.Collection, reward.Rubber.SkinID);
      Turning().Hide();
      ShowUntil(*screen.RubberContainer, token);
    }
    screen.ShowGetButton();
    token.OnCancel([&screen] { screen.HideGetButton(); });
    co_await UIHelper::AsyncWaitForClick(token, *screen.GetButton);
    int level = VodavaVozazu::Puzzle().info->CurrentLevelNumber;
    OmbKitWrapper::TrackLevelStep(level, collected);
    OmbKitWrapper::TrackEvent(collected);
    screen.HideGetButton();

    // Given only after the click, while the stored state still holds the prize; Forget comes after
    // it.
    if (reward.Type == RouletteRewardType::RubberSkin)
      Sprocklet::Give({RubberChestRewardType::RubberSkin, 0, reward.Rubber.Collection, reward.Rubber.SkinID},
                      "");
    ++_state.SpinNumber;
    Forget();
    co_return gems;
  }
  void Decline() override { Forget(); }

  void Save() {
    ToolKit::Serialize(_state, Saver(), SaverKeys::PuzzleFortuneWheelSequenceState);
    Saver().Save();
  }
  // Doesn't call Saver().Save(): the cleared state is to be saved together with the payment.
  void Forget() { ToolKit::Clear(_state, Saver(), SaverKeys::PuzzleFortuneWheelSequenceState); }
  FortuneWheel& Turning() const { return *Data().screen.FortuneWheel; }

  Ref<VodavaVozazu::Distributor::FortuneWheelReward::IProcessor> rewards;
  ToolKit::EventKey collected;
  FIELDS(rewards, collected)

  FortuneWheelSequenceState _state;
};
static const NamedComponent<Wheel> wheel("Win.Wheel");

}  // namespace Vadirivu::Win::Boost
