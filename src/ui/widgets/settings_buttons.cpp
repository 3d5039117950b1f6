/*
 * Keeps on/off settings between starts and shuts the settings panel on a touch beside it. Init
 * loads the state, and a click flips it through the virtual Activate, where each kind adds its
 * picture, haptics or turn to the saving. The panel works apart from these: each opening starts a
 * task that waits for the button to be switched off or for such a touch.
 */
#include "ui/widgets/settings_buttons.h"

#include "engine/core/at_end.h"
#include "engine/input/input.h"
#include "services/saving/static_savers.h"
#include "services/sound/haptics.h"
#include "ui/views/input_manager.h"

namespace Vadirivu {

using SDK::Systems::PrefsSaver;

static const NamedComponent<SettingsButton> settingsButton("SettingsButton");
static const NamedComponent<SettingsButtonToggle> toggle("SettingsButtonToggle");
static const NamedComponent<VibratoSettingsButton> vibrato("VibratoSettingsButton");
static const NamedComponent<OpenSettingsButton> openSettings("OpenSettingsButton");
static const NamedComponent<SettingsPanel> panel("SettingsPanel");

void SettingsButton::Init(std::function<void()> onClick) {
  _onClick = std::move(onClick);
  // Asked before anything is written: the Init of a derived kind calls Activate, which saves, and
  // after that a first start could not be told from a later one.
  _hasSavedState = PrefsSaver::HasData<bool>(SavedName());
  _isOn = PrefsSaver::Deserialize<bool>(SavedName());
}

void SettingsButton::Activate(bool isOn) {
  _isOn = isOn;
  PrefsSaver::Serialize(isOn, SavedName());
}

void SettingsButton::PointerClick(const Engine::PointerEvent&) {
  if (!_takesClicks) return;
  // Comes before the callback, so that it finds the new state.
  Activate(!_isOn);
  if (_onClick) _onClick();
}

void SettingsButton::Fade(float alpha, float seconds) {
  // Clicks are refused from the start of a fade to 0, not from its end.
  _fade = TweenTo(*settingIcon, &Engine::Image::color, settingIcon->color.WithAlpha(alpha), seconds)
              .OnStart([this, alpha] { _takesClicks = alpha > 0; });
}

void SettingsButtonToggle::Init(std::function<void()> onClick) {
  SettingsButton::Init(std::move(onClick));
  // Virtual, so the loaded state reaches the picture and whatever a derived kind adds.
  Activate(IsActiveOption());
}
void SettingsButtonToggle::Activate(bool isOn) {
  SettingsButton::Activate(isOn);
  settingIcon->sprite = isOn ? onSprite : offSprite;
}

void VibratoSettingsButton::Init(std::function<void()> onClick) {
  SettingsButtonToggle::Init(std::move(onClick));
  // The flag still tells what was there before the base Init saved its false, so a first start
  // ends up on.
  if (!HasSavedState()) Activate(true);
}
void VibratoSettingsButton::Activate(bool isOn) {
  SettingsButtonToggle::Activate(isOn);
  Haptics::isOn = isOn;
}

void OpenSettingsButton::Init(std::function<void()> onClick) {
  SettingsButton::Init(std::move(onClick));
  Activate(false);
}
void OpenSettingsButton::Activate(bool isOn) {
  SettingsButton::Activate(isOn);
  auto& icon = settingIcon->Object().transform;
  auto euler = icon.LocalEuler();
  _turn = Engine::LocalRotateTo(icon, Vector3(euler.x, euler.y, isOn ? 90 : 0), 0.3f)
              .SetEase(Engine::Ease::InOutBack);
}

void SettingsPanel::OnInit() {
  OpenBtn->Switched.Subscribe(Token(), [this](bool isOpen) {
    if (isOpen) ShutByTouchBeside(Token()).Forget();
  });
}

Task<> SettingsPanel::ShutByTouchBeside(CancellationToken token) {
  ++_open;
  // Lowers the count on every way out of the task, the early return included.
  Engine::AtEnd shut([] { --_open; });
  auto isBeside = [](const Engine::Touch& touch) {  // not on a window that they have opened
    return touch.phase == Engine::TouchPhase::Began && !Engine::IsOverUi(touch.position);
  };
  auto& input = Engine::Input::Get();
  co_await WaitUntil([&] { return !OpenBtn->IsSwitched() || std::ranges::any_of(input.Touches(), isBeside); },
                     token);
  if (!OpenBtn->IsSwitched()) co_return;
  Shut();
  // Held until the next frame, as is the open count, so the touch that shuts the panel does not
  // also act on what lies below.
  InputBlock block;
  co_await NextFrame(token);
}

void SettingsPanel::Shut() {
  if (OpenBtn->IsSwitched()) OpenBtn->SwitchAndMove();
}

}  // namespace Vadirivu
