#include "older/screens/hud.h"

#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "older/level/level.h"
#include "older/screens/screens.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "shell/played_level.h"

namespace Vadirivu::Older {

void HUDScreen::OnInit() {
  gems->SetupMax(-1);
  // Without the gems that are still flying to it.
  Engine::EachFrame(Phase::PostLateUpdate, Token(), [this] {
    if (int shown = Purse::Shown(Currency::Gems); gems->Value() != shown) gems->UpdateV(shown);
  });
  Keys().Changed.Subscribe(Token(), [this](int, int count) { keys->SetupStart(count); });
}

void HUDScreen::Begin(Level& level) {
  _level = level;
  auto& game = Game::Get();
  auto* played = game.Rows().Current();
  int number = level.Number();
  titleText->SetText(played        ? OmbKitWrapper::GetLocalizedString(played->Entry().title)
                     : number == 0 ? OmbKitWrapper::GetLocalizedString("older_tutorial")
                                   : OmbKitWrapper::GetLocalizedString("older_level", number));
  ShowOnlyGems();
  stars->Begin();
  _counting.Restart();
  CountMistakes(level, _counting.Token()).Forget();
  DelayedShowInLoop(*title, 0.8f, _counting.Token());
  gems->SetupStartImmediately(Purse::Shown(Currency::Gems));
  gems->ShowImmediatelySafe();

  if (played) {
    row->SetupLevelsCount(played->Count()).SetupCurrentLevel(played->LevelIndex());
    row->Show();
    return;
  }
  _carried = game.Challenge().Progress().Carried();
  CountBands(0, static_cast<int>(level.Board().rubbers.size()));
  stack->Show();
  if (game.SpawnTables().KindAt(number) == SpawnedKind::Key) {
    keys->SetupMax(3).SetupStartImmediately(Keys().Get());
    keys->Show();
  }
  if (number == 0) return;
  ShowLevels(level);
  levels->Show();
  ShowSideButtons();
}

/// Each band that gets caught counts as one.
Task<> HUDScreen::CountMistakes(Ref<Level> level, CancellationToken token) {
  if (level->IsInRow() || level->Number() == 0) co_return;
  int before = 0;
  co_await WaitUntil([] { return Sprocklet::PlayedLevel::Current().HasMoved(); }, token);
  levels->Hide();
  stars->Show();
  for (;; co_await NextFrame(token)) {
    int caught = static_cast<int>(std::ranges::count_if(level->Board().rubbers, [](auto& band) {
      return band->provider->IsLocked() && band->path->GetActivePointsCount() > 0;
    }));
    for (; before < caught; ++before) stars->Lose();
    before = caught;
  }
}

void HUDScreen::ShowOnlyGems() {
  ShowImmediatelySafe();
  _counting.Cancel();
  _hidden.clear();
  for (View* view :
       std::initializer_list<View*>{&*title, &*levels, &*row, &*stack, &*keys, &*restart, &*undo, &*shop,
                                    &*collection, &*rows, &*help, &*stars, &*notice, &*pointer}) {
    if (view->IsVisible()) _hidden.emplace_back(*view);
    view->HideImmediatelySafe();
  }
  gems->ShowImmediatelySafe();
}
void HUDScreen::ShowAgain() {
  _counting.Restart();
  CountMistakes(_level, _counting.Token()).Forget();
  title->ShowImmediatelySafe();
  for (auto& view : std::exchange(_hidden, {})) view->ShowImmediatelySafe();
}

void HUDScreen::ShowLevels(const Level& level) {
  auto& game = Game::Get();
  auto& looks = game.Looks();
  int number = level.Number(), index = looks.IndexInTheme(number), count = looks.CountInTheme(number);
  std::vector<LevelIconType> icons;
  int current = 0;
  for (int i = 0; i < count; ++i) {
    int each = number - index + i;
    // Before a level that opens a row, there is a stick for that.
    for (auto& entry : game.Levels().challenges)
      if (entry.unlock == each) icons.push_back(LevelIconType::Challenge);
    if (i == index) current = static_cast<int>(icons.size());
    bool hasGems = Sprackle::Has(game.Levels().At(each).flags, LevelFlags::Gem);
    icons.push_back(hasGems && i > index ? LevelIconType::Gem : LevelIconType::None);
  }
  levels->SetupCurrentSetting(looks.Get(number).environment)
      .SetupNextSetting(looks.Next(number).environment)
      .SetupLevelsCount(static_cast<int>(icons.size()))
      .SetupLevelProgress(current)
      .SetupLevelIcons(icons);
}

void HUDScreen::ShowSideButtons() {
  if (!_level || _level->IsInRow() || _level->Number() == 0) return;
  shop->Show();
  if (Game::Get().SpawnTables().KindAt(_level->Number()) == SpawnedKind::Collectable) collection->Show();
  CollectionPanel::HasNews() ? news->Show() : news->Hide();
  if (Game::Get().Rows().IsAnyUnlocked()) rows->Show();
}
void HUDScreen::HideSideButtons() {
  shop->Hide();
  collection->Hide();
  rows->Hide();
  levels->Hide();
}

void HUDScreen::CountBands(int collected, int all) {
  stack->SetupMax(_carried + all).SetupStart(_carried + collected);
}

static const NamedComponent<HUDScreen> hud("Older.HUD");

}  // namespace Vadirivu::Older
