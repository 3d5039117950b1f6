#pragma once

#include "engine/render/particles.h"
#include "idle/goods.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/joystick.h"
#include "ui/widgets/progress_bars.h"

namespace Vadirivu::Idler {

/// What is offered for a film: somebody who helps, or something that does.
struct Offer {
  std::string title, description;  // texts of the publisher; "^" in the second is `value`
  std::string value;
  Engine::Sprite icon;
  int seconds = 0;  // that it lasts; 0 tells nothing
  std::string placement;
  std::string button = "hire";  // as the other texts
};

/// The screen over the shop. Code that shows a part of it also hides it again.
class IdlerScreen final : public ScreenView {
 public:
  Ref<ButtonView> exitButton;
  Ref<Vadirivu::Joystick> joystick;
  Ref<SceneObject> tutorialJoystick;
  Ref<UITimer> interstitialTimer;
  Ref<View> hammersHint;  // where more of them come from
  Ref<Engine::Label> hammersHintText;
  // For the day on which all has been bought.
  Ref<TextAnnouncer> cheer;
  Ref<Engine::ParticleSystem> confetti;
  /// By the name of the helper: "Bag", "WorkerRed". The visible ones stand in a column.
  ListedDictionary<std::string, Ref<View>> boosts;

  enum class Answer { No, Yes, Missed };
  /// `Yes` when the player has seen the film to its end, `Missed` when he wanted to, but there was none, or it broke off. One
  /// at a time; it closes on every way out, also when he doesn't stand there any more.
  Task<Answer> AsyncOffer(Offer offer, std::function<bool()> isThere, CancellationToken token);
  bool IsOffering() const { return _isOffering; }
  /// How long something still helps; below 0 it is over.
  void ShowBoost(const std::string& name, float seconds);

  FIELDS_OF(ScreenView, exitButton, joystick, tutorialJoystick, interstitialTimer, hammersHint,
            hammersHintText, cheer, confetti, boosts, background, popup, rays, title, description, icon,
            timer, timerText, rewardButton, rewardSign, closeButton)

 protected:
  void OnInit() override;

 private:
  void CloseOffer();
  void ArrangeBoosts();

  Ref<View> background, popup, rays;
  Ref<Engine::Label> title, description, timerText, rewardSign;
  Ref<Engine::Image> icon;
  Ref<View> timer;
  Ref<AdsButton> rewardButton;
  Ref<ButtonView> closeButton;
  bool _isOffering = false;
};

}  // namespace Vadirivu::Idler
