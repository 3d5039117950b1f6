/*
 * Keeps the display over the board in step with the level that is played. Begin clears what the
 * level before has left, shows what suits a level of a row or an ordinary one, and starts a task
 * that takes a star for each newly caught band. ShowOnlyGems and ShowAgain work as a pair: the
 * first notes in _hidden what was visible, the second brings it back and starts the star task
 * anew. That task and the delayed title hang on _counting. The gem counter runs apart from all
 * this, by comparing itself with the purse in each frame.
 */
#include "older/screens/hud.h"

#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "older/level/level.h"
#include "older/screens/screens.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "shell/played_level.h"
#include "ui/widgets/ui_settings.h"

namespace Vadirivu::Older {

void HUDScreen::OnInit() {
  GameHUD::OnInit();
  gems->SetupMax(-1);
  // Without what is still flying to them.
  Engine::EachFrame(Phase::PostLateUpdate, Token(), [this] {
    // The exchange stores the new amount first, so CountTo gets the old one as its argument and
    // finds its goal in _gems.
    if (int shown = Purse::Shown(Currency::Gems); shown != _gems) CountTo(std::exchange(_gems, shown));
    if (int shown = Purse::Shown(Currency::Keys); keys->Value() != shown) keys->SetupStart(shown);
  });
  GameSettingsBar->ShowEnded.Subscribe(Token(), [this] {
    auto sticks = GameSettingsBar->Object().All<CounterStick>();
    if (_current < sticks.size()) sticks[_current]->CurrentLevelTypeAnimate();
  });
}

/// Many at once are counted up.
void HUDScreen::CountTo(int before) {
  // 10 gems more take 0.4 seconds; from 38 on it stays at 1.5.
  float seconds = std::min(0.04f * static_cast<float>(std::abs(_gems - before)), 1.5f);
  // Starts at what the counter displays, not at `before`, so a count that was broken off goes on
  // from where it stood.
  _count =
      Engine::TweenFrom(static_cast<float>(gems->Value()), static_cast<float>(_gems), seconds,
                        [this](float now) { gems->SetupStartImmediately(static_cast<int>(std::round(now))); })
          .SetEase(Engine::Ease::InOutSine)
          .OnComplete([this] { gems->SetupStart(_gems); });  // it swells
}

void HUDScreen::Begin(Level& level) {
  _level = level;
  auto& game = Game::Get();
  auto* played = game.Rows().Current();
  int number = level.Number();
  titleText->SetText(played        ? OmbKitWrapper::GetLocalizedString(played->Entry().title)
                     : number == 0 ? OmbKitWrapper::GetLocalizedString("older_tutorial")
                                   : OmbKitWrapper::GetLocalizedString("older_level", number));
  // Must come before the restart below, as it cancels _counting; afterwards it would end the star
  // task and the title's delay at once.
  ShowOnlyGems();
  stars->Begin(level.Stars());
  _counting.Restart();
  CountMistakes(level, _counting.Token()).Forget();
  DelayedShowInLoop(*title, 0.8f, _counting.Token());
  SettingsPanel->Show();

  auto found = game.SpawnTables().KindAt(number);
  if (played) {
    ChallengeBar->SetupLevelsCount(played->Count()).SetupCurrentLevel(played->LevelIndex());
    ChallengeBar->Show();
  } else {
    // CountBands adds this to both of its numbers, so it is read first: with 40 carried and 30
    // bands in the level, the stack begins at 40 of 70.
    _carried = game.Challenge().Progress().Carried();
    CountBands(0, static_cast<int>(level.Board().rubbers.size()));
    stack->Show();
    if (found == SpawnedKind::Key) {
      keys->SetupMax(3).SetupStartImmediately(Purse::Shown(Currency::Keys));
      keys->Show();
    }
    // The level for learning gets neither the level bar nor the buttons that lead away.
    if (number == 0) return;
    ShowLevels(level);
    GameSettingsBar->Show();
    if (found == SpawnedKind::Collectable || CollectionPanel::HasAny()) collection->Show();
    SetShowInLoop(*news, CollectionPanel::HasNews());
  }
  shop->Show();
  if (game.Rows().IsAnyUnlocked()) rows->Show();
}

// A band counts while its provider is locked and its path still has active points, so the number
// can fall again.
static int CountCaught(const Level& level) {
  return static_cast<int>(std::ranges::count_if(level.Board().rubbers, [](auto& band) {
    return band->provider->IsLocked() && band->path->GetActivePointsCount() > 0;
  }));
}
/// Each band that gets caught counts as one.
Task<> HUDScreen::CountMistakes(Ref<Level> level, CancellationToken token) {
  if (level->IsInRow() || level->Number() == 0) co_return;
  int before = CountCaught(*level);  // those cost a star when they got caught
  co_await WaitUntil([] { return Sprocklet::PlayedLevel::Current().HasMoved(); }, token);
  GameSettingsBar->Hide();
  stars->Show();
  for (;; co_await NextFrame(token)) {
    int caught = CountCaught(*level);
    // `before` follows the number down as well: from 2 to 1 and back to 2 costs another star.
    for (; before < caught; ++before) stars->Lose();
    before = caught;
  }
}

void HUDScreen::ShowOnlyGems(bool isImmediate) {
  ShowImmediatelySafe();
  _counting.Cancel();
  _hidden.clear();
  notice->HideImmediatelySafe();
  for (View* view : std::initializer_list<View*>{&*title, &*GameSettingsBar, &*ChallengeBar, &*stack, &*keys,
                                                 &*RestartBtn, &*UndoTurnBtn, &*HintBtn, &*shop, &*collection,
                                                 &*rows, &*stars, &*pointer, &*SettingsPanel}) {
    // What is hidden already isn't noted, or ShowAgain would bring up things that this level never
    // had.
    if (!view->IsVisible()) continue;
    _hidden.emplace_back(*view);
    isImmediate ? view->HideImmediately() : void(view->Hide());
  }
  // Setting _gems here also keeps the check in each frame from seeing a difference and counting up
  // from zero.
  if (!std::exchange(_hasBegun, true)) {  // what he owned before isn't counted up
    _count.Kill();
    gems->SetupStartImmediately(_gems = Purse::Shown(Currency::Gems));
  }
  gems->ShowImmediatelySafe();
}
void HUDScreen::ShowAgain() {
  _counting.Restart();
  CountMistakes(_level, _counting.Token()).Forget();
  title->ShowImmediatelySafe();
  // The list is emptied by this, so a second call has no views left to bring back.
  for (auto& view : std::exchange(_hidden, {})) view->ShowImmediatelySafe();
}

void HUDScreen::ShowLevels(const Level& level) {
  auto& game = Game::Get();
  auto& looks = game.Looks();
  int number = level.Number(), index = looks.IndexInTheme(number), count = looks.CountInTheme(number);
  std::vector<LevelIconType> icons;
  std::vector<std::size_t> passedRows;
  _current = 0;  // also before the first of them
  for (int i = 0; i < count; ++i) {
    // `number - index` is the theme's first level: for level 12 at index 2 the loop starts at 10.
    int each = number - index + i;
    // Before a level that opens a row, there is a stick for that.
    for (auto& entry : game.Levels().challenges) {
      if (entry.unlock != each) continue;
      if (i <= index) passedRows.push_back(icons.size());
      icons.push_back(i > index ? LevelIconType::Challenge : LevelIconType::None);
    }
    // Sticks for rows shift this: if level 11 opens a row in a theme that starts at 10, its own
    // stick is 2, not 1.
    if (i == index) _current = icons.size();
    bool hasGems = Sprackle::Has(game.Levels().At(each).flags, LevelFlags::Gem);
    icons.push_back(hasGems && i > index ? LevelIconType::Gem : LevelIconType::None);
  }
  GameSettingsBar->SetupCurrentSetting(looks.Get(number).environment)
      .SetupNextSetting(looks.Next(number).environment)
      .SetupLevelsCount(static_cast<int>(icons.size()))
      .SetupLevelProgress(static_cast<int>(_current))
      .SetupLevelIcons(icons);
  // It looks done, and one still sees what it was.
  auto sticks = GameSettingsBar->Object().All<CounterStick>();
  // Has to follow the setup, which was given None for these places.
  for (auto place : passedRows)
    if (place < sticks.size())
      sticks[place]->SetLevelTypeIcon(
          UI::UISettings::I().stickData.LevelTypeToSpriteMap.Get(LevelIconType::Challenge));
}

void HUDScreen::HideSideButtons() {
  HideAll(*shop, *collection, *rows, *GameSettingsBar, *SettingsPanel);
}

void HUDScreen::CountBands(int collected, int all) {
  stack->SetupMax(_carried + all).SetupStart(_carried + collected);
}

static const NamedComponent<HUDScreen> hud("Older.HUD");

}  // namespace Vadirivu::Older
