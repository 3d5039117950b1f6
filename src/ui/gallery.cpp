/*
 * A screen that handles its widgets as one group: Widgets() collects them, OnInit initialises them
 * and OnBeforeShow shows them. After that, one button moves the bar on and the other hides the
 * screen.
 */
#include "ui/progress_bars.h"
#include "ui/switch_button.h"
#include "ui/ui_main.h"

namespace Vadirivu {

/// Shows every kind of widget at work.
class GalleryScreen final : public ScreenView {
 public:
  void VisitFields(Engine::FieldVisitor& visitor) {
    ScreenView::VisitFields(visitor);
    visitor.Fields("panel, playButton, closeButton, bar, switches, buttons",
                   {panel, playButton, closeButton, bar, switches, buttons});
  }

 private:
  void OnInit() override {
    ScreenView::OnInit();
    for (auto* view : Widgets()) view->Init();
    closeButton->OnClickEvent.Subscribe(Token(), [this] { Hide(); });
    // The divisor just above 1 lets a full bar stay full: 0.75 goes to 1, and only the next click
    // wraps 1.25 to 0.24.
    playButton->OnClickEvent.Subscribe(Token(), [this] { bar->SetValue(std::fmod(bar->Value() + 0.25f, 1.01f), 0.6f); });
  }
  void OnBeforeShow() override {
    for (auto* view : Widgets()) view->Show();
    // The f makes this a float division; with integers 7 / 12 would be 0.
    bar->SetValueFromTo(0, 7 / 12.f, 0.8f, Engine::Ease::OutCubic, 0.2f);
  }

  // A new widget must be added here as well as in VisitFields, or it is neither initialised nor
  // shown with the others.
  std::vector<View*> Widgets() const {
    std::vector<View*> widgets{&*panel, &*playButton, &*closeButton, &*bar};
    for (auto& button : buttons) widgets.push_back(&*button);
    for (auto& button : switches) widgets.push_back(&*button);
    return widgets;
  }

  Ref<View> panel;
  Ref<ButtonView> playButton, closeButton;
  Ref<ImageProgressBar> bar;
  std::vector<Ref<SwitchButton>> switches;
  std::vector<Ref<ButtonView>> buttons;
};

static const NamedComponent<GalleryScreen> gallery("GalleryScreen");

}  // namespace Vadirivu
