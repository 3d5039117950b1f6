/*
 * Takes in the bands that its collider reports and turns a whirl while it is shown. ZoneBase links
 * the parts and calls the collision handler here; the view is switched with the zone and starts
 * the endless turn. Width lies along z and height along y, in the scale of root.
 */
#include "engine/tween/tween.h"
#include "puzzle/board/zone/zone_base.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::Zone {

namespace BlackHole {

/// Swallows every band.
class Processor final : public ZoneBase<IProcessor> {
 public:
  Engine::Quaternion Rotation() const override { return root->Rotation(); }
  void SetRotation(const Engine::Quaternion& rotation) override { root->SetRotation(rotation); }
  Vector2 Size() const override { return {root->LocalScale().z, root->LocalScale().y}; }
  // Size {2, 3} becomes scale {1, 3, 2}. The parameter hides the field of the same name, which is
  // not touched.
  void SetSize(const Vector2& size) override { root->SetLocalScale({1, size.y, size.x}); }

  Engine::Bounds Bounds() const override {
    auto place = Position(), scale = root->Scale();
    // The extents are half of the scaled size: scale y 3 and z 2 with size {1, 1} give 1.5 and 1.
    return mover->GetWaypointsBounds(
        {{0, place.y, place.z}, Vector3(0, scale.y * size.y, scale.z * size.x) / 2.f});
  }

 private:
  Vector2 size{1};  // its width and height on the board at scale 1
  FIELDS_OF(ZoneBase, size)

  void OnRubberCollectableCollided(Rubber::ICollectable& rubber, Engine::Body&) override {
    Sound::PlaySound(SoundType::RubberCollideBlackHole);
    rubber.Collect(Rubber::CollectID::BlackHole, 0, Position());
  }
};

static const NamedComponent<Processor> hole("Zone.BlackHole");

}  // namespace BlackHole

namespace View::BlackHole {

class Processor final : public ActivatableProcessorBase<IProcessor> {
  Ref<SceneObject> viewRoot;
  Ref<Transform> whirl;
  FIELDS(viewRoot, whirl)

  void OnActivate() override {
    viewRoot->SetActive(true);
    constexpr float secondsPerTurn = 5;
    // Linear ease and incremental loops join the turns without a pause, at 72 degrees a second.
    // The token ties the tween to this activation, so that tweens do not pile up.
    LocalRotateBy(*whirl, {0, 0, 360}, secondsPerTurn)
        .SetEase(Engine::Ease::Linear)
        .SetLoops(-1, Engine::LoopKind::Incremental)
        .Until(ActivatableToken());
  }
  void OnDeactivate() override { viewRoot->SetActive(false); }
  void OnReset() override { ResetActiveState(); }
};

static const NamedComponent<Processor> view("Zone.View.BlackHole");

}  // namespace View::BlackHole
}  // namespace Vadirivu::VodavaVozazu::Zone
