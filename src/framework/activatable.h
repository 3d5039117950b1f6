#pragma once

#include "framework/processor.h"

// A feature that is switched on and off. What runs only while it is on, gets its `ActivatableToken`:
//
//   class Processor final : public ActivatableProcessorBase<IProcessor> {
//     void OnActivate() override { Blink(ActivatableToken()).Forget(); }
//     void OnDeactivate() override { lamp->SetActive(false); }
//   };

namespace Vadirivu {

class IActivatable : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  // Each does nothing, and raises no signal, when it is already in that state.
  virtual void Activate() {}
  virtual void Deactivate() {}
  virtual bool IsActive() const { return false; }
  /// Cancelled by `Deactivate`. Each activation has a new one.
  virtual CancellationToken ActivatableToken() const { return {}; }
  Signal<> Activated, Deactivated;

  void SetActive(bool isActive) { isActive ? Activate() : Deactivate(); }
  void ReActivate() {
    Deactivate();
    Activate();
  }
};

/// At once, if the token is cancelled already. `token.Forget` takes the returned number, and takes this back.
inline int DeactivateOnCancellation(IActivatable& activatable, const CancellationToken& token) {
  return token.OnCancel([activatable = Ref<IActivatable>(activatable)] { activatable->Deactivate(); });
}

template <class TInData = NoneData>
using IActivatableProcessor = IModuleProcessor<TInData, IActivatable>;

/// The state that it starts in is applied after `OnInit`, and raises no signal.
template <class IProcessor>
class ActivatableProcessorBase : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsActive() const final { return _isActive; }
  void Activate() final {
    if (std::exchange(_isActive, true)) return;
    _untilDeactivated.Restart();
    OnActivate();
    this->Activated.Raise();
  }
  void Deactivate() final {
    if (!std::exchange(_isActive, false)) return;
    _untilDeactivated.Cancel();
    OnDeactivate();
    this->Deactivated.Raise();
  }
  CancellationToken ActivatableToken() const final { return _untilDeactivated.Token(); }

 protected:
  virtual void OnActivate() {}
  virtual void OnDeactivate() {}

  /// The state that it starts in and that `ResetActiveState` brings back.
  virtual bool GetBaseActiveState() const { return false; }
  void ResetActiveState() { this->SetActive(GetBaseActiveState()); }

  void AfterOnInit() override {
    _isActive = GetBaseActiveState();
    _isActive ? OnActivate() : OnDeactivate();
  }
  void AfterOnDispose() override { Deactivate(); }

 private:
  bool _isActive = false;
  CancellationSource _untilDeactivated{this->Token()};
};

/// Runs an asynchronous method while it is on.
class ActivatableAsyncMethod {
 public:
  explicit ActivatableAsyncMethod(std::function<Task<>(CancellationToken)> method)
      : _method(std::move(method)) {}

  bool IsActive() const { return _isActive; }
  void Activate() {
    if (std::exchange(_isActive, true)) return;
    _running.Restart();
    _method(_running.Token()).Forget();
  }
  void Deactivate() {
    if (std::exchange(_isActive, false)) _running.Cancel();
  }
  void ReActivate() {
    Deactivate();
    Activate();
  }

 private:
  std::function<Task<>(CancellationToken)> _method;
  bool _isActive = false;
  CancellationSource _running;
};

}  // namespace Vadirivu
