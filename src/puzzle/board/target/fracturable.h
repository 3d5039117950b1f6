#pragma once

#include "engine/physics/physics.h"
#include "engine/tween/tween.h"
#include "framework/module.h"

namespace Vadirivu {

/// How something flies to pieces.
struct Blast {
  Vector3 gravity{0, -14, 0};  // of the pieces
  float strength = 5, radius = 2;
  Engine::ForceMode mode = Engine::ForceMode::VelocityChange;
  Vector3 push{0};  // on all of them alike
  Engine::ForceMode pushMode = Engine::ForceMode::VelocityChange;
  float duration = 1.2f;  // until the last piece has gone
  FIELDS(gravity, strength, radius, mode, push, pushMode, duration)
};

/// A thing that can burst: it is shown whole, until bodies take its place, fly off and shrink away.
///
///   "Fracturable": { "whole": "Whole", "pieces": "Pieces", "air": "../.." }
class Fracturable final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  /// Flies apart, away from a point. Invisible things don't burst.
  void Burst(const Blast& blast, const Vector3& from);
  /// Whole again.
  void Rebuild();

 private:
  friend struct Engine::FieldAccess;
  struct Piece {
    Ref<Engine::Body> body;
    Vector3 place{0};
  };
  void OnCreate() override;

  Ref<SceneObject> whole, pieces;
  Ref<SceneObject> air;  // where they fly: it stays when the thing itself is hidden
  Vector2 hideDelay{0.3f, 0.7f};
  FIELDS(whole, pieces, air, hideDelay)

  std::vector<Piece> _pieces;
  CancellationSource _flight{Token()};
};

}  // namespace Vadirivu
