/*
 * Lays a line between two points by placing, turning and stretching one object, and answers where
 * a share of the way lies. The track must be active before SetPoints, which otherwise ignores the
 * points. Evaluate uses the points last accepted, even after the track is hidden.
 */
#include "puzzle/board/target/target.h"

namespace Vadirivu::VodavaVozazu::HittableTarget::Path::DragPath {

/// Draws the straight track along which a pin can be dragged: a line with round ends.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void SetPoints(std::span<const Vector3> points) override {
    if (!IsActive() || points.size() < 2) return;
    _points = {points[0], points[1]};
    auto along = _points[1] - _points[0];
    // The depth is read before the move to the middle, which would overwrite it, and is put back
    // afterwards.
    float length = glm::length(along), depth = track().LocalPosition().x;
    track().SetPosition((_points[0] + _points[1]) / 2.f);
    auto place = track().LocalPosition();
    track().SetLocalPosition({depth, place.y, place.z});
    // A track towards -z needs no turn, and one towards +y needs 90 degrees. Local +z thus points
    // back to the first point, where pathCornerL goes.
    track().SetEuler({glm::degrees(std::atan2(along.y, -along.z)), 0, 0});

    auto size = pathLine->LocalScale();
    pathLine->SetLocalScale({size.x, size.y, length});
    // The ends are moved, not stretched, so they stay round at any length.
    PlaceCorner(*pathCornerL, length / 2);
    PlaceCorner(*pathCornerR, -length / 2);
  }

  Vector3 Evaluate(float position) const override {
    // Until points have been accepted, the object's own place is the answer.
    if (_points.empty()) return Object().transform.Position();
    return _points[0] + (_points[1] - _points[0]) * std::clamp(position, 0.f, 1.f);
  }

 private:
  Ref<Transform> pathLine, pathCornerL, pathCornerR;
  FIELDS(pathLine, pathCornerL, pathCornerR)

  void OnActivate() override { Object().SetActive(true); }
  void OnDeactivate() override { Object().SetActive(false); }

  Transform& track() { return Object().transform; }
  static void PlaceCorner(Transform& corner, float z) {
    auto place = corner.LocalPosition();
    corner.SetLocalPosition({place.x, place.y, z});
  }

  std::vector<Vector3> _points;
};

static const NamedComponent<Processor> track("Pin.DragPath.Track");

}  // namespace Vadirivu::VodavaVozazu::HittableTarget::Path::DragPath
