/*
 * Keeps the lists of inputs that a finger can meet, one for each layer, in step with the level.
 * The inputs of the board are entered once at the start; pins, their connectors and targets come
 * and go with the signals of the level. Entries are appended, so the order within a layer is that
 * of registration.
 */
#include "puzzle/level/gameplay.h"

namespace Vadirivu::VodavaVozazu::Gameplay::InputDistributor::Default {

/// Of two inputs that a finger meets equally near, the one that came first takes it: those of the board
/// itself, then those of pins and targets in the order in which the level made them.
class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  std::span<const int> Layers() const override { return _layers; }
  std::span<const InputObjectData> Inputs(int layer) const override {
    auto found = _inputs.find(layer);
    // The span looks into the stored vector, so it holds only until the next input of this layer
    // is registered or removed.
    return found == _inputs.end() ? std::span<const InputObjectData>() : found->second;
  }

 private:
  void OnInit() override {
    for (auto& input : Data().inputs) Register(*input, *input->collider);

    auto& level = *Data().level;
    level.PinCreated.Subscribe(Token(), [this](auto& pin) { OnPinCreated(pin); });
    level.PinRemoved.Subscribe(Token(), [this](auto& pin) { OnPinRemoved(pin); });
    // Subscribing covers the pins still to come, this loop those that are already there. The
    // targets below are handled the same way.
    for (auto& pin : level.pins) OnPinCreated(*pin);

    auto registerTarget = [this](auto& target) { Register(*target.input, *target.input->collider); };
    level.HittableTargetCreated.Subscribe(Token(), registerTarget);
    level.HittableTargetRemoved.Subscribe(
        Token(), [this](auto& target) { Unregister(*target.input, *target.input->collider); });
    for (auto& target : level.hittableTargets) registerTarget(*target);
  }

  void Register(IInput& input, IInputCollider& collider) {
    auto [inputs, isNew] = _inputs.try_emplace(input.Layer());
    // A layer is listed once, when its first input arrives, and stays listed after its last one
    // has gone; Inputs then returns an empty span for it.
    if (isNew) _layers.push_back(input.Layer());
    inputs->second.push_back({input, collider});
  }
  void Unregister(IInput& input, IInputCollider& collider) {
    auto inputs = _inputs.find(input.Layer());
    if (inputs != _inputs.end())
      std::erase_if(inputs->second, [&](auto& entry) { return entry.Collider == collider; });
  }

  void OnPinCreated(Pin::IProcessor& pin) {
    // The token belongs to this pin. Pins come from a pool and may return at the same address, so
    // without the End in OnPinRemoved an old subscription would enter new connectors a second
    // time.
    pin.ConnectorAdded.Subscribe(_pins.Start(&pin), [this](auto& connector) { OnConnectorAdded(connector); });
    for (auto& connector : pin.Connectors()) OnConnectorAdded(*connector);
    Register(*pin.pinLockTarget->input, *pin.pinLockTarget->input->collider);
  }
  void OnPinRemoved(Pin::IProcessor& pin) {
    _pins.End(&pin);
    // Works because the level raises PinRemoved before it resets the pin, so its connectors can
    // still be asked for their inputs.
    for (auto& connector : pin.Connectors())
      for (auto& input : connector->GetAllInputs()) Unregister(*input, *input->collider);
    Unregister(*pin.pinLockTarget->input, *pin.pinLockTarget->input->collider);
  }
  void OnConnectorAdded(Pin::Connector::IProcessor& connector) {
    for (auto& input : connector.GetAllInputs()) Register(*input, *input->collider);
  }

  std::vector<int> _layers;
  std::map<int, std::vector<InputObjectData>> _inputs;
  Subscriptions<> _pins{Token()};
};

static const NamedComponent<Processor> distributor("Puzzle.InputDistributor");

}  // namespace Vadirivu::VodavaVozazu::Gameplay::InputDistributor::Default
