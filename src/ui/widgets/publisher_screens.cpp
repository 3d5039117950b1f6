/*
 * Puts two screens behind the hooks in PublisherScreens, one for rating the game and one for help.
 * Each screen sets its hook in OnInit and clears it in OnDestroy, because the hook holds `this`.
 * Callers reach the screens only through these hooks, so a hook is empty while its screen does not
 * exist.
 */
#include "services/publisher/publisher_screens.h"

#include "ui/views/buttons.h"
#include "ui/views/input_manager.h"
#include "ui/views/ui_main.h"

namespace Vadirivu {

/// Asks how the player likes the game.
class RateScreen final : public ScreenView {
 public:
  FIELDS_OF(ScreenView, stars, rateButton, laterButton)

 private:
  void OnInit() override {
    for (std::size_t i = 0; i < stars.size(); ++i) {
      stars[i]->ShowImmediately();
      // The index is captured by value, and the third star lights 3.
      stars[i]->OnClickEvent.Subscribe(Token(), [this, i] { Light(static_cast<int>(i) + 1); });
    }
    rateButton->OnClickEvent.Subscribe(Token(), [this] {
      Hide();
      if (_onRated) _onRated(_lit);
    });
    laterButton->OnClickEvent.Subscribe(Token(), [this] { Hide(); });
    ShowStarted.Subscribe(Token(), [this] { _waitsForAnswer.emplace(); });
    HideStarted.Subscribe(Token(), [this] { _waitsForAnswer.reset(); });
    // Each request starts with no star lit and the rate button hidden; Light brings the button
    // back with the first star, so 0 can't be sent.
    PublisherScreens::Rate = [this](auto onRated) {
      _onRated = std::move(onRated);
      Light(0);
      rateButton->HideImmediatelySafe();
      laterButton->ShowImmediatelySafe();
      Show();
    };
  }
  void OnDestroy() override {
    PublisherScreens::Rate = nullptr;
    ScreenView::OnDestroy();
  }

  void Light(int count) {
    _lit = count;
    for (std::size_t i = 0; i < stars.size(); ++i)
      stars[i]->Object().Find("Full")->SetActive(static_cast<int>(i) < count);
    if (count > 0) rateButton->Show();
  }

  std::vector<Ref<ButtonView>> stars;
  Ref<ButtonView> rateButton, laterButton;
  std::function<void(int)> _onRated;
  int _lit = 0;
  std::optional<InputBlock> _waitsForAnswer;  // the map behind it does, too
};
static const NamedComponent<RateScreen> rate("RateScreen");

/// Explains briefly how to play.
class HelpScreen final : public ScreenView {
 public:
  FIELDS_OF(ScreenView, closeButton)

 private:
  void OnInit() override {
    closeButton->OnClickEvent.Subscribe(Token(), [this] { Hide(); });
    PublisherScreens::Support = [this] {
      closeButton->ShowImmediatelySafe();
      Show();
    };
    // Help may have been asked for before this screen existed. The exchange clears the flag, so
    // the request is answered once.
    if (std::exchange(PublisherScreens::IsSupportAwaited, false)) ShowSoon().Forget();
  }
  void OnDestroy() override {
    PublisherScreens::Support = nullptr;
    ScreenView::OnDestroy();
  }
  /// A screen that begins is hidden at first.
  Task<> ShowSoon() {
    co_await NextFrame(Token());
    PublisherScreens::Support();
  }
  Ref<ButtonView> closeButton;
};
static const NamedComponent<HelpScreen> help("HelpScreen");

}  // namespace Vadirivu
