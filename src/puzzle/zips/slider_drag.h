#pragma once

#include "framework/input.h"
#include "puzzle/zips/zip.h"

namespace Vadirivu::ZipPuzzle {

/// A finger on the slider of a zip, and the sound of that. While one finger drags, others change nothing; one
/// that only rests there gives way. It lets go by itself when the zip has opened or is held.
class SliderDrag {
 public:
  /// `Begin` at the first touch, `MoveTo` in each frame, `End` when the finger is lifted. A blocked zip is
  /// told of the press.
  void Begin(const ToolKit::InputData& finger);
  int Finger() const { return _finger; }  // that drags; -1 is none
  /// The dragged zip, or the missing one when this finger holds none.
  Zip::ZipLock& ZipOf(const ToolKit::InputData& finger) const;
  void MoveTo(const ToolKit::InputData& finger, const Vector3& point);
  void End(const ToolKit::InputData& finger);
  void End();  // whatever finger it is

 private:
  void LetGo();

  Ref<Zip::ZipLock> _zip;
  int _finger = -1;
  bool _isResting = false;
  float _lastProgress = 0;
  CancellationSource _dragging;
};

/// Where a finger points on a zip: on the plane that holds the zip and faces the finger.
Vector3 PointUnderFinger(const Zip::ZipLock& zip, const Engine::Ray& finger);

}  // namespace Vadirivu::ZipPuzzle
