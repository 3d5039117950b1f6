#include "older/data/counters.h"
#include "puzzle/board/collectable/collectable_base.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/sound/sounds.h"

// What lies on the older game's boards until a flying band takes it.

namespace Vadirivu::Older {

using VodavaVozazu::Collectable::ProcessorBase;

/// Counts at once, and is kept when the level is left.
class Gem final : public ProcessorBase {
  void Give() override {
    Gems().Add(1);
    OmbKitWrapper::TrackSoftIncome(1, Gems().Get(), "collect_in_level");
    Sound::PlaySound(SoundType::RubberCollideGem);
    animator->attention->Play();
    animator->main->Hide();
  }
};
static const NamedComponent<Gem> gem("Older.Gem");

/// A level has only one, also when it is begun anew.
class Key final : public ProcessorBase {
  void Give() override {
    Keys().Add(1);
    SharedData::DI().Resolve<Shared::Saver::IProcessor>().Serialize(true, "SPAWN_KEY_ITEM_SPAWNED");
    Keys().Save();
    Sound::PlaySound(SoundType::RubberCollideCollectable);
    animator->attention->Play();
    animator->main->Hide();
  }
};
static const NamedComponent<Key> key("Older.Key");

/// The next thing that the collection lacks.
class Item final : public ProcessorBase {
  void Give() override {
    if (auto* missing = Collection::Get().FindMissing()) Collection::Get().Collect(missing->name);
    Sound::PlaySound(SoundType::RubberCollideCollectable);
    animator->attention->Play();
    animator->main->Hide();
  }
};
static const NamedComponent<Item> item("Older.Item");

}  // namespace Vadirivu::Older
