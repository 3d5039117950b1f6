#pragma once

#include "engine/platform/screen.h"
#include "framework/camera.h"
#include "framework/module.h"

// The camera rig: the one camera of the game and all that moves it. Nobody moves the camera itself. A
// controller writes where it should be into the current blender, and that takes it there in its own way:
//
//   auto& camera = CameraRig();
//   camera.bounds->Activate();
//   camera.bounds->bounds = field.Bounds();
//   camera.bounds->Refresh();               // the camera travels there
//
//   camera.bounds->RefreshImmediately();    // the place is known at once,
//   camera.Blender().RefreshImmediately();  // and the camera stands there

namespace Vadirivu::Sprocklet::Camera {

/// Width by height of what is played on: a wide window holds the portrait game in its middle.
inline float PlayedAspect() {
  return std::min(Engine::Screen::Get().Aspect(), 9 / 16.f);
}

namespace Main {
class IProcessor : public IMainCameraProcessor<> {};
}  // namespace Main

/// Takes the camera to a place, at its own pace.
namespace Blender {
struct StepSettings;
class IProcessor : public IActivatableProcessor<> {
 public:
  Vector3 position{0};
  Quaternion rotation{1, 0, 0, 0};
  float fieldOfView = 0;
  /// As `Engine::Camera` has it. Where things stand in the picture depends on it, so code that writes a place
  /// for a certain shift must write both. Without a shift the camera looks at the middle of its picture.
  Vector2 shift{0};

  virtual bool IsBlending() const { return false; }
  /// The rule by which it travels, for developers who tune it. Null when it has no such rule.
  virtual StepSettings* Movement() { return nullptr; }
  virtual void Refresh() {}
  virtual void RefreshImmediately() {}
};
}  // namespace Blender

class IProcessor;
struct PartInData {
  IProcessor& camera;
};

/// The part of the screen that a box fills, in fractions of the screen: its middle and its size.
struct ViewRect {
  float x = 0.5f, y = 0.5f, width = 1, height = 1;
  FIELDS(x, y, width, height)
};

/// Shows a box whole, and lets the player look closer at a part of it. What is set here counts from the next
/// refresh on.
namespace Bounds {
class IProcessor : public IActivatableProcessor<PartInData> {
 public:
  Engine::Bounds bounds;
  float boundsOffset = 0;    // a margin round them
  Vector3 normal{-1, 0, 0};  // from them to the camera; any length
  Camera::ViewRect viewRect;
  bool fitWidth = false, fitHeight = false;  // even if the other side is cut off
  Vector2 shift{0};                          // of the picture; at first that of the engine's camera
  float lowerEdge = 0;  // a part of the screen's height that the view rect leaves free; a reset keeps it

  bool useZoom = false, useScroll = false;
  float zoomSpeed = 1, scrollSpeed = 1;  // of the player's gestures
  float zoom = 0;                        // units toward the box
  Vector2 scroll{0};                     // to the right and up, from its middle

  // Of the last refresh.
  virtual float MaxZoom() const { return 0; }
  virtual Vector2 ScrollSize() const { return Vector2(0); }

  /// Toward a point, or back out.
  virtual void ZoomBy(float /*amount*/, const Vector3& /*toPoint*/) {}
  // Only while it is active.
  virtual void Refresh() {}  // late in this frame
  virtual void RefreshImmediately() {}
};
}  // namespace Bounds

/// Stands at a place and looks at a point.
namespace Sphere {
class IProcessor : public IActivatableProcessor<PartInData> {
 public:
  Vector3 pivot{0}, lookPoint{0};
  virtual void Refresh() {}
  virtual void RefreshImmediately() {}
};
}  // namespace Sphere

/// Shakes the camera where it is, also while it travels.
namespace Animator::Shake {
class IProcessor : public IAnimatorProcessor<> {};
}  // namespace Animator::Shake

/// Pictures that stand in the world, behind all else.
namespace WorldUI {
namespace LevelBG {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool HasSkinVariant(int /*id*/) const { return false; }
  virtual void Show(int /*id*/) {}
  virtual void Hide() {}
};
}  // namespace LevelBG
enum class UiBackgroundType { Static, Dynamic };
namespace UiBG {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual void Show(UiBackgroundType) {}
  virtual void Hide() {}
};
}  // namespace UiBG
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  /// Fills the view at that distance, from now on.
  virtual void AdjustWorldCanvasToCamera(float /*distance*/) {}
  Ref<LevelBG::IProcessor> levelBG;
  Ref<UiBG::IProcessor> uiBG;
};
}  // namespace WorldUI

class IProcessor : public IModuleProcessor<> {
 public:
  IProcessor();
  ~IProcessor() override;

  virtual Blender::IProcessor& Blender() const { return None<Blender::IProcessor>(); }  // the current one
  virtual int BlendType() const { return -1; }
  /// The other blender goes on to where the last one went. An id that there is no blender for changes
  /// nothing.
  virtual void SetBlendType(int /*id*/) {}

  Ref<Main::IProcessor> main;
  Ref<Bounds::IProcessor> bounds;
  Ref<Sphere::IProcessor> sphere;
  Ref<Animator::Shake::IProcessor> shake;
  Ref<WorldUI::IProcessor> worldUI;
};

/// Shows this much of the world's width round a place, whatever the shape of the screen. From then on nothing
/// else aims the camera.
void LookAt(IProcessor& camera, const Vector3& middle, float width);
/// The same by a journey. Ends when the camera is there.
Task<> TravelTo(IProcessor& camera, Vector3 middle, float width, CancellationToken token);
/// The place to which the blender is going.
Task<> Travel(IProcessor& camera, CancellationToken token);

/// Where a place in the world lies on a canvas that is so wide and fills the screen, from its lower left.
Vector3 WorldToWidthScreenPos(const Main::IProcessor& camera, const Vector3& place, float canvasWidth);

}  // namespace Vadirivu::Sprocklet::Camera

namespace Vadirivu {

inline Sprocklet::Camera::IProcessor& CameraRig() {
  return SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
}
inline Sprocklet::Camera::Main::IProcessor& MainCamera() {
  return *CameraRig().main;
}

}  // namespace Vadirivu
