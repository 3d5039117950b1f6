#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/tween/ease.h"
#include "puzzle/level/board_inputs.h"
#include "stage/camera/camera.h"

// How the player looks round a big board: one finger or more move the view, two bring it nearer. The fingers
// tap pins all the while; a gesture begins only when it has gone some way.

namespace Vadirivu::VodavaVozazu::Gameplay::Input {

using Engine::Between, Engine::Ease;
using ToolKit::InputActionType, ToolKit::InputData;

namespace {

/// The fingers that are down on one input. A hand that only rests there isn't one.
class Fingers {
 public:
  /// Whether others count now than before.
  bool Set(const InputData& touch) {
    if (touch.IsPalm && !touch.HasMoved) return _places.erase(touch.TouchID) > 0;
    return _places.insert_or_assign(touch.TouchID, touch.TouchPosition).second;
  }
  void Remove(const InputData& touch) { _places.erase(touch.TouchID); }
  void Clear() { _places.clear(); }
  std::size_t Count() const { return _places.size(); }

  Vector2 Middle() const {
    Vector2 sum{0};
    for (auto& [finger, place] : _places) sum += place;
    return _places.empty() ? sum : sum / static_cast<float>(_places.size());
  }
  /// How far they are spread.
  float Length() const {
    if (_places.size() < 2) return 0;
    float length = 0;
    for (auto& [finger, place] : _places) length += glm::distance(place, Middle());
    return length;
  }

 private:
  std::map<int, Vector2> _places;
};

bool IsBigLevel() {
  return Has(GameData::LevelFlags, LevelFlags::Big);
}

}  // namespace

class CameraInputBase : public ProcessorBase {
 protected:
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }
  void OnActivate() override {
    ProcessorBase::OnActivate();
    _fingers.Clear();
    RunTick(Phase::LastPreLateUpdate);
  }
  void OnDeactivate() override {
    ProcessorBase::OnDeactivate();
    StopTick();
  }
  void CountGesture() {
    if (!std::exchange(_isMoving, true)) Count(InputActionType::Success);
  }
  /// A gesture may pull the board over its edges. At its end the board goes back.
  void ClampScroll() {
    auto& bounds = *_camera->bounds;
    auto most = bounds.ScrollSize() / 2.f;
    bounds.scroll = glm::clamp(bounds.scroll, -most, most);
    bounds.Refresh();
  }

  Ref<Sprocklet::Camera::IProcessor> _camera;
  Fingers _fingers;
  bool _isMoving = false;  // and counted already
};

namespace Scroll {

/// It gives way less and less beyond an edge: as far as `most`. Goes on in small steps, so that long frames lead to the same place.
static float Pull(float value, float offset, float edge, float most) {
  int steps = static_cast<int>(std::ceil(std::min(20 * std::abs(offset) / most, 1000.f)));
  float step = offset / static_cast<float>(std::max(steps, 1));
  for (int i = 0; i < steps; ++i) {
    float beyond = step > 0 ? value + step - edge : -edge - value - step;
    value += step * Between(1, 0, std::clamp(beyond / most, 0.f, 1.f), Ease::OutQuad);
  }
  return value;
}

class Processor final : public CameraInputBase {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::CameraScroll); }

  void OnInputDown(const InputData& touch) override {
    OnInputDrag(touch);
    _speed = Vector2(0);
  }
  void OnInputDrag(const InputData& touch) override {
    _isDrag |= touch.IsGoing;
    if (_fingers.Set(touch)) _last = _fingers.Middle();
  }
  void OnInputUp(const InputData& touch) override {
    _fingers.Remove(touch);
    _last = _fingers.Middle();
    if (_fingers.Count() > 0) return;
    _isDrag = false;
    if (_isMoving && (glideDrag == 0 || _speed == Vector2(0))) ClampScroll();
  }

 private:
  float glideDrag = 0;  // how fast the view comes to rest once it is let go; 0: at once
  FIELDS(collider, glideDrag)

  void OnTick(float delta) override {
    bool isLong = Has(GameData::LevelFlags, LevelFlags::Long);
    if (_fingers.Count() == 0 || !(IsBigLevel() || isLong)) {
      _isMoving = false;
      // On a big board it zooms.
      if (float notches = Engine::Input::Get().Wheel(); notches != 0 && isLong && !IsBigLevel()) {
        _camera->bounds->scroll.y += notches;
        ClampScroll();
      }
      if (_speed != Vector2(0)) Glide(delta);
      return;
    }
    auto now = _fingers.Middle(), last = std::exchange(_last, now);
    if (!_isDrag) return;
    CountGesture();
    Move(ToViewport(now - last));
    if (glideDrag > 0 && delta > 0) _speed = glm::mix(_speed, ToViewport(now - last) / delta, 0.5f);
  }

  /// Until it is slow, or meets an edge.
  void Glide(float delta) {
    constexpr float slow = 0.03f;  // screens per second
    _speed *= std::exp(-glideDrag * delta);
    auto most = _camera->bounds->ScrollSize() / 2.f;
    Move(_speed * delta);
    auto place = glm::abs(_camera->bounds->scroll);
    if (glm::length(_speed) > slow && place.x <= most.x && place.y <= most.y) return;
    _speed = Vector2(0);
    ClampScroll();
  }

  Vector2 ToViewport(const Vector2& pixels) const {
    return _camera->main->ScreenToViewportPoint(Vector3(pixels, 0));
  }

  void Move(const Vector2& viewportOffset) {
    auto& main = *_camera->main;
    auto& bounds = *_camera->bounds;
    float distance = glm::dot(main.Forward(), bounds.bounds.center - main.Position());
    if (distance <= 0) return;
    float height = 2 * distance * std::tan(glm::radians(main.FoV()) / 2);
    auto size = Engine::Screen::Get().Size();
    float width = height * size.x / size.y;
    auto offset = -viewportOffset * Vector2(width, height) * bounds.scrollSpeed,
         edge = bounds.ScrollSize() / 2.f;
    constexpr float pull = 0.15f;  // how far the board can be pulled over an edge, of the width
    for (int axis : {0, 1})
      bounds.scroll[axis] = Pull(bounds.scroll[axis], offset[axis], edge[axis], pull * width);
    bounds.Refresh();
  }

  Vector2 _last{0}, _speed{0};  // the last in screens per second
  bool _isDrag = false;         // and no tap, until all fingers are lifted
};

static const NamedComponent<Processor> input("Puzzle.Input.Scroll");

}  // namespace Scroll

namespace Zoom {

/// Near either end the zoom slows down.
static float Damping(float offset, float value, float most) {
  float left = offset > 0 ? most - value - offset : value + offset;
  return Between(0.2f, 1, std::clamp(left, 0.f, 1.f), Ease::InQuad);
}

class Processor final : public CameraInputBase {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::CameraZoom); }

  void OnInputDown(const InputData& touch) override { OnInputDrag(touch); }
  void OnInputDrag(const InputData& touch) override {
    if (_fingers.Set(touch)) _last = _fingers.Length();
  }
  void OnInputUp(const InputData& touch) override {
    _fingers.Remove(touch);
    _last = _fingers.Length();
  }

 private:
  FIELDS(collider)

  void OnTick(float) override {
    if (!IsBigLevel()) {
      _isMoving = false;
    } else if (_fingers.Count() >= 2) {
      CountGesture();
      float now = _fingers.Length(), last = std::exchange(_last, now);
      if (now > 0) ZoomBy(1 - last / now, _fingers.Middle());  // two fingers on one point tell nothing
    } else if (float notches = Engine::Input::Get().Wheel(); notches != 0) {
      CountGesture();  // one for as long as the wheel turns
      ZoomBy(notches * 0.1f, Engine::Input::Get().MousePosition());
    } else if (std::exchange(_isMoving, false) && _fingers.Count() == 0) {
      ClampScroll();  // a wheel has no finger that is lifted
    }
  }

  /// By a part of what is left, toward a point of the screen.
  void ZoomBy(float part, const Vector2& place) {
    auto& bounds = *_camera->bounds;
    float most = bounds.MaxZoom();
    float left =
        std::max(most - bounds.zoom, 0.1f * most);  // or nothing would lead back from the nearest place
    float amount = part * left * bounds.zoomSpeed;
    bounds.ZoomBy(amount * Damping(amount, bounds.zoom, most),
                  _camera->main->ScreenToWorldPoint(Vector3(place, 10)));
    bounds.Refresh();
  }

  float _last = 0;  // how far the fingers were spread
};

static const NamedComponent<Processor> input("Puzzle.Input.Zoom");

}  // namespace Zoom

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Input
