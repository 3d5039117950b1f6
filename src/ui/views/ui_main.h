#pragma once

#include "services/variants/ab_splitter.h"
#include "ui/views/clickable_view.h"
#include "ui/views/game_bus.h"

// The screens of the game hang below one root, which starts them and hands them out by their type:
//
//   auto& screen = UIMain::Get().GetWindow<LevelCompleteScreen>();     // the missing one when there is none
//   co_await AsyncWaitForCompletion(ShowInLoop(screen), token);
//   int clicked = co_await UIHelper::AsyncWaitForClick(token, screen.NextButton, screen.AdButton);

namespace Vadirivu {

/// A screen, or another part of the UI that loops look up by its type.
class ScreenView : public View {
 public:
  ScreenView();
  ~ScreenView() override;

  bool ShowOnInit = false;
  Ref<UIDataAccessor> Data;  // both from the root
  Ref<UIGameBus> Bus;
  void VisitFields(Engine::FieldVisitor& visitor);

  /// The view that the player sees: this one, or one of its variants.
  virtual ScreenView& Current() { return *this; }
  virtual std::vector<ScreenView*> Variants();
};

class UIMain final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// The first that was made and still lives.
  static UIMain& Get();

  /// Starts all screens in their order; they are hidden then, except for those with `ShowOnInit`. Called
  /// once, when the game is built.
  void Init();
  void Register(ScreenView& screen);

  /// The first screen that is a T, or whose current variant is one.
  template <class T>
  T& GetWindow() {
    auto* found = Find(typeid(T), [](ScreenView& screen) { return dynamic_cast<T*>(&screen) != nullptr; });
    return found ? dynamic_cast<T&>(*found) : None<T>();
  }
  template <class T>
  bool HasWindow() {
    return &GetWindow<T>() != &None<T>();
  }

  /// Converts between places on the screens and the screen's pixels.
  Engine::Canvas& Canvas() const { return Engine::Canvas::Of(Object()); }

  /// By default, all screens among the children of its object, in their order.
  std::vector<Ref<ScreenView>> screens;
  /// Handed to each screen.
  Ref<UIDataAccessor> data;
  Ref<UIGameBus> bus;
  FIELDS(screens, data, bus)

 private:
  void OnCreate() override;
  ScreenView* Find(const std::type_info& type, bool (*isWanted)(ScreenView& screen));

  struct Known;
  std::shared_ptr<Known> _known;  // which screen was found last, by the type that was asked for
};

/// Holds one variant of a screen for each group of players. It is always there itself: they show and hide.
template <class T>
class ScreenSplitter : public ScreenView {
 public:
  ScreenSplitter() { ShowOnInit = true; }
  /// By what is true now: it may change.
  T& CurrentScreen() { return *screens.Get(); }

  ScreenView& Current() override { return CurrentScreen(); }
  std::vector<ScreenView*> Variants() override {
    std::vector<ScreenView*> variants;
    screens.ForEach([&](auto& screen) {
      if (screen) variants.push_back(&*screen);
    });
    return variants;
  }

 private:
  ABSplitter<Ref<T>> screens;
  FIELDS_OF(ScreenView, screens)
};

/// The same for any view.
template <class T>
using ABView = ABSplitter<Ref<T>>;

/// `ABView` on an object of its own.
template <class T>
class RemoteView : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init() { _remote.Init(); }
  T& Get() { return *_remote.Get(); }
  void VisitFields(Engine::FieldVisitor& visitor) { visitor.Fields("remote", {_remote}); }

 private:
  ABView<T> _remote;
};

struct UIHelper {
  /// Ends with the place of the first button that is clicked from now on. The waits for the others end with
  /// it.
  static Task<int> AsyncWaitForClick(CancellationToken token, std::vector<ToolKit::IAsyncClickable*> buttons);
  template <class... Buttons>
  static Task<int> AsyncWaitForClick(CancellationToken token, Buttons&... buttons) {
    return AsyncWaitForClick(std::move(token), std::vector<ToolKit::IAsyncClickable*>{&buttons...});
  }
};

// While the first loop builds the scene, views show and hide at once.

Engine::Tween ShowInLoop(View& view);
Engine::Tween HideInLoop(View& view);
template <class... Views>
void ShowAll(Views&... views) {
  (ShowInLoop(views), ...);
}
template <class... Views>
void HideAll(Views&... views) {
  (HideInLoop(views), ...);
}
template <class... Views>
void HideAllImmediately(Views&... views) {
  (views.HideImmediately(), ...);
}
/// What is shown ends with what needs it, however that ends.
void ShowUntil(View& view, const CancellationToken& until);
template <class... Views>
void ShowAllUntil(const CancellationToken& until, Views&... views) {
  (ShowUntil(views, until), ...);
}
inline Engine::Tween SetShowInLoop(View& view, bool isShown) {
  return isShown ? ShowInLoop(view) : HideInLoop(view);
}
inline void SetShowHideImmediately(View& view, bool isShown) {
  isShown ? view.ShowImmediately() : view.HideImmediately();
}
/// After so many seconds, unless the token is cancelled by then. The call doesn't wait for that.
void DelayedShowInLoop(View& view, float delay, CancellationToken token);
void DelayedShowInLoopImmediately(View& view, float delay, CancellationToken token);
/// Hides without a delay.
void SetDelayedShowInLoop(View& view, bool isShown, float delay, CancellationToken token);

/// Whether the button was clicked before `isNeedless` became true.
Task<bool> AsyncWaitForClickUnless(ClickableView& button, std::function<bool()> isNeedless,
                                   CancellationToken token);

/// A viewport point on a canvas that is `width` wide and as long as the screen is, from its lower left.
Vector3 ViewportToWidthScreenPos(const Vector3& viewport, float width);

}  // namespace Vadirivu
