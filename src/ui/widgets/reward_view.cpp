/*
 * Fills one reward cell. Gems and skin each bring up their own group and put the other kinds away,
 * while title, highlight and tick are set apart from that. Every setter returns the view, so calls
 * can be chained.
 */
#include "ui/widgets/reward_view.h"

namespace Vadirivu {

static const NamedComponent<RewardView> reward("RewardView");

void RewardView::ShowOnly(const SceneObject& kind) const {
  // Compares addresses, so the kind has to be one of these three members; a different object would
  // switch all of them off.
  for (auto& other : {gems, skin, chest}) other->SetActive(&*other == &kind);
}

RewardView& RewardView::SetGems(int count) {
  ShowOnly(*gems);
  gemsText->text = std::to_string(count);
  return *this;
}
RewardView& RewardView::SetSkin(const Engine::Sprite& picture) {
  ShowOnly(*skin);
  skinIcon->sprite = picture;
  return *this;
}
RewardView& RewardView::SetTitle(const std::string& text) {
  title->SetActive(!text.empty());
  titleText->text = text;
  return *this;
}
RewardView& RewardView::SetHighlighted(bool isHighlighted) {
  highlight->SetActive(isHighlighted);
  return *this;
}
RewardView& RewardView::SetClaimed(bool isClaimed) {
  isClaimed ? check->Show() : check->Hide();
  return *this;
}
RewardView& RewardView::SetClaimedImmediately(bool isClaimed) {
  isClaimed ? check->ShowImmediatelySafe() : check->HideImmediatelySafe();
  return *this;
}

}  // namespace Vadirivu
