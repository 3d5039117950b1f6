#include "band_challenge/item/item.h"
#include "stage/environment/environment.h"

// The best moment of the game: the whole thing is replaced by its pieces, which fly off with all bands.

namespace Vadirivu::RubberChallenge {

void Item::Crush() {
  _untilReset.Restart();
  for (auto* tween : {&_press, &_shake, &_jump, &_bounce, &_strain}) tween->Kill();
  LaySplashes();
  view->Object().SetActive(false);
  crushed->SetActive(true);
  PutPiecesBack();  // it may have burst before
  for (auto& [piece, pose] : _pieces) Throw(piece->Object().Get<Engine::Body>());
  for (auto* particles : crushed->All<Engine::ParticleSystem>()) particles->Play(false);
  if (middlePart) bands->Object().SetParent(middlePart->Object());
  if (clip) clip->Play();
  if (!scatterRubbers) return;
  auto scatter = [this] {
    for (auto& held : _rubbers) held.rubber->Scatter(throwPower * Root().Scale().x);
  };
  if (scatterDelay <= 0) return scatter();
  Engine::DelayedCall(scatterDelay, scatter).SetUnscaled().SetTarget(*this);
}

/// Outwards, towards the player and back to the table.
void Item::Throw(Engine::Body& piece) {
  auto& place = piece.Object().transform;
  auto away = Engine::Normalized(place.LocalPosition());
  away = Vector3(-0.75f - 0.35f * Random::Get().Float(), away.y, away.z);
  piece.SetKinematic(false);
  piece.SetVelocity(away * throwPower * Root().Scale().x * std::lerp(0.65f, 1.15f, Random::Get().Float()));
  // Mostly as a wheel that the player looks at: so he sees what is inside.
  auto spin = Random::Get().OnUnitSphere() * Vector3(1, 0.4f, 0.4f);
  piece.SetAngularVelocity(spin * std::lerp(8.f, 18.f, Random::Get().Float()));
}

/// They end up on the table, wherever the thing stood, and spread while the pieces hang in the air.
void Item::LaySplashes() {
  auto& environment = SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>();
  float table = environment.background->view->ScaleRoot().Position().x;
  float height = 0.03f;
  for (auto* splash : crushed->All<Engine::SpriteRenderer>()) {
    auto& place = splash->Object().transform;
    auto position = place.Position();
    place.SetPosition({table - height, position.y, position.z});
    height += 0.01f;
    auto size = place.LocalScale();
    place.SetLocalScale(size * 0.2f);
    auto spread = Engine::Sequence::New();
    spread.Append(Engine::ScaleTo(place, size * 0.85f, 0.25f).SetEase(Engine::Ease::OutBack));
    spread.Append(Engine::ScaleTo(place, size, 2).SetEase(Engine::Ease::OutSine));
    spread.SetUnscaled();
  }
}

}  // namespace Vadirivu::RubberChallenge
