#pragma once

#include "puzzle/board/pin/animators.h"
#include "puzzle/board/pin/connector.h"
#include "puzzle/board/pin/drag_path.h"
#include "puzzle/board/pin/path_mover.h"
#include "puzzle/board/pin/view.h"
#include "puzzle/board/target/target.h"

namespace Vadirivu::VodavaVozazu::Pin {

/// A peg on the board, with the bands that are stretched round it. Each of them gets a connector. It is
/// hidden until the level shows it by its main animator.
class IProcessor : public IModuleProcessor<> {
 public:
  IProcessor();
  ~IProcessor() override;

  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}
  virtual int GroupID() const { return -1; }  // a `ColorGroupType`
  virtual void SetGroupID(int) {}
  /// Takes the bands along, which the place of the root alone does not.
  virtual void SetPosition(const Vector3&) {}

  /// The highest layer first.
  virtual std::span<const Ref<Connector::IProcessor>> Connectors() const { return {}; }
  /// False when there is a band on that layer already.
  virtual bool TryRegister(Rubber::IProcessor&, int /*layer*/) { return false; }
  virtual void Unregister(Rubber::IProcessor&) {}
  Signal<Connector::IProcessor&> ConnectorAdded;
  Signal<> ConnectorRemoved;

  Ref<Transform> root;
  Ref<View::IProcessor> view;
  Ref<Animator::IProcessor> animator;
  Ref<PathMover::IProcessor> pathMover;
  Ref<DragPath::IProcessor> dragPath;
  Ref<HittableTarget::IProcessor> pinLockTarget;
};

/// The missing connector when the point belongs to none of them.
Connector::IProcessor& FindConnector(const IProcessor& pin, const Rubber::Point::IProcessor& point);
bool AnyActiveConnectedRubber(const IProcessor& pin);
/// Of all bands that still hold the pin.
void SetInputColliderSize(const IProcessor& pin, float scale);

/// Leads from a collider to its pin.
class Tag final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Ref<IProcessor> pin;
  FIELDS(pin)
};

/// Ties the pin to something else. It lives as long as the pin and is not reset with it.
namespace Bridge {
struct InData {
  Pin::IProcessor& pin;
};
class IProcessor : public IActivatableProcessor<InData> {};
}  // namespace Bridge

}  // namespace Vadirivu::VodavaVozazu::Pin
