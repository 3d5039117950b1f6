/*
 * Moves a zone along its way points and keeps an arrow lying on the board. Setup only stores the
 * data, so it must come before activation. Activation moves to the first point, then goes to and
 * fro along the path, and each step puts the arrow back in its place.
 */
#include "engine/render/renderer.h"
#include "engine/tween/tween.h"
#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu::Zone::Mover::Default {

constexpr float groundDepth = 0.39f;  // just above the board

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void Setup(MoverData data) override { _data = std::move(data); }

  Engine::Bounds GetWaypointsBounds(const Engine::Bounds& bounds) const override {
    auto all = bounds;
    // With extents of 1 and points at z = 0 and 6, the way covers z from -1 to 7.
    for (auto& point : _data.wayPoints) all.Encapsulate(Engine::Bounds{point, bounds.extents});
    return all;
  }

 private:
  Ref<Transform> moveRoot;
  Ref<Engine::SpriteRenderer> way;  // an arrow from end to end, so that a glance tells that the zone travels
  FIELDS(moveRoot, way)

  void OnActivate() override {
    // KeepWay reads the first and last point, so an empty way must stop here.
    if (_data.wayPoints.empty() || _data.speed <= 0) return;
    auto along = _data.wayPoints.back() - _data.wayPoints[0];
    // One height is added to the length, half for each end: a way of 4 and a height of 1 give 5.
    way->SetSize({glm::length(along) + way->GetSize().y, way->GetSize().y});
    way->Object().SetActive(_data.wayPoints.size() > 1);
    KeepWay();
    _moving = Started(MoveTo(*moveRoot, _data.wayPoints[0], _data.speed));
    // With a single point the zone stays there. Both tweens are kept in _moving, so OnDeactivate
    // can end either.
    _moving.OnComplete([this] {
      if (_data.wayPoints.size() > 1)
        _moving =
            Started(FollowPath(*moveRoot, _data.wayPoints, _data.speed)).SetLoops(-1, Engine::LoopKind::Yoyo);
    });
  }
  void OnDeactivate() override {
    _moving.Kill();
    way->Object().SetActive(false);
  }
  void OnReset() override {
    _data = {};
    // Ends the tween, whose steps would read the points just cleared.
    Deactivate();
  }

  Engine::Tween Started(Engine::Tween tween) {
    return tween.SetSpeedBased().SetEase(static_cast<Engine::Ease>(_data.ease)).OnUpdate([this] {
      KeepWay();
    });
  }

  /// It hangs on the zone, to come and go with it, but lies still on the board.
  void KeepWay() {
    auto &from = _data.wayPoints[0], &to = _data.wayPoints.back();
    auto along = to - from;
    auto& place = way->Object().transform;
    place.SetPosition({groundDepth, (from.y + to.y) / 2, (from.z + to.z) / 2});
    // The right-hand turn applies first and lays the sprite flat on the board; the other aims it
    // from first to last point. A way straight along +y gives 90 degrees.
    place.SetRotation(Engine::FromEuler({glm::degrees(std::atan2(along.y, -along.z)), 0, 0}) *
                      Engine::FromEuler({0, 90, 0}));
  }

  MoverData _data;
  Engine::OwnedTween _moving{Token()};
};

static const NamedComponent<Processor> mover("Zone.Mover");

}  // namespace Vadirivu::VodavaVozazu::Zone::Mover::Default
