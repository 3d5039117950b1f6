#include "services/progress/toy_shop.h"

#include "engine/core/at_end.h"
#include "puzzle/hud/hud.h"
#include "services/progress/purse.h"
#include "services/saving/state_save_loader.h"
#include "services/sound/sounds.h"
#include "shell/main_loop.h"
#include "ui/screens/level_screens.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// The way to the toy shop, beside the other buttons of the map. The first time a hand points at it.
class OfferToyShop final : public Loop {
  struct State final : ToolKit::StateBase {
    int LastTimeExitIdlerWithHammersCount = 0;
    int Version() const override { return 0; }
    void OnReset() override { LastTimeExitIdlerWithHammersCount = 0; }
    STATE_FIELDS(LastTimeExitIdlerWithHammersCount)
  };

  void OnInit() override { _saved.LoadState(); }

  Task<> Run(AsyncTokenEXT t) override {
    auto& variants =
        Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::VariantsConfig>();
    if (variants.IdlerVersion < 1 || Shop().GetID() != opens) co_return;
    Button().ShowImmediately();
    t.OnCancel([] { Button().HideImmediately(); });
    bool isNew = Info().CanShowIdlerEnterTutorial();
    bool isOpen = isNew || Saver().Deserialize<int>(SaverKeys::IdlerLoadsCount) > 0;
    Button().SetInteractable(isOpen);
    Hud().IdlerButtonLocked->SetActive(!isOpen);
    Button().SetupSign(isOpen ? "" : fmt::format("{}<sprite=1>", Info().HammersToEnter()));
    if (isNew) Teach(t).Forget();
    Button().OnClickFailEvent.Subscribe(t, [isOpen] {
      if (isOpen) return;
      Sound::PlaySound(SoundType::RubberCollision);
      Button().EnableAttention(1);
    });
    while (isOpen) {
      ShowDot();
      co_await Button().AsyncWaitForClick(t);
      if (InputBlock::IsAny()) continue;  // another finger was first
      _saved.SaveState();
      {
        InputBlock block;
        CancellationSource visit(t);  // when the map goes, so does the shop
        visit.Token().OnCancel([] {
          if (Shop().IsActive()) Shop().Fail();
        });
        co_await Shop().AsyncRun();
      }
      _saved.State.LastTimeExitIdlerWithHammersCount = Purse::Get(Currency::Hammers);
    }
    co_await Forever(t);
  }

  /// He has hammers that he hasn't seen there yet, and can buy something with them.
  void ShowDot() const {
    int hammers = Purse::Get(Currency::Hammers);
    bool isShown = hammers >= 1 && hammers != _saved.State.LastTimeExitIdlerWithHammersCount &&
                   Info().IsCurrentUnlockingBuildingSpawner();
    auto& dot = *Hud().IdlerButtonRedDot;
    isShown ? dot.ShowImmediately() : dot.HideImmediately();
  }

  /// It stands in front of everything, and goes back to its place in the end.
  static auto Lift(SceneObject& object) {
    Ref parent = *object.Parent();
    int place = object.Place();
    object.SetParent(*Hud().Foreground);
    return Engine::AtEnd([lifted = Ref(object), parent, place] {
      if (!lifted || !parent) return;
      lifted->SetParent(*parent);
      lifted->SetPlace(place);
    });
  }

  /// Once the hammers have landed and the map is at rest, everything but the button is dark, until he is there. Whoever has opened something
  /// else, or has just joined a race, isn't led away from it: the next map will do.
  static Task<> Teach(CancellationToken t) {
    int calmFrames = 0;  // a race may open in the first one
    bool isBusy = false;
    co_await WaitUntil(
        [&] {
          isBusy = InputBlock::IsAny();
          bool isCalm = UIMain::Get().GetWindow<LevelMenuScreen>().IsAtRest &&
                        Purse::Shown(Currency::Hammers) == Purse::Get(Currency::Hammers);
          calmFrames = isCalm ? calmFrames + 1 : 0;
          return isBusy || calmFrames > 2;
        },
        t);
    if (isBusy) co_return;
    auto dark = Lift(Hud().backgroundFill->Object()), button = Lift(Button().Object());
    CancellationSource taught(t);
    taught.Token().OnCancel([] { Hud().backgroundFill->HideImmediately(); });
    Hud().backgroundFill->ShowImmediately();
    Hud().backgroundFill->Image().color.a = 0.65f;
    auto& hands = UIMain::Get().GetWindow<TutorialHands>();
    auto place = [] { return TutorialHands::OnScreen(Hud().IdlerButtonTutorialClickPoint->Center()); };
    hands.PointAt(*hands.tinyHandLeft, place, taught.Token());
    co_await WaitUntil([] { return Shop().IsActive(); }, t);
  }

  static IAsyncLoop& Shop() {
    return SharedData::DI().Resolve<Sprocklet::Game::MainLoop::IProcessor>().GetLoop(opens);
  }
  static const Idler::Game::Info::IProcessor& Info() {
    return SharedData::DI().TryResolve<Idler::Game::Info::IProcessor>();
  }
  static ButtonView& Button() { return *Hud().IdlerButton; }

  static inline const ID opens{"ToyShop"};
  Shared::Saver::StateSaveLoader<State> _saved{SaverKeys::IdlerButtonControllerState};
};
static const NamedComponent<OfferToyShop> offerToyShop("Map.ToyShop");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
