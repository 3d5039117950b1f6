#include "services/ab_splitter.h"
#include "shell/core/current_level.h"
#include "shell/core/loops.h"

// Loops that stand in a sequence for one of several others.

namespace Vadirivu::Sprocklet::Game::AsyncLoop {

/// Whoever ends this, ends the loop that runs in its place, whatever would be chosen by then.
class SplitterBase : public AsyncLoopProcessorBase<IProcessor> {
 protected:
  virtual IProcessor& Choose() = 0;

 private:
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    _chosen = Choose();
    auto result = co_await _chosen->AsyncRun();
    _chosen = {};
    co_return result;
  }
  void OnFail() override { _chosen->Fail(); }
  void OnCancel() override { _chosen->Cancel(); }

  Ref<IProcessor> _chosen;
};

/// By what the current level has.
namespace SplitterLevelFlags {
class Processor final : public SplitterBase {
  void OnInit() override { AB.Init(Data()); }
  IProcessor& Choose() override {
    return *AB.Get(CurrentLevelFlags(*Data().vodavaVozazu).value_or(Sprackle::LevelFlags::None));
  }
  Splitters::LevelFlagsSplitter<Ref<IProcessor>> AB;
  FIELDS(AB)
};
static const NamedComponent<Processor> loop("Shell.SplitterLevelFlags");
}  // namespace SplitterLevelFlags

/// By the player's variant of an A/B key.
namespace SplitterRemote {
class Processor final : public SplitterBase {
  void OnInit() override { AB.Init(Data()); }
  IProcessor& Choose() override { return *AB.Get(); }
  ABSplitter<Ref<IProcessor>> AB;
  FIELDS(AB)
};
static const NamedComponent<Processor> loop("Shell.SplitterRemote");
}  // namespace SplitterRemote

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop
