#pragma once

#include <cassert>
#include <optional>

#include "engine/core/signal.h"
#include "engine/scene/template.h"

namespace Vadirivu {

using Engine::Asset, Engine::CancellationSource, Engine::CancellationToken, Engine::ListedDictionary,
    Engine::NamedComponent, Engine::NextFrame, Engine::None, Engine::Phase, Engine::Ref, Engine::SceneObject,
    Engine::Signal, Engine::Task, Engine::Template, Engine::Transform, Engine::Vector3;

struct NoneData {};

/// A feature as the others see it. The bodies of an interface are what the missing feature does. Parts and
/// signals are plain members of it: by themselves they are missing and silent.
template <class TInData = NoneData>
class IModuleProcessor : public Engine::Component {
 public:
  using InData = TInData;
  static constexpr bool isNeeded = false;

  /// Starts the feature with what it works on. Whoever holds it calls this, in an order of its own choice.
  virtual void Init(const InData& = {}) {}
  /// Back to how it was after `Init`, for the next use of a pooled object.
  virtual void Reset() {}
};

/// A feature at work.
template <class IProcessor>
class ModuleProcessorBase : public IProcessor {
 public:
  using InData = typename IProcessor::InData;

  void Init(const InData& data) final {
    if (_data) return;
    _data.emplace(data);
    OnInit();
  }
  void Reset() final {
    if (!_data) return;
    _untilReset.Restart();
    OnReset();
  }

 protected:
  virtual void OnInit() {}
  virtual void OnReset() {}
  virtual void OnDispose() {}  // not without `OnInit`

  const InData& Data() const {
    assert(_data && "Init comes first");
    return *_data;
  }
  /// For all that must not reach the next use of a pooled object.
  CancellationToken TokenUntilReset() const { return _untilReset.Token(); }

 private:
  void OnDestroy() final {
    if (_data) OnDispose();
  }

  std::optional<InData> _data;
  CancellationSource _untilReset{this->Token()};
};

/// A feature that is switched on and off.
template <class TInData = NoneData>
class IActivatableProcessor : public IModuleProcessor<TInData> {
 public:
  virtual bool IsActive() const { return false; }
  virtual void Activate() {}
  virtual void Deactivate() {}
  Signal<> Activated, Deactivated;
};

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

 protected:
  virtual bool GetBaseActiveState() const { return false; }
  virtual void OnActivate() {}
  virtual void OnDeactivate() {}

  /// Takes the base state, without a signal. Who overrides this, calls it where that state must stand.
  void OnInit() override {
    _isActive = GetBaseActiveState();
    _isActive ? OnActivate() : OnDeactivate();
  }
  void OnDispose() override { Deactivate(); }
  void ResetActiveState() { GetBaseActiveState() ? Activate() : Deactivate(); }

  CancellationToken ActivatableToken() const { return _untilDeactivated.Token(); }

 private:
  bool _isActive = false;
  CancellationSource _untilDeactivated{this->Token()};
};

}  // namespace Vadirivu
