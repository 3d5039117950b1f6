#pragma once

#include "engine/render/particles.h"
#include "rewards/best_reward.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/chests.h"

// Nine chests, and a key for some of them. One holds the best there is: it comes when so many others are
// open.

namespace Vadirivu::Tornquil::UIRefactor::ChestsRoomScreen {

/// A chest to choose. What it held turns up over it.
class ChestRewardView : public ClickableView {
 public:
  bool IsOpened() const { return _opened; }
  bool CanOpen() const { return gemsReward && !_opened; }
  void ResetView();
  void SetupGemReward(int count, bool isImmediate = false);
  void SetupSkinReward(CollectionType collection, int skinId, bool isImmediate = false);
  void BounceAnimation();

  FIELDS_OF(ClickableView, gemsCount, gemsReward, skinReward, skinIcon, preview, varnsAnimation,
            onClickAnimator)

 protected:
  void OnInit() override;
  void OnPointerDown() override;
  void OnPointerUp() override;

 private:
  void Open(ToolKit::SequenceAnimator& reward, bool isImmediate);

  Ref<Engine::Label> gemsCount;
  Ref<ToolKit::SequenceAnimator> gemsReward, skinReward;  // one of them is active in an open chest
  // The skin as a picture or on a band.
  Engine::OptionalRef<Engine::Image> skinIcon;
  Ref<VodavaVozazu::Rubber::View::IProcessor> preview;
  Engine::OptionalRef<Engine::ParticleSystem> varnsAnimation;
  Engine::OptionalRef<ColorChangeAnimator> onClickAnimator;
  bool _opened = false;
  Engine::OwnedTween _bounce{Token()};
};

class ChestRoomKeys : public View {
 public:
  void SetupStartKeys(int count);
  /// False when there is none left.
  bool GetKey();
  bool IsKeysAvailable() const { return _availableKeys > 0; }

  FIELDS_OF(View, keys)

 private:
  std::vector<Ref<ChestKey>> keys;
  int _availableKeys = 0;
};

class ChestsRewardsView : public View {
 public:
  Ref<BestRewardView> BestRewardPreview;
  std::vector<Ref<ChestRewardView>> RewardViews;

  void SetupBestReward(const RubberChestRewardState& reward);
  /// How many chests are opened before the best reward comes.
  void SetupAttempts(int passed, int forBest, bool isBestDropped);
  void SetupGemRewards(std::vector<int> amounts) { _gemRewards = std::move(amounts); }
  bool IsBestDropped() const { return _isBestDropped; }
  /// What can't be opened, for want of a picture or of the keys, must keep nobody here.
  bool AllChestsOpened() const {
    return !keys || std::ranges::none_of(RewardViews, [](auto& view) { return view && view->CanOpen(); });
  }

  void StartItemsIdleAnimation();
  void StopItemsIdleAnimation() { _idle.Cancel(); }

  /// Raised when a chest shows what it held, before its key is used up.
  Signal<ChestRewardView&, const RubberChestRewardState&> OnReward;
  Signal<> OnRunOutOfKeys, OnAllOpened;

  FIELDS_OF(View, BestRewardPreview, RewardViews, keys, hidden, found)

 protected:
  void OnInit() override;

 private:
  static constexpr auto deref = [](auto& ref) -> auto& { return *ref; };
  void Open(ChestRewardView& chest);
  RubberChestRewardState TakeReward();
  void SetBestDropped(bool isDropped);
  Task<> Bounce(CancellationToken token);

  Ref<ChestRoomKeys> keys;
  Ref<SceneObject> hidden, found;  // signs at the best reward
  RubberChestRewardState _best;
  std::vector<int> _gemRewards;
  int _passedAttempts = 0, _attemptsForBest = 0;
  bool _isBestDropped = false;
  CancellationSource _idle{Token()};
};

class ChestsRoom : public ScreenView {
 public:
  Ref<ChestsRewardsView> RewardsView;
  Ref<ChestRoomKeys> Keys;  // those that the chests take
  Ref<AdsButton> GetKeysBtn;
  Ref<ButtonView> SkipBtn, CompleteBtn;
  Ref<SceneObject> SkinLevelText;
  FIELDS_OF(ScreenView, RewardsView, Keys, GetKeysBtn, SkipBtn, CompleteBtn, SkinLevelText)
};

}  // namespace Vadirivu::Tornquil::UIRefactor::ChestsRoomScreen

namespace Vadirivu::VodavaVozazu::UI {
using ChestRoomSplitter = ScreenSplitter<Tornquil::UIRefactor::ChestsRoomScreen::ChestsRoom>;
}
