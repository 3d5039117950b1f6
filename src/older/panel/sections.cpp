#include "engine/platform/application.h"
#include "older/challenge/challenge.h"
#include "older/data/rows.h"
#include "older/game.h"
#include "services/debug/rows.h"

// What developers see and change in the older game.

namespace Vadirivu::Older {

using Debug::Page;

namespace {

bool IsPlayed() {
  return &Game::Get() != &None<Game>();
}

const Debug::Rows levels("Older game", [](Page& page) {
  if (!IsPlayed()) {
    page.Button("Play the older game", [] { Engine::Application::StartScene("older/game.json", [] { SharedData::DI().Clear(); }); });
    return;
  }
  page.Button("Back to todays game", [] { Game::Leave(); });
  page.Number("Older level", [] { return LevelNumber::Get(); },
              [](double level) {
                if (auto* row = Game::Get().Rows().Current()) row->Stop();
                Game::Get().Challenge().Progress().SetState(ChallengeState::NotStarted);
                LevelNumber::Set(static_cast<int>(level));
                Game::Get().GoOn();
              });
  page.Number("Older gems", [] { return Gems().Get(); }, [](double count) { Gems().Set(static_cast<int>(count)), Gems().Save(); });
  page.Number("Older keys", [] { return Keys().Get(); }, [](double count) { Keys().Set(static_cast<int>(count)), Keys().Save(); });
  page.Choice("Test group of the older game", {"A", "B", "C", "D", "E"}, [] { return static_cast<int>(TestsConfig::Get()); },
              [](int group) { TestsConfig::SetConfig(static_cast<TestType>(group)); });
  page.Switch("Crowd around the challenge", Crowd::IsWanted, Crowd::SetWanted);
  for (auto& row : Game::Get().Rows().all)
    page.Button("Row " + row.Entry().name, [&row] {
      row.Unlock();
      row.Start();
      Game::Get().GoOn();
    });
});

}  // namespace

}  // namespace Vadirivu::Older
