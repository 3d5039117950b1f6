/*
 * Holds the parts of the camera rig together and decides which blender is the current one. Init
 * starts the parts, lets the two controllers switch each other off, and then picks the default
 * blender. A change of blender passes the target on, so that a journey can go on in another
 * manner. The functions at the end aim the camera without a controller and wait for its arrival.
 */
#include "stage/camera/camera.h"

#include "ui/views/ui_main.h"

namespace Vadirivu::Sprocklet::Camera {

namespace Main::Default {

class Processor final : public DefaultMainCameraProcessorBase<IProcessor> {
  void OnCreate() override { camera->SetEnabled(false); }  // the splash hides the world until it is ready
  bool GetBaseActiveState() const override { return true; }
};
static const NamedComponent<Processor> main("MainCamera");

}  // namespace Main::Default

IProcessor::IProcessor() = default;
IProcessor::~IProcessor() = default;

namespace Default {

struct Settings {
  // Must be a key of `blenders`. Otherwise `_noBlender` stays the current one, and that moves
  // nothing.
  int defaultBlender = 0;
  float defaultFov = 60;
  FIELDS(defaultBlender, defaultFov)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Camera::Blender::IProcessor& Blender() const override { return _blender ? *_blender : _noBlender; }
  int BlendType() const override { return _blendId; }
  void SetBlendType(int id) override {
    auto* found = blenders.Find(id);
    // Two ids may share one blender. Changing between them does nothing, and `_blendId` keeps the
    // earlier id.
    if (id == _blendId || !found || (_blender && &**found == &*_blender)) return;
    auto& last = Blender();
    auto& next = **found;
    last.Deactivate();
    // At the first change `last` is `_noBlender`. If no place was written there, the new blender
    // keeps its own target instead of being sent to the origin. The field of view is passed on in
    // either case.
    if (_blender || last.position != Vector3(0)) {
      next.position = last.position;
      next.rotation = last.rotation;
      next.shift = last.shift;
    }
    next.fieldOfView = last.fieldOfView;
    _blender = next;
    _blendId = id;
    next.Activate();
  }

 protected:
  void OnInit() override {
    // Comes before the others, because `bounds` reads the engine's camera from `main` in its own
    // init.
    main->Init();
    bounds->Init({*this});
    sphere->Init({*this});
    shake->Init();
    worldUI->Init({*this});
    for (auto& [id, blender] : blenders) blender->Init();

    // Of the two controllers that place the camera, only one is on.
    sphere->Activated.Subscribe(Token(), [this] { bounds->Deactivate(); });
    bounds->Activated.Subscribe(Token(), [this] { sphere->Deactivate(); });
    // After the subscriptions, so that this already switches `bounds` off.
    sphere->Activate();

    // Has to be set before the first `SetBlendType`, which copies it into the default blender.
    _noBlender.fieldOfView = settings->defaultFov;
    SetBlendType(settings->defaultBlender);
  }
  void OnReset() override {
    main->Reset();
    Blender().Reset();
    sphere->Reset();
    bounds->Reset();
  }

 private:
  Asset<Settings> settings;
  ListedDictionary<int, Ref<Camera::Blender::IProcessor>> blenders;
  FIELDS(settings, main, bounds, sphere, shake, worldUI, blenders)

  Ref<Camera::Blender::IProcessor> _blender;
  mutable Camera::Blender::IProcessor _noBlender;  // keeps what is written before there is one
  int _blendId = -1;
};

static const NamedComponent<Processor> camera("CameraRig");

}  // namespace Default

// Both controllers go off first, or their next refresh would overwrite the target. A width of 9 at
// an aspect of 9/16 gives a height of 16, and with a field of view of 60 degrees a distance of 8 /
// tan(30°), about 13.9.
void LookAt(IProcessor& camera, const Vector3& middle, float width) {
  camera.bounds->Deactivate();
  camera.sphere->Deactivate();
  auto& eye = *camera.main->EngineCamera();
  float height = width / PlayedAspect(), distance = height / 2 / std::tan(glm::radians(eye.fieldOfView) / 2);
  camera.Blender().position = middle + Vector3(-distance, -eye.shift.y * height, 0);
  camera.Blender().rotation = Engine::FromEuler({0, 90, 0});
  camera.Blender().Activate();
}

constexpr int travelling = 2;  // the blender that takes its time

Task<> TravelTo(IProcessor& camera, Vector3 middle, float width, CancellationToken token) {
  // Before `LookAt`, so that the target is written into the blender that will travel. The same
  // call in `Travel` then changes nothing.
  camera.SetBlendType(travelling);
  LookAt(camera, middle, width);
  return Travel(camera, std::move(token));
}
// In the first loop the camera jumps and the task ends without waiting. Otherwise `camera` is used
// by reference until the journey ends, so the rig must outlive the task.
Task<> Travel(IProcessor& camera, CancellationToken token) {
  camera.SetBlendType(travelling);
  if (SharedData::IsFirstLoop) {
    camera.Blender().RefreshImmediately();
    co_return;
  }
  camera.Blender().Refresh();
  co_await WaitUntil([&camera] { return !camera.Blender().IsBlending(); }, token);
}

Vector3 WorldToWidthScreenPos(const Main::IProcessor& camera, const Vector3& place, float canvasWidth) {
  return ViewportToWidthScreenPos(camera.WorldToViewportPoint(place), canvasWidth);
}

}  // namespace Vadirivu::Sprocklet::Camera
