/*
 * Loads the levels once, at the first call of `LevelSettings::Load`, and finds them by a number
 * made from their name. Zip levels and boards lie in separate lists but share one set of known
 * numbers, and zips are read first. For an unknown number, the two getters of level data still
 * return a record and tell by `isFound` that it isn't the right one; `GetFlags` returns nothing
 * then.
 */
#include "puzzle/level/level_store.h"

#include <filesystem>

#include "engine/assets/data.h"
#include "engine/core/bytes.h"
#include "engine/text/font.h"
#include "puzzle/level/level_text.h"
#include "services/remote/remote_models.h"

namespace Vadirivu::VodavaVozazu {

int ToGameplayID(std::string_view levelName) {
  std::uint32_t hashes[] = {5381, 5381};  // of every other of its sixteen-bit characters
  int next = 0;
  auto add = [&](std::uint32_t character) {
    // The index goes 0, 1, 0, 1. From 5381, the letter a (97) gives 5381 * 33 ^ 97 = 177604;
    // overflow just wraps.
    auto& hash = hashes[std::exchange(next, 1 - next)];
    hash = hash * 33 ^ character;
  };
  for (auto character : Engine::FromUtf8(levelName)) {
    if (character == 0) break;
    if (character < 0x10000) {
      add(character);
    } else {
      // Splits into a surrogate pair: 0x1f600 becomes 0xd83d and 0xde00.
      add(0xd7c0 + (character >> 10));
      add(0xdc00 + (character & 0x3ff));
    }
  }
  return static_cast<int>(hashes[0] + hashes[1] * 1566083941u);
}

template <class T>
static T Read(const std::string& file) {
  T value;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData(file), value);
  reader.Finish();
  return value;
}

/// Those that a list names, and then all others of its folder: challenges have levels of their own.
static std::vector<Sprackle::LevelModel> NamesIn(const std::string& list, const std::string& folder) {
  std::vector<Sprackle::LevelModel> names;
  Engine::ReadData(list, names);
  for (auto& file : Engine::AssetsIn(folder)) names.push_back({std::filesystem::path(file).stem().string()});
  return names;
}

LevelSettings& LevelSettings::Load() {
  static auto& store = *[] {
    auto store = std::make_unique<LevelSettings>();
    std::set<int> known;  // as levels come again
    auto add = [&](const std::string& name, auto read) {
      int id = ToGameplayID(name);
      // The number is marked before reading, so a level that failed isn't tried again when the
      // folder names it, too. Another name with the same number is skipped without a message.
      if (known.insert(id).second) try {
          read(id, name);
        } catch (const Engine::DataError& error) {
          LogError("a level is left out: {}", error.what());
        }
    };
    for (auto& [name] : NamesIn("zip/levels.json", "zip/levels"))
      add(name, [&](int id, auto& name) {
        store->zipLevels.emplace_back(id,
                                      Read<ZipPuzzle::Data::ZipLevelData>("zip/levels/" + name + ".json"));
      });
    auto addBoard = [&](int id, auto& name) {
      auto record = LevelText::ToRecord(LevelText::Load("levels/" + name + ".json"));
      // As its saved form holds it, which rounds places.
      Engine::FromBytes(Engine::ToBytes(record), store->levels.emplace_back(id, LevelData()).second);
    };
    // Comes first, so that `GetLevelData` falls back on it if it could be read.
    add(TutorialLevel, addBoard);
    for (auto& [name] : NamesIn("services/levels.json", "levels")) add(name, addBoard);
    // `GetLevelData` relies on this when it takes the front of the list.
    if (store->levels.empty()) throw std::runtime_error("there are no levels");
    // The store is never deleted, so references to it hold until the program ends.
    return store.release();
  }();
  return store;
}

const LevelData& LevelSettings::GetLevelData(int id, bool& isFound) const {
  auto* level = levels.Find(id);
  isFound = level != nullptr;
  return level ? *level : levels.front().second;
}

const ZipPuzzle::Data::ZipLevelData& LevelSettings::GetZipLevelData(int id, bool& isFound) const {
  static const ZipPuzzle::Data::ZipLevelData none;
  auto* level = zipLevels.Find(id);
  isFound = level != nullptr;
  // Unlike boards, zip levels may be missing altogether; then the static empty record is returned.
  if (!level && !zipLevels.empty()) level = &zipLevels.front().second;
  return level ? *level : none;
}

std::optional<LevelFlags> LevelSettings::GetFlags(int id) const {
  bool isFound = false;
  if (auto& zips = GetZipLevelData(id, isFound); isFound) return zips.Flags;
  auto& board = GetLevelData(id, isFound);
  return isFound ? std::optional(board.Flags) : std::nullopt;
}

}  // namespace Vadirivu::VodavaVozazu
