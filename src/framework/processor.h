#pragma once

#include <algorithm>
#include <cassert>
#include <optional>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/signal.h"
#include "engine/scene/template.h"
#include "framework/living_features.h"
#include "toolkit/async_ticker.h"

// A feature is an interface, which is also what the missing feature does, and its variants at work:
//
//   namespace Lamp {
//   class IProcessor : public IModuleProcessor<> {
//    public:
//     virtual void Light() {}
//   };
//   namespace Default {
//   class Processor final : public ModuleProcessorBase<IProcessor> {
//     void OnInit() override { RunTick(); }
//     void OnTick(float deltaTime) override { _age += deltaTime; }
//     void Light() override { bulb->SetActive(true); }
//     Ref<SceneObject> bulb;
//     FIELDS(bulb)
//   };
//   static const NamedComponent<Processor> lamp("Lamp");
//   }}

namespace Vadirivu {

using Engine::Asset, Engine::CancellationSource, Engine::CancellationToken, Engine::Color, Engine::Delay,
    Engine::Forever, Engine::ListedDictionary, Engine::LogError, Engine::LogInfo, Engine::LogWarning,
    Engine::NamedComponent, Engine::NameOf, Engine::NextFrame, Engine::None, Engine::Pace, Engine::Phase,
    Engine::Quaternion, Engine::Random, Engine::Ref, Engine::SceneObject, Engine::Signal, Engine::Task,
    Engine::Template, Engine::Transform, Engine::Vector2, Engine::Vector3, Engine::Vector4, Engine::WaitUntil;

struct NoneData {};

/// "name: Game/Board/Pin", for a developer who is looking for something.
const Engine::Component& LogName(const Engine::Component& component);
/// Reports misuse. The game goes on.
void LogUnexpectedBehaviour(const std::string& message, const Engine::Component& component);

/// A feature as the others see it. The bodies of an interface are what the missing feature does. Parts and
/// signals are plain members of it: by default they are missing and silent.
///
/// `TBase` is an interface that many features share and others want to list: `IActivatable`, `IAsyncLoop`,
/// `IAnimator`, `ILoader`, `IInput`. Each of them has a short name: `IActivatableProcessor<InData>`.
template <class TInData = NoneData, class TBase = Engine::Component>
class IModuleProcessor : public TBase {
 public:
  using InData = TInData;
  static constexpr bool isNeeded = false;

  /// Starts the feature with the data that it works on. Its holder calls this, in an order of its own choice.
  /// Another call only brings other data.
  virtual void Init(const InData& = {}) {}
  virtual bool IsInitialized() const { return false; }
  /// Back to how it was after `Init`, for the next use of a pooled object.
  virtual void Reset() {}
  /// Ends only this feature. Otherwise it ends with its object.
  virtual void Dispose() {}
  Signal<> Inited, Disposed;
};

/// Starts features in their order, each with the same data.
template <class List, class InData = NoneData>
void InitModules(List& modules, const InData& data = {}) {
  for (auto& module : modules) module->Init(data);
}

/// A feature at work. It hands its `Token` to everything that it starts.
template <class IProcessor>
class ModuleProcessorBase : public IProcessor {
 public:
  using InData = typename IProcessor::InData;

  void Init(const InData& data = {}) final {
    if (_data) return void(_data.emplace(data));
    FeatureStart start(*this);
    _data.emplace(data);
    BeforeOnInit();
    OnInit();
    AfterOnInit();
    _isInitialized = true;
    this->Inited.Raise();
  }
  bool IsInitialized() const final { return _isInitialized; }
  void Reset() final {
    if (!_data) return;
    _untilReset.Restart();
    OnReset();
  }
  void Dispose() final {
    if (this->HasEnded()) return LogUnexpectedBehaviour("multiple dispose call", *this);
    this->End();
  }

 protected:
  virtual void OnInit() {}
  virtual void OnReset() {}
  virtual void OnDispose() {}  // not without `OnInit`
  virtual void OnTick(float /*deltaTime*/) {}

  // For the bases of many features, which then needn't be called from those above.
  virtual void BeforeOnInit() {}
  virtual void AfterOnInit() {}
  virtual void AfterOnDispose() {}

  /// Ticks once a frame, the first time in the next run of the phase, until `StopTick` or the end.
  void RunTick(Phase timing = Phase::Update) {
    _ticker.Run(timing, this->Token(), [this](float deltaTime) { OnTick(deltaTime); });
  }
  void StopTick() { _ticker.Stop(); }

  const InData& Data() const {
    assert(_data && "Init comes first");
    return *_data;
  }
  /// For everything that must end before a pooled object is used again.
  CancellationToken TokenUntilReset() const { return _untilReset.Token(); }

 private:
  void OnDestroy() final {
    StopTick();
    if (!_data) return;
    FeatureStart::End(*this);
    OnDispose();
    this->Disposed.Raise();
    AfterOnDispose();
  }

  std::optional<InData> _data;
  bool _isInitialized = false;
  AsyncTicker _ticker;
  CancellationSource _untilReset{this->Token()};
};

}  // namespace Vadirivu
