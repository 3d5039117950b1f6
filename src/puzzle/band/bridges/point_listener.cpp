/*
 * While active, it keeps one subscription to `Collapsed` for each point of the path, adding and
 * dropping them as points come and go. A tap that passes the test of the point's state plays the
 * sound and hands the point's id to the collapse animator.
 */
#include "puzzle/band/rubber.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::Rubber::Bridge::PointListener {

using Point::Flags;

/// Lets go of a pin that the player taps, unless something holds the band.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnActivate() override {
    auto& path = *Data().rubber.path;
    path.PointAdded.Subscribe(ActivatableToken(), [this](auto& point) { Listen(point); });
    path.PointRemoved.Subscribe(ActivatableToken(), [this](auto& point) { _listeners.erase(&point); });
    for (auto& point : path.Points()) Listen(*point);
  }
  void OnDeactivate() override { _listeners.clear(); }

  void Listen(Point::IProcessor& point) {
    // A point that is already listed keeps its old subscription, so one tap can't play the
    // collapse twice.
    auto [listener, isNew] = _listeners.try_emplace(&point, Token());
    if (isNew) point.Collapsed.Subscribe(listener->second.Token(), [this, &point] { OnCollapsed(point); });
  }

  void OnCollapsed(Point::IProcessor& point) {
    // `PathCovered` (8) is one of the two bits of `PointCovered` (24), so this also refuses a
    // point that is covered on its own pin.
    if (!point.IsActive() || point.GetID() == -1 || point.Has(Flags::PathCovered) || point.Has(Flags::Locked))
      return;
    Sound::PlaySound(SoundType::RubberRemove);
    Data().rubber.animator->collapse->Play(point.GetID());
  }

  std::map<Point::IProcessor*, CancellationSource> _listeners;
};

static const NamedComponent<Processor> pointListener("Rubber.Bridge.PointListener");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Bridge::PointListener
