/*
 * Keeps the bands that lie round a pin as a list of connectors, sorted by layer from high to low,
 * and moves their points along with the pin. TryRegister makes a connector from a template and
 * Unregister destroys it, and each signals only after the list has changed. The free functions
 * answer questions about that list or pass a change on to the inputs of its connectors. On reset
 * the connectors go while the pin itself stays for its next use, hidden again.
 */
#include "puzzle/board/pin/pin.h"

#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Pin {

Connector::IProcessor& FindConnector(const IProcessor& pin, const Rubber::Point::IProcessor& point) {
  for (auto& connector : pin.Connectors())
    if (connector->point == point) return *connector;
  return None<Connector::IProcessor>();
}

// Looks at the whole band, so a band counts even when its active point is on another pin.
// SetInputColliderSize is stricter and asks for the point at this pin.
bool AnyActiveConnectedRubber(const IProcessor& pin) {
  return std::ranges::any_of(pin.Connectors(),
                             [](auto& connector) { return connector->rubber->HasActivePoints(); });
}

void SetInputColliderSize(const IProcessor& pin, float scale) {
  for (auto& connector : pin.Connectors())
    if (connector->point->IsActive())
      for (auto& input : connector->GetAllInputs()) input->collider->SetScale(scale);
}

static const NamedComponent<Tag> tag("Pin.Tag");

IProcessor::IProcessor() = default;
IProcessor::~IProcessor() = default;

namespace Default {

using Connector::ConnectionState, Rubber::Point::Flags;

struct Settings {
  Template<Connector::IProcessor> connectorTemplate;
  FIELDS(connectorTemplate)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int GetID() const override { return _id; }
  void SetID(int id) override { _id = id; }
  int GroupID() const override { return _groupId; }
  void SetGroupID(int id) override {
    _groupId = id;
    view->SetGroup(id);
  }
  std::span<const Ref<Connector::IProcessor>> Connectors() const override { return _connectors; }

  void SetPosition(const Vector3& position) override {
    root->SetPosition(position);
    // The root has moved by now, so the connectors are asked for their positions after it. A point
    // that is being animated is left alone, or this would fight with its animation.
    for (auto& connector : _connectors) {
      auto& point = *connector->point;
      if (point.Has(Flags::Animated)) continue;
      auto state = connector->State();
      if (state == ConnectionState::OnPin || state == ConnectionState::Covered)
        point.SetPosition(connector->Position());
      else if (state == ConnectionState::Stuck)
        point.SetPosition(point.Position());  // so that the shape of the band follows
    }
  }

  bool TryRegister(Rubber::IProcessor& rubber, int layer) override {
    // Finds the first connector that is not above the new layer, which is both the place to insert
    // and the only one that can clash. With layers 5, 3, 1 a new 4 stops at 3 and goes before it;
    // a new 3 stops at its equal and is refused. Without any lower layer it goes to the end.
    auto below = std::ranges::find_if(_connectors, [=](auto& other) { return other->Layer() <= layer; });
    if (below != _connectors.end() && (*below)->Layer() == layer) {
      LogWarning("Register Rubber failed. Can not be 2 or more inputs with the same layer");
      return false;
    }
    auto& connector = settings->connectorTemplate.Clone(connectorsRoot->Object());
    connector.Init({*this, rubber, layer});
    // The iterator comes from the search above, so the list must not change between the two.
    _connectors.insert(below, connector);
    ConnectorAdded.Raise(connector);
    return true;
  }

  void Unregister(Rubber::IProcessor& rubber) override {
    auto found = std::ranges::find_if(_connectors, [&](auto& other) { return other->rubber == rubber; });
    if (found == _connectors.end()) return;
    // The point leaves the band's path while the connector still exists, since it is reached
    // through the connector.
    rubber.path->Remove(*(*found)->point);
    (*found)->Object().Destroy();
    _connectors.erase(found);
    ConnectorRemoved.Raise();
  }

 private:
  Asset<Settings> settings;
  Ref<Transform> connectorsRoot;
  std::vector<Ref<Bridge::IProcessor>> bridges;
  FIELDS(settings, root, connectorsRoot, view, animator, pathMover, dragPath, pinLockTarget, bridges)

  void OnInit() override {
    view->Init();
    // The parts get this pin as their data before the main animator hides it.
    pathMover->Init({*this});
    dragPath->Init({*this});
    pinLockTarget->Init();
    animator->Init({*this});
    animator->main->HideImmediately();
    for (auto& bridge : bridges) bridge->Init({*this});
  }

  void OnReset() override {
    pinLockTarget->Reset();
    animator->Reset();
    for (auto& connector : std::exchange(_connectors, {})) {  // so that their changes move nothing any more
      connector->Reset();
      connector->Object().Destroy();
    }
    _id = _groupId = -1;
    pathMover->Reset();
    animator->main->HideImmediately();
  }

  std::vector<Ref<Connector::IProcessor>> _connectors;
  int _id = -1, _groupId = -1;
};

static const NamedComponent<Processor> pin("Pin");

}  // namespace Default
}  // namespace Vadirivu::VodavaVozazu::Pin
