#pragma once

#include <tuple>

#include "framework/async_token.h"
#include "framework/processor_di.h"

// Brings one piece of content into the scene and takes it out again. Its preset, if it has one, says which:
//
//   class IProcessor : public ILoaderProcessor<NoneData, int> {};   // a level, by its id
//   class Processor final : public LoaderProcessorBase<IProcessor> {
//     void OnLoadImmediately(int id) override { ... }
//     Task<> OnAsyncLoad(int id, AsyncTokenEXT t) override { ... }
//     void OnUnloadImmediately() override { ... }                   // also of what is loaded by half
//     Task<> OnAsyncUnload(AsyncTokenEXT t) override { ... }
//   };
//   co_await AsyncLoadInLoop(*loader, id, t);

namespace Vadirivu {

enum class LoadState { Loading, Loaded, Unloading, Unloaded };

/// A call that doesn't fit the state does nothing and returns at once.
template <class... Preset>
class ILoader : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  virtual Vadirivu::LoadState LoadState() const { return Vadirivu::LoadState::Unloaded; }
  virtual std::tuple<Preset...> LoadedPreset() const { return {}; }
  virtual void LoadImmediately(Preset...) {}
  virtual Task<> AsyncLoad(Preset..., AsyncTokenEXT) { co_return; }
  Signal<Preset...> Loaded;

  /// Cuts a load short that is still going on.
  virtual void UnloadImmediately() {}
  virtual Task<> AsyncUnload(AsyncTokenEXT) { co_return; }
  Signal<> Unloaded;
};

template <class TInData = NoneData, class... Preset>
using ILoaderProcessor = IModuleProcessor<TInData, ILoader<Preset...>>;

template <class IProcessor, class TLoader>
class LoaderProcessorBaseOf;

template <class... Preset>
ILoader<Preset...> LoaderOf(const ILoader<Preset...>&);

template <class IProcessor, class... Preset>
class LoaderProcessorBaseOf<IProcessor, ILoader<Preset...>> : public ModuleProcessorBase<IProcessor> {
 public:
  Vadirivu::LoadState LoadState() const final { return _state; }
  /// What was loaded last, until it is unloaded.
  std::tuple<Preset...> LoadedPreset() const final { return _preset; }

  void LoadImmediately(Preset... preset) final {
    if (_state != LoadState::Unloaded) return;
    _state = LoadState::Loading;
    int operation = ++_operation;
    try {
      OnBeforeLoad();
      OnLoadImmediately(preset...);
    } catch (...) {
      BreakOff(operation);
      throw;
    }
    if (operation == _operation) FinishLoad(preset...);
  }

  Task<> AsyncLoad(Preset... preset, AsyncTokenEXT t) final {
    if (_state != LoadState::Unloaded) co_return;
    auto cancellation = Begin(LoadState::Loading, t);
    int operation = _operation;
    try {
      OnBeforeLoad();
      co_await OnAsyncLoad(preset..., AsyncTokenEXT(t, cancellation->Token()));
    } catch (...) {
      BreakOff(operation);
      throw;
    }
    if (operation == _operation) FinishLoad(preset...);
  }

  void UnloadImmediately() final {
    if (_state == LoadState::Unloaded) return;
    ++_operation;
    if (_running) _running->Cancel();
    OnUnloadImmediately();
    FinishUnload();
  }

  Task<> AsyncUnload(AsyncTokenEXT t) final {
    if (_state == LoadState::Unloaded) co_return;
    if (_state == LoadState::Loading && _running) _running->Cancel();
    auto cancellation = Begin(LoadState::Unloading, t);
    int operation = _operation;
    try {
      co_await OnAsyncUnload(AsyncTokenEXT(t, cancellation->Token()));
    } catch (...) {
      BreakOff(operation);
      throw;
    }
    if (operation == _operation) FinishUnload();
  }

 protected:
  virtual void OnBeforeLoad() {}
  virtual void OnLoadImmediately(Preset...) = 0;
  virtual Task<> OnAsyncLoad(Preset..., AsyncTokenEXT) = 0;
  virtual void OnUnloadImmediately() = 0;
  virtual Task<> OnAsyncUnload(AsyncTokenEXT) = 0;

 private:
  /// Each operation has a number: one that ends when another has begun, changes nothing any more.
  std::shared_ptr<CancellationSource> Begin(Vadirivu::LoadState state, const AsyncTokenEXT& t) {
    ++_operation;
    _state = state;
    _running = std::make_shared<CancellationSource>(t);
    return _running;
  }
  /// After a failure or a cancellation nothing of the content stays, and it can be loaded again.
  void BreakOff(int operation) {
    if (operation == _operation && !this->HasEnded()) UnloadImmediately();
  }
  void FinishLoad(Preset... preset) {
    _state = LoadState::Loaded;
    _preset = {preset...};
    this->Loaded.Raise(preset...);
  }
  void FinishUnload() {
    _state = LoadState::Unloaded;
    _preset = {};
    this->Unloaded.Raise();
  }

  Vadirivu::LoadState _state = LoadState::Unloaded;
  std::tuple<Preset...> _preset;
  int _operation = 0;
  std::shared_ptr<CancellationSource> _running;
};

template <class IProcessor>
using LoaderProcessorBase =
    LoaderProcessorBaseOf<IProcessor, decltype(LoaderOf(std::declval<const IProcessor&>()))>;

/// At once during the first loop, and without anybody noticing; afterwards in its time.
template <class... Preset>
Task<> AsyncLoadInLoop(ILoader<Preset...>& loader, std::type_identity_t<Preset>... preset, AsyncTokenEXT t) {
  if (!SharedData::IsFirstLoop) co_return co_await loader.AsyncLoad(preset..., t);
  loader.LoadImmediately(preset...);
}
template <class... Preset>
Task<> AsyncUnloadInLoop(ILoader<Preset...>& loader, AsyncTokenEXT t) {
  if (!SharedData::IsFirstLoop) co_return co_await loader.AsyncUnload(t);
  loader.UnloadImmediately();
}

}  // namespace Vadirivu
