#pragma once

#include "engine/scene/template.h"

// Colliders are components that stand where their transform does. Rays and overlaps see them where they are
// now, also when they were made or moved a moment ago. Triggers and collisions are reported in
// `Phase::Physics`, in steps of fixed length.

namespace Engine {

class Body;
class Collider;

struct RayHit {
  Ref<Collider> collider;
  Vector3 point{0}, normal{0};
  float distance = 0;
  explicit operator bool() const { return static_cast<bool>(collider); }
};

struct Collision {
  Collider& own;
  Collider& other;
  Vector3 point{0}, normal{0};  // towards the own one
  float impulse = 0;
};

/// A box with round edges, as half its size without them and their radius. A sphere has no more than the
/// radius, a capsule one side, a box no radius.
struct Solid {
  Vector3 core{0};
  float radius = 0;
};

/// A shape that rays and bodies meet. It belongs to the nearest `Body` at or above its object, if there is
/// one, and has the scale of its transform. After writing a field, call `Refresh`.
class Collider : public Component {
 public:
  Collider();
  ~Collider() override;

  Vector3 center{0};
  bool isTrigger = false;  // bodies pass through; it reports what enters and leaves
  float friction = 0.5f, bounciness = 0;
  FIELDS(center, isTrigger, friction, bounciness)

  void Refresh();
  /// The body that moves it, or the missing one.
  Body& Mover() const;
  Engine::Bounds Bounds() const;
  /// Tests only this one, whatever stands before it.
  bool Meets(const Ray& ray, RayHit& hit, float maxDistance = 1e9f) const;
  /// Whether it comes this near to a point, or contains it.
  bool IsWithin(const Vector3& point, float radius) const;

  /// Raised for both when at least one of them is a trigger. If one is switched off, only the other gets the
  /// signal that it has left.
  Signal<Collider&> TriggerEntered, TriggerExited;
  /// With a moving body.
  Signal<const Collision&> CollisionEntered;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  /// In its own space, but already scaled.
  virtual Solid Shape(const Vector3& scale) const;

 private:
  friend class PhysicsWorld;
  struct Placed;  // as the world holds it
  std::unique_ptr<Placed> _placed;
};

class SphereCollider final : public Collider {
 public:
  float radius = 0.5f;
  void SetRadius(float value) { radius = value, Refresh(); }
  void VisitFields(FieldVisitor& visitor) {
    Collider::VisitFields(visitor), visitor.Fields("radius", {radius});
  }

 private:
  Solid Shape(const Vector3& scale) const override;
};

class BoxCollider final : public Collider {
 public:
  Vector3 size{1};
  void SetSize(const Vector3& value) { size = value, Refresh(); }
  void VisitFields(FieldVisitor& visitor) { Collider::VisitFields(visitor), visitor.Fields("size", {size}); }

 private:
  Solid Shape(const Vector3& scale) const override;
};

/// The height includes the round ends.
class CapsuleCollider final : public Collider {
 public:
  float radius = 0.5f, height = 2;
  int axis = 2;  // 0 x, 1 y, 2 z
  void SetRadius(float value) { radius = value, Refresh(); }
  void SetHeight(float value) { height = value, Refresh(); }
  void VisitFields(FieldVisitor& visitor) {
    Collider::VisitFields(visitor), visitor.Fields("radius, height, axis", {radius, height, axis});
  }

 private:
  Solid Shape(const Vector3& scale) const override;
};

NAMED_ENUM(ForceMode, Force = 0,  // over one step, by mass
           Impulse = 1,           // at once, by mass
           VelocityChange = 2,    // at once, whatever the mass
           Acceleration = 5       // over one step, whatever the mass
)

/// Moves its object by forces, with all colliders at and below it. When its parents move, they carry it
/// along. A kinematic one stands where its transform does, and pushes others. It starts at rest each time it
/// becomes live.
class Body final : public Component {
 public:
  Body();
  ~Body() override;

  bool IsKinematic() const { return _isKinematic; }
  void SetKinematic(bool isKinematic);  // stops it
  void SetUsesGravity(bool usesGravity) { _usesGravity = usesGravity; }
  void SetMass(float mass);
  /// The part of its spin that it loses in a second; with 1 it doesn't spin at all.
  void SetAngularDrag(float drag);

  Vector3 Velocity() const;
  void SetVelocity(const Vector3& velocity);
  Vector3 AngularVelocity() const;  // radians per second
  void SetAngularVelocity(const Vector3& velocity);

  void AddForce(const Vector3& force, ForceMode mode = ForceMode::Force);
  void AddRelativeForce(const Vector3& force, ForceMode mode = ForceMode::Force);
  void AddTorque(const Vector3& torque, ForceMode mode = ForceMode::Force);
  void AddRelativeTorque(const Vector3& torque, ForceMode mode = ForceMode::Force);
  /// Away from a point, less with the distance. `lift` moves the point down.
  void AddExplosionForce(float force, const Vector3& from, float radius, float lift = 0,
                         ForceMode mode = ForceMode::Force);

  // What its colliders hear.
  Signal<Collider&> TriggerEntered, TriggerExited;
  Signal<const Collision&> CollisionEntered;

  void VisitFields(FieldVisitor& visitor) {
    visitor.Fields("mass, isKinematic, usesGravity, drag, angularDrag",
                   {_mass, _isKinematic, _usesGravity, _drag, _angularDrag});
  }

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class PhysicsWorld;
  struct Simulated;
  std::unique_ptr<Simulated> _simulated;
  float _mass = 1, _drag = 0, _angularDrag = 0.05f;
  bool _isKinematic = false, _usesGravity = true;
};

/// Bit n stands for the scene objects of layer n.
using LayerMask = std::uint32_t;
constexpr LayerMask allLayers = ~0u;
constexpr LayerMask MaskOf(int layer) {
  return 1u << layer;
}

namespace Physics {

/// The nearest collider, triggers included. One that the ray starts in is not met, and a ray without
/// direction meets nothing.
RayHit Raycast(const Ray& ray, float maxDistance = 1e9f, LayerMask layers = allLayers);
/// Nearest first.
std::vector<RayHit> RaycastAll(const Ray& ray, float maxDistance = 1e9f, LayerMask layers = allLayers);
std::vector<Collider*> OverlapSphere(const Vector3& center, float radius, LayerMask layers = allLayers);

Vector3 Gravity();
void SetGravity(const Vector3& gravity);
/// Seconds; 0.02 by default.
float StepLength();
void SetStepLength(float seconds);
/// Raised before each step with its length, for code that writes velocities.
Signal<float>& Stepping();

}  // namespace Physics

}  // namespace Engine
