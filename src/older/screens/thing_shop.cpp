/*
 * Shows three things and waits for clicks until the player has taken one or closes the window.
 * Play sets the prices, runs the click loop and hands the taken id to the challenge's progress;
 * Buy does the paying, and Refresh redraws both prices whenever the gems change. What runs beside
 * the loop, such as the beckoning, the hand and the film offers, hangs on one cancellation source,
 * which is cancelled before the window hides.
 */
#include "older/screens/thing_shop.h"

#include "engine/core/random.h"
#include "older/data/counters.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/sound/haptics.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::Older {

using Engine::Random;
constexpr const char* source = "rubber_band_challenge_popup";
// As the largest int it lies above the gems a player has, so Refresh shows the button inactive.
constexpr int soldOut = std::numeric_limits<int>::max();

/// The player can nearly always pay for the first; the second makes him want more gems.
static int CommonPrice(int gems) {
  // With 3 gems the floor makes it 5, which he can't pay yet.
  return std::max(gems - Random::Get().Int(0, 2), 5);
}
static int RarePrice(int gems) {
  // Out of reach when it is set: 9 gems give a price of 10, and 10 gems at least 11.
  return gems < 10 ? 10 : gems + Random::Get().Int(1, 20);
}

Task<bool> ThingShop::Play(const ItemCatalogue& items, ChallengeProgress& progress, bool isAgain,
                           CancellationToken token) {
  static const std::string shownKey = "FIRST_SHOW_RUBBER_CHALLENGE_POPUP";
  // Read before the next line writes it, or no visit would count as the first.
  bool isKnown = Saver().Deserialize<bool>(shownKey);
  Saver().Serialize(true, shownKey);
  Saver().Serialize(Saver().Deserialize<int>("RubberBandPopupNumber") + 1, "RubberBandPopupNumber");
  Saver().Save();
  const ItemPool* pools[] = {&items.Pool("Common"), &items.Pool("Rare"), &items.Pool("Reward")};
  const Card* cards[] = {&common, &rare, &reward};
  for (int i = 0; i < 3; ++i) {
    auto& thing = items.At(pools[i]->First());
    cards[i]->icon->sprite = thing.icon;
    cards[i]->name->SetText(OmbKitWrapper::GetLocalizedString(thing.name));
  }
  // On a repeated visit the members still hold the earlier prices, so the shop must have been
  // played once with isAgain false.
  if (!isAgain) {  // how often he looks doesn't change them
    _commonPrice = pools[0]->items.empty() ? soldOut : CommonPrice(Gems().Get());
    _rarePrice = pools[1]->items.empty() ? soldOut : RarePrice(Gems().Get());
  }
  Refresh();
  CancellationSource open(token);
  // A film for gems or a payment can change which prices are within reach while the window is
  // open.
  Gems().Changed.Subscribe(open.Token(), [this](int, int) { Refresh(); });
  film->Offer("ad_rewarded_rubberchallengetitem", open.Token());
  moreGems->Offer("ad_rewarded_rubberchallengetgems", open.Token());
  for (View* view : std::initializer_list<View*>{&*buyCommon, &*buyRare, &*film, &*moreGems, &*close})
    view->ShowImmediatelySafe();
  Show();
  if (!isKnown) Introduce(open.Token()).Forget();
  if (!isAgain) Beckon(open.Token()).Forget();

  int taken = -1;
  // A failed payment or an unfinished film changes neither condition, so the loop waits for the
  // next click.
  for (bool isOpen = true; isOpen && taken < 0;) {
    switch (
        co_await UIHelper::AsyncWaitForClick(open.Token(), *buyCommon, *buyRare, *film, *moreGems, *close)) {
      case 0:
        // Paid first: the pool gives up its thing only after the gems are gone.
        if (Buy(_commonPrice)) taken = pools[0]->Take();
        break;
      case 1:
        if (Buy(_rarePrice)) taken = pools[1]->Take();
        break;
      case 2:
        if (co_await film->AsyncWatch(open.Token())) taken = pools[2]->Take();
        break;
      case 3:
        if (co_await moreGems->AsyncWatch(open.Token())) {
          // This doesn't end the loop, so that he can spend the gems here.
          Purse::Add(Currency::Gems, 30, source);
        }
        break;
      default:
        isOpen = false;
    }
  }
  // Told before the wait below, so that a cancelled hiding can't lose what he took.
  if (taken >= 0) progress.Buy(taken);
  // Takes the hand away and ends the beckoning before the window moves out.
  open.Cancel();
  co_await Hide().WaitForEnd(token);
  co_return taken >= 0;
}

void ThingShop::Refresh() {
  auto refresh = [](BuyButtonView& button, int price) {
    button.SetPriceText(price == soldOut ? "---" : "<sprite=0>" + std::to_string(price));
    // Having exactly the price is enough: 20 gems light up a button for 20.
    Gems().Get() < price ? button.ShowInactive() : button.ShowActive();
  };
  refresh(*buyCommon, _commonPrice);
  refresh(*buyRare, _rarePrice);
}

bool ThingShop::Buy(int price) {
  bool isPaid = Purse::Pay(Currency::Gems, price, source);
  // Too few gems: the eye is led to the film that brings some.
  isPaid ? Haptics::Play(HapticType::MediumImpact) : moreGems->EnableAttention(1);
  return isPaid;
}

Task<> ThingShop::Beckon(CancellationToken token) {
  for (;;) {
    co_await Delay(2, token);
    for (const Card* card : {&common, &rare, &reward}) {
      // Each punch lasts 0.5 seconds but the next starts after 0.25, so neighbours overlap; a
      // round takes 2.75 seconds.
      Engine::PunchScale(card->icon->Object().transform, Vector3(0.15f), 0.5f);
      co_await Delay(0.25f, token);
    }
  }
}

Task<> ThingShop::Introduce(CancellationToken token) {
  Ref<TutorialHands> hands = UIMain::Get().GetWindow<TutorialHands>();
  // Registered before the first wait, so that closing the window early hides the hand as well.
  token.OnCancel([hands] { hands->obliqueHand->HideImmediatelySafe(), hands->HideImmediatelySafe(); });
  co_await Delay(0.6f, token);  // it is still coming
  CancellationSource shown(token);
  auto below = [this] {  // so that price and names stay free
    auto corners = buyCommon->Rect->Corners();
    return TutorialHands::OnScreen((corners[0] + corners[3]) / 2.f);
  };
  hands->PointAt(*hands->obliqueHand, below, shown.Token());
  co_await Delay(3, token);  // it lies over the name of another thing
}

static const NamedComponent<ThingShop> thingShop("Older.ThingShop");

}  // namespace Vadirivu::Older
