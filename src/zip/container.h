#pragma once

#include "puzzle/zips/item.h"
#include "zip/state.h"

// The content of a zip level: a thing, and layers of zips that hold each other.
//
//   container.SetState(state);
//   container.RebuildLockPoints();  // and again after each zip that opens
//   while (container.HasLockedZips()) ...

namespace Vadirivu::ZipPuzzle {

/// A zip in its place: points of a layer, x to the player's right and y up.
struct PlacedZip {
  Ref<Zip::ZipLock> zip;
  int layer = 1;
  Vector2 start{0}, end{0};
};

class ZipContainer : public IModuleProcessor<> {
 public:
  const std::vector<PlacedZip>& Placed() const { return _placed; }
  Ref<Item::ZipLockItem> item;  // the missing one when there is none
  /// Those of all layers, in their order, and then those of the thing.
  std::vector<Ref<Zip::ZipLock>> Zips() const;

  /// Replaces the thing that is there; an id below 0 only removes it.
  virtual void SetItem(int /*id*/) {}
  /// The missing zip when it would cross another one of its layer. The end only gives the direction.
  virtual Zip::ZipLock& TryAddZip(int /*layer*/, const Vector2& /*start*/, const Vector2& /*end*/) {
    return None<Zip::ZipLock>();
  }

  void SetState(const Save::ZipContainerStateData& state);
  Save::ZipContainerStateData GetState() const;

  // An empty one has none.
  bool HasLockedZips() const;
  bool AnyZipsMoved() const;
  /// Holds each zip where the first locked one of a higher layer lies across it.
  void RebuildLockPoints() const;

 protected:
  std::vector<PlacedZip> _placed;
  int _itemId = -1;
};

}  // namespace Vadirivu::ZipPuzzle
