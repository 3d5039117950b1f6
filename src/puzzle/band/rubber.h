#pragma once

#include "puzzle/band/animator.h"
#include "puzzle/band/view/view.h"

namespace Vadirivu::VodavaVozazu {

namespace HittableTarget {
enum class SkinType;
}

namespace Rubber {

/// A rubber band on the board. Pins give it its points; `Reset` readies it for its next use.
class IProcessor : public IModuleProcessor<> {
 public:
  IProcessor();
  ~IProcessor() override;

  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}

  bool HasActivePoints() const { return path->GetActivePointsCount() > 0; }
  /// Nobody can touch a hidden band.
  bool IsShown() const { return view->Object().IsActive(); }

  std::vector<HittableTarget::SkinType> targetsThatRubberCanHit;

  Ref<Path::IProcessor> path;
  Ref<View::IProcessor> view;
  Ref<Provider::IProcessor> provider;
  Ref<Physics::IProcessor> physics;
  Ref<Animator::IProcessor> animator;
};

/// Until it has flown off the board.
Task<> WaitForFlight(Ref<IProcessor> rubber, CancellationToken token);

}  // namespace Rubber
}  // namespace Vadirivu::VodavaVozazu
