#pragma once

#include "ui/views/switch_button.h"

namespace Vadirivu {

/// A switch that keeps its state for the next start, under the name of its kind:
///
///   "VibratoSettingsButton": { "settingIcon": "Icon", "onSprite": "ui/icons/vibration.svg", "offSprite":
///   "ui/icons/off.svg" }
///
///   vibration->Init([] { Tell(); });
class SettingsButton : public Engine::Component, public Engine::PointerListener {
 public:
  static constexpr bool isNeeded = false;
  virtual void Init(std::function<void()> onClick = {});
  virtual void Activate(bool isOn);
  bool IsActiveOption() const { return _isOn; }
  bool HasSavedState() const { return _hasSavedState; }
  void Show(float seconds) { Fade(1, seconds); }
  void Hide(float seconds) { Fade(0, seconds); }

  FIELDS(settingIcon)

 protected:
  /// Never change it: saved games contain it.
  virtual const char* SavedName() const { return "SettingsButton"; }
  void PointerClick(const Engine::PointerEvent& event) override;

  Ref<Engine::Image> settingIcon;

 private:
  void Fade(float alpha, float seconds);

  std::function<void()> _onClick;
  bool _isOn = false, _hasSavedState = false, _takesClicks = true;
  Engine::OwnedTween _fade{Token()};
};

/// Shows its state by its picture.
class SettingsButtonToggle : public SettingsButton {
 public:
  void Init(std::function<void()> onClick = {}) override;
  void Activate(bool isOn) override;
  FIELDS_OF(SettingsButton, onSprite, offSprite)

 protected:
  const char* SavedName() const override { return "SettingsButtonToggle"; }

 private:
  Engine::Sprite onSprite, offSprite;
};

/// On until the player switches it off.
class VibratoSettingsButton : public SettingsButtonToggle {
 public:
  void Init(std::function<void()> onClick = {}) override;
  void Activate(bool isOn) override;

 protected:
  const char* SavedName() const override { return "VibratoSettingsButton"; }
};

/// Turns as it opens a panel. It always starts closed.
class OpenSettingsButton : public SettingsButton {
 public:
  void Init(std::function<void()> onClick = {}) override;
  void Activate(bool isOn) override;

 protected:
  const char* SavedName() const override { return "OpenSettingsButton"; }

 private:
  Engine::OwnedTween _turn{Token()};
};

/// The panel below the gear: `ui/screens/settings.json`. A touch beside it shuts it, and does nothing to a board.
class SettingsPanel : public View {
 public:
  Ref<SwitchButton> OpenBtn, VibroBtn, SoundBtn, MusicBtn;
  Ref<ButtonView> SupBtn, RestBtn, WithdrawConsentBtn;
  void Shut();
  static bool IsAnyOpen() { return _open > 0; }
  FIELDS_OF(View, OpenBtn, VibroBtn, SoundBtn, MusicBtn, SupBtn, RestBtn, WithdrawConsentBtn)

 protected:
  void OnInit() override;

 private:
  Task<> ShutByTouchBeside(CancellationToken token);
  static inline int _open = 0;
};

}  // namespace Vadirivu
