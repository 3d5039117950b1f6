#include "engine/tween/tween.h"
#include "puzzle/board/zone/zone_parts.h"

namespace Vadirivu::VodavaVozazu::Zone::Mover::Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  void Setup(MoverData data) override { _data = std::move(data); }

  Engine::Bounds GetWaypointsBounds(const Engine::Bounds& bounds) const override {
    auto all = bounds;
    for (auto& point : _data.wayPoints) all.Encapsulate(Engine::Bounds{point, bounds.extents});
    return all;
  }

 private:
  Ref<Transform> moveRoot;
  FIELDS(moveRoot)

  void OnActivate() override {
    if (_data.wayPoints.empty() || _data.speed <= 0) return;
    _moving = Started(MoveTo(*moveRoot, _data.wayPoints[0], _data.speed));
    _moving.OnComplete([this] {
      if (_data.wayPoints.size() > 1)
        _moving =
            Started(FollowPath(*moveRoot, _data.wayPoints, _data.speed)).SetLoops(-1, Engine::LoopKind::Yoyo);
    });
  }
  void OnDeactivate() override { _moving.Kill(); }
  void OnReset() override {
    _data = {};
    Deactivate();
  }

  Engine::Tween Started(Engine::Tween tween) {
    return tween.SetSpeedBased().SetEase(static_cast<Engine::Ease>(_data.ease));
  }

  MoverData _data;
  Engine::OwnedTween _moving{Token()};
};

static const NamedComponent<Processor> mover("Zone.Mover");

}  // namespace Vadirivu::VodavaVozazu::Zone::Mover::Default
