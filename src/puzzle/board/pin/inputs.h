#pragma once

#include "framework/module.h"

namespace Vadirivu::ToolKit {
struct InputData;
struct IntersectInfo;
enum class InputActionType;
}  // namespace Vadirivu::ToolKit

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
class IProcessor : public IActivatableProcessor<InData> {
 public:
  virtual int GetID() const { return -1; }
  virtual float Scale() const { return 1; }
  virtual void SetScale(float) {}
};
}  // namespace Collider

struct InData {
  Connector::IProcessor& connector;
  Ref<DragPath::IProcessor> dragPath;
};

/// What a touch does to a band on a pin. A connector has one for each of its states that answers.
class IProcessor : public IActivatableProcessor<InData> {
 public:
  virtual int GetID() const { return -1; }
  virtual int Layer() const { return -1; }
  virtual bool IsBlocking() const { return false; }
  virtual int GetActionsCount(ToolKit::InputActionType) const { return 0; }

  virtual void OnInputDown(const ToolKit::InputData&) {}
  virtual void OnInputDrag(const ToolKit::InputData&) {}
  virtual void OnInputUp(const ToolKit::InputData&) {}
  virtual void OnInputClick(const ToolKit::InputData&) {}
  virtual void OnInputClickFailed(const ToolKit::InputData&) {}

  Ref<Collider::IProcessor> collider;
};

}  // namespace Vadirivu::VodavaVozazu::Pin::Input
