/*
 * Turns the touch of a band into a single pick-up. Activation clears the collected state and
 * listens to the trigger; a touch that counts sets the state, raises Collected and then calls
 * Give, which each kind implements.
 */
#pragma once

#include "engine/physics/physics.h"
#include "puzzle/band/parts.h"
#include "puzzle/board/collectable/collectable.h"

namespace Vadirivu::VodavaVozazu::Collectable {

/// Common to all pick-ups. Each kind decides what it gives.
class ProcessorBase : public ActivatableProcessorBase<IProcessor> {
 public:
  CollectableType Type() const final { return Data().type; }
  bool IsCollected() const final { return _isCollected; }
  void SetCollected(bool isCollected) final {
    // Only a real change stores the position, so a repeated call keeps the place of the first,
    // even if the object has moved since.
    if (std::exchange(_isCollected, isCollected) != isCollected) _collectedAt = Position();
  }
  Vector3 Position() const final { return root->Position(); }
  void SetPosition(const Vector3& position) final { root->SetPosition(position); }
  Vector3 SmartPosition() const final { return _isCollected ? _collectedAt : Position(); }

 protected:
  Ref<Transform> root;
  Ref<Engine::Collider> trigger;
  FIELDS(root, trigger, animator)

  virtual void Give() = 0;

 private:
  void OnInit() final { animator->Init(); }
  void OnActivate() final {
    SetCollected(false);
    trigger->TriggerEntered.Subscribe(ActivatableToken(), [this](auto& other) { OnTouched(other); });
  }
  void OnReset() final {
    SetCollected(false);
    animator->Reset();
    animator->main->HideImmediately();
  }

  /// Rings that a gate has made are only for show.
  void OnTouched(const Engine::Collider& other) {
    auto* band = other.Object().TryGet<Rubber::ICollectable>();
    if (_isCollected || !band || band->GetID() == -1) return;
    // Set before the signal and Give, so that a further touch during either is turned away and
    // listeners already see it as collected.
    SetCollected(true);
    Collected.Raise();
    Give();
  }

  bool _isCollected = false;
  Vector3 _collectedAt{0};
};

}  // namespace Vadirivu::VodavaVozazu::Collectable
