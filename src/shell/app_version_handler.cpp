#include "shell/app_version_handler.h"

#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::AppVersionHandler::Default {

using Engine::Application, Engine::Preferences;

/// Both answers come from what the last launch has left, so they are found before anything is written.
class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    auto& stored = Preferences::Get();
    bool isFirst = !stored.Has(SaverKeys::AppVersionKey);
    _isNewBuild = isFirst || stored.Text(SaverKeys::BuildGuidKey) != Application::buildId;
    _isNewVersion = isFirst || stored.Text(SaverKeys::AppVersionKey) != Application::version;
    stored.Set(SaverKeys::NewBuild, static_cast<int>(_isNewBuild));
    stored.Set(SaverKeys::NewVersion, static_cast<int>(_isNewVersion));
    stored.Set(SaverKeys::BuildGuidKey, Application::buildId);
    stored.Set(SaverKeys::AppVersionKey, Application::version);
    stored.Save();
  }

  void ProcessRemoteConfig() override {
    if (_isNewVersion) Tornquil::RemoteConfig::RemoteConfig::ResetConfigs();
  }

  void ProcessGameplayData(ToolKit::ISaver& saver) override {
    if (!_isNewBuild) return;
    for (int id = 0; saver.Has<int>(SaverKeys::GetLoopSequenceIndexKey(id)); ++id)
      saver.Clear<int>(SaverKeys::GetLoopSequenceIndexKey(id));
    saver.Clear<std::string>(SaverKeys::PuzzleGameplayState);
    saver.Save();
  }

  bool _isNewBuild = false, _isNewVersion = false;
};

static const NamedComponent<Processor> handler("Shell.AppVersionHandler");

}  // namespace Vadirivu::Sprocklet::AppVersionHandler::Default
