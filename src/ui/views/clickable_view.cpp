#include "ui/views/clickable_view.h"

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include "services/sound/sounds.h"

namespace Vadirivu {

static const NamedComponent<ClickableView> clickable("ClickableView");

ClickableView::ClickableView() = default;
ClickableView::~ClickableView() = default;

void ClickableView::VisitFields(Engine::FieldVisitor& visitor) {
  View::VisitFields(visitor);
  visitor.Fields("soundSystem, isInteractable, down, up, wakesAfter, needsRest",
                 {SoundSystem, _isInteractable, downMotion, upMotion, wakesAfter, needsRest});
}

void ClickableView::SetInteractable(bool isInteractable) {
  _isInteractable = isInteractable;
  OnInteractableChanged();
}

void ClickableView::OnEnable() {
  seenSince = Engine::FrameLoop::Get().UnscaledNow();
}
/// It may come back before it has gone. Then even the touches that begin in this frame weren't meant for it.
void ClickableView::OnBeforeShow() {
  if (std::exchange(IsInteractableInternal, true)) return;
  double now = Engine::FrameLoop::Get().UnscaledNow();
  bool isTouched = std::ranges::count(Engine::Input::Get().Touches(), Engine::TouchPhase::Began,
                                      &Engine::Touch::phase) > 0;
  seenSince = isTouched ? std::nextafter(now, now + 1) : now;
}
bool ClickableView::IsAwake() const {
  if (Engine::FrameLoop::Get().UnscaledNow() - seenSince < wakesAfter) return false;
  constexpr double glance = 0.15;  // who begins so soon hasn't seen it yet
  return needsRest == Rest::None ||
         Engine::TappedSince(needsRest == Rest::Here ? &Object() : nullptr) >= seenSince + glance;
}

void ClickableView::PointerDown(const Engine::PointerEvent&) {
  OnPointerDown();
  if (AcceptsClicks()) OnDownEvent.Raise();
}
void ClickableView::PointerUp(const Engine::PointerEvent&) {
  OnPointerUp();
  if (AcceptsClicks()) OnUpEvent.Raise();
}

/// The lower corners, where a hand that holds the device rests. Only quick touches count there.
bool ClickableView::IsPalmPlace(const Vector2& point) const {
  auto& screen = Engine::Screen::Get();
  float reach = 290 * Engine::Canvas::Of(Object()).ScaleFactor();  // not as far as a button in the middle
  return point.y < screen.SafeMin().y + reach &&
         (point.x < screen.SafeMin().x + reach || point.x > screen.SafeMax().x - reach);
}

void ClickableView::PointerClick(const Engine::PointerEvent& event) {
  if (event.since < seenSince || (!event.isQuick && IsPalmPlace(event.start))) return;
  if (!AcceptsClicks()) {
    OnClickFail();
    OnClickFailEvent.Raise();
    return;
  }
  _asyncClickedFlag = true;
  if (SoundSystem) Sound::PlaySound(SoundType::SystemClickButton);
  OnClick(event);
  OnClickEvent.Raise();
}

Task<> ClickableView::AsyncWaitForClick(CancellationToken token) {
  _asyncClickedFlag = false;
  co_await WaitUntil([this] { return _asyncClickedFlag; }, token);
}

void ClickableView::OnDestroy() {
  View::OnDestroy();
  pointerTween.Kill();
}

}  // namespace Vadirivu
