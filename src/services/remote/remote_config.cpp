/*
 * Holds the one instance of each group of remote values and takes them through a start of the
 * program. InitConfigs reads every registered value, initializes the sequences, reports mistaken
 * keys and saves the result if nothing was saved before. GetConfig returns the same instances
 * before and after that. ResetConfigs deletes what SaveConfigs stored.
 */
#include "services/remote/remote_config.h"

#include "engine/core/log.h"
#include "services/publisher/omb_kit.h"
#include "services/saving/static_savers.h"

namespace Vadirivu::Tornquil::RemoteConfig {

using Engine::Preferences;

namespace {

constexpr const char* isSavedKey = "REMOTE_CONFIG_DATA_SAVED";
// isSaved is what InitConfigs found; saving or resetting afterwards doesn't change it in this run.
bool isSaved = false, isInit = false, hasSequences = false;

/// Reports misspelt keys, and keys that are built in twice with different values.
void TellMistakes() {
  std::map<std::string_view, Preferences::Value> known;
  for (auto* value : AnyRemoteValue::All()) {
    auto [other, isNew] = known.emplace(value->key, value->BuiltIn());
    if (!isNew && other->second != value->BuiltIn())
      Engine::LogError("the remote value \"{}\" is built in twice, but not alike", value->key);
  }
  for (auto& [key, value] : OmbKit::Get().gameConfig)
    if (!known.contains(key)) Engine::LogError("no feature reads the remote value \"{}\"", key);
}

// Built on the first call, so a static initializer elsewhere that asks early still gets finished
// groups.
auto& Groups() {
  static std::tuple<AdsConfig, UIConfig, RubberChallengeConfig, LevelConfig, ChestRoomRemoteConfig,
                    TripleChestConfig, ChallengesConfig, LevelSettingsConfig, SettingsConfig, RacesConfig,
                    VariantsConfig>
      groups;
  return groups;
}

RemoteSequencesConfig& Sequences() {
  static RemoteSequencesConfig sequences;
  return sequences;
}

}  // namespace

// {7, 0, -2, 9} becomes {7, 9}; {0} becomes empty and gives false.
bool KeepAboveZero(std::vector<int>& numbers) {
  std::erase_if(numbers, [](int number) { return number < 1; });
  return !numbers.empty();
}
bool KeepNames(std::vector<std::string>& names) {
  std::erase(names, "");
  return !names.empty();
}
// 0 and 60 both pass. NaN fails the comparisons and gives false.
bool IsWait(float& seconds) {
  return seconds >= 0 && seconds <= 60;
}

RubberStackVersion LevelConfig::RubberStackVersion() const {
  // Casts a bool, so 0 gives OnLevel and every other number OnRubberChallenge. The namespace is
  // spelled out because the class RemoteConfig hides it here.
  return static_cast<Tornquil::RemoteConfig::RubberStackVersion>(IsRubberStackOnRubberChallenge());
}

EnvironmentPropsVersion LevelConfig::EnvironmentPropsVersion() const {
  using Version = Tornquil::RemoteConfig::EnvironmentPropsVersion;
  // A cast wouldn't do, since the remote numbers don't follow the enum. The built-in 0 and unknown
  // numbers give All.
  switch (_environmentPropsVersion) {
    case 1:
      return Version::None;
    case 2:
      return Version::Up;
    case 3:
      return Version::Bottom;
    default:
      return Version::All;
  }
}

template <class T>
T& RemoteConfig::GetConfig() {
  // Picks by type, so a group can stand in the tuple only once.
  return std::get<T>(Groups());
}
// The linker names the group that is missing here.
template AdsConfig& RemoteConfig::GetConfig();
template UIConfig& RemoteConfig::GetConfig();
template RubberChallengeConfig& RemoteConfig::GetConfig();
template LevelConfig& RemoteConfig::GetConfig();
template ChestRoomRemoteConfig& RemoteConfig::GetConfig();
template TripleChestConfig& RemoteConfig::GetConfig();
template ChallengesConfig& RemoteConfig::GetConfig();
template LevelSettingsConfig& RemoteConfig::GetConfig();
template SettingsConfig& RemoteConfig::GetConfig();
template RacesConfig& RemoteConfig::GetConfig();
template VariantsConfig& RemoteConfig::GetConfig();

/// All values must be registered before the first one is read.
[[maybe_unused]] static auto& groups = Groups();

template <>
RemoteSequencesConfig& RemoteConfig::GetConfig<RemoteSequencesConfig>() {
  // The flag is set before Init runs, so a call from within Init wouldn't start it again.
  if (!std::exchange(hasSequences, true)) Sequences().Init();
  return Sequences();
}

void RemoteConfig::InitConfigs() {
  isSaved = ToolKit::PrefsSaver::Deserialize<bool>(isSavedKey);
  for (auto* value : AnyRemoteValue::All()) value->Read();
  // Init runs here even if an early GetConfig has already run it. The flag stops later calls from
  // running it again.
  hasSequences = true;
  Sequences().Init();
  TellMistakes();
  // Without them the built-in ones count for this time only.
  if (!isSaved && OmbKit::Get().isReady()) SaveConfigs();
  isInit = true;
}

void RemoteConfig::SaveConfigs() {
  for (auto* value : AnyRemoteValue::All())
    if (value->kept != Kept::Never) Preferences::Get().Set(value->key, value->ToStore());
  GetConfig<RemoteSequencesConfig>().Save();
  ToolKit::PrefsSaver::Serialize(true, isSavedKey);
  Preferences::Get().Save();
}

void RemoteConfig::ResetConfigs() {
  for (auto* value : AnyRemoteValue::All())
    if (value->kept != Kept::Never) Preferences::Get().Delete(value->key);
  // Goes around GetConfig, which could first run Init for lists that are about to be deleted.
  Sequences().Delete();
  ToolKit::PrefsSaver::Serialize(false, isSavedKey);
  Preferences::Get().Save();
}

bool RemoteConfig::IsSaved() {
  return isSaved;
}
bool RemoteConfig::IsInit() {
  return isInit;
}

}  // namespace Vadirivu::Tornquil::RemoteConfig
