/*
 * Holds the modules that animate one band and treats them as a unit: OnInit hands each the band's
 * data, and OnReset returns them all to their start. Other code reaches most modules directly
 * through the interface's fields, but the way to collect a band is chosen by id through
 * GetCollector.
 */
#include "puzzle/band/animator.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator {
IProcessor::IProcessor() = default;
IProcessor::~IProcessor() = default;
}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Collector::IProcessor& GetCollector(CollectID id) const override {
    auto collector = std::ranges::find(collectors, id, [](auto& entry) { return entry.first; });
    // An id without an entry gets the default, so callers needn't check the result.
    return collector == collectors.end() ? *defaultCollector : *collector->second;
  }

 private:
  ListedDictionary<CollectID, Ref<Collector::IProcessor>> collectors;
  Ref<Collector::IProcessor> defaultCollector;
  FIELDS(vibration, lock, collapse, goodAttention, badAttention, pusher, main, neon, collectors,
         defaultCollector)

  void OnInit() override {
    // A module added to the fields needs a line both here and in OnReset.
    vibration->Init(Data());
    lock->Init(Data());
    collapse->Init(Data());
    goodAttention->Init(Data());
    badAttention->Init(Data());
    pusher->Init(Data());
    // Its interface isn't built on the band's data, so it gets none.
    main->Init();
    neon.Init(Data());
    // All are prepared, as the id is known only when a collector is asked for.
    for (auto& [id, collector] : collectors) collector->Init(Data());
    defaultCollector->Init(Data());
  }

  void OnReset() override {
    vibration->Reset();
    lock->Reset();
    collapse->Reset();
    goodAttention->Reset();
    badAttention->Reset();
    pusher->Reset();
    main->Reset();
    neon.Reset();
    for (auto& [id, collector] : collectors) collector->Reset();
    defaultCollector->Reset();
  }
};

static const NamedComponent<Processor> animator("Rubber.Animator");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Default
