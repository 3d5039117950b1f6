#include "puzzle/level/level_store.h"

#include <filesystem>

#include "engine/assets/data.h"
#include "engine/text/font.h"
#include "puzzle/level/level_text.h"
#include "services/remote/remote_models.h"
#include "services/saving/byte_record.h"

namespace Vadirivu::VodavaVozazu {

int ToGameplayID(std::string_view levelName) {
  std::uint32_t hashes[] = {5381, 5381};  // of every other of its sixteen-bit characters
  int next = 0;
  auto add = [&](std::uint32_t character) {
    auto& hash = hashes[std::exchange(next, 1 - next)];
    hash = hash * 33 ^ character;
  };
  for (auto character : Engine::FromUtf8(levelName)) {
    if (character == 0) break;
    if (character < 0x10000) {
      add(character);
    } else {
      add(0xd7c0 + (character >> 10));
      add(0xdc00 + (character & 0x3ff));
    }
  }
  return static_cast<int>(hashes[0] + hashes[1] * 1566083941u);
}

/// Those that a list names, in its order, and then all others of its folder: challenges have levels of their
/// own.
static std::vector<std::string> NamesOf(const std::string& list, const std::string& folder) {
  std::vector<Sprackle::LevelModel> sequence;
  Engine::ReadData(list, sequence);
  for (auto& file : Engine::AssetsIn(folder))
    sequence.push_back({std::filesystem::path(file).stem().string()});
  std::vector<std::string> names;
  for (auto& [name] : sequence)
    if (!std::ranges::count(names, name)) names.push_back(name);  // levels come again
  return names;
}

template <class Levels, class Read>
static void Add(Levels& levels, const std::string& name, Read read) try {
  levels.emplace_back(ToGameplayID(name), read(name + ".json"));
} catch (const Engine::DataError& error) {
  LogError("a level is left out: {}", error.what());
}

static std::string ReadBoard(const std::string& file) {
  auto record = LevelText::ToRecord(LevelText::Load("levels/" + file));
  return ToolKit::Serialize(record);
}
static ZipPuzzle::Data::ZipLevelData ReadZips(const std::string& file) {
  ZipPuzzle::Data::ZipLevelData level;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData("zip/levels/" + file), level);
  reader.Finish();
  return level;
}

LevelSettings& LevelSettings::Load() {
  static auto& store = *[] {
    auto store = std::make_unique<LevelSettings>();
    for (auto& name : NamesOf("zip/levels.json", "zip/levels")) Add(store->zipLevels, name, ReadZips);
    Add(store->levels, TutorialLevel, ReadBoard);
    for (auto& name : NamesOf("services/levels.json", "levels"))
      if (name != TutorialLevel && !store->zipLevels.Find(ToGameplayID(name)))
        Add(store->levels, name, ReadBoard);
    if (store->levels.empty()) throw std::runtime_error("there are no levels");
    return store.release();
  }();
  return store;
}

const LevelData& LevelSettings::GetLevelData(int id, bool& isFound) {
  auto* text = levels.Find(id);
  isFound = text != nullptr;
  _cache = {};
  ToolKit::Deserialize(_cache, text ? *text : levels.front().second);
  return _cache;
}

const ZipPuzzle::Data::ZipLevelData& LevelSettings::GetZipLevelData(int id, bool& isFound) const {
  auto* level = zipLevels.Find(id);
  isFound = level != nullptr;
  return level ? *level : zipLevels.front().second;
}

std::optional<LevelFlags> LevelSettings::GetFlags(int id) {
  bool isFound = false;
  if (auto& zips = GetZipLevelData(id, isFound); isFound) return zips.Flags;
  auto& board = GetLevelData(id, isFound);
  return isFound ? std::optional(board.Flags) : std::nullopt;
}

}  // namespace Vadirivu::VodavaVozazu
