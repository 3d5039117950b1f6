#pragma once

#include "engine/core/signal.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

namespace Engine {

/// Moves `content` behind its own rectangle, which also wants a `Mask`. A flick goes on, the ends give way
/// and spring back. A mouse's wheel moves it, too.
class ScrollView final : public Component, public DragListener {
 public:
  Ref<Rectangle> content;
  bool isHorizontal = false, isVertical = true;
  float slowing = 0.135f;    // how much of its speed is left after a second
  float springiness = 0.1f;  // seconds until it is back from beyond its end; 0 never goes there

  /// 0 at the left and the bottom, 1 at the right and the top. A content that fits is at the top.
  Vector2 Position() const;
  void SetPosition(const Vector2& position);
  void StopMoving() { _speed = {0, 0}; }
  bool IsMoving() const { return _isDragged || _speed != Vector2(0); }

  Signal<Vector2> Moved;

  FIELDS(content, isHorizontal, isVertical, slowing, springiness)

 private:
  void OnEnable() override;
  void OnDisable() override;
  bool WantsDrag(const PointerEvent& event) const override;
  void DragBegin(const PointerEvent& event) override;
  void Drag(const PointerEvent& event) override;
  void DragEnd(const PointerEvent& event) override;

  bool IsUnderMouse() const;
  void FollowWheel(float seconds);
  void Glide();
  void MoveContent(const Vector2& by);
  Vector2 Beyond() const;  // how far the content has left its place

  Vector2 _speed{0}, _dragged{0};
  float _turned = 0;  // by the wheel, and still to go
  bool _isDragged = false;
  // It was dragged, and may still be beyond an end. Otherwise the content is put in its place at once.
  bool _isLoose = false;
  CancellationSource _untilDisabled{Token()};
};

}  // namespace Engine
