#include "puzzle/level/game.h"
#include "puzzle/level/game_data.h"
#include "services/ab_splitter.h"

// Loops that stand for one of several.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Remembers whom it has started: by the time that it fails, the choice might be another.
class SplitterBase : public AsyncLoopProcessorBase<IProcessor> {
 protected:
  virtual IProcessor& Choose() = 0;

  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    _chosen = Choose();
    return _chosen->AsyncRun();
  }
  void OnFail() override { _chosen->Fail(); }
  void OnCancel() override { _chosen->Cancel(); }

 private:
  Ref<IProcessor> _chosen;
};

/// By what the level has.
namespace SplitterLevelFlags {

class Processor final : public SplitterBase {
  void OnInit() override { AB.Init(Data()); }
  IProcessor& Choose() override { return *AB.Get(GameData::LevelFlags); }
  Splitters::LevelFlagsSplitter<Ref<IProcessor>> AB;
  FIELDS(AB)
};

static const NamedComponent<Processor> loop("Puzzle.SplitByLevel");

}  // namespace SplitterLevelFlags

/// By the player's variant.
namespace RemoteSplitter {

class Processor final : public SplitterBase {
  void OnInit() override { AB.Init(Data()); }
  IProcessor& Choose() override { return *AB.Get(); }
  ABSplitter<Ref<IProcessor>> AB;
  FIELDS(AB)
};

static const NamedComponent<Processor> loop("Puzzle.SplitByVariant");

}  // namespace RemoteSplitter

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
