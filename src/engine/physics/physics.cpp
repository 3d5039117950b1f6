/*
 * Gives colliders and bodies their shapes, ray tests and forces, while PhysicsWorld holds their
 * simulated side. A component enters the world when it is enabled and leaves it when it is
 * disabled or destroyed; in between it owns `_placed` or `_simulated`, and without that, queries
 * find nothing and velocities are zero. Queries first call Follow, so that they see transforms as
 * they are now, then pick candidates by their boxes and test these exactly. Writes to a velocity
 * go through Movable, which brings the body up to date first.
 */
#include "engine/physics/physics.h"

#include <algorithm>

#include "engine/physics/physics_world.h"

namespace Engine {

// Shapes

Collider::Collider() = default;
// After OnDisable this does nothing more, since `_placed` is empty by then.
Collider::~Collider() {
  PhysicsWorld::Get().Remove(*this);
}
void Collider::OnEnable() {
  PhysicsWorld::Get().Add(*this);
}
void Collider::OnDisable() {
  PhysicsWorld::Get().Remove(*this);
}

// Marking it stale makes Place build the shape anew; the counter keeps Follow from returning early
// when no transform has moved.
void Collider::Refresh() {
  if (_placed) _placed->isStale = true;
  ++PhysicsWorld::Get().changes;
}

Body& Collider::Mover() const {
  return Object().Nearest<Body>();
}

Solid Collider::Shape(const Vector3&) const {
  return {};
}
// A sphere stays round in an uneven scale and takes the largest side: radius 0.5 at scale (1, 2,
// 1) gives 1.
Solid SphereCollider::Shape(const Vector3& scale) const {
  return {.radius = radius * std::max({scale.x, scale.y, scale.z})};
}
Solid BoxCollider::Shape(const Vector3& scale) const {
  return {.core = size * scale * 0.5f};
}
// The round ends are taken off the height. Radius 0.5 and height 2 at scale 1 leave a core of 2 /
// 2 - 0.5 = 0.5 along the axis. If the height is too small for them, the core is 0 and a sphere
// remains.
Solid CapsuleCollider::Shape(const Vector3& scale) const {
  int i = std::clamp(axis, 0, 2);
  Solid solid{.radius = radius * std::max(scale[(i + 1) % 3], scale[(i + 2) % 3])};
  solid.core[i] = std::max(height * scale[i] / 2 - solid.radius, 0.f);
  return solid;
}

Engine::Bounds Collider::Bounds() const {
  PhysicsWorld::Get().Follow();
  // While it is switched off there is no box, just its centre without extents.
  if (!_placed) return {Object().transform.PointToWorld(center), Vector3(0)};
  auto& box = _placed->leaf->volume;
  return {FromBullet(box.Center()), FromBullet(box.Extents())};
}

// Rays. Both see the solid from its own middle and along its own axes.

static bool MeetsBox(const Vector3& origin, const Vector3& direction, const Vector3& core, float& distance,
                     Vector3& normal) {
  // The ray is inside the box while it is between both faces of each axis: after the last `near`
  // and before the first `far`. From z = -5 along z towards a core of 1, it enters at 4 and leaves
  // at 6, with the normal (0, 0, -1). As `enter` starts at 0, faces behind the origin don't count.
  float enter = 0, leave = 1e30f;
  int side = -1;
  for (int i = 0; i < 3; ++i) {
    // Along this axis the ray gets no nearer to either face, and dividing by it would give no
    // usable distance.
    if (std::abs(direction[i]) < 1e-9f) {
      if (std::abs(origin[i]) > core[i]) return false;
      continue;
    }
    float near = (-std::copysign(core[i], direction[i]) - origin[i]) / direction[i];
    float far = (std::copysign(core[i], direction[i]) - origin[i]) / direction[i];
    if (near >= enter) enter = near, side = i;
    leave = std::min(leave, far);
  }
  if (side < 0 || enter > leave) return false;  // without a side it starts inside
  distance = enter;
  normal = Vector3(0);
  normal[side] = -std::copysign(1.f, direction[side]);
  return true;
}

/// A sphere that was drawn along the core, which has one side at most.
static bool MeetsRound(const Vector3& origin, const Vector3& direction, const Solid& solid, float& distance,
                       Vector3& normal) {
  auto nearest = [&](const Vector3& point) { return glm::clamp(point, -solid.core, solid.core); };
  if (glm::distance(origin, nearest(origin)) <= solid.radius) return false;

  // Solves |from + t * along| = radius for the smaller t, with b taken at half its usual size. A
  // result below 0 means no hit ahead.
  auto meets = [&](const Vector3& from, const Vector3& along) {
    float a = glm::dot(along, along), b = glm::dot(from, along),
          c = glm::dot(from, from) - solid.radius * solid.radius;
    float root = b * b - a * c;
    if (a < 1e-12f || root < 0) return -1.f;
    return (-b - std::sqrt(root)) / a;
  };
  // A sphere has no side and gets z; both ends tested below are then the same point.
  int axis = solid.core.x > 0 ? 0 : solid.core.y > 0 ? 1 : 2;
  // Without the part along the axis, the capsule's side is a circle. The distance still holds for
  // the full ray, as both share the same t.
  auto flatOrigin = origin, flatDirection = direction;
  flatOrigin[axis] = flatDirection[axis] = 0;
  distance = meets(flatOrigin, flatDirection);
  // The side is missed, or met beyond the core where the capsule is no longer straight, so the
  // balls at both ends decide.
  if (distance < 0 || std::abs((origin + direction * distance)[axis]) > solid.core[axis]) {
    distance = 1e30f;
    for (float end : {-solid.core[axis], solid.core[axis]}) {
      auto from = origin;
      from[axis] -= end;
      float hit = meets(from, direction);
      if (hit >= 0) distance = std::min(distance, hit);
    }
    if (distance == 1e30f) return false;
  }
  auto point = origin + direction * distance;
  normal = Normalized(point - nearest(point));
  return true;
}

bool Collider::Meets(const Ray& ray, RayHit& hit, float maxDistance) const {
  auto direction = Normalized(ray.direction);
  if (direction == Vector3(0)) return false;
  PhysicsWorld::Get().Follow();
  if (!_placed) return false;
  // A rotation keeps lengths, so the distance found in the collider's own space also holds in the
  // world, as long as the direction has length one.
  auto toOwn = glm::inverse(_placed->rotation);
  auto origin = toOwn * (ray.origin - _placed->position);
  float distance = 0;
  Vector3 normal(0);
  auto& solid = _placed->solid;
  bool meets = solid.radius > 0 ? MeetsRound(origin, toOwn * direction, solid, distance, normal)
                                : MeetsBox(origin, toOwn * direction, solid.core, distance, normal);
  if (!meets || distance > maxDistance) return false;
  hit = {const_cast<Collider&>(*this), ray.origin + direction * distance, _placed->rotation * normal,
         distance};
  return true;
}

namespace Physics {

std::vector<RayHit> RaycastAll(const Ray& ray, float maxDistance, LayerMask layers) {
  std::vector<RayHit> hits;
  // Along takes its end point from the direction, so the length must be one for `maxDistance` to
  // mean world units.
  Ray straight{ray.origin, Normalized(ray.direction)};
  if (straight.direction == Vector3(0)) return hits;
  auto& world = PhysicsWorld::Get();
  world.Follow();
  for (auto* collider : world.Along(straight, maxDistance)) {
    RayHit hit;
    if ((layers & MaskOf(collider->Object().layer)) && collider->Meets(straight, hit, maxDistance))
      hits.push_back(hit);
  }
  std::ranges::sort(hits, {}, &RayHit::distance);
  return hits;
}

RayHit Raycast(const Ray& ray, float maxDistance, LayerMask layers) {
  auto hits = RaycastAll(ray, maxDistance, layers);
  return hits.empty() ? RayHit() : hits[0];
}

std::vector<Collider*> OverlapSphere(const Vector3& center, float radius, LayerMask layers) {
  auto& world = PhysicsWorld::Get();
  world.Follow();
  // The tree knows boxes, so this also finds colliders near the corners of the box round the
  // sphere. IsWithin sorts them out.
  auto found = world.Near(btDbvtVolume::FromCR(ToBullet(center), radius));
  std::erase_if(found, [&](auto* collider) {
    return !(layers & MaskOf(collider->Object().layer)) || !collider->IsWithin(center, radius);
  });
  return found;
}

Vector3 Gravity() {
  return PhysicsWorld::Get().gravity;
}
void SetGravity(const Vector3& gravity) {
  PhysicsWorld::Get().gravity = gravity;
}
float StepLength() {
  return PhysicsWorld::Get().stepLength;
}
void SetStepLength(float seconds) {
  // Run takes this off its time with every step, so zero or less becomes a thousandth of a second.
  PhysicsWorld::Get().stepLength = std::max(seconds, 1e-3f);
}
Signal<float>& Stepping() {
  return PhysicsWorld::Get().stepping;
}

}  // namespace Physics

bool Collider::IsWithin(const Vector3& point, float radius) const {
  PhysicsWorld::Get().Follow();
  if (!_placed) return false;
  auto own = glm::inverse(_placed->rotation) * (point - _placed->position);
  auto& solid = _placed->solid;
  // The core point nearest to `own` decides. A sphere of radius 0.5 is within 2 of a point up to
  // 2.5 from its centre; inside a box the distance is 0.
  return glm::distance(own, glm::clamp(own, -solid.core, solid.core)) <= solid.radius + radius;
}

// Bodies

Body::Body() = default;
Body::~Body() {
  PhysicsWorld::Get().Remove(*this);
}
void Body::OnEnable() {
  PhysicsWorld::Get().Add(*this);
}
void Body::OnDisable() {
  PhysicsWorld::Get().Remove(*this);
}

void Body::SetKinematic(bool isKinematic) {
  if (std::exchange(_isKinematic, isKinematic) == isKinematic) return;
  // Mass and flags are set when the world shapes the body again, so it has to be marked for that.
  PhysicsWorld::Get().Refresh(*this);
  if (!_simulated) return;
  _simulated->body.setLinearVelocity({0, 0, 0});
  _simulated->body.setAngularVelocity({0, 0, 0});
}
void Body::SetMass(float mass) {
  _mass = mass;
  PhysicsWorld::Get().Refresh(*this);
}
void Body::SetAngularDrag(float drag) {
  _angularDrag = drag;
  PhysicsWorld::Get().Refresh(*this);
}

Vector3 Body::Velocity() const {
  return _simulated ? FromBullet(_simulated->body.getLinearVelocity()) : Vector3(0);
}
Vector3 Body::AngularVelocity() const {
  return _simulated ? FromBullet(_simulated->body.getAngularVelocity()) : Vector3(0);
}
void Body::SetVelocity(const Vector3& velocity) {
  // Kinematic bodies and those that are switched off give null here, and the velocity is dropped.
  if (auto* body = PhysicsWorld::Get().Movable(*this)) body->setLinearVelocity(ToBullet(velocity));
}
void Body::SetAngularVelocity(const Vector3& velocity) {
  if (auto* body = PhysicsWorld::Get().Movable(*this)) body->setAngularVelocity(ToBullet(velocity));
}

/// What acts over one step changes the velocity as much as it does in that time.
static float SecondsOf(ForceMode mode) {
  return mode == ForceMode::Force || mode == ForceMode::Acceleration ? Physics::StepLength() : 1;
}
static bool GoesByMass(ForceMode mode) {
  return mode == ForceMode::Force || mode == ForceMode::Impulse;
}

// With mass 2 and steps of 0.02, a Force of 10 adds 10 * 0.02 / 2 = 0.1 to the speed, an Impulse
// of 10 adds 5.
void Body::AddForce(const Vector3& force, ForceMode mode) {
  auto change = force * SecondsOf(mode);
  if (GoesByMass(mode)) change /= std::max(_mass, 1e-4f);
  SetVelocity(Velocity() + change);
}
void Body::AddTorque(const Vector3& torque, ForceMode mode) {
  auto* body = PhysicsWorld::Get().Movable(*this);
  if (!body) return;
  auto change = ToBullet(torque * SecondsOf(mode));
  // The tensor has to fit the present shape and rotation; Movable has seen to both.
  if (GoesByMass(mode)) change = body->getInvInertiaTensorWorld() * change;
  body->setAngularVelocity(body->getAngularVelocity() + change);
}
void Body::AddRelativeForce(const Vector3& force, ForceMode mode) {
  AddForce(Object().transform.Rotation() * force, mode);
}
void Body::AddRelativeTorque(const Vector3& torque, ForceMode mode) {
  AddTorque(Object().transform.Rotation() * torque, mode);
}

void Body::AddExplosionForce(float force, const Vector3& from, float radius, float lift, ForceMode mode) {
  auto* body = PhysicsWorld::Get().Movable(*this);
  if (!body) return;
  auto away = FromBullet(body->getWorldTransform().getOrigin()) - from;
  // Falls evenly to nothing at the radius: at distance 1 of 4 it is 0.75. It is taken before the
  // lift, which thus changes the direction but not the strength. A radius of 0 or less gives full
  // strength anywhere.
  float strength = radius > 0 ? 1 - glm::length(away) / radius : 1;
  if (strength <= 0) return;
  away.y += lift;
  auto direction = Normalized(away);
  AddForce((direction == Vector3(0) ? Vector3(0, 1, 0) : direction) * force * strength, mode);
}

static const NamedComponent<SphereCollider> sphere("SphereCollider");
static const NamedComponent<BoxCollider> box("BoxCollider");
static const NamedComponent<CapsuleCollider> capsule("CapsuleCollider");
static const NamedComponent<Body> body("Body");

}  // namespace Engine
