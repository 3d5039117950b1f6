#include "services/publisher/simulated_ad.h"

#include "engine/script/script.h"
#include "ui/views/buttons.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/progress_bars.h"

namespace Vadirivu {

static int filmsBegun = 0;
static const Engine::Script::Fact films("films", [] { return std::to_string(filmsBegun); });

/// Stands where the publisher's ads would be. A reward is earned once the bar is full; closing it earlier
/// gives none. An ad without one is over then.
class SimulatedAdScreen final : public ScreenView {
 public:
  void VisitFields(Engine::FieldVisitor& visitor) {
    ScreenView::VisitFields(visitor);
    visitor.Fields("bar, rewardButton, closeButton, duration", {bar, rewardButton, closeButton, duration});
  }

 private:
  void OnInit() override {
    rewardButton->OnClickEvent.Subscribe(Token(), [this] { Close(true); });
    closeButton->OnClickEvent.Subscribe(Token(), [this] { Close(false); });
    SimulatedAd::Screen = [this](SimulatedAd::Ad ad) { Play(std::move(ad)).Forget(); };
  }
  void OnDestroy() override {
    SimulatedAd::Screen = nullptr;
    ScreenView::OnDestroy();
  }

  Task<> Play(SimulatedAd::Ad ad) {
    // Ends an ad that is still on: its callback hears false before its data is replaced.
    Close(false);
    _ad = std::move(ad);
    // Adds one for a rewarded ad and nothing for others.
    filmsBegun += _ad.isRewarded;
    rewardButton->HideImmediatelySafe();
    ShowImmediately();
    bar->ShowImmediatelySafe();
    closeButton->ShowImmediatelySafe();
    bar->SetValueFromTo(0, 1, duration, Engine::Ease::Linear);
    // Close restarts this source, which cancels the wait, so an ad closed early never gets to the
    // reward button.
    co_await Delay(duration, _closed.Token(), false);
    if (!_ad.isRewarded) co_return Close(true);
    closeButton->Hide();
    rewardButton->Show();
  }

  void Close(bool isFinished) {
    _closed.Restart();
    HideImmediatelySafe();
    // Emptied before the call, so a callback that starts another ad is not called twice.
    if (auto onClosed = std::exchange(_ad.onClosed, nullptr)) onClosed(isFinished);
  }

  Ref<ImageProgressBar> bar;
  Ref<ButtonView> rewardButton, closeButton;
  float duration = 3;

  SimulatedAd::Ad _ad;
  CancellationSource _closed{Token()};
};

static const NamedComponent<SimulatedAdScreen> screen("SimulatedAdScreen");

}  // namespace Vadirivu
