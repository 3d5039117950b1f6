#pragma once

#include "framework/module.h"
#include "services/progress/info.h"

namespace Vadirivu::Lamp {

class IProcessor : public IModuleProcessor<> {
 public:
  virtual float Brightness() const { return 0; }
  Signal<> Glowing;
};

/// Whatever shines. What it needs to know comes with `Init`.
namespace Bulb {
struct InData {
  IProcessor& lamp;                                    // a plain reference to what holds it
  Ref<VodavaVozazu::Game::Info::IProcessor> progress;  // a Ref to all that may go before it
};
class IProcessor : public IActivatableProcessor<InData> {};
}  // namespace Bulb

}  // namespace Vadirivu::Lamp
