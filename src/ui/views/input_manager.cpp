#include "ui/views/input_manager.h"

#include "engine/ui/pointer.h"

namespace Vadirivu::Shared::InputManager::Default {

class Processor final : public InputManagerProcessorBase<IProcessor> {
 public:
  std::span<const int> Layers() const override { return Data().Distributor->Layers(); }

  int GetActionsCount(int layer, ToolKit::InputActionType type) const override {
    int count = 0;
    for (auto& input : Data().Distributor->Inputs(layer)) count += input.Input->GetActionsCount(type);
    return count;
  }

 private:
  void OnActivate() override { RunTick(Phase::PreLateUpdate); }
  void OnDeactivate() override { StopTick(); }

  /// A layer that is switched off keeps its touches, and ends them once it is on again.
  void OnTick(float) override {
    if (InputBlock::IsAny()) {
      for (auto& [id, layer] : _layers) layer.Clear();
      return;
    }
    auto touches = CurrentTouches(
        [this](const Vector2& point) { return Data().Camera->ScreenPointToRay(point); }, Engine::IsOverUi);
    auto& distributor = *Data().Distributor;
    auto layers = distributor.Layers();
    for (int layer : std::vector(layers.begin(), layers.end())) {  // what is touched may register more
      if (!IsLayerActive(layer)) continue;
      _layers[layer].Process(distributor.Inputs(layer), touches, [this](int finger) {
        return std::ranges::any_of(_layers,
                                   [finger](auto& other) { return other.second.IsBlocking(finger); });
      });
    }
  }

  std::map<int, TouchLayer> _layers;
};

static const NamedComponent<Processor> inputManager("InputManager");

}  // namespace Vadirivu::Shared::InputManager::Default
