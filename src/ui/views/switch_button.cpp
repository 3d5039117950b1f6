/*
 * Keeps an on/off state that a click flips, and plays the motion belonging to the new state.
 * `Switch` changes the state and tells listeners at once, before any movement. A click then
 * animates and reports the end when the motion completes, while `SetupSwitchState` applies the
 * motion immediately and reports no end.
 */
#include "ui/views/switch_button.h"

namespace Vadirivu {

static const NamedComponent<SwitchButton> switchButton("SwitchButton");
static const NamedComponent<ContainerSwitchButton> containerSwitch("ContainerSwitchButton");

void SwitchButton::VisitFields(Engine::FieldVisitor& visitor) {
  ButtonView::VisitFields(visitor);
  visitor.Fields("switchOn, switchOff, isOn", {switchOnModules, switchOffModules, defaultSwitchState});
}

void SwitchButton::OnInit() {
  SetSwitchOnModule(SettingsSwitchButtonAnimatorType::Default);
  SetSwitchOffModule(SettingsSwitchButtonAnimatorType::Default);
  // Starts from the opposite, or `SetupSwitchState` would return early and the first state would
  // be neither shown nor announced.
  _isSwitched = !defaultSwitchState;
  SetupSwitchState(defaultSwitchState);
}

/// The first, when there is none of this type.
const ToolKit::Motion* SwitchButton::Choose(const Motions& motions, SettingsSwitchButtonAnimatorType type) {
  // The result points into `motions`, so it holds only while that list stays unchanged.
  for (auto& [known, motion] : motions)
    if (known == type) return &motion;
  return motions.empty() ? nullptr : &motions[0].second;
}

const ToolKit::Motion& SwitchButton::Current() const {
  // Static, as a reference to it is returned when no motion was chosen.
  static const ToolKit::Motion none;
  auto* motion = _isSwitched ? _on : _off;
  return motion ? *motion : none;
}

SwitchButton& SwitchButton::SetupSwitchState(bool isOn) {
  if (isOn == _isSwitched) return *this;
  Switch();
  // A motion still running from a click would go on moving the view after the new state was
  // applied.
  _switchTween.Kill();
  AnimateImmediately(Current());
  return *this;
}

void SwitchButton::Switch() {
  _isSwitched = !_isSwitched;
  Switched.Raise(_isSwitched);
  OnSwitched(_isSwitched);
  _wasSwitched = true;
}

void SwitchButton::OnClick(const Engine::PointerEvent& event) {
  ButtonView::OnClick(event);
  seenSince = Engine::FrameLoop::Get().UnscaledNow();
  SwitchAndMove();
}

void SwitchButton::SwitchAndMove() {
  Switch();
  _switchTween.Kill();
  _switchTween = Animate(Current());
  // `isOn` is copied, so the end is reported for the state this motion was started for.
  _switchTween.OnComplete([this, isOn = _isSwitched] {
    isOn ? OnEnded.Raise() : OffEnded.Raise();
    isOn ? OnOnEnded() : OnOffEnded();
  });
}

void SwitchButton::OnDestroy() {
  ButtonView::OnDestroy();
  // The completion callback uses `this`, so the tween must not outlive the button.
  _switchTween.Kill();
}

Task<bool> SwitchButton::AsyncWaitSwitch(CancellationToken token) {
  // Cleared first, so that only a switch after this call ends the wait. One made through
  // `SetupSwitchState` counts too.
  _wasSwitched = false;
  co_await WaitUntil([this] { return _wasSwitched; }, token);
  co_return _isSwitched;
}

void ContainerSwitchButton::VisitFields(Engine::FieldVisitor& visitor) {
  SwitchButton::VisitFields(visitor);
  visitor.Fields("offContainer, onContainer", {offContainer, onContainer});
}
// Also reached from `OnInit`, so the containers fit the default state before the first click.
void ContainerSwitchButton::OnSwitched(bool isOn) {
  SwitchButton::OnSwitched(isOn);
  if (offContainer) offContainer->SetActive(!isOn);
  if (onContainer) onContainer->SetActive(isOn);
}

}  // namespace Vadirivu
