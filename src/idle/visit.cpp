/*
 * Takes the player from the map into the toy shop and back, and keeps the hammer counter in step
 * with the gem counter outside of it. Stay waits for the splash to cover the screen, lets Enter
 * swap the map for the shop, and waits for the exit button. Enter notes in _before what was
 * visible before it hides or shows it, and OnAfterLoop puts that back. The two classes meet in a
 * static flag, switched off on the way in and on again at the end.
 */
#include "engine/core/failure.h"
#include "idle/shop.h"
#include "services/progress/info.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "shell/loops.h"
#include "stage/camera/camera.h"
#include "stage/light/light.h"
#include "ui/hud/game_hud.h"
#include "ui/screens/level_screens.h"
#include "ui/splash/splash.h"

namespace Vadirivu::Idler {

/// Outside of the shop the hammers are seen whenever the gems are.
class HammersBesideGems final : public ModuleProcessorBase<IModuleProcessor<>> {
  void OnInit() override {
    auto& gems = Counters().GemCounter();
    auto follow = [this](Signal<>& signal, void (*change)(View&)) {
      signal.Subscribe(Token(), [change] {
        if (_isActive) change(Hammers());
      });
    };
    follow(gems.ObserveShow, [](View& hammers) { hammers.Show(); });
    follow(gems.ObserveShowImmediately, [](View& hammers) { hammers.ShowImmediatelySafe(); });
    follow(gems.ObserveHide, [](View& hammers) { hammers.Hide(); });
    follow(gems.ObserveHideImmediately, [](View& hammers) { hammers.HideImmediatelySafe(); });
    using namespace Tornquil::RemoteConfig;
    // The flag is static and would otherwise keep its value from an earlier init.
    _isActive = false;
    if (RemoteConfig::GetConfig<VariantsConfig>().IdlerVersion > 0) Activate();
  }
  static View& Hammers() { return Counters().hammersCounterContainer->Counter(); }
  static inline bool _isActive = false;

 public:
  static void Activate() {
    _isActive = true;
    // Gems that are already visible raise no new signal, so the hammers have to catch up here.
    if (Counters().GemCounter().IsVisible()) Hammers().ShowImmediatelySafe();
  }
  static void Deactivate() { _isActive = false; }
};
static const NamedComponent<HammersBesideGems> hammersBesideGems("Idle.HammersBesideGems");

/// A visit to the toy shop, from the map and back. However it ends, the player finds the map as he left it.
class ToyShopVisit final : public Loop {
  struct Seen {
    View* view;
    bool wasVisible;
  };

  Task<> Run(AsyncTokenEXT t) override {
    try {
      // A cancellation is passed on to the caller, while other errors are logged and turned into a
      // failed loop.
      co_await Stay(t);
    } catch (const Engine::Cancelled&) {
      throw;
    } catch (...) {  // what was changed on the way in, is put back all the same
      LogError("the toy shop closes after an error: {}", Engine::CaughtFailure());
      Fail();
    }
  }

  Task<> Stay(AsyncTokenEXT t) {
    auto& hud = Counters();
    auto& screen = UIMain::Get().GetWindow<IdlerScreen>();
    Info::Get().AddLoad();
    co_await hud.splashView->Show().WaitForEnd(t);
    Enter(hud, screen);
    hud.splashView->Hide();
    co_await UIHelper::AsyncWaitForClick(t, *screen.exitButton);
    screen.exitButton->Hide();
    co_await hud.splashView->Show().WaitForEnd(t);
  }

  void Enter(HUD& hud, IdlerScreen& screen) {
    _start = Engine::FrameLoop::Get().UnscaledNow();
    auto& progress = PlayerProgress();
    OmbKitWrapper::TrackEvent(opened, progress.CurrentLevelNumber);
    auto &dollars = hud.dollarsCounterContainer->Counter(), &hammers = hud.hammersCounterContainer->Counter();
    // Has to come before the gem counter is hidden, or that signal would hide the hammers too.
    // Visibility is noted before the first change, so that _before holds the state of the map.
    HammersBesideGems::Deactivate();
    for (auto* view : {&dollars, &hammers, &hud.GemCounter()}) _before.push_back({view, view->IsVisible()});
    hud.GemCounter().HideImmediately();
    for (View* map : std::initializer_list<View*>{&Hud(), &UIMain::Get().GetWindow<LevelMenuScreen>()}) {
      _before.push_back({map, map->IsVisible()});
      map->HideImmediately();
    }
    dollars.ShowImmediatelySafe();
    hammers.ShowImmediatelySafe();
    MainCamera().Deactivate();
    SharedData::DI().Resolve<Shared::Light::IProcessor>().Deactivate();
    Sound::Switch(SoundType::BackgroundMusic, music);
    _world = scene.Clone(Object());
    _world->Get<Shop>().Init();
    screen.ShowImmediatelySafe();
    screen.exitButton->ShowImmediatelySafe();
    TrackUnlocks(_world->Get<Shop>());
  }

  // Reports the place in the unlock queue, counted from 1, and not the id: in a queue of 12, 5, 9
  // the building 5 reports 2. Called after the shop's Init, so unlocks raised during Init are not
  // tracked.
  void TrackUnlocks(const Shop& shop) {
    int place = 0;
    for (int id : shop.Numbers().dataContainer.GetBuildingsUnlockQueue()) {
      ++place;
      shop.Find(id).Unlocked.Subscribe(CancellationToken(),
                                       [this, place] { OmbKitWrapper::TrackEvent(buildingUnlocked, place); });
    }
  }

  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    auto& hud = Counters();
    // Empty when the visit ended before the scene was cloned; then there is no shop to close and
    // no duration to report.
    if (_world) {
      if (auto* shop = _world->TryGet<Shop>()) shop->Close();
      _world->Destroy();
      _world = {};
      Sound::Switch(SoundType::BackgroundMusic, musicOutside);
      // Whole seconds, cut and not rounded: 95.8 is reported as 95.
      OmbKitWrapper::TrackEvent(closed, static_cast<int>(Engine::FrameLoop::Get().UnscaledNow() - _start));
    }
    auto& screen = UIMain::Get().GetWindow<IdlerScreen>();
    screen.exitButton->HideImmediatelySafe();
    screen.HideImmediatelySafe();
    // Enter fills this list before it touches camera and light, so a visit cancelled during the
    // first splash leaves both alone.
    if (!_before.empty()) {
      MainCamera().Activate();
      SharedData::DI().Resolve<Shared::Light::IProcessor>().Activate();
    }
    // Taking the list out leaves it empty for the next visit, which would otherwise add to old
    // entries.
    for (auto& [view, wasVisible] : std::exchange(_before, {}))
      wasVisible ? view->ShowImmediatelySafe() : view->HideImmediatelySafe();
    // Comes after the counters are put back, so that the gem signals raised there don't move the
    // hammers. Activate then shows the hammers if the gems are visible.
    HammersBesideGems::Activate();
    hud.splashView->Hide();
    co_return;
  }

  Template<> scene;
  ToolKit::EventKey opened, closed, buildingUnlocked;
  int music = 2, musicOutside = 0;
  FIELDS(scene, opened, closed, buildingUnlocked, music, musicOutside)

  Ref<SceneObject> _world;
  std::vector<Seen> _before;  // counters and screens
  double _start = 0;
};
static const NamedComponent<ToyShopVisit> visit("Idle.Visit");

}  // namespace Vadirivu::Idler
