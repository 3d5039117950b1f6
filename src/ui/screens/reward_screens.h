#pragma once

#include "ui/hud/menu_buttons.h"
#include "ui/widgets/chests.h"
#include "ui/widgets/counters.h"

// Screens that hand something over:
//
//   auto& screen = UIMain::Get().GetWindow<RankUpScreen>();
//   screen.SetRankData(picture, "Band master", 10);
//   co_await AsyncWaitForCompletion(screen.Show(), t);
//   screen.AnimateShowRank();
//   co_await screen.ClaimButton->AsyncWaitForClick(t);
//   Purse::Add(Currency::Gems, 10);
//   co_await screen.AnimateMoveGems(10, t);

namespace Vadirivu {

class RankUpScreen : public ScreenView {
 public:
  void SetRankData(const Engine::Sprite& picture, const std::string& name, int reward);
  /// Emblem, name, gems and button pop in.
  Engine::Tween AnimateShowRank();
  /// Shows gems that are already paid.
  Task<> AnimateMoveGems(int count, CancellationToken token);
  Task<> PlayCollectGemDelayed(float delay, CancellationToken token);

  Ref<ButtonView> ClaimButton;
  FIELDS_OF(ScreenView, gemCounter, gemsTransporter, ClaimButton, rankRect, rankImage, rankName, rankText)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;

 private:
  void Shrink() const;
  Task<> MoveGem(float delay, CancellationToken token);

  Ref<UniversalCounter> gemCounter;
  Ref<GemsTransporter> gemsTransporter;
  Ref<Transform> rankRect, rankName;  // what pops in
  Ref<Engine::Image> rankImage;
  Ref<Engine::Label> rankText;
  Engine::OwnedTween _show{Token()};
};

/// What a chest held: one thing in the middle, or two side by side.
class ChestRewardScreen : public ScreenView {
 public:
  /// The code that fills them puts its own kind of view on them.
  Ref<View> ChestRewardCenter, ChestRewardLeft, ChestRewardRight;
  Ref<BonusChestView> ChestView;
  Ref<Vadirivu::GemsTransporter> GemsTransporter;
  Ref<ButtonView> getButton;
  void ShowGetButton() const;
  void HideGetButton() const;
  FIELDS_OF(ScreenView, ChestRewardCenter, ChestRewardLeft, ChestRewardRight, ChestView, GemsTransporter,
            getButton)

 protected:
  void OnInit() override;
};

}  // namespace Vadirivu
