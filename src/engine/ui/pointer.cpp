/*
 * Turns the touches of a frame into calls on listener components. A ray through the live canvases
 * finds the objects under a point, and the nearest object with a listener, from the topmost hit
 * upwards, is the one that is told. Each finger that is down keeps what it hit, pressed, entered
 * and drags as references that handlers may empty by destroying things. Beside that, a shared row
 * of recent taps is kept for `TappedSince`. Canvases and layouts are brought up to date first in
 * each frame, then the fingers.
 */
#include "engine/ui/pointer.h"

#include <algorithm>
#include <ranges>

#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

namespace Engine {

namespace {

// Adds parents before their children. A live group that refuses touches, or a mask that the point
// misses, shuts out the object and all below it, even if a graphic earlier among its components
// was hit, since `isHit` counts only after the loop.
void CollectHits(SceneObject& object, Canvas& canvas, const Vector2& point, std::vector<UiHit>& hits) {
  if (!object.IsActive()) return;
  bool isHit = false;
  auto isInside = [&] {
    auto* rectangle = object.TryGet<Rectangle>();
    Vector2 local;
    return rectangle && canvas.ToLocal(*rectangle, point, local) && rectangle->Inside().Contains(local);
  };
  for (auto& component : object.Components()) {
    if (!component->IsLive()) continue;
    if (auto* group = dynamic_cast<CanvasGroup*>(component.get()); group && !group->takesTouches) return;
    if (dynamic_cast<Mask*>(component.get()) && !isInside()) return;
    if (auto* graphic = dynamic_cast<Graphic*>(component.get()))
      isHit = isHit || (graphic->takesTouches && isInside());
  }
  if (isHit) hits.push_back({&object, object.layer});
  for (auto& child : object.Children()) CollectHits(*child, canvas, point, hits);
}

template <class Listener>
bool Hears(const SceneObject& object) {
  return std::ranges::any_of(object.Components(), [](auto& component) {
    return component->IsLive() && dynamic_cast<Listener*>(component.get());
  });
}

/// Handlers may destroy the listeners after them.
template <class Listener, class... Event>
void Tell(const Ref<SceneObject>& object, void (Listener::*what)(Event...), const PointerEvent& event) {
  if (!object) return;
  std::vector<std::pair<Ref<Component>, Listener*>> listeners;
  for (auto& component : object->Components())
    if (auto* listener = component->IsLive() ? dynamic_cast<Listener*>(component.get()) : nullptr)
      listeners.emplace_back(*component, listener);
  for (auto& [component, listener] : listeners)
    if (component) (listener->*what)(event);
}

const SceneObject* ListenerOf(const SceneObject* object) {
  while (object && !Hears<PointerListener>(*object)) object = object->Parent();
  return object;
}
SceneObject* ListenerAt(const Vector2& point) {
  auto& hits = RaycastUi(point);
  return hits.empty() ? nullptr : const_cast<SceneObject*>(ListenerOf(hits[0].object));
}

Ref<SceneObject> RefTo(SceneObject* object) {
  return object ? Ref<SceneObject>(*object) : Ref<SceneObject>();
}

struct Tap {
  Vector2 place;
  double at;
};
/// The latest row of them, wherever they came down.
std::vector<Tap>& Taps() {
  static std::vector<Tap> taps;
  return taps;
}
constexpr double pause = 0.7;  // ends a row

void CountTap(const Vector2& place) {
  double now = FrameLoop::Get().UnscaledNow();
  auto& taps = Taps();
  if (!taps.empty() && now - taps.back().at >= pause) taps.clear();
  taps.push_back({place, now});
}

bool IsOn(const SceneObject& object, const Vector2& place) {
  auto* rectangle = object.TryGet<Rectangle>();
  Vector2 local;
  return rectangle && Canvas::Of(object).ToLocal(*rectangle, place, local) &&
         rectangle->Inside().Contains(local);
}

/// One finger from its beginning to its end.
class Finger {
 public:
  explicit Finger(const Touch& touch) : _event{touch.finger, touch.position, touch.position} {
    _event.isQuick = touch.isQuick;
    // `ListenerAt` refills the same static list, so the topmost object must go into `_hit` before
    // that call.
    auto& hits = RaycastUi(touch.position);
    if (!hits.empty()) _hit = *hits[0].object;
    _entered = RefTo(ListenerAt(touch.position));
    // A listener that still sleeps gets `PointerEnter` but isn't pressed, so this finger brings it
    // no down, up or click.
    if (_entered && IsAwake(*_entered)) _pressed = _entered;
    Tell(_entered, &PointerListener::PointerEnter, _event);
    // Comes after the question to `IsAwake` and before `PointerDown`: the first sees the row
    // without this tap, the second with it.
    CountTap(_event.start);
    Tell(_pressed, &PointerListener::PointerDown, _event);
  }

  void Follow(const Touch& touch) {
    _event.moved = touch.position - _event.position;
    _event.position = touch.position;
    _event.isQuick = touch.isQuick;
    _hasMoved = touch.hasMoved;
    // A finger at rest isn't looked up again, so what appears under it hears nothing until the
    // finger moves.
    if (_event.moved != Vector2(0)) {
      auto now = RefTo(ListenerAt(touch.position));
      if (now != _entered) {
        auto before = std::exchange(_entered, now);
        Tell(before, &PointerListener::PointerLeave, _event);
        Tell(now, &PointerListener::PointerEnter, _event);
      }
    }
    if (_isDragging) {
      if (_event.moved != Vector2(0)) Tell(_dragged, &DragListener::Drag, _event);
    } else if (_event.moved != Vector2(0)) {
      BeginDrag();
    }
  }

  void End(bool isCancelled) {
    _event.isTakenAway = isCancelled;
    bool isClick = !isCancelled && _pressed && (_entered == _pressed || !_hasMoved);
    Tell(_pressed, &PointerListener::PointerUp, _event);
    if (isClick) Tell(_pressed, &PointerListener::PointerClick, _event);
    Tell(_dragged, &DragListener::DragEnd, _event);
    Tell(_entered, &PointerListener::PointerLeave, _event);
  }

  int Id() const { return _event.finger; }

 private:
  /// What was pressed itself follows at once. A list waits until the finger no longer taps, and lets go of its buttons without a click.
  void BeginDrag() {
    // Goes up from what lay on top when the finger came down. The first listener that wants the
    // move decides, and those above it aren't asked.
    for (auto* object = _hit ? &*_hit : nullptr; object; object = object->Parent())
      for (auto& component : object->Components()) {
        auto* listener = component->IsLive() ? dynamic_cast<DragListener*>(component.get()) : nullptr;
        if (!listener || !listener->WantsDrag(_event)) continue;
        bool isOwn = _pressed == Ref(*object);
        // `_isDragging` stays false, so the search starts again at the next move.
        if (!isOwn && !_hasMoved) return;
        _isDragging = true;
        _dragged = *object;
        // `_pressed` is emptied as it is told, so `End` sends it neither a second `PointerUp` nor
        // a click.
        if (!isOwn) Tell(std::exchange(_pressed, {}), &PointerListener::PointerUp, _event);
        return Tell(_dragged, &DragListener::DragBegin, _event);
      }
    _isDragging = _hasMoved;  // nobody wants it
  }

  PointerEvent _event;
  Ref<SceneObject> _hit, _pressed, _entered, _dragged;
  bool _isDragging = false, _hasMoved = false;
};

std::vector<Finger>& Fingers() {
  static std::vector<Finger> fingers;
  return fingers;
}

void UpdateFingers() {
  auto& fingers = Fingers();
  auto touches = Input::Get().Touches();  // handlers may press more
  for (auto& touch : touches) {
    auto known = std::ranges::find(fingers, touch.finger, &Finger::Id);
    if (touch.phase == TouchPhase::Began) {
      if (known != fingers.end()) fingers.erase(known);
      fingers.push_back(Finger(touch));
    } else if (known != fingers.end()) {
      // Also in the last frame of a touch, so that its final stretch is told before its end.
      known->Follow(touch);
      if (touch.IsDown()) continue;
      // Out of the list before its last handlers run, so `End` works on an object that no change
      // to the list can move.
      auto ended = std::move(*known);
      fingers.erase(known);
      ended.End(touch.phase == TouchPhase::Cancelled);
    }
  }
}

}  // namespace

const std::vector<UiHit>& RaycastUi(const Vector2& screenPoint) {
  static std::vector<UiHit> hits;
  hits.clear();
  for (auto* canvas : Canvas::AllLive()) CollectHits(canvas->Object(), *canvas, screenPoint, hits);
  // The walk finds parents first and later canvases last, so the reverse puts the topmost in
  // front.
  std::ranges::reverse(hits);
  return hits;
}

// One sleeping listener puts its whole object to sleep. Where nothing listens, the answer is true.
bool IsAwake(const SceneObject& hit) {
  auto* listener = ListenerOf(&hit);
  return !listener || std::ranges::all_of(listener->Components(), [](auto& component) {
    auto* each = component->IsLive() ? dynamic_cast<PointerListener*>(component.get()) : nullptr;
    return !each || each->IsAwake();
  });
}

double TappedSince(const SceneObject* place) {
  double since = FrameLoop::Get().UnscaledNow();
  for (auto& tap : std::views::reverse(Taps())) {
    if (place && !IsOn(*place, tap.place)) continue;
    if (since - tap.at >= pause) break;
    since = tap.at;
  }
  return since;
}

bool IsOverUi(const Vector2& screenPoint) {
  return std::ranges::any_of(RaycastUi(screenPoint), [](auto& hit) { return hit.layer == uiLayer; });
}

/// The first canvas brings the UI to life.
void StartUi() {
  static bool isStarted = false;
  if (std::exchange(isStarted, true)) return;
  // The order matters: fingers are tested against rectangles, so these need their sizes and places
  // of this frame first.
  FrameLoop::Get().AddSystem(Phase::Update, [] {
    for (auto* canvas : Canvas::AllLive()) canvas->Refresh();
    UpdateLayouts();
    UpdateFingers();
  });
}

}  // namespace Engine
