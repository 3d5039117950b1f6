#pragma once

#include "framework/module.h"
#include "puzzle/board/input_layer.h"

namespace Vadirivu::VodavaVozazu::Pin {
namespace Connector {
class IProcessor;
}
namespace DragPath {
class IProcessor;
}
}  // namespace Vadirivu::VodavaVozazu::Pin

namespace Vadirivu::VodavaVozazu::Pin::Input {

/// Where a finger can take hold of a band on a pin.
namespace Collider {
struct InData {
  Connector::IProcessor& connector;
  int id;  // of the input
};
class IProcessor : public IInputColliderProcessor<InData> {
 public:
  virtual float Scale() const { return 1; }
  virtual void SetScale(float) {}
};
}  // namespace Collider

struct InData {
  Connector::IProcessor& connector;
  Ref<DragPath::IProcessor> dragPath;
};

/// What a touch does to a band on a pin. A connector has one for each of its states that answers.
class IProcessor : public IInputProcessor<InData> {
 public:
  Ref<Collider::IProcessor> collider;
};

}  // namespace Vadirivu::VodavaVozazu::Pin::Input
