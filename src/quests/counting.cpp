#include "puzzle/hud/hud.h"
#include "quests/board.h"
#include "services/progress/won_level.h"

// Tasks count what is played.

namespace Vadirivu::Quests {

/// Beside a board: the bands that were let fly.
class CountBands final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& level = VodavaVozazu::Board();
    if (!VodavaVozazu::LevelExtensions::AnyEmptyRubber(level)) Board::Get().BeginAttempt();
    for (auto& rubber : level.rubbers)
      rubber->provider->Collected.Subscribe(t, [rubber](auto, int count, auto) {
        if (count > 0)
          Board::Get().Count(QuestKind::Bands, 1, CollectionType(rubber->view->collection->GetID()));
      });
    co_await VodavaVozazu::WaitForLastBand(t);
    Board::Get().EndAttempt();
  }
};
static const NamedComponent<CountBands> countBands("Quests.CountBands");

/// After a level: once, even if the program ended while the level was being rewarded.
class CountLevel final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    if (!WonLevel::Take("Quests")) co_return;
    auto& board = Board::Get();
    if (PlayerProgress().IsChallengeOpened()) board.Count(QuestKind::Challenges);
    board.Count(QuestKind::Levels);
    co_return;
  }
};
static const NamedComponent<CountLevel> countLevel("Quests.CountLevel");

}  // namespace Vadirivu::Quests
