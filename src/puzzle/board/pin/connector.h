#pragma once

#include <span>

#include "puzzle/board/pin/inputs.h"
#include "puzzle/rules/holds.h"

namespace Vadirivu::VodavaVozazu::Rubber {
class IProcessor;
namespace Point {
class IProcessor;
}
}  // namespace Vadirivu::VodavaVozazu::Rubber

namespace Vadirivu::VodavaVozazu::Pin {
class IProcessor;
}

namespace Vadirivu::VodavaVozazu::Pin::Connector {

using Rules::ConnectionState;

struct InData {
  Pin::IProcessor& pin;
  Ref<Rubber::IProcessor> rubber;
  int layer;
};

/// Holds one band on one pin, on the band's layer. Only the input of its state is switched on.
class IProcessor : public IActivatableProcessor<InData> {
 public:
  virtual int GetID() const { return -1; }  // the band's
  virtual int Layer() const { return 0; }
  /// Where the band bends round the pin: each layer stands further out.
  virtual Vector3 Position() const { return Vector3(0); }

  /// `Locked` while it is hard-locked, whatever was set.
  virtual ConnectionState State() const { return ConnectionState::None; }
  virtual void SetState(ConnectionState) {}
  /// A lock from outside, of the level or of a target.
  virtual bool IsHardLocked() const { return false; }
  virtual void SetHardLocked(bool) {}
  Signal<ConnectionState, int> StateChanged;  // with the band's id

  Signal<> HardLockChanged;

  virtual std::span<const Ref<Input::IProcessor>> GetAllInputs() const { return {}; }

  Ref<Transform> root;
  Ref<Rubber::IProcessor> rubber;
  Ref<Rubber::Point::IProcessor> point;
  Ref<Input::IProcessor> input;  // of its state
};

}  // namespace Vadirivu::VodavaVozazu::Pin::Connector
