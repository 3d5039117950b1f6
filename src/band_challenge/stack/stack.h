#pragma once

#include "band_challenge/rubber/rubber.h"
#include "engine/ui/canvas.h"
#include "engine/ui/label.h"
#include "puzzle/band/rubber.h"

namespace Vadirivu::RubberChallenge {

/// "3/12" over the dish: how many bands lie there, and how many there can be.
class StackCounter final : public ActivatableProcessorBase<IActivatableProcessor<>> {
 public:
  int MaxValue() const { return _maxValue; }
  void SetMaxValue(int value);
  int Value() const { return _value; }
  /// Never beyond its maximum.
  void SetValue(int value);
  /// Ends what swells or fades.
  void ResetAnimations();

 private:
  friend struct Engine::FieldAccess;
  void OnActivate() override;
  void OnDeactivate() override;
  void Write();

  Ref<Engine::CanvasGroup> group;
  Ref<Engine::Label> text;
  Ref<Engine::Rectangle> background;
  float widthPerCharacter = 36, width = 90;  // of the first one
  FIELDS(group, text, background, widthPerCharacter, width)

  int _value = 0, _maxValue = 0;
  Engine::OwnedTween _bounce{Token()}, _fade{Token()};
};

/// How a band lies in the dish.
struct Resting {
  Vector3 place{0}, turn{0};
  FIELDS(place, turn)
};

/// The dish in which the player carries his bands, the last one on top. Bands that find no room in it, or
/// come while it is away, wait unseen.
class Stack final : public ActivatableProcessorBase<IActivatableProcessor<>> {
 public:
  Transform& Root() const { return Object().transform; }
  StackCounter& Counter() const { return *counter; }

  /// Its dish may be missing, as its data is damaged.
  bool CanHold() const { return static_cast<bool>(bands); }

  int RubberCount() const { return static_cast<int>(_rubbers.size()) + _waiting; }
  /// Those that lie there, from below.
  const std::vector<Ref<Rubber>>& Rubbers() const { return _rubbers; }

  /// In the colours that lay there before the last reset, then in random ones; in the skin that the player has chosen for each.
  void AddRubber(int count);
  void AddRubber(int count, CollectionType collection, int skinId);
  /// Takes the last one. It stays where it is, and belongs to the caller.
  Ref<Rubber> PopRubber();
  /// The same with any that lies there.
  void TakeRubber(Rubber& rubber);
  /// Throws one back.
  void PushRubber(Rubber& rubber);
  /// They burst one after the other, and a number says how many.
  void RemoveRubbers(int count);
  /// Makes it hold exactly this many.
  void SetRubberCount(int count);
  /// Its next bands have the colours that lay in another dish before that was reset.
  void TakeColors(const Stack& other) { _colors = other._colors; }

  // Movement

  /// Slides it in, or down and out of the view.
  Engine::Tween Show();
  Engine::Tween Hide();
  void ShowImmediately();
  void Settle();  // what still falls into it lies there at once
  void HideImmediately();
  /// To a place in the world.
  void MoveImmediatelyTo(const Vector3& place);
  /// For joy.
  Engine::Tween Hop();
  /// Up to the player, with a bang.
  Engine::Tween FinishJump();
  /// A band has landed.
  void Bounce();
  /// Rocks a little, again and again, until its last round has ended.
  void StartIdle();
  void StopIdle() { _idle.EndAfterLoop(); }
  void ThrowRubbersUp(float strength);
  /// Down out of the view, as nobody keeps them.
  void ThrowRubbersOut();
  void ThrowRubbersDown(float strength);
  void Poof() { poof->Play(); }

  /// Draws in a band that flies off a board; ends when it has landed.
  Task<> Catch(VodavaVozazu::Rubber::IProcessor& band, CancellationToken token);

  /// While it is on, flying bands of the board that touch it are collected.
  void CatchBands(bool catches);

 private:
  friend struct Engine::FieldAccess;
  void OnInit() override;
  void OnActivate() override;
  void OnDeactivate() override { Object().SetActive(false); }
  void OnReset() override;
  Rubber& Spawn();
  bool HasRoom() const { return Object().IsActive() && static_cast<int>(_rubbers.size()) < capacity; }
  void Refill();
  Engine::Tween MoveTo(const Vector3& place, Engine::Ease ease);
  std::vector<Ref<Rubber>> LayToRest();
  Engine::Sequence Rock(float jump, float lean, float duration, bool isWave = false);

  Template<Rubber> rubberTemplate;
  Ref<Transform> viewRoot, bands;
  Ref<StackCounter> counter;
  Ref<Engine::Collider> trigger;
  Ref<Engine::ParticleSystem> poof;
  Ref<Engine::Label> minusText;
  int capacity = 20;
  std::vector<Resting> pile;          // of a full dish, from below
  Vector3 hiddenOffset{0, -4.2f, 0};  // out of the view
  VodavaVozazu::Rubber::CollectID collectId = VodavaVozazu::Rubber::CollectID::None;
  FIELDS(rubberTemplate, viewRoot, bands, counter, trigger, poof, minusText, capacity, pile, hiddenOffset,
         collectId)

  std::vector<Ref<Rubber>> _rubbers;
  std::vector<CollectionType> _colors;  // from below, at the last reset
  int _waiting = 0, _spawned = 0;
  float _minusSize = 1;
  Vector3 _place{0}, _minusPlace{0};
  CancellationSource _catching{Token()};
  Engine::OwnedTween _move{Token()}, _idle{Token()}, _bounce{Token()}, _minus{Token()};
};

}  // namespace Vadirivu::RubberChallenge
