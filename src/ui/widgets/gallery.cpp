/*
 * Opens a screen with the widgets and lets its buttons drive them. GalleryScene sets up the saver,
 * waits a frame, then starts the UI and shows GalleryScreen. While that screen is shown, it
 * compares the HUD's gem counter with the purse's shown amount each frame, so the gems paid by a
 * reward button reach the counter without a direct call. `_shown` bounds this polling: it is
 * restarted before showing and cancelled after hiding.
 */
#include "services/progress/purse.h"
#include "services/progress/rewards.h"
#include "services/saving/saver.h"
#include "ui/views/switch_button.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/progress_bars.h"

namespace Vadirivu {

/// Shows every kind of widget at work.
class GalleryScreen final : public ScreenView {
 public:
  void VisitFields(Engine::FieldVisitor& visitor) {
    ScreenView::VisitFields(visitor);
    visitor.Fields("panel, playButton, closeButton, nextButton, next, bar, switches, buttons, rewards",
                   {panel, playButton, closeButton, nextButton, next, bar, switches, buttons, rewards});
  }

 private:
  void OnInit() override {
    closeButton->OnClickEvent.Subscribe(Token(), [this] { Hide(); });
    nextButton->OnClickEvent.Subscribe(Token(), [this] { next->Show(); });
    // The bar goes on by a quarter per click and wraps after it was full. The divisor lies just
    // above 1, so that 0.75 + 0.25 stays 1 and isn't turned into 0; the next click gives 1.25 -
    // 1.01 = 0.24.
    playButton->OnClickEvent.Subscribe(
        Token(), [this] { bar->SetValue(std::fmod(bar->Value() + 0.25f, 1.01f), 0.6f); });
    // The lambda holds copies of the amount and the reference, as the loop's names are gone when a
    // click comes.
    for (auto& [gems, button] : rewards)
      button->OnClickEvent.Subscribe(Token(), [this, gems = gems, button = button] { Pay(gems, *button); });
  }

  void OnBeforeShow() override {
    auto& counter = Hud().SourceGemCounter();
    // The maximum is lifted first, or later updates would be clamped to the one from data. The
    // start value is set without drawing attention.
    counter.SetupMax(-1).SetupStartImmediately(ShownGems());
    counter.Show();
    ForEachWidget([](View& view) { view.Show(); });
    bar->SetValueFromTo(0, 7 / 12.f, 0.8f, Engine::Ease::OutCubic, 0.2f);
    _shown.Restart();
    Engine::EachFrame(Phase::PostLateUpdate, _shown.Token(), [&counter] {
      // The comparison matters: UpdateV begins the counter's attention anew, which would otherwise
      // happen each frame.
      if (counter.Value() != ShownGems()) counter.UpdateV(ShownGems());
    });
  }
  void OnAfterHide() override {
    _shown.Cancel();
    Hud().GemCounter().Hide();
  }

  /// Each reward once.
  void Pay(int gems, ButtonView& button) {
    // Blocked before it hides, so a second click during the hiding can't pay again. Nothing in
    // this class unblocks it.
    button.SetInteractable(false);
    button.Hide();
    auto& transporter = *Hud().gemsTransporter;
    // The start point is shared by all flights, so it is moved to this button before the gems are
    // added.
    transporter.StartPoint().SetPosition(button.Rect->Center());
    Helpers::RewardsHelper::GemsHelper(transporter, {}).AsyncAddGems(gems, 10, 0.05f, Token()).Forget();
  }

  static HUD& Hud() { return UIMain::Get().GetWindow<HUD>(); }
  static int ShownGems() { return Purse::Shown(Currency::Gems); }

  template <class Call>
  void ForEachWidget(Call call) {
    // The casts give the list a single element type, which the loop needs. `next` is left out,
    // since it is a screen of its own that nextButton opens.
    for (View* view : {&*panel, static_cast<View*>(&*playButton), static_cast<View*>(&*closeButton),
                       static_cast<View*>(&*nextButton), static_cast<View*>(&*bar)})
      call(*view);
    for (auto& button : buttons) call(*button);
    for (auto& button : switches) call(*button);
    for (auto& [gems, button] : rewards) call(*button);
  }

  Ref<View> panel;
  Ref<ButtonView> playButton, closeButton, nextButton;
  Engine::OptionalRef<View> next;  // another screen over this one
  Ref<ImageProgressBar> bar;
  std::vector<Ref<SwitchButton>> switches;
  std::vector<Ref<ButtonView>> buttons;
  ListedDictionary<int, Ref<ButtonView>> rewards;  // by their gems
  CancellationSource _shown{Token()};
};
static const NamedComponent<GalleryScreen> gallery("GalleryScreen");

/// Brings what the gallery needs of the game, and opens it.
class GalleryScene final : public Engine::Component {
  void OnCreate() override {
    // The saver is initialised and registered before Start brings up the UI, so it can already be
    // found by then.
    saver->Init();
    SharedData::DI().Register<Shared::Saver::IProcessor>(*saver);
    SharedData::IsFirstLoop = false;
    Start().Forget();
  }
  Task<> Start() {
    co_await NextFrame(Token());  // the UI below is awake by then
    // The windows are asked for only after this, when the UI is set up.
    ui->Init();
    ui->GetWindow<GalleryScreen>().Show();
  }

 public:
  Ref<UIMain> ui;
  Ref<Shared::Saver::IProcessor> saver;
  FIELDS(ui, saver)
};
static const NamedComponent<GalleryScene> galleryScene("GalleryScene");

}  // namespace Vadirivu
