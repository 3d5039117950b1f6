#pragma once

#include "engine/ui/pointer.h"
#include "ui/views/view.h"

namespace Vadirivu {

namespace ToolKit {
class IAsyncClickable {
 public:
  virtual ~IAsyncClickable() = default;
  /// Until the next click.
  virtual Task<> AsyncWaitForClick(CancellationToken token = {}) = 0;
};
}  // namespace ToolKit

NAMED_ENUM(Rest, None,
           Here,        // what lies beside a board, where all tap: only taps at its own place count
           Everywhere)  // what comes by itself

/// A view that takes clicks. It refuses them while it is hidden or hides, and while its owner says so. What stands where
/// the screen before had a button of its own, says `wakesAfter`, or a second tap would hit it unseen. What costs the player
/// something also says `needsRest`: it hears no row of taps that began before it was there.
class ClickableView : public View, public Engine::PointerListener, public ToolKit::IAsyncClickable {
 public:
  ClickableView();
  ~ClickableView() override;

  Signal<> OnDownEvent, OnUpEvent, OnClickEvent;
  Signal<> OnClickFailEvent;  // a click was refused
  void RemoveAllOnDownEvents() { OnDownEvent.RemoveAll(); }
  void RemoveAllOnUpEvents() { OnUpEvent.RemoveAll(); }
  void RemoveAllOnClickEvents() { OnClickEvent.RemoveAll(); }
  void RemoveAllOnClickFailEvents() { OnClickFailEvent.RemoveAll(); }

  bool IsInteractable() const { return _isInteractable; }
  void SetInteractable(bool isInteractable);
  /// Whether it takes something from the player, be it gems, a prize or half a minute.
  bool IsCostly() const { return needsRest == Rest::Everywhere; }
  /// The view's own switch: on from the start of a show to the start of a hide.
  bool IsInteractableInternal = true;
  bool SoundSystem = true;  // whether a click is heard

  Task<> AsyncWaitForClick(CancellationToken token = {}) override;

  void VisitFields(Engine::FieldVisitor& visitor);

 protected:
  virtual void OnClick(const Engine::PointerEvent&) {}
  virtual void OnClickFail() {}
  virtual void OnPointerDown() {}
  virtual void OnPointerUp() {}
  virtual void OnInteractableChanged() {}

  void OnBeforeShow() override;
  void OnBeforeHide() override { IsInteractableInternal = false; }
  void OnDestroy() override;

  void OnEnable() override;
  bool IsAwake() const override;
  void PointerDown(const Engine::PointerEvent& event) override;
  void PointerUp(const Engine::PointerEvent& event) override;
  void PointerClick(const Engine::PointerEvent& event) override;

  ToolKit::Motion downMotion, upMotion;  // "down" and "up" in data
  Engine::Tween pointerTween;
  float wakesAfter = 0;  // seconds from when it comes to be seen
  Rest needsRest = Rest::None;
  double seenSince = 0;

 private:
  bool IsPalmPlace(const Vector2& point) const;
  bool AcceptsClicks() const { return IsInteractableInternal && _isInteractable; }
  bool _isInteractable = true, _asyncClickedFlag = false;
};

}  // namespace Vadirivu
