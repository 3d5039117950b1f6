/*
 * Moves a content rectangle behind the view by dragging, flicking, the wheel or a call to
 * SetPosition. All of them go through MoveContent, which holds back the axes that are switched off
 * and raises Moved. Beyond tells how far the content must go to be in its place again. Drag events
 * only move the content and gather the distance in _dragged; once a frame Glide turns that into
 * speed, or, when nobody drags, lets the content run on and spring back.
 */
#include "engine/ui/scroll_view.h"

#include "engine/input/input.h"

namespace Engine {

static const NamedComponent<ScrollView> scrollView("ScrollView");

static Rectangle& ViewOf(const ScrollView& scroll) {
  return scroll.Object().Get<Rectangle>();
}

/// The content as the view sees it.
static Area ContentArea(const Rectangle& content) {
  auto& transform = content.Object().transform;
  Vector2 stands = transform.LocalPosition(), scale = transform.LocalScale();
  auto inside = content.Inside();
  // Local position and scale are counted from the parent, so this holds for a content directly
  // below the view. A rotation is left out.
  return {stands + inside.min * scale, stands + inside.max * scale};
}

/// How far the content must go to be back in its place: no gap at the ends, and at the top left when it is
/// small.
Vector2 ScrollView::Beyond() const {
  auto view = ViewOf(*this).Inside(), shown = ContentArea(*content);
  Vector2 back{0};
  for (int axis = 0; axis < 2; ++axis) {
    if (!(axis == 0 ? isHorizontal : isVertical)) continue;
    auto low = view.min[axis] - shown.min[axis], high = view.max[axis] - shown.max[axis];
    if (shown.Size()[axis] <= view.Size()[axis]) {
      back[axis] = axis == 0 ? low : high;
    } else {
      // With a view from 0 to 100, a content from 20 to 220 goes back by -20, and one from -150 to
      // 50 by 50.
      back[axis] = low < 0 ? low : std::max(high, 0.f);
    }
  }
  return back;
}

Vector2 ScrollView::Position() const {
  auto view = ViewOf(*this).Inside(), shown = ContentArea(*content);
  Vector2 position{0, 1};
  for (int axis = 0; axis < 2; ++axis) {
    auto spare = shown.Size()[axis] - view.Size()[axis];
    // With a view from 0 to 100 and a content from -50 to 150, this is 50 / 100 = 0.5. A content
    // that fits keeps 0, 1, and nothing is divided by 0.
    if (spare > 0.01f) position[axis] = (view.min[axis] - shown.min[axis]) / spare;
  }
  return position;
}

void ScrollView::SetPosition(const Vector2& position) {
  StopMoving();
  auto view = ViewOf(*this).Inside(), shown = ContentArea(*content);
  auto spare = glm::max(shown.Size() - view.Size(), 0.f);
  MoveContent(view.min - shown.min - spare * position);
  // Brings back a position outside 0 to 1, and puts a small content at the top left.
  MoveContent(Beyond());
}

void ScrollView::MoveContent(const Vector2& by) {
  auto wanted = by * Vector2(isHorizontal, isVertical);
  if (wanted == Vector2(0)) return;
  auto& transform = content->Object().transform;
  transform.SetLocalPosition(transform.LocalPosition() + Vector3(wanted, 0));
  Moved.Raise(Position());
}

void ScrollView::OnEnable() {
  _untilDisabled.Restart();
  EachFrame(Phase::LateUpdate, _untilDisabled.Token(), [this] { Glide(); });
}
void ScrollView::OnDisable() {
  _untilDisabled.Cancel();
  _speed = {0, 0};
  _turned = 0;
  _isDragged = false;
}

bool ScrollView::WantsDrag(const PointerEvent& event) const {
  auto moved = glm::abs(event.position - event.start);
  return moved.x > moved.y ? isHorizontal : isVertical;
}

void ScrollView::DragBegin(const PointerEvent& event) {
  _isDragged = _isLoose = true;
  _turned = 0;
  _speed = _dragged = {0, 0};
  Drag(event);
}

void ScrollView::Drag(const PointerEvent& event) {
  auto& canvas = Canvas::Of(Object());
  Vector2 before, now;
  if (!canvas.ToLocal(ViewOf(*this), event.position - event.moved, before)) return;
  if (!canvas.ToLocal(ViewOf(*this), event.position, now)) return;
  auto by = now - before, beyond = glm::abs(Beyond()), room = ViewOf(*this).Size();
  for (int axis = 0; axis < 2; ++axis)  // the further beyond its end, the harder it goes
    if (beyond[axis] > 0)
      by[axis] *= springiness > 0 ? 0.5f * std::max(1 - beyond[axis] / room[axis], 0.f) : 0;
  MoveContent(by);
  if (springiness <= 0) MoveContent(Beyond());
  _dragged += by;
}

void ScrollView::DragEnd(const PointerEvent&) {
  _isDragged = false;
}

/// Of lists within lists the inner one turns.
bool ScrollView::IsUnderMouse() const {
  auto& hits = RaycastUi(Input::Get().MousePosition());
  auto* object = hits.empty() ? nullptr : hits[0].object;
  while (object && !object->TryGet<ScrollView>()) object = object->Parent();
  return object == &Object();
}

void ScrollView::FollowWheel(float seconds) {
  constexpr float notch = 200;
  if (float notches = Input::Get().Wheel(); notches != 0 && IsUnderMouse()) _turned += notches * notch;
  if (std::abs(_turned) < 0.5f) return;
  // The share depends on the time passed, not on the number of frames: at 1/60 second it is about
  // 22%, or 44 of the 200 units of a notch.
  float step = _turned * (1 - std::exp(-seconds * 15));
  _turned -= step;
  _speed = {0, 0};
  MoveContent({step, -step});
  MoveContent(Beyond());
}

void ScrollView::Glide() {
  auto seconds = FrameLoop::Get().UnscaledDelta();
  if (seconds <= 0 || !content) return;
  FollowWheel(seconds);
  // Each frame the speed nears what was dragged since the last one, by a fifth at 1/60 second.
  // With no movement it fades in the same way.
  if (_isDragged) {
    // A finger that rests before it lets go flicks nothing.
    _speed = glm::mix(_speed, std::exchange(_dragged, Vector2(0)) / seconds, std::min(seconds * 12, 1.f));
    return;
  }
  auto back = Beyond();
  // Once it rests in its place, a later gap, such as after a change of size, is closed at once
  // instead of by springing.
  if (back == Vector2(0) && _speed == Vector2(0)) _isLoose = false;
  for (int axis = 0; axis < 2; ++axis)
    if (back[axis] != 0) {
      bool isNear = std::abs(back[axis]) < 0.5f || springiness <= 0 || !_isLoose;
      // With a springiness of 0.1 and 1/60 second this goes about 28% of the way back. The test
      // before it also keeps 0 from being a divisor.
      back[axis] *= isNear ? 1 : 1 - std::exp(-seconds / (springiness * 0.5f));
      _speed[axis] = 0;
    }
  MoveContent(back + _speed * seconds);
  _speed *= std::pow(slowing, seconds);
  if (glm::length(_speed) < 10) _speed = {0, 0};
}

}  // namespace Engine
