/*
 * Gives a chest screen its view: references to parts, with no flow of their own, which whoever
 * opens the screen drives. Each part stands twice, as a member and in FIELDS_OF, so both change
 * together.
 */
#pragma once

#include "engine/render/particles.h"
#include "rewards/best_reward.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/chests.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Tornquil::UIRefactor::ChestSequenceScreen {

/// Chests one after the other, and what the best of them may hold.
class ChestSequence : public ScreenView {
 public:
  Engine::OptionalRef<Engine::ParticleSystem> backgroundParticles;
  Ref<BestRewardView> ChestReward, BestReward;
  Ref<BonusChestView> ChestView;
  Ref<AdsButton> RewardBtn;
  Ref<ButtonView> LaterBtn, GetBtn;
  Ref<Vadirivu::GemsTransporter> GemsTransporter;
  Ref<SceneObject> SkinLevelText;
  Ref<Transform> chestIdlePoint, chestOpenPoint;
  FIELDS_OF(ScreenView, backgroundParticles, ChestReward, BestReward, ChestView, RewardBtn, LaterBtn, GetBtn,
            GemsTransporter, SkinLevelText, chestIdlePoint, chestOpenPoint)

 protected:
  // Lets gems that are still on their way finish their flight when the screen goes.
  void OnInit() override { GemsTransporter->OutlastScreen(); }
};
using ChestSequenceSplitter = ScreenSplitter<ChestSequence>;

}  // namespace Vadirivu::Tornquil::UIRefactor::ChestSequenceScreen
