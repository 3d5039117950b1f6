#include "ui/widgets/joystick.h"

namespace Vadirivu {

static const NamedComponent<Joystick> joystick("Joystick");

void Joystick::OnInit() {
  SetHandleRange(handleRange);
  SetDeadZone(deadZone);
  if (&Engine::Canvas::Of(Object()) == &None<Engine::Canvas>())
    LogError("The Joystick is not placed inside a canvas");
  background->SetPivot({0.5f, 0.5f});
  handle->SetAnchor(Engine::Anchor::Center);
  Release();
}

// The finger that moved last steers, as another one may be a palm that rests there. When it is lifted, the one
// before it steers again, from where the stick was for it.

void Joystick::PointerDown(const Engine::PointerEvent& event) {
  _fingers.push_back({event.finger, event.position, background->AnchoredPosition(), event.position});
  Follow();
  if (_fingers.size() > 1 && _input == Vector2(0)) {  // it pushes the stick nowhere
    std::swap(_fingers.back(), _fingers[_fingers.size() - 2]);
    Follow();
  }
  Clicked.Raise();
}
void Joystick::PointerUp(const Engine::PointerEvent& event) {
  std::erase_if(_fingers, [&](auto& finger) { return finger.id == event.finger; });
  _fingers.empty() ? Release() : Follow();
}
void Joystick::Drag(const Engine::PointerEvent& event) {
  for (std::size_t i = 0; i < _fingers.size(); ++i) {
    auto& finger = _fingers[i];
    if (finger.id != event.finger) continue;
    finger.position = event.position;
    constexpr float tremble = 0.4f;  // in radii, as far as the ball of a thumb rolls
    float radius = background->Size().x / 2 * Engine::Canvas::Of(Object()).ScaleFactor();
    if (glm::distance(finger.position, finger.rest) > tremble * radius) TakeOver(i);
    break;
  }
  if (IsHeld()) Follow();
}
void Joystick::TakeOver(std::size_t finger) {
  if (finger + 1 == _fingers.size()) return;
  std::rotate(_fingers.begin() + static_cast<std::ptrdiff_t>(finger),
              _fingers.begin() + static_cast<std::ptrdiff_t>(finger) + 1, _fingers.end());
  for (auto& other : _fingers) other.rest = other.position;
}

/// As seen from the middle of the background, in its radii.
void Joystick::Follow() {
  auto& finger = _fingers.back();
  background->SetAnchoredPosition(finger.middle);
  auto& canvas = Engine::Canvas::Of(Object());
  auto radius = background->Size() * 0.5f;
  if (radius.x <= 0 || radius.y <= 0) return;
  _input = (finger.position - canvas.ToScreen(background->Center())) / (radius * canvas.ScaleFactor());
  if (AxisOptions == Vadirivu::AxisOptions::Horizontal) _input.y = 0;
  if (AxisOptions == Vadirivu::AxisOptions::Vertical) _input.x = 0;
  auto magnitude = glm::length(_input);
  HandleInput(magnitude, magnitude > 0 ? _input / magnitude : Vector2(0));
  handle->SetAnchoredPosition(_input * radius * handleRange);
}

void Joystick::HandleInput(float magnitude, const Vector2& normalised) {
  if (magnitude <= deadZone) {
    _input = {0, 0};
  } else if (magnitude > 1) {
    _input = normalised;
  }
}

void Joystick::Release() {
  _fingers.clear();
  _input = {0, 0};
  handle->SetAnchoredPosition({0, 0});
}

/// Each axis snaps to 0 within 22.5 degrees of the other one.
static float Snapped(float value, const Vector2& other, const Vector2& input) {
  if (value == 0) return 0;
  static const float narrow = std::cos(glm::radians(22.5f));
  if (std::abs(glm::dot(input, other)) > narrow * glm::length(input)) return 0;
  return value > 0 ? 1.f : -1.f;
}

float Joystick::Horizontal() const {
  return SnapX ? Snapped(_input.x, {0, 1}, _input) : _input.x;
}
float Joystick::Vertical() const {
  return SnapY ? Snapped(_input.y, {1, 0}, _input) : _input.y;
}

void Joystick::HideView() {
  if (!background->Object().IsActive()) return;
  ObserveHideView.Raise();
  background->Object().SetActive(false);
}
void Joystick::ShowView() {
  if (background->Object().IsActive()) return;
  ObserveShowView.Raise();
  background->Object().SetActive(true);
}

}  // namespace Vadirivu
