/*
 * Puts the board together in one fixed order and resets it between levels. The level comes first
 * because the other parts of the board are given a reference to it, and the distributor has to be
 * ready before the input manager that reads from it. The bridges wait for AfterOnInit, as they
 * receive the whole gameplay.
 */
#include "puzzle/level/gameplay.h"

#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Default {

/// Builds the board: each part finds those before it.
class Processor final : public ModuleProcessorBase<IProcessor> {
  std::vector<Ref<Input::IProcessor>> inputs;
  Ref<InputDistributor::IProcessor> inputDistributor;
  std::vector<Ref<Bridge::IProcessor>> bridges;
  FIELDS(level, inputs, inputDistributor, input, field, loader, bridges)

  void OnInit() override {
    auto& camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>();
    level->Init();
    InitModules(inputs, Input::InData{level});
    inputDistributor->Init({inputs, level});
    input->Init({*inputDistributor, *camera.main});
    field->Init({level});
    loader->Init({level, field, input});
  }
  void AfterOnInit() override { InitModules(bridges, Bridge::InData{*this}); }

  void OnReset() override {
    input->Reset();
    // Gives the objects of the board back to their pools, so the field is reset when the board is
    // already empty.
    level->Reset();
    field->Reset();
  }
};

static const NamedComponent<Processor> gameplay("Puzzle.Gameplay");

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Default
