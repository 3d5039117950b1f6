#include "engine/core/at_end.h"
#include "engine/core/failure.h"
#include "map/menu.h"
#include "puzzle/hud/hud.h"
#include "services/progress/converter.h"
#include "services/progress/wardrobe.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/ui_settings.h"

// The ways from the map, or from a level that hasn't begun, to everything else.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

using namespace Tornquil::RemoteConfig;

/// When a menu goes away: with the map, at the player's first move, or at the first touch of a prompt.
NAMED_ENUM(MenuEnd, Never, Move, Tap)

struct MenuButton {
  std::string button;       // an element of the HUD
  ID opens;                 // a loop, which ends when its screen is closed; without it there is no button
  bool isForPlay = false;   // its choice is played next; else only a failure ends the menu
  bool comesLater = false;  // another loop shows it
  ToolKit::EventKey event;
  FIELDS(button, opens, isForPlay, comesLater, event)
};

static IAsyncLoop& FindLoop(const ID& id) {
  return SharedData::DI().Resolve<Sprocklet::Game::MainLoop::IProcessor>().GetLoop(id);
}

static bool HasOpenChallenge() {
  return std::ranges::any_of(Puzzle().info->ChallengeIDs(), [](int id) {
    return Saver().Deserialize<int>(SaverKeys::GetChallengeStateKey(id)) != 0;
  });
}

/// What is special about the levels that this place still holds.
static std::vector<LevelIconType> GetLevelIcons(int first, int count, int current) {
  using enum LevelIconType;
  static constexpr std::pair<LevelFlags, LevelIconType> kinds[]{
      {LevelFlags::Gem, Gem},
      {LevelFlags::Long, Long},
      {LevelFlags::ColoredPins, ColoredPins},
      {LevelFlags::ColorZones, ColorZones},
      {LevelFlags::BlackHoles, BlackHole},
      {LevelFlags::Gates, Gates},
      {LevelFlags::Picture, BGPicture},
      {LevelFlags::Majong, Challenge},
      {LevelFlags::BlockedPins, BlockedPins},
  };
  std::vector<LevelIconType> icons;
  for (int level = first; level < first + count; ++level) {
    auto flags = Puzzle().converter->level->ToFlags(level).value_or(LevelFlags::None);
    auto* kind = std::ranges::find_if(kinds, [&](auto& kind) { return Has(flags, kind.first); });
    icons.push_back(level < current || kind == std::end(kinds) ? None : kind->second);
  }
  return icons;
}

class Menu final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    Hud().SpecialEventBtn.Choose();
    ShowInLoop(*Hud().SettingsPanel);  // it stays
    bool isOver = until != MenuEnd::Never && IsLevel(LevelFlags::Tutorial);
    if (isOver) co_return;
    if (until == MenuEnd::Never) {
      ShowInLoop(Counters().GemCounter());  // what comes then needs it, too
    } else if (!isAlone) {
      ShowUntil(Counters().GemCounter(), t);
    }
    if (until == MenuEnd::Tap &&
        PlayedLevel::Current().HasMoved()) {  // nothing to begin, but the purse stays
      if (!isAlone) co_await WaitForLastBand(t);
      co_return;
    }

    CancellationSource open(t);
    if (until != MenuEnd::Never && !isAlone) ShowLevel(t, open.Token());
    for (auto& loop : beside) {
      FindLoop(loop).AsyncRun().Forget();
      open.Token().OnCancel([loop] { FindLoop(loop).Fail(); });
    }
    ServeButtons(open.Token()).Forget();
    co_await WaitForEnd(t);
    if (until == MenuEnd::Never) co_return;
    open.Cancel();
    if (isAlone) co_return;
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
    HideInLoop(*Hud().LevelCounter);
    co_await WaitForLastBand(t);
  }

  Task<> WaitForEnd(CancellationToken t) const {
    if (until == MenuEnd::Tap) {
      CancellationSource prompt(t);
      auto& area = *Hud().firstClickHandler;
      ShowUntil(area, prompt.Token());
      co_await area.AsyncWaitForClick(t);
    } else {
      co_await WaitUntil([this] { return until == MenuEnd::Move && PlayedLevel::Current().HasMoved(); }, t);
    }
  }

  void ShowLevel(const CancellationToken& level, const CancellationToken& menu) const {
    int number = Puzzle().info->CurrentLevelNumber;
    auto& converter = *Puzzle().converter;
    int count = converter.level->ToSettingLength(number),
        index = converter.level->ToSettingAbsoluteProgress(number);
    Hud()
        .GameSettingsBar->SetupCurrentSetting(converter.level->ToSettingEnvironmentID(number))
        .SetupNextSetting(converter.level->ToNextSettingEnvironmentID(number))
        .SetupLevelsCount(count)
        .SetupLevelIcons(GetLevelIcons(number - index, count, number))
        .SetupLevelProgress(index);
    Hud().LevelCounter->SetupValue(number);
    bool isRankShown = Config().PlayerRanks == 1;
    ShowUntil(*Hud().LevelCounter, until == MenuEnd::Tap || isRankShown ? menu : level);
    if (until == MenuEnd::Tap) {
      Hud().Vignette->SetupColor(
          converter.environment->ToVignetteColor(converter.level->ToEnvironmentID(number)));
      ShowUntil(*Hud().Vignette, menu);
      ShowUntil(*Hud().TapToPlay, menu);
    } else {
      ShowUntil(*Hud().GameSettingsBar, menu);
    }
  }

  /// One at a time: two buttons pressed together open only one screen.
  Task<> ServeButtons(CancellationToken t) {
    std::vector<MenuButton> shown;
    std::vector<ToolKit::IAsyncClickable*> views;
    for (auto& button : *buttons) {
      auto* element = Hud().Object().FindDeep(button.button);
      auto* view = element ? element->TryGet<ButtonView>() : nullptr;
      if (!view) LogError("the HUD has no button \"{}\"", button.button);
      if (!view || FindLoop(button.opens).GetID() != button.opens) continue;
      shown.push_back(button);
      views.push_back(view);
      if (CanShow(button)) ShowUntilCovered(*view, t);
    }
    if (shown.empty()) co_return;
    if (Config().IsShopButtonGlow()) Hud().ShopBtn->Glow().ShowImmediately();
    auto refreshDot = [] {
      SetShowInLoop(*Hud().ShopBtn->RedDot,
                    Vadirivu::UI::UISettings::I().HasSkinToGet(Config().ShopVersion, false));
    };
    refreshDot();
    // Also in a shop that has opened by itself.
    Wardrobe::SkinWorn.Subscribe(t, [refreshDot](auto, int) { refreshDot(); });

    if (opensShop && Sprocklet::Game::AsyncLoop::IsShopDue())
      for (auto& button : shown)
        if (button.opens == ID("Shop")) co_await Open(button, t);
    for (;;) {
      auto& pressed = shown[static_cast<std::size_t>(co_await UIHelper::AsyncWaitForClick(t, views))];
      if (InputBlock::IsAny()) continue;  // another finger was first
      if (pressed.event.key != ID()) OmbKitWrapper::TrackEvent(pressed.event);
      co_await Open(pressed, t);
    }
  }

  bool CanShow(const MenuButton& button) const {
    static const ID album("Album"), quests("Quests"), challenges("Challenges");
    auto& config = RemoteConfig::GetConfig<LevelConfig>();
    if (button.comesLater) return false;
    if (button.opens == album) return until != MenuEnd::Tap && config.JigsawVersion == 1;
    if (button.opens == quests) return config.QuestScreenVersion == 1 || config.QuestScreenVersion == 2;
    if (button.opens != challenges) return true;
    bool isOpen = HasOpenChallenge();
    Hud().ChallengeBtn->SetInteractable(isOpen);
    return isOpen || until == MenuEnd::Tap || Config().MainMenuV1ChallengesBtnVersion != 0;
  }

  /// Blocks touches on everything below until its screen is closed. Ends with the menu.
  Task<> Open(MenuButton button, CancellationToken t) {
    InputBlock block;
    Ref screen = FindLoop(button.opens);
    Engine::AtEnd forget([&t, id = t.OnCancel([screen] { screen->Fail(); })] { t.Forget(id); });
    auto result = LoopResult::Exception;
    try {
      result = co_await screen->AsyncRun();
    } catch (const Engine::Cancelled&) {
    } catch (...) {
      LogError("the screen {} was stopped by an error: {}", button.opens.Name(), Engine::CaughtFailure());
    }
    t.ThrowIfCancelled();
    if (result != (button.isForPlay ? LoopResult::Success : LoopResult::Failed)) co_return;
    if (button.isForPlay) {
      ShowUntil(*Counters().splashView, InternalToken());
      co_await Counters().splashView->Show().WaitForEnd(t);
    }
    Fail();
  }

  Asset<std::vector<MenuButton>> buttons;
  std::vector<ID> beside;  // loops that come and go with the menu
  MenuEnd until = MenuEnd::Never;
  bool opensShop = false;  // by itself, when it is time for it
  bool isAlone = false;    // others show the level's number and the purse
  FIELDS(buttons, beside, until, opensShop, isAlone)
};
static const NamedComponent<Menu> menu("Map.Buttons");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
