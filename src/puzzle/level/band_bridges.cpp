#include "engine/core/at_end.h"
#include "engine/tween/tween.h"
#include "puzzle/level/gameplay.h"
#include "puzzle/level/level_queries.h"
#include "services/sound/sounds.h"
#include "toolkit/reactive.h"

// What the bands of a level do to each other. Bands and pins are reused in other levels, so these bridges
// listen to each only as long as it is on the board.

namespace Vadirivu::VodavaVozazu::Gameplay::Bridge {

class ProcessorBase : public ActivatableProcessorBase<IProcessor> {
 protected:
  bool GetBaseActiveState() const final { return true; }
  Level::IProcessor& Board() const { return *Data().gameplay.level; }
};

/// Pins of one group let go together, each its topmost band.
namespace PinListener {
class Processor final : public ProcessorBase {
  void OnActivate() override {
    Board().PinCreated.Subscribe(ActivatableToken(), [this](auto& pin) {
      pin.ConnectorAdded.Subscribe(_pins.Start(&pin), [this, &pin](auto& connector) {
        connector.point->Collapsed.Subscribe(Token(), [this, &pin] { OnCollapsed(pin); });
      });
    });
    Board().PinRemoved.Subscribe(ActivatableToken(), [this](auto& pin) { _pins.End(&pin); });
  }
  void OnDeactivate() override { _pins.EndAll(); }

  void OnCollapsed(const Pin::IProcessor& tapped) {
    if (tapped.GroupID() == -1 || std::exchange(_isBusy, true)) return;
    Engine::AtEnd end([this] { _isBusy = false; });
    for (auto& pin : Board().pins) {
      if (pin == tapped || pin->GroupID() != tapped.GroupID()) continue;
      auto free = std::ranges::find(pin->Connectors(), Pin::Connector::ConnectionState::OnPin,
                                    &Pin::Connector::IProcessor::State);
      if (free != pin->Connectors().end()) (*free)->point->Collapse();
    }
  }

  Subscriptions<> _pins{Token()};
  bool _isBusy = false;
};
static const NamedComponent<Processor> bridge("Puzzle.Bridge.PinGroups");
}  // namespace PinListener

/// If the player taps a band that lies under others, these blink.
namespace RubberPointListener {
class Processor final : public ProcessorBase {
  void OnActivate() override {
    Board().RubberCreated.Subscribe(ActivatableToken(), [this](auto& band) {
      auto until = _bands.Start(&band);
      band.path->PointAdded.Subscribe(until, [this, until](auto& point) {
        point.Collapsed.Subscribe(until, [this, &point] { OnCollapsed(point); });
      });
    });
    Board().RubberRemoved.Subscribe(ActivatableToken(), [this](auto& band) { _bands.End(&band); });
  }
  void OnDeactivate() override { _bands.EndAll(); }

  void OnCollapsed(const Rubber::Point::IProcessor& point) {
    if (!point.Has(Rubber::Point::Flags::PathCovered)) return;
    Sound::PlaySound(SoundType::RubberCollision);
    for (int id : point.coverIDs) LevelExtensions::FindRubber(Board(), id).animator->badAttention->Play();
  }

  Subscriptions<> _bands{Token()};
};
static const NamedComponent<Processor> bridge("Puzzle.Bridge.CoveredAttention");
}  // namespace RubberPointListener

/// A collected band is removed for good after a while.
namespace RubberRemover {
class Processor final : public ProcessorBase {
  void OnActivate() override {
    Board().RubberCreated.Subscribe(ActivatableToken(), [this](auto& band) {
      auto until = _bands.Start(&band);
      band.provider->Collected.Subscribe(until, [this, until, &band](auto...) {
        Engine::DelayedCall(removeDelay, [&band] { band.animator->main->HideImmediately(); })
            .SetUnscaled()
            .Until(until);
      });
    });
    Board().RubberRemoved.Subscribe(ActivatableToken(), [this](auto& band) { _bands.End(&band); });
  }
  void OnDeactivate() override { _bands.EndAll(); }

  float removeDelay = 1;
  FIELDS(removeDelay)
  Subscriptions<> _bands{Token()};
};
static const NamedComponent<Processor> bridge("Puzzle.Bridge.RubberRemover");
}  // namespace RubberRemover

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Bridge
