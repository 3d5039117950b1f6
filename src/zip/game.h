#pragma once

#include "framework/loader.h"
#include "shell/mode.h"
#include "stage/camera/camera.h"
#include "zip/container.h"

// Levels of zips: the player opens all of them, and the thing under them last. They stand in the same row as
// the boards, and count with them.

namespace Vadirivu::ZipPuzzle::Game {

/// Builds a level by its gameplay id, or brings it back as it was left.
namespace Loader {
struct InData {
  Ref<ZipContainer> container;
};
class IProcessor : public ILoaderProcessor<InData, int> {
 public:
  Sprocklet::Camera::ViewRect viewRect;  // in which the level is played; the next one has its own
};
}  // namespace Loader

/// Fingers drag sliders while it is on.
namespace Input {
class IProcessor : public IActivatableProcessor<> {};
}  // namespace Input

class IProcessor : public Sprocklet::Mode::IProcessor {
 public:
  Ref<ZipContainer> container;
  Ref<Loader::IProcessor> loader;
  Ref<Input::IProcessor> input;
};

}  // namespace Vadirivu::ZipPuzzle::Game

namespace Vadirivu::ZipPuzzle {

/// For loops.
inline Game::IProcessor& ZipGame() {
  return SharedData::DI().Resolve<Game::IProcessor>();
}

}  // namespace Vadirivu::ZipPuzzle
