/*
 * Takes a view between hidden and shown, and plays its attention animation beside that. `Init`
 * must run first: it finds the rectangle and canvas group, records the resting pose and ties the
 * object's activity to `ShowStarted` and `HideEnded`. Until then, showing, hiding and attention do
 * nothing. `_isVisible` changes when a show or hide begins, not when it ends, so it tells where
 * the view is heading.
 */
#include "ui/views/view.h"

namespace Vadirivu {

using Engine::Tween;

static const NamedComponent<View> view("View");

View::View() = default;
View::~View() = default;

void View::VisitFields(Engine::FieldVisitor& visitor) {
  visitor.Fields("group, rect, show, hide, attention", {CG, Rect, _show, _hide, _attention});
}

ToolKit::MotionTarget View::Target() const {
  ToolKit::MotionTarget target;
  target.transform = GetMoveRoot();
  target.scaled = GetScaleRoot();
  target.rectangle = Rect;
  target.group = CG;
  target.initPosition = InitLocalPosition;
  target.initScale = InitLocalScale;
  target.initRotation = InitLocalRotation;
  return target;
}

void View::Init() {
  if (_isInited || &Object() == &None<SceneObject>()) return;
  _isInited = true;
  if (auto* found = Object().TryGet<Engine::Rectangle>(); found && !Rect) Rect = *found;
  if (auto* found = Object().TryGet<Engine::CanvasGroup>(); found && !CG) CG = *found;
  if (!CG) CG = Object().Add<Engine::CanvasGroup>();
  Rect->Size();  // it takes its place before anybody asks for that
  // The pose is read before the first show or hide at the end of this method, whose motion may
  // already change it. `Target` hands these values to every motion.
  InitLocalPosition = GetMoveRoot().LocalPosition();
  InitLocalRotation = GetRotateRoot().LocalRotation();
  InitLocalScale = GetScaleRoot().LocalScale();
  _isVisible = GetBaseVisibleState();
  HideEnded.Subscribe(Token(), [this] { Object().SetActive(false); });
  ShowStarted.Subscribe(Token(), [this] { Object().SetActive(true); });
  // Parts may be found both here and by a part above them; `_isInited` makes the second start
  // harmless.
  for (auto* view : Object().All<View>())
    if (view->_isPart) view->Init();
  OnInit();
  _isVisible ? ShowImmediately() : HideImmediately();
}

// The animation is made before `ShowStarted` activates the object. A handler of that may begin another one,
// which then goes on instead.

Tween View::Show() {
  if (!_isInited) return Engine::Sequence::New();
  // A second call during the animation gets that same animation, so both callers can wait for its
  // end. Once it is over, they get an empty sequence.
  if (_isVisible) return _animationTween.IsAlive() ? _animationTween : Engine::Sequence::New();
  _isVisible = true;
  OnBeforeShow();
  _animationTween.Kill();
  // The local copy keeps `OnComplete` on this animation, even if a handler has put another one
  // into `_animationTween` meanwhile.
  auto tween = _animationTween = Animate(_show);
  tween.OnUpdate([this] { OnUpdateShow(); });
  ShowStarted.Raise();
  ObserveShow.Raise();
  return tween.OnComplete([this] { EndShow(); });
}

Tween View::Hide() {
  if (!_isInited) return Engine::Sequence::New();
  if (!_isVisible) return _animationTween.IsAlive() ? _animationTween : Engine::Sequence::New();
  _isVisible = false;
  OnBeforeHide();
  _animationTween.Kill();
  auto tween = _animationTween = Animate(_hide);
  tween.OnUpdate([this] { OnUpdateHide(); });
  HideStarted.Raise();
  ObserveHide.Raise();
  return tween.OnComplete([this] { EndHide(); });
}

void View::EndShow() {
  // A hide may have left the view transparent or shrunk, and an empty show has no step that would
  // undo it. If both are empty, nothing was changed.
  if (_show.steps.empty() && !_hide.steps.empty()) {  // damaged: nobody is left without a screen
    CG->alpha = 1;
    GetScaleRoot().SetLocalScale(InitLocalScale);
  }
  ShowEnded.Raise();
  OnAfterShow();
}
void View::EndHide() {
  HideEnded.Raise();
  OnAfterHide();
}

void View::ShowImmediately() {
  if (!_isInited) return;
  // Unlike `Show`, this doesn't ask whether the view is visible already: it cuts off a running
  // animation and raises the signals again.
  _isVisible = true;
  OnBeforeShow();
  _animationTween.Kill();
  ShowStarted.Raise();
  ObserveShowImmediately.Raise();
  AnimateImmediately(_show);
  EndShow();
}

void View::HideImmediately() {
  if (!_isInited) return;
  _isVisible = false;
  OnBeforeHide();
  _animationTween.Kill();
  HideStarted.Raise();
  ObserveHideImmediately.Raise();
  AnimateImmediately(_hide);
  EndHide();
}

void View::EnableAttention(int count) {
  if (!CanPlayAttention || !_isInited) return;
  _attentionCount = count;
  // A running loop only takes over the new count. It has already counted the round it is in, so a
  // 3 set now means three more after that one.
  if (std::exchange(_isAttentionActive, true)) return;
  _attentionCancellation.Restart();
  AttentionLoop(_attentionCancellation.Token()).Forget();
}

Task<> View::AttentionLoop(CancellationToken token) {
  while (_attentionCount != 0) {
    if (_attentionCount > 0) --_attentionCount;
    _attentionTween.Kill();
    if (!Rect) LogUnexpectedBehaviour("a view without a rectangle", *this);
    _attentionTween = Animate(_attention);
    auto started = Engine::FrameLoop::Get().Frame();
    co_await ToolKit::AsyncWaitForCompletion(_attentionTween, token);
    if (Engine::FrameLoop::Get().Frame() == started)
      co_await NextFrame(token);  // or an endless one would never leave
  }
  _isAttentionActive = false;
}

void View::DisableAttention() {
  if (!std::exchange(_isAttentionActive, false)) return;
  _attentionCount = 0;
  _attentionCancellation.Cancel();
  _attentionTween.Kill();
}

void View::OnDestroy() {
  _isInited = false;  // tasks that end with it may still hide it, and no tween would stop again
  _animationTween.Kill();
  _attentionTween.Kill();
}

}  // namespace Vadirivu
