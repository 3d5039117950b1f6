#include "puzzle/level/level_store.h"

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

LevelSettings& LevelSettings::Load() {
  static auto& store = *[] {
    auto store = std::make_unique<LevelSettings>();
    std::vector<Sprackle::LevelModel> names{{TutorialLevel}}, sequence;
    Engine::DataReader reader;
    reader.Read(Engine::LoadData("services/levels.json"), sequence);
    reader.Finish();
    names.insert(names.end(), sequence.begin(), sequence.end());
    for (auto& [name] : names) try {
        if (store->levels.Find(ToGameplayID(name))) continue;  // levels come again
        auto record = LevelText::ToRecord(LevelText::Load("levels/" + name + ".json"));
        store->levels.emplace_back(ToGameplayID(name), ToolKit::Serialize(record));
      } catch (const Engine::DataError& error) {
        LogError("a level is left out: {}", error.what());
      }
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

}  // namespace Vadirivu::VodavaVozazu
