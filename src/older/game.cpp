#include "older/game.h"

#include "engine/core/at_end.h"
#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/level/level.h"
#include "older/music.h"

namespace Vadirivu::Older {

static Ref<Game>& Instance() {
  static Ref<Game> game;
  return game;
}
Game& Game::Get() {
  return *Instance();
}
Game::Game() = default;
Game::~Game() = default;

Older::Level& Game::Level() const {
  return *_level;
}
Older::Challenge& Game::Challenge() const {
  return *challenge;
}

Task<> Game::OpenShop(CancellationToken token) {
  shop->Init();
  token.OnCancel([loop = shop] { loop->Cancel(); });
  co_await shop->AsyncRun();
}

static void Replace(std::optional<Purse::Instead>& purse, Currency currency, Counter& counter) {
  purse.emplace(
      currency, [&counter] { return counter.Get(); },
      [&counter](int count) { counter.Set(count), counter.Write(); });
}

void Game::OnInit() {
  Instance() = *this;
  Gems().Load();
  Keys().Load();
  Replace(_gems, Currency::Gems, Gems());
  Replace(_keys, Currency::Keys, Keys());
  _themes = *themes;
  _themes.Init();
  _wideThemes = *wideThemes;
  _wideThemes.Init();
  _rows = std::make_unique<Older::Rows>(*levels);
  TestsConfig::Init();
  StartMusic(Music::Board);
  std::vector<int> bands;
  for (auto& entry : levels->sequence) bands.push_back(static_cast<int>(ToRecord(entry).Rubbers.size()));
  challenge->Init(std::move(bands));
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
    if (!row && (row = _rows->TryUnlock(number))) row->Start();
    auto& next = (row ? rowLevel : level).Clone(Object());
    _level = next;
    Engine::AtEnd end([this, level = _level] {  // also when a developer ends this loop
      _level = {};
      if (level) level->Object().Destroy();
    });
    if (auto flags = levels->At(number).flags; !row)
      challenge->BeginLevel(number, Has(flags, LevelFlags::Big) || Has(flags, LevelFlags::Long));
    next.Setup(row ? row->Level() : levels->At(number), number, row != nullptr);
    next.Init();
    SharedData::IsFirstLoop = false;
    co_await NextFrame(t);
    cover->Open();
    _playing.emplace(t);
    try {
      co_await next.Play(_playing->Token());
    } catch (const Engine::Cancelled&) {
      if (t.IsCancelled()) throw;
    }
    co_await cover->Close(_rows->Current() != nullptr, t);
  }
}

static const NamedComponent<Game> game("Older.Game");

}  // namespace Vadirivu::Older
