#include "engine/platform/screen.h"
#include "stage/camera/camera.h"

// Fits a box into a part of the screen. Widths and heights are those of the world that this part shows.

namespace Vadirivu::Sprocklet::Camera::Bounds::Default {

struct Settings {
  float boundsOffset = 0.6f;
  Vector3 north{0, 1, 0}, east{0, 0, -1};  // up and right on the screen
  Vector3 normal{-1, 0, 0};                // from the box to the camera
  Camera::ViewRect viewRect;
  Vector2 maxZoom{4, 6};  // the least that is seen when it is nearest
  FIELDS(boundsOffset, north, east, normal, viewRect, maxZoom)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  float MaxZoom() const override { return _maxZoom; }
  Vector2 ScrollSize() const override { return _scrollSize; }

  void Refresh() override { _isDirty |= IsActive(); }
  void RefreshImmediately() override {
    if (!IsActive()) return;
    _isDirty = false;
    Fit();
  }
  void ZoomBy(float amount, const Vector3& toPoint) override;

 protected:
  void OnInit() override {
    RunTick(Phase::PreLateUpdate);
    Engine::Screen::Get().Resized.Subscribe(Token(), [this] { OnResized(); });
    viewRect = settings->viewRect;
    if (auto* camera = Data().camera.main->EngineCamera()) shift = camera->shift;
    OnReset();
  }
  void OnReset() override {
    _isDirty = false;
    boundsOffset = settings->boundsOffset;
    normal = settings->normal;
    scroll = _scrollSize = Vector2(0);
    zoom = _maxZoom = 0;
    _top = Vector3(0);
  }
  void OnTick(float) override {
    if (_isDirty) RefreshImmediately();
  }

 private:
  Vector3 East() const { return Engine::Normalized(settings->east); }
  Vector3 North() const { return Engine::Normalized(settings->north); }
  ViewRect Rect() const;
  float DistancePerHeight() const;
  Vector3 PlaceAt(float distance) const;
  void Fit();
  void OnResized();
  Vector2 FittedSize(const Vector2& content, float aspect) const;

  Asset<Settings> settings;
  FIELDS(settings)

  bool _isDirty = false;
  float _maxZoom = 0;
  Vector2 _scrollSize{0};
  Vector3 _top{0};    // where the camera stands without zoom and scroll
  Vector3 _place{0};  // where it was sent last
};

/// Above the lower edge.
ViewRect Processor::Rect() const {
  auto rect = viewRect;
  float taken = std::clamp(lowerEdge - (rect.y - rect.height / 2), 0.f, rect.height / 2);
  rect.y += taken / 2;
  rect.height -= taken;
  return rect;
}

/// Everything is seen, unless one side may be cut off.
Vector2 Processor::FittedSize(const Vector2& content, float aspect) const {
  float contentAspect = content.x / content.y;
  bool takesHeight = aspect < contentAspect ? fitHeight : aspect > contentAspect && !fitWidth;
  return takesHeight ? Vector2(content.y * aspect, content.y) : Vector2(content.x, content.x / aspect);
}

/// Where the camera stands, seen from the middle of the box, so that this is shown in its place on the
/// screen. It must stand aside for that, and also when its picture is shifted.
Vector3 Processor::PlaceAt(float distance) const {
  auto aside = Vector2(0.5f) - Vector2(Rect().x, Rect().y) - shift;
  float height = distance / DistancePerHeight();
  return East() * (aside.x * height * Engine::Screen::Get().Aspect()) + North() * (aside.y * height) +
         Engine::Normalized(normal) * distance;
}

/// From which the camera sees a height of 1, over the whole screen.
float Processor::DistancePerHeight() const {
  return 0.5f / std::tan(glm::radians(Data().camera.Blender().fieldOfView) / 2);
}

void Processor::Fit() {
  float aspect = PlayedAspect() * Rect().width / Rect().height;
  auto size = bounds.extents * 2.f;
  Vector2 content{boundsOffset + std::abs(glm::dot(size, East())),
                  boundsOffset + std::abs(glm::dot(size, North()))};
  auto fitted = FittedSize(content, aspect);
  auto least = settings->maxZoom;
  float nearest =
      aspect > least.x / least.y ? std::min(fitted.y, least.y) : std::min(fitted.x, least.x) / aspect;

  float perHeight = DistancePerHeight() / Rect().height;
  _maxZoom = std::max(0.f, perHeight * (fitted.y - nearest));
  float distance = perHeight * fitted.y;
  _top = bounds.center + PlaceAt(distance);
  if (useZoom) distance -= zoom = std::clamp(zoom, 0.f, _maxZoom);
  float height = distance / perHeight;
  _scrollSize = glm::max(content - Vector2(height * aspect, height), 0.f);

  auto& blender = Data().camera.Blender();
  blender.position = bounds.center + PlaceAt(distance);
  if (useScroll) blender.position += East() * scroll.x + North() * scroll.y;
  blender.rotation = Engine::LookRotation(-Engine::Normalized(normal), North());
  blender.shift = shift;
  _place = blender.position;
  // In a very narrow window it stands far away, and the board must not lie beyond what the camera sees.
  constexpr float behindBoard = 40;
  if (auto* camera = Data().camera.main->EngineCamera())
    camera->farPlane = std::max(camera->farPlane, distance + behindBoard);
}

/// The board is fitted at once. If other code has sent the camera elsewhere since, that place stays.
void Processor::OnResized() {
  if (!IsActive() || glm::distance(Data().camera.Blender().position, _place) > 0.001f) return;
  RefreshImmediately();
  scroll = glm::clamp(scroll, -_scrollSize / 2.f, _scrollSize / 2.f);
  RefreshImmediately();
  Data().camera.Blender().RefreshImmediately();
}

/// The view slides toward the point while it comes nearer, and back to the whole box while it goes away. It
/// ends with the whole box, and where it is nearest.
void Processor::ZoomBy(float amount, const Vector3& toPoint) {
  amount = std::clamp(zoom + amount, 0.f, _maxZoom) - zoom;
  if (amount == 0) return;
  // Without scroll the camera stands on a line through the middle of the box. How far away a place is, is
  // measured across the board.
  auto line = PlaceAt(1), across = glm::cross(East(), North());
  auto distance = [&](const Vector3& place) { return glm::dot(place, across) / glm::dot(line, across); };

  auto from = Data().camera.Blender().position - bounds.center, top = _top - bounds.center;
  float end = distance(from) - amount;
  Vector3 way;
  if (amount > 0) {
    way = toPoint - Data().camera.main->Position();
  } else {
    way = (end >= distance(top) - 0.1f ? line * end : top) - from;
  }
  float along = distance(way);
  if (!std::isnormal(along)) return;  // the way leads past the board
  zoom += amount;
  auto aside = from - way * (amount / along) - line * end;
  scroll = {glm::dot(aside, East()), glm::dot(aside, North())};
}

static const NamedComponent<Processor> bounds("CameraBounds");

}  // namespace Vadirivu::Sprocklet::Camera::Bounds::Default
