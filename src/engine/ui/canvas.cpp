/*
 * Keeps canvases fitted to the screen or to a camera, converts between screen points and their
 * world, and paints their trees. While enabled, a canvas is in the list of live ones and in the
 * `RenderWorld`. `Refresh` sets the scale, place and size on which layouts, painting and
 * conversions rest. Curtains keep a list of their own, which a canvas searches to tell whether it
 * hides the world.
 */
#include "engine/ui/canvas.h"

#include "engine/platform/screen.h"
#include "engine/ui/layout.h"
#include "engine/ui/ui_painter.h"

namespace Engine {

static const NamedComponent<Canvas> canvas("Canvas");
static const NamedComponent<CanvasGroup> group("CanvasGroup");
static const NamedComponent<Curtain> curtain("Curtain");
static const NamedComponent<Mask> mask("Mask");

void StartUi();  // in pointer.cpp

static std::vector<Canvas*>& LiveCanvases() {
  static std::vector<Canvas*> canvases;
  return canvases;
}

void Canvas::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("place, reference, camera, distance, order", {place, reference, camera, distance, order});
}

static std::vector<const Curtain*> curtains;
void Curtain::OnEnable() {
  curtains.push_back(this);
}
void Curtain::OnDisable() {
  std::erase(curtains, this);
}
bool Curtain::IsShut() const {
  // Groups fade all below them, so a single see-through one, here or further up, is enough to open
  // the curtain.
  for (const auto* object = &Object(); object; object = object->Parent())
    if (auto* group = object->TryGet<CanvasGroup>();
        group && (group->alpha < 1 || (group->_isAwaited && Texture::isDrawnAhead)))
      return false;
  return true;
}
bool Canvas::HidesWorld() const {
  return std::ranges::any_of(
      curtains, [this](auto* curtain) { return &Of(curtain->Object()) == this && curtain->IsShut(); });
}

void Canvas::OnEnable() {
  StartUi();
  LiveCanvases().push_back(this);
  RenderWorld::Get().Add(*this);
  Refresh();
}
void Canvas::OnDisable() {
  std::erase(LiveCanvases(), this);
  RenderWorld::Get().Remove(*this);
}

/// Equal ones stay in the order in which they came.
const std::vector<Canvas*>& Canvas::AllLive() {
  auto& canvases = LiveCanvases();
  auto isBelow = [](auto* a, auto* b) {
    return a->place != b->place ? a->place > b->place : a->order < b->order;
  };
  // Sorted at each call, since `place` and `order` may be changed at any time; `World` comes first
  // and `OverAll` last. Callers get the live list itself: enabling or disabling a canvas while
  // walking over it upsets the walk.
  for (auto next = canvases.begin(); next != canvases.end(); ++next)
    std::rotate(std::upper_bound(canvases.begin(), next, *next, isBelow), next, next + 1);
  return canvases;
}

const Camera& Canvas::Viewer() const {
  return camera ? *camera : Camera::Main();
}

void Canvas::Refresh() {
  if (place == CanvasPlace::World) return;
  auto screen = Screen::Get().Size();
  // The smaller ratio, so that `reference` fits both ways: 1536 x 2048 pixels give min(1.42, 1.07)
  // = 1.07, and a canvas of 1440 x 1920 units.
  _scaleFactor = std::min(screen.x / reference.x, screen.y / reference.y);
  auto& transform = Object().transform;
  if (place == CanvasPlace::OverAll) {
    transform.SetLocalPosition({screen * 0.5f, 0});
    transform.SetLocalScale(_scaleFactor);
  } else {
    auto& viewer = Viewer();
    // The height of the view at `distance`, divided by the pixels of the screen, is the size of
    // one pixel there: 10 units over 2000 pixels make 0.005.
    auto low = viewer.ViewportToWorld({0.5f, 0, distance}),
         high = viewer.ViewportToWorld({0.5f, 1, distance});
    transform.SetPosition((low + high) * 0.5f);
    transform.SetRotation(viewer.Object().transform.Rotation());
    transform.SetLocalScale(glm::distance(low, high) / screen.y * _scaleFactor);
  }
  Rect().SetSize(screen / _scaleFactor);
}

Vector2 Canvas::ToScreen(const Vector3& worldPoint) const {
  if (place == CanvasPlace::OverAll) return worldPoint;
  return Viewer().WorldToScreen(worldPoint);
}

Ray Canvas::RayThrough(const Vector2& screenPoint) const {
  // World and screen are the same here, so the ray goes straight along z, from well before the
  // canvas at z 0.
  if (place == CanvasPlace::OverAll) return {{screenPoint, -1000}, {0, 0, 1}};
  return Viewer().ScreenRay(screenPoint);
}

bool Canvas::ToLocal(const Rectangle& element, const Vector2& screenPoint, Vector2& local) const {
  auto& transform = element.Object().transform;
  auto ray = RayThrough(screenPoint);
  float distance;
  if (!ray.Meets(transform.Position(), transform.Forward(), distance)) return false;
  local = transform.PointFromWorld(ray.At(distance));
  return true;
}

void Canvas::Paint(Painter& painter) {
  if (place == CanvasPlace::World && Object().transform.LocalScale().x == 0) return;  // shrunk away
  Refresh();  // the camera may have moved since
  // After the new size, which layouts build on, and before painting, which reads the rectangles.
  UpdateLayouts();
  UiPainter(painter, *this).PaintTree(Object());
}

std::optional<Vector3> Canvas::PlaceInWorld() const {
  if (place == CanvasPlace::OverAll) return std::nullopt;
  return Object().transform.Position();
}

}  // namespace Engine
