/*
 * Throws small fake bands at the zones of a board and checks, after the physics has run, what each
 * band was told. Zones clones a zone from its template and adds Rings, spheres that write down
 * their Collect calls, so a test reads the outcome from the ring and not from the zone. OnBoard
 * turns board places into world ones: board x runs along negative world z, board y is world y, and
 * world x is depth, with the player on the negative side. The later tests cover bounds, the moving
 * hole, hiding, and a flying ring that bounces.
 */
#include "puzzle/board/zone/zone.h"

#include "board.h"
#include "engine/physics/physics.h"
#include "engine/tween/ease.h"
#include "puzzle/band/view/view.h"
#include "stage/camera/camera.h"

namespace Vadirivu::VodavaVozazu::BoardTest {

using Rubber::CollectID, Tornquil::Shop::CollectionType;
using testing::ElementsAre, testing::IsEmpty;

/// The parts of a flying band that zones see.
class Ring final : public Rubber::ICollectable {
 public:
  int GetID() const override { return id; }
  int CollectionID() const override { return static_cast<int>(color); }
  bool IsCollected() const override { return !collected.empty(); }
  void Collect(CollectID way, int count, std::optional<Vector3> target) override {
    collected.push_back({way, count, target});
  }

  int id = 0;
  CollectionType color = CollectionType::Red;
  struct Collected {
    CollectID way;
    int count;
    std::optional<Vector3> target;
    bool operator==(const Collected&) const = default;
  };
  // Kept in order and never cleared, so a match with a single entry also proves that no second
  // call came.
  std::vector<Collected> collected;
};

class Zones : public Board {
 protected:
  static constexpr int highestLayer = 5;  // of all levels

  Zone::IProcessor& AddZone(const char* file, ZoneType type, const Vector2& place) {
    auto& zone = Template<Zone::IProcessor>(file).Clone(scene.Root());
    zone.Init({type});
    zone.Activate();
    zone.animator->main->ShowImmediately();
    zone.SetPosition(OnBoard(place));
    return zone;
  }

  Ring& Throw(int id, CollectionType color, const Vector2& from, const Vector2& speed, int layer = 0) {
    auto& object = scene.Root().AddChild("Ring");
    // A higher layer lies nearer to the player: layer 5 is 1.5 in front of the board, and a zone
    // must still catch what flies there.
    object.transform.SetPosition(OnBoard(from) + Vector3(-0.3f, 0, 0) * static_cast<float>(layer));
    auto& ring = object.Add<Ring>();
    ring.id = id;
    ring.color = color;
    object.Add<Engine::SphereCollider>().SetRadius(0.3f);
    auto& body = object.Add<Engine::Body>();
    // Nothing bends the flight, so a ring's place is its start plus speed times time.
    body.SetUsesGravity(false);
    body.SetVelocity(OnBoard(speed));
    return ring;
  }
};

TEST_F(Zones, HoleSwallowsEveryBandOnce) {
  auto& hole = AddZone("puzzle/board/zone/black-hole.json", ZoneType::BlackHole, {2, 0});
  hole.SetSize({2, 2});
  auto& red = Throw(1, CollectionType::Red, {-1, 0}, {4, 0});
  auto& blue = Throw(2, CollectionType::Blue, {5, 0}, {-4, 0}, highestLayer);
  // The hole spans x 1 to 3. After 0.1 s red is at -0.6 and, with its radius of 0.3, still
  // outside. After 0.7 s it is at -1 + 2.8 = 1.8 and blue at 5 - 2.8 = 2.2, both inside.
  WaitSeconds(0.1f);
  EXPECT_THAT(red.collected, IsEmpty());
  WaitSeconds(0.6f);
  Ring::Collected swallowed{CollectID::BlackHole, 0, OnBoard({2, 0})};
  EXPECT_THAT(red.collected, ElementsAre(swallowed));
  EXPECT_THAT(blue.collected, ElementsAre(swallowed));

  // One that has been collected elsewhere only flies past.
  int met = 0;
  // Counts what the collider reports, so a collected band must be passed over there already.
  hole.collider->RubberCollectableCollided.Subscribe({}, [&](auto&...) { ++met; });
  auto& saved = Throw(3, CollectionType::Red, {-1, 0}, {4, 0});
  saved.Collect(CollectID::None, 1, {});
  WaitSeconds(0.7f);
  EXPECT_EQ(met, 0);

  // The same band again counts only after a reset.
  auto& again = Throw(1, CollectionType::Red, {-1, 0}, {4, 0});
  WaitSeconds(0.7f);
  EXPECT_THAT(again.collected, IsEmpty());
  // Reset forgets the ids but also switches the hole off, so it catches nothing until Activate.
  hole.Reset();
  EXPECT_FALSE(hole.IsActive());
  auto& unseen = Throw(1, CollectionType::Red, {-1, 0}, {4, 0});
  WaitSeconds(0.7f);
  EXPECT_THAT(unseen.collected, IsEmpty());
  hole.Activate();
  auto& next = Throw(1, CollectionType::Red, {-1, 0}, {4, 0});
  WaitSeconds(0.7f);
  EXPECT_THAT(next.collected, ElementsAre(swallowed));
}

TEST_F(Zones, ZoneIsHomeToItsColor) {
  auto& zone = AddZone("puzzle/board/zone/color.json", ZoneType::Color, {0, -3});
  zone.SetSize({6, 1});
  zone.view->SetSkin(static_cast<int>(CollectionType::Green));
  auto& green = Throw(1, CollectionType::Green, {2.5f, 0}, {0, -5});
  auto& red = Throw(2, CollectionType::Red, {-2.5f, 0}, {0, -5}, highestLayer);
  WaitSeconds(0.7f);
  // The right color counts 1 and the wrong one 0. Neither band gets a target, while a hole gives
  // its own middle.
  EXPECT_THAT(green.collected, ElementsAre(Ring::Collected{CollectID::ColorCorrect, 1, {}}));
  EXPECT_THAT(red.collected, ElementsAre(Ring::Collected{CollectID::ColorIncorrect, 0, {}}));

  auto skin = [&](const char* name) {
    return zone.Object().Find(std::string("Turn/Shown/") + name)->IsActive();
  };
  EXPECT_TRUE(skin("Green"));
  EXPECT_FALSE(skin("Red"));
  zone.view->SetSkin(7);
  EXPECT_TRUE(skin("Green"));
  zone.Reset();
  EXPECT_EQ(zone.view->SkinID(), -1);
  EXPECT_FALSE(skin("Green"));
}

TEST_F(Zones, BoundsHoldTheTurnedZoneAndItsWay) {
  auto& zone = AddZone("puzzle/board/zone/color.json", ZoneType::Color, {1, 2});
  zone.SetSize({4, 2});
  EXPECT_EQ(zone.Bounds().extents, Vector3(0, 1, 2));
  zone.SetRotation(Engine::FromEuler({90, 0, 0}));
  EXPECT_LT(glm::distance(zone.Bounds().extents, Vector3(0, 2, 1)), 1e-5f);
  EXPECT_LT(glm::distance(zone.Bounds().center, OnBoard({1, 2})), 1e-5f);

  auto& hole = AddZone("puzzle/board/zone/black-hole.json", ZoneType::BlackHole, {0, 0});
  hole.SetSize({2, 1});
  // The way belongs to the bounds even before the mover is activated. Its middle is x 1, wherever
  // the zone was placed. Along z the extent is half the way, 2, plus 1.6 for the hole, and the
  // height gives 0.8: both 1.6 times the half size of 1 by 0.5.
  hole.mover->Setup({1, 1, {OnBoard({3, 0}), OnBoard({-1, 0})}});
  EXPECT_LT(glm::distance(hole.Bounds().center, OnBoard({1, 0})), 1e-5f);
  EXPECT_LT(glm::distance(hole.Bounds().extents, Vector3(0, 0.8f, 3.6f)), 1e-5f);
}

TEST_F(Zones, MovingHoleGoesToAndFroForEver) {
  auto& hole = AddZone("puzzle/board/zone/black-hole.json", ZoneType::BlackHole, {0, 0});
  hole.mover->Setup({2, static_cast<int>(Engine::Ease::Linear), {OnBoard({1, 0}), OnBoard({3, 0})}});
  hole.mover->Activate();
  auto x = [&] { return -hole.Position().z; };
  auto* way = hole.Object().Find("View/Shown/Way");
  WaitSeconds(0.5f);
  EXPECT_NEAR(x(), 1, 0.1f);
  for (int round = 0; round < 3; ++round) {
    WaitSeconds(1);
    EXPECT_NEAR(x(), 3, 0.2f) << round;
    // The arrow is a child of the moving hole, yet it must keep to the middle between both points,
    // board x 2, which is world z -2.
    EXPECT_LT(glm::distance(Engine::Vector2(way->transform.Position().z, way->transform.Position().y),
                            Engine::Vector2(-2, 0)),
              1e-4f)
        << "its arrow lies still";
    WaitSeconds(1);
    EXPECT_NEAR(x(), 1, 0.2f) << round;
  }
  EXPECT_TRUE(way->IsActive());
  hole.Deactivate();
  EXPECT_FALSE(way->IsActive());
  float stopped = x();
  WaitSeconds(0.5f);
  EXPECT_EQ(x(), stopped);
}

TEST_F(Zones, HidesUnlessItIsShownAgain) {
  auto& zone = AddZone("puzzle/board/zone/color.json", ZoneType::Color, {0, 0});
  auto& main = *zone.animator->main;
  auto* shown = zone.Object().Find("Turn/Shown");
  // Shown again in the midst of hiding. A full hide ends within 0.3 s, as the one below does, so
  // one that still ran on would have switched Shown off or left it scaled.
  main.Hide();
  Wait(2);
  main.ShowImmediately();
  WaitSeconds(0.3f);
  EXPECT_TRUE(shown->IsActive());
  EXPECT_EQ(shown->transform.LocalScale(), Vector3(1));
  auto hide = AsyncHideInLoop(main, {});
  EXPECT_FALSE(hide.IsDone());
  WaitSeconds(0.3f);
  EXPECT_TRUE(hide.IsDone());
  EXPECT_FALSE(shown->IsActive());

  SharedData::IsFirstLoop = true;
  main.ShowImmediately();
  EXPECT_TRUE(AsyncHideInLoop(main, {}).IsDone());
  EXPECT_FALSE(shown->IsActive());
}

/// Sees the board 9 wide and 16 high.
class Eye final : public Sprocklet::Camera::Main::IProcessor {
 public:
  Engine::Camera* EngineCamera() const override { return Object().TryGet<Engine::Camera>(); }
};

TEST_F(Zones, FlyingRingBouncesOffEdgesAndBands) {
  auto& object = scene.Root().AddChild("Camera");
  object.transform.SetPosition({-20, 0, 0});
  object.transform.SetEuler({0, 90, 0});
  auto& camera = object.Add<Engine::Camera>();
  camera.isOrthographic = true;
  camera.orthographicSize = 8;
  auto& rig = object.Add<Sprocklet::Camera::IProcessor>();
  rig.main = object.Add<Eye>();
  SharedData::DI().Register<Sprocklet::Camera::IProcessor>(rig);

  auto& data = Engine::ParseData(R"({ "components": {
    "Body": { "usesGravity": false }, "SphereCollider": { "radius": 0.4, "isTrigger": true },
    "Rubber.TorusPhysics": { "rb": ".", "col": ".", "radius": 0.5, "bouncyStrength": 0.5 } } })",
                                 "ring");
  auto& body = Template<Engine::Body>(data).Clone(scene.Root());
  auto speed = [&] { return Vector2(-body.Velocity().z, body.Velocity().y); };
  // It flies 8 along the board and 3 towards the player. The expected 11 is the sum of both, not
  // the length of the vector, which is about 8.5.
  body.SetVelocity(Vector3(-3, 0, 0) + OnBoard({8, 0}));
  Wait(3);
  EXPECT_NEAR(speed().x, 11, 0.01f) << "what flew towards the player flies on along the board";
  EXPECT_NEAR(body.Velocity().x, 0, 0.01f);
  // At this speed the edge at 4.5 is reached in less than 0.5 s, and with a bouncyStrength of 0.5
  // half the speed comes back.
  WaitSeconds(0.5f);
  EXPECT_NEAR(speed().x, -5.5f, 0.01f);

  body.Object().transform.SetPosition(OnBoard({0, 0}));
  // An upright band turns x around and leaves the sign of y, so (4, 2) comes back halved as (-2,
  // 1). Striking the band at x 1 as well would halve it once more.
  auto& band = AddBand(1, 0, {&AddPin(1, {2, 3}), &AddPin(2, {2, -3})});
  AddBand(2, 2, {&AddPin(3, {1, 3}), &AddPin(4, {1, -3})});  // flies past below this one
  int struck = 0;
  band.provider->OnCollided.Subscribe({}, [&](int) { ++struck; });
  body.SetVelocity(OnBoard({4, 2}));
  WaitSeconds(0.6f);
  EXPECT_EQ(struck, 1);
  EXPECT_LT(glm::distance(speed(), Vector2(-2, 1)), 0.1f);
}

}  // namespace Vadirivu::VodavaVozazu::BoardTest
