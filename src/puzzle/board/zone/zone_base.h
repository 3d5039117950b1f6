#pragma once

#include "engine/physics/physics.h"
#include "puzzle/band/parts.h"
#include "puzzle/board/zone/zone.h"

namespace Vadirivu::VodavaVozazu::Zone {

/// What all that takes flying bands has in common: its parts, and when each of them works.
template <class IProcessor>
class ZoneBase : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const final { return _id; }
  void SetID(int id) final { _id = id; }
  ZoneType Type() const final { return this->Data().type; }
  Vector3 Position() const final { return root->Position(); }
  void SetPosition(const Vector3& position) final { root->SetPosition(position); }

 protected:
  Ref<Transform> root;
  void VisitFields(Engine::FieldVisitor& visitor) {
    visitor.Fields("root, animator, view, mover, collider",
                   {root, this->animator, this->view, this->mover, this->collider});
  }
  friend struct Engine::FieldAccess;

  virtual void OnRubberCollectableCollided(Rubber::ICollectable& rubber, Engine::Body& body) = 0;

  void OnInit() override {
    this->collider->Init();
    this->view->Init();
    this->mover->Init();
    this->animator->Init();
    this->collider->RubberCollectableCollided.Subscribe(
        this->Token(), [this](auto& rubber, auto& body) { OnRubberCollectableCollided(rubber, body); });
  }
  void OnActivate() override {
    this->view->Activate();
    this->collider->Activate();
  }
  /// Only the level sets a zone in motion; it stops here.
  void OnDeactivate() override {
    this->view->Deactivate();
    this->mover->Deactivate();
    this->collider->Deactivate();
  }
  void OnReset() override {
    this->animator->Reset();
    this->view->Reset();
    this->mover->Reset();
    this->collider->Reset();
    this->Deactivate();
  }

 private:
  int _id = -1;
};

}  // namespace Vadirivu::VodavaVozazu::Zone
