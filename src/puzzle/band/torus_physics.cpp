#include <set>

#include "engine/physics/physics.h"
#include "puzzle/band/lines.h"
#include "puzzle/rules/flight.h"
#include "stage/camera/camera.h"

namespace Vadirivu::VodavaVozazu::Pin {

using Engine::Normalized;
using Rubber::Physics::Height, Rubber::Physics::OnBoard;

/// Keeps a flying ring on the board: it bounces off the edges of the view and off bands of its own height,
/// and never flies towards the player.
class TorusPhysics final : public Engine::Component {
  Ref<Engine::Body> rb;
  Ref<Engine::Collider> col;
  float bouncyStrength = 0.8f;  // how much of its speed a bounce leaves
  float radius = 0.45f;
  bool hasFloor = true;  // or it may leave at the lower edge
  FIELDS(rb, col, bouncyStrength, radius, hasFloor)

  void OnEnable() override {
    _live.Restart();
    Engine::Physics::Stepping().Subscribe(_live.Token(), [this](float) { Step(); });
    rb->CollisionEntered.Subscribe(_live.Token(), [this](auto& collision) { Bounce(collision.normal); });
  }
  void OnDisable() override { _live.Cancel(); }

  void Step() {
    col->SetEnabled(glm::length(Object().transform.Scale()) > 0.001f);
    auto velocity = rb->Velocity();
    if (rb->IsKinematic() || velocity == Vector3(0)) return;
    if (!_camera) _camera = CameraRig();
    if (!_camera) return;
    float rising = glm::dot(velocity, upAxis);
    velocity -= upAxis * rising;
    velocity += Normalized(velocity) * rising;
    constexpr float slow = 0.5f;  // then it keeps in mind how it flew before
    if (glm::length(velocity) > slow) _prevVelocity = velocity;

    auto& eye = *_camera->main;
    auto place = rb->Object().transform.Position();
    auto edge = [&](const Vector3& side) { return eye.WorldToViewportPoint(place + side * radius); };
    bool isLeft = edge({0, 0, 1}).x <= 0, isRight = edge({0, 0, -1}).x >= 1;
    bool isAbove = edge({0, 1, 0}).y >= 1, isBelow = edge({0, -1, 0}).y <= 0;
    if ((isLeft && velocity.z > 0) || (isRight && velocity.z < 0))
      velocity = Vector3(velocity.x, velocity.y, -velocity.z) * bouncyStrength;
    if ((isAbove && velocity.y > 0) || (hasFloor && isBelow && velocity.y < 0))
      velocity = Vector3(velocity.x, -velocity.y, velocity.z) * bouncyStrength;
    rb->SetVelocity(velocity);
    MeetBands(place);
  }

  /// Bands are no bodies, so they are looked up here. Each is struck once when the ring comes to it.
  void MeetBands(const Vector3& place) {
    auto center = OnBoard(place);
    std::set<const Rubber::Physics::Line*> touched;
    for (auto* line : std::vector(Rubber::Physics::Lines().begin(), Rubber::Physics::Lines().end())) {
      if (!Rules::IsLevel(line->height, Height(place))) continue;
      if (Distance(*line, center) > Rules::bounceDistance) continue;
      touched.insert(line);
      if (_touched.contains(line)) continue;
      auto along = line->to - line->from;
      float squared = glm::dot(along, along);
      float t = squared > 0 ? std::clamp(glm::dot(center - line->from, along) / squared, 0.f, 1.f) : 0;
      auto away = center - (line->from + along * t);
      line->Collide();
      Bounce({0, away.y, away.x});
    }
    _touched = std::move(touched);
  }

  /// Bounces off a surface that faces this way.
  void Bounce(Vector3 normal) {
    if (rb->Velocity() == Vector3(0) || _prevVelocity == Vector3(0)) return;
    normal = Normalized(normal - upAxis * glm::dot(normal, upAxis));
    if (normal == Vector3(0)) normal = -Normalized(_prevVelocity);
    float into = glm::dot(_prevVelocity, normal);
    if (into < 0) rb->SetVelocity((_prevVelocity - normal * (2 * into)) * bouncyStrength);
  }

  static constexpr Vector3 upAxis{-1, 0, 0};
  Ref<Sprocklet::Camera::IProcessor> _camera;
  Vector3 _prevVelocity{0};
  std::set<const Rubber::Physics::Line*> _touched;
  CancellationSource _live{Token()};
};

static const NamedComponent<TorusPhysics> torusPhysics("Rubber.TorusPhysics");

}  // namespace Vadirivu::VodavaVozazu::Pin
