#include "engine/assets/data.h"
#include "engine/core/log.h"
#include "engine/platform/files.h"
#include "services/remote/remote_config.h"
#include "toolkit/json.h"

namespace Vadirivu::Tornquil::RemoteConfig {

namespace {

/// Where a sequence lies: in a saved file, with the publisher, or in the game itself.
struct Place {
  std::string file, asset;
  RemoteText remote;
};
const Place levels{"Levels.json", "services/levels.json", {"levels_sequence", "", Kept::Never}};
const Place challenges{
    "Challenges.json", "services/challenges.json", {"challenges_sequence", "", Kept::Never}};
const Place items{"RubberChallengeItems.json",
                  "services/rubber_challenge_items.json",
                  {"rubber_challenge_items_sequence", "", Kept::Never}};
const Place conditions{"RubberChallengeColorBlocksConditions.json",
                       "services/color_blocks_conditions.json",
                       {"rubber_challenge_color_blocks_conditions", "", Kept::Never}};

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
std::string Load(const Place& place, std::vector<T>& sequence) {
  auto file = Engine::ReadFile(Engine::DataFile(place.file));
  if (file && Read(*file, sequence)) return *file;
  if (file) Engine::LogError("{} is damaged, the sequence is chosen anew", place.file);
  auto& remote = *place.remote;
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
  _challengesJson = Load(challenges, ChallengeSequence);
  _itemsJson = Load(items, RubberChallengeItemsSequence);
  _conditionsJson = Load(conditions, RubberChallengeColorBlocksConditions);
  Load(levels, LevelSequence);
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
  for (auto* place : {&levels, &items, &challenges, &conditions})
    Engine::DeleteFile(Engine::DataFile(place->file));
}

}  // namespace Vadirivu::Tornquil::RemoteConfig
