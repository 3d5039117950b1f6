/*
 * Turns the course of a level into tracking calls, through loops that are registered by name and
 * run on their own. The start loops and the reset loop share saved flags: a start is reported only
 * while its flag is clear, and the reset clears it once the level is solved or the loop fails. The
 * other loops save nothing. They wait for the state of the played level or listen to the
 * connectors of the pins, and take level numbers and touch counts from the puzzle.
 */
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/played_level.h"

// Reports each level to the publisher, be it a board or zips.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

using Sprocklet::PlayedLevel;

static void SetStarted(bool isStarted, SaverKeys::Key key = SaverKeys::LevelStartedTracked) {
  Saver().Serialize(isStarted, key);
}
static bool IsStarted(SaverKeys::Key key = SaverKeys::LevelStartedTracked) {
  return Saver().Deserialize<bool>(key);
}

/// Once for each attempt, also when the game is closed in between, even behind the win.
class LevelStarted final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    // The flag alone isn't enough: the win clears it, so a run that begins on a solved level would
    // report a new start.
    if (IsStarted() || PlayedLevel::Current().IsSolved()) co_return;
    SetStarted(true);
    int level = Puzzle().info->CurrentLevelNumber;
    OmbKitWrapper::TrackStartLevel(level, -1);
    OmbKitWrapper::TrackLevelStep(level, event);
  }
  ToolKit::EventKey event;
  FIELDS(event)
};
static const NamedComponent<LevelStarted> levelStarted("Puzzle.TrackStart");

/// The same for levels of challenges and special events.
class ChallengeStarted final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    if (IsStarted(SaverKeys::ChallengeStartedTracked)) co_return;
    SetStarted(true, SaverKeys::ChallengeStartedTracked);
    auto& info = *Puzzle().info;
    OmbKitWrapper::TrackEvent(event, info.ChallengeID, info.ChallengeNumber);
  }
  ToolKit::EventKey event;
  FIELDS(event)
};
static const NamedComponent<ChallengeStarted> challengeStarted("Puzzle.TrackChallengeStart");

/// The attempt ends with the win, or when it is given up.
class LevelStartedReset final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
    SetStarted(false, Key());
  }
  // A failed attempt clears the flag too, so the next run reports a start again.
  void OnFail() override { SetStarted(false, Key()); }
  SaverKeys::Key Key() const {
    return ofChallenge ? SaverKeys::ChallengeStartedTracked : SaverKeys::LevelStartedTracked;
  }
  // Picks the flag to clear. It has to match the start loop used with it, or that loop stays
  // silent after its first report.
  bool ofChallenge = false;
  FIELDS(ofChallenge)
};
static const NamedComponent<LevelStartedReset> levelStartedReset("Puzzle.TrackEnd");

class FirstTap final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (PlayedLevel::Current().IsSolved()) co_return;  // the game was closed behind the win
    co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
    auto& info = *Puzzle().info;
    if (info.IsChallengeOpened()) {
      OmbKitWrapper::TrackEvent(challengeEvent, info.ChallengeID, info.ChallengeNumber);
    } else {
      int level = info.CurrentLevelNumber;
      OmbKitWrapper::TrackEvent(event, level);
      OmbKitWrapper::TrackLevelStep(level, event);
    }
  }
  ToolKit::EventKey event, challengeEvent;
  FIELDS(event, challengeEvent)
};
static const NamedComponent<FirstTap> firstTap("Puzzle.TrackFirstMove");

/// A band got caught. On each pin it counts again once the band has been home.
class FailedMove final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    // The set outlives a run. Connectors left in it would keep their next catch from being
    // reported.
    _caught.clear();
    auto& level = Board();
    for (auto& pin : level.pins)
      for (auto& connector : pin->Connectors())
        connector->StateChanged.Subscribe(t, [this, connector](auto...) { OnChanged(*connector); });
    // Ends the run as soon as no animated band is left; until then the subscriptions do the work.
    co_await WaitUntil([&] { return !LevelExtensions::HasActiveAnimatedRubbers(level); }, t);
  }

  void OnChanged(const Pin::Connector::IProcessor& connector) {
    using Pin::Connector::ConnectionState;
    if (Puzzle().info->IsChallengeOpened() || SharedData::IsFirstLoop) return;
    // A connector may be on its pin while its point is still animated. That isn't home yet, so the
    // connector stays in the set.
    if (connector.State() == ConnectionState::OnPin && !connector.point->Has(Rubber::Point::Flags::Animated))
      _caught.erase(&connector);
    // The insert succeeds only for a connector that isn't in the set. Stuck, stuck again, home,
    // stuck gives two reports: the second catch is skipped, the third follows the erase.
    if (connector.State() == ConnectionState::Stuck && _caught.insert(&connector).second)
      OmbKitWrapper::TrackLoseLevel(Puzzle().info->CurrentLevelNumber, -1, 0);
  }

  std::set<const Pin::Connector::IProcessor*> _caught;
};
static const NamedComponent<FailedMove> failedMove("Puzzle.TrackFailedMoves");

/// Reports, once the level is won, how often the player has touched the screen.
class ActionCounts final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    // A run that begins on a solved level would pass the wait below at once and report counts for
    // a win that isn't its own.
    if (PlayedLevel::Current().IsSolved()) co_return;
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
    using ToolKit::InputActionType;
    auto count = [](InputLayer layer, InputActionType type) {
      return Puzzle().gameplay->input->GetActionsCount(static_cast<int>(layer), type);
    };
    int done = count(InputLayer::Pin, InputActionType::Success),
        failed = count(InputLayer::Pin, InputActionType::Failed);
    // The share of successful pin touches as text with two decimals: 3 done and 1 failed give
    // "75.00". With no touches the divisor is raised to 1, so the result is "0.00" and not a
    // division by zero.
    auto percentage = fmt::format(
        "{:.2f}", 100.f * static_cast<float>(done) / static_cast<float>(std::max(done + failed, 1)));
    int zooms = count(InputLayer::CameraZoom, InputActionType::Success),
        moves = count(InputLayer::CameraScroll, InputActionType::Success);
    auto& info = *Puzzle().info;
    bool isBig = Has(GameData::LevelFlags, Sprackle::LevelFlags::Big);
    int level = info.CurrentLevelNumber, challenge = info.ChallengeID, number = info.ChallengeNumber;
    if (info.IsChallengeOpened()) {
      OmbKitWrapper::TrackChallengeActions(challenge, number, done + failed, done, failed, percentage);
      // Zooms and scrolls are reported for big levels only; the pin counts above go out for others
      // as well.
      if (!isBig) co_return;
      OmbKitWrapper::TrackEvent(challengeZooms, challenge, number, zooms);
      OmbKitWrapper::TrackEvent(challengeMoves, challenge, number, moves);
    } else {
      OmbKitWrapper::TrackLevelActions(level, done + failed, done, failed, percentage);
      if (!isBig) co_return;
      OmbKitWrapper::TrackEvent(zoomEvent, level, zooms);
      OmbKitWrapper::TrackEvent(moveEvent, level, moves);
    }
  }
  ToolKit::EventKey zoomEvent, moveEvent, challengeZooms, challengeMoves;
  FIELDS(zoomEvent, moveEvent, challengeZooms, challengeMoves)
};
static const NamedComponent<ActionCounts> actionCounts("Puzzle.TrackActions");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
