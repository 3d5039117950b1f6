#pragma once

#include "engine/core/frame_loop.h"
#include "engine/core/vector.h"
#include "engine/scene/scene.h"

namespace Engine {

/// The layer of everything that belongs to the UI.
constexpr int uiLayer = 5;

struct PointerEvent {
  int finger = 0;
  Vector2 position{0};                            // pixels of the screen, from its lower left
  Vector2 start{0};                               // where it went down
  Vector2 moved{0};                               // since the last frame
  double since = FrameLoop::Get().UnscaledNow();  // when it went down
  bool isQuick = true;       // for less than a second there, and no other finger came with it or after it
  bool isTakenAway = false;  // by the system
};

/// Gets the touches of its object. A component takes this as a second base. A touch lands on the topmost
/// graphic that takes touches, and is told to the nearest listener from there up.
class PointerListener {
 public:
  virtual ~PointerListener() = default;
  /// Until then it swallows touches: what has only just appeared wasn't meant.
  virtual bool IsAwake() const { return true; }
  virtual void PointerDown(const PointerEvent&) {}
  /// Goes to the listener that got `PointerDown`, wherever the finger is by now.
  virtual void PointerUp(const PointerEvent&) {}
  /// It went down and up on the same listener, or trembled a little beside it, and nobody dragged in between. Comes after `PointerUp`.
  virtual void PointerClick(const PointerEvent&) {}
  /// A finger that is down comes on to it, from wherever it went down, and leaves it.
  virtual void PointerEnter(const PointerEvent&) {}
  virtual void PointerLeave(const PointerEvent&) {}
};

/// Gets fingers that went down on it, or on anything below it, and then moved: a scroll view, a joystick.
class DragListener {
 public:
  virtual ~DragListener() = default;
  /// Whether it takes a finger that moves like this: a list leaves sideways moves to the pages around it.
  virtual bool WantsDrag(const PointerEvent&) const { return true; }
  /// It has moved already: on a slow phone that may be its whole way.
  virtual void DragBegin(const PointerEvent& event) { Drag(event); }
  virtual void Drag(const PointerEvent&) {}
  virtual void DragEnd(const PointerEvent&) {}
};

struct UiHit {
  SceneObject* object;
  int layer;
};
/// Everything under a point of the screen that takes touches, the topmost first. The list is good until the
/// next call.
const std::vector<UiHit>& RaycastUi(const Vector2& screenPoint);
/// Whether a touch of it would be heard.
bool IsAwake(const SceneObject& hit);
/// When the row of taps began that goes on now, wherever they lie, or only those on one place. Now, if none does.
double TappedSince(const SceneObject* place);
/// Whether something of the UI's own layer lies there, so that the board must not be touched.
bool IsOverUi(const Vector2& screenPoint);

}  // namespace Engine
