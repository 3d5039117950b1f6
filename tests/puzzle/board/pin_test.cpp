/*
 * Tests how pins and bands act on each other under touches. A pin keeps one connector for each
 * band registered on it, the highest layer first, and the states of these connectors decide which
 * band a tap frees. One group starts with a lower band caught on a higher one and follows its
 * point through pulling, locking and release. Others cover pins that move along paths and tracks,
 * the looks and animations of a pin, and its reset.
 */
#include "board.h"
#include "engine/platform/screen.h"
#include "engine/render/renderer.h"

namespace Vadirivu::VodavaVozazu::BoardTest {

using testing::ElementsAre;

static std::vector<ConnectionState> States(const Pin::IProcessor& pin) {
  std::vector<ConnectionState> states;
  for (auto& connector : pin.Connectors()) states.push_back(connector->State());
  return states;
}
// The reverse of OnBoard; the depth is dropped.
static Vector2 Place(const Vector3& position) {
  return {-position.z, position.y};
}

using enum ConnectionState;

TEST_F(Board, UpperBandCoversTheLowerOneUntilItIsGone) {
  auto &left = AddPin(1, {-2, 0}), &shared = AddPin(2, {0, 0}), &right = AddPin(3, {2, 2});
  auto &lower = AddBand(1, 0, {&left, &shared}), &upper = AddBand(2, 1, {&right, &shared});
  EXPECT_THAT(States(shared), ElementsAre(OnPin, Covered));
  EXPECT_THAT(shared.Connectors()[1]->point->coverIDs, ElementsAre(2));
  // The ID of a point packs two numbers, here 2 and 2, into 131074.
  EXPECT_EQ(shared.Connectors()[0]->point->GetID(), 2 + 2 * 65536);
  // Each layer is lifted by 0.3 towards -x, the side from which the player's rays come.
  EXPECT_EQ(shared.Connectors()[0]->point->Position(), OnBoard({0, 0}) + Vector3(-0.3f, 0, 0));

  Tap({0, 0});
  WaitSeconds(1);
  EXPECT_FALSE(upper.HasActivePoints());
  EXPECT_EQ(lower.path->GetActivePointsCount(), 2);
  // The connector of the band that left keeps its place in the list, empty, and the lower one is
  // uncovered.
  EXPECT_THAT(States(shared), ElementsAre(None, OnPin));
  EXPECT_FALSE(shared.Connectors()[1]->point->Has(Flags::PointCovered));

  Tap({0, 0});
  WaitSeconds(1);
  EXPECT_FALSE(lower.HasActivePoints());
  auto& input = *shared.Connectors()[1]->GetAllInputs()[0];
  // Exactly one: the first tap went to the upper band and must not have counted for the covered
  // one.
  EXPECT_EQ(input.GetActionsCount(ToolKit::InputActionType::Success), 1);
}

/// Old hands are slow and tremble, and systems often don't know how fine their screen is.
TEST_F(Board, OnlyATouchThatStaysLetsGo) {
  struct Touch {
    const char* kind;
    float seconds, pixels, dotsPerInch;
    bool hasTrack, letsGo;
  };
  // Distance counts in inches, not pixels: 25 pixels are about 0.26 inch at 96 dots and a drag,
  // but only 0.06 inch at 400 dots and still a tap. Time counts only on a track, where 0.9 seconds
  // let go and 1.2 don't, while a rest of 3 seconds on a plain pin does.
  for (auto& [kind, seconds, pixels, dotsPerInch, hasTrack, letsGo] :
       {Touch{"tap", 0.1f, 8, 96, false, true}, Touch{"rest", 3, 18, 96, false, true},
        Touch{"stroke", 0.1f, 60, 96, false, false}, Touch{"tap on a track", 0.9f, 18, 96, true, true},
        Touch{"rest on a track", 1.2f, 0, 96, true, false}, Touch{"drag", 0.1f, 25, 96, true, false},
        Touch{"tap on a fine screen", 0.1f, 25, 400, true, true}}) {
    Engine::Screen::Get().Resize({540, 960}, dotsPerInch);
    auto &pin = AddPin(1, {0, 0}), &other = AddPin(2, {0, 3});
    auto& band = AddBand(1, 0, {&pin, &other});
    if (hasTrack) {
      pin.dragPath->Activate();
      pin.dragPath->SetPath({OnBoard({0, 0}), OnBoard({2, 0})});
    }
    Press({0, 0});
    Drag({pixels / pixelsPerUnit, 0});
    WaitSeconds(seconds);
    Release();
    WaitSeconds(1);
    EXPECT_EQ(band.HasActivePoints(), !letsGo) << kind;
    RemoveAll();
  }
  // The screen is shared with later tests, which expect the usual density.
  Engine::Screen::Get().Resize({540, 960});
}

TEST_F(Board, TheNearestPinTakesTheThumb) {
  auto &left = AddPin(1, {0, 0}), &leftTop = AddPin(2, {-1, 4}), &right = AddPin(3, {1.1f, 0}),
       &rightTop = AddPin(4, {2, 4});
  auto &first = AddBand(1, 0, {&left, &leftTop}), &second = AddBand(2, 0, {&right, &rightTop});
  // The right pin is about 0.51 away, the left one 0.61, so the right one wins although both are
  // near.
  Tap({0.6f, 0.1f});
  WaitSeconds(1);
  EXPECT_TRUE(first.HasActivePoints());
  EXPECT_FALSE(second.HasActivePoints());
}

/// A lower band that was let go hangs on a higher one that crosses it.
class Caught : public Board {
 protected:
  // The members below are ready before this body runs, so the tap already finds both bands. The
  // point flies from -3 towards the other pin and stops at the higher band, which crosses at 0.
  Caught() {
    Tap({-3, 0});
    WaitSeconds(1);
    hook = point.Position();
    EXPECT_EQ(Home().State(), Stuck);
    EXPECT_TRUE(point.Has(Flags::Stuck));
    EXPECT_GT(Place(hook).x, -1.5f);
  }
  Pin::Connector::IProcessor& Home() { return *left.Connectors()[0]; }

  // The order of these members matters: bands need their pins, and the point exists only once the
  // lower band is registered.
  Pin::IProcessor &left = AddPin(1, {-3, 0}), &right = AddPin(2, {3, 0}), &top = AddPin(3, {0, 3}),
                  &bottom = AddPin(4, {0, -3});
  Rubber::IProcessor &lower = AddBand(1, 0, {&left, &right}), &higher = AddBand(2, 1, {&top, &bottom});
  Rubber::Point::IProcessor& point = *left.Connectors()[0]->point;
  Vector3 hook;
};

TEST_F(Caught, PulledHalfWayItFliesAgain) {
  Press(Place(hook));
  // The finger strays 0.4 upwards, but the point may only follow the part along its line.
  Drag(Place(hook) + Vector2(-1, 0.4f));
  EXPECT_NEAR(Place(point.Position()).x, Place(hook).x - 1, 0.25f);
  EXPECT_NEAR(point.Position().y, 0, 0.01f) << "only along the line to its pin";
  EXPECT_TRUE(point.Has(Flags::Busy));
  Release();
  EXPECT_TRUE(point.Has(Flags::Animated));
  WaitSeconds(1);
  EXPECT_NEAR(Place(point.Position()).x, Place(hook).x, 0.1f);
  // Comparing the whole value also proves that Busy and Animated are gone again.
  EXPECT_EQ(point.GetFlags(), Flags::Stuck);
}

TEST_F(Caught, PulledHomeItSitsOnItsPin) {
  Press(Place(hook));
  for (float x = Place(hook).x; x > -2.8f; x -= 0.2f) Drag({x, 0});
  WaitSeconds(0.3f);  // still held
  // Coming close to its pin is enough: the point snaps home while the finger is still down, and
  // its hold on the higher band ends.
  EXPECT_EQ(point.GetFlags(), Flags::None);
  EXPECT_EQ(point.Position(), Home().Position());
  EXPECT_EQ(Home().State(), OnPin);
  EXPECT_FALSE(higher.provider->IsLocked());
  // The same touch goes on but has lost its point, which must stay on the pin.
  Drag({-2, 0});
  EXPECT_EQ(point.Position(), Home().Position());
  Release();
  Tap({0, 3});
  WaitSeconds(1);
  EXPECT_FALSE(higher.HasActivePoints());
}

TEST_F(Caught, WhatIsLockedInTheHandCanBePulledAgain) {
  Press(Place(hook));
  Drag(Place(hook) + Vector2(-1, 0));
  point.Set(Flags::Locked, true);  // another band has caught on it
  // The touch goes on although the point is locked now; neither this nor the release may leave it
  // Busy.
  Drag(Place(hook) + Vector2(-1.1f, 0));
  Release();
  WaitSeconds(0.3f);
  EXPECT_EQ(point.GetFlags(),
            static_cast<Flags>(static_cast<int>(Flags::Stuck) | static_cast<int>(Flags::Locked)));
  EXPECT_NEAR(Place(point.Position()).x, Place(hook).x, 0.15f);
  point.Set(Flags::Locked, false);
  // Once unlocked it can be pulled as if nothing had happened, so the broken-off pull left no
  // state behind.
  Press(Place(hook));
  for (float x = Place(hook).x; x > -2.8f; x -= 0.2f) Drag({x, 0});
  Release();
  WaitSeconds(0.3f);
  EXPECT_EQ(Home().State(), OnPin);
}

TEST_F(Caught, AFingerThatIsTakenAwayLetsItFlyAgain) {
  Press(Place(hook));
  Drag(Place(hook) + Vector2(-1, 0));
  EXPECT_TRUE(point.Has(Flags::Busy));
  // Cancel ends the touch without a release, and the point has to go back to its hook all the
  // same.
  Engine::Input::Get().Cancel();
  WaitSeconds(1);
  EXPECT_EQ(point.GetFlags(), Flags::Stuck);
  EXPECT_NEAR(Place(point.Position()).x, Place(hook).x, 0.1f);
}

TEST_F(Caught, AFingerPastTheBoardMovesNothing) {
  Press(Place(hook));
  Drag(Place(hook) + Vector2(-1, 0));
  auto drawn = point.Position();
  // This ray runs parallel to the board, 20 in front of it, and never meets the plane, so there is
  // no place to move to.
  ToolKit::InputData past{.WorldRay = {{-20, 0, -5}, {0, 1, 0}}, .TouchID = 0};
  Home().input->OnInputDrag(past);
  EXPECT_EQ(point.Position(), drawn);
  Release();
}

TEST_F(Caught, WhatFliesOffHoldsNothing) {
  // With the other end gone, the caught point is the last one; it must leave too and give up its
  // lock on the higher band.
  right.Connectors()[0]->point->Deactivate();
  WaitSeconds(1);
  EXPECT_FALSE(lower.HasActivePoints());
  EXPECT_FALSE(higher.provider->IsLocked());
  Tap({0, 3});
  WaitSeconds(1);
  EXPECT_FALSE(higher.HasActivePoints());
}

/// On its way back it meets another band than before.
TEST_F(Caught, ItHoldsOneBandAtATime) {
  ASSERT_TRUE(higher.provider->IsLocked());
  Press(Place(hook));
  Drag(Place(hook) + Vector2(-1.6f, 0));
  // These pins come between the hand and the old hook, so the way back is barred at -1 before the
  // point reaches the higher band.
  auto &newTop = AddPin(5, {-1, 3}), &newBottom = AddPin(6, {-1, -3});
  auto& newcomer = AddBand(3, 2, {&newTop, &newBottom});
  Release();
  WaitSeconds(1);
  EXPECT_EQ(point.GetFlags(), Flags::Stuck);
  EXPECT_TRUE(newcomer.provider->IsLocked());
  // The lock moves on to the newcomer. If it also stayed on the old band, that one could never be
  // freed.
  EXPECT_FALSE(higher.provider->IsLocked());
  Tap({0, 3});
  WaitSeconds(1);
  EXPECT_FALSE(higher.HasActivePoints());
}

/// A band in the player's hand isn't on its way: another one that meets it must come to rest.
TEST_F(Caught, NobodyWaitsForABandInTheHand) {
  auto &farLeft = AddPin(5, {-2, -2}), &farRight = AddPin(6, {2, -2});
  auto& lowest = AddBand(4, -1, {&farLeft, &farRight});
  Press(Place(hook));
  Drag(Place(hook) + Vector2(-1, 0));
  // Collapsed directly, because the only finger is busy holding the other point.
  lowest.path->Points()[0]->Collapse();
  WaitSeconds(1);
  EXPECT_EQ(lowest.path->Points()[0]->GetFlags(), Flags::Stuck);
  Release();
}

TEST_F(Board, ABandStaysAtItsDepthWhereverItIs) {
  // The pins are shifted before the band is registered, so its points take over the depth from the
  // start.
  for (float depth : {-0.7f, 0.f, 1.f}) {
    auto &left = AddPin(1, {-3, 0}), &right = AddPin(2, {3, 0}), &top = AddPin(3, {0, 3});
    for (auto* pin : {&left, &right, &top})
      pin->root->SetPosition(pin->root->Position() + Vector3(depth, 0, 0));
    auto& band = AddBand(1, 0, {&left, &right, &top});
    Tap({0, 3});
    // Every frame of the flight is looked at, the released point included, since a slip in depth
    // could vanish again by the end.
    for (int frame = 0; frame < 30; ++frame, Wait(1))
      for (auto& point : band.path->Points()) EXPECT_FLOAT_EQ(point->Position().x, depth);
    EXPECT_EQ(band.path->GetActivePointsCount(), 2);
    band.Reset();
    RemoveAll();
  }
}

TEST_F(Board, LockFromOutsideHoldsAllBelow) {
  auto &pin = AddPin(1, {0, 0}), &up = AddPin(2, {0, 3}), &down = AddPin(3, {0, -3});
  auto &lower = AddBand(1, 0, {&pin, &up}), &higher = AddBand(2, 1, {&pin, &down});
  auto& lock = *pin.animator->lock;
  pin.Connectors()[0]->SetHardLocked(true);
  // Index 0 is the connector of the higher band; locking it from outside locks the covered one
  // below as well.
  EXPECT_THAT(States(pin), ElementsAre(Locked, Locked));
  EXPECT_FALSE(lock.IsPlaying()) << "who locks it shows it";
  lock.ShowImmediately();
  auto* padlock = pin.Object().Find("Body/Head/Padlock/Pop/Lock");
  EXPECT_TRUE(padlock->IsActiveInTree());
  Tap({0, 0});
  WaitSeconds(1);
  // Two points on each of the two bands: the tap has freed none.
  EXPECT_EQ(lower.path->GetActivePointsCount() + higher.path->GetActivePointsCount(), 4);

  pin.Connectors()[0]->SetHardLocked(false);
  EXPECT_THAT(States(pin), ElementsAre(OnPin, Covered));
  WaitSeconds(0.3f);
  // The padlock was shown by the test but goes away by itself when the lock is lifted.
  EXPECT_FALSE(padlock->IsActiveInTree());
  Tap({0, 0});
  WaitSeconds(1);
  EXPECT_FALSE(higher.HasActivePoints());
}

TEST_F(Board, PinKeepsItsLooksThroughQuickLocks) {
  auto& pin = AddPin(1, {0, 0});
  pin.SetGroupID(static_cast<int>(ColorGroupType::Cyan));
  auto& renderer = pin.Object().Find("Body/Head/Facing/Sway/Knob")->Get<Engine::MeshRenderer>();
  auto color = [&] { return renderer.ShownMaterial().GetColor(Engine::PropertyId("_Color")); };
  auto& lock = *pin.animator->lock;
  auto cyan = color();

  // Each call comes before the last animation is over. The colour to return to must be the one of
  // the pin, not a blend caught halfway.
  lock.Show();
  WaitSeconds(0.1f);
  lock.Hide();
  WaitSeconds(0.1f);
  lock.Show();
  WaitSeconds(0.5f);
  EXPECT_NE(color(), cyan);
  EXPECT_FALSE(lock.IsPlaying());
  lock.Hide();
  WaitSeconds(0.5f);
  EXPECT_EQ(color(), cyan);

  lock.Show();
  lock.Hide();
  Wait(2);
  // The reset comes while the padlock still plays; what is left of that animation must not paint
  // over the new colour.
  pin.Reset();
  pin.SetGroupID(static_cast<int>(ColorGroupType::Orange));
  auto orange = color();
  WaitSeconds(0.5f);
  EXPECT_EQ(color(), orange);
  EXPECT_NE(orange, cyan);
}

TEST_F(Board, PinTravelsWithItsBands) {
  auto &pin = AddPin(1, {0, 0}), &fixed = AddPin(2, {0, 3}), &other = AddPin(3, {0, 1});
  auto& band = AddBand(1, 2, {&pin, &fixed});
  auto& point = *pin.Connectors()[0]->point;
  pin.pathMover->SetPath({OnBoard({0, 0}), OnBoard({2, 0})}, 3, false);
  pin.pathMover->SetProgress(0);
  pin.pathMover->StartMove();
  float speed = 0.8f, farthest = 0;
  // There and back is 2 * 2 units, at 0.8 units a second 5 seconds or 300 frames.
  for (int frame = 0; frame < 60 * 2 * 2 / speed; ++frame) {
    Wait(1);
    // Checked in each frame: the point may not lag behind its pin.
    EXPECT_EQ(point.Position(), pin.Connectors()[0]->Position());
    // No more than 0.5 away from 0.5 means within 0 and 1.
    EXPECT_LE(std::abs(pin.pathMover->Progress() - 0.5f), 0.5f);
    farthest = std::max(farthest, Place(pin.root->Position()).x);
  }
  EXPECT_NEAR(farthest, 2, 0.02f);
  EXPECT_NEAR(pin.pathMover->Progress(), 0, 0.02f) << "there and back";

  // Another band hangs on this one: it stays, and the others wait for it.
  other.pathMover->SetPath({OnBoard({0, 1}), OnBoard({2, 1})}, 3, false);
  other.pathMover->StartMove();
  // A locked point stops its own pin, and other stops too, although it carries no band.
  point.Set(Flags::Locked, true);
  float progress = pin.pathMover->Progress(), otherProgress = other.pathMover->Progress();
  Wait(10);
  EXPECT_EQ(pin.pathMover->Progress(), progress);
  EXPECT_EQ(other.pathMover->Progress(), otherProgress);
  point.Set(Flags::Locked, false);
  Wait(10);
  EXPECT_NE(pin.pathMover->Progress(), progress);
  EXPECT_EQ(band.path->GetActivePointsCount(), 2);
}

TEST_F(Board, PinFollowsTheThumbAlongItsTrack) {
  auto &pin = AddPin(1, {0, 0}), &fixed = AddPin(2, {0, 3});
  auto& band = AddBand(1, 0, {&pin, &fixed});
  pin.dragPath->Activate();
  pin.dragPath->SetPath({OnBoard({0, 0}), OnBoard({2, -2})});
  auto* line = pin.Object().Find("Track/Slide/Line");
  auto trackPlace = line->transform.Position();
  Press({0, 0});
  Drag({1, -0.4f});
  // On a track from (0, 0) to (2, -2) this touch projects to (1.5 * 2 + 0.5 * 2) / 8 = 0.5 of the
  // way, which is (1, -1).
  Drag({1.5f, -0.5f});
  EXPECT_LT(glm::distance(Place(pin.root->Position()), Vector2(1, -1)), 1e-4f);
  EXPECT_EQ(pin.Connectors()[0]->point->Position(), pin.root->Position());
  // The track hangs under the pin in the tree, so it has to be held in place while the pin moves.
  EXPECT_LT(glm::distance(line->transform.Position(), trackPlace), 1e-4f) << "the track lies still";
  // This would project to 20 / 8 = 2.5, but the progress ends at 1.
  Drag({5, -5});
  EXPECT_EQ(pin.dragPath->Progress(), 1);
  Release();
  WaitSeconds(0.5f);
  EXPECT_EQ(band.path->GetActivePointsCount(), 2) << "that was no tap";

  pin.dragPath->SetPath({OnBoard({1, 1}), OnBoard({1, 1})});
  // A track without length would mean a division by zero; its progress is 0.
  EXPECT_EQ(pin.dragPath->Project(OnBoard({3, 3})), 0);
}

TEST_F(Board, AnArrowFliesWhenItWasDrawnFarEnough) {
  auto &string = AddPin(1, {0, 0}), &tip = AddPin(2, {0, 2});
  auto& arrow = AddBand(1, 0, {&string, &tip});
  string.dragPath->Activate();
  string.dragPath->SetPath({OnBoard({0, 0}), OnBoard({0, -2})});
  auto drawTo = [&](float y) {
    Press(Place(string.root->Position()));
    Drag({0, y});
    Release();
    WaitSeconds(1);
  };
  // 0.8 of a track of 2 is a progress of 0.4, too little to shoot; 1.8 makes 0.9 and lets the band
  // fly.
  drawTo(-0.8f);
  EXPECT_EQ(arrow.path->GetActivePointsCount(), 2);
  drawTo(-1.8f);
  EXPECT_LT(arrow.path->GetActivePointsCount(), 2);
  EXPECT_EQ(string.dragPath->Progress(), 0);
}

TEST_F(Board, PinSinksWithItsLayersAndRisesAtOnce) {
  auto& pin = AddPin(1, {0, 0});
  auto& head = pin.Object().Find("Body/Head")->transform;
  // Towards the player is -x, so the sign is turned to get a height.
  auto height = [&] { return -head.LocalPosition().x; };
  auto& click = *pin.animator->click;
  click.Play(2, 2);
  // Rising needs no frame: two layers of 0.3 each are there at once.
  EXPECT_FLOAT_EQ(height(), 0.6f);
  click.Play(1, 2);
  WaitSeconds(0.5f);
  EXPECT_FLOAT_EQ(height(), 0.3f);
  click.Play(0, 2);
  Wait(3);
  // Breaks off the sinking after three frames; the rest of that animation must not pull the head
  // down again.
  click.Play(2, 2);
  WaitSeconds(0.5f);
  EXPECT_FLOAT_EQ(height(), 0.6f);
}

TEST_F(Board, PinIsLikeNewAfterItsReset) {
  auto &pin = AddPin(1, {0, 0}), &up = AddPin(2, {0, 3});
  auto &first = AddBand(1, 0, {&pin, &up}), &second = AddBand(2, 2, {&pin, &up}),
       &third = AddBand(3, 1, {&pin, &up});
  std::vector<int> layers;
  for (auto& connector : pin.Connectors()) layers.push_back(connector->Layer());
  // The bands came with layers 0, 2, 1; the pin sorts them from the highest down.
  EXPECT_THAT(layers, ElementsAre(2, 1, 0));
  // A band can be on a pin only once, so the second try is refused and adds no connector.
  EXPECT_FALSE(pin.TryRegister(first, 1));
  EXPECT_EQ(pin.Connectors().size(), 3u);
  EXPECT_TRUE(Pin::AnyActiveConnectedRubber(pin));
  EXPECT_EQ(&Pin::FindConnector(pin, *pin.Connectors()[1]->point), &*pin.Connectors()[1]);
  // A point of another pin yields the shared None object, so the result can be used without a
  // check for null.
  EXPECT_EQ(&Pin::FindConnector(pin, *up.Connectors()[1]->point),
            &Vadirivu::None<Pin::Connector::IProcessor>());

  pin.Connectors()[0]->SetHardLocked(true);
  pin.animator->lock->Show();
  Tap({0, 3});
  // The reset hits the pin while it is locked, its padlock plays and a band is on its way; none of
  // this may go on afterwards.
  pin.Reset();
  WaitSeconds(1);
  EXPECT_EQ(pin.GetID(), -1);
  EXPECT_TRUE(pin.Connectors().empty());
  EXPECT_FALSE(pin.Object().Find("Body")->IsActive());
  EXPECT_FALSE(pin.Object().Find("Body/Head/Padlock/Pop/Lock")->IsActive());
  // Each band has lost its point on this pin and keeps the one on the other.
  for (auto* band : {&first, &second, &third}) EXPECT_EQ(band->path->Points().size(), 1u);
  EXPECT_TRUE(pin.TryRegister(first, 1));
  // OnPin rather than Locked: the hard lock from before the reset doesn't pass to the new
  // connector.
  EXPECT_THAT(States(pin), ElementsAre(OnPin));
}

}  // namespace Vadirivu::VodavaVozazu::BoardTest
