#pragma once

#include "engine/core/fields.h"

namespace Vadirivu::VodavaVozazu::Rules {

/// How a band is tied to one of its pins.
NAMED_ENUM(ConnectionState,  //
           None,             // the band has let go of the pin
           OnPin,            // free to go
           Locked,           // caught by another band, or what lies above is locked
           Stuck,            // let go, and caught on another band on its way
           Covered           // a band above still holds the pin
)

/// It follows from the band's own point there, and from the next higher band on the pin.
inline ConnectionState StateBelow(ConnectionState above, bool isActive, bool isLocked, bool isStuck) {
  using enum ConnectionState;
  if (above == OnPin || above == Covered) return Covered;
  if (above == Locked) return Locked;
  return !isActive ? None : isLocked ? Locked : isStuck ? Stuck : OnPin;
}

}  // namespace Vadirivu::VodavaVozazu::Rules
