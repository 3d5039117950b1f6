/*
 * Checks what happens when a point of a band is let go: it slides towards the other pins, and
 * either a crossing band of a higher layer catches it or the band comes free and flies off as a
 * ring. Tap releases a point, WaitUntilFree lets the slide run, and path, provider, physics and
 * animator show the outcome. Points are numbered from ten times the band's id, so band 2 has 20
 * and 21. Further tests cover quick taps, bands switched off and Reset.
 */
#include "bands.h"
#include "engine/physics/physics.h"
#include "puzzle/band/lines.h"
#include "services/sound/haptics.h"

namespace Vadirivu::VodavaVozazu::Rubber::BandTest {

TEST_F(Bands, LowerBandIsCaughtAndLocksTheHigherOne) {
  // A pin's first number is its z and the second its y, so lower runs along z from -3 to 3, and
  // higher stands upright across it at z = 0.5.
  auto &lower = Add(1, 0, {{-3, 0}, {3, 0}}), &higher = Add(2, 1, {{0.5f, -3}, {0.5f, 3}});
  std::vector<HapticType> felt;
  // Haptics::Played outlives this test and felt doesn't, so the subscription hangs on a token.
  // Being declared after felt, until is destroyed first.
  CancellationSource until;
  Haptics::Played.Subscribe(until.Token(), [&](auto kind) { felt.push_back(kind); });

  ASSERT_TRUE(Tap(lower, 10));
  EXPECT_LT(WaitUntilFree(lower, 10), 25);
  auto& point = lower.path->Find(10);
  EXPECT_TRUE(point.IsActive());
  EXPECT_EQ(point.GetFlags(), Flags::Stuck);
  EXPECT_NEAR(point.Position().z, 0.5f - 0.3f, 0.4f) << "it hangs at the nearer line";
  EXPECT_THAT(higher.provider->LockIDs(), ElementsAre(10));
  EXPECT_TRUE(higher.path->Find(20).Has(Flags::Locked));
  EXPECT_TRUE(higher.animator->vibration->IsPlaying());
  EXPECT_THAT(felt, ElementsAre(HapticType::MediumImpact));

  EXPECT_FALSE(Tap(higher, 20)) << "a band that holds another lets nothing go";
  // Putting the caught point back on its pin lifts the lock that it held on the other band, which
  // can then be released.
  Return(lower, 10, {0, 0, -3});
  EXPECT_FALSE(higher.provider->IsLocked());
  EXPECT_TRUE(Tap(higher, 20));
}

TEST_F(Bands, InTheRightOrderBothFlyAndComeBackClean) {
  auto &lower = Add(1, 0, {{-3, 0}, {3, 0}}), &higher = Add(2, 1, {{0, -3}, {0, 3}});
  std::vector<Vector3> pushes;
  for (auto* band : {&higher, &lower}) {
    band->animator->pusher->Played.Subscribe({}, [&](auto& force) { pushes.push_back(force); });
    // This is the second pin, at the positive end, so the pushes point towards negative y for
    // higher and negative z for lower.
    int last = band->GetID() * 10 + 1;
    ASSERT_TRUE(Tap(*band, last));
    WaitUntilFree(*band, last);
    EXPECT_FALSE(band->HasActivePoints());
    EXPECT_TRUE(band->animator->pusher->IsPlaying());
    EXPECT_TRUE(band->view->IsViewType(RubberViewType::Torus));
  }
  EXPECT_THAT(pushes, ElementsAre(Vector3(0, -1, 0), Vector3(0, 0, -1)))
      << "away from the pin that was released";
  Vector3 start = lower.view->material->Root().Position();
  Wait(20);
  EXPECT_LT(lower.view->material->Root().Position().z, start.z - 1);

  int collected = 0;
  lower.provider->Collected.Subscribe({}, [&](auto...) { ++collected; });
  lower.provider->Collect(CollectID::ColorCorrect, 1);
  // A ring can be collected once; the second call must raise no event.
  lower.provider->Collect(CollectID::ColorCorrect, 1);
  EXPECT_EQ(collected, 1);
  Wait(60);
  EXPECT_FALSE(lower.view->Object().IsActive());

  for (auto* band : {&higher, &lower}) band->Reset();
  EXPECT_TRUE(Physics::Lines().empty());
  EXPECT_TRUE(lower.path->Points().empty());
  EXPECT_EQ(lower.GetID(), -1);
  EXPECT_FALSE(lower.provider->IsCollected());
  // The same object serves again as another band. It has three pins and so three lines, and
  // letting one point go leaves two active, where a band of two pins keeps none.
  Place(lower, 3, 0, {{-2, 0}, {2, 0}, {0, 2}});
  EXPECT_TRUE(lower.view->IsViewType(RubberViewType::Optimised));
  EXPECT_EQ(Physics::Lines().size(), 3u);
  ASSERT_TRUE(Tap(lower, 32));
  WaitUntilFree(lower, 32);
  EXPECT_EQ(lower.path->GetActivePointsCount(), 2);
}

TEST_F(Bands, HigherAndEqualBandsPass) {
  for (int layer : {0, 1}) {
    auto &other = Add(1, 0, {{-3, 0}, {3, 0}}), &band = Add(2, layer, {{0, -3}, {0, 3}});
    ASSERT_TRUE(Tap(band, 20));
    // Tap stands before the ||, so it is carried out in both rounds, but only on equal layers does
    // it have to succeed.
    ASSERT_TRUE(Tap(other, 10) || layer == 1);
    WaitUntilFree(band, 20);
    EXPECT_FALSE(band.HasActivePoints()) << layer;
    other.Reset();
    band.Reset();
  }
}

TEST_F(Bands, NothingIsCaughtOnABandThatIsSwitchedOff) {
  auto &lower = Add(1, 0, {{-3, 0}, {3, 0}}), &higher = Add(2, 1, {{0, -3}, {0, 3}});
  Physics::IntersectData caught;
  higher.Object().SetActive(false);
  // Setting a position, even the same one, must not bring the lines of a hidden band back among
  // those that can catch. Once it is switched on, they catch again without a frame in between.
  higher.path->Find(20).SetPosition(
      higher.path->Find(20).Position());  // something about it changes all the same
  Wait(2);
  EXPECT_FALSE(lower.physics->TryIntersect(10, caught));
  higher.Object().SetActive(true);
  EXPECT_TRUE(lower.physics->TryIntersect(10, caught));
}

/// Quick taps in the right order are no mistake.
TEST_F(Bands, LowerBandWaitsForOneThatIsLeaving) {
  auto &lower = Add(1, 0, {{-3, 0}, {3, 0}}), &higher = Add(2, 1, {{0, -3}, {0, 3}});
  ASSERT_TRUE(Tap(higher, 20));
  ASSERT_TRUE(Tap(lower, 10));
  WaitUntilFree(lower, 10);
  EXPECT_FALSE(lower.HasActivePoints());
  EXPECT_FALSE(higher.HasActivePoints());
}

/// A line that crosses near one neighbour lies farther along than the slide goes.
TEST_F(Bands, SlideNeverPassesItsEnd) {
  for (float place : {1.2f, 1.8f, 2.4f, 2.8f}) {
    auto& band = Add(1, 0, {{-3, 0}, {3, 0}, {0, 1}});
    auto& higher = Add(2, 1, {{place, -3}, {place + 0.3f, 3}});
    ASSERT_TRUE(Tap(band, 12));
    // The released point starts at y = 1 and its slide ends on the line between the other two, at
    // y = 0, so nothing may take it below that.
    float lowest = 1;
    for (int frame = 0; frame < 120; ++frame) {
      lowest = std::min(lowest, band.path->Find(12).Position().y);
      Wait(1);
    }
    EXPECT_GE(lowest, -0.001f) << place;
    EXPECT_FALSE(band.animator->collapse->IsPlaying(12)) << place;
    band.Reset();
    higher.Reset();
  }
}

/// Things beside a pin are for the rings that fly by.
TEST_F(Bands, TouchThingsOnlyInFlight) {
  auto& zone = scene.Root().AddChild("Zone");
  // The zone surrounds the pin at z = -3. The resting band touches it without being noticed; only
  // the ring, which flies that way after point 11 is let go, enters it.
  zone.transform.SetPosition({0, 0, -3});
  auto& trigger = zone.Add<Engine::SphereCollider>();
  trigger.isTrigger = true;
  std::vector<int> colors;
  trigger.TriggerEntered.Subscribe(
      {}, [&](auto& other) { colors.push_back(other.Object().template Get<ICollectable>().CollectionID()); });
  auto& band = Add(1, 0, {{-3, 0}, {3, 0}});
  Wait(10);
  EXPECT_THAT(colors, ElementsAre());
  ASSERT_TRUE(Tap(band, 11));
  Wait(40);
  EXPECT_THAT(colors, ElementsAre(static_cast<int>(View::CollectionType::Red)))
      << "also of a new band, which was red from the start";
}

TEST_F(Bands, ResetEndsASlide) {
  auto& band = Add(1, 0, {{-3, 0}, {3, 0}});
  ASSERT_TRUE(Tap(band, 10));
  Wait(3);
  int stopped = 0;
  // A slide that Reset cuts short must not report its end, or the band would be pushed off as a
  // ring after it was cleared.
  band.animator->collapse->Stopped.Subscribe({}, [&](int) { ++stopped; });
  band.Reset();
  Wait(60);
  EXPECT_EQ(stopped, 0);
  EXPECT_FALSE(band.animator->pusher->IsPlaying());
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::BandTest
