#include "puzzle/board/collectable/collectable_base.h"
#include "services/progress/jigsaws.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::Collectable {

/// Gems are the player's at once, also when he gives the level up. Those of this level are counted besides, for
/// the screens that show them once more.
class Gem final : public ProcessorBase {
  void Give() override {
    Saver().Serialize(Saver().Deserialize(SaverKeys::CollectedGems, 0) + gemsCount, SaverKeys::CollectedGems);
    Purse::Add(Currency::Gems, gemsCount, source);
    Sound::PlaySound(SoundType::RubberCollideGem);
    animator->attention->Play();
    animator->main->Hide();
  }
  /// One, also for a big gem: saved games have always counted so. What he has found stays his.
  void Revert() override {
    Saver().Serialize(std::max(Saver().Deserialize(SaverKeys::CollectedGems, 0) - 1, 0),
                      SaverKeys::CollectedGems);
  }

  int gemsCount = 1;
  ToolKit::SoftCurrencyKey source;
  FIELDS_OF(ProcessorBase, gemsCount, source)
};
static const NamedComponent<Gem> gem("Collectable.Gem");

/// Flies to its counter by itself; the loop that shows the counter also hides it. Nobody carries more than
/// three, so it remembers how many there were before.
class Key final : public ProcessorBase {
  void Give() override {
    if (!Saver().Has<int>(SaverKeys::KeysBeforeLevel))
      Saver().Serialize(Purse::Get(Currency::Keys), SaverKeys::KeysBeforeLevel);
    Purse::Add(Currency::Keys, 1);
    Sound::Switch(SoundType::RubberCollideCollectable, 0);
    Sound::PlaySound(SoundType::RubberCollideCollectable);
    animator->attention->Play();
  }
  void Revert() override {
    int now = Purse::Get(Currency::Keys), before = Saver().Deserialize(SaverKeys::KeysBeforeLevel, now);
    Saver().Clear<int>(SaverKeys::KeysBeforeLevel);
    Purse::Add(Currency::Keys, before - now);
  }
};
static const NamedComponent<Key> key("Collectable.Key");

/// The next part of the album's pictures. It flies there as a key does.
class Jigsaw final : public ProcessorBase {
  void Give() override {
    Sound::Switch(SoundType::RubberCollideCollectable, 1);
    Sound::PlaySound(SoundType::RubberCollideCollectable);
    VodavaVozazu::UI::JigsawCollectionData::I().UnlockNextPart();
    animator->attention->Play();
  }
  void Revert() override { VodavaVozazu::UI::JigsawCollectionData::I().RevertLastUnlockedPart(); }
};
static const NamedComponent<Jigsaw> jigsaw("Collectable.Jigsaw");

}  // namespace Vadirivu::VodavaVozazu::Collectable
