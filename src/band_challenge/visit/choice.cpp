#include "band_challenge/visit/request.h"
#include "puzzle/level/game.h"
#include "services/progress/game_data.h"
#include "services/variants/splitter_loops.h"
#include "shell/loops.h"

namespace Vadirivu::RubberChallenge::Visit {

/// The flags of the level before the visit decide its kind.
class ByLevel final : public Splitters::LevelLoopBase<Sprocklet::Game::AsyncLoop::IProcessor> {
  Sprocklet::Game::AsyncLoop::IProcessor& Choose() override {
    return *AB.Get(requested.value_or(VodavaVozazu::GameData::LevelFlags));
  }
};
static const NamedComponent<ByLevel> byLevel("BandChallenge.Visit");

/// One loop in the puzzle's challenges, and another one in its levels.
class ByChallenge final : public Splitters::QuestionLoopBase<Sprocklet::Game::AsyncLoop::IProcessor> {
  bool IsSpecial() const override { return VodavaVozazu::Puzzle().info->IsChallengeOpened(); }
};
static const NamedComponent<ByChallenge> byChallenge("BandChallenge.SplitterPuzzle");

}  // namespace Vadirivu::RubberChallenge::Visit
