#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/physics/physics.h"

// Inside the physics: nothing else includes this.

namespace Engine {

inline btVector3 ToBullet(const Vector3& v) {
  return {v.x, v.y, v.z};
}
inline btQuaternion ToBullet(const Quaternion& q) {
  return {q.x, q.y, q.z, q.w};
}
inline Vector3 FromBullet(const btVector3& v) {
  return {v.x(), v.y(), v.z()};
}
inline Quaternion FromBullet(const btQuaternion& q) {
  return {q.w(), q.x(), q.y(), q.z()};
}

/// A collider while it is live.
struct Collider::Placed {
  int id = 0;  // in the order in which they became live, so that events come in the same order each time
  Solid solid;
  std::unique_ptr<btCollisionShape> shape;
  btCollisionObject
      object;  // for tests of pairs; it stands in the world itself when it is solid and has no body
  Vector3 position{0};
  Quaternion rotation{1, 0, 0, 0};
  btDbvtNode* leaf = nullptr;
  int version = -1;
  bool isStale = true, isInWorld = false;
  bool hasMoved = false;  // since triggers were last told; it stands in the tree then
  Ref<Engine::Body> body;
  Vector3 positionInBody{0};
  Quaternion rotationInBody{1, 0, 0, 0};
};

/// A body while it is live.
struct Body::Simulated {
  btCompoundShape shape;
  btDefaultMotionState motion;
  btRigidBody body{btRigidBody::btRigidBodyConstructionInfo(1, &motion, &shape)};
  std::vector<Collider*> colliders;  // as the parts of the shape
  Vector3 balance{0};                // its centre of mass, as its transform sees it without scale
  int version = -1;
  bool isStale = true, isInWorld = false;
};

class PhysicsWorld {
 public:
  static PhysicsWorld& Get();

  void Add(Collider& collider);
  void Remove(Collider& collider);
  void Add(Body& body);
  void Remove(Body& body);
  /// Its colliders, mass or kind have changed.
  void Refresh(Body& body);
  /// To be pushed. Nothing when it isn't live, or stands still by itself.
  btRigidBody* Movable(Body& body);

  /// Brings all colliders to where their transforms are.
  void Follow();
  /// All colliders that a box around the given one may touch.
  std::vector<Collider*> Near(const btDbvtVolume& box) const;
  std::vector<Collider*> Along(const Ray& ray, float distance) const;

  void Run();

  Vector3 gravity{0, -9.81f, 0};
  float stepLength = 0.02f;
  Signal<float> stepping;
  int changes = 0;  // of colliders, beside those of their transforms

 private:
  struct Pair {
    Collider *first, *second;
    Vector3 point{0}, normal{0};  // of a collision, towards the first
    float impulse = 0;
    int missed = 0;  // steps in which they did not touch any more
    bool isTold = false;
    std::pair<int, int> Order() const { return {first->_placed->id, second->_placed->id}; }
    bool Has(const Collider& collider) const { return first == &collider || second == &collider; }
  };
  using Pairs = std::vector<Pair>;

  PhysicsWorld();
  void Place(Collider& collider);
  void Join(Collider& collider, bool isReshaped);
  void Reshape(Collider& collider, const Solid& solid);
  void Stand(Collider& collider);
  void Shape(Body& body);
  void Carry(Body& body);
  void WriteBack(Body& body, float ahead = 0);
  void Step();
  Pairs FindTriggered();
  Pairs FindCollisions();
  void Tell(const Pairs& before, Pairs& now);

  btDefaultCollisionConfiguration _configuration;
  btCollisionDispatcher _dispatcher{&_configuration};
  btDbvtBroadphase _broadphase;
  btSequentialImpulseConstraintSolver _solver;
  btDiscreteDynamicsWorld _world{&_dispatcher, &_broadphase, &_solver, &_configuration};

  btDbvt _tree;  // of all live colliders
  std::vector<Collider*> _colliders;
  std::vector<Body*> _bodies;
  Pairs _triggered, _collided;
  std::int64_t _seenMoves = -1;
  int _seenChanges = -1, _lastId = 0;
  float _time = 0;  // not yet simulated
};

}  // namespace Engine
