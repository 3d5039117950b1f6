#pragma once

#include "idle/board.h"
#include "idle/goods.h"
#include "idle/ways.h"

namespace Vadirivu::Idler {

/// A carton that is packed at the register and carried home.
class Box final : public Engine::Component {
 public:
  std::optional<Holder> products;
  void Setup(Items& items, int most);
  Task<> Appear(CancellationToken token);
  Task<> Close(CancellationToken token);
  /// Hands it to its new holder.
  Task<> JumpTo(Transform& hands, CancellationToken token);

 private:
  std::vector<Ref<Transform>> covers;
  std::vector<float> openAngles;
  Ref<Transform> inside;
  FIELDS(covers, openAngles, inside)
};

/// What tells one customer from another.
struct Look {
  Engine::Shared<Engine::Mesh> hair;  // what he wears in it has the colour of his clothes
  Engine::Shared<Engine::Material> hairColor, clothes;
  FIELDS(hair, hairColor, clothes)
};

/// The player, a customer, or somebody of the staff: a peg with a head, and loose hands and feet.
class Person final : public Engine::Component {
 public:
  CharacterType type = CharacterType::None;
  std::optional<Holder> stack;
  Ref<Box> box;
  Ref<Board> board;
  Ref<Transform> hold;             // where he carries a box
  Ref<SceneObject> rollers, full;  // under his feet; over a stack that is full

  struct InData {
    CharacterType type{};
    float speed = 3;
    int stackSize = 1;
    float rotateDuration = 0.2f;
  };
  void Setup(const InData& data, Items& items, const Ways& ways);
  void Wear(const Engine::Shared<Engine::Material>& clothes);
  void Wear(const Look& look);

  Vector2 Place() const;
  void Warp(const Vector2& place);
  /// At once.
  void Face(const Vector2& direction);
  /// Walks there, then turns to what he wants to look at. A newer way ends this one.
  void GoTo(const Vector2& place, const Vector2& lookAt);
  Task<> WaitWhileMovingOrRotating(CancellationToken token);
  bool IsMoving() const { return _isMoving; }
  bool IsMovingOrRotate() const { return _isMoving || !_way.empty() || _turn > 0; }
  const Vector2& TargetPoint() const { return _target; }

  /// Follows a finger: a direction, at most 1 long. He stands still at once when it is 0.
  void Drive(const Vector2& direction, float deltaTime);

  /// Until the token is cancelled.
  void MultiplySpeed(float factor, const CancellationToken& until);
  void Tick(float deltaTime);

 private:
  void Walk(float deltaTime);
  void Animate(float deltaTime);
  void Sway(float deltaTime);
  void PlaceFull();
  void LookAlong(const Vector2& direction);

  Ref<Transform> body, leftHand, rightHand, leftFoot, rightFoot, stackRoot;
  FIELDS(body, leftHand, rightHand, leftFoot, rightFoot, stackRoot, hold, board, rollers, full)

  const Ways* _ways = nullptr;
  float _speed = 3, _rotateDuration = 0.2f;
  std::vector<Vector2> _way;  // the next corner is the last
  Vector2 _target{1e9f}, _lookAt{0};
  bool _isMoving = false;
  float _turn = 0, _heading = 0, _turnFrom = 0, _turnTo = 0;  // seconds left; degrees
  float _step = 0, _carrying = 0, _swing = 0;                 // phase of his current movement, for his limbs
  // What he carries leans over: how far, and how fast that changes, in parts of its height.
  Vector2 _lean{0}, _leaning{0}, _lastPlace{0}, _lastSpeed{0};
};

}  // namespace Vadirivu::Idler
