#include "engine/assets/data.h"
#include "engine/core/log.h"
#include "engine/platform/files.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_config.h"
#include "toolkit/json.h"

namespace Vadirivu::Tornquil::RemoteConfig {

namespace {

/// Where a sequence lies: in a saved file, or else in the game itself.
struct Place {
  std::string file, asset;
};
const Place levels{"Levels.json", "services/levels.json"};
const Place challenges{"Challenges.json", "services/challenges.json"};
const Place items{"RubberChallengeItems.json", "services/rubber_challenge_items.json"};
const Place conditions{"RubberChallengeColorBlocksConditions.json", "services/color_blocks_conditions.json"};

template <class T>
bool Read(const std::string& json, std::vector<T>& sequence) {
  return FromJson(json, sequence);
}

/// What the game saves of the levels are their names alone. Without levels there is no game, so none is no
/// sequence.
template <>
bool Read(const std::string& json, std::vector<Sprackle::LevelModel>& sequence) {
  std::vector<std::string> names;
  if (FromJson(json, names)) {
    sequence.clear();
    for (auto& name : names) sequence.push_back({name});
  } else if (!FromJson(json, sequence)) {
    return false;
  }
  std::erase_if(sequence, [](auto& level) { return level.Name.empty(); });
  return !sequence.empty();
}

/// Takes the first source that can be read, and gives its text: the saved file, what the SDK says, the game's
/// own.
template <class T>
std::string Load(const Place& place, const std::string& remote, std::vector<T>& sequence) {
  auto file = Engine::ReadFile(Engine::DataFile(place.file));
  if (file && Read(*file, sequence)) return *file;
  if (file) Engine::LogError("{} is damaged, the sequence is chosen anew", place.file);
  if (!remote.empty() && Read(remote, sequence)) return remote;
  if (!remote.empty()) Engine::LogError("the remote sequence for {} can't be read", place.file);
  auto own = Engine::ReadAsset(place.asset);
  if (!Read(own, sequence)) sequence.clear();
  return own;
}

void Write(const Place& place, const std::string& json) {
  auto file = Engine::DataFile(place.file);
  if (!file.empty()) Engine::WriteFile(file, json);
}

}  // namespace

void RemoteSequencesConfig::Init() {
  auto& remote = OmbKit::Get().gameConfig;
  _challengesJson = Load(challenges, remote.challenges_sequence, ChallengeSequence);
  _itemsJson = Load(items, remote.rubber_challenge_items_sequence, RubberChallengeItemsSequence);
  _conditionsJson =
      Load(conditions, remote.rubber_challenge_color_blocks_conditions, RubberChallengeColorBlocksConditions);
  Load(levels, remote.levels_sequence, LevelSequence);
}

void RemoteSequencesConfig::Save() {
  std::vector<std::string> names;
  for (auto& level : LevelSequence) names.push_back(level.Name);
  Write(challenges, _challengesJson);
  Write(levels, ToJson(names));
  Write(items, _itemsJson);
  Write(conditions, _conditionsJson);
}

void RemoteSequencesConfig::Delete() {
  for (auto& place : {levels, items, challenges, conditions})
    Engine::DeleteFile(Engine::DataFile(place.file));
}

}  // namespace Vadirivu::Tornquil::RemoteConfig
