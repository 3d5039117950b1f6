#pragma once

#include "puzzle/zips/zip.h"

// A thing that zips keep shut: a jacket, a tent. It opens when the last of its own zips is unlocked, and
// shows what is in it. Its zips go where it goes.

namespace Vadirivu::ZipPuzzle::Item {

class ZipLockItem : public IModuleProcessor<> {
 public:
  /// Shows or hides what is seen of it.
  virtual void SetActive(bool) {}
  /// All its zips are.
  bool IsUnlocked() const;
  /// Restores its zips as they were saved, from the first on. If one side has more, the rest stays as it is.
  virtual void Restore(std::span<const float> /*progress*/) {}

  std::vector<Ref<Zip::ZipLock>> zips;
  Ref<IAnimator<>> bounceAnimator;           // as long as nobody has touched anything
  Ref<IAnimator<>> unlockAnimator, content;  // it opens, and what is in it comes out: by themselves
  ID CameraBlendPositionType, CameraBlendToPositionType;  // how it is seen at first, and while it is played
  float BlockPointOffset = 0.02f;  // how far before a crossing its zips stop, in parts of their length
};

}  // namespace Vadirivu::ZipPuzzle::Item
