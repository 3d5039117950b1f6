#include "puzzle/hud/hud.h"
#include "stage/environment/environment.h"

// The counters beside a level.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

// Data chooses by them: the level's number in words or in boxes, counters in a column or in a row.
static const RemoteInt levelCounterVersion("level_counter_version", 0),
    countersVersion("counters_version", 0);

/// Gems and settings, from the start of a level until its last band has gone.
class ShowPurse final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    ShowUntil(Counters().GemCounter(), t);
    ShowInLoop(*Hud().SettingsPanel);  // it stays
    Hud().SettingsPanel->Shut();
    if (!IsLevel(LevelFlags::Tutorial)) co_await WaitForLastBand(t);
  }
};
static const NamedComponent<ShowPurse> showPurse("Hud.Purse");

/// The number of the level, until it is won. The very first one is only for learning, and has none.
class ShowLevelNumber final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (int level = Puzzle().info->CurrentLevelNumber; level > 0 && !Puzzle().info->IsChallengeOpened()) {
      Hud().LevelCounter.Choose();
      Hud().LevelCounter->SetupValue(level);
      ShowUntil(*Hud().LevelCounter, t);
    }
    if (IsLevel(LevelFlags::Long)) {
      Hud().TopShade->Image().color =
          SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->view->GroundColor();
      ShowUntil(*Hud().TopShade, t);
    }
    auto isSolved = [] { return PlayedLevel::Current().IsSolved(); };
    if (Config().MainMenuVersion == 1) {  // the prompt to begin takes it away
      co_await WaitUntil([&] { return isSolved() || !Hud().LevelCounter->IsVisible(); }, t);
      if (!isSolved()) ShowInLoop(*Hud().LevelCounter);
    }
    co_await WaitUntil(isSolved, t);
    HideInLoop(*Hud().LevelCounter);
    co_await WaitForLastBand(t);
  }
};
static const NamedComponent<ShowLevelNumber> showLevelNumber("Hud.LevelNumber");

/// The parts of a level that is made of several.
class ShowSubLevels final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (GameData::CompositeLevelParts.empty()) co_return;
    auto& counter = *Hud().ComplexSubLevelsCounter;
    auto& part = Puzzle().info->CurrentSubLevelNumber;
    part.Subscribe(t, [&counter](int number) { counter.SetupValue(number); });
    ShowUntil(counter, t);
    counter.SetupMax(static_cast<int>(GameData::CompositeLevelParts.size()));
    counter.SetupValue(part);
    co_await WaitForWin(t);
  }
};
static const NamedComponent<ShowSubLevels> showSubLevels("Hud.SubLevels");

/// Sets whether the counters of the player's currencies stand in a row or in a column. A row leaves room for the level's
/// number only below it.
class ArrangeCounters final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& group = *Counters().countersLayoutGroup;
    group.isVertical = isVertical;
    group.spacing = isVertical ? 36 : 65;
    Hud().LevelCounter.ForEach([this](View& number) {
      number.Rect->SetAnchoredPosition(numberPlace);
      number.Rect->SetSizeDelta({numberWidth, number.Rect->SizeDelta().y});
      // Words find a smaller size by themselves.
      if (number.Object().TryGet<Engine::StackLayout>()) number.InitLocalScale = Vector3(boxScale);
    });
    co_return;
  }
  bool isVertical = false;
  Vector2 numberPlace{0};               // from the middle of the upper edge
  float numberWidth = 0, boxScale = 1;  // in boxes it is drawn smaller
  FIELDS(isVertical, numberPlace, numberWidth, boxScale)
};
static const NamedComponent<ArrangeCounters> arrangeCounters("Hud.ArrangeCounters");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
