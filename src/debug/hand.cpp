/*
 * Shows a hand at the pointer and tells which pin it covers. Hand places, sizes and presses itself
 * once a frame, with _isDown for the input and _isPressed for the animation, which lasts longer.
 * FingerPoint keeps no result and looks for the pin anew when asked. The rows at the end clone the
 * hand into the game and ask that same object for its FingerPoint.
 */
#include "engine/input/input.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/tween/tween.h"
#include "puzzle/level/game.h"
#include "services/debug/rows.h"
#include "shell/game.h"

namespace Vadirivu::Debug {

/// Follows the mouse and gives way while it is pressed: films of the game show it in place of a cursor.
class Hand final : public Engine::Component {
 public:
  FIELDS(movementSmooth, manualScale, handScale, tapScalePercentage, distanceFromCamera, initialScale,
         ScaleMultiplier)

 private:
  void OnCreate() override {
    _target = Engine::Input::Get().MousePosition();
    Engine::EachFrame(Phase::PostLateUpdate, Token(), [this] {
      auto& eye = Engine::Camera::Main();
      Follow(eye);
      // While the press animation runs, it alone sets the scale; Resize() would overwrite it in
      // each frame.
      if (!_isPressed) Resize(eye);
      bool isDown = Engine::Input::Get().IsAnyDown();
      // Acts only when the input changes. The assignment inside the condition stores the new state
      // before Press() or Release() runs.
      if (isDown != _isDown) (_isDown = isDown) ? Press() : Release();
    });
  }

  void Follow(const Engine::Camera& eye) {
    auto pointer = Engine::Input::Get().MousePosition();
    auto& touches = Engine::Input::Get().Touches();
    // A finger goes before the mouse; of several fingers the first counts.
    if (!touches.empty()) pointer = touches.front().position;
    // The share of the distance that is left after this frame. With a smoothness of 30 and a frame
    // of 1/60 s it is 0.5, so a hand 100 pixels behind is 50 behind afterwards. At 0 the hand sits
    // right on the pointer.
    float lag = std::clamp(movementSmooth * Engine::FrameLoop::Get().Delta(), 0.f, 1.f);
    _target = pointer + (_target - pointer) * lag;
    auto ray = eye.ScreenRay(_target);
    Object().transform.SetPosition(ray.origin + ray.direction * distanceFromCamera);
    Object().transform.SetRotation(eye.Object().transform.Rotation());
  }
  /// As large as if it lay on the board.
  void Resize(const Engine::Camera& eye) {
    // Measured along the ray through the middle of the screen. With a multiplier of 5 and the
    // board 10 away, the hand gets half its initial scale. If the ray does not meet the board
    // ahead of the camera, the scale stays as it was.
    float distance = 0;
    if (manualScale)
      Object().transform.SetLocalScale(handScale);
    else if (eye.ViewportRay({0.5f, 0.5f}).Meets(Vector3(0), {-1, 0, 0}, distance) && distance > 0)
      Object().transform.SetLocalScale(initialScale * ScaleMultiplier / distance);
  }

  void Press() {
    // A new press may come while the hand still grows back. The full size is then kept from
    // before, or the hand would get smaller with each quick tap.
    if (!_isPressed) _full = Object().transform.LocalScale();
    _isPressed = true;
    Scale(_full * tapScalePercentage / 100.f);
  }
  void Release() {
    // Only when the hand has grown back may Resize() take over again. If the input is down once
    // more by then, the hand still counts as pressed.
    Scale(_full).OnComplete([this] { _isPressed = _isDown; });
  }
  Engine::Tween Scale(const Vector3& to) {
    auto& transform = Object().transform;
    // Starts from the present scale, so a release in the middle of a press turns round without a
    // jump. Both directions share _scale, where the new tween takes the place of the last.
    return _scale = Engine::TweenTo([&transform] { return transform.LocalScale(); },
                                    [&transform](const Vector3& scale) { transform.SetLocalScale(scale); },
                                    to, 0.2f);
  }

  float movementSmooth = 0;
  bool manualScale = false;
  float handScale = 1, tapScalePercentage = 80, distanceFromCamera = 5;
  Vector3 initialScale{1};
  float ScaleMultiplier = 5;

  Vector2 _target{0};
  Vector3 _full{1};
  bool _isDown = false, _isPressed = false;
  Engine::OwnedTween _scale{Token()};
};

static const NamedComponent<Hand> handInFilms("Debug.Hand");

/// Finds the pin that it covers, as the player sees it.
class FingerPoint final : public Engine::Component {
 public:
  VodavaVozazu::Pin::IProcessor& Detected() const {
    auto from = Engine::Camera::Main().Object().transform.Position();
    auto way = Engine::Normalized(Object().transform.Position() - from);
    // The length of the cross product with a unit vector is the distance from the line of sight,
    // which is why way is normalized. How far the pin is from the camera plays no part.
    auto away = [&](auto& pin) { return glm::length(glm::cross(pin->root->Position() - from, way)); };
    auto& pins = VodavaVozazu::Board().pins;
    auto nearest = std::ranges::min_element(pins, {}, away);
    // The test for the end comes first, as without pins there is nothing to measure. A pin 0.3
    // beside the line is found with a reach of 0.4, one at 0.5 is not.
    return nearest == pins.end() || away(*nearest) > reach ? None<VodavaVozazu::Pin::IProcessor>()
                                                           : **nearest;
  }

 private:
  float reach = 0.4f;
  FIELDS(reach)
};
static const NamedComponent<FingerPoint> fingerPoint("Debug.FingerPoint");

static const Rows handRows("Tools", [](Page& page) {
  static Ref<SceneObject> hand;
  static bool isPointerShown = true;
  page.Switch(
      "Hand at the pointer", [] { return static_cast<bool>(hand); },
      [](bool isOn) {
        if (hand) hand->Destroy();
        hand = {};
        if (isOn)
          hand =
              Template<>("debug/hand.json").Clone(Engine::FindLive<Sprocklet::Game::IProcessor>().Object());
      });
  page.Switch(
      "Pointer of the system", [] { return isPointerShown; },
      [](bool isOn) { Engine::SetCursorShown(isPointerShown = isOn); });
  page.Fact("Under the hand", [] {
    // Without a hand there is no one to ask, and the row says the same as when no pin is in reach.
    Ref pin = hand ? hand->Get<FingerPoint>().Detected() : None<VodavaVozazu::Pin::IProcessor>();
    return pin ? pin->Object().Path() : "nothing";
  });
});

}  // namespace Vadirivu::Debug
