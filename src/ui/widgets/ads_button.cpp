/*
 * Offers rewarded ads on a button and handles what the player makes of them, next to the buttons
 * for hints and purchases. `Offer` sets the placement and starts a loop that polls whether an ad
 * is ready; each change switches the button's views and raises a signal, which in turn starts or
 * stops the blinking. `OfferFilm` runs a whole offer: it shows both buttons, waits for a choice
 * and plays the film. Its `open` source bounds the offer, and cancelling it stops the polling and
 * hides both buttons.
 */
#include "ui/widgets/ads_button.h"

#include "engine/core/at_end.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/sounds.h"
#include "ui/widgets/counters.h"

namespace Vadirivu {

static const NamedComponent<AdsButton> adsButton("AdsButton");
static const NamedComponent<HintButton> hintButton("HintButton");
static const NamedComponent<BuyButtonView> buyButton("BuyButtonView");

void AdsButton::Offer(const std::string& placement, const CancellationToken& until) {
  // The blinking subscribes before the checks start, or it could miss the first result and wait
  // for a change that may never come.
  SetupAdsType(AdsType::Rewarded).SetupAdsKey(placement).StartBlinkIfAdsReady().StartCheckAds();
  // `StopBlinkIfAdsReady` only ends the subscriptions, so a blink already running needs its own
  // stop.
  until.OnCancel([button = Ref(*this)] { button->StopBlinkIfAdsReady().StopCheckAds().StopBlink(); });
}
Task<bool> AdsButton::AsyncWatch(CancellationToken token) {
  OnWatching.Raise(true);
  // The end is announced however the film ends, also when the wait is broken off by an exception.
  Engine::AtEnd end([this] { OnWatching.Raise(false); });
  co_return co_await OmbKitWrapper::AsyncShowRewarded(adsKey, std::move(token));
}

AdsButton& AdsButton::SetupAdsType(AdsType type) {
  adsType = type;
  return *this;
}
AdsButton& AdsButton::SetupAdsKey(const std::string& placement) {
  adsKey = placement;
  return *this;
}

bool AdsButton::IsAdsReady() const {
  if (adsType == AdsType::Rewarded) return OmbKit::Get().isRewardedAvailable(adsKey);
  // With any type other than these two, the button is never ready.
  return adsType == AdsType::Inter && OmbKit::Get().isInterstitialAvailable(adsKey);
}

void AdsButton::OnBeforeShow() {
  ButtonView::OnBeforeShow();
  // The offer is reported under the key that is set at this moment, so the type and placement have
  // to be set before the button is shown.
  if (adsType == AdsType::Rewarded) OmbKit::Get().trackRewardedOffer(adsKey);
}

/// Many come a while after their screen.
void AdsButton::OnUpdateShow() {
  // The time moves along while the button is fully transparent, and stops at the last such frame.
  // A button that starts to appear 2 seconds into its animation counts as seen from about then.
  if (CG->alpha == 0) seenSince = Engine::FrameLoop::Get().UnscaledNow();
}

AdsButton& AdsButton::StartCheckAds() {
  if (!Ref<AdsButton>(*this)) return *this;  // a missing one would never end
  _check.Restart();
  CheckAds(_check.Token()).Forget();
  return *this;
}
AdsButton& AdsButton::StopCheckAds() {
  _check.Cancel();
  return *this;
}

Task<> AdsButton::CheckAds(CancellationToken token) {
  for (std::optional<bool> last;;) {
    bool isReady = IsAdsReady();
    // `last` is empty at first and so differs from both answers: the first round always sets the
    // views. After that only changes count: false, false, true calls `SetReady` for the first and
    // the third.
    if (last != isReady) SetReady(isReady);
    last = isReady;
    co_await Delay(0.2f, token);
  }
}

void AdsButton::SetReady(bool isReady) {
  if (loadingView) loadingView->SetActive(!isReady);
  if (normalView) normalView->SetActive(isReady);
  isReady ? OnAdsLoaded.Raise() : OnAdsUnloaded.Raise();
}

AdsButton& AdsButton::StartBlinkIfAdsReady() {
  _blinks.Restart();
  OnAdsLoaded.Subscribe(_blinks.Token(), [this] { StartBlink(); });
  OnAdsUnloaded.Subscribe(_blinks.Token(), [this] { StopBlink(); });
  return *this;
}
AdsButton& AdsButton::StopBlinkIfAdsReady() {
  _blinks.Cancel();
  return *this;
}

Task<bool> OfferFilm(Film film, AdsButton& take, ButtonView& decline, CancellationToken token) {
  CancellationSource open(token);
  take.Offer(film.placement, open.Token());
  ShowInLoop(take);
  // Declining is held back only while there is a film to watch; without one, the way out comes
  // without delay.
  DelayedShowInLoop(decline, take.IsAdsReady() ? film.later : 0, open.Token());
  open.Token().OnCancel([take = Ref(take), decline = Ref(decline)] {
    HideInLoop(*take);
    HideInLoop(*decline);
  });
  do {
    // `decline` has to stay last, as `AsyncWaitForClick` reports the last button when it gives up
    // waiting.
    bool isTaken = co_await UIHelper::AsyncWaitForClick(token, take, decline) == 0;
    // The choice is tracked before the film plays, so a film that fails still counts as taken, and
    // each retry counts again.
    if (auto& event = isTaken ? film.taken : film.declined; !event.empty()) OmbKitWrapper::TrackEvent(event);
    if (!isTaken) co_return false;
    if (co_await take.AsyncWatch(token)) co_return true;
  } while (film.mayRetry);
  co_return false;
}

void HintButton::OnInit() {
  glowAnimator->Init();
}

void HintButton::SetHintsCountImmediately(int count) {
  // Zero and negative counts both bring up the ad button, and the count label then keeps its old
  // text.
  bool hasHints = count >= 1;
  hasHints ? adsButton->HideImmediately() : adsButton->ShowImmediately();
  hasHints ? countButton->ShowImmediately() : countButton->HideImmediately();
  if (hasHints) freeHintsCountText->SetRawNumber(count);
}

BuyButtonView& BuyButtonView::ShowActive() {
  active->SetActive(true);
  inactive->SetActive(false);
  return *this;
}
BuyButtonView& BuyButtonView::ShowInactive() {
  active->SetActive(false);
  inactive->SetActive(true);
  return *this;
}
/// The price shakes its head, and the counter tells why.
void BuyButtonView::OnClickFail() {
  // Only a click on the inactive look is answered as a refusal.
  if (!inactive->IsActive()) return;
  refusal->Play();
  Sound::PlaySound(SoundType::RubberCollision);
  auto& gems = Counters().GemCounter();
  // Without this, a running attention would only take the new count and finish its current round
  // first; now it starts afresh at once.
  gems.DisableAttention();
  gems.EnableAttention(1);
}
BuyButtonView& BuyButtonView::SetPriceText(const std::string& text) {
  if (!lockPriceText)
    for (auto& label : priceText) label->text = text;
  return *this;
}
BuyButtonView& BuyButtonView::SetPurchaseText(const std::string& text) {
  if (!lockPurchaseText)
    for (auto& label : purchaseText) label->text = text;
  return *this;
}

}  // namespace Vadirivu
