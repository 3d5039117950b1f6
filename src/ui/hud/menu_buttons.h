#pragma once

#include "ui/views/buttons.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/looks.h"

// Buttons beside the map, each with a few states of its own:
//
//   gift->SetupState(GiftButtonState::InactiveTime);
//   gift->SetTime(TimeSpan(18753));                   // 05:12:33
//
//   race->ActivateJoinText();
//   challenge->SetInteractable(false);                // locked, with the level that opens it

namespace Vadirivu {

NAMED_ENUM(GiftButtonState, InactiveLevel, InactiveTime, Active)

class GiftButtonView : public ButtonView {
 public:
  void SetupState(GiftButtonState state);
  void SetLevel(int number);  // that opens it
  void SetTime(TimeSpan time);
  FIELDS_OF(ButtonView, states, lock, level, timer, inactiveLevelLocalize, activeGift, redDot)

 protected:
  void OnBeforeHide() override;
  void OnClickFail() override;

 private:
  Looks<GiftButtonState> states;
  Ref<ToolKit::SequenceAnimator> lock;
  Ref<Engine::Label> level;
  Ref<UITextComponent> timer;
  std::string inactiveLevelLocalize = "level";
  Ref<BounceAnimator> activeGift;
  Ref<BounceableView> redDot;
};

NAMED_ENUM(SpecialEventViewType, Locked, Unlocked)

class SpecialEventButtonView : public ButtonView {
 public:
  void SetState(SpecialEventViewType state);
  void HideBackgrounds() { backgrounds.HideAll(); }
  Ref<UITextComponent> Timer;
  FIELDS_OF(ButtonView, backgrounds, untilUnlockText, Timer)

 private:
  Looks<SpecialEventViewType> backgrounds;
  Ref<View> untilUnlockText;
};

NAMED_ENUM(ButtonViewType, Inactive, Active)

/// Looks locked while it can't be clicked. Its text, if it has one, names the level of the first challenge.
class ExtendedButtonView : public ButtonView {
 public:
  FIELDS_OF(ButtonView, states, lock, inactiveText, inactiveLocalize)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;
  void OnInteractableChanged() override;
  void OnBeforeHide() override;
  void OnClickFail() override;

 private:
  void WriteInactiveText();

  Looks<ButtonViewType> states;
  Ref<ToolKit::SequenceAnimator> lock;
  Engine::OptionalRef<Engine::Label> inactiveText;
  std::string inactiveLocalize = "level";
};

class ButtonWithGlowView : public ButtonView {
 public:
  View& Glow() const { return *glow; }
  FIELDS_OF(ButtonView, glow)

 private:
  Ref<View> glow;
};

class ShopButtonView : public ButtonWithGlowView {
 public:
  Ref<BounceableView> RedDot;
  FIELDS_OF(ButtonWithGlowView, RedDot)
};

/// "47h 59m": also of more than a day. Without hours it counts on in minutes.
std::string ToRaceTime(TimeSpan time, bool withSeconds = false, bool withHours = true);

/// The way to a race: one of three signs tells how it stands.
class RaceButtonView : public ButtonView {
 public:
  void ActivateTimer();
  void ActivateJoinText();
  void ActivateFinishedText();
  void SetRemainingTime(TimeSpan time);  // "2h 5m"
  void UpdateTimerText(TimeSpan time) { SetRemainingTime(time); }
  FIELDS_OF(ButtonView, timerText, joinText, finishedText, redDot)

 private:
  void ShowOnly(const Engine::Label& sign) const;

  Ref<Engine::Label> timerText, joinText, finishedText;
  Ref<BounceableView> redDot;
};

}  // namespace Vadirivu
