#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "framework/module.h"

namespace Vadirivu {

NAMED_ENUM(AxisOptions, Both, Horizontal, Vertical)

/// A stick for the thumb:
///
///   { "template": "ui/joystick.json",
///     "components": { "Rectangle": { "anchor": "Bottom", "position": [0, 200] } } }
///
///   joystick->Init();
///   joystick->Activate();
///   player.velocity = speed * joystick->Direction();       // -1 to 1 along each axis
class Joystick : public ActivatableProcessorBase<IActivatableProcessor<>>,
                 public Engine::PointerListener,
                 public Engine::DragListener {
 public:
  Vector2 Direction() const { return {Horizontal(), Vertical()}; }
  float Horizontal() const;
  float Vertical() const;

  bool IsHeld() const { return !_fingers.empty(); }

  /// Each touch.
  Signal<> Clicked;
  Signal<> ObserveHideView, ObserveShowView;
  /// Hides only its picture: it goes on working.
  void HideView();
  void ShowView();

  void SetHandleRange(float range) { handleRange = std::abs(range); }
  void SetDeadZone(float size) { deadZone = std::abs(size); }
  Vadirivu::AxisOptions AxisOptions{};
  bool SnapX = false, SnapY = false;  // to -1, 0 or 1

  FIELDS(handleRange, deadZone, AxisOptions, SnapX, SnapY, background, handle)

 protected:
  void PointerDown(const Engine::PointerEvent& event) override;
  void PointerUp(const Engine::PointerEvent& event) override;
  void Drag(const Engine::PointerEvent& event) override;
  void OnInit() override;
  void OnActivate() override { Object().SetActive(true); }
  void OnDeactivate() override { Object().SetActive(false); }
  void OnDisable() override { Release(); }

  virtual void HandleInput(float magnitude, const Vector2& normalised);
  Vector2 _input{0};
  Ref<Engine::Rectangle> background, handle;

 private:
  void Follow();
  void TakeOver(std::size_t finger);
  void Release();

  float handleRange = 1, deadZone = 0;  // in radii of the background
  struct Finger {
    int id;
    Vector2 position, middle;  // of the stick when it came
    Vector2 rest;              // where it was when the last one took over
  };
  std::vector<Finger> _fingers;  // the one that steers last
};

}  // namespace Vadirivu
