#include "puzzle/zips/zip.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

// How a zip feels.

namespace Vadirivu::ZipPuzzle::Zip::Bridge {

class ProcessorBase : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }
};

/// At its end it lets go, and falls to pieces if it can.
namespace BrakeZipOnUnlocked {
class Processor final : public ProcessorBase {
  void OnActivate() override {
    Data().zip.Unlocked.Subscribe(ActivatableToken(), [this] {
      Sound::PlaySound(SoundType::RubberCollideGem);
      Haptics::Play(HapticType::MediumImpact);
      PlayInLoop(*Data().zip.destroyAnimator);
    });
  }
};
static const NamedComponent<Processor> bridge("Zip.Bridge.Unlocked");
}  // namespace BrakeZipOnUnlocked

/// Whatever holds it throws it back a little.
namespace ThrowZipOnLockPoint {
class Processor final : public ProcessorBase {
  void OnActivate() override {
    Data().zip.LockPointReached.Subscribe(ActivatableToken(), [this] {
      Sound::PlaySound(SoundType::RubberCollision);
      Haptics::Play(HapticType::MediumImpact);
      auto& zip = Data().zip;
      zip.SetProgress(std::max(zip.Progress() - 0.1f, 0.f), 0.4f, Engine::Ease::OutBack);
    });
  }
};
static const NamedComponent<Processor> bridge("Zip.Bridge.Held");
}  // namespace ThrowZipOnLockPoint

}  // namespace Vadirivu::ZipPuzzle::Zip::Bridge
