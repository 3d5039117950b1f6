/*
 * Takes bands and tells by colour whether they are home. The view's skin id is a CollectionType
 * number, and the handler compares it with the band's collection, so the colour must be set before
 * bands arrive. Turn and size sit on separate transforms. The skins switch their objects and
 * particles along with the view.
 */
#include "engine/render/particles.h"
#include "puzzle/band/view/view.h"
#include "puzzle/board/zone/zone_base.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::Zone {

using Tornquil::Shop::CollectionType;

namespace Color {

/// Is home to the bands of its colour.
class Processor final : public ZoneBase<IProcessor> {
 public:
  Engine::Quaternion Rotation() const override { return rotationRoot->Rotation(); }
  void SetRotation(const Engine::Quaternion& rotation) override { rotationRoot->SetRotation(rotation); }
  Vector2 Size() const override { return {scaleRoot->LocalScale().z, scaleRoot->LocalScale().y}; }
  void SetSize(const Vector2& size) override {
    scaleRoot->SetLocalScale({1, size.y, size.x});
    // Size reads back from scaleRoot alone, so the frames are given the same size here to match
    // it.
    for (auto& frame : frames) frame->SetSize(size);
  }

  Engine::Bounds Bounds() const override {
    Vector3 place(0, Position().y, Position().z);
    Engine::Bounds bounds{place};
    Vector2 half = Size() / 2.f;
    // Takes the four turned corners. Size {4, 2} reaches 2 in z and 1 in y; after a quarter turn
    // about x it reaches 1 in z and 2 in y.
    for (float y : {half.y, -half.y})
      for (float z : {half.x, -half.x}) bounds.Encapsulate(place + Rotation() * Vector3(0, y, z));
    return mover->GetWaypointsBounds(bounds);
  }

 private:
  Ref<Transform> scaleRoot, rotationRoot;
  std::vector<Ref<Engine::SpriteRenderer>> frames;  // drawn in that size, which keeps their corners round
  FIELDS_OF(ZoneBase, scaleRoot, rotationRoot, frames)

  void OnRubberCollectableCollided(Rubber::ICollectable& rubber, Engine::Body&) override {
    bool isHome = view->SkinID() == rubber.CollectionID();
    // Sound and sign are the same for both outcomes; just the result passed to Collect differs.
    Sound::PlaySound(SoundType::RubberCollideColorZone);
    animator->attention->Play(Vector3(0));
    if (isHome)
      rubber.Collect(Rubber::CollectID::ColorCorrect, 1);
    else
      rubber.Collect(Rubber::CollectID::ColorIncorrect, 0);
  }
};

static const NamedComponent<Processor> zone("Zone.Color");

}  // namespace Color

namespace View {

/// The zone in one colour, with its particles.
namespace Skin::Color {

class Processor final : public ActivatableProcessorBase<IProcessor> {
  Ref<SceneObject> root;
  std::vector<Ref<Engine::ParticleSystem>> mainParticles;
  FIELDS(root, mainParticles)

  void OnActivate() override {
    root->SetActive(true);
    for (auto& particles : mainParticles) particles->Play(false);
  }
  void OnDeactivate() override {
    root->SetActive(false);
    for (auto& particles : mainParticles) particles->Stop(false);
  }
};

static const NamedComponent<Processor> skin("Zone.Skin.Color");

}  // namespace Skin::Color

// The skin is picked by its CollectionType key; a colour without a skin keeps the one before.
static const NamedComponent<SkinsView<IProcessor, CollectionType, Skin::IProcessor>> view("Zone.View.Color");

}  // namespace View
}  // namespace Vadirivu::VodavaVozazu::Zone
