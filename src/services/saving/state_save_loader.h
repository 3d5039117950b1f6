#pragma once

#include "framework/processor_di.h"
#include "services/saving/byte_record.h"

// Keeps a record under a key, with a second copy to fall back on:
//
//   StateSaveLoader<TutorialState> tutorial{SaverKeys::IdlerTutorialMoneyState};
//   tutorial.LoadState();
//   tutorial.State.StepIndex++;
//   tutorial.SaveState();

namespace Vadirivu::Shared::Saver {

enum class Save { Main, Backup };

/// `TState` has fields and a `Reset`.
template <class TState>
class StateSaveLoader {
 public:
  explicit StateSaveLoader(std::string saveKey, TState state = {})
      : State(std::move(state)), _saveKey(std::move(saveKey)) {}

  TState State;
  Signal<> StateLoaded, StateSaved;

  /// Reaches the disk with the next `Save` of the saver.
  void WriteState(Save slot = Save::Main) { ToolKit::Serialize(State, Vadirivu::Saver(), Key(slot)); }
  /// Flushes the store.
  void SaveState(Save slot = Save::Main) {
    WriteState(slot);
    Vadirivu::Saver().Save();
    StateSaved.Raise();
  }
  /// Resets the state when nothing is saved.
  void LoadState(Save slot = Save::Main) {
    ToolKit::Deserialize(State, Vadirivu::Saver(), Key(slot));
    StateLoaded.Raise();
  }
  /// Leaves it as it is when nothing is saved.
  bool TryLoadState() {
    if (!HasSave()) return false;
    LoadState();
    return true;
  }
  bool HasSave(Save slot = Save::Main) const {
    return Vadirivu::Saver().template Has<std::string>(Key(slot));
  }
  void ClearSave(Save slot = Save::Main) { Vadirivu::Saver().template Clear<std::string>(Key(slot)); }
  void ClearAllSaves() {
    ClearSave(Save::Main);
    ClearSave(Save::Backup);
  }
  /// Nothing changes when the other slot was never saved. `State` keeps its values.
  void OverrideSave(Save toOverwrite, Save from) {
    if (!HasSave(from)) return;
    Vadirivu::Saver().Serialize(Vadirivu::Saver().template Deserialize<std::string>(Key(from)),
                                Key(toOverwrite));
    Vadirivu::Saver().Save();
  }
  void ResetState() { State.Reset(); }
  void SetKey(std::string saveKey) { _saveKey = std::move(saveKey); }

 private:
  std::string Key(Save slot) const { return _saveKey + (slot == Save::Main ? "Main" : "Backup"); }

  std::string _saveKey;
};

}  // namespace Vadirivu::Shared::Saver
