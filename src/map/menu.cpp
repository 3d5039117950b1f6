#include "map/menu.h"

#include "engine/tween/tween.h"
#include "map/map.h"
#include "map/signs.h"
#include "puzzle/challenges/challenges.h"
#include "services/progress/jigsaws.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"
#include "ui/views/input_manager.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/ui_settings.h"

// What the player does between two levels.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

using LevelMenu::State;

SplashView& LevelMenuLoop::Splash() {
  return *Counters().splashView;
}

bool LevelMenuLoop::IsNew(int level) {
  return !SharedData::IsFirstLoop && level > 1 && PlayerProgress().IsFirstTimeLevelPass() &&
         Saver().Deserialize(SaverKeys::LastAnimatedUnlockedLevel, -1) != level &&
         !Saver().Deserialize(SaverKeys::PassedLevelIsChallenge, false);
}

bool IsShopDue() {
  using namespace Tornquil::RemoteConfig;
  auto& progress = PlayerProgress();
  auto& config = RemoteConfig::GetConfig<UIConfig>();
  return progress.IsFirstTimeLevelPass() &&
         RemoteConfigExtensions::CanDisplay(config.ShowShopPeriods, progress.CurrentLevelNumber) &&
         Vadirivu::UI::UISettings::I().HasSkinToGet(config.ShopVersion);
}
Task<> LevelMenuLoop::OpenShopIfNeeded(int shop, CancellationToken token) {
  int level = PlayerProgress().CurrentLevelNumber;
  if (IsShopDue() && Saver().Deserialize(SaverKeys::ShopOpenedLevel, -1) != level) {
    Saver().Serialize(level, SaverKeys::ShopOpenedLevel);
    Saver().Save();
    InputBlock block;  // what else opens by itself waits
    co_await RunLoop(shop);
  }
  token.ThrowIfCancelled();
}

Task<> LevelMenuLoop::Run(AsyncTokenEXT t) {
  try {
    co_await Play(t);
  } catch (const Engine::Cancelled&) {
    throw;
  } catch (...) {
    Leave();
    throw;
  }
}
Task<> LevelMenuLoop::OnAfterLoop(LoopResult, AsyncTokenEXT) {
  Leave();
  co_return;
}
void LevelMenuLoop::Leave() {
  Close();
  Screen().HideImmediately();
}

/// Waits until the player wants to play.
namespace UILevelMenu {
class Processor final : public ScreenLoopProcessorBase<IProcessor, LevelMenuScreen> {
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    Screen().ShowImmediately();
    ShowInLoop(*Screen().StartLevelBtn);
    ShowInLoop(*Screen().SelectedLevelNumberView);
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    co_await UIHelper::AsyncWaitForClick(t, *Screen().StartLevelBtn);
    Sound::PlaySound(SoundType::LevelStartClick);
    co_return LoopResult::Success;
  }
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    // The rest, like the mist below the counters, stays as long as the map: that may still have to move.
    HideInLoop(*Screen().StartLevelBtn);
  }
};
static const NamedComponent<Processor> loop("Map.Start");
}  // namespace UILevelMenu

/// Without a map: the next level comes at once.
class BasicLevelMenu final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& progress = PlayerProgress();
    progress.CurrentLevelNumber.Set(progress.LastUnlockedLevelNumber);
    co_return;
  }
};
static const NamedComponent<BasicLevelMenu> basic("Map.Menu.V0");

namespace LevelMenuV1 {

struct Settings {
  int cameraBlendId = 0;
  Asset<LevelMenu::SignSettings> signs;
  // Names of loops that run beside the map. The map closes when one of the first two has ended: the player
  // wants to play, or has chosen a challenge.
  ID start, menu;
  ID shop;  // opens by itself before some levels
  FIELDS(cameraBlendId, signs, start, menu, shop)
};

/// Shows the map. If a new level was reached since the last time, the view moves there.
class Processor final : public LevelMenuLoop {
  using Element = LevelMenu::Element::IProcessor;

  void OnInit() override {
    auto& di = SharedData::DI();
    _map = di.TryResolve<LevelMenu::IProcessor>();
    _camera = di.TryResolve<Camera::IProcessor>();
  }

  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    _lastUnlocked = PlayerProgress().LastUnlockedLevelNumber;
    if (_lastUnlocked >= 1) Open();
    co_return;
  }
  void OnDispose() override { _open.Cancel(); }

  void Open() {
    _open.Restart();
    _isOpen = true;
    auto open = _open.Token();
    _map->fabric->AfterCreateElement.Subscribe(open, [open](Element& element) {
      element.Clicked.Subscribe(open, [&element] {
        if (element.State() != State::NonPassed) {
          element.selectParticle->Play();
          Sound::PlaySound(SoundType::Pop);
        }
      });
    });
    _map->progressChanger->Changed.Subscribe(open, [this] { Refresh(); });
    // Bought in the album, it may be the last: then no level holds one any more.
    VodavaVozazu::UI::JigsawCollectionData::PartUnlocked.Subscribe(open, [this] { Refresh(); });
    _map->progressChanger->ProgressChanged.Subscribe(
        open, [this](float progress) { _map->background->SetProgress(progress); });
    _map->background->startProgress = static_cast<float>(_lastUnlocked);
    _map->background->Activate();
    _blendId = _camera->BlendType();
    _camera->SetBlendType(settings->cameraBlendId);
    // A wheel or a finger that still moves the last board would take the camera back there.
    _camera->bounds->Deactivate();
    _map->input->Activate();
  }

  /// What still moves the map ends first, or it would take the camera back from the level.
  void Close() override {
    if (!std::exchange(_isOpen, false)) return;
    Screen().IsAtRest = true;
    _open.Cancel();
    _climb.Kill();
    _map->input->Deactivate();
    _map->input->Reset();
    for (int id : {settings->start, settings->menu, settings->shop}) Find(id).Fail();
    _leaving.reset();
    _camera->SetBlendType(_blendId);
    _map->background->Deactivate();
    _map->Reset();
    HideInLoop(Splash());
  }

  Task<> Play(CancellationToken token) override {
    int level = _lastUnlocked;
    if (level < 1) co_return;
    bool isNew = IsNew(level);
    Screen().SetSelectedLevel(level);
    Screen().IsAtRest = false;
    std::vector<Task<>> ways;
    ways.push_back(WaitForStart());
    if (Find(settings->menu).GetID() != -1) ways.push_back(RunLoop(settings->menu));

    _map->input->DeactivateAllLayers();
    _selected = isNew ? -1 : level;
    _lastUnlocked = isNew ? level - 1 : level;
    _map->progressChanger->SetProgressImmediately(static_cast<float>(_lastUnlocked));
    co_await OpenShopIfNeeded(settings->shop, token);
    if (isNew) {
      // What lies over the map may hide it, also what was opened while it rested.
      do {
        co_await WaitUntil([this] { return _leaving || !InputBlock::IsAny(); }, token);
        co_await Delay(0.6f, token);
      } while (!_leaving && InputBlock::IsAny());
      co_await Unlock(level, token);
    }
    _map->input->ActivateAllLayers();
    Rest(isNew, token).Forget();
    PlayerProgress().CurrentLevelNumber.Set(level);
    Bounce(token).Forget();

    bool hasChallenge = co_await WhenAny(std::move(ways), token) == 1 && PlayerProgress().IsChallengeOpened();
    PlayerProgress().Save();
    Splash().SetBackgroundColor(_camera->main->BackgroundColor());
    co_await Splash().Show().WaitForEnd(token);
    using enum VodavaVozazu::PuzzleChallengeEntryPoint;
    Saver().Serialize(hasChallenge ? Scroll : Popup, SaverKeys::PuzzleChallengeEntryPoint);
    Saver().Serialize(hasChallenge, SaverKeys::PassedLevelIsChallenge);
    Saver().Save();
  }

  /// Who wants to play is on his way: no other button answers, though the map may still have to move.
  Task<> WaitForStart() {
    co_await RunLoop(settings->start);
    if (_isOpen) _leaving.emplace();
  }

  /// The band reaches out to the new level, and the view follows.
  Task<> Unlock(int level, CancellationToken token) {
    auto& step = LevelMenu::FindElementConnectorWithFirstNumber(_map->fabric->ElementConnectors(), level - 1);
    _lastUnlocked = level;
    _waiting = level;
    step.SetState(State::Passed);
    Sound::PlaySound(SoundType::LevelMenuNewLevel);
    _climb = Engine::TweenFrom(_map->progressChanger->CurrentProgress(), static_cast<float>(level), 0.5f,
                               [this](float progress) { _map->progressChanger->SetProgress(progress); })
                 .SetEase(Engine::Ease::InOutSine);
    // It lights up as the band reaches it, though the map still glides: who presses on has seen it.
    co_await Delay(0.35f, token);
    _waiting = -1;
    _selected = level;
    auto& element = LevelMenu::FindElementWithNumber(_map->fabric->Elements(), level);
    element.SetState(State::Current);
    element.bounce->Play();
    Saver().Serialize(level, SaverKeys::LastAnimatedUnlockedLevel);
    co_await WaitUntil([&] { return !_climb.IsPlaying() && !step.IsSwitchingState(); }, token);
    co_await Delay(0.1f, token);
  }

  /// What opens by itself lets the player see first how the new level lights up.
  static Task<> Rest(bool isNew, CancellationToken token) {
    if (isNew) co_await Delay(0.8f, token);
    Screen().IsAtRest = true;
  }

  /// Draws attention to the level that is played next. Each second hop sets off the button that leads there.
  Task<> Bounce(CancellationToken token) {
    for (bool isSecond = false;; isSecond = !isSecond) {
      co_await Delay(2, token);
      Ref<Element> selected;
      if (LevelMenu::TryFindElementWithNumber(_map->fabric->Elements(), _selected, selected))
        selected->bounce->Play();
      if (!isSecond) continue;
      co_await Delay(0.35f, token);
      if (!_leaving) Screen().StartLevelBtn->EnableAttention(1);
    }
  }

  /// Other levels are there.
  void Refresh() {
    for (auto& element : _map->fabric->Elements()) {
      auto state = StateOf(element->Number());
      element->SetStateImmediately(state);
      ShowSigns(*element, SignsOf(element->Number(), *settings->signs, state == State::Passed));
    }
    for (auto& connector : _map->fabric->ElementConnectors())
      connector->SetStateImmediately(connector->FirstNumber() < _lastUnlocked ? State::Passed
                                                                              : State::NonPassed);
  }
  State StateOf(int level) const {
    if (level > _lastUnlocked || level == _waiting) return State::NonPassed;
    return level == _selected ? State::Current : State::Passed;
  }
  static void ShowSigns(const Element& element, const LevelMenu::LevelSigns& signs) {
    auto show = [](auto& slots, auto& ids) {
      for (std::size_t i = 0; i < slots.size(); ++i) slots[i]->SetSkin(i < ids.size() ? ids[i] : -1);
    };
    show(element.mechanics, signs.mechanics);
    show(element.rewards, signs.rewards);
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<LevelMenu::IProcessor> _map;
  Ref<Camera::IProcessor> _camera;
  CancellationSource _open{Token()};
  bool _isOpen = false;
  std::optional<InputBlock> _leaving;
  int _blendId = -1;
  int _lastUnlocked = 1, _selected = -1;
  int _waiting = -1;  // reached, but not yet to be seen
  Engine::OwnedTween _climb{Token()};
};

static const NamedComponent<Processor> loop("Map.Menu.V1");

}  // namespace LevelMenuV1

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
