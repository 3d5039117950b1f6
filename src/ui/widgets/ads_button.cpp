#include "ui/widgets/ads_button.h"

#include "services/publisher/omb_kit.h"
#include "services/sound/sounds.h"
#include "ui/widgets/counters.h"

namespace Vadirivu {

static const NamedComponent<AdsButton> adsButton("AdsButton");
static const NamedComponent<HintButton> hintButton("HintButton");
static const NamedComponent<BuyButtonView> buyButton("BuyButtonView");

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
  return adsType == AdsType::Inter && OmbKit::Get().isInterstitialAvailable(adsKey);
}

void AdsButton::OnBeforeShow() {
  ButtonView::OnBeforeShow();
  if (adsType == AdsType::Rewarded) OmbKit::Get().trackRewardedOffer(adsKey);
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

void HintButton::OnInit() {
  glowAnimator->Init();
}

void HintButton::SetHintsCountImmediately(int count) {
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
  if (!inactive->IsActive()) return;
  refusal->Play();
  Sound::PlaySound(SoundType::RubberCollision);
  auto& gems = Counters().GemCounter();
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
