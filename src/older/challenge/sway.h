#pragma once

#include "band_challenge/item/item.h"

namespace Vadirivu::Older {

/// A thing that waits isn't quite at rest: it goes up and down, ever less the tighter it is squeezed.
class Sway final : public Engine::Component {
 public:
  /// How far it is from its place after a frame.
  const Vector3& Move(float squeezed, float delta);

 private:
  void OnCreate() override;

  Vector3 _offset{0}, _speed{0}, _target{NextTarget()};
  static Vector3 NextTarget();
};

}  // namespace Vadirivu::Older
