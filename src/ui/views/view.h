#pragma once

#include "framework/processor_pool.h"
#include "ui/views/motion.h"

namespace Vadirivu {

/// A piece of the UI that shows and hides itself: a screen, a button, a counter.
///
///   "View": { "show": "ui/motions/pop-in.json", "hide": "ui/motions/fade-out.json" }
///
/// A screen starts its parts: all views below it that a field in data holds. What only stands there is decoration and
/// stays as it is. Whoever clones a view starts it with `Init`. Then it is hidden: its object is active from the start
/// of a show to the end of a hide. A missing view does nothing and is never visible.
class View : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  View();
  ~View() override;

  Engine::OptionalRef<Engine::CanvasGroup> CG;  // by default those of its own object
  Engine::OptionalRef<Engine::Rectangle> Rect;
  Vector3 InitLocalPosition{0}, InitLocalScale{1};
  Quaternion InitLocalRotation{1, 0, 0, 0};

  void Init();

  /// If it is already shown or hidden, both return the running animation.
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

  /// Plays the attention animation this many times; with -1 until `DisableAttention`.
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
  virtual void OnInit() {}  // its parts have started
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
  template <std::derived_from<View> T, bool isNeeded>
  friend void ReadPart(Engine::DataReader& reader, void* ref);
  void EndShow();
  void EndHide();

  ToolKit::Motion _show, _hide, _attention;
  Engine::Tween _animationTween, _attentionTween;
  int _attentionCount = 0;
  bool _isAttentionActive = false, _isInited = false, _isVisible = false, _isPart = false;
  CancellationSource _attentionCancellation{Component::Token()};
};
using IView = View;

template <std::derived_from<View> T, bool isNeeded>
void ReadPart(Engine::DataReader& reader, void* ref) {
  Engine::ReadRef(reader, {ref, typeid(T), isNeeded, static_cast<bool>(*static_cast<Ref<T>*>(ref)),
                           [](void* ref, Engine::Component& target) {
                             auto* view = dynamic_cast<T*>(&target);
                             if (!view) return false;
                             view->_isPart = true;
                             *static_cast<Ref<T>*>(ref) = *view;
                             return true;
                           }});
}
template <std::derived_from<View> T>
void Visit(Engine::FieldVisitor& visitor, Ref<T>& ref) {
  visitor.Link(&ref, ReadPart<T, T::isNeeded>);
}
template <std::derived_from<View> T>
void Visit(Engine::FieldVisitor& visitor, Engine::OptionalRef<T>& ref) {
  visitor.Link(static_cast<Ref<T>*>(&ref), ReadPart<T, false>);
}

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
