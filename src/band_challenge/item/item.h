#pragma once

#include "band_challenge/item/belt.h"
#include "band_challenge/rubber/rubber.h"

namespace Vadirivu::RubberChallenge {

/// A thing that bursts once enough bands squeeze it. Whoever brings it to the stage says how many it takes.
class Item final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Transform& Root() const { return Object().transform; }
  int GetID() const { return _id; }
  void SetID(int id) { _id = id; }

  /// Those on it, with those that are just slipping over it.
  int RubbersCount() const { return static_cast<int>(_rubbers.size()); }
  int RubbersNeed() const { return _need; }
  void SetRubbersNeedCount(int count) { _need = std::max(count, 1); }
  float Progress() const { return static_cast<float>(RubbersCount()) / static_cast<float>(_need); }
  bool IsReadyToCrush() const { return RubbersCount() >= _need; }

  /// Where a band lies, in the world: the next one has the index `RubbersCount`.
  Pose GetTargetRubberData(int index) const;
  /// The same, but the band is as wide as it is before it snaps on.
  Pose GetOpenRubberData(int index) const;

  /// Slips a band over it. It belongs to the thing from now on, and counts at once.
  void AddRubber(Rubber& rubber) { AsyncAddRubber(rubber).Forget(); }
  Task<> AsyncAddRubber(Rubber& rubber);
  void AddRubberImmediate(Rubber& rubber);
  Signal<Rubber&> OnStartAddRubber, OnCompleteAddRubber;

  /// While bands are slipping over it, or it still gives way to them.
  bool IsAnimated() const { return _flying > 0 || _press.IsPlaying(); }
  bool IsReached() const { return _flying == 0; }

  void MoveUp() { Move(moveYOffset); }
  void MoveDown() { Move(-moveYOffset); }
  /// Draws the eye.
  void Jump();
  bool IsJumping() const { return _jump.IsPlaying(); }
  void StopJump() { _jump.Complete(); }
  void Bounce();
  void StopShaking();
  /// Trembles and begins to shine: it can't hold any more.
  void Strain(float seconds);
  /// Less squeezed by so much, though its bands stay.
  void Relax(float by);
  void Crush();

  /// Without bands, whole again.
  void Reset();

 private:
  friend struct Engine::FieldAccess;
  void OnCreate() override;
  void Move(float y);
  void Press();
  void Shake();
  /// Puts everything where shaking, jumping and squeezing want it.
  void Arrange();
  const RubberData& Place(int index) const;
  void SetPressed(float pressed);
  void Throw(Engine::Body& piece);
  void LaySplashes();

  Ref<Engine::MeshRenderer> view;
  Ref<Transform> bands;
  Ref<SceneObject> crushed;
  Asset<Belt> belt;
  float moveYOffset = 0.35f;
  float throwPower = 6;
  FIELDS(view, bands, crushed, belt, moveYOffset, throwPower)

  struct Held {
    Ref<Rubber> rubber;
    Pose from;  // where it came from, as the thing sees it
    float fromStretch;
    float way = 0, grip = 0;  // 0 to 1: to its place, and from wide open to tight
  };
  void Arrange(const Held& held, int index) const;

  int _id = -1, _need = 1, _flying = 0;
  std::vector<Held> _rubbers;
  mutable std::vector<RubberData> _places;
  float _pressed = 0;
  Vector3 _shakeOffset{0}, _jumpOffset{0}, _stretched{1};
  std::vector<std::pair<Ref<Transform>, Pose>> _pieces;  // as they lie before the burst
  std::unique_ptr<PropertyLayers> _layers;
  PropertyLayers::Layer<float>* _glow = nullptr;
  Engine::OwnedTween _move{Token()}, _press{Token()}, _shake{Token()}, _jump{Token()}, _bounce{Token()},
      _strain{Token()};
  CancellationSource _untilReset{Token()};
};

}  // namespace Vadirivu::RubberChallenge
