/*
 * Runs the simulation on top of Bullet in steps of fixed length and reports which colliders meet
 * or part. A step lets handlers write velocities, brings colliders and bodies to their transforms,
 * simulates, writes the bodies back, and compares the pairs found with those of the step before.
 * Changes in between mostly just mark things stale; Follow and Shape do the work when it is
 * needed. The tree holds the boxes of placed colliders for rays, overlaps and triggers, while
 * Bullet's world holds bodies and the solid colliders that no body carries.
 */
#include "engine/physics/physics_world.h"

#include <algorithm>

#include "engine/core/log.h"

namespace Engine {

PhysicsWorld& PhysicsWorld::Get() {
  static auto& world = *new PhysicsWorld;  // never freed: a scene may end after it
  return world;
}

PhysicsWorld::PhysicsWorld() {
  _world.getSolverInfo().m_splitImpulsePenetrationThreshold = 0;  // a body that comes to rest does not bounce
  FrameLoop::Get().AddSystem(Phase::Physics, [this] { Run(); });
}

// Colliders

void PhysicsWorld::Add(Collider& collider) {
  collider._placed = std::make_unique<Collider::Placed>();
  // Ids grow, and one that is switched on again gets a new one. Pairs use them to settle which
  // collider comes first.
  collider._placed->id = ++_lastId;
  _colliders.push_back(&collider);
  ++changes;
}

void PhysicsWorld::Remove(Collider& collider) {
  // Taken out before anything else: a second call ends at once, and handlers that run below
  // already see this collider as gone. The shape itself lives until the end of this method.
  auto placed = std::move(collider._placed);
  if (!placed) return;
  std::erase(_colliders, &collider);
  if (placed->leaf) _tree.remove(placed->leaf);
  if (placed->isInWorld) _world.removeCollisionObject(&placed->object);
  // The body still holds a pointer to this shape. Refresh takes it out before the shape is freed.
  if (placed->body) Refresh(*placed->body);
  std::erase_if(_collided, [&](auto& pair) { return pair.Has(collider); });

  Pairs left;
  // The pairs are gathered and erased before a signal is raised, because a handler may switch off
  // more colliders and so change `_triggered` itself.
  std::erase_if(_triggered, [&](auto& pair) {
    if (pair.Has(collider) && pair.isTold) left.push_back(pair);
    return pair.Has(collider);
  });
  for (auto& pair : left) {
    auto& other = pair.first == &collider ? *pair.second : *pair.first;
    if (!other.isTrigger || !other._placed) continue;
    other.TriggerExited.Raise(collider);
    other.Mover().TriggerExited.Raise(collider);
  }
}

static std::unique_ptr<btCollisionShape> MakeShape(const Solid& solid) {
  if (solid.radius <= 0) return std::make_unique<btBoxShape>(ToBullet(glm::max(solid.core, Vector3(1e-3f))));
  if (solid.core.x > 0) return std::make_unique<btCapsuleShapeX>(solid.radius, 2 * solid.core.x);
  if (solid.core.y > 0) return std::make_unique<btCapsuleShape>(solid.radius, 2 * solid.core.y);
  if (solid.core.z > 0) return std::make_unique<btCapsuleShapeZ>(solid.radius, 2 * solid.core.z);
  return std::make_unique<btSphereShape>(solid.radius);
}

void PhysicsWorld::Place(Collider& collider) {
  auto& placed = *collider._placed;
  auto& transform = collider.Object().transform;
  auto scale = transform.Scale();
  placed.position = transform.PointToWorld(collider.center);
  placed.rotation = transform.Rotation();
  placed.version = transform.Version();

  auto solid = collider.Shape(scale);
  // Turned in a scaled parent, it seems to change by the last digits. Made anew, it would lose what it rests on.
  constexpr float tolerance = 1e-4f;
  bool isReshaped = placed.isStale || glm::distance(solid.core, placed.solid.core) > tolerance ||
                    std::abs(solid.radius - placed.solid.radius) > tolerance;
  placed.isStale = false;
  placed.hasMoved = true;
  // This has to come before Reshape: when the shape changes, Join makes the body let go of the old
  // one, which Reshape then frees.
  Join(collider, isReshaped);
  if (isReshaped) Reshape(collider, solid);
  Stand(collider);
}

/// The body that carries it, if any, takes its shape anew when something about it has changed.
void PhysicsWorld::Join(Collider& collider, bool isReshaped) {
  auto& placed = *collider._placed;
  auto& mover = collider.Object().Nearest<Body>();
  // A body that is switched off counts as none, so the collider stands by itself.
  auto body = mover._simulated ? Ref<Body>(mover) : Ref<Body>();
  auto toBody = glm::inverse(mover.Object().transform.Rotation());
  // Seen from the body, the collider keeps its place while both fly together, so an ordinary move
  // does not rebuild the body.
  auto positionInBody = toBody * (placed.position - mover.Object().transform.Position());
  auto rotationInBody = toBody * placed.rotation;
  // The dot product is the cosine of half the angle between both rotations, so the limit lies near
  // half a degree. Its sign is ignored, because a quaternion and its negative are the same turn.
  bool hasShifted = glm::distance(positionInBody, placed.positionInBody) > 1e-3f ||
                    std::abs(glm::dot(rotationInBody, placed.rotationInBody)) < 0.99999f;
  if (isReshaped || !(body == placed.body) || hasShifted) {
    // The old body loses the collider and the new one gains it, so both are shaped again. If they
    // are the same, the second call returns at once.
    Refresh(*placed.body);
    Refresh(*body);
    placed.body = body;
    placed.positionInBody = positionInBody;
    placed.rotationInBody = rotationInBody;
  }
}

void PhysicsWorld::Reshape(Collider& collider, const Solid& solid) {
  auto& placed = *collider._placed;
  // Bullet must not hold the object while its shape is exchanged. Stand puts it back, as
  // `isInWorld` is now false.
  if (std::exchange(placed.isInWorld, false)) _world.removeCollisionObject(&placed.object);
  placed.solid = solid;
  placed.shape = MakeShape(solid);
  placed.object.setCollisionShape(placed.shape.get());
  placed.object.setFriction(collider.friction);
  placed.object.setRestitution(collider.bounciness);
  // FindCollisions gets from a standing object to its collider through this pointer.
  placed.object.setUserPointer(&collider);
}

/// In the tree, and in the world when nothing carries it.
void PhysicsWorld::Stand(Collider& collider) {
  auto& placed = *collider._placed;
  btTransform pose(ToBullet(placed.rotation), ToBullet(placed.position));
  placed.object.setWorldTransform(pose);
  // Triggers stop nobody, and a carried collider is already in the world as part of its body's
  // shape. Their objects still get a pose, which the trigger test reads.
  bool shallStand = !collider.isTrigger && !placed.body;
  if (shallStand != placed.isInWorld) {
    placed.isInWorld = shallStand;
    if (shallStand) {
      placed.object.setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT);
      _world.addCollisionObject(&placed.object);
    } else {
      _world.removeCollisionObject(&placed.object);
    }
  } else if (shallStand) {
    _world.updateSingleAabb(&placed.object);
  }

  btVector3 min, max;
  placed.shape->getAabb(pose, min, max);
  auto box = btDbvtVolume::FromMM(min, max);
  if (placed.leaf) {
    _tree.update(placed.leaf, box);
  } else {
    placed.leaf = _tree.insert(box, &collider);
  }
}

void PhysicsWorld::Follow() {
  // Makes it cheap to call before every query: nothing is looked at unless a transform has moved
  // or a collider was added or refreshed.
  if (_seenMoves == Transform::moves && _seenChanges == changes) return;
  for (std::size_t i = 0; i < _colliders.size(); ++i) {
    auto& placed = *_colliders[i]->_placed;
    if (placed.isStale || placed.version != _colliders[i]->Object().transform.Version())
      Place(*_colliders[i]);
  }
  _seenMoves = Transform::moves;
  _seenChanges = changes;
}

namespace {

struct Collect final : btDbvt::ICollide {
  void Process(const btDbvtNode* leaf) override { found.push_back(static_cast<Collider*>(leaf->data)); }
  std::vector<Collider*> found;
};

}  // namespace

// Compares boxes alone, so callers must test more exactly. A collider whose own box is asked for
// finds itself too.
std::vector<Collider*> PhysicsWorld::Near(const btDbvtVolume& box) const {
  Collect collect;
  _tree.collideTV(_tree.m_root, box, collect);
  return std::move(collect.found);
}

std::vector<Collider*> PhysicsWorld::Along(const Ray& ray, float distance) const {
  Collect collect;
  distance = std::min(distance, 1e5f);  // farther away, the boxes lose their edges
  // Gives whatever boxes the stretch of the ray crosses, in the order of the tree and not by
  // distance.
  btDbvt::rayTest(_tree.m_root, ToBullet(ray.origin), ToBullet(ray.At(distance)), collect);
  return std::move(collect.found);
}

// Bodies

void PhysicsWorld::Add(Body& body) {
  body._simulated = std::make_unique<Body::Simulated>();
  _bodies.push_back(&body);
  // They may belong to a body further up, or to none. Once stale, they look for their nearest body
  // again in the next Follow.
  for (auto* collider : body.Object().All<Collider>(false)) collider->Refresh();
  ++changes;
}

void PhysicsWorld::Remove(Body& body) {
  auto simulated = std::move(body._simulated);
  if (!simulated) return;
  std::erase(_bodies, &body);
  // A stale body has already been taken out of the world by Refresh.
  if (!simulated->isStale) _world.removeRigidBody(&simulated->body);
  for (auto* collider : simulated->colliders)
    if (collider->_placed) collider->Refresh();
}

void PhysicsWorld::Refresh(Body& body) {
  auto* simulated = body._simulated.get();
  // Stale means out of the world and without child shapes, so this must happen once until Shape
  // runs again. The shapes belong to the colliders, which may free them before that. The rigid
  // body stays, and with it its velocity.
  if (!simulated || std::exchange(simulated->isStale, true)) return;
  _world.removeRigidBody(&simulated->body);
  while (simulated->shape.getNumChildShapes()) simulated->shape.removeChildShapeByIndex(0);
}

/// Makes one shape of its solid colliders, round their common centre.
void PhysicsWorld::Shape(Body& body) {
  auto& simulated = *body._simulated;
  if (!std::exchange(simulated.isStale, false)) return;

  simulated.colliders.clear();
  Vector3 balance(0);
  float whole = 0;
  for (auto* collider : _colliders) {
    auto& placed = *collider->_placed;
    // Triggers add neither weight nor shape.
    if (!(placed.body == body) || collider->isTrigger || !placed.shape) continue;
    simulated.colliders.push_back(collider);
    // Serves as a weight, so it need not be the true volume: a box of side 1 and a sphere of
    // radius 0.5 both count 0.5 * 0.5 * 0.5 = 0.125. The lower limit keeps the sum above 0 for
    // flat ones.
    auto size = placed.solid.core + placed.solid.radius;
    float volume = std::max(size.x * size.y * size.z, 1e-9f);
    balance += placed.positionInBody * volume;
    whole += volume;
  }
  // With 0.125 at x = 0 and 0.25 at x = 3, the common centre lies at 0.75 / 0.375 = 2.
  simulated.balance = whole > 0 ? balance / whole : Vector3(0);
  for (auto* collider : simulated.colliders) {
    auto& placed = *collider->_placed;
    // Bullet turns a body round its origin, so the children are shifted until the common centre
    // lies there. Carry and WriteBack add and subtract the same shift.
    btTransform place(ToBullet(placed.rotationInBody), ToBullet(placed.positionInBody - simulated.balance));
    // Children must stand in the order of `simulated.colliders`: FindCollisions takes the index of
    // a child for the index of its collider.
    simulated.shape.addChildShape(place, placed.shape.get());
    // A body has one friction and one bounciness; with several colliders the last one sets them.
    simulated.body.setFriction(collider->friction);
    simulated.body.setRestitution(collider->bounciness);
  }

  float mass = body._isKinematic ? 0 : std::max(body._mass, 1e-4f);
  btVector3 inertia(0.1f * mass, 0.1f * mass, 0.1f * mass);  // of nothing that could be seen
  // Without colliders the small inertia from above stays, so a torque can still turn the body.
  if (!simulated.colliders.empty() && mass > 0) simulated.shape.calculateLocalInertia(mass, inertia);
  simulated.body.setMassProps(mass, inertia);
  simulated.body.setDamping(std::min(body._drag, 1.f), std::min(body._angularDrag, 1.f));
  simulated.body.setCollisionFlags(body._isKinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
  // Bullet would otherwise put a resting body to sleep, and a new velocity or a change of gravity
  // would not wake it.
  simulated.body.setActivationState(DISABLE_DEACTIVATION);
  // No transform counts as seen, so Carry sets the pose. With `isInWorld` false it does so for a
  // kinematic body too, which would otherwise seem to rush here from its old place.
  simulated.version = -1;
  simulated.isInWorld = false;
  Carry(body);
  simulated.isInWorld = true;
  // Added after its flags are set, since Bullet chooses by them what the body may collide with.
  _world.addRigidBody(&simulated.body);
}

btRigidBody* PhysicsWorld::Movable(Body& body) {
  if (!body._simulated || body._isKinematic) return nullptr;
  // The order matters: Follow finds out which colliders belong to the body, Shape builds it from
  // them, and Carry puts it where its transform is.
  Follow();
  Shape(body);
  Carry(body);
  return &body._simulated->body;
}

/// Its transform may have been moved, by itself or by its parents.
void PhysicsWorld::Carry(Body& body) {
  auto& simulated = *body._simulated;
  auto& transform = body.Object().transform;
  // WriteBack notes the version that its own writes lead to, so a different one means that
  // somebody else has moved the object.
  if (simulated.version == transform.Version()) return;
  auto rotation = transform.Rotation();
  btTransform pose(ToBullet(rotation), ToBullet(transform.Position() + rotation * simulated.balance));
  simulated.version = transform.Version();
  simulated.motion.setWorldTransform(pose);
  if (body._isKinematic && simulated.isInWorld)
    return;  // the step takes it from there, and knows how fast it came
  simulated.body.setWorldTransform(pose);
  simulated.body.setInterpolationWorldTransform(pose);
  // The tensor is kept in world axes and depends on the rotation. AddTorque reads it, maybe before
  // the next step.
  simulated.body.updateInertiaTensor();
}

void PhysicsWorld::WriteBack(Body& body, float ahead) {
  // The transform leads a kinematic body, not the other way round.
  if (body._isKinematic) return;
  auto& simulated = *body._simulated;
  auto& transform = body.Object().transform;
  auto pose = simulated.body.getWorldTransform();
  // Only the copy in `pose` goes ahead. With 0.005 seconds left, a body at speed 4 is shown 0.02
  // further on, while the simulation continues from where the last step ended.
  if (ahead > 0) simulated.body.predictIntegratedTransform(ahead, pose);
  auto rotation = FromBullet(pose.getRotation());
  transform.SetRotation(rotation);
  transform.SetPosition(FromBullet(pose.getOrigin()) - rotation * simulated.balance);
  transform.ToWorld();
  // Read after the writes, or Carry would take them for a move from outside and put the body at
  // the predicted place.
  simulated.version = transform.Version();
}

// Steps

void PhysicsWorld::Run() {
  // What does not fill a step is kept for later: 0.05 seconds in steps of 0.02 make two steps and
  // leave 0.01.
  _time += FrameLoop::Get().Delta();
  // After a long frame the game slows down rather than falling behind for good.
  for (int i = 0; _time >= stepLength - 1e-5f && i < 8; ++i) {
    _time -= stepLength;
    Step();
  }
  // After a frame of one second, eight steps of 0.02 take 0.16, one step's worth is kept, and the
  // other 0.82 are dropped.
  _time = std::min(_time, stepLength);
  // Steps and frames don't fall together. Flying bodies are shown where they are by now, or they would
  // stutter.
  for (auto* body : _bodies)
    if (body->_simulated->version == body->Object().transform.Version()) WriteBack(*body, _time);
}

void PhysicsWorld::Step() {
  // Raised before Follow, so that what handlers move or switch on already counts in this step.
  stepping.Raise(stepLength);
  Follow();
  for (auto* body : _bodies) {
    Shape(*body);
    Carry(*body);
    // Set in every step, since gravity may change at any time and Bullet gives a body the world's
    // own when it is added.
    body->_simulated->body.setGravity(
        ToBullet(body->_usesGravity && !body->_isKinematic ? gravity : Vector3(0)));
  }
  if (!_bodies.empty()) {
    // With 0 substeps, Bullet takes the length as one single step and keeps no time of its own.
    _world.stepSimulation(stepLength, 0);
    for (auto* body : _bodies) WriteBack(*body);
    // The bodies have just moved their objects. Triggers are tested at the new places, so the
    // colliders have to go there first.
    Follow();
  }
  // By the time Tell raises anything, the member already holds the new pairs. Remove can then
  // erase from it, while the old pairs live on in the temporary.
  Tell(std::exchange(_collided, FindCollisions()), _collided);
  Tell(std::exchange(_triggered, FindTriggered()), _triggered);
}

/// Raises what has changed between two steps. A handler may end colliders, and with them their pairs.
void PhysicsWorld::Tell(const Pairs& before, Pairs& now) {
  struct Event {
    Ref<Collider> first, second;
    Pair pair;
    bool isEntering;
    bool IsGone() const { return !first || !second || !first->_placed || !second->_placed; }
  };
  std::vector<Event> events, entering;
  // Walks through both lists side by side, which needs them sorted by Order. If A and B were there
  // before and B and C are now, A leaves, B stays and C enters.
  auto was = before.begin();
  auto leave = [&](auto isNext) {
    for (; was != before.end() && isNext(*was); ++was)
      events.push_back({*was->first, *was->second, *was, false});
  };
  for (auto& pair : now) {
    leave([order = pair.Order()](auto& old) { return old.Order() < order; });
    // A new pair is not told yet. If a collider goes before its turn comes, Remove raises no exit
    // for an entry that nobody heard of.
    pair.isTold = was != before.end() && was->Order() == pair.Order();
    pair.isTold ? void(++was) : entering.push_back({*pair.first, *pair.second, pair, true});
  }
  leave([](auto&) { return true; });
  // Exits are raised before entries.
  std::ranges::move(entering, std::back_inserter(events));

  // Searched anew each time, because a handler may have made Remove erase pairs, which shifts the
  // others.
  auto find = [&now](const Pair& pair) {
    auto found = std::ranges::lower_bound(now, pair.Order(), {}, &Pair::Order);
    return found != now.end() && found->Order() == pair.Order() ? &*found : nullptr;
  };
  for (auto& event : events) {
    if (event.IsGone()) continue;
    bool isTrigger = event.first->isTrigger || event.second->isTrigger;
    if (!isTrigger && !event.isEntering) continue;
    for (bool isFirst : {true, false}) {
      if (event.IsGone()) break;
      // Marked before the signal: if its handler switches a collider off, Remove must know that
      // the entry has been told.
      if (auto* pair = find(event.pair)) pair->isTold = true;
      auto &own = isFirst ? *event.first : *event.second, &other = isFirst ? *event.second : *event.first;
      auto& body = own.Mover();
      if (!isTrigger) {
        // The stored normal points to the first collider, so the second one gets it reversed.
        auto normal = isFirst ? event.pair.normal : -event.pair.normal;
        Collision collision{own, other, event.pair.point, normal, event.pair.impulse};
        own.CollisionEntered.Raise(collision);
        if (!event.IsGone()) body.CollisionEntered.Raise(collision);
      } else if (event.isEntering) {
        own.TriggerEntered.Raise(other);
        if (!event.IsGone()) body.TriggerEntered.Raise(other);
      } else {
        own.TriggerExited.Raise(other);
        if (!event.IsGone()) body.TriggerExited.Raise(other);
      }
    }
  }
}

namespace {

struct AnyContact final : btCollisionWorld::ContactResultCallback {
  btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                           const btCollisionObjectWrapper*, int, int) override {
    // Bullet may also report points that are still a little apart; these don't count as touching.
    isThere = isThere || point.getDistance() <= 0;
    return 0;
  }
  bool isThere = false;
};

}  // namespace

/// Two that rest are as they were: only those that have moved since the last step are tested.
PhysicsWorld::Pairs PhysicsWorld::FindTriggered() {
  Pairs resting, moved, found;
  for (auto& pair : _triggered)
    if (!pair.first->_placed->hasMoved && !pair.second->_placed->hasMoved) resting.push_back(pair);
  for (auto* mover : _colliders) {
    auto& placed = *mover->_placed;
    if (!placed.hasMoved) continue;
    for (auto* other : Near(placed.leaf->volume)) {
      auto& others = *other->_placed;
      if (other == mover || !(mover->isTrigger || other->isTrigger)) continue;
      if (others.hasMoved && others.id < placed.id) continue;  // it has found this one
      // Parts of one body don't trigger each other.
      if (placed.body && placed.body == others.body) continue;
      AnyContact contact;
      // Works from the shapes and poses of the two objects, so neither has to be in the world.
      _world.contactPairTest(&placed.object, &others.object, contact);
      if (!contact.isThere) continue;
      // The trigger comes first, and of two triggers the one with the lower id. So a pair is
      // ordered the same whichever of them has moved.
      bool isFirst = mover->isTrigger && !(other->isTrigger && others.id < placed.id);
      moved.push_back(isFirst ? Pair{mover, other} : Pair{other, mover});
    }
  }
  // Cleared after the loop, because the test above also asks whether the other one has moved.
  for (auto* collider : _colliders) collider->_placed->hasMoved = false;
  std::ranges::sort(moved, {}, &Pair::Order);
  // The resting pairs are still sorted from the last step. No pair is in both lists, since a moved
  // one has at least one collider that moved.
  std::ranges::merge(resting, moved, std::back_inserter(found), {}, &Pair::Order, &Pair::Order);
  return found;
}

PhysicsWorld::Pairs PhysicsWorld::FindCollisions() {
  Pairs found;
  auto colliderOf = [this](const btCollisionObject& object, int part) -> Collider* {
    if (object.getUserPointer()) return static_cast<Collider*>(object.getUserPointer());
    for (auto* body : _bodies) {
      auto& simulated = *body->_simulated;
      // A body's object carries no pointer to a collider; the contact names the child shape that
      // was hit.
      if (&simulated.body == &object && part >= 0 && part < static_cast<int>(simulated.colliders.size()))
        return simulated.colliders[static_cast<std::size_t>(part)];
    }
    return nullptr;
  };
  for (int i = 0; i < _dispatcher.getNumManifolds(); ++i) {
    auto& manifold = *_dispatcher.getManifoldByIndexInternal(i);
    for (int k = 0; k < manifold.getNumContacts(); ++k) {
      auto& contact = manifold.getContactPoint(k);
      // A gap of up to 0.02 still counts as touching.
      if (contact.getDistance() > 0.02f) continue;
      auto* first = colliderOf(*manifold.getBody0(), contact.m_index0);
      auto* second = colliderOf(*manifold.getBody1(), contact.m_index1);
      if (!first || !second) continue;
      auto normal = FromBullet(contact.m_normalWorldOnB);
      Pair pair{first, second, FromBullet(contact.getPositionWorldOnB()), normal,
                contact.getAppliedImpulse()};
      // Bullet may name the two in either order. With the lower id first, the pair matches that of
      // the last step, and the normal is turned so that it still points to the first.
      if (pair.first->_placed->id > pair.second->_placed->id) {
        std::swap(pair.first, pair.second);
        pair.normal = -normal;
      }
      found.push_back(pair);
    }
  }
  // Bodies that rest on each other lose touch for a moment now and then.
  for (auto pair : _collided)
    if (++pair.missed <= 3) found.push_back(pair);
  // A pair may be here several times, from many contacts and from the last step. Fresh contacts
  // sort before kept ones, so unique leaves a fresh one if there is any, and its count of missed
  // steps starts over. Without contact a pair lasts three more steps and is gone in the fourth.
  std::ranges::sort(found, {}, [](auto& pair) { return std::pair(pair.Order(), pair.missed); });
  auto [end, last] = std::ranges::unique(found, {}, &Pair::Order);
  found.erase(end, last);
  return found;
}

}  // namespace Engine
