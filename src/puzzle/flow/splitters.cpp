#include "puzzle/level/game.h"
#include "puzzle/level/game_data.h"
#include "services/splitter_loops.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// By the level that is loaded.
namespace SplitterLevelFlags {
class Processor final : public Splitters::LevelLoopBase<IProcessor> {
  IProcessor& Choose() override { return *AB.Get(GameData::LevelFlags); }
};
static const NamedComponent<Processor> loop("Puzzle.SplitByLevel");
}  // namespace SplitterLevelFlags

static const NamedComponent<Splitters::RemoteLoop<IProcessor>> remote("Puzzle.SplitByVariant");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
