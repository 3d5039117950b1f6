/*
 * Follows money from its booking to the counter on the screen. A gain is saved and reported at
 * once, while the shown amount catches up as the one-second flights of a fake transporter land;
 * time passes only in frames of 0.05 seconds run by the tests. A touch shortens the flights'
 * waiting and a cancellation brings the counter up to the booked amount. Further tests cover the
 * limits of the purse, the choice of the next locked skin and the order of steps when a chest
 * opens.
 */
#include "services/progress/rewards.h"

#include "../saving.h"
#include "engine/input/input.h"
#include "framework/processor_di.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

namespace {

/// Takes a second for each flight.
class Transporter final : public IGemsTransporter {
 public:
  float Duration() const override { return 1; }
  Engine::Tween TransportGem(bool) override { return Fly(); }
  Engine::Tween TransportGem(const Vector3&) override { return Fly(); }
  int flights = 0;

 private:
  // Counts a flight when it is launched, not when it lands. The delay has to agree with Duration.
  Engine::Tween Fly() {
    ++flights;
    return Engine::DelayedCall(1, [] {});
  }
};

struct FilmPublisher final : OmbKit {
  void Track(const std::string& what, const std::vector<std::string>& values) override {
    // Assigns instead of appending, so sent holds only the latest event.
    sent = what;
    for (auto& value : values) sent += " " + value;
  }
  std::string sent;
};

struct RewardsTest : SavingTest {
  RewardsTest() {
    OmbKit::Use(&publisher);
    // The expected sums below start from these 100 gems.
    Purse::Set(Currency::Gems, 100);
  }
  ~RewardsTest() override {
    OmbKit::Use(nullptr);
    SharedData::Reset();
    // The transporter belongs to the scene, so the reference to it is dead from here on. The
    // following wait gives the frame loop two more frames while the fixture's own members still
    // exist.
    scene.reset();
    Wait(0.1f);
  }
  static int ShownGems() { return Purse::Shown(Currency::Gems); }
  static void Wait(float seconds) {
    // The bound is 0.01 and not 0 because repeated subtraction of 0.05f leaves a rounding rest,
    // which could cost one frame too many.
    for (; seconds > 0.01f; seconds -= 0.05f) Engine::FrameLoop::Get().RunFrame(0.05f);
  }

  FilmPublisher publisher;
  Transporter& transporter = scene->Root().Add<Transporter>();
};

}  // namespace

TEST_F(RewardsTest, GemsArePaidAtOnceAndFlyToTheirCounter) {
  Helpers::RewardsHelper::GemsHelper helper(transporter, "soft_level");
  auto task = helper.AsyncAddGems(25, 10, 0.05f);
  EXPECT_EQ(saver->Deserialize(SaverKeys::SoftGems, 0), 125);
  EXPECT_EQ(publisher.sent, "soft income 25 125 soft_level");
  EXPECT_EQ(ShownGems(), 100);
  // Flights leave at most 0.05 seconds apart and take 1 second, so by now the first have landed
  // and the last have not.
  Wait(1.15f);
  EXPECT_LT(ShownGems(), 125);
  EXPECT_GT(ShownGems(), 100);
  Wait(1);
  EXPECT_EQ(ShownGems(), 125);
  EXPECT_EQ(transporter.flights, 11) << "ten with 2 gems, and one with the rest";
  EXPECT_TRUE(task.IsDone());
}

TEST_F(RewardsTest, OddAmountsHurtNobody) {
  Helpers::RewardsHelper::GemsHelper helper(transporter, "");
  // Three gems cannot fill ten icons, so three fly singly. No gems means no flight, and with no
  // icons the 7 gems reach the counter without one.
  for (auto [amount, icons, flights] : {std::tuple(3, 10, 3), {0, 10, 0}, {7, 0, 0}}) {
    transporter.flights = 0;
    auto task = helper.AsyncAddGems(amount, icons, 0.05f);
    Wait(1.5f);
    EXPECT_TRUE(task.IsDone());
    EXPECT_EQ(transporter.flights, flights);
    EXPECT_EQ(ShownGems(), Purse::Get(Currency::Gems));
  }
  EXPECT_EQ(ShownGems(), 110);
  EXPECT_EQ(publisher.sent, "");
}

TEST_F(RewardsTest, TheCounterFollowsWhenAFlightIsCancelled) {
  CancellationSource source;
  Helpers::RewardsHelper::GemsHelper(transporter, "").AsyncAddGems(25, 10, 0.05f, source.Token()).Forget();
  Wait(0.3f);
  EXPECT_EQ(ShownGems(), 100);
  // No flight has landed after 0.3 seconds, but the gems were booked at the start, so the counter
  // has to jump to the full amount.
  source.Cancel();
  Wait(0.1f);
  EXPECT_EQ(ShownGems(), 125);
}

TEST_F(RewardsTest, ATouchHurriesThoseThatWait) {
  // Returns how long 50 single gems take, with an optional touch after 0.2 seconds. The limit of 9
  // seconds ends the loop should the task never finish, and Reset keeps the touch from reaching
  // the next run.
  auto land = [this](bool isTouched) {
    auto task = Helpers::RewardsHelper::GemsHelper(transporter, "").AsyncAddGems(50, 50, 0.05f);
    Wait(0.2f);
    if (isTouched) Engine::Input::Get().Press(0, {1, 1});
    float seconds = 0.2f;
    for (; !task.IsDone() && seconds < 9; seconds += 0.05f) Wait(0.05f);
    Engine::Input::Get().Reset();
    return seconds;
  };
  // Launches at an even 0.05 seconds would end after about 3.5 seconds; 2.3 shows that the gaps
  // shrink.
  EXPECT_NEAR(land(false), 2.3f, 0.11f) << "the later, the closer together";
  EXPECT_LT(land(true), 1.8f);
}

TEST_F(RewardsTest, ThePurseIsNeitherOverdrawnNorOverfull) {
  // One more than the purse holds: the payment is refused and the balance stays at 100 for the
  // next line.
  EXPECT_FALSE(Purse::Pay(Currency::Gems, 101));
  EXPECT_TRUE(Purse::Pay(Currency::Gems, 60, "shop"));
  EXPECT_EQ(publisher.sent, "soft outcome 60 40 shop");
  EXPECT_EQ(saver->Deserialize<int>("soft_gems"), 40);
  // Add returns what really changed. The purse takes 2 keys and then only 1, as it is full at 3;
  // taking 5 away again yields -3.
  EXPECT_EQ(Purse::Add(Currency::Keys, 2) + Purse::Add(Currency::Keys, 2), 3);
  EXPECT_EQ(Purse::Add(Currency::Keys, -5), -3);
  Purse::Book(Currency::Hammers, 4);
  Purse::Book(Currency::Dollars, INT_MAX);
  // One more than the largest int must leave the balance where it is instead of wrapping round.
  Purse::Add(Currency::Dollars, 1);
  EXPECT_EQ(saver->Deserialize<int>("idler_hammers"), 4);
  EXPECT_EQ(Purse::Get(Currency::Dollars), INT_MAX);
}

TEST_F(RewardsTest, GemsOfARewardScreenAddUp) {
  auto task = GlobalHelper::AsyncAddGems(transporter, {1, 2, 3}, 45, 20, "soft_quest", 0.05f);
  EXPECT_EQ(ShownGems(), 100);
  Wait(3.5f);
  EXPECT_TRUE(task.IsDone());
  EXPECT_EQ(ShownGems(), 145);
  // 45 gems in 20 icons leave a rest of 5, yet no extra flight is expected here, unlike the
  // eleventh flight in the GemsHelper test above.
  EXPECT_EQ(transporter.flights, 20);
}

TEST_F(RewardsTest, ChestsHoldTheNextLockedSkin) {
  using enum Tornquil::Shop::CollectionType;
  using ChestUtility::Helper, ChestUtility::LockedSkin;
  auto set = [&](auto collection, int id, int state) {
    saver->Serialize(state, SaverKeys::GetShopItemStateKey(collection, id));
  };
  set(Red, 1, 2), set(Red, 2, 1), set(Blue, 1, 1), set(Blue, 2, 0);
  saver->Serialize(true, SaverKeys::GetShopItemUsedInFillerKey(Blue, 2));
  // Skins 1 and 2 have a state above 0, so 3 is the next locked one, and the last number counts
  // those two. In Blue, skin 2 is still at 0 but taken by the filler: it is passed over without
  // being counted, which leaves 1.
  EXPECT_EQ(Helper::TryGetLockedSkinForCollection({Red, {1, 2, 3}}), (LockedSkin{true, Red, 3, 2}));
  EXPECT_EQ(Helper::TryGetLockedSkinForCollection({Blue, {1, 2, 3}}), (LockedSkin{true, Blue, 3, 1}));
  // Blue wins with one unlocked skin against two in Red. Green offers no skins at all and is no
  // candidate, although its count would be the lowest.
  EXPECT_EQ(Helper::TryGetLockedRubberSkin({{Red, {1, 2, 3}}, {Blue, {1, 2, 3}}, {Green, {}}}).Collection,
            Blue);
  EXPECT_EQ(Helper::TryGetLockedRubberSkin({{Green, {5}}, {Yellow, {6}}}).Collection, Green)
      << "the first of equals";
  EXPECT_FALSE(Helper::TryGetLockedRubberSkin({{Red, {1, 2}}}).isFound);
}

TEST_F(RewardsTest, AChestIsShownThenOpened) {
  // Writes each call into said, so one string shows their order. Chest returns the object itself,
  // which lets AsyncOpen write into the same string.
  struct Chests final : Engine::Component {
    Engine::Tween Show() {
      return Engine::DelayedCall(0.5f, [this] { said += "shown "; });
    }
    Engine::Tween Hide() { return {}; }
    void SetupChest(int index) { said += std::to_string(index) + " "; }
    Chests& Chest() { return *this; }
    Task<> AsyncOpen(CancellationToken) {
      said += "open ";
      co_return;
    }
    std::string said;
  };
  auto& view = scene->Root().Add<Chests>();
  auto chest = ChestUtility::OpenChestAsync(view, ChestUtility::ChestType::Gold, {});
  Wait(1);
  EXPECT_TRUE(chest.IsDone());
  EXPECT_EQ(view.said, "2 shown open ");

  CancellationSource gone;
  auto other = ChestUtility::OpenChestAsync(view, ChestUtility::ChestType::Wood, gone.Token());
  // Cancelled while the chest is still appearing: the tween runs to its end and says "shown", but
  // the chest is not opened afterwards.
  gone.Cancel();
  Wait(1);
  EXPECT_EQ(view.said, "2 shown open 0 shown ");
}

}  // namespace Vadirivu
