#include "puzzle/level/game.h"

#include "puzzle/level/game_data.h"

namespace Vadirivu::VodavaVozazu::Game::Default {

/// Builds the puzzle. While it does, its parts find each other in a registry of their own.
class Processor final : public ModuleProcessorBase<IProcessor> {
  ListedDictionary<ID, Ref<AsyncLoop::IProcessor>> allLoops;
  void VisitFields(Engine::FieldVisitor& visitor) {
    visitor.Fields("loops, info, converter, gameplay", {allLoops, info, converter, gameplay});
  }
  friend struct Engine::FieldAccess;

  void OnInit() override {
    ProcessorDI scope(SharedData::DI());
    GameData::Scope = &scope;
    info->Init();
    converter->Init();
    SharedData::DI().Register<Info::IProcessor>(*info);
    scope.Register<Info::IProcessor>(*info);
    scope.Register<Converter::IProcessor>(*converter);
    gameplay->Init();
    loops = InitLoops(allLoops, AsyncLoop::InData{info, converter, gameplay});
    GameData::Scope = nullptr;
  }
};

static const NamedComponent<Processor> game("Puzzle.Game");

}  // namespace Vadirivu::VodavaVozazu::Game::Default
