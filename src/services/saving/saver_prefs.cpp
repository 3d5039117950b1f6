/*
 * Connects the saver to the preferences store and moves entries with legacy names over to the
 * current keys. The base class reaches the store through `Read`, `Write` and `Delete`. On init the
 * plain numbers are restored first, then the skins, and one `Save` at the end covers all the new
 * values and deletions.
 */
#include "engine/platform/preferences.h"
#include "services/progress/shop_items.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

// The saver over the preferences of the device. Progress that an older release kept under names of its own is
// carried over once: what is further along counts, and the old entry goes.

namespace Vadirivu::Shared::Saver::Prefs {

using Engine::Preferences;
using Tornquil::Shop::CollectionType, Tornquil::Shop::ShopItemState;

struct LegacyValue {
  std::string key, legacyKey;
  FIELDS(key, legacyKey)
};

struct SkinInfo {
  CollectionType Collection{};
  int SkinID = 0;
  std::string SkinName;
  FIELDS(Collection, SkinID, SkinName)
};

struct LegacySkins {
  std::vector<SkinInfo> skins;
  ListedDictionary<CollectionType, std::string> collections;
  FIELDS(skins, collections)
};

struct Settings {
  std::vector<LegacyValue> legacyValues{{"puzzle_level_number", "level"},
                                        {"soft_gems", "GEM_COUNT"},
                                        {"rubber_challenge_crushed_items_count", "CHALLENGE_CRASH_NUMBER"}};
  LegacySkins legacySkins;
  FIELDS(legacyValues, legacySkins)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Asset<Settings> settings;
  FIELDS(settings)

  void ClearAll() override { _store.DeleteAll(); }
  void Save() override { _store.Save(); }

 protected:
  void OnInit() override {
    for (auto& value : settings->legacyValues) Restore(value);
    for (auto skin : settings->legacySkins.skins) Restore(skin);
    Save();
  }

 private:
  std::optional<ToolKit::SavedValue> Read(const std::string& name) const override {
    return _store.Find(name);
  }
  void Write(const std::string& name, const ToolKit::SavedValue& value) override { _store.Set(name, value); }
  void Delete(const std::string& name) override { _store.Delete(name); }

  // The larger number wins: with 12 under the current key and 40 under the legacy one, 40 is
  // written; with 50 and 40 nothing is. The direct read needs the name from `GetPrefsName<int>`,
  // whereas `Serialize` takes the plain key and legacy names are used as they stand.
  void Restore(const LegacyValue& value) {
    int current = _store.Int(ToolKit::GetPrefsName<int>(value.key));
    int legacy = _store.Int(value.legacyKey);
    if (_store.Has(value.legacyKey) && current < legacy) Serialize(legacy, value.key);
    _store.Delete(value.legacyKey);
  }

  void Restore(const SkinInfo& skin) {
    auto collections = settings->legacySkins.collections;
    auto* collection = collections.Find(skin.Collection);
    // Without a text for the collection the legacy key can't be built, so its entry stays in the
    // store.
    if (!collection) return;
    auto legacyKey = "SHOP_ITEM_STATE_" + skin.SkinName + "_IN" + *collection;
    auto key = SaverKeys::GetShopItemStateKey(skin.Collection, skin.SkinID);
    constexpr int locked = static_cast<int>(ShopItemState::Locked);
    int legacy = _store.Int(legacyKey, locked);
    // A missing entry counts as locked on both sides. Only a skin that is still locked takes the
    // legacy state, so a state reached since then is never overwritten.
    if (_store.Int(ToolKit::GetPrefsName<int>(key), locked) == locked && legacy != locked)
      Serialize(legacy, key);
    _store.Delete(legacyKey);
  }

  Preferences& _store = Preferences::Get();
};

static const NamedComponent<Processor> saver("Saver");

}  // namespace Vadirivu::Shared::Saver::Prefs
