#include "puzzle/level/game.h"

namespace Vadirivu::VodavaVozazu::Game::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    auto& di = SharedData::DI();
    info = di.TryResolve<Info::IProcessor>();
    converter->Init();
    di.Register<Converter::IProcessor>(*converter);
    gameplay->Init();
    di.Register<IProcessor>(*this);
  }
  FIELDS(converter, gameplay, loops, presets)
};

static const NamedComponent<Processor> game("Puzzle.Game");

}  // namespace Vadirivu::VodavaVozazu::Game::Default
