#include "services/variants/splitter_loops.h"

#include "services/progress/converter.h"
#include "shell/loops.h"

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// By the level that comes, before it is loaded.
namespace SplitterLevelFlags {
class Processor final : public Splitters::LevelLoopBase<IProcessor> {
  IProcessor& Choose() override { return *AB.Get(CurrentLevelFlags().value_or(Sprackle::LevelFlags::None)); }
};
static const NamedComponent<Processor> loop("Shell.SplitterLevelFlags");
}  // namespace SplitterLevelFlags

/// By the player's variant.
static const NamedComponent<Splitters::RemoteLoop<IProcessor>> remote("Shell.SplitterRemote");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
