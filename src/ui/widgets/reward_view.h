#pragma once

#include "engine/ui/label.h"
#include "ui/views/view.h"

namespace Vadirivu {

/// A reward on show: gems, a skin or a chest.
///
///   { "template": "ui/reward.json", "name": "Day3" }
///
///   reward->SetGems(50).SetTitle("Day 3").SetHighlighted(true);
///   reward->SetClaimed(true);                                    // the tick falls on it
class RewardView : public View {
 public:
  RewardView& SetGems(int count);
  RewardView& SetSkin(const Engine::Sprite& picture);
  RewardView& SetTitle(const std::string& text);  // none, when it is empty
  RewardView& SetHighlighted(bool isHighlighted);
  RewardView& SetClaimed(bool isClaimed);
  RewardView& SetClaimedImmediately(bool isClaimed);

  FIELDS_OF(View, gems, skin, chest, highlight, title, gemsText, titleText, skinIcon, chestIcon, check)

 private:
  void ShowOnly(const SceneObject& kind) const;

  Ref<SceneObject> gems, skin, chest, highlight, title;
  Ref<Engine::Label> gemsText, titleText;
  Ref<Engine::Image> skinIcon, chestIcon;
  Ref<View> check;
};

}  // namespace Vadirivu
