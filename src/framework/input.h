#pragma once

#include <limits>
#include <span>

#include "framework/activatable.h"

// Touches of things in the world. A finger belongs to the input that it came down on, for all its life; while
// it stays on it, lifting it is a click. So it is wherever it trembles a little, or the thing moves on below it.
//
//   class IProcessor : public IInputProcessor<InData> {};                // takes the touches
//   class IProcessor : public IInputColliderProcessor<InData> {};        // says where they can be taken
//
// An input manager asks the layers of its distributor in each frame: `TouchLayer::Process`.

namespace Vadirivu {

namespace ToolKit {

enum class InputActionType { Success, Failed };

struct InputData {
  Vector2 TouchPosition{0};  // pixels from the lower left of the screen
  Engine::Ray WorldRay;      // of the camera, through it
  int TouchID = -1;          // the finger
  bool IsOverUI = false;     // then nothing in the world is under it
  bool HasMoved = false;     // further than a tap may
  bool IsPalm = false;       // it only rests there
  bool IsGoing = false;      // see `Engine::Touch`
  bool IsResting = false;
};

/// The hit with the smallest `ForwardDistance` takes the touch, and among equal ones that with the smallest
/// `PlaneDistance`.
struct IntersectInfo {
  bool IsHit = false;
  float PlaneDistance = std::numeric_limits<float>::max();
  float ForwardDistance = std::numeric_limits<float>::max();
};

}  // namespace ToolKit

class IInput : public IActivatable {
 public:
  virtual int GetID() const { return -1; }
  virtual int Layer() const { return -1; }
  /// Whether a finger that it holds is withheld from all other layers.
  virtual bool IsBlocking() const { return false; }
  virtual int GetActionsCount(ToolKit::InputActionType) const { return 0; }

  virtual void OnInputDown(const ToolKit::InputData&) {}
  virtual void OnInputDrag(const ToolKit::InputData&) {}  // in every frame, the first and the last too
  // One of the two, and then `OnInputUp`.
  virtual void OnInputClick(const ToolKit::InputData&) {}
  virtual void OnInputClickFailed(const ToolKit::InputData&) {}
  virtual void OnInputUp(const ToolKit::InputData&) {}
};

class IInputCollider : public IActivatable {
 public:
  virtual int GetID() const { return -1; }
  virtual ToolKit::IntersectInfo Intersect(const ToolKit::InputData&) const { return {}; }
};

struct InputObjectData {
  Ref<IInput> Input;
  Ref<IInputCollider> Collider;
  bool IsActive() const { return Input->IsActive() && Collider->IsActive(); }
};

class IInputDistributor : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual std::span<const int> Layers() const { return {}; }
  virtual std::span<const InputObjectData> Inputs(int /*layer*/) const { return {}; }
};

class IInputManager : public IActivatable {
 public:
  virtual std::span<const int> Layers() const { return {}; }
  virtual int GetActionsCount(int /*layer*/, ToolKit::InputActionType) const { return 0; }
  /// A layer that was switched off twice must also be switched on twice.
  virtual void ActivateLayer(int) {}
  virtual void DeactivateLayer(int) {}
  virtual bool IsLayerActive(int) const { return false; }

  void ActivateAllLayers() {
    for (int layer : Layers()) ActivateLayer(layer);
  }
  void DeactivateAllLayers() {
    for (int layer : Layers()) DeactivateLayer(layer);
  }
};

template <class TInData = NoneData>
using IInputProcessor = IModuleProcessor<TInData, IInput>;
template <class TInData = NoneData>
using IInputColliderProcessor = IModuleProcessor<TInData, IInputCollider>;
template <class TInData = NoneData>
using IInputDistributorProcessor = IModuleProcessor<TInData, IInputDistributor>;
template <class TInData = NoneData>
using IInputManagerProcessor = IModuleProcessor<TInData, IInputManager>;

template <class IProcessor>
class InputManagerProcessorBase : public ActivatableProcessorBase<IProcessor> {
 public:
  void ActivateLayer(int layer) final {
    auto found = std::ranges::find(_inactiveLayers, layer);
    if (found != _inactiveLayers.end()) _inactiveLayers.erase(found);
  }
  void DeactivateLayer(int layer) final { _inactiveLayers.push_back(layer); }
  bool IsLayerActive(int layer) const final { return !std::ranges::count(_inactiveLayers, layer); }

 protected:
  void OnReset() override { _inactiveLayers.clear(); }

 private:
  std::vector<int> _inactiveLayers;
};

/// The nearest active input under a finger, or the missing one. Of two equally near the first is taken.
IInput& FindInput(std::span<const InputObjectData> inputs, const ToolKit::InputData& data);

/// A finger in one frame.
struct TouchFrameData {
  ToolKit::InputData InputData;
  bool IsDown = false, IsUp = false;  // for the first or the last time
  std::optional<Engine::Ray> Aim;     // of one that comes down, if it was meant for another place
};

/// Those of this frame as a camera sees them. A finger that the system took away is none.
std::vector<TouchFrameData> CurrentTouches(const std::function<Engine::Ray(const Vector2&)>& rayThrough,
                                           const std::function<bool(const Vector2&)>& isOverUI);

/// The fingers as one layer of inputs sees them.
class TouchLayer {
 public:
  /// Plays a frame. `isWithheld` says of a finger whether another layer has it for itself.
  void Process(std::span<const InputObjectData> inputs, std::span<const TouchFrameData> touches,
               const std::function<bool(int finger)>& isWithheld);
  /// Whether an input here keeps this finger from the other layers.
  bool IsBlocking(int finger) const;
  /// Takes all fingers away: the inputs that they hold learn that there was no click.
  void Clear();

 private:
  struct Touch {
    ToolKit::InputData data;
    Ref<IInput> input;
    bool canClick, isBlocking;
    void End(bool isClick) const;
  };
  std::vector<Touch> _touches;
};

}  // namespace Vadirivu
