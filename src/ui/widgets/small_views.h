#pragma once

#include "ui/views/text_component.h"
#include "ui/views/view.h"

namespace Vadirivu {

/// Light that turns behind a prize. While its attention is on, it beats:
///
///   { "template": "ui/prize-rays.json", "name": "Rays" }
///
///   rays->Show();
///   rays->EnableAttention(-1);
class Rays : public View {};

/// A finger that moves from one point to another:
///
///   "MovableRect": { "start": "../Start", "target": "../Target", "moveTime": 1 }
///
///   finger->StartMove(-1);
class MovableRect : public View {
 public:
  void StartMove(int loops);
  /// It is back at its start, unseen.
  void StopMove();
  FIELDS_OF(View, start, target, moveTime, backTime, moveEase)

 private:
  Ref<Transform> start, target;
  float moveTime = 1, backTime = 0;
  Engine::Ease moveEase = Engine::Ease::Linear;
  Engine::OwnedTween _move{Token()};
};

/// Covers something that opens later, and says when:
///
///   "QuestsLockSplash": { "view": ".", "timer": "Timer/Text" }
class QuestsLockSplash : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Engine::Tween Show() { return view->Show(); }
  Engine::Tween Hide() { return view->Hide(); }
  void ShowImmediately() { view->ShowImmediatelySafe(); }
  void HideImmediately() { view->HideImmediatelySafe(); }
  UITextComponent& Timer() const { return *timer; }
  FIELDS(view, timer)

 private:
  Ref<View> view;
  Ref<UITextComponent> timer;
};

/// Which of some pages is seen:
///
///   { "template": "ui/page-dots.json" }
///
///   dots->SetCount(6);
///   scroll->PageChanged.Subscribe(Token(), [this](int page) { dots->SetPage(page); });
class PageDots : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void SetCount(int count);
  void SetPage(int page);

  FIELDS(dot)

 private:
  Template<> dot;  // each has an `Active` child
  int _page = 0;
};

}  // namespace Vadirivu
