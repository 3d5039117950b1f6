#include "engine/core/at_end.h"
#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "older/level/level.h"

// One level after the other. Whatever a level needs of the game stands in `game.h`, which knows no level.

namespace Vadirivu::Older {

Game::Game() = default;
Game::~Game() = default;

Older::Level& Game::Level() const {
  return *_level;
}

/// The last level is destroyed before the next one is built, so it can't disturb that.
Task<> Game::Run(AsyncTokenEXT t) {
  cover->Init();
  for (;; co_await NextFrame(t)) {
    Gems().Load();
    Keys().Load();
    Collection::Get().Forget();  // what was found on a board that was given up
    auto* row = _rows->Current();
    int number = LevelNumber::Get();
    // A row that opens with this level is offered at once.
    if (!row && (row = _rows->TryUnlock(number)) && !row->Start()) row = nullptr;
    auto& next = (row ? rowLevel : level).Clone(Object());
    _level = next;
    Engine::AtEnd end([this, level = _level] {  // also when a developer ends this loop
      _level = {};
      if (level) level->Object().Destroy();
    });
    if (auto flags = _levels.At(number).flags; !row)
      challenge->BeginLevel(number, Has(flags, LevelFlags::Big) || Has(flags, LevelFlags::Long));
    next.Setup(row ? row->Level() : _levels.At(number), number, row != nullptr);
    next.Init();
    SharedData::IsFirstLoop = false;
    co_await NextFrame(t);
    _playing.emplace(t);
    try {
      constexpr float screenOut = 0.15f;  // the last screen is still there
      if (cover->Open()) co_await Delay(screenOut, _playing->Token());
      co_await next.Play(_playing->Token());
    } catch (const Engine::Cancelled&) {
      if (t.IsCancelled()) throw;  // its board waits for the player
    }
    Capture::Forget();
    co_await cover->Close(_rows->Current() != nullptr, t);
  }
}

static const NamedComponent<Game> game("Older.Game");

}  // namespace Vadirivu::Older
