#include "band_challenge/visit/request.h"
#include "band_challenge/visit/visit.h"
#include "services/progress/purse.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

// The player is out of bands, or out of turns, and may get more.

namespace Vadirivu::RubberChallenge::Visit {

using namespace Tornquil::RemoteConfig;
using ToolKit::EventKey;

static const RubberChallengeConfig& Prices() {
  return RemoteConfig::GetConfig<RubberChallengeConfig>();
}
static int Price() {
  return std::max(*Prices().GemsForPurchaseRubbers, 0);
}
static void TrackClick(const char* event) {
  OmbKitWrapper::TrackEvent(EventKey{ID(event)});
}

Task<bool> VisitBase::Offer(CancellationToken token) {
  bool hasGems = offer != OfferKind::RubbersForAd, isC = offer >= OfferKind::GemsForAd;
  auto& shown = *Challenge().offerScreen;
  shown.AdsBtn_CVersion.Choose();
  shown.BuyBtn_CVersion.Choose();
  shown.WatchAdAnimator->Aim(*shown.AdsBtn_CVersion->Rect);
  auto& ad = isC ? *shown.AdsBtn_CVersion : hasGems ? *shown.AdsBtn_BVersion : *shown.AdsBtn_AVersion;
  auto& buy = isC ? *shown.BuyBtn_CVersion : *shown.BuyBtn_BVersion;
  auto& gems = Counters().SourceGemCounter();
  CancellationSource open(token);
  phase = "offer";

  shown.C->SetActive(isC);
  shown.Offer(OfferedTurns() > 0, HasBoard());
  Screen().MoveRubberCounterUp();
  ShowInLoop(shown);
  ad.Offer(ToolKit::RewardedKey{ID("Rubbers")}, open.Token());
  buy.SetPriceText(std::to_string(Price()));
  if (hasGems) {
    gems.SetupMax(-1).SetupStartImmediately(Purse::Get(Currency::Gems));
    ShowInLoop(gems);
    Counters().hammersCounterContainer->Counter().HideImmediately();  // they buy nothing here
  }
  if (offer == OfferKind::GemsForAdWithGoal) {
    shown.PopupGoal->UpdateConditions(Progress().Conditions, false);
    ShowInLoop(*shown.Popup);
  }
  ShowInLoop(ad);
  if (isC) ShowInLoop(buy);
  RefreshOffer();
  DelayedShowInLoop(*shown.SkipBtn, *RemoteConfig::GetConfig<UIConfig>().RubberChallengeScreenMaybeLaterDelay,
                    open.Token());
  if (offer == OfferKind::GemsForAd) DrawEye(open.Token()).Forget();
  if (HopsWhenIdle()) HintWhenIdle(4, 5, open.Token()).Forget();

  open.Token().OnCancel([&shown, &ad, &buy, &gems] {
    shown.WatchAdAnimator->Stop();
    HideAll(shown, ad, buy, *shown.SkipBtn, *shown.Popup, gems);
    Screen().MoveRubberCounterDown();
  });
  co_return co_await AwaitOffer(ad, buy, gems, open.Token());
}

/// Until the player has more bands (true), or does without.
Task<bool> VisitBase::AwaitOffer(AdsButton& ad, BuyButtonView& buy, UniversalCounter& gems,
                                 CancellationToken token) {
  bool isC = offer >= OfferKind::GemsForAd;
  for (;;) {
    int clicked = co_await UIHelper::AsyncWaitForClick(token, ad, buy, *Challenge().offerScreen->SkipBtn);
    if (clicked == 2) {
      TrackClick("RubberChallengeSkip");
      Haptics::Play(HapticType::MediumImpact);
      co_return false;
    }
    if (clicked == 1) {
      TrackClick("RubberChallengeAddRubbers");
      if (TryBuyRubbers()) co_return true;
    } else {
      TrackClick(isC ? "RubberChallengeAddGems" : "RubberChallengeAddRubbers");
      bool isEarned = co_await ad.AsyncWatch(token);
      if (isEarned && !isC) {
        GiveRubbers();
        co_return true;
      }
      if (isEarned) GiveGems();
    }
    gems.SetupStart(Purse::Get(Currency::Gems));
    RefreshOffer();
  }
}

/// Each further offer for the same thing gives a little more.
void VisitBase::RefreshOffer() {
  int bought = Saver().Deserialize<int>(SaverKeys::RubberChallengeRewardedOfferCount);
  int films = Saver().Deserialize<int>(SaverKeys::RubberChallengeGemsOfferCount);
  bool isC = offer >= OfferKind::GemsForAd, canPay = Purse::Get(Currency::Gems) >= Price();
  int first = isC ? Prices().InitialRubbersNumberCanBePurchasedByGems
                  : Prices().InitialRubbersNumberCanBePurchasedByReward;
  _offeredRubbers = std::max(first + bought * Prices().StepIncreasingRubbersNumberPerPurchase, 1);
  // One film is enough to buy them.
  _offeredGems = std::max(
      Prices().GemsPerRewardPurchaseOnRubberChallenge + films * Prices().StepIncreasingGemsPerPurchase,
      std::max(Price() - Purse::Get(Currency::Gems), 0));

  auto rubbers = "+" + std::to_string(OfferedTurns() ? OfferedTurns() : _offeredRubbers),
       gems = "+" + std::to_string(_offeredGems);
  auto& shown = *Challenge().offerScreen;
  shown.AdsBtn_AVersion->SetupSign(rubbers);
  shown.AdsBtn_BVersion->SetupSign(rubbers);
  shown.AdsBtn_CVersion->SetupSign(gems);
  for (auto* buy : {&*shown.BuyBtn_BVersion, &*shown.BuyBtn_CVersion}) {
    buy->SetPurchaseText(rubbers);
    canPay ? buy->ShowActive() : buy->ShowInactive();
    buy->SetInteractable(canPay);
  }
  if (offer != OfferKind::RubbersForEither) return;
  SetShowInLoop(*shown.BuyBtn_BVersion, canPay);
  SetShowInLoop(*shown.AdsBtn_BVersion, !canPay);
}

/// The payment and what it buys are saved together.
bool VisitBase::TryBuyRubbers() {
  if (!Purse::Pay(Currency::Gems, Price(), ToolKit::SoftCurrencyKey{ID("Rubbers")})) return false;
  GiveRubbers();
  return true;
}
void VisitBase::GiveRubbers() {
  Saver().Serialize(Saver().Deserialize<int>(SaverKeys::RubberChallengeRewardedOfferCount) + 1,
                    SaverKeys::RubberChallengeRewardedOfferCount);
  Progress().AddRubbers(OfferedTurns() > 0 ? 0 : _offeredRubbers);  // the player gets what he is told
  Sound::PlaySound(SoundType::RedadeBuyRubbers);
}
void VisitBase::GiveGems() {
  Purse::Book(Currency::Gems, _offeredGems, ToolKit::SoftCurrencyKey{ID("Rubbers")});
  Saver().Serialize(Saver().Deserialize<int>(SaverKeys::RubberChallengeGemsOfferCount) + 1,
                    SaverKeys::RubberChallengeGemsOfferCount);
  Saver().Save();
  Sound::PlaySound(SoundType::UiGemCollect);
}

/// Throws a band at the button that offers a film.
Task<> VisitBase::DrawEye(CancellationToken token) {
  if (RemoteConfig::GetConfig<VariantsConfig>().RubberChallengeOfferAdAnimationEnabled == 0) co_return;
  for (;;) {
    auto flight = Challenge().offerScreen->WatchAdAnimator->Play();
    co_await Delay(1.2f, token);
    co_await flight.WaitForEnd(token);
  }
}

}  // namespace Vadirivu::RubberChallenge::Visit
