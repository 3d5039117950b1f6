/*
 * Runs the parts shared by zones and gates, and picks the look of a view by a number. ZoneBase
 * links init, activation and reset of collider, view, mover and animator, and sends each band that
 * the collider reports to OnRubberCollectableCollided in the derived class. SkinsView holds skins
 * by key and keeps one current, which follows the view's own active state.
 */
#pragma once

#include "engine/physics/physics.h"
#include "puzzle/band/parts.h"
#include "puzzle/board/zone/zone.h"

namespace Vadirivu::VodavaVozazu::Zone {

/// Common to everything that takes flying bands: its parts, and when each of them works.
template <class IProcessor>
class ZoneBase : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const final { return _id; }
  void SetID(int id) final { _id = id; }
  ZoneType Type() const final { return this->Data().type; }
  Vector3 Position() const final { return root->Position(); }
  void SetPosition(const Vector3& position) final { root->SetPosition(position); }

 protected:
  using IProcessor::animator, IProcessor::view, IProcessor::mover, IProcessor::collider;
  Ref<Transform> root;
  FIELDS(root, animator, view, mover, collider)

  virtual void OnRubberCollectableCollided(Rubber::ICollectable& rubber, Engine::Body& body) = 0;

  void OnInit() override {
    collider->Init();
    view->Init();
    mover->Init();
    animator->Init();
    // Subscribed once, in init, and not on each activation, or one band could be handled several
    // times.
    collider->RubberCollectableCollided.Subscribe(
        this->Token(), [this](auto& rubber, auto& body) { OnRubberCollectableCollided(rubber, body); });
  }
  void OnActivate() override {
    view->Activate();
    collider->Activate();
  }
  /// Only the level sets a zone in motion; it stops here.
  void OnDeactivate() override {
    view->Deactivate();
    mover->Deactivate();
    collider->Deactivate();
  }
  void OnReset() override {
    animator->Reset();
    view->Reset();
    mover->Reset();
    collider->Reset();
    this->Deactivate();
  }

 private:
  int _id = -1;
};

/// Shows one of several looks. A value without a look changes nothing.
template <class IProcessor, class Kind, class Skin>
class SkinsView : public ActivatableProcessorBase<IProcessor> {
 public:
  int SkinID() const final { return _skinId; }
  void SetSkin(int skinId) final {
    auto* found = skins.Find(static_cast<Kind>(skinId));
    // Leaves before anything changes, so SkinID is the last id that had a look.
    if (!found || skinId == _skinId) return;
    _current->Deactivate();
    _current = *found;
    // The new skin shows at once only if the view is active; otherwise OnActivate shows it later.
    _current->SetActive(this->IsActive());
    _skinId = skinId;
  }

 protected:
  ListedDictionary<Kind, Ref<Skin>> skins;
  FIELDS(skins)

 private:
  void OnInit() override {
    for (auto& [kind, skin] : skins) skin->Init();
  }
  void OnReset() override {
    this->ResetActiveState();
    _current->Deactivate();
    _current = {};
    // Without this, SetSkin would turn the same id away after a reset and _current would stay
    // empty.
    _skinId = -1;
  }
  void OnActivate() override { _current->Activate(); }
  void OnDeactivate() override { _current->Deactivate(); }

  Ref<Skin> _current;
  int _skinId = -1;
};

}  // namespace Vadirivu::VodavaVozazu::Zone
