#pragma once

#include "band_challenge/item/selector.h"
#include "band_challenge/stack/stack.h"

namespace Vadirivu::RubberChallenge {

class InputManager;

/// The table on which bands are stretched: the dish below, the thing above. One unit is a fifth of the width
/// that the player sees.
class Gameplay final : public ActivatableProcessorBase<IActivatableProcessor<>> {
 public:
  Ref<Stack> stack;
  Ref<ItemSelector> itemSelector;

  /// Listens to the player's finger, for the part that it was set to.
  InputManager& Input() const { return *_input; }

  /// Fits the table to what the camera has shown so far; then things fall on it.
  void UpdateScaleAndPosition(const Engine::Bounds& bounds);
  void ResetScaleAndPosition();

  /// Fits it to what the player sees now, so that the camera needn't move for the thing. The dish keeps its place.
  void FillView();

  static constexpr float boardSurface = 0.4f;  // how deep it lies
  /// Until the next reset the dish stands below a board, always at the same place of the screen. If it makes room for
  /// itself, the camera shows the board above it.
  void StandBelowBoard(float depth, bool makesRoom = true);

  enum class View { Item, Board };
  /// Moves the camera, and ends when it is there.
  Task<> Look(View view, CancellationToken token);

  // The thing

  Item& GetItem() const { return *_item; }
  bool HasItem() const { return static_cast<bool>(_item); }
  /// It belongs to the stage, until there is another one or none.
  void SetItem(Item& item);
  /// The same, with all bands that lie on it already, and those that it needs.
  void SetItem(Item& item, int need, int bands);
  void RemoveItem();
  /// It can't hold any more.
  Task<> Burst(HapticType haptic, CancellationToken token);

  // The band in the player's hand

  /// All that he can still stretch, with this one.
  int FreeRubbersCount() const { return stack->RubberCount() + (_held ? 1 : 0); }
  bool IsHolding() const { return static_cast<bool>(_held); }
  /// Takes the one that lies under the finger, or else the last one, out of the dish.
  void PickRubber(const Vector3& finger);
  /// Such a band goes to the thing by itself.
  void SendRubber(const Vector3& finger);
  /// It follows the finger at once, ever more stiffly. Drawn all the way, it snaps on.
  void DragRubber(const Vector3& finger);
  /// 0 in the dish, 1 over the thing.
  float RubberStretchProgress() const { return _progress; }
  void SetRubberProgress(float progress);
  /// Sends it on to the thing if it was drawn at least this far, or else back.
  void DropRubber();
  float snapsFrom = 0.5f;
  /// Where it would be under the finger.
  Vector3 PointUnder(const Vector2& screenPoint) const;

  /// Where bands that come from a board open.
  Vector3 StartRubberPosition() const { return start->Position(); }

  /// While things burst.
  Task<> PlaySlowmotion(CancellationToken token);

 private:
  friend struct Engine::FieldAccess;
  void OnInit() override;
  void OnTick(float deltaTime) override;
  void OnActivate() override { Object().SetActive(true); }
  void OnDeactivate() override { Object().SetActive(false); }
  void OnReset() override;
  void OnDispose() override { SetGravity(false); }
  void SetGravity(bool isOurs);
  Task<> FollowScreen(float depth, bool makesRoom, CancellationToken token);
  void PlaceBelowBoard(float depth, bool makesRoom);
  Vector3 MiddleOf(View view) const;
  float Width(View view) const;
  void FloatRound();
  void ArrangeHeld();
  Ref<Rubber> TakeRubberUnder(const Vector3& finger);

  Ref<Transform> itemPivot, start;
  Ref<Engine::ParticleSystem> blast;    // the flash of a burst
  Ref<Engine::ParticleSystem> sparkle;  // while time nearly stands still after it
  FIELDS(stack, itemSelector, itemPivot, start, blast, sparkle)

  std::shared_ptr<InputManager> _input;
  Ref<Item> _item;
  Ref<Rubber> _held;
  Pose _heldFrom;  // as the stage sees it, and so are these
  Vector3 _fingerFrom{0}, _sideways{0}, _way{0};
  float _progress = 0, _wobble = 0;
  double _picked = 0;
  std::optional<Vector3> _gravity;  // of those who came before
  CancellationSource _standing{Token()};
  Engine::OwnedTween _slowmotion{Token()}, _float{Token()};
};

}  // namespace Vadirivu::RubberChallenge
