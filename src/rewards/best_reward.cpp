/*
 * Shows one prize as either a gem count or a skin on a band, switching off the one not in use, and
 * runs the rays and the attention effects from before the view shows until after it has hidden.
 */
#include "rewards/best_reward.h"

#include "ui/views/ui_main.h"

namespace Vadirivu {

static const NamedComponent<BestRewardView> view("BestRewardView");

void BestRewardView::OnInit() {
  rubber->Init();
  rubber->highlight->Activate();
}

void BestRewardView::OnBeforeShow() {
  View::OnBeforeShow();
  ShowInLoop(*rays);
  rays->EnableAttention(-1);
  rubberView->EnableAttention(-1);
}
void BestRewardView::OnAfterHide() {
  View::OnAfterHide();
  rays->HideImmediatelySafe();
  rays->DisableAttention();
  rubberView->DisableAttention();
}

BestRewardView& BestRewardView::SetupBestReward(int gemsAmount) {
  HideInLoop(*rubberView);
  gemsCount->text = std::to_string(gemsAmount);
  skin->SetActive(false);
  gems->SetActive(true);
  return *this;
}
BestRewardView& BestRewardView::SetupBestReward(CollectionType collection, int skinId) {
  rubber->SetCollection(collection);
  // The collection is chosen first, since the id is set on the collection that results.
  rubber->collection->Set(skinId);
  skin->SetActive(true);
  gems->SetActive(false);
  rubberView->ShowImmediatelySafe();
  // Refreshed last, once the skin is chosen and its objects are shown.
  rubber->Refresh();
  return *this;
}
BestRewardView& BestRewardView::SetupReward(const RubberChestRewardState& reward) {
  // At most one of the two tests holds, and a reward of neither type leaves the former picture in
  // place.
  if (reward.Type == RubberChestRewardType::Gems) SetupBestReward(reward.Gems);
  if (reward.Type == RubberChestRewardType::RubberSkin) SetupBestReward(reward.Collection, reward.SkinID);
  return *this;
}

BestRewardView& BestRewardView::SetupChance(float value) {
  chance->SetActive(true);
  // The value is printed as it is, not multiplied by 100: 12.5 becomes "12.5%".
  chanceValue->text = fmt::format("{}%", value);
  return *this;
}

}  // namespace Vadirivu
