#include "services/splitter_loops.h"

#include "shell/core/current_level.h"
#include "shell/core/loops.h"

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// By the level that comes, before it is loaded.
namespace SplitterLevelFlags {
class Processor final : public Splitters::LevelLoopBase<IProcessor> {
  IProcessor& Choose() override {
    return *AB.Get(CurrentLevelFlags(*Data().vodavaVozazu).value_or(Sprackle::LevelFlags::None));
  }
};
static const NamedComponent<Processor> loop("Shell.SplitterLevelFlags");
}  // namespace SplitterLevelFlags

static const NamedComponent<Splitters::RemoteLoop<IProcessor>> remote("Shell.SplitterRemote");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
