/*
 * Stores the state of one point and announces its changes: each setter stores the value first,
 * then raises the signal for that value, then the general `Changed`. Handlers can therefore read
 * the new state back from the point.
 */
#include "puzzle/band/point.h"

namespace Vadirivu::VodavaVozazu::Rubber::Point::Default {

/// Inactive until its pin switches it on.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return _id; }
  void SetID(int id) override { _id = id; }

  Flags GetFlags() const override { return _flags; }
  void SetFlags(Flags flags) override {
    // Setting a flag that is already set ends here, so handlers that set flags again don't go
    // round in circles.
    if (std::exchange(_flags, flags) == flags) return;
    FlagsChanged.Raise(flags);
    Changed.Raise();
  }

  Vector3 Position() const override { return _position; }
  void SetPosition(const Vector3& position) override {
    _position = position;
    PositionChanged.Raise(position);
    Changed.Raise();
  }

  float RadiusIndex() const override { return _radiusIndex; }
  void SetRadiusIndex(float radiusIndex) override {
    _radiusIndex = radiusIndex;
    RadiusIndexChanged.Raise(radiusIndex);
    Changed.Raise();
  }

  // Nothing changes here: the point stays active until a listener acts on the wish.
  void Collapse() override { Collapsed.Raise(); }

 private:
  /// Raises no signals. Its pin decides whether it is active, and its id.
  void OnReset() override {
    _position = Vector3(0);
    _radiusIndex = 1;
    _flags = Flags::None;
    coverIDs.clear();
    hookID = -1;
  }

  int _id = -1;
  Flags _flags = Flags::None;
  Vector3 _position{0};
  float _radiusIndex = 1;
};

static const NamedComponent<Processor> point("Rubber.Point");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Point::Default
