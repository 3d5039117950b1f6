/*
 * Lays out straight tracks, one for pins and one for targets, and turns a position from 0 to 1
 * into a world point on them. Both draw through Stretch, with local z as the axis. The pin's track
 * is set by two end points, the target's by a length and an angle about its middle.
 */
#include "puzzle/board/target/target.h"

namespace Vadirivu::VodavaVozazu::HittableTarget::Path {

/// All are drawn as a line with round ends.
static void Stretch(float length, Transform& line, Transform& left, Transform& right) {
  // Thickness and depth stay as set: a length of 4 gives z scale 4 and ends at z = 2 and -2.
  auto size = line.LocalScale();
  line.SetLocalScale({size.x, size.y, length});
  for (auto [corner, z] : {std::pair(&left, length / 2), {&right, -length / 2}}) {
    auto place = corner->LocalPosition();
    corner->SetLocalPosition({place.x, place.y, z});
  }
}

namespace DragPath {

/// Draws the straight track along which a pin can be dragged.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void SetPoints(std::span<const Vector3> points) override {
    // Without two points the earlier ones stay; further points are ignored.
    if (!IsActive() || points.size() < 2) return;
    _points = {points[0], points[1]};
    auto along = _points[1] - _points[0];
    float length = glm::length(along), depth = track().LocalPosition().x;
    track().SetPosition((_points[0] + _points[1]) / 2.f);
    auto place = track().LocalPosition();
    // Setting the world position also moved the track in depth, so its earlier local x is put
    // back.
    track().SetLocalPosition({depth, place.y, place.z});
    // Local +z turns towards the first point. From z = 2 to z = -2 the angle is atan2(0, 4) = 0,
    // and the left end lies on the first point.
    track().SetEuler({glm::degrees(std::atan2(along.y, -along.z)), 0, 0});

    Stretch(length, *pathLine, *pathCornerL, *pathCornerR);
  }

  Vector3 Evaluate(float position) const override {
    if (_points.empty()) return Object().transform.Position();
    return _points[0] + (_points[1] - _points[0]) * std::clamp(position, 0.f, 1.f);
  }

 private:
  Ref<Transform> pathLine, pathCornerL, pathCornerR;
  FIELDS(pathLine, pathCornerL, pathCornerR)

  void OnActivate() override { Object().SetActive(true); }
  void OnDeactivate() override { Object().SetActive(false); }

  Transform& track() { return Object().transform; }
  std::vector<Vector3> _points;
};

static const NamedComponent<Processor> track("Pin.DragPath.Track");

}  // namespace DragPath

namespace Straight {

/// Where a target can be dragged: a rail with round ends.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void SetupPath(float length, float degrees) override {
    rotationRoot->SetLocalEuler({degrees, 0, 0});
    Stretch(length, *pathLine, *pathCornerL, *pathCornerR);
    _length = length;
  }
  Vector3 Evaluate(float position) const override {
    // Position 0 is the +z end: with length 4, 0.25 gives z = 1. Nothing is clamped here.
    return rotationRoot->PointToWorld({0, 0, -_length * (position - 0.5f)});
  }
  Vector3 WorldPointToPointOnPath(const Vector3& point) const override {
    auto center = rotationRoot->Position(), along = rotationRoot->Forward();
    // Projects the point on the axis and stops at the ends. The length must not be negative, or
    // the limits of the clamp would be swapped.
    return center + along * std::clamp(glm::dot(point - center, along), -_length / 2, _length / 2);
  }
  Engine::Bounds Bounds() const override {
    Engine::Bounds bounds{rotationRoot->Position()};
    bounds.Encapsulate(Evaluate(0));
    bounds.Encapsulate(Evaluate(1));
    return bounds;
  }

 private:
  Ref<SceneObject> root;
  Ref<Transform> rotationRoot, pathLine, pathCornerL, pathCornerR;
  FIELDS(root, rotationRoot, pathLine, pathCornerL, pathCornerR)

  void OnActivate() override { root->SetActive(true); }
  void OnDeactivate() override { root->SetActive(false); }

  float _length = 0;
};

static const NamedComponent<Processor> rail("HittableTarget.Rail");

}  // namespace Straight

}  // namespace Vadirivu::VodavaVozazu::HittableTarget::Path
