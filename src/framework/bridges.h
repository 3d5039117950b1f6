#pragma once

#include "framework/processor.h"

namespace Vadirivu {

/// Bridges tie a feature to others without its knowing: its data lists them, in the order in which they
/// start. All get the same argument, and they end in the opposite order.
///
///   "bridges": [{ "Zip.Sounds": {} }, { "Zip.Hints": {} }]
///
///   BridgeContainer<Bridge::IProcessor> bridges;
///   bridges.InitBridges({*this});
template <class IProcessor>
class BridgeContainer {
 public:
  void InitBridges(const typename IProcessor::InData& data) { InitModules(_bridges, data); }
  void DisposeBridges() {
    for (auto bridge = _bridges.rbegin(); bridge != _bridges.rend(); ++bridge) (*bridge)->Dispose();
    _bridges.clear();
  }
  auto begin() const { return _bridges.begin(); }
  auto end() const { return _bridges.end(); }

  friend void Visit(Engine::FieldVisitor& visitor, BridgeContainer& bridges) {
    Visit(visitor, bridges._bridges);
  }

 private:
  std::vector<Ref<IProcessor>> _bridges;
};

/// Something that fills up.
class IProgress : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual float Progress() const { return 0; }
  virtual float MaxProgress() const { return 0; }
  virtual void SetProgress(float /*progress*/, float /*maxProgress*/) {}
  Signal<> ProgressChanged;

  void SetProgress(float progress) { SetProgress(progress, MaxProgress()); }
  void AddProgress(float progress) { SetProgress(Progress() + progress); }
  float ProgressToMaxProgressDifference() const { return MaxProgress() - Progress(); }
  bool ProgressIsFull() const { return Progress() >= MaxProgress(); }
};

}  // namespace Vadirivu
