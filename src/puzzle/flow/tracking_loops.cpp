#include "puzzle/level/game.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/played_level.h"

// What the publisher hears of each level, be it a board or zips.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

using Sprocklet::PlayedLevel;

static void SetStarted(bool isStarted) {
  SharedData::DI().TryResolve<Shared::Saver::IProcessor>().Serialize(isStarted,
                                                                     SaverKeys::LevelStartedTracked);
}
/// Only the first two levels are a tutorial.
static void TrackTutorialStep(int level, const std::string& event) {
  if (level == 0 || level == 1)
    OmbKitWrapper::TrackTutorialStep(ToolKit::OmbKitSettings::I().GetLevelKey(level),
                                     fmt::format("Level_{}_{}", level, event));
}

/// Once for each attempt, also when the game is closed in between.
class LevelStarted final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    if (SharedData::DI().TryResolve<Shared::Saver::IProcessor>().Deserialize<bool>(
            SaverKeys::LevelStartedTracked))
      co_return;
    SetStarted(true);
    int level = Puzzle().info->CurrentLevelNumber;
    OmbKitWrapper::TrackStartLevel(level, -1);
    TrackTutorialStep(level, event);
  }
  ToolKit::EventKey event;
  FIELDS(event)
};
static const NamedComponent<LevelStarted> levelStarted("Puzzle.TrackStart");

/// The attempt ends with the win, or when it is given up.
class LevelStartedReset final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
    SetStarted(false);
  }
  void OnFail() override { SetStarted(false); }
};
static const NamedComponent<LevelStartedReset> levelStartedReset("Puzzle.TrackEnd");

class FirstTap final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
    auto& info = *Puzzle().info;
    if (info.IsChallengeOpened()) {
      OmbKitWrapper::TrackEvent(challengeEvent, info.ChallengeID, info.ChallengeNumber);
    } else {
      int level = info.CurrentLevelNumber;
      OmbKitWrapper::TrackEvent(event, level);
      TrackTutorialStep(level, event);
    }
  }
  ToolKit::EventKey event, challengeEvent;
  FIELDS(event, challengeEvent)
};
static const NamedComponent<FirstTap> firstTap("Puzzle.TrackFirstMove");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
