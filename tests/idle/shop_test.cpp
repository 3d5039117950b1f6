/*
 * Plays the toy shop frame by frame and checks that money, goods and progress survive what the
 * player does. The fixture loads the shop's data and the UI once; a test then enters a shop, warps
 * the player to a zone, waits for a condition and leaves, which saves and destroys the world.
 * Entering again must restore what was there, so records meant to be found are put into the saver
 * before Enter. References into a shop go stale with Leave. Separate tests cover the holders' slot
 * rules and the timer.
 */
#include "idle/shop.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../saving.h"
#include "framework/async_loop.h"
#include "idle/timer.h"
#include "services/publisher/omb_kit.h"
#include "services/saving/saver_keys.h"
#include "ui/splash/splash.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Idler {

using enum ProductHolderID;
using ProductType::YellowRubber, ProductType::Duck;

struct ToyShop : SavingTest {
  ToyShop() {
    Random::Get().Seed(1);
    auto& info =
        Template<Info>(
            Engine::ParseData(
                R"({ "components": { "Idle.Info": { "data": "idle/shop.json", "texts": "idle/texts.json" } } })",
                "info"))
            .Clone(scene->Root());
    info.Init();
    Template<>(Engine::ParseData(R"({ "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} },
      "children": [{ "template": "idle/screen.json" }, { "template": "ui/screens/hud.json" }] })",
                                 "ui"))
        .Clone(scene->Root());
    UIMain::Get().Init();
  }
  ~ToyShop() override {
    Leave();
    SharedData::Reset();
  }

  // Expects that the last visit was left, since it overwrites world without destroying the old
  // one. It returns after six frames, a tenth of a second, so the shop a test receives has already
  // run a little.
  Shop& Enter() {
    world = Template<>("idle/scene.json").Clone(scene->Root());
    auto& shop = world->Get<Shop>();
    shop.Init();
    Wait(0.1f);
    return shop;
  }
  // May be called twice: world is emptied, so the destructor's call does nothing after a test that
  // has already left. Save needs the living shop and comes before Destroy.
  void Leave() {
    if (!world) return;
    world->Get<Shop>().Save();
    world->Destroy();
    world = {};
    Wait(0.1f);
  }
  // Counts frames, 60 to a second, and rounds parts of a frame up; 0.55 gives 33 frames.
  static void Wait(float seconds) {
    for (int i = 0; i < seconds * 60; ++i) Engine::FrameLoop::Get().RunFrame();
  }
  // Asks before each frame and once more at the end, so a condition met at once costs no frame,
  // and a condition has to stand being asked again after it came true.
  template <class Condition>
  static bool WaitFor(Condition isMet, float seconds = 30) {
    for (int i = 0; i < seconds * 60 && !isMet(); ++i) Engine::FrameLoop::Get().RunFrame();
    return isMet();
  }

  Ref<SceneObject> world;
};

TEST_F(ToyShop, NoCoinIsLostOrPaidTwice) {
  Purse::Set(Currency::Hammers, 13);
  for (float stay : {0.55f, 0.75f, 1.f, 3.f}) {  // he leaves while the coins fly
    auto& shop = Enter();
    auto& spawner = shop.Find(1);
    shop.player->Warp(spawner.FirstZone().middle);
    Wait(stay);
    // A coin is either in the purse or counted as paid, also in mid-flight. The paid part carries
    // over, so the four stays add up to one price of 10 out of the 13.
    EXPECT_EQ(Purse::Get(Currency::Hammers) + spawner.Paid(), 13) << stay;
    Leave();
  }
  auto& shop = Enter();
  EXPECT_TRUE(shop.Find(1).IsUnlocked());
  EXPECT_EQ(shop.Find(2).State(), BuildingState::Locked) << "the next is for sale";
  EXPECT_EQ(Purse::Get(Currency::Hammers), 3);

  // Notes are his when they leave the pile.
  auto& counter = shop.Find(2);
  counter.Unlock();
  for (int i = 0; i < 30; ++i)
    counter.HolderOf(Money).Add(shop.items->Create(ProductType::Money, Vector3(0)), MoveType::Warp);
  Purse::Set(Currency::Dollars, 0);
  shop.player->Warp(counter.Zone(ColliderID::Money).middle);
  // Stops in the middle of the collecting, so that some notes still lie there; a note brings one
  // dollar here, hence 30 - left.
  Wait(0.4f);
  int left = counter.HolderOf(Money).Count();
  EXPECT_GT(left, 0);
  EXPECT_EQ(Purse::Get(Currency::Dollars), 30 - left);
  Leave();
  EXPECT_EQ(Enter().Find(2).HolderOf(Money).Count(), left);
}

TEST_F(ToyShop, WhatIsPaidIsBoughtThoughHeLeavesWhileTheLastCoinFlies) {
  Purse::Set(Currency::Hammers, 10);
  auto& shop = Enter();
  shop.player->Warp(shop.Find(1).FirstZone().middle);
  // The narrow moment the test is about: all 10 are paid, but the last coin hasn't landed and the
  // building isn't unlocked. On the next entry the shop has to conclude from the paid sum that it
  // is bought.
  ASSERT_TRUE(WaitFor([&] { return shop.Find(1).Paid() == 10; }));
  ASSERT_FALSE(shop.Find(1).IsUnlocked());
  Leave();
  testing::internal::CaptureStderr();
  auto& again = Enter();
  EXPECT_TRUE(again.Find(1).IsUnlocked());
  EXPECT_EQ(again.Find(2).State(), BuildingState::Locked);
  EXPECT_EQ(SavedStateOf(1), BuildingState::Unlocked);
  EXPECT_EQ(again.info->GetCustomersPassedFromCashRegisterBeginWith(1), 0);
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST_F(ToyShop, WithADamagedRecordTheFirstMoneyLiesThereAgain) {
  // A bare string where the shop keeps a state of its own; it can't be read as one, and the
  // tutorial money has to start afresh.
  saver->Serialize(std::string("damaged"), std::string(SaverKeys::IdlerTutorialMoneyState) + "Main");
  auto& shop = Enter();
  shop.Find(1).Unlock();
  Wait(0.1f);
  shop.player->Warp(shop.Points("TutorialMoneyPointsPointsRoot1")[0]);
  EXPECT_TRUE(WaitFor([] { return Purse::Get(Currency::Dollars) > 0; }, 1));
}

TEST_F(ToyShop, AnArrowLeadsToTheFirstMoney) {
  auto& shop = Enter();
  for (int building : {1, 2, 3}) shop.Find(building).Unlock();
  auto& tray = shop.Find(3).HolderOf(Main);
  while (!tray.IsFull()) tray.Add(shop.items->Create(YellowRubber, Vector3(0)), MoveType::Warp);
  shop.player->Warp({0, 7.6f});
  auto& arrow = *world->Find("Arrow");
  // The arrow counts as there when it is active and within 0.1 of the counter's main zone on the
  // floor; its height is left out, as the floor's second coordinate is z.
  auto isAtCounter = [&] {
    auto& place = arrow.transform.LocalPosition();
    return arrow.IsActive() && shop.Find(2).Zone(ColliderID::Main).Meets({place.x, place.z}, 0.1f);
  };
  EXPECT_TRUE(WaitFor(isAtCounter)) << "somebody wants to pay";
  shop.player->Warp(shop.Find(2).Point(PointID::CashierPoint));
  EXPECT_TRUE(WaitFor([&] {
    return shop.info->CustomersPassedFromCashRegister() > 0 && shop.Find(2).HolderOf(Money).IsEmpty();
  }));
  Wait(0.1f);
  shop.player->Warp({0, 7.6f});
  Wait(0.1f);
  EXPECT_FALSE(arrow.IsActive());
  EXPECT_TRUE(WaitFor(isAtCounter, 40)) << "he stands about, and the next one wants to pay";
}

TEST_F(ToyShop, WhoCantGetThereArrivesAllTheSame) {
  auto& shop = Enter();
  auto& customer = shop.CreatePerson(CharacterType::Customer, {0, 3});
  // The middle of the counter's own body, a spot nobody can walk to; the walk must end all the
  // same.
  auto inside = Area(shop.Numbers().plan.SiteOf(2).body).middle;
  customer.GoTo(inside, {0, 0});
  EXPECT_TRUE(WaitFor([&] { return !customer.IsMovingOrRotate(); }, 10));
  customer.GoTo({0, 5}, {0, 0});
  EXPECT_TRUE(WaitFor([&] { return !customer.IsMovingOrRotate(); }, 10));
  // Compared exactly: arriving means standing on the target, not near it.
  EXPECT_EQ(customer.Place(), Vector2(0, 5));
}

class Broken final : public Controller {
  // A throw during the start of the shop, which the visit has to turn into LoopResult::Failed and
  // a logged message.
  void OnInit() override { throw std::runtime_error("no floor"); }
};
static const NamedComponent<Broken> broken("Test.BrokenShop");

TEST_F(ToyShop, AFailedEntryLeadsBack) {
  auto& visit = Template<IAsyncLoop>(Engine::ParseData(R"({ "components": { "Idle.Visit": { "scene": {
      "template": "idle/scene.json", "components": { "Idle.Shop": { "controllers": [{ "Test.BrokenShop": {} }] } } } } } })",
                                                       "visit"))
                    .Clone(scene->Root());
  auto& hud = UIMain::Get().GetWindow<HUD>();
  // Shown beforehand, so that the end can tell whether the counter is visible after a failed
  // visit.
  hud.GemCounter().ShowImmediately();
  testing::internal::CaptureStderr();
  std::optional<LoopResult> result;
  // Captures nothing: captures would live in the lambda, while the coroutine keeps its parameters
  // in its own frame.
  auto play = [](IAsyncLoop& visit, std::optional<LoopResult>& result) -> Task<> {
    result = co_await visit.AsyncRun();
  };
  play(visit, result).Forget();
  EXPECT_TRUE(WaitFor([&] { return result.has_value(); }, 5));
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr("no floor"));
  EXPECT_EQ(result, LoopResult::Failed);
  EXPECT_TRUE(hud.GemCounter().IsVisible());
  EXPECT_FALSE(UIMain::Get().GetWindow<IdlerScreen>().IsVisible());
  Wait(1);
  EXPECT_FALSE(hud.splashView->IsVisible());
}

TEST_F(ToyShop, HoldersKeepTheirOrder) {
  auto& shop = Enter();
  auto& items = *shop.items;
  auto add = [&](Holder& holder, ProductType type) {
    holder.Add(items.Create(type, Vector3(0)), MoveType::Warp);
  };
  auto kinds = [](Holder& holder) {
    std::vector<ProductType> list;
    for (auto* item : holder.Slots()) list.push_back(item ? item->type : ProductType::None);
    return list;
  };
  using enum ProductType;
  std::vector<Vector3> places(4, Vector3(0));
  Holder shelf(items, shop.Object().transform, places, 4, HolderKind::Shelf);
  for (auto type : {Crab, Duck, Turtle}) add(shelf, type);
  EXPECT_EQ(shelf.Find({Duck, Turtle})->type, Duck) << "the first of the list, wherever it lies";
  shelf.Remove(*shelf.Find({Duck}));
  EXPECT_EQ(kinds(shelf), (std::vector{Crab, None, Turtle})) << "the others stay";
  // Slot 0 is taken, so Crab moves over into the gap at 1 and Turtle stays at 2; the pushing stops
  // at the first gap.
  shelf.Insert(items.Create(Octopus, Vector3(0)), 0, MoveType::Warp);
  EXPECT_EQ(kinds(shelf), (std::vector{Octopus, Crab, Turtle}));
  add(shelf, Duck);
  EXPECT_TRUE(shelf.IsFull());
  auto& late = items.Create(Duck, Vector3(0));
  EXPECT_FALSE(shelf.Insert(late, 0, MoveType::Warp));
  EXPECT_EQ(kinds(shelf), (std::vector{Octopus, Crab, Turtle, Duck}));

  Holder gaps(items, shop.Object().transform, places, 4, HolderKind::Shelf);
  gaps.Insert(items.Create(Crab, Vector3(0)), 2, MoveType::Warp);
  EXPECT_EQ(kinds(gaps), (std::vector{None, None, Crab}));
  // Slot 2 is taken and the gap lies before it, so Crab gives way downwards to 1 rather than
  // upwards to the unused fourth place.
  gaps.Insert(items.Create(Duck, Vector3(0)), 2, MoveType::Warp);
  EXPECT_EQ(kinds(gaps), (std::vector{None, Crab, Duck}));
  gaps.Insert(items.Create(Turtle, Vector3(0)), 60, MoveType::Warp);
  EXPECT_EQ(kinds(gaps), (std::vector{None, Crab, Duck, Turtle})) << "the shelf that was saved was longer";
  gaps.Clear();

  Holder stack(items, shop.Object().transform, {}, 3, HolderKind::Stack);
  for (auto type : {Crab, Duck, Turtle}) add(stack, type);
  stack.Remove(*stack.Slots()[0]);
  EXPECT_EQ(kinds(stack), (std::vector{Duck, Turtle})) << "they fall";
  // A limit below the count throws nothing out: two items against one place make Room 1 - 2 = -1,
  // so callers can't count on zero or more.
  stack.SetMaxItems(1);
  EXPECT_TRUE(stack.IsFull());
  EXPECT_EQ(stack.Room(), -1);

  // When the target is full, nothing stays reserved; items taken by somebody else don't count.
  Holder full(items, shop.Object().transform, places, 1, HolderKind::Shelf);
  int moved = 0;
  Engine::CancellationSource run;
  // The transport has 0.1 seconds to choose an item for the empty place, which is then filled by
  // another hand. It must let go of that item: Find with an empty list accepts whatever is free,
  // starting from the end, and sees Duck again.
  RunTransport(items, {shelf, full, {}, MoveType::Warp, 0, 0.2f, 9, false, {}, [&](Item&) { ++moved; }},
               run.Token())
      .Forget();
  Wait(0.1f);
  add(full, Crab);
  Wait(0.3f);
  EXPECT_EQ(moved, 0);
  EXPECT_EQ(shelf.Find({})->type, Duck) << "it is free again";
  full.Clear();
  Wait(0.1f);
  // Duck is taken away in the middle of the transport. The next from the end is Turtle, which
  // arrives alone, so moved is 1, not 2.
  items.Return(*shelf.Find({Duck}, true));
  ASSERT_TRUE(WaitFor([&] { return moved > 0; }, 1));
  EXPECT_EQ(moved, 1);
  EXPECT_EQ(full.All()[0]->type, Turtle);
  run.Cancel();
  for (auto* holder : {&shelf, &stack, &full}) holder->Clear();
}

TEST_F(ToyShop, CustomersAreServedHoweverManyCome) {
  auto& shop = Enter();
  for (int id : {1, 2, 3}) shop.Find(id).Unlock();
  auto& counter = shop.Find(2);
  int served = 0;
  shop.CustomerServed.Subscribe(CancellationToken(), [&](Person&) { ++served; });
  // More than there are places in the line.
  for (int i = 0; i < 13; ++i) {
    auto& customer = shop.CreatePerson(CharacterType::Customer, {4, 2.4f});
    customer.stack->Add(shop.items->Create(YellowRubber, Vector3(0)), MoveType::Warp);
    shop.CustomerReady.Raise(customer);
  }
  Wait(3);
  EXPECT_EQ(served, 0) << "nobody stands behind the counter";
  shop.player->Warp(counter.Zone(ColliderID::Main).middle);
  // At least 13, since customers of the shop's own may be served too. The player may already be
  // picking up notes, so pile and purse are added below.
  EXPECT_TRUE(WaitFor([&] { return served >= 13; }, 90));
  EXPECT_GE(counter.HolderOf(Money).Count() + Purse::Get(Currency::Dollars), 13);
  EXPECT_GE(shop.info->CustomersPassedFromCashRegister(), 13);
}

TEST_F(ToyShop, GoodsGetWhereTheyBelong) {
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4, 5}) shop.Find(id).Unlock();
  auto &factory = shop.Find(4), &toys = shop.Find(5);
  auto& stack = *shop.player->stack;
  // One round of the goods: rubber from the spawner into the factory, out again as ducks, and onto
  // the shelf of building 5.
  shop.player->Warp(shop.Find(1).Zone(ColliderID::Main).middle);
  ASSERT_TRUE(WaitFor([&] { return stack.Count() == 6; }));
  shop.player->Warp(factory.Zone(ColliderID::Input).middle);
  ASSERT_TRUE(WaitFor([&] { return stack.IsEmpty(); }));
  ASSERT_TRUE(WaitFor([&] { return factory.HolderOf(Output).Count() >= 2; }));
  shop.player->Warp(factory.Zone(ColliderID::Output).middle);
  ASSERT_TRUE(WaitFor([&] { return stack.Count() >= 2; }));
  EXPECT_EQ(stack.All()[0]->type, Duck);
  shop.player->Warp(toys.Zone(ColliderID::Main).middle);
  EXPECT_TRUE(WaitFor([&] { return stack.IsEmpty(); }));

  // Goods are still there tomorrow, also what was carried; damaged data only costs the goods of that shelf.
  int count = toys.HolderOf(Main).Count() + shop.Find(1).HolderOf(Main).Count();
  // The duck carried at closing needs a free place. It may land on this shelf or in the factory's
  // output, so the two are counted together.
  ASSERT_FALSE(toys.HolderOf(Main).IsFull());
  stack.Add(shop.items->Create(Duck, Vector3(0)), MoveType::Warp);
  int ducks = toys.HolderOf(Main).Count() + shop.Find(4).HolderOf(Output).Count();
  shop.Close();
  EXPECT_EQ(toys.HolderOf(Main).Count() + shop.Find(4).HolderOf(Output).Count(), ducks + 1);
  EXPECT_TRUE(stack.IsEmpty());
  Leave();
  auto* again = &Enter();
  EXPECT_NEAR(again->Find(5).HolderOf(Main).Count() + again->Find(1).HolderOf(Main).Count(), count, 2);
  auto& shelf = again->Find(5).HolderOf(Main);
  while (shelf.Count() < 3) shelf.Add(again->items->Create(Duck, Vector3(0)), MoveType::Warp);
  // Returning an item also empties its slot; the gap at 0 has to be saved as a gap, not closed up.
  again->items->Return(*shelf.Slots()[0]);
  Leave();
  auto& gap = Enter().Find(5).HolderOf(Main);
  EXPECT_EQ(gap.Slots()[0], nullptr) << "each lies where it lay";
  EXPECT_NE(gap.Slots()[1], nullptr);
  Leave();
  // Written after Leave, since saving on the way out would put the good record back over it. The
  // key ends in the building's number and the holder's name.
  saver->Serialize(std::string("//////////////////////////////8="),
                   SaverKeys::IdlerProductHolderState + std::string("5Main"));
  testing::internal::CaptureStderr();
  EXPECT_TRUE(Enter().Find(5).HolderOf(Main).IsEmpty());
  testing::internal::GetCapturedStderr();
}

TEST_F(ToyShop, WhatIsBeingPackedGoesBackWhenThePlayerLeaves) {
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4, 5}) shop.Find(id).Unlock();
  auto& counter = shop.Find(2);
  auto& customer = shop.CreatePerson(CharacterType::Customer, counter.site.customers[0]);
  for (int i = 0; i < 2; ++i) customer.stack->Add(shop.items->Create(Duck, Vector3(0)), MoveType::Warp);
  shop.CustomerReady.Raise(customer);
  shop.player->Warp(counter.Zone(ColliderID::Main).middle);
  // At this moment the two ducks are no longer on the customer's stack and not yet sold, but among
  // the unpaid products. Closing has to bring them back to where ducks lie, the factory's output
  // or the shelf, both empty until now.
  ASSERT_TRUE(WaitFor([&] { return shop.unpaid && shop.unpaid->products->Count() == 2; }));
  shop.Close();
  EXPECT_EQ(shop.Find(4).HolderOf(Output).Count() + shop.Find(5).HolderOf(Main).Count(), 2);
}

TEST_F(ToyShop, StaffIsHiredForAWhile) {
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4, 5}) shop.Find(id).Unlock();
  auto& post = shop.Find(19);
  ASSERT_EQ(post.State(), BuildingState::Locked);
  shop.player->Warp(post.FirstZone().middle);
  ASSERT_TRUE(WaitFor([&] { return shop.screen->IsOffering(); }, 2));
  shop.player->Warp({0, 9});
  EXPECT_TRUE(WaitFor([&] { return !shop.screen->IsOffering(); }, 1)) << "it closes when he goes";
  Wait(0.1f);
  shop.player->Warp(post.FirstZone().middle);
  ASSERT_TRUE(WaitFor([&] { return shop.screen->IsOffering(); }, 2)) << "and comes again with him";
  Leave();
  // The window belongs to the UI and outlives the world, so leaving with an open offer has to
  // close it.
  EXPECT_FALSE(UIMain::Get().GetWindow<IdlerScreen>().IsOffering());
}

TEST_F(ToyShop, ADeclinedBonusIsNotOfferedAgain) {
  saver->Serialize(9, SaverKeys::IdlerCustomersPassedFromCashRegister);
  auto& shop = Enter();
  Wait(2);  // the case with money lies there
  auto places = shop.Points("BonusItemMoneyCasePointsRoot");
  // The case lies at one of several points, so the player tries them in turn, up to 12 frames at
  // each. The result points into places, which is why the points are kept in a variable.
  auto place = std::ranges::find_if(places, [&](auto& place) {
    shop.player->Warp(place);
    return WaitFor([&] { return shop.screen->IsOffering(); }, 0.2f);
  });
  ASSERT_NE(place, places.end());
  shop.player->Warp({0, 9});
  ASSERT_TRUE(WaitFor([&] { return !shop.screen->IsOffering(); }, 1));
  shop.player->Warp(*place);
  EXPECT_FALSE(WaitFor([&] { return shop.screen->IsOffering(); }, 2));
}

TEST_F(ToyShop, MoneyIsOfferedOnlyAsLongAsSomethingCostsSome) {
  saver->Serialize(9, SaverKeys::IdlerCustomersPassedFromCashRegister);
  Purse::Set(Currency::Dollars, 100000);
  auto& shop = Enter();
  // Goes away first and waits, so that an offer left open by an earlier call doesn't count, then
  // tries the points in turn.
  auto isOffered = [&] {
    shop.player->Warp({0, 9});
    Wait(2);
    return std::ranges::any_of(shop.Points("BonusItemMoneyCasePointsRoot"), [&](auto& place) {
      shop.player->Warp(place);
      return WaitFor([&] { return shop.screen->IsOffering(); }, 0.2f);
    });
  };
  EXPECT_FALSE(isOffered()) << "he can pay for all";
  Purse::Set(Currency::Dollars, 0);
  EXPECT_TRUE(isOffered());
}

TEST_F(ToyShop, ABonusLastsAsLongAsItsClock) {
  struct : OmbKit {
    bool isRewardedAvailable(const std::string&) override { return true; }
    void showRewarded(const std::string&, std::function<void(bool)> onClosed) override { onClosed(true); }
  } films;
  OmbKit::Use(&films);
  // Declared after films, so it runs before they are destroyed and OmbKit keeps no pointer to
  // them.
  Engine::AtEnd noFilms([] { OmbKit::Use(nullptr); });
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4}) shop.Find(id).Unlock();
  shop.player->Warp(shop.Points("BonusItemBagPointsRoot")[0]);
  ASSERT_TRUE(WaitFor([&] { return shop.screen->IsOffering(); }, 10));
  Wait(1);
  auto& stack = *shop.player->stack;
  int usual = stack.MaxItems();
  auto& button = shop.screen->Object().Find("WorkerPopup/Popup/Body/RewardButton")->Get<ButtonView>();
  static_cast<Engine::PointerListener&>(button).PointerClick({});
  ASSERT_TRUE(WaitFor([&] { return stack.MaxItems() == 2 * usual; }, 2));
  auto& sign = *shop.screen->boosts.Get("Bag");
  auto time = [&] { return sign.Object().Find("Time")->Get<Engine::Label>().text; };
  EXPECT_EQ(time(), "02:00");
  Wait(59.5f);
  // The clock rounds up to whole seconds: 120 - 59.5 leaves 60.5, shown as 61. Another 61 seconds
  // go past 120 and end the bonus.
  EXPECT_EQ(time(), "01:01");
  EXPECT_EQ(stack.MaxItems(), 2 * usual);
  Wait(61);
  EXPECT_EQ(stack.MaxItems(), usual);
  EXPECT_FALSE(sign.IsVisible());
}

TEST_F(ToyShop, NothingIsOfferedToWhoIsAtWork) {
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4}) shop.Find(id).Unlock();
  auto item = shop.Points("BonusItemRollerPointsRoot")[0];
  shop.player->Warp({item.x + 0.1f, 5.3f});  // at the bin
  EXPECT_FALSE(WaitFor([&] { return shop.screen->IsOffering(); }, 34));
  shop.player->Warp(item);
  EXPECT_TRUE(WaitFor([&] { return shop.screen->IsOffering(); }, 1));
}

TEST_F(ToyShop, ASignMovesAsideForWhoStandsBehindIt) {
  auto& shop = Enter();
  auto& shelf = shop.Find(3);
  shelf.Unlock();
  shop.player->Warp({0, 9});
  Wait(4);
  auto& sign = shelf.board->Object().transform;
  float rest = sign.LocalPosition().x;
  shop.player->Warp(shelf.FirstZone().middle);
  Wait(2);
  // The sign may move to either side, hence the absolute value.
  EXPECT_GT(std::abs(sign.LocalPosition().x - rest), 0.6f);
  EXPECT_GT(sign.LocalScale().x, 0) << "and can still be read";
  shop.player->Warp({0, 9});
  Wait(2);
  EXPECT_NEAR(sign.LocalPosition().x, rest, 0.01f);
}

TEST_F(ToyShop, OnlyTheLastThingIsCelebrated) {
  auto& shop = Enter();
  shop.screen->ShowImmediately();
  int celebrations = 0;
  shop.Completed.Subscribe(CancellationToken(), [&](Building&) { ++celebrations; });
  auto all = shop.Numbers().dataContainer.GetBuildingsUnlockQueue();
  for (int id : all) {
    if (shop.Find(id).type == BuildingType::None) continue;  // nobody buys a post
    // Still 0 before each unlocking, which proves that nothing but the last one raises Completed.
    EXPECT_EQ(celebrations, 0);
    shop.Find(id).Unlock();
  }
  EXPECT_EQ(celebrations, 1);
  Wait(1.5f);
  EXPECT_TRUE(shop.screen->confetti->IsPlaying());
  Leave();
  // The new shop has a signal of its own, so counting needs a new subscription; a shop finished
  // earlier must not raise it again.
  Enter().Completed.Subscribe(CancellationToken(), [&](Building&) { ++celebrations; });
  Wait(1);
  EXPECT_EQ(celebrations, 1) << "not at each visit";
}

/// As the shop saves whom it has hired.
struct HiredStaff final : ToolKit::StateBase {
  struct Worker {
    int type = 0, skin = 0;
    float seconds = 0;
    FIELDS(type, skin, seconds)
  };
  std::vector<Worker> workers;
  bool hasCashier = false;
  int Version() const override { return 0; }
  void OnReset() override { *this = HiredStaff(); }
  STATE_FIELDS(workers, hasCashier)
};

TEST_F(ToyShop, RunsByItselfWithStaff) {
  HiredStaff staff;
  // 1500 seconds outlast the 20 minutes played, even with up to 2 more seconds of waiting in each:
  // 20 * 62 = 1240.
  for (auto type : {CharacterType::WorkerYellow, CharacterType::WorkerRed, CharacterType::WorkerGreen,
                    CharacterType::WorkerBlue})
    staff.workers.push_back({static_cast<int>(type), 0, 1500});
  staff.hasCashier = true;
  ToolKit::Serialize(staff, *saver, SaverKeys::IdlerCharacterControllerState + std::string("Main"));
  auto& shop = Enter();
  Purse::Set(Currency::Dollars, 0);
  for (int id = 1; id <= 17; ++id) shop.Find(id).Unlock();

  auto now = [] { return Engine::FrameLoop::Get().Now(); };
  std::map<const Person*, double> since;
  double longest = 0;
  int earned = 0, served = 0;
  // Customers already there were created before this test could subscribe, so their time starts
  // here.
  for (auto& person : shop.people)
    if (person->type == CharacterType::Customer) since[&*person] = now();
  shop.PersonCreated.Subscribe(CancellationToken(), [&](Person& person) {
    if (person.type == CharacterType::Customer) since[&person] = now();
  });
  shop.CustomerServed.Subscribe(CancellationToken(), [&](Person& customer) {
    longest = std::max(longest, now() - since[&customer]);
    since.erase(&customer);
    ++served;
    for (auto* item : customer.box->products->All())
      earned += shop.Numbers().dataContainer.productToCostInMoneyItems.Get(item->type);
  });
  auto& pile = shop.Find(2).HolderOf(Money);
  for (int minute = 0; minute < 20; ++minute) {
    // Now and then the player takes the money.
    auto& counter = shop.Find(2);
    // Minutes 2, 5, 8, 11, 14 and 17 are spent at the pile, the others away from it, so notes
    // gather in between and none may get lost.
    shop.player->Warp(minute % 3 == 2 ? counter.Zone(ColliderID::Money).middle : Vector2(0, 12));
    Wait(60);
    // Notes are laid a moment before their customer goes.
    EXPECT_TRUE(WaitFor([&] { return pile.Count() + Purse::Get(Currency::Dollars) == earned; }, 2))
        << "after minute " << minute;
  }
  // Who is still waiting counts as well, or a customer who is stuck would go unnoticed.
  for (auto& [customer, start] : since) longest = std::max(longest, now() - start);
  EXPECT_GT(served, 150);
  EXPECT_LT(longest, 240) << "somebody waits for ever";
  EXPECT_EQ(since.size(), 9) << "who leaves is replaced";
}

TEST_F(ToyShop, LeavingAtAnyMomentCostsNothing) {
  auto worth = [](Shop& shop) {
    int dollars = Purse::Get(Currency::Dollars) + 5 * shop.Find(2).HolderOf(Money).Count(),
        hammers = Purse::Get(Currency::Hammers);
    // What was paid into a building stays part of the worth, in the building's own currency, so a
    // coin moving from purse to building changes nothing.
    for (auto& building : shop.buildings)
      if (building->type != BuildingType::None)
        (building->Currency() == CurrencyType::Dollar ? dollars : hammers) += building->Paid();
    return std::pair(dollars, hammers);
  };
  {
    auto& shop = Enter();
    shop.Find(1).Unlock();
    for (auto& place : shop.Points("TutorialMoneyPointsPointsRoot1")) {
      shop.player->Warp(place);
      Wait(0.2f);
    }
    EXPECT_EQ(Purse::Get(Currency::Dollars), 10);
    Leave();
  }
  Purse::Set(Currency::Hammers, 200);
  std::pair<int, int> before;
  for (int visit = 0; visit < 25; ++visit) {
    testing::internal::CaptureStderr();
    auto& shop = Enter();
    // The worth is taken at the end of a visit, so there is nothing to compare with until the
    // second one.
    if (visit > 0) EXPECT_EQ(worth(shop), before) << "visit " << visit;
    // Wherever he stands, for as long as he likes.
    for (int i = 0; i < 5; ++i) {
      auto& building = *Random::Get().Pick(shop.buildings);
      if (building.site.zones.empty() || building.State() == BuildingState::Hidden) continue;
      shop.player->Warp(Area(Random::Get().Pick(building.site.zones).second).middle);
      Wait(Random::Get().Float(0.2f, 4));
    }
    // Visits 5 and 15 get 2000 dollars, added before the worth is taken.
    if (visit % 10 == 5) Purse::Add(Currency::Dollars, 2000);
    before = worth(shop);
    Leave();
    EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::Not(testing::HasSubstr("error")))
        << "visit " << visit;
  }
}

TEST(Timer, CountsToItsTarget) {
  auto& loop = Engine::FrameLoop::Get();
  Timer timer;
  std::string said;
  timer.ObserveTick.Subscribe({}, [&](float now, float) { said += fmt::format("{} ", now); });
  timer.ObserveFinish.Subscribe({}, [&] { said += "end "; });
  timer.Setup(1, 0);
  timer.Start();
  // Binary floats hold 0.375 exactly, so the printed values are exact too. The third step would
  // reach 0.25 - 0.375, past the target, and is said as 0; after the end the timer stays silent.
  for (int i = 0; i < 5; ++i) loop.RunFrame(0.375f);
  EXPECT_EQ(said, "1 0.625 0.25 0 end ");

  said.clear();
  timer.Setup(0, 1, 0.5f, true);
  timer.Start();
  for (int i = 0; i < 3; ++i) loop.RunFrame(0.5f);
  timer.Stop();
  loop.RunFrame(0.5f);
  EXPECT_EQ(said, "0 0.5 1 end 0.5 1 end 0.5 ");

  // A handler of the end may destroy the timer.
  said.clear();
  auto offer = std::make_unique<Timer>();
  // Destroying the timer inside its own signal has to end the round: the second handler isn't
  // called, and the next frame adds nothing.
  offer->ObserveFinish.Subscribe({}, [&] { offer.reset(), said += "gone "; });
  offer->ObserveFinish.Subscribe({}, [&] { said += "never "; });
  offer->Setup(1, 0, 1, true);
  offer->Start();
  loop.RunFrame(1);
  loop.RunFrame(1);
  EXPECT_EQ(said, "gone ");
}

}  // namespace Vadirivu::Idler
