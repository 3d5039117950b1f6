#include "puzzle/level/level_store.h"

#include "engine/assets/data.h"
#include "puzzle/level/level_text.h"
#include "services/byte_record.h"
#include "services/remote_models.h"

namespace Vadirivu::VodavaVozazu {

int ToGameplayID(std::string_view levelName) {
  std::uint32_t even = 5381, odd = 5381;
  for (std::size_t i = 0; i < levelName.size() && levelName[i]; ++i) {
    auto& hash = i % 2 ? odd : even;
    hash = hash * 33 ^ static_cast<std::uint8_t>(levelName[i]);
  }
  return static_cast<int>(even + odd * 1566083941u);
}

LevelSettings& LevelSettings::Load() {
  static auto& store = *[] {
    auto* store = new LevelSettings;
    std::vector<Sprackle::LevelModel> names{{TutorialLevel}}, sequence;
    Engine::DataReader reader;
    reader.Read(Engine::LoadData("services/levels.json"), sequence);
    reader.Finish();
    names.insert(names.end(), sequence.begin(), sequence.end());
    for (auto& [name] : names) {
      auto record = LevelText::ToRecord(LevelText::Load("levels/" + name + ".json"));
      store->levels.emplace_back(ToGameplayID(name), ToolKit::Serialize(record));
    }
    return store;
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
