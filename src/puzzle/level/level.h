#pragma once

#include "puzzle/band/rubber.h"
#include "puzzle/board/collectable/collectable.h"
#include "puzzle/board/pin/pin.h"
#include "puzzle/board/zone/gate.h"
#include "puzzle/level/level_data.h"
#include "puzzle/zips/item.h"

namespace Vadirivu::VodavaVozazu::Level {

/// To add or remove while walking through a list, walk through a copy.
template <class T>
using Objects = std::vector<Ref<T>>;

/// Everything that stands on the board, each kind in the order in which it came. Removed objects wait in a
/// pool for their next use.
class IProcessor : public IModuleProcessor<> {
 public:
  IProcessor();
  ~IProcessor() override;

  Objects<Rubber::IProcessor> rubbers;
  Objects<Pin::IProcessor> pins;
  Objects<Collectable::IProcessor> collectables;
  Objects<Zone::IProcessor> zones;
  Objects<Gate::IProcessor> gates;
  Objects<HittableTarget::IProcessor> hittableTargets;
  Ref<ZipPuzzle::Item::ZipLockItem> zipItem;  // few levels have one

  // With id -1, bands and pins get a fresh one. Without a template for its kind, it is the missing object.
  virtual Rubber::IProcessor& CreateRubber(int /*id*/ = -1) { return None<Rubber::IProcessor>(); }
  virtual void RemoveRubber(Rubber::IProcessor&) {}
  virtual Pin::IProcessor& CreatePin(int /*id*/ = -1) { return None<Pin::IProcessor>(); }
  virtual void RemovePin(Pin::IProcessor&) {}
  virtual Collectable::IProcessor& CreateCollectable(CollectableType) {
    return None<Collectable::IProcessor>();
  }
  virtual void RemoveCollectable(Collectable::IProcessor&) {}
  virtual Zone::IProcessor& CreateZone(ZoneType, int /*id*/) { return None<Zone::IProcessor>(); }
  virtual void RemoveZone(Zone::IProcessor&) {}
  virtual Gate::IProcessor& CreateGate(int /*id*/) { return None<Gate::IProcessor>(); }
  virtual void RemoveGate(Gate::IProcessor&) {}
  virtual HittableTarget::IProcessor& CreateHittableTarget(int /*id*/) {
    return None<HittableTarget::IProcessor>();
  }
  virtual void RemoveHittableTarget(HittableTarget::IProcessor&) {}
  /// Replaces the one there is; an id below 0 makes none.
  virtual void CreateZipItem(const ZipItemData&) {}

  // After the lists have changed, before a removed object is reset.
  Signal<Rubber::IProcessor&> RubberCreated, RubberRemoved;
  Signal<Pin::IProcessor&> PinCreated, PinRemoved;
  Signal<Collectable::IProcessor&> CollectableCreated;
  Signal<Zone::IProcessor&> ZoneCreated;
  Signal<Gate::IProcessor&> GateCreated;
  Signal<HittableTarget::IProcessor&> HittableTargetCreated, HittableTargetRemoved;
};

/// Ties something to the bands and pins of the level; active from the start.
namespace Bridge {
struct InData {
  Level::IProcessor& level;
};
class IProcessor : public IActivatableProcessor<InData> {};
}  // namespace Bridge

}  // namespace Vadirivu::VodavaVozazu::Level
