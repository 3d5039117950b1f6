#include "stage/camera/camera.h"
#include "stage/environment/background.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Sprocklet::Environment::Prop::Default {

/// Stands behind a point of the screen, as deep as the board, wherever the camera looks from. When the player looks
/// closer, it stays behind; on a board that is longer than the screen it would be in the way.
class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Prop::PositionFlags PositionFlags() const override { return positionFlags; }
  void Refresh() override {
    auto& camera = SharedData::DI().TryResolve<Camera::IProcessor>();
    bool isWhole = glm::length(camera.bounds->ScrollSize()) < 0.01f;
    auto& root = Object().transform;
    auto place = Place();
    root.SetPosition(place);
    float depth = place.x - camera.main->Position().x;  // also on its way
    root.SetLocalScale(isWhole ? Background::VisibleWidth(camera, depth) / 10 : 0);
  }

 private:
  void OnInit() override { RunTick(Phase::PostLateUpdate); }
  void OnTick(float) override {
    if (Object().IsActiveInTree() && SharedData::DI().TryResolve<Camera::IProcessor>().bounds->zoom == 0)
      Refresh();
  }

  Vector3 Place() {
    auto& camera = SharedData::DI().TryResolve<Camera::IProcessor>();
    auto middle = camera.bounds->bounds.center;
    middle.x = std::max(middle.x, 0.12f);  // things with zips stand out, but these lie on the ground
    if (!_points) _points = Counters().PropsPoints;
    if (!_points) _points = Engine::FindLive<EnvironmentPropsPoints>();  // the older game has other counters
    Ref<Transform> point;
    if (!_points->TryGetPoint(PropPositionerID, point)) return middle;
    auto ray =
        camera.main->ScreenPointToRay(Engine::Canvas::Of(_points->Object()).ToScreen(point->Position()));
    float distance;
    return ray.Meets(Engine::Bounds{middle, {0, 50, 50}}, distance) ? ray.At(distance) : middle;
  }

  Prop::PositionFlags positionFlags = Prop::PositionFlags::None;
  int PropPositionerID = 0;  // of the HUD's points for props; without such a point it stands in the middle
  FIELDS(positionFlags, PropPositionerID, main)

  Ref<EnvironmentPropsPoints> _points;
};
static const NamedComponent<Processor> prop("Environment.Prop");

}  // namespace Vadirivu::Sprocklet::Environment::Prop::Default
