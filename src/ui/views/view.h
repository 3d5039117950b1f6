#pragma once

#include "framework/processor_pool.h"
#include "ui/views/motion.h"

namespace Vadirivu {

/// A piece of the UI that shows and hides itself: a screen, a button, a counter.
///
///   "View": { "show": "ui/motions/pop-in.json", "hide": "ui/motions/fade-out.json" }
///
/// Whoever holds a view starts it with `Init`; then it is hidden. Its object is active from the start of a
/// show to the end of a hide. A missing view does nothing and is never visible.
class View : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  View();
  ~View() override;

  Engine::OptionalRef<Engine::CanvasGroup> CG;  // by itself those of its own object
  Engine::OptionalRef<Engine::Rectangle> Rect;
  Vector3 InitLocalPosition{0}, InitLocalScale{1};
  Quaternion InitLocalRotation{1, 0, 0, 0};

  void Init();

  /// Both return what runs already when nothing changes.
  Engine::Tween Show();
  Engine::Tween Hide();
  void ShowImmediately();
  void HideImmediately();
  void ShowImmediatelySafe() {  // only when it isn't
    if (!IsVisible()) ShowImmediately();
  }
  void HideImmediatelySafe() {
    if (IsVisible()) HideImmediately();
  }
  bool IsVisible() const { return _isVisible; }

  // `Show`: ShowStarted, ObserveShow, the animation, ShowEnded. `ShowImmediately`: ShowStarted,
  // ObserveShowImmediately, ShowEnded. Hiding is the same.
  Signal<> ShowStarted, ShowEnded, HideStarted, HideEnded;
  Signal<> ObserveShow, ObserveShowImmediately, ObserveHide, ObserveHideImmediately;

  /// Draws the eye so many times; -1 until `DisableAttention`.
  void EnableAttention(int count);
  void DisableAttention();
  bool CanPlayAttention = true;

  /// As long as the view lives.
  CancellationToken Token() const { return Component::Token(); }

  Transform& GetRotateRoot() const { return Object().transform; }
  Transform& GetScaleRoot() const { return Rect ? Rect->Object().transform : Object().transform; }
  Transform& GetMoveRoot() const { return Object().transform; }

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  virtual bool GetBaseVisibleState() const { return false; }
  virtual void OnInit() {}
  virtual void OnBeforeShow() {}
  virtual void OnAfterShow() {}
  virtual void OnBeforeHide() {}
  virtual void OnAfterHide() {}
  virtual void OnUpdateShow() {}
  virtual void OnUpdateHide() {}
  void OnDestroy() override;

  Engine::Tween Animate(const ToolKit::Motion& motion) const { return motion.Start(Target()); }
  void AnimateImmediately(const ToolKit::Motion& motion) const { motion.Apply(Target()); }

 private:
  ToolKit::MotionTarget Target() const;
  Task<> AttentionLoop(CancellationToken token);
  void EndShow();
  void EndHide();

  ToolKit::Motion _show, _hide, _attention;
  Engine::Tween _animationTween, _attentionTween;
  int _attentionCount = 0;
  bool _isAttentionActive = false, _isInited = false, _isVisible = false;
  CancellationSource _attentionCancellation{Component::Token()};
};
using IView = View;

/// Views in numbers: each is made under `parent` and started.
template <class TView>
class ViewPool final : public PoolBase<TView> {
 public:
  ViewPool(Template<TView> view, SceneObject& parent) : _template(std::move(view)), _parent(parent) {}

 private:
  TView& Create() override {
    auto& view = _template.Clone(_parent);
    view.Init();
    return view;
  }

  Template<TView> _template;
  SceneObject& _parent;
};

}  // namespace Vadirivu
