/*
 * Connects the shared UI with the older game through two components registered by name. UIData
 * answers each question from the game or its counters and keeps no copy, so screens see the state
 * of that moment; UIBus passes on what the screens want done.
 */
#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "ui/views/game_bus.h"

namespace Vadirivu::Older {

/// What the older game tells any screen of its UI.
class UIData final : public UIDataAccessor {
 public:
  int CurrentLevel() const override { return LevelNumber::Get(); }
  int CurrentChallengeIndex() const override {
    auto& rows = Game::Get().Rows();
    return rows.NumberOf(rows.Current());
  }
  int CurrentLevelInSetting() const override { return Game::Get().Looks().IndexInTheme(LevelNumber::Get()); }
  int LevelsCountInSetting() const override { return Game::Get().Looks().CountInTheme(LevelNumber::Get()); }
  int KeysCount() const override { return Keys().Get(); }
  int GemsCount() const override { return Gems().Get(); }
  // Rests on what is still unsaved and not on a count per level, so saving bears on this number.
  int LevelCollectedGems() const override { return Gems().Unsaved(); }
  int CurrentChallengeRubbers() const override { return Game::Get().Challenge().Progress().OnItem(); }
  int ChallengeRubbersMax() const override { return Game::Get().Challenge().Progress().Need(); }
};
static const NamedComponent<UIData> data("Older.UIData");

/// What it does for them.
class UIBus final : public UIGameBus {
 public:
  void AddGems(int count) override {
    Gems().Add(count);
    // Saved at once, so that gems given by a screen don't wait for a later save.
    Gems().Save();
  }
  void LoadNextLevel() override { Game::Get().GoOn(); }
};
static const NamedComponent<UIBus> bus("Older.UIBus");

}  // namespace Vadirivu::Older
