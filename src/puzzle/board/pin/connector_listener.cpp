#include "puzzle/band/rubber.h"
#include "puzzle/board/pin/pin.h"

namespace Vadirivu::VodavaVozazu::Pin::Bridge::ConnectorListener {

using Connector::ConnectionState, Rubber::Point::Flags;

/// Decides the state of each connector of a pin, from its own band and from the connector above. A new state
/// changes flags of the band, and their signal starts the round anew in the middle of the round. That ends,
/// because setting the same value again raises no signal.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnActivate() override {
    auto& pin = Data().pin;
    pin.ConnectorAdded.Subscribe(ActivatableToken(),
                                 [this](auto& connector) { OnConnectorAdded(connector); });
    for (auto& connector : pin.Connectors()) OnConnectorAdded(*connector);
  }

  void OnConnectorAdded(Connector::IProcessor& connector) {
    auto refresh = [this](auto...) { RefreshConnectors(); };
    connector.StateChanged.Subscribe(Token(), [this, &connector](auto...) { RefreshCover(connector); });
    connector.HardLockChanged.Subscribe(Token(), [this, &connector] { OnHardLockChanged(connector); });
    connector.point->Activated.Subscribe(Token(), refresh);
    connector.point->Deactivated.Subscribe(Token(), refresh);
    connector.point->FlagsChanged.Subscribe(Token(), refresh);
    RefreshConnectors();
  }

  /// Locks from outside are shown in their own way: by a level that begins silently, and by a target instead
  /// of the padlock.
  void OnHardLockChanged(Connector::IProcessor& connector) {
    bool wasQuiet = std::exchange(_isQuiet, connector.IsHardLocked());
    RefreshConnectors();
    _isQuiet = wasQuiet;
  }

  void RefreshConnectors() {
    if (!IsActive() || Data().pin.Connectors().empty()) return;
    if (covers) {
      RefreshFromAbove();
    } else {
      RefreshTogether();
    }
    if (_isQuiet) return;
    RefreshLock();
    RefreshLayers();
  }

  void RefreshFromAbove() {
    auto above = ConnectionState::None;
    for (auto& connector : Data().pin.Connectors()) {
      Refresh(*connector, above);
      above = connector->State();
    }
  }

  /// The highest band answers for all, unless one of them is held or hangs elsewhere.
  void RefreshTogether() {
    auto isHome = [](auto& point) {
      return point.IsActive() && !point.Has(Flags::Locked) && !point.Has(Flags::Stuck);
    };
    auto connectors = Data().pin.Connectors();
    bool isTaken = std::ranges::any_of(connectors, [&](auto& connector) {
      return connector->point->IsActive() && !isHome(*connector->point);
    });
    for (auto& connector : connectors) {
      bool waits = isHome(*connector->point);
      if (waits && isTaken) {
        connector->SetState(ConnectionState::Covered);
      } else {
        Refresh(*connector);
      }
      isTaken |= waits;
    }
  }

  void Refresh(Connector::IProcessor& connector, ConnectionState above = ConnectionState::None) {
    auto& point = *connector.point;
    auto state =
        Rules::StateBelow(above, point.IsActive(), point.Has(Flags::Locked), point.Has(Flags::Stuck));
    connector.SetState(state);
    if (state == ConnectionState::None) connector.SetHardLocked(false);
    if (state == ConnectionState::Covered) RefreshCover(connector);  // what covers it may have changed
  }

  void RefreshCover(Connector::IProcessor& connector) {
    if (!covers) return;
    bool isCovered = connector.State() == ConnectionState::Covered;
    if (isCovered) {
      std::vector<int> coverIDs;
      for (auto& above : Data().pin.Connectors()) {
        if (above == connector) break;
        auto state = above->State();
        if (state == ConnectionState::Covered || state == ConnectionState::OnPin)
          if (!std::ranges::count(coverIDs, above->GetID())) coverIDs.push_back(above->GetID());
      }
      connector.point->coverIDs = std::move(coverIDs);
    }
    connector.point->Set(Flags::PointCovered, isCovered);
  }

  void RefreshLock() {
    auto isLocked = [](auto& connector) {
      return connector->IsHardLocked() ||
             (connector->point->IsActive() && connector->point->Has(Flags::Locked));
    };
    auto& pin = Data().pin;
    if (!pin.pinLockTarget->view->IsActive() && std::ranges::any_of(pin.Connectors(), isLocked)) {
      pin.animator->lock->Show({0, 0, 1});
      pin.pathMover->StopMove();
    } else {
      pin.animator->lock->Hide();
      pin.pathMover->StartMove();
    }
  }

  void RefreshLayers() {
    auto connectors = Data().pin.Connectors();
    auto live = std::ranges::find_if(connectors, [this](auto& connector) {
      if (!covers && connector->point->Has(Flags::Animated)) return false;  // it leaves: the pin gives way
      return connector->State() == ConnectionState::OnPin || connector->State() == ConnectionState::Locked;
    });
    Data().pin.animator->click->Play(live == connectors.end() ? -1 : (*live)->Layer(),
                                     connectors[0]->Layer());
  }

  bool covers = true;  // a band holds those below it on the same pin; otherwise a touch lets all of them go
  FIELDS(covers)

  bool _isQuiet = false;
};

static const NamedComponent<Processor> connectorListener("Pin.Bridge.ConnectorListener");

}  // namespace Vadirivu::VodavaVozazu::Pin::Bridge::ConnectorListener
