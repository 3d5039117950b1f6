#pragma once

#include "framework/module.h"

namespace Vadirivu::VodavaVozazu::Rubber::Point {

/// The state of a point. A point that is covered on its own pin is one of a covered band, too.
enum class Flags {
  None = 0,
  Animated = 1,       // slides, or moves by itself
  Locked = 2,         // another band hangs on this one
  Stuck = 4,          // hangs on another band
  PathCovered = 8,    // some point of the band is covered
  PointCovered = 24,  // another band lies above it on its pin
  Busy = 32           // in the player's hand
};

/// Where a band bends round a pin. An active point belongs to the band's outline; it is switched off when the
/// band has let go of the pin.
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int GetID() const { return -1; }  // one of a kind among the points of all bands
  virtual void SetID(int) {}

  virtual Flags GetFlags() const { return Flags::None; }
  /// Raises no signal when they stay the same.
  virtual void SetFlags(Flags) {}
  bool Has(Flags flag) const {
    return (static_cast<int>(GetFlags()) & static_cast<int>(flag)) == static_cast<int>(flag);
  }
  void Set(Flags flag, bool isSet) {
    int flags = static_cast<int>(GetFlags()), bits = static_cast<int>(flag);
    SetFlags(static_cast<Flags>(isSet ? flags | bits : flags & ~bits));
  }

  /// In the world. Setting it always raises a signal, even when it stays the same.
  virtual Vector3 Position() const { return Vector3(0); }
  virtual void SetPosition(const Vector3&) {}
  /// How wide a band of two points bends round this one: 0 to 1.
  virtual float RadiusIndex() const { return 0; }
  virtual void SetRadiusIndex(float) {}

  /// The player wants the band to let go here. Whether it does is up to the band.
  virtual void Collapse() {}

  Vector3 forward{0, 0, 1};   // toward the inside of the band
  std::vector<int> coverIDs;  // the bands above, when it is covered
  int hookID = -1;            // the band that it hangs on, or hung on last

  Signal<Flags> FlagsChanged;
  Signal<const Vector3&> PositionChanged;
  Signal<float> RadiusIndexChanged;
  Signal<> Changed;  // after each of these
  Signal<> Collapsed;
};

}  // namespace Vadirivu::VodavaVozazu::Rubber::Point
