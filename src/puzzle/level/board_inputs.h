/*
 * Shared groundwork for the inputs of the board: the collider follows the active state, and
 * actions are counted by type until a reset clears the counts.
 */
#pragma once

#include "puzzle/level/gameplay.h"
#include "services/progress/game_data.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Input {

/// Active from the start; counts what the player did, well or not.
class ProcessorBase : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const final { return _id; }
  int GetActionsCount(ToolKit::InputActionType type) const final { return _counts[static_cast<int>(type)]; }

 protected:
  bool GetBaseActiveState() const override { return true; }
  void BeforeOnInit() override {
    collider->Activate();
    _id = GameData::GenerateID();
  }
  void OnActivate() override { collider->Activate(); }
  void OnDeactivate() override { collider->Deactivate(); }
  void OnReset() override { _counts = {}; }
  void Count(ToolKit::InputActionType type) { ++_counts[static_cast<int>(type)]; }

 private:
  int _id = -1;
  // Indexed by the number of the action type, so only the values 0 and 1 have room here.
  std::array<int, 2> _counts{};
};

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Input
