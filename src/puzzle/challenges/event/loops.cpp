#include "engine/script/script.h"
#include "puzzle/challenges/event/event.h"
#include "puzzle/hud/hud.h"
#include "rewards/open_chest.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "shell/preset.h"
#include "ui/screens/level_screens.h"
#include "ui/views/screen_loop.h"

namespace Vadirivu::VodavaVozazu::SpecialEvent {

using Sprocklet::Game::Bridge::SpecialEvent::V1::SpecialEventState,
    Sprocklet::Game::Bridge::SpecialEvent::V1::State;

static State Load() {
  State event;
  event.Load(Saver());
  return event;
}

/// Its button comes when a level of the given kind was won, and from then on with the menu, until the event
/// is over. The first time the player sees whatever else opens there by itself before.
class Offer final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!Load().isInited)
      co_await WaitUntil([] { return UIMain::Get().GetWindow<LevelMenuScreen>().IsAtRest; }, t);
    if (auto event = Load(); IsOn() && event.canShow && (event.isInited || IsDue()))
      ShowUntil(*Hud().SpecialEventBtn, t);
    co_await Forever(t);
  }
  /// It may have been switched off since: then its screen would have no way out.
  static bool IsOn() {
    using namespace Tornquil::RemoteConfig;
    return RemoteConfig::GetConfig<LevelConfig>().SpecialEvent == 1;
  }
  bool IsDue() const {
    auto won = Puzzle().converter->level->ToFlags(Puzzle().info->LastUnlockedLevelNumber - 1);
    return won && Has(*won, after);
  }
  LevelFlags after = LevelFlags::None;
  FIELDS(after)
};
static const NamedComponent<Offer> offer("SpecialEvent.Offer");

/// Tells when it opens, or lets the player begin. Succeeds when he does; he is too late when the time is
/// over.
class Open final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, SpecialEventScreen> {
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    auto& chest = *Screen().ChestView;
    chest.SetupChest(0);
    ShowAllUntil(ScreenToken(), Screen(), chest, *Screen().backgroundFx);
    chest.EnableAttention(-1);
    ScreenToken().OnCancel([&chest] { chest.DisableAttention(); });
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    auto& screen = Screen();
    bool isClosed = false;
    CancellationSource clicks(ScreenToken());
    for (auto* button : {&*screen.WaitBtn, &*screen.CloseBtn})
      button->OnClickEvent.Subscribe(clicks.Token(), [&] { isClosed = true; });
    bool isBegun = co_await AsyncWaitForClickUnless(
        *screen.StartEventBtn, [&] { return isClosed || !screen.IsVisible(); }, clicks.Token());
    auto event = Load();
    if (!isBegun || event.state != SpecialEventState::Unlocked) co_return LoopResult::Failed;
    event.state = SpecialEventState::Started;
    event.Save(Saver());
    co_return LoopResult::Success;
  }
};
static const NamedComponent<Open> open("SpecialEvent.Open");

/// The chest that it is about: whoever has won it, opens it.
class OpenEventChest final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!WonLevel::Take("EventChest")) co_return;
    Purse::Add(Currency::Gems, gems, income);
    auto& behind = UIMain::Get().GetWindow<SpecialEventScreen>();
    co_await Sprocklet::ShowChest(behind, ChestUtility::ChestType::Violet, {}, gems, t);
  }
  int gems = 100;
  ToolKit::SoftCurrencyKey income;
  FIELDS(gems, income)
};
static const NamedComponent<OpenEventChest> openEventChest("SpecialEvent.OpenChest");

/// After it, levels have their gems and keys again.
class End final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    Puzzle().info->SpecialEventLevelID.Set(-1);
    WonLevel::End();
    Saver().Clear<std::string>(SaverKeys::PuzzleGameplayState);
    auto event = Load();
    event.state = SpecialEventState::Ended;
    event.canShow = false;
    event.Save(Saver());
    co_return;
  }
};
static const NamedComponent<End> end("SpecialEvent.End");

/// Plays its level when it has begun. With `isStarted` false: when it hasn't, on levels of the given kind.
class Begun final : public ModuleProcessorBase<Sprocklet::Game::Preset::IProcessor> {
  bool IsReady() override {
    if (!isStarted && flags != LevelFlags::None &&
        !Has(Sprocklet::CurrentLevelFlags().value_or(LevelFlags::None), flags))
      return false;
    return (Load().state == SpecialEventState::Started) == isStarted;
  }
  /// Which one it is isn't saved.
  void Start() override {
    if (isStarted) Puzzle().info->SpecialEventLevelID.Set(0);
  }
  LevelFlags flags = LevelFlags::CompositeLevel;
  bool isStarted = true;
  FIELDS(flags, isStarted)
};
static const NamedComponent<Begun> begun("Preset.SpecialEvent");

static const Engine::Script::Fact event("event", [] {
  static constexpr const char* states[] = {"shut", "open", "begun", "over"};
  bool isKnown = SharedData::DI().Has<Shared::Saver::IProcessor>();  // not yet in a script's first frame
  return std::string(isKnown ? states[static_cast<int>(Load().state)] : "none");
});

}  // namespace Vadirivu::VodavaVozazu::SpecialEvent
