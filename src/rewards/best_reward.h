#pragma once

#include "engine/ui/label.h"
#include "puzzle/band/view/view.h"
#include "services/progress/reward_states.h"
#include "ui/views/view.h"
#include "ui/widgets/small_views.h"

namespace Vadirivu {

/// A prize on show: gems, or a skin on a band.
///
///   { "template": "rewards/best-reward.json", "name": "BestReward" }
///
///   screen.BestReward->SetupReward(state.Reward);
///   screen.BestReward->ShowImmediatelySafe();
class BestRewardView : public View {
 public:
  BestRewardView& SetupBestReward(int gemsAmount);
  BestRewardView& SetupBestReward(CollectionType collection, int skinId);
  /// Nothing changes when there is none.
  BestRewardView& SetupReward(const RubberChestRewardState& reward);
  /// In percent.
  BestRewardView& SetupChance(float value);
  void HideChance() const { chance->SetActive(false); }
  /// From where its gems fly.
  Transform& GemIcon() const { return *gemIcon; }

  FIELDS_OF(View, rays, rubberView, rubber, gems, skin, gemsCount, chance, chanceValue, gemIcon)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  Ref<Rays> rays;
  Ref<View> rubberView;
  Ref<VodavaVozazu::Rubber::View::IProcessor> rubber;
  Ref<SceneObject> gems, skin, chance;
  Ref<Engine::Label> gemsCount, chanceValue;
  Ref<Transform> gemIcon;
};

}  // namespace Vadirivu
