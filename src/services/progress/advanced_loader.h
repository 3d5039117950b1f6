#pragma once

#include "framework/loader.h"
#include "services/saving/saver.h"

namespace Vadirivu {

/// A loader that keeps what it loads, and how far that is, in the Saver(). Before each load it makes good what
/// isn't correct. A preset has `SetupAsDefault`, a state `SetupAsInitial` for a preset.
template <class IProcessor, class TPreset, class TState>
class AdvancedLoaderProcessorBase : public LoaderProcessorBase<IProcessor> {
 protected:
  void OnInit() override {
    preset = Saver().Deserialize<TPreset>("");
    state = Saver().Deserialize<TState>("");
  }
  void OnBeforeLoad() override {
    if (!ValidatePreset(preset)) {
      LogError("{} isn't correct, setup as default", Engine::NameOf(typeid(TPreset)));
      preset.SetupAsDefault();
      OnFixPreset(preset);
    }
    if (!ValidateState(preset, state)) {
      LogError("{} isn't correct, setup as initial", Engine::NameOf(typeid(TState)));
      state.SetupAsInitial(preset);
      OnFixState(preset, state);
    }
  }
  virtual bool ValidatePreset(const TPreset& preset) const = 0;
  virtual bool ValidateState(const TPreset& preset, const TState& state) const = 0;
  virtual void OnFixPreset(TPreset&) {}
  virtual void OnFixState(const TPreset&, TState&) {}

  TPreset preset;
  TState state;
};

}  // namespace Vadirivu
