#pragma once

#include "older/data/counters.h"
#include "older/data/levels.h"
#include "older/data/spawns.h"
#include "older/data/themes.h"
#include "older/fade.h"
#include "services/progress/purse.h"
#include "shell/main_loop.h"

// The older game: levels in a fixed order, and a thing that their bands burst. It is a scene of its own, so today's game is
// gone as long as it lasts.
//
//   Game::Get().OpenRow(2);   // the level ends, and a row of majong levels begins

namespace Vadirivu::Older {

class Challenge;
class Level;
class Rows;

/// One visit. Each level is a clone of a template and goes with all that belongs to it.
class Game final : public LoopOf<Sprocklet::Game::MainLoop::IProcessor> {
 public:
  static constexpr bool isNeeded = false;
  Game();
  ~Game() override;
  static Game& Get();

  const LevelList& Levels() const { return _levels; }
  const Themes& Looks() const { return _themes; }
  /// Those of long and big levels.
  const Themes& WideLooks() const { return _wideThemes; }
  const Older::Spawns& SpawnTables() const { return *spawns; }
  Older::Rows& Rows() { return *_rows; }
  Fade& Cover() { return *cover; }

  /// The current one; the missing one between two.
  Older::Level& Level() const;
  Older::Challenge& Challenge() const;
  // Today's screens, until they are closed.
  Task<> OpenShop(CancellationToken token) const { return Visit(shop, std::move(token)); }
  Task<> OpenChests(CancellationToken token) const { return Visit(chests, std::move(token)); }
  Task<> OpenChestRoom(CancellationToken token) const { return Visit(chestRoom, std::move(token)); }
  /// Ends the level, wherever the player is in it; what is saved says which one comes.
  void GoOn() {
    if (_playing) _playing->Cancel();
  }

  FIELDS(levels, themes, wideThemes, spawns, level, rowLevel, challenge, shop, chests, chestRoom, cover)

 private:
  void OnInit() override;
  Task<> Run(AsyncTokenEXT t) override;
  Task<> Visit(Ref<IAsyncLoopProcessor<>> screen, CancellationToken token) const;

  Asset<LevelList> levels;
  Asset<Themes> themes, wideThemes;
  Asset<Older::Spawns> spawns;
  Template<Older::Level> level, rowLevel;
  Ref<Older::Challenge> challenge;
  Ref<IAsyncLoopProcessor<>> shop, chests, chestRoom;
  Ref<Fade> cover;

  std::optional<Purse::Instead> _gems, _keys;  // makes today's screens use the older game's gems and keys
  LevelList _levels;
  Themes _themes, _wideThemes;
  std::unique_ptr<Older::Rows> _rows;
  Ref<Older::Level> _level;
  std::optional<CancellationSource> _playing;
};

}  // namespace Vadirivu::Older
