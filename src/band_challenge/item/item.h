#pragma once

#include "band_challenge/item/belt.h"
#include "band_challenge/rubber/rubber.h"
#include "framework/animator.h"
#include "services/sound/haptics.h"

namespace Vadirivu::RubberChallenge {

/// Where a part of a thing is when that is squeezed: a coin that comes out of its slot.
struct SqueezedPart {
  Ref<Transform> place;
  Vector3 position{0}, rotation{0};
  FIELDS(place, position, rotation)
};

/// A thing that bursts once enough bands squeeze it. The code that brings it to the stage sets how many it
/// takes.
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

  /// 0 as it is, 1 as tight as it gets.
  float Pressed() const { return std::min(_pressed, 1.f); }

  /// Slips a band over it. It belongs to the thing from now on, and counts at once.
  void AddRubber(Rubber& rubber) { AsyncAddRubber(rubber).Forget(); }
  Task<> AsyncAddRubber(Rubber& rubber);
  void AddRubberImmediate(Rubber& rubber);
  Signal<Rubber&> OnStartAddRubber, OnCompleteAddRubber;
  HapticType landing = HapticType::MediumImpact;  // of each band

  /// While bands are slipping over it, or it still gives way to them.
  bool IsAnimated() const { return _flying > 0 || _press.IsPlaying(); }
  bool IsReached() const { return _flying == 0; }

  /// How far its holder has moved it from its place.
  void SetOffset(const Vector3& offset);
  const Vector3& Offset() const { return _heldOffset; }
  void MoveUp() { Move(moveYOffset); }
  void MoveDown() { Move(-moveYOffset); }
  /// Draws the eye.
  void Jump();
  bool IsJumping() const { return _jump.IsPlaying(); }
  void StopJump() { _jump.Complete(); }
  void Bounce();
  /// Trembles and begins to shine: it can't hold any more.
  void Strain(float seconds);
  /// Squeezed less by this much, though its bands stay.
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
  /// Puts everything where shaking, jumping, squeezing and its holder want it.
  void Arrange();
  const RubberData& Place(int index) const;
  void SetPressed(float pressed);
  void PutPiecesBack();
  void Throw(Engine::Body& piece);
  void LaySplashes();

  Ref<Engine::MeshRenderer> view;
  Ref<Transform> bands;
  Ref<SceneObject> crushed;
  Asset<Belt> belt;
  std::vector<SqueezedPart> parts;  // that are moved by the squeeze, and not bent
  float moveYOffset = 0.06f;
  float throwPower = 6;
  // Its bands fly off once they have held on to nothing for so long, or stay on a piece that carries them.
  bool scatterRubbers = true;
  float scatterDelay = 0;
  Engine::OptionalRef<Engine::Body> middlePart;
  Engine::OptionalRef<IAnimator<>> clip;  // of what bursts in a way of its own
  FIELDS(view, bands, crushed, belt, parts, moveYOffset, throwPower, scatterRubbers, scatterDelay, middlePart,
         clip)

  struct Held {
    Ref<Rubber> rubber;
    Pose from;  // where it came from, as the thing sees it
    float fromStretch;
    float way = 0, grip = 0;  // 0 to 1: to its place, and from wide open to tight
  };
  void Arrange(const Held& held, int index) const;

  int _id = -1, _need = 1, _flying = 0;
  std::vector<Held> _rubbers;
  mutable std::optional<BandPlaces> _places;
  float _pressed = 0;
  Vector3 _shakeOffset{0}, _jumpOffset{0}, _heldOffset{0}, _stretched{1};
  std::vector<Pose> _partsAtRest;
  std::vector<std::pair<Ref<Transform>, Pose>> _pieces;  // as they lie before the burst
  PropertyLayers _layers{view};
  PropertyLayers::Layer<float>& _glow = _layers.Add<float>("_Glow", 0);
  Engine::OwnedTween _move{Token()}, _press{Token()}, _shake{Token()}, _jump{Token()}, _bounce{Token()},
      _strain{Token()};
  CancellationSource _untilReset{Token()};
};

}  // namespace Vadirivu::RubberChallenge
