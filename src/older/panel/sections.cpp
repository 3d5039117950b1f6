/*
 * Fills the panel with rows that steer the older game and the look of its level. Most jumps change
 * what is saved or which row is current, then call `GoOn`, and `Game::Run` reads both anew when it
 * builds the next level. Away from the older game, the first page offers just the way into it, and
 * the second stays empty.
 */
#include "engine/platform/application.h"
#include "older/challenge/challenge.h"
#include "older/data/options.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"

// Everything that developers can see and change in the older game.

namespace Vadirivu::Older {

using Debug::Page, VodavaVozazu::Rubber::View::Shadow::ShadowType;

namespace {

bool IsPlayed() {
  return &Game::Get() != &None<Game>();
}
void Open(const char* scene) {
  Engine::Application::StartScene(scene, [] { SharedData::DI().Clear(); });
}

/// Ends whatever is being played.
void OpenLevel(int level) {
  // All this has to stand before `GoOn`. A row that is still current would win over the number in
  // `Game::Run`, and a challenge left in `Scroll` or `IsStarted` would make `Level::Play` skip the
  // board.
  if (auto* row = Game::Get().Rows().Current()) row->Stop();
  Game::Get().Challenge().Progress().SetState(ChallengeState::NotStarted);
  LevelNumber::Set(std::max(level, 0));
  Game::Get().GoOn();
}
void OpenNext() {
  auto* row = Game::Get().Rows().Current();
  if (!row) return OpenLevel(LevelNumber::Get() + 1);
  // A row at its first level would otherwise be offered again instead of being played.
  row->Confirm();
  if (row->GoOn()) Game::Get().GoOn();
}
void CloseRow() {
  auto* row = Game::Get().Rows().Current();
  if (!row) return;
  row->Stop();
  Game::Get().GoOn();
}

void AddOption(Page& page, const char* name, const Option& option) {
  page.Switch(name, [&option] { return option.Get(); }, [&option](bool isOn) { option.Set(isOn); });
}

const Debug::Rows levels("Older", [](Page& page) {
  if (!IsPlayed()) return page.Button("Play the older game", [] { Open("older/debug.json"); });
  // The letter is picked by the number of the group: 2 gives C.
  page.Fact(fmt::format("{} {} Version {}", Engine::Application::name, Engine::Application::version,
                        "ABCDE"[static_cast<int>(TestsConfig::Get())]),
            [] { return std::string(); });
  page.Button("Back to today's game", [] { Open("debug/game.json"); });
  page.Button("Kitchen", [] { Open("older/kitchen.json"); });
  page.Button("Previous older level", [] {
    // Levels of a row don't go by the level number, so nothing happens there.
    if (!Game::Get().Rows().Current()) OpenLevel(LevelNumber::Get() - 1);
  });
  page.Button("Next older level", OpenNext);
  page.Button("Close the row", CloseRow);
  page.Button("Lose the level", [] { Game::Get().Level().Lose().Forget(); });
  page.Number("Older level", LevelNumber::Get, [](double level) { OpenLevel(static_cast<int>(level)); });
  page.Number(
      "Carried bands", [] { return Game::Get().Challenge().Progress().Carried(); },
      [](double count) {
        auto& progress = Game::Get().Challenge().Progress();
        // `Carry` takes what is added, not the total: 12 wanted with 5 carried passes 7, and 3
        // wanted passes -2.
        progress.Carry(static_cast<int>(count) - progress.Carried());
        progress.Save();
      });
  page.Choice(
      "Test group of the older game", {"A", "B", "C", "D", "E"},
      [] { return static_cast<int>(TestsConfig::Get()); },
      [](int group) {
        TestsConfig::SetConfig(static_cast<TestType>(group));
        // The scene begins again, so the game is built with the new group.
        Open("older/debug.json");
      });
  page.Button("Forget the test group", [] {
    TestsConfig::ResetConfig();
    Open("older/debug.json");
  });
  AddOption(page, "Skip the challenge", Options::NoChallenge);
  AddOption(page, "Crowd around the challenge", Options::Crowd);
  AddOption(page, "Cracks in caught bands", Options::Cracks);
  AddOption(page, "Free grips", Options::FreeGrips);
  for (auto& row : Game::Get().Rows().all)
    page.Button("Row " + row.Entry().name, [&row] {
      // `Start` makes it the current row, which `Game::Run` then finds.
      row.Unlock();
      row.Start();
      Game::Get().GoOn();
    });
});

// The look of a level

const Debug::Rows looks("Looks", [](Page& page) {
  if (!IsPlayed()) return;
  // Asked for at each use, since every level brings its own looks and the last ones are destroyed
  // with their level.
  auto look = [] { return Game::Get().Level().looks; };
  page.Switch("View without depth", Looks::Is2D, [look](bool is2D) { look()->Set2D(is2D); });
  page.Choice(
      "Shadows of bands", {"Optimised", "Simple", "Off"}, [look] { return look()->shadows; },
      [look](int type) {
        // In the order of the names above. The choice is stored and used as the index at once: 1
        // stores 1 and sets `Real`.
        constexpr ShadowType types[] = {ShadowType::Fake, ShadowType::Real, ShadowType::Off};
        look()->SetShadows(types[look()->shadows = type]);
      });
  page.Switch(
      "Outlines", [look] { return look()->areOutlined; },
      [look](bool are) { look()->SetOutlined(look()->areOutlined = are); });
  page.Switch(
      "Simple bands", [look] { return look()->areSimple; },
      [look](bool are) { look()->SetDetail((look()->areSimple = are) ? 4 : 8); });
  page.Switch("Simple materials", Looks::IsSimple, [look](bool isOn) { look()->SetSimple(isOn); });
  page.Switch("Bands vibrate", Looks::IsVibrating, [look](bool isOn) { look()->SetVibrating(isOn); });
  std::vector<std::string> palettes;
  for (auto& palette : look()->Palettes()) palettes.push_back(palette.type);
  // The place in the list is the distance between two addresses, so `Palette()` has to return an
  // element of that same vector. The names are copied into the row, because the local list is gone
  // when somebody chooses.
  page.Choice(
      "Palette", palettes,
      [look] { return static_cast<int>(&look()->Palette() - look()->Palettes().data()); },
      [look, palettes](int palette) { look()->SetPalette(palettes[static_cast<std::size_t>(palette)]); });
});

}  // namespace

}  // namespace Vadirivu::Older
