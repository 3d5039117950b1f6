/*
 * Shows what lies over the shop: an offer for a film, a column of running boosts and a joystick.
 * AsyncOffer fills the popup, waits for a click or for the player to walk off, and then lets the
 * reward button play the film; _isOffering keeps a second offer out until CloseOffer has run.
 * ShowBoost updates one boost and has the column arranged anew when one appears or goes. The
 * joystick moves its background to the touch before the base class handles the press.
 */
#include "idle/screen.h"

#include <fmt/format.h>

#include "engine/core/at_end.h"
#include "engine/ui/canvas.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Idler {

void IdlerScreen::OnInit() {
  interstitialTimer->Init();
  joystick->Init();
  tutorialJoystick->SetActive(false);
}

// Turns the player's leaving into a cancellation, which ends the wait for a click in AsyncOffer.
static Task<> CancelWhenGone(std::function<bool()> isThere, CancellationSource& visit) {
  co_await WaitUntil([&] { return !isThere(); }, visit.Token());
  visit.Cancel();
}

Task<IdlerScreen::Answer> IdlerScreen::AsyncOffer(Offer offer, std::function<bool()> isThere,
                                                  CancellationToken token) {
  if (_isOffering) co_return Answer::No;
  _isOffering = true;
  // Stands after the check above, so that a refused second offer doesn't close the first.
  Engine::AtEnd close([this] { CloseOffer(); });

  title->text = OmbKitWrapper::GetLocalizedString(offer.title);
  description->text = OmbKitWrapper::GetLocalizedString(offer.description, offer.value);
  icon->sprite = offer.icon;
  rewardSign->text = OmbKitWrapper::GetLocalizedString(offer.button);
  offer.seconds > 0 ? timer->ShowImmediately() : timer->HideImmediately();
  // Whole minutes: 90 seconds give 1.
  timerText->text = OmbKitWrapper::GetLocalizedString("idle_minutes", offer.seconds / 60);
  CancellationSource open(token);
  rewardButton->Offer(offer.placement, open.Token());
  Sound::PlaySound(SoundType::IdlerBonusItemPopupShow);
  exitButton->Hide();
  background->Show();
  popup->Show();
  rays->Show();
  rays->EnableAttention(-1);
  closeButton->ShowImmediatelySafe();
  rewardButton->ShowImmediatelySafe();
  bool wantsIt = false;
  try {
    CancellationSource visit(token);
    CancelWhenGone(std::move(isThere), visit).Forget();
    wantsIt = co_await UIHelper::AsyncWaitForClick(visit.Token(), *rewardButton, *closeButton) == 0;
  } catch (const Engine::Cancelled&) {
    // Throws again when the caller's own token was cancelled. Otherwise the player has walked off,
    // wantsIt is still false, and the answer is No.
    token.ThrowIfCancelled();
  }
  if (!wantsIt) co_return Answer::No;
  // The film gets the caller's token, not that of the visit, so walking off no longer cancels it.
  co_return co_await rewardButton->AsyncWatch(token) ? Answer::Yes : Answer::Missed;
}

void IdlerScreen::CloseOffer() {
  if (HasEnded()) return;
  _isOffering = false;
  HideAll(*closeButton, *rewardButton, *rays, *popup, *background);
  rays->DisableAttention();
  exitButton->Show();
}

void IdlerScreen::ShowBoost(const std::string& name, float seconds) {
  auto* boost = boosts.Find(name);
  if (!boost) return;
  bool isShown = seconds >= 0;
  if (isShown) {
    // Rounded up: 61.2 seconds show 01:02, and the last fraction of a second still shows 00:01.
    int left = static_cast<int>(std::ceil(seconds));
    (*boost)->Object().Find("Time")->Get<Engine::Label>().text =
        fmt::format("{:02}:{:02}", left / 60 % 60, left % 60);
  }
  if (isShown == (*boost)->IsVisible()) return;
  isShown ? (*boost)->Show() : (*boost)->Hide();
  ArrangeBoosts();
}

void IdlerScreen::ArrangeBoosts() {
  float height = 0;
  for (auto& [name, boost] : boosts) {
    if (!boost->IsVisible()) continue;
    auto& rect = *boost->Rect;
    Engine::TweenTo([&rect] { return rect.AnchoredPosition(); },
                    [&rect](Vector2 place) { rect.SetAnchoredPosition(place); },
                    Vector2(rect.AnchoredPosition().x, height), 0.25f)
        .SetTarget(rect);
    // Hidden ones were skipped above and take no room: three visible ones stand at 0, -124 and
    // -248.
    height -= 124;
  }
}

/// It comes up under the thumb, wherever that lands.
class FloatingJoystick final : public Joystick {
  void PointerDown(const Engine::PointerEvent& event) override {
    auto& area = Object().Get<Engine::Rectangle>();
    Vector2 place;
    if (Engine::Canvas::Of(Object()).ToLocal(area, event.position, place))
      background->SetAnchoredPosition(place - area.Inside().Center());
    ShowView();
    Joystick::PointerDown(event);
  }
  void PointerUp(const Engine::PointerEvent& event) override {
    // The base class goes first, so that IsHeld tells the state after this release.
    Joystick::PointerUp(event);
    if (!IsHeld()) HideView();
  }
};
static const NamedComponent<FloatingJoystick> floatingJoystick("Idle.Joystick");

static const NamedComponent<IdlerScreen> screen("Idle.Screen");

}  // namespace Vadirivu::Idler
