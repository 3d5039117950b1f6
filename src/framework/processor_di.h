#pragma once

#include <typeindex>
#include <unordered_map>

#include "framework/processor.h"

// Features find each other by their interfaces:
//
//   SharedData::DI().Register<Saver::IProcessor>(saver);
//   auto& saver = SharedData::DI().TryResolve<Saver::IProcessor>();
//
// An interface that nobody has registered gives the missing feature. While a feature starts its parts it may
// open a registry of its own, which ends with the scope: `ProcessorDI scope(SharedData::DI());`.

namespace Vadirivu {

class ProcessorDI {
 public:
  ProcessorDI() = default;
  explicit ProcessorDI(const ProcessorDI& parent) : _parent(&parent) {}
  ProcessorDI& operator=(const ProcessorDI&) = delete;

  /// Found under this interface alone, and only until the feature ends. The latest one counts.
  template <class IProcessor>
  void Register(std::type_identity_t<IProcessor>& processor) {
    _processors[typeid(IProcessor)] = {&processor, processor.Life()};
  }

  template <class IProcessor>
  bool Has() const {
    return Find(typeid(IProcessor)) != nullptr;
  }
  /// Says nothing when there is none.
  template <class IProcessor>
  IProcessor& Resolve() const {
    auto* found = Find(typeid(IProcessor));
    return found ? *static_cast<IProcessor*>(found) : None<IProcessor>();
  }
  /// Logs an error when there is none.
  template <class IProcessor>
  IProcessor& TryResolve() const {
    if (!Has<IProcessor>()) ReportMissing(typeid(IProcessor));
    return Resolve<IProcessor>();
  }

  void Clear() { _processors.clear(); }

 private:
  struct Entry {
    void* processor = nullptr;
    std::weak_ptr<void> life;
  };
  void* Find(const std::type_info& type) const;
  static void ReportMissing(const std::type_info& type);

  std::unordered_map<std::type_index, Entry> _processors;
  const ProcessorDI* _parent = nullptr;
};

/// Data that the whole game shares.
class SharedData {
 public:
  /// The root registry. It is empty until the start-up reaches the game.
  static ProcessorDI& DI();
  /// True from the start of the program to the end of the main loop's first frame: things that would move are
  /// put in their places instead.
  static inline bool IsFirstLoop = true;
  /// The game's name still covers all that has been prepared.
  static inline bool IsNameSeen = false;
  /// Whether this is the first launch of the installation.
  static inline bool IsFirstRun = false;

  // The player's balances as last read or written.
  static inline int SoftRubbers = 0;
  static inline int SoftGems = 0;
  static inline int TempGems = 0;  // earned in this pass of the main loop

  /// Never the same twice; the first is 100000.
  static int GenerateID() { return _idCounter++; }

  /// As it is when the program starts: for tests.
  static void Reset();

 private:
  static inline int _idCounter = 100000;
};

template <class Refreshable>
void RefreshInLoop(Refreshable& refreshable) {
  SharedData::IsFirstLoop ? refreshable.RefreshImmediately() : refreshable.Refresh();
}

}  // namespace Vadirivu
