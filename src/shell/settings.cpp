/*
 * Connects the settings panel with sound, music, vibration, the support page and the withdrawal of
 * consent. The remote config and the consent rules decide once, at init, which buttons the panel
 * has; _buttons holds these, and opening or closing the gear works on them alone. The three
 * switches go through Keep, which applies and stores each change.
 */
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "shell/game.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::Sprocklet::Game::Bridge {

using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::SettingsConfig;

/// The panel that the gear opens. Sound, music and vibration stay as the player has set them.
class Settings final : public ActivatableProcessorBase<IProcessor> {
  void OnInit() override {
    auto& panel = *Hud().SettingsPanel;
    auto& config = RemoteConfig::GetConfig<SettingsConfig>();
    bool hasSound = config.Sound == 1, hasMusic = config.Music == 1,
         hasConsent = OmbKit::Get().isGdprApplicable();
    Keep(*panel.MusicBtn, SaverKeys::MusicState, hasMusic, [](bool isOn) {
      Sound::MusicMute = !isOn;
      isOn ? Sound::PlayMusic(SoundType::BackgroundMusic) : Sound::PauseMusic(SoundType::BackgroundMusic);
    });
    Keep(*panel.SoundBtn, SaverKeys::SoundState, hasSound, Sound::SwitchOn);
    Keep(*panel.VibroBtn, SaverKeys::VibrationState, true, [](bool isOn) { Haptics::isOn = isOn; });
    panel.SupBtn->OnClickEvent.Subscribe(Token(), [] { OmbKit::Get().openSupportPage(); });
    // A shield doesn't say what it does: the first touch tells, the second one means it.
    panel.WithdrawConsentBtn->OnClickEvent.Subscribe(Token(), [this] {
      double now = Engine::FrameLoop::Get().UnscaledNow();
      bool isMeant = now - std::exchange(_askedAt, now) < 5;
      // Touches at seconds 100 and 103 withdraw, while 100 and 107 only ask twice. The exchange
      // lets the revocation go out once; later touches just show that it is done.
      if (isMeant && !std::exchange(_isWithdrawn, true)) OmbKit::Get().revokeGdprConsent();
      auto question = OmbKitWrapper::GetLocalizedString("consent_question");
      if (_isWithdrawn)
        OmbKitWrapper::MessageRequested.Raise(OmbKitWrapper::GetLocalizedString("consent_withdrawn"),
                                              question);
      else
        OmbKitWrapper::MessageRequested.Raise(question, "");
    });

    _buttons = {*panel.VibroBtn, *panel.SupBtn};
    if (hasMusic) _buttons.push_back(*panel.MusicBtn);
    if (hasSound) _buttons.push_back(*panel.SoundBtn);
    if (hasConsent) _buttons.push_back(*panel.WithdrawConsentBtn);
    // Hides all five, also those not in _buttons, which the handlers below then don't show.
    HideAllImmediately(*panel.MusicBtn, *panel.SoundBtn, *panel.VibroBtn, *panel.SupBtn,
                       *panel.WithdrawConsentBtn);

    auto& gear = *panel.OpenBtn;
    // The number of optional buttons, 0 to 3, chooses the animation: sound and music without
    // consent give 2. The enum's values have to keep matching this sum.
    auto length = static_cast<SettingsSwitchButtonAnimatorType>(hasSound + hasMusic + hasConsent);
    gear.SetSwitchOnModule(length);
    gear.SetSwitchOffModule(length);
    gear.ShowImmediately();
    gear.Switched.Subscribe(Token(), [this](bool isOpen) {
      for (auto& button : _buttons) {
        // Closing only stops the touches. The buttons stay visible until OffEnded, so that they
        // don't vanish during the animation.
        button->SetInteractable(isOpen);
        if (isOpen) button->ShowImmediately();
      }
    });
    gear.OffEnded.Subscribe(Token(), [this] {
      for (auto& button : _buttons) button->HideImmediately();
    });
  }

  /// A setting that isn't offered is off, until the player switches it on again.
  void Keep(SwitchButton& button, SaverKeys::Key key, bool isOffered, void (*apply)(bool isOn)) {
    // With nothing stored, the button keeps the state it has in the panel, and that becomes the
    // first stored value.
    if (Saver().Has<bool>(key)) button.SetupSwitchState(Saver().Deserialize<bool>(key));
    // Used at once for the start and then for each switch. It holds the button by reference, so
    // the panel has to outlive the subscription.
    auto set = [&button, key, apply](bool isOn) {
      apply(isOn);
      button.SetupSwitchState(isOn);
      Saver().Serialize(isOn, key);
      Saver().Save();
    };
    set(isOffered && button.IsSwitched());
    button.Switched.Subscribe(Token(), set);
  }

  std::vector<Ref<ButtonView>> _buttons;  // that the panel has
  // Starts at -5 so that a touch at second 0 gives a difference of 5, which isn't below the limit,
  // and only asks.
  double _askedAt = -5;                   // whether the consent is to be withdrawn
  bool _isWithdrawn = false;
};
static const NamedComponent<Settings> settings("Bridge.Settings");

}  // namespace Vadirivu::Sprocklet::Game::Bridge
