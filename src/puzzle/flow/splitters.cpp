#include "puzzle/level/game.h"
#include "services/progress/game_data.h"
#include "services/variants/splitter_loops.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// By the level that is loaded.
namespace SplitterLevelFlags {
class Processor final : public Splitters::LevelLoopBase<IProcessor> {
  IProcessor& Choose() override { return *AB.Get(GameData::LevelFlags); }
};
static const NamedComponent<Processor> loop("Puzzle.SplitByLevel");
}  // namespace SplitterLevelFlags

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
