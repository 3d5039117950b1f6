#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Rubber {
IProcessor::IProcessor() = default;
IProcessor::~IProcessor() = default;

Task<> WaitForFlight(Ref<IProcessor> rubber, CancellationToken token) {
  bool hasFlown = false;
  CancellationSource watch(token);
  rubber->animator->pusher->OnComplete.Subscribe(watch.Token(), [&] { hasFlown = true; });
  co_await WaitUntil([&] { return hasFlown; }, token);
}
}  // namespace Vadirivu::VodavaVozazu::Rubber

namespace Vadirivu::VodavaVozazu::Rubber::Default {

/// Starts its parts one after the other. They hear of a change in that order, too: first the band is drawn
/// anew, then its lines are laid, then the bridges follow.
class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int GetID() const override { return _id; }
  void SetID(int id) override {
    _id = id;
    provider->SetID(id);
  }

 private:
  std::vector<Ref<Bridge::IProcessor>> bridges;
  FIELDS(path, view, provider, physics, animator, bridges)

  void OnInit() override {
    path->Init();
    view->Init({path});
    provider->Init({*this});
    physics->Init({*this});
    animator->Init({*this});
    for (auto& bridge : bridges) bridge->Init({*this});
    animator->main->HideImmediately();  // until the level shows it
    provider->Collected.Subscribe(Token(), [this](CollectID id, int, std::optional<Vector3> target) {
      animator->GetCollector(id).Play(target);
    });
  }

  /// The bridges are switched off meanwhile, so that they don't react to the reset.
  void OnReset() override {
    for (auto& bridge : bridges) bridge->Deactivate();
    SetID(-1);
    targetsThatRubberCanHit.clear();
    view->Reset();
    path->Reset();
    animator->Reset();
    physics->Reset();
    provider->Reset();
    for (auto& bridge : bridges) bridge->Activate();
    animator->main->HideImmediately();
  }

  int _id = -1;
};

static const NamedComponent<Processor> rubber("Rubber");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Default
