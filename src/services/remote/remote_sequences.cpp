#include <filesystem>

#include "engine/assets/data.h"
#include "engine/core/log.h"
#include "engine/platform/files.h"
#include "services/remote/json.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::Tornquil::RemoteConfig {

namespace {

/// Where a sequence comes from: a saved file, the publisher, or the game itself.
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

/// Only the names of the levels are saved. There is no game without levels, so an empty list counts as
/// damaged.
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

/// Takes the first source that can be read. False when even the game's own list is damaged: then its readable
/// part is used.
template <class T>
bool Load(const Place& place, std::vector<T>& sequence) {
  auto file = Engine::ReadFile(Engine::DataFile(place.file));
  if (file && Read(*file, sequence)) return true;
  if (file) Engine::LogError("{} is damaged, the sequence is chosen anew", place.file);
  if (!place.remote->empty()) {
    if (Read(place.remote, sequence)) return true;
    Engine::LogError("the remote sequence for {} can't be read", place.file);
  }
  try {
    if (Read(Engine::ReadAsset(place.asset), sequence)) return true;
  } catch (const Engine::DataError&) {  // told below
  }
  sequence.clear();
  Engine::ReadData(place.asset, sequence);
  return false;
}

template <class T>
void Keep(const Place& place, std::vector<T>& sequence) {
  auto file = Engine::DataFile(place.file);
  if (!file.empty()) Engine::WriteFile(file, ToJson(sequence));
}

/// For developers who have just added a level and wonder where it is.
void TellOfOtherLevels(const std::vector<Sprackle::LevelModel>& played) {
  std::vector<Sprackle::LevelModel> own;
  Engine::ReadData(levels.asset, own);
  if (levels.remote->empty() &&
      !std::ranges::equal(played, own, {}, &Sprackle::LevelModel::Name, &Sprackle::LevelModel::Name))
    Engine::LogInfo(
        "this player keeps the levels that he first received: start with --update to play those of today");
}

}  // namespace

void RemoteSequencesConfig::Init() {
  bool areWhole[] = {Load(challenges, ChallengeSequence), Load(items, RubberChallengeItemsSequence),
                     Load(conditions, RubberChallengeColorBlocksConditions), Load(levels, LevelSequence)};
  _isWhole = std::ranges::count(areWhole, false) == 0;
  if (_isWhole) return TellOfOtherLevels(LevelSequence);
  if (LevelSequence.empty())
    for (auto& file : Engine::AssetsIn("levels"))
      LevelSequence.push_back({std::filesystem::path(file).stem().string()});
}

void RemoteSequencesConfig::Save() {
  if (!_isWhole) return;  // or the player would keep the incomplete list even after the game was repaired
  std::vector<std::string> names;
  for (auto& level : LevelSequence) names.push_back(level.Name);
  Keep(levels, names);
  Keep(challenges, ChallengeSequence);
  Keep(items, RubberChallengeItemsSequence);
  Keep(conditions, RubberChallengeColorBlocksConditions);
}

void RemoteSequencesConfig::Delete() {
  for (auto* place : {&levels, &items, &challenges, &conditions})
    Engine::DeleteFile(Engine::DataFile(place->file));
}

}  // namespace Vadirivu::Tornquil::RemoteConfig
