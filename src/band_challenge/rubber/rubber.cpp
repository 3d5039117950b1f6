/*
 * Dresses, stretches and moves one band. It has two renderers, a shaped mesh for the resting ring
 * and a smooth one that can stretch, and SetStretch picks which is enabled. A change of material
 * is followed by a refresh of the layers, since the glow is written into the renderer's own copy
 * of it.
 */
#include "band_challenge/rubber/rubber.h"

#include "band_challenge/rubber/effects.h"
#include "engine/render/highlight.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"

namespace Vadirivu::RubberChallenge {

using Engine::Ease, Engine::ForceMode, Engine::Sequence;

Template<Rubber> Rubber::Source() try {
  return Template<Rubber>("band_challenge/rubber/rubber.json");
} catch (const Engine::DataError& error) {
  if (!Engine::DataReader::isForgiving) throw;
  Engine::TellDamage(error.what());
  return {};
}

void Rubber::OnCreate() {
  // A layer is born active and would write its zero at the next refresh.
  _glow.SetActive(false);
  SetStretch(0);
  SetPhysics(false);
  Wardrobe::SkinWorn.Subscribe(Token(), [this](CollectionType collection, int skinId) {
    // A band without a skin has -1 here and keeps its look.
    if (_skin >= 0 && collection == _collection) SetSkin(collection, skinId);
  });
}

void Rubber::SetSkin(CollectionType collection, int skinId) {
  auto& skin = Tornquil::Shop::SkinCollections::Of(collection).Find(skinId);
  if (skin.id < 0) return;
  _collection = collection, _skin = skinId;
  view->SetSharedMaterial(skin.skinData->material);
  shape->SetSharedMaterial(skin.skinData->material);
  shape->SetMesh(skin.skinData->torusMesh);
  // The mesh may have come or gone with the skin, so the choice between the two renderers is made
  // again.
  SetStretch(GetStretch());
  _layers.Refresh();
}

void Rubber::SetSkin(CollectionType collection) {
  SetSkin(collection, Wardrobe::Worn(collection));
  // If the worn skin is unknown, the call above changed nothing, and skin 0 stands in unless the
  // band already wears this collection.
  if (_skin < 0 || _collection != collection) SetSkin(collection, 0);
}

void Rubber::SetRandomSkin() {
  SetSkin(static_cast<CollectionType>(Random::Get().Int(0, 4)));
}

void Rubber::Shine(const Engine::Shared<Engine::Material>& look, const Color& glow, float width,
                   float intensity) {
  _skin = -1;
  view->SetSharedMaterial(look);
  _layers.Refresh();
  auto& light = Object().Add<Engine::Highlight>();
  light.color = glow, light.width = width, light.intensity = intensity;
}

void Rubber::SetStretch(float stretch) {
  stretch = std::clamp(stretch, 0.f, 1.f);
  view->weights = {stretch};
  bool isShaped = shape->GetMesh() && stretch == 0;
  view->SetEnabled(!isShaped);
  shape->SetEnabled(isShaped);
  // With 3 repeats at full stretch, a stretch of 0.5 gives 2.
  view->patternRepeats = std::lerp(1.f, stretchedRepeats, stretch);
}

void Rubber::SetPhysics(bool isActive) {
  body->SetKinematic(!isActive);
  SetActiveCollider(isActive);
}

void Rubber::SetActiveCollider(bool isActive) {
  for (auto& collider : colliders) collider->SetEnabled(isActive);
}

void Rubber::Flash() {
  _glow.SetActive(true);
  _flash = Engine::TweenFrom(0.7f, 0, 0.35f, [this](float glow) { _glow.Set(glow); }).OnComplete([this] {
    _glow.SetActive(false);
  });
}

void Rubber::Scatter(float power) {
  Object().SetActive(true);
  auto relax = Sequence::New();
  relax.Append(Engine::ScaleTo(Root(), 1, 0.08f));
  relax.Join(Engine::TweenFrom(GetStretch(), 0, 0.08f, [this](float stretch) { SetStretch(stretch); }));
  relax.Append([this, power] {
    auto away = Random::Get().OnUnitSphere();
    // Dropping x keeps the flight in one plane, and normalizing makes the speed independent of the
    // direction: a power of 10 gives 5 to 11.
    away = Engine::Normalized(Vector3(0, away.y, away.z));
    SetPhysics(true);
    SetActiveCollider(false);    // they all begin in one place
    body->SetAngularDrag(0.8f);  // in the dish it hardly turns
    body->SetVelocity(away * power * std::lerp(0.5f, 1.1f, Random::Get().Float()));
    body->SetAngularVelocity(Random::Get().OnUnitSphere() * 14.f);
  });
  relax.AppendInterval(0.05f).Append([this] { SetActiveCollider(true); });
  Play(relax);
}

void Rubber::Puff() {
  if (!Object().Parent()) return;  // a missing band leaves nothing behind
  // It hangs on the parent, not on the band, so that it outlives a band destroyed right after.
  auto& effect = popEffect.Clone(*Object().Parent());
  effect.Object().transform.SetPosition(Root().Position());
  effect.Play();
  Engine::DelayedCall(2, [&effect] { effect.Object().Destroy(); }).SetTarget(effect);
}
void Rubber::Pop() {
  Puff();
  Object().Destroy();
}

static const NamedComponent<Rubber> rubber("BandChallenge.Rubber");

}  // namespace Vadirivu::RubberChallenge
