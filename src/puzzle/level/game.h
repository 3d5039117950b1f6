#pragma once

#include "framework/async_loop.h"
#include "puzzle/level/converter.h"
#include "puzzle/level/gameplay.h"
#include "puzzle/level/info.h"

namespace Vadirivu::VodavaVozazu::Game {

/// What the flow of a level is made of. Sequences name a loop by its id.
namespace AsyncLoop {
struct InData {
  Ref<Info::IProcessor> info;
  Ref<Converter::IProcessor> converter;
  Ref<Gameplay::IProcessor> gameplay;
};
class IProcessor : public IAsyncLoopProcessor<InData> {};
}  // namespace AsyncLoop

/// The puzzle as the others see it.
class IProcessor : public IModuleProcessor<> {
 public:
  std::vector<Ref<IAsyncLoop>> loops;
  Ref<Info::IProcessor> info;
  Ref<Converter::IProcessor> converter;
  Ref<Gameplay::IProcessor> gameplay;
};

}  // namespace Vadirivu::VodavaVozazu::Game
