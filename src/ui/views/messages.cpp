#include "engine/platform/files.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/buttons.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"

namespace Vadirivu::Tornquil::OmbKitWrapping {

/// A short text that comes and goes.
class Message final : public Engine::Component {
 public:
  bool IsBusy() const { return _isBusy; }
  bool Says(const std::string& text) const { return _isBusy && messageText->text == text; }
  /// Most of them speak of a film, whose button has to be seen then. Other buttons had better be, too.
  template <class Button>
  bool IsOver() const {
    auto inside = Object().Get<Engine::Rectangle>().Inside();
    auto& canvas = Engine::Canvas::Of(Object());
    for (float x : {-0.4f, -0.25f, 0.f, 0.25f, 0.4f})
      for (float y : {0.f, 0.5f}) {
        Vector3 place(inside.Center() + Vector2(x, y) * inside.Size(), 0);
        auto& hits = Engine::RaycastUi(canvas.ToScreen(Object().transform.PointToWorld(place)));
        // What lies below a screen isn't seen anyway.
        if (!hits.empty() && Ref(hits[0].object->template Nearest<Button>())) return true;
      }
    return false;
  }
  /// Begins anew, if it is already seen.
  Task<> Show(std::string text) {
    _shown.Restart();
    auto token = _shown.Token();
    _isBusy = true;
    messageText->SetText(std::move(text));
    Fade(1, 0.1f);
    co_await Delay(2, token);
    Fade(0, 1);
    co_await _fade.WaitForEnd(token);
    _isBusy = false;
  }

 private:
  void Fade(float alpha, float seconds) {
    _fade = Engine::TweenTo(*canvas, &Engine::CanvasGroup::alpha, alpha, seconds);
  }

  Ref<Engine::CanvasGroup> canvas;
  Ref<Engine::Label> messageText;
  FIELDS(canvas, messageText)

  bool _isBusy = false;
  CancellationSource _shown{Token()};
  Engine::OwnedTween _fade{Token()};
};

/// Shows what the player must be told in passing. Not twice side by side, and not when all places are taken.
class Messages final : public Engine::Component {
 private:
  void OnCreate() override {
    OmbKitWrapper::MessageRequested.Subscribe(
        Token(), [this](const std::string& text, const std::string& question) {
          auto place = std::ranges::find_if(
              messages, [&](auto& message) { return message->Says(text) || message->Says(question); });
          for (auto isOver : {&Message::IsOver<ButtonView>, &Message::IsOver<AdsButton>})
            if (place == messages.end())
              place = std::ranges::find_if(
                  messages, [=](auto& message) { return !message->IsBusy() && !((*message).*isOver)(); });
          if (place != messages.end()) (*place)->Show(text).Forget();
        });
    TellOfSaves(Token()).Forget();
  }

  /// All that the player wins would be gone the next time, and he can do something about it.
  static Task<> TellOfSaves(CancellationToken token) {
    constexpr float first = 10, again = 600;  // seconds: not behind the game's name, nor all the time
    for (;;) {
      co_await Delay(first, token, false);
      if (Engine::WriteFailedFiles()) continue;
      OmbKitWrapper::MessageRequested.Raise(OmbKitWrapper::GetLocalizedString("not_saved"), "");
      co_await Delay(again, token, false);
    }
  }

  std::vector<Ref<Message>> messages;
  FIELDS(messages)
};

static const NamedComponent<Message> message("Message");
static const NamedComponent<Messages> messages("Messages");

}  // namespace Vadirivu::Tornquil::OmbKitWrapping
