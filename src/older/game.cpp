/*
 * Prepares a visit and opens today's screens in it. `OnInit` loads the counters, puts them in
 * place of the purse, copies themes and levels from their assets and publishes the instance last.
 */
#include "older/game.h"

#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/music.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu::Older {

static Ref<Game>& Instance() {
  static Ref<Game> game;
  return game;
}
Game& Game::Get() {
  return *Instance();
}
Older::Challenge& Game::Challenge() const {
  return *challenge;
}

Task<> Game::Visit(Ref<IAsyncLoopProcessor<>> screen, CancellationToken token) const {
  cover->Drop();
  screen->Init();
  // `AsyncRun` gets no token, so a cancelled visit has to be passed on to the screen here.
  token.OnCancel([screen] { screen->Cancel(); });
  co_await screen->AsyncRun();
}

// The callbacks hold a reference to the counter, which must outlive `purse`.
static void Replace(std::optional<Purse::Instead>& purse, Currency currency, Counter& counter) {
  purse.emplace(
      currency, [&counter] { return counter.Get(); },
      [&counter](int count) { counter.Set(count), counter.Write(); });
}

void Game::OnInit() {
  Gems().Load();
  Keys().Load();
  Replace(_gems, Currency::Gems, Gems());
  Replace(_keys, Currency::Keys, Keys());
  // `Themes::Init` rewrites the ranges in place, so it works on a copy and leaves the asset as it
  // is.
  _themes = *themes;
  _themes.Init();
  _wideThemes = *wideThemes;
  _wideThemes.Init();
  _levels = *levels;
  auto bands = _levels.Check();
  _rows = std::make_unique<Older::Rows>(_levels);
  TestsConfig::Init();
  Engine::LogInfo("Test params:\nactive_zoom: {}", OmbKit::Get().configNumber("active_zoom").value_or(0));
  StartMusic(Music::Board);
  challenge->Init(std::move(bands), _levels.again);
  Instance() = *this;  // only now it can answer
}

}  // namespace Vadirivu::Older
