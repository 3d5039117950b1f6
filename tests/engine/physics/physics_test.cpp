/*
 * Builds small scenes of colliders and bodies, runs the frame loop in frames of 0.02 s and
 * compares places, speeds and events with values worked out by hand. Queries such as Raycast see a
 * change at once, while a trigger finds out who has moved in or out when a step runs. The fixture
 * gives each test its own scene and a string, said, in which Listen() writes down events in the
 * order they arrive.
 */
#include "engine/physics/physics.h"

#include <gtest/gtest.h>

namespace Engine::PhysicsTest {

class PhysicsTest : public testing::Test {
 protected:
  PhysicsTest() { FrameLoop::Get().RunFrame(0.02f); }

  template <class T>
  T& Add(const std::string& name, const Vector3& position, SceneObject* parent = nullptr) {
    // The object is put in place before the component is added, so a collider or body starts there
    // and isn't seen to travel from the origin.
    auto& object = (parent ? *parent : scene.Root()).AddChild(name);
    object.transform.SetPosition(position);
    return object.Add<T>();
  }
  static void Steps(int count) {
    for (int i = 0; i < count; ++i) FrameLoop::Get().RunFrame(0.02f);
  }
  void Listen(Collider& collider) {
    // Copied into the handlers, so that they needn't ask their own object when an event comes.
    auto name = collider.Object().Name();
    collider.TriggerEntered.Subscribe(
        {}, [=, this](auto& other) { said += name + "+" + other.Object().Name() + " "; });
    collider.TriggerExited.Subscribe(
        {}, [=, this](auto& other) { said += name + "-" + other.Object().Name() + " "; });
  }

  Scene scene;
  std::string said;
};

TEST_F(PhysicsTest, RaysMeetShapesAsTheyAreScaledAndTurned) {
  auto& sphere = Add<SphereCollider>("sphere", {0, 0, 5});
  sphere.Object().transform.SetLocalScale(2);
  auto& box = Add<BoxCollider>("box", {10, 0, 5});
  box.Object().transform.SetLocalEuler({0, 45, 0});
  auto& capsule = Add<CapsuleCollider>("capsule", {20, 0, 5});
  capsule.SetHeight(6);

  // Default shapes have a radius or half size of 0.5. The sphere is scaled to radius 1, so it is
  // met at 5 - 1 = 4, in units and not in lengths of the direction. The capsule lies along z from
  // 2 to 8. At 0.3 beside its axis the round end, centred at 2.5, begins sqrt(0.25 - 0.09) = 0.4
  // before that: 2.1.
  struct {
    const char* name;
    Ray ray;
    Collider* hit;
    float distance;
  } cases[] = {
      {"sphere", {{0, 0, 0}, {0, 0, 3}}, &sphere, 4},
      {"beside the sphere", {{0, 1.01f, 0}, {0, 0, 1}}, nullptr, 0},
      {"from inside", {{0, 0, 4.5f}, {0, 0, 1}}, nullptr, 0},
      {"without direction", {{0, 0, 0}, {0, 0, 0}}, nullptr, 0},
      {"the edge of a turned box", {{10, 0, 0}, {0, 0, 1}}, &box, 5 - std::sqrt(0.5f)},
      {"the top of a box", {{10, 3, 5}, {0, -1, 0}}, &box, 2.5f},
      {"the end of a capsule", {{20, 0, 0}, {0, 0, 1}}, &capsule, 2},
      {"the side of a capsule", {{20, 2, 7}, {0, -1, 0}}, &capsule, 1.5f},
      {"the round of its end", {{20.3f, 0, 0}, {0, 0, 1}}, &capsule, 2.1f},
      {"past a capsule", {{20.51f, 0, 0}, {0, 0, 1}}, nullptr, 0},
      {"from inside a capsule", {{20, 0, 3}, {0, 0, 1}}, nullptr, 0},
  };
  for (auto& [name, ray, expected, distance] : cases) {
    auto hit = Physics::Raycast(ray);
    EXPECT_EQ(hit ? &*hit.collider : nullptr, expected) << name;
    EXPECT_NEAR(hit.distance, distance, 1e-4f) << name;
    if (hit) EXPECT_LT(glm::dot(hit.normal, ray.direction), 0) << name;
  }
}

TEST_F(PhysicsTest, QueriesSeeWhatHasJustChanged) {
  auto& near = Add<SphereCollider>("near", {0, 0, 3});
  auto& far = Add<SphereCollider>("far", {0, 0, 6});
  far.Object().layer = 4;
  Ray ray{{0, 0, 0}, {0, 0, 1}};
  auto all = Physics::RaycastAll(ray);
  ASSERT_EQ(all.size(), 2u);
  EXPECT_EQ(&*all[0].collider, &near);
  EXPECT_EQ(&*Physics::Raycast(ray, 100, MaskOf(4)).collider, &far);
  // The near sphere's surface is at 2.5, beyond the reach of 2.
  EXPECT_FALSE(Physics::Raycast(ray, 2));

  near.Object().transform.SetPosition({0, 3, 3});
  EXPECT_EQ(&*Physics::Raycast(ray).collider, &far);
  near.SetRadius(4);
  // Its centre is sqrt(9 + 4) = 3.6 from the query's, within 4 + 0.1; far is 5 away, beyond 0.5 +
  // 0.1.
  EXPECT_EQ(Physics::OverlapSphere({0, 0, 1}, 0.1f), std::vector<Collider*>{&near});
  near.Object().SetActive(false);
  RayHit hit;
  EXPECT_FALSE(near.Meets(ray, hit));
  EXPECT_TRUE(far.Meets(ray, hit));
  far.Object().Destroy();
  EXPECT_FALSE(Physics::Raycast(ray));
}

TEST_F(PhysicsTest, TriggersTellWhoComesAndGoes) {
  auto& zone = Add<BoxCollider>("zone", {0, 0, 0});
  zone.isTrigger = true;
  auto& ball = Add<SphereCollider>("ball", {5, 0, 0});
  Listen(zone);
  Listen(ball);
  Steps(1);
  EXPECT_EQ(said, "");
  // Half the box and the ball's radius add up to 1, so at 0.9 they overlap.
  ball.Object().transform.SetPosition({0.9f, 0, 0});  // moved by a script, without a body
  Steps(2);
  EXPECT_EQ(said, "zone+ball ball+zone ");
  said.clear();
  ball.Object().transform.SetPosition({5, 0, 0});
  Steps(1);
  EXPECT_EQ(said, "zone-ball ball-zone ");

  ball.Object().transform.SetPosition({0, 0, 0});
  Steps(1);
  said.clear();
  ball.Object().SetActive(false);
  // The zone hears of it at once, without a step, but the ball that was switched off hears
  // nothing.
  EXPECT_EQ(said, "zone-ball ");
  ball.Object().SetActive(true);
  Steps(1);
  said.clear();
  zone.Object().SetActive(false);
  Steps(1);
  // When the trigger itself is switched off, neither side is told.
  EXPECT_EQ(said, "");
}

TEST_F(PhysicsTest, TriggersRememberWhoRestsInThem) {
  auto& zone = Add<BoxCollider>("zone", {0, 0, 0});
  Add<SphereCollider>("ball", {0, 0, 0});
  auto& passer = Add<SphereCollider>("passer", {5, 0, 0});
  Listen(zone);
  Steps(1);
  zone.isTrigger = true;
  // A step has already run with the zone as a solid collider, so the changed flag has to be passed
  // on.
  zone.Refresh();
  Steps(1);
  passer.Object().transform.SetPosition({0.5f, 0, 0});
  Steps(1);
  passer.Object().transform.SetPosition({5, 0, 0});
  Steps(2);
  EXPECT_EQ(said, "zone+ball zone+passer zone-passer ");
  zone.Object().transform.SetPosition({5, 0, 0});
  Steps(1);
  // Within one step, leaving comes before entering. The ball was told of once, although it rested
  // there for several steps.
  EXPECT_EQ(said, "zone+ball zone+passer zone-passer zone-ball zone+passer ");
}

TEST_F(PhysicsTest, HandlersMayDestroyWhatTheyHearOf) {
  auto& zone = Add<BoxCollider>("zone", {0, 0, 0});
  zone.isTrigger = true;
  for (auto name : {"a", "b"}) Listen(Add<SphereCollider>(name, {0, 0, 0}));
  zone.TriggerEntered.Subscribe({}, [&](Collider& other) {
    said += other.Object().Name() + " ";
    // The zone goes while its first event is still being handed out: b is not reported any more,
    // nor does a's own listener hear of the zone.
    zone.Object().Destroy();
  });
  Steps(2);
  EXPECT_EQ(said, "a ");
}

TEST_F(PhysicsTest, BodiesFallAndComeToRest) {
  auto& ground = Add<BoxCollider>("ground", {0, -1, 0});
  // The ground's top is at -1 + 0.5 = -0.5, so the ball of radius 0.5 comes to rest with its
  // centre at 0.
  ground.SetSize({10, 1, 10});
  auto& body = Add<Body>("ball", {0, 1, 0});
  body.Object().Add<SphereCollider>();
  int hits = 0;
  body.CollisionEntered.Subscribe({}, [&](const Collision& collision) {
    ++hits;
    EXPECT_EQ(&collision.other, &ground);
    EXPECT_GT(collision.normal.y, 0.9f);
    // A handler may add colliders while the events of a step are being told.
    Add<SphereCollider>("dust", {0, 5, 0}).isTrigger = true;
  });
  Steps(10);
  EXPECT_NEAR(body.Velocity().y, -9.81f * 0.2f, 0.01f);
  Steps(90);
  EXPECT_NEAR(body.Object().transform.Position().y, 0, 0.05f);
  EXPECT_EQ(hits, 1);
}

TEST_F(PhysicsTest, BodiesArePushedByMassOrNot) {
  // A push of 10 on a mass of 2 in a step of 0.02 s: Force gives 10 * 0.02 / 2 = 0.1 and Impulse
  // 10 / 2 = 5. The last two ignore the mass: 10, and 10 * 0.02 = 0.2.
  struct {
    ForceMode mode;
    float speed;
  } cases[] = {{ForceMode::Force, 0.1f},
               {ForceMode::Impulse, 5},
               {ForceMode::VelocityChange, 10},
               {ForceMode::Acceleration, 0.2f}};
  for (auto& [mode, speed] : cases) {
    auto& body = Add<Body>("body", {0, 0, 0});
    body.Object().Add<SphereCollider>();
    body.SetUsesGravity(false);
    body.SetMass(2);
    body.SetKinematic(true);
    body.AddForce({10, 0, 0}, mode);
    EXPECT_EQ(body.Velocity().x, 0);
    // The push given while kinematic is dropped, not kept for later, or the speed below would be
    // twice as high.
    body.SetKinematic(false);
    body.AddForce({10, 0, 0}, mode);
    EXPECT_NEAR(body.Velocity().x, speed, 1e-5f);
    // Turned by 90 degrees, the body's z axis is the world's x axis.
    body.Object().transform.SetLocalEuler({0, 90, 0});
    body.AddRelativeTorque({0, 0, 1}, ForceMode::VelocityChange);
    EXPECT_NEAR(body.AngularVelocity().x, 1, 1e-5f);
    Steps(50);
    EXPECT_NEAR(body.Object().transform.Position().x, speed, 0.01f * speed);
    body.Object().Destroy();
  }

  auto& body = Add<Body>("body", {1, 0, 0});
  // The body is halfway to the radius of 2, so half of the 4 is left.
  body.AddExplosionForce(4, {0, 0, 0}, 2, 0, ForceMode::VelocityChange);
  EXPECT_NEAR(body.Velocity().x, 2, 1e-5f);
}

TEST_F(PhysicsTest, BodiesAreCarriedByTheirParents) {
  auto& cart = scene.Root().AddChild("cart");
  auto& body = Add<Body>("body", {0, 1, 0}, &cart);
  body.Object().Add<BoxCollider>();
  body.SetUsesGravity(false);
  body.SetVelocity({0, 0, 1});
  for (int i = 1; i <= 50; ++i) {
    // The cart is moved by its transform alone; the body's velocity counts on top of that, 1 unit
    // along z in 50 steps.
    cart.transform.SetPosition({static_cast<float>(i), 0, 0});
    Steps(1);
  }
  auto position = body.Object().transform.Position();
  EXPECT_LT(glm::distance(position, Vector3(50, 1, 1)), 0.05f);
  EXPECT_LT(glm::distance(body.Object().transform.LocalPosition(), Vector3(0, 1, 1)), 0.05f);
}

TEST_F(PhysicsTest, BodiesMoveEvenlyWhateverTheFrames) {
  auto& body = Add<Body>("Ball", {0, 0, 0});
  auto& place = body.Object().transform;
  body.SetUsesGravity(false);
  Steps(1);
  body.SetVelocity({6, 0, 0});
  Steps(1);
  // Frames of 0.007 s are shorter than a step, so the place shown lies between two steps. Without
  // that it would stand still in some frames and jump by 0.12 in others, instead of 0.042 in each.
  for (int frame = 0; frame < 50; ++frame) {
    float before = place.Position().x;
    FrameLoop::Get().RunFrame(0.007f);
    EXPECT_NEAR(place.Position().x - before, 6 * 0.007f, 1e-3f) << frame;
  }
  place.SetPosition({0, 5, 0});
  FrameLoop::Get().RunFrame(0.001f);
  EXPECT_NEAR(place.Position().y, 5, 1e-4f) << "moved by hand between two steps";
}

TEST_F(PhysicsTest, KinematicBodiesPushOthers) {
  auto& pusher = Add<Body>("pusher", {0, 0, 0});
  pusher.Object().Add<BoxCollider>();
  pusher.SetKinematic(true);
  auto& ball = Add<Body>("ball", {1.2f, 0, 0});
  ball.Object().Add<SphereCollider>();
  ball.SetUsesGravity(false);
  // The pusher's face meets the ball's edge at 0.7 in the sixth step and ends at 0.96 + 0.5 =
  // 1.46, which leaves the ball near 1.96.
  for (int i = 0; i < 25; ++i) {
    pusher.Object().transform.SetPosition({static_cast<float>(i) * 0.04f, 0, 0});
    Steps(1);
  }
  EXPECT_GT(ball.Object().transform.Position().x, 1.8f);
}

}  // namespace Engine::PhysicsTest
