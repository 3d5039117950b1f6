/*
 * Gives the menu buttons their looks, texts and answers to refused clicks. GiftButtonView,
 * SpecialEventButtonView and RaceButtonView are told their state by the caller, while
 * ExtendedButtonView derives its look from whether it is interactable. Refuse is the shared answer
 * of the lockable buttons, and ToRaceTime writes the time that the race button shows.
 */
#include "ui/hud/menu_buttons.h"

#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/sound/sounds.h"

namespace Vadirivu {

static const NamedComponent<GiftButtonView> gift("GiftButtonView");
static const NamedComponent<SpecialEventButtonView> specialEvent("SpecialEventButtonView");
static const NamedComponent<ExtendedButtonView> extended("ExtendedButtonView");
static const NamedComponent<ButtonWithGlowView> withGlow("ButtonWithGlowView");
static const NamedComponent<ShopButtonView> shop("ShopButtonView");
static const NamedComponent<RaceButtonView> race("RaceButtonView");

/// It shakes its head. What opens it, stands below.
static void Refuse(ToolKit::SequenceAnimator& lock) {
  lock.Play();
  Sound::PlaySound(SoundType::RubberCollision);
}

void GiftButtonView::OnClickFail() {
  // The lock is there only in the state InactiveLevel, so a failed click in another state gets no
  // answer.
  if (lock->Object().IsActive()) Refuse(*lock);
}
void GiftButtonView::OnBeforeHide() {
  ButtonView::OnBeforeHide();
  lock->Play();
}

// The one place where clickability, look, lock, red dot and animation change together; changing
// one of them elsewhere would let them drift apart.
void GiftButtonView::SetupState(GiftButtonState state) {
  bool isActive = state == GiftButtonState::Active;
  SetInteractable(isActive);
  states.Show(state);
  lock->Object().SetActive(state == GiftButtonState::InactiveLevel);
  SetShowInLoop(*redDot, isActive);
  isActive ? activeGift->StartContinuousAnimate() : activeGift->StopAnimate();
}
void GiftButtonView::SetLevel(int number) {
  level->text = OmbKitWrapper::GetLocalizedString(inactiveLevelLocalize, number);
}
void GiftButtonView::SetTime(TimeSpan time) {
  timer->SetTime(time, {}, false, false);
}

void SpecialEventButtonView::SetState(SpecialEventViewType state) {
  backgrounds.Show(state);
  SetShowHideImmediately(*untilUnlockText, state == SpecialEventViewType::Locked);
}

void ExtendedButtonView::OnInit() {
  WriteInactiveText();
}
void ExtendedButtonView::OnBeforeShow() {
  ButtonView::OnBeforeShow();
  // Written again at each showing, so the number follows the config as it is at that moment.
  WriteInactiveText();
}
void ExtendedButtonView::WriteInactiveText() {
  using namespace Tornquil::RemoteConfig;
  auto& periods = RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods;
  // The label is optional; a button without one skips the text.
  if (inactiveText)
    inactiveText->text =
        OmbKitWrapper::GetLocalizedString(inactiveLocalize, RemoteConfigExtensions::GetLowBorder(periods));
}
void ExtendedButtonView::OnClickFail() {
  if (!IsInteractable()) Refuse(*lock);
}
void ExtendedButtonView::OnInteractableChanged() {
  ButtonView::OnInteractableChanged();
  states.Show(IsInteractable() ? ButtonViewType::Active : ButtonViewType::Inactive);
  // The lock is the opposite of being interactable, so it is there whenever OnClickFail has to
  // play it.
  lock->Object().SetActive(!IsInteractable());
}
void ExtendedButtonView::OnBeforeHide() {
  ButtonView::OnBeforeHide();
  lock->Play();
}

std::string ToRaceTime(TimeSpan time, bool withSeconds, bool withHours) {
  // Fractions of a second are dropped. Unlike the clock formats of the toolkit, hours do not start
  // again after a day: 25 hours stay 25.
  auto seconds = static_cast<std::int64_t>(time.count());
  std::string text;
  auto add = [&](std::int64_t number, const char* unit, bool isNeeded = false) {
    // A part that is 0 is left out unless it is needed to keep the text from being empty.
    if (number > 0 || isNeeded) text += OmbKitWrapper::GetLocalizedString(unit, static_cast<int>(number));
  };
  if (withHours) add(seconds / 3600, "hours");
  // Without hours, the minutes take them over: 5400 seconds give 90 minutes. If neither hours nor
  // seconds are written, 0 minutes still appear.
  add(withHours ? seconds / 60 % 60 : seconds / 60, "minutes", text.empty() && !withSeconds);
  // The check for an empty text runs after hours and minutes were added, so 0 seconds appear only
  // when nothing else does.
  if (withSeconds) add(seconds % 60, "seconds", text.empty());
  // A localized unit may end with a blank that parts it from the next; behind the last one it is
  // removed.
  if (text.ends_with(' ')) text.pop_back();
  return text;
}

void RaceButtonView::ShowOnly(const Engine::Label& sign) const {
  // Compares addresses, not texts, so the sign must be one of these three labels; any other would
  // switch them all off.
  for (auto& other : {timerText, joinText, finishedText}) other->Object().SetActive(&*other == &sign);
}
void RaceButtonView::ActivateTimer() {
  ShowOnly(*timerText);
  redDot->HideImmediately();
}
void RaceButtonView::ActivateJoinText() {
  ShowOnly(*joinText);
  // The dot belongs to this state alone; the two others take it away at once.
  redDot->Show();
}
void RaceButtonView::ActivateFinishedText() {
  ShowOnly(*finishedText);
  redDot->HideImmediately();
}
void RaceButtonView::SetRemainingTime(TimeSpan time) {
  timerText->text = ToRaceTime(time);
}

}  // namespace Vadirivu
