#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/played_level.h"
#include "stage/environment/environment.h"

// From the level's number to its reward.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Builds the board and lets the player solve it. This loop fails when the board is lost.
class PuzzleDefault final : public Loop, Sprocklet::PlayedLevel {
  bool IsSolved() const override { return LevelExtensions::IsSolved(Board()); }
  bool HasMoved() const override { return LevelExtensions::AnyActivePoint(Board()); }

  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    SetCurrent();
    int id = FindGameplayID(board);
    auto& loader = *Puzzle().gameplay->loader;
    // The rest of another board would count as won at once, and the player would miss this level.
    if (loader.LoadState() != LoadState::Unloaded) loader.UnloadImmediately();
    co_await AsyncLoadInLoop(loader, id, t);
    SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    Puzzle().gameplay->input->Activate();
  }
  Task<> Run(AsyncTokenEXT t) override {
    co_await t.WaitTask([&] { return WaitForWin(t); });
  }
  Task<> WaitForWin(CancellationToken token) {
    co_await WaitUntil([this] { return IsSolved() && !LevelExtensions::HasActiveAnimatedRubbers(Board()); },
                       token);
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    Puzzle().gameplay->input->Deactivate();
    co_return;
  }

  BoardOf board = BoardOf::Level;
  FIELDS(board)
};

static const NamedComponent<PuzzleDefault> puzzleDefault("Puzzle.Play");

struct Settings {
  ToolKit::EventKey tutorialLevelCompletedEventId;
  ToolKit::SoftCurrencyKey collectGemPerLevelSoftCurrencyId;
  FIELDS(tutorialLevelCompletedEventId, collectGemPerLevelSoftCurrencyId)
};

/// Waits until the level is solved, then tells the publisher and pays.
class PuzzleEndCheckpoint final : public Loop {
  /// Who closed the game behind a win sees its gems fly again: until then no counter shows them, also not that of a gift.
  void OnInit() override {
    if (WonLevel::IsPending()) PayGems();
  }
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return Sprocklet::PlayedLevel::Current().IsSolved(); }, t);
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    if (result != LoopResult::Success) co_return;
    if (!WonLevel::IsPending()) Track();  // else the game was closed behind the win
    PayGems();
  }

  void Track() {
    if (Has(GameData::LevelFlags, LevelFlags::Tutorial)) OmbKit::Get().trackTutorialCompleted();
    int level = Puzzle().info->CurrentLevelNumber;
    OmbKitWrapper::TrackCompleteLevel(level, -1, 0);
    OmbKitWrapper::TrackLevelStep(level, settings->tutorialLevelCompletedEventId);
  }

  /// The gems are booked at once; screens after the level may show them.
  void PayGems() {
    auto& config = Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::LevelConfig>();
    int gems = std::exchange(SharedData::TempGems, 0) + config.GemsPerLevel,
        type = config.EndLevelGemsCollectionType;
    if (type > 1) return WonLevel::Pay(0, "", false);  // such players get none here
    WonLevel::Pay(gems, settings->collectGemPerLevelSoftCurrencyId, type == 1);
  }

  Asset<Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<PuzzleEndCheckpoint> puzzleEndCheckpoint("Puzzle.EndCheckpoint");

/// Lasts only as long as there are bands.
class AwaitBands final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return LevelExtensions::AllRubbersCollected(Board()); }, t);
  }
};

static const NamedComponent<AwaitBands> awaitBands("Puzzle.AwaitBands");

/// Unlocks the next level, unless the one just played was an older one.
class DefaultEnd final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    auto& info = *Puzzle().info;
    if (info.IsFirstTimeLevelPass()) {
      info.LastUnlockedLevelNumber.Set(info.LastUnlockedLevelNumber + 1);
      info.CurrentLevelNumber.Set(info.LastUnlockedLevelNumber);
    }
    WonLevel::End();
    Saver().Clear<std::string>(SaverKeys::PuzzleGameplayState);
    info.Save();
    co_return;
  }
};

static const NamedComponent<DefaultEnd> defaultEnd("Puzzle.End");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
