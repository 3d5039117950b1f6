#pragma once

#include "ui/views/buttons.h"

namespace Vadirivu {

NAMED_ENUM(AdsType, None, Inter, Rewarded)

/// A button that shows a film first. While there is none, it says so. It wakes a moment later, and not while thumbs tap
/// about: nobody shall get a film for a tap that was meant for what was there before.
///
///   { "template": "ui/ad-button-green.json", "name": "RewardedButton" }
///
///   if (co_await OfferFilm({placement}, *screen.RewardedButton, *screen.SkipButton, t)) Pay();
///
/// Beside more than one other button:
///
///   screen.RewardedButton->Offer(placement, t);
///   while (int clicked = co_await UIHelper::AsyncWaitForClick(t, *close, *screen.RewardedButton, *buy))
///     if (clicked == 1 && co_await screen.RewardedButton->AsyncWatch(t)) Pay();
///
/// Pay before you wait for anything else: what is booked in the frame in which the film ends is saved with it.
class AdsButton : public ButtonView {
 public:
  AdsButton() { wakesAfter = 0.4f, needsRest = Rest::Everywhere; }

  /// Once for each change.
  Signal<> OnAdsLoaded, OnAdsUnloaded;
  /// Its film begins (true), and has ended.
  Signal<bool> OnWatching;

  /// This film, as long as the token lasts. Call it before `Show`, which tells the publisher what is offered.
  void Offer(const std::string& placement, const CancellationToken& until);
  /// Plays it. True when the player has seen it to its end.
  Task<bool> AsyncWatch(CancellationToken token);

  AdsButton& SetupAdsType(AdsType type);
  AdsButton& SetupAdsKey(const std::string& placement);
  /// Keeps checking for a film until `StopCheckAds`.
  AdsButton& StartCheckAds();
  AdsButton& StopCheckAds();
  /// Takes effect at the next change, so call it before `StartCheckAds`, which reports the current state.
  AdsButton& StartBlinkIfAdsReady();
  AdsButton& StopBlinkIfAdsReady();
  bool IsAdsReady() const;

  FIELDS_OF(ButtonView, loadingView, normalView, adsType, adsKey)

 protected:
  void OnBeforeShow() override;
  void OnUpdateShow() override;

 private:
  Task<> CheckAds(CancellationToken token);
  void SetReady(bool isReady);

  Ref<SceneObject> loadingView, normalView;
  AdsType adsType = AdsType::Rewarded;
  std::string adsKey = "ad_rewarded_unset";
  CancellationSource _check{Token()}, _blinks{Token()};
};

struct Film {
  std::string placement;
  std::string taken{}, declined{};  // events for the publisher
  float later = 0;                  // seconds until the way round it comes; at once while there is no film
  bool mayRetry = true;             // else a film that fails is the way round it
};
/// Shows both buttons until the player has seen the film (true), or has taken the way round it (false).
Task<bool> OfferFilm(Film film, AdsButton& take, ButtonView& decline, CancellationToken token);

/// A button for hints: the player uses up those that he has, then each costs a film.
class HintButton : public View {
 public:
  Vadirivu::AdsButton& AdsButton() const { return *adsButton; }
  ButtonView& CountButton() const { return *countButton; }
  Vadirivu::GlowAnimator& GlowAnimator() const { return *glowAnimator; }
  void SetHintsCountImmediately(int count);

  FIELDS_OF(View, adsButton, countButton, freeHintsCountText, glowAnimator)

 protected:
  void OnInit() override;

 private:
  Ref<Vadirivu::AdsButton> adsButton;
  Ref<ButtonView> countButton;
  Ref<UITextComponent> freeHintsCountText;
  Ref<Vadirivu::GlowAnimator> glowAnimator;
};

/// Sells something for what the player owns, and is grey while he has too little:
///
///   { "template": "ui/price-button.json", "name": "UnlockButton" }
///
///   button->SetPurchaseText("New band").SetPriceText("<sprite=0>300");
///   gems < 300 ? button->ShowInactive() : button->ShowActive();
class BuyButtonView : public ButtonView {
 public:
  BuyButtonView() { wakesAfter = 0.4f, needsRest = Rest::Everywhere; }
  BuyButtonView& ShowActive();
  BuyButtonView& ShowInactive();
  BuyButtonView& SetPriceText(const std::string& text);
  BuyButtonView& SetPurchaseText(const std::string& text);

  FIELDS_OF(ButtonView, priceText, purchaseText, lockPriceText, lockPurchaseText, active, inactive, refusal)

 protected:
  void OnClickFail() override;

 private:
  std::vector<Ref<Engine::Label>> priceText, purchaseText;
  bool lockPriceText = false, lockPurchaseText = false;  // keeps what data wrote
  Ref<SceneObject> active, inactive;
  Ref<ToolKit::SequenceAnimator> refusal;  // of the price
};

}  // namespace Vadirivu
