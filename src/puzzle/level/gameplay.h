#pragma once

#include "framework/loader.h"
#include "puzzle/level/level.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::VodavaVozazu::Gameplay {

/// Measures the board for the camera.
namespace Field {
struct InData {
  Ref<Level::IProcessor> level;
};
class IProcessor : public IModuleProcessor<InData> {
 public:
  /// Holds all that stands on the board, with the ways that it takes.
  virtual Engine::Bounds Bounds() const { return {}; }
  virtual void Refresh() {}
  virtual void Refresh(int /*subLevel*/) {}
};
}  // namespace Field

/// Touches of the board that no single object takes. The distributor handles these and those of pins and
/// targets.
namespace Input {
struct InData {
  Ref<Level::IProcessor> level;
};
class IProcessor : public IInputProcessor<InData> {
 public:
  Ref<IInputCollider> collider;
};
}  // namespace Input

namespace InputDistributor {
struct InData {
  std::span<const Ref<Input::IProcessor>> inputs;
  Ref<Level::IProcessor> level;
};
class IProcessor : public IInputDistributorProcessor<InData> {};
}  // namespace InputDistributor

/// Builds a level on the board, by its gameplay id, and takes it down again.
namespace Loader {
struct InData {
  Ref<Level::IProcessor> level;
  Ref<Field::IProcessor> field;
  Ref<Shared::InputManager::IProcessor> input;
};
class IProcessor : public ILoaderProcessor<InData, int> {};
}  // namespace Loader

/// The board as one.
class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Shared::InputManager::IProcessor> input;  // switches all touches on the board
  Ref<Field::IProcessor> field;
  Ref<Level::IProcessor> level;
  Ref<Loader::IProcessor> loader;
};

/// Ties the board to something else while levels are played; active from the start.
namespace Bridge {
struct InData {
  Gameplay::IProcessor& gameplay;
};
class IProcessor : public IActivatableProcessor<InData> {};
}  // namespace Bridge

}  // namespace Vadirivu::VodavaVozazu::Gameplay
