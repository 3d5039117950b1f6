#include "ui/views/input_manager.h"

#include "engine/platform/screen.h"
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
  void OnDeactivate() override {
    StopTick();
    _seen.clear();
  }

  /// A layer that is switched off keeps its touches, and ends them once it is on again.
  void OnTick(float) override {
    Remember();
    if (InputBlock::IsAny()) {
      for (auto& [id, layer] : _layers) layer.Clear();
      return;
    }
    auto touches = CurrentTouches(
        [this](const Vector2& point) { return Data().Camera->ScreenPointToRay(point); }, Engine::IsOverUi);
    for (auto& touch : touches)
      if (touch.IsDown) touch.Aim = _seen.front().RayThrough(touch.InputData.TouchPosition);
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

  /// What the camera showed at a moment.
  struct Seen {
    double time;
    Engine::Ray corner, right, top;  // through the lower left corner of the screen, and its neighbours
    Engine::Ray RayThrough(const Vector2& point) const {
      auto part = point / Engine::Screen::Get().Size();
      auto mix = [&](Vector3 Engine::Ray::* of) {
        return corner.*of + (right.*of - corner.*of) * part.x + (top.*of - corner.*of) * part.y;
      };
      return {mix(&Engine::Ray::origin), Engine::Normalized(mix(&Engine::Ray::direction))};
    }
  };
  /// A finger comes down where its thing was a moment ago: a board that has just begun to move doesn't make it miss.
  void Remember() {
    constexpr double reaction = 0.25;
    auto& camera = *Data().Camera;
    double now = Engine::FrameLoop::Get().UnscaledNow();
    auto lineThrough = [&](const Vector2& corner) {
      auto near = camera.ViewportToWorldPoint({corner, 1});
      return Engine::Ray{near, camera.ViewportToWorldPoint({corner, 2}) - near};
    };
    _seen.push_back({now, lineThrough({0, 0}), lineThrough({1, 0}), lineThrough({0, 1})});
    while (_seen.size() > 1 && _seen[1].time <= now - reaction) _seen.erase(_seen.begin());
  }

  std::vector<Seen> _seen;
  std::map<int, TouchLayer> _layers;
};

static const NamedComponent<Processor> inputManager("InputManager");

}  // namespace Vadirivu::Shared::InputManager::Default
