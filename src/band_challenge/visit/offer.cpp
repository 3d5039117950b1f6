/*
 * Shows an offer and repeats it until the player takes the goods or skips. Offer sets up the
 * counters and the goal, then PlayOffer loops: NextTerms works out the amounts, a click is
 * awaited, and GiveGoods or GiveGems hands them over. Gems won by a film keep the loop going,
 * since they can then pay for the goods; goods end it with true, a skip with false. NextTerms
 * leaves its amounts in members that the two Give methods read, so it has to run before them.
 */
#include <fmt/format.h>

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

Task<bool> OfferBase::PlayOffer(Look look, Ref<RubberChallengeOffer> shown, Ref<RubberChallengeMain> screen,
                                CancellationToken token) {
  // The comparison leans on the order of OfferKind: GemsForAd and whatever stands after it share
  // the layout with both buttons, a film for gems and gems for bands.
  bool isEither = look.kind == OfferKind::RubbersForEither, isC = look.kind >= OfferKind::GemsForAd;
  shown->AdsBtn_CVersion.Choose();
  shown->BuyBtn_CVersion.Choose();
  Ref film = isC ? *shown->AdsBtn_CVersion : isEither ? *shown->AdsBtn_BVersion : *shown->AdsBtn_AVersion;
  Ref buy = isC ? *shown->BuyBtn_CVersion : *shown->BuyBtn_BVersion;
  phase = "offer";
  shown->C->SetActive(isC);
  shown->WatchAdAnimator->Aim(*film->Rect);
  shown->Offer(look.isOnBoard);
  screen->MoveRubberCounterUp();
  CancellationSource open(token);
  film->Offer(look.film, open.Token());
  ShowAll(*shown, *film);
  if (isC) ShowInLoop(*buy);
  DelayedShowInLoop(*shown->SkipBtn, look.later, open.Token());
  // Hiding hangs on the token, so no return or continue below has to do it.
  open.Token().OnCancel([=] {
    HideAll(*shown, *film, *buy, *shown->SkipBtn);
    screen->MoveRubberCounterDown();
  });

  for (;;) {
    // Worked out anew in each round, because gems from a film change the balance, and with it
    // canPay and the reward of the next film.
    auto terms = NextTerms();
    bool canPay = Purse::Get(Currency::Gems) >= terms.price;
    constexpr auto bandIcon = "<sprite=5>", moveIcon = "<sprite=7>";
    auto goods = fmt::format("+{}{}", terms.bands, bandIcon);
    // Three turns and five bands read as +3 and the move icon, then +5 and the band icon.
    if (terms.turns > 0) goods = fmt::format("+{}{} ", terms.turns, moveIcon) + goods;
    film->SetupSign(isC ? "+" + std::to_string(terms.gems) : goods);
    buy->SetPurchaseText(goods).SetPriceText(std::to_string(terms.price));
    canPay ? buy->ShowActive() : buy->ShowInactive();
    // With too few gems the button can still take a click when leadsToFilm is set; the failed
    // payment then draws attention to the film button.
    buy->SetInteractable(canPay || look.leadsToFilm);
    if (isEither) SetShowInLoop(*buy, canPay), SetShowInLoop(*film, !canPay);

    // The result is the position in this list: 0 for the film, 1 for buying, 2 for the skip.
    int clicked = co_await UIHelper::AsyncWaitForClick(open.Token(), *film, *buy, *shown->SkipBtn);
    TrackOffer(clicked == 2          ? "RubberChallengeSkip"
               : clicked == 0 && isC ? "RubberChallengeAddGems"
                                     : "RubberChallengeAddRubbers");
    if (clicked == 2) {
      Haptics::Play(HapticType::MediumImpact);
      co_return false;
    }
    if (clicked == 1 && !Purse::Pay(Currency::Gems, terms.price, ToolKit::SoftCurrencyKey{ID("Rubbers")})) {
      film->EnableAttention(1);
      continue;
    }
    // A watch that comes back false gives nothing, and the offer stays open.
    if (clicked == 0 && !co_await film->AsyncWatch(open.Token())) continue;
    if (clicked == 0 && isC) {
      GiveGems();
      continue;
    }
    GiveGoods();
    if (clicked == 1 || !isEither) Sound::PlaySound(SoundType::RedadeBuyRubbers);
    co_return true;
  }
}

static const RubberChallengeConfig& Prices() {
  return RemoteConfig::GetConfig<RubberChallengeConfig>();
}

Task<bool> VisitBase::Offer(CancellationToken token) {
  auto& shown = *Challenge().offerScreen;
  auto& gems = Counters().SourceGemCounter();
  CancellationSource open(token);
  if (offer != OfferKind::RubbersForAd) {
    gems.SetupMax(-1).SetupStartImmediately(Purse::Get(Currency::Gems));
    ShowInLoop(gems);
    Counters().hammersCounterContainer->Counter().HideImmediately();  // they buy nothing here
  }
  if (offer == OfferKind::GemsForAdWithGoal) {
    shown.PopupGoal->UpdateConditions(Progress().Conditions, false);
    ShowInLoop(*shown.Popup);
  }
  open.Token().OnCancel([&shown, &gems] {
    shown.WatchAdAnimator->Stop();
    HideAll(*shown.Popup, gems);
  });
  float later = *RemoteConfig::GetConfig<UIConfig>().RubberChallengeScreenMaybeLaterDelay;
  auto playing = PlayOffer({offer, ToolKit::RewardedKey{ID("Rubbers")}, later, HasBoard()}, shown, Screen(),
                           open.Token());
  if (offer == OfferKind::GemsForAd) DrawEye(open.Token()).Forget();
  if (HopsWhenIdle()) HintWhenIdle(4, 5, open.Token()).Forget();
  co_return co_await std::move(playing);
}

/// Each further offer for the same thing gives a little more.
OfferBase::Terms VisitBase::NextTerms() {
  int bought = Saver().Deserialize<int>(SaverKeys::RubberChallengeRewardedOfferCount);
  int films = Saver().Deserialize<int>(SaverKeys::RubberChallengeGemsOfferCount);
  // Owning 30 at a price of 100, the player lacks 70, so a film that would otherwise give 50 gives
  // 70.
  int owned = Purse::Get(Currency::Gems), price = std::max(*Prices().GemsForPurchaseRubbers, 0);
  int first = offer >= OfferKind::GemsForAd ? Prices().InitialRubbersNumberCanBePurchasedByGems
                                            : Prices().InitialRubbersNumberCanBePurchasedByReward;
  // With a first amount of 5, a step of 2 and goods taken 3 times before, 5 + 3 * 2 = 11 bands are
  // offered.
  _offeredRubbers = std::max(first + bought * Prices().StepIncreasingRubbersNumberPerPurchase, 1);
  // One film is enough to buy them.
  _offeredGems = std::max(
      Prices().GemsPerRewardPurchaseOnRubberChallenge + films * Prices().StepIncreasingGemsPerPurchase,
      std::max(price - owned, 0));
  Counters().SourceGemCounter().SetupStart(owned);
  return {_offeredRubbers, OfferedTurns(), price, _offeredGems};
}

void VisitBase::GiveGoods() {
  // Goods count here whether they came by gems or by film, while GiveGems keeps its own count, so
  // the two amounts grow independently.
  Saver().Serialize(Saver().Deserialize<int>(SaverKeys::RubberChallengeRewardedOfferCount) + 1,
                    SaverKeys::RubberChallengeRewardedOfferCount);
  Progress().AddRubbers(_offeredRubbers);
}
void VisitBase::GiveGems() {
  Purse::Book(Currency::Gems, _offeredGems, ToolKit::SoftCurrencyKey{ID("Rubbers")});
  Saver().Serialize(Saver().Deserialize<int>(SaverKeys::RubberChallengeGemsOfferCount) + 1,
                    SaverKeys::RubberChallengeGemsOfferCount);
  Saver().Save();
  Sound::PlaySound(SoundType::UiGemCollect);
}
void VisitBase::TrackOffer(const char* event) {
  OmbKitWrapper::TrackEvent(EventKey{ID(event)});
}

/// Throws a band at the button that offers a film.
Task<> VisitBase::DrawEye(CancellationToken token) {
  if (RemoteConfig::GetConfig<VariantsConfig>().RubberChallengeOfferAdAnimationEnabled == 0) co_return;
  for (;;) {
    auto flight = Challenge().offerScreen->WatchAdAnimator->Play();
    // Throws start at least 1.2 seconds apart, even if a flight ends sooner.
    co_await Delay(1.2f, token);
    co_await flight.WaitForEnd(token);
  }
}

}  // namespace Vadirivu::RubberChallenge::Visit
