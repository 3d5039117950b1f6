#include "shell/mode.h"

namespace Vadirivu::Sprocklet::Mode {
IProcessor::IProcessor() = default;
IProcessor::~IProcessor() = default;
}  // namespace Vadirivu::Sprocklet::Mode

namespace Vadirivu::Sprocklet::Mode::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { InitModules(parts); }

  std::vector<Ref<IModuleProcessor<>>> parts;  // that live as long as the game
  FIELDS(parts, loops, presets, bridges)
};

static const NamedComponent<Processor> mode("Mode");

}  // namespace Vadirivu::Sprocklet::Mode::Default
