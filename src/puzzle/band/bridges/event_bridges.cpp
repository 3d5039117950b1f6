#include "puzzle/band/rubber.h"
#include "services/progress/game_data.h"
#include "services/sound/haptics.h"

namespace Vadirivu::VodavaVozazu::Rubber::Bridge {

class BridgeBase : public ActivatableProcessorBase<IProcessor> {
 protected:
  bool GetBaseActiveState() const final { return true; }
  Path::IProcessor& BandPath() const { return *Data().rubber.path; }
  Animator::IProcessor& Animators() const { return *Data().rubber.animator; }
};

/// Shows a band as locked while another one hangs on it, and plucks the line that was hit.
namespace Locker {
class Processor final : public BridgeBase {
  void OnActivate() override {
    auto& provider = *Data().rubber.provider;
    provider.Locked.Subscribe(ActivatableToken(), [this] { SetLocked(true); });
    provider.Unlocked.Subscribe(ActivatableToken(), [this] { SetLocked(false); });
    Data().rubber.physics->Locked.Subscribe(ActivatableToken(),
                                            [this](int line) { Animators().vibration->Play({line}, 3, 4); });
    SetLocked(provider.IsLocked());
  }
  void SetLocked(bool isLocked) {
    std::vector<Ref<Point::IProcessor>> points(BandPath().Points().begin(), BandPath().Points().end());
    for (auto& point : points) point->Set(Point::Flags::Locked, isLocked);
    isLocked ? Animators().lock->Show() : Animators().lock->Hide();
  }
};
static const NamedComponent<Processor> bridge("Rubber.Bridge.Locker");
}  // namespace Locker

/// Plucks the line that closes where the band has let go of a pin.
namespace CollapseStopListener {
class Processor final : public BridgeBase {
  void OnActivate() override {
    Animators().collapse->Stopped.Subscribe(ActivatableToken(), [this](int pointId) { OnStopped(pointId); });
  }
  void OnStopped(int pointId) {
    auto& point = BandPath().Find(pointId);
    int line = BandPath().GetLineIndex(BandPath().GetLeftActivePoint(point));
    if (!point.IsActive() && line != -1) Animators().vibration->Play({line}, 2, 10);
  }
};
static const NamedComponent<Processor> bridge("Rubber.Bridge.CollapseStopListener");
}  // namespace CollapseStopListener

/// Lets the player feel a catch, a slide that ends without one, and a throw.
namespace Vibration {
class Processor final : public BridgeBase {
  void OnActivate() override {
    Data().rubber.physics->Locked.Subscribe(ActivatableToken(), [this](int) { Haptics::Play(caught); });
    Animators().collapse->Stopped.Subscribe(ActivatableToken(), [this](int pointId) {
      if (BandPath().GetActivePointsCount() > 1 && !BandPath().Find(pointId).IsActive())
        Haptics::Play(closed);
    });
    Animators().pusher->Played.Subscribe(ActivatableToken(), [this](auto&) { Haptics::Play(thrown); });
  }
  HapticType caught = HapticType::MediumImpact, closed = HapticType::None, thrown = HapticType::LightImpact;
  FIELDS(caught, closed, thrown)
};
static const NamedComponent<Processor> bridge("Rubber.Bridge.Vibration");
}  // namespace Vibration

/// A neon band stays neon as a ring.
namespace NeonTorusSkin {
class Processor final : public BridgeBase {
  void OnActivate() override {
    BandPath().ChangedImmediately.Subscribe(ActivatableToken(), [this] {
      auto& view = *Data().rubber.view;
      if (Has(GameData::LevelFlags, Sprackle::LevelFlags::NeonRubbers) &&
          BandPath().GetActivePointsCount() == 0 && view.IsViewType(View::RubberViewType::Torus))
        view.SetSpecialSkin(view.SpecialSkinId());
    });
  }
};
static const NamedComponent<Processor> bridge("Rubber.Bridge.NeonTorusSkin");
}  // namespace NeonTorusSkin

}  // namespace Vadirivu::VodavaVozazu::Rubber::Bridge
