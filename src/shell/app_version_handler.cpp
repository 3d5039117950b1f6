#include "shell/app_version_handler.h"

#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::AppVersionHandler::Default {

using Engine::Application, Engine::Preferences;

/// Both answers come from the data of the last launch, so they are read before anything is written. Which version and
/// build this is, is saved together with what it changes: a start that is killed before comes again as a new one.
class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    auto& stored = Preferences::Get();
    bool isFirst = !stored.Has(SaverKeys::AppVersionKey);
    _isNewBuild = isFirst || stored.Text(SaverKeys::BuildGuidKey) != Application::buildId;
    _isNewVersion = isFirst || stored.Text(SaverKeys::AppVersionKey) != Application::version;
    stored.Set(SaverKeys::NewBuild, static_cast<int>(_isNewBuild));
    stored.Set(SaverKeys::NewVersion, static_cast<int>(_isNewVersion));
    stored.Save();
  }

  void ProcessRemoteConfig() override {
    Preferences::Get().Set(SaverKeys::AppVersionKey, Application::version);
    if (_isNewVersion) Tornquil::RemoteConfig::RemoteConfig::ResetConfigs();
  }

  void ProcessGameplayData(ToolKit::ISaver& saver) override {
    Preferences::Get().Set(SaverKeys::BuildGuidKey, Application::buildId);
    if (!_isNewBuild) return;
    if (!WonLevel::IsPending()) DropLevel(saver);
    for (int id = 0; saver.Has<int>(SaverKeys::GetLoopSequenceIndexKey(id)); ++id)
      saver.Clear<int>(SaverKeys::GetLoopSequenceIndexKey(id));
    saver.Save();
  }

  /// Its board may be another one now, and has all gems again that were taken from it. It may have no place for a key or
  /// a piece of a picture, so the player keeps his, and finds none there. A won one stays: what comes behind it goes on.
  static void DropLevel(ToolKit::ISaver& saver) {
    if (saver.Has<std::string>(SaverKeys::PuzzleGameplayState)) {
      Purse::Book(Currency::Gems, -saver.Deserialize(SaverKeys::CollectedGems, 0));
      int level = saver.Deserialize(SaverKeys::CurrentPuzzleLevelNumber, 0);
      if (saver.Has<int>(SaverKeys::KeysBeforeLevel)) saver.Serialize(level, SaverKeys::LevelWithoutKeys);
      if (!saver.Deserialize<std::string>(SaverKeys::LastUnlockedPartKey).empty())
        saver.Serialize(level, SaverKeys::LevelWithoutPieces);
    }
    for (auto key : {SaverKeys::CollectedGems, SaverKeys::KeysBeforeLevel}) saver.Clear<int>(key);
    saver.Clear<std::string>(SaverKeys::PuzzleGameplayState);
  }

  bool _isNewBuild = false, _isNewVersion = false;
};

static const NamedComponent<Processor> handler("Shell.AppVersionHandler");

}  // namespace Vadirivu::Sprocklet::AppVersionHandler::Default
