/*
 * Swaps a whole thing for loose bodies, throws them outwards and shrinks them away, and can put it
 * together again. OnCreate notes where the bodies belong, and both Burst and Rebuild rely on that.
 * The flight's token ties the shrinking and the extra gravity together, so that restarting it ends
 * both.
 */
#include "puzzle/board/target/fracturable.h"

namespace Vadirivu {

static const NamedComponent<Fracturable> fracturable("Fracturable");

void Fracturable::OnCreate() {
  for (auto* body : pieces->All<Engine::Body>())
    _pieces.push_back({*body, body->Object().transform.LocalPosition()});
}

void Fracturable::Burst(const Blast& blast, const Vector3& from) {
  if (!Object().IsActiveInTree()) return;
  // Starts from a complete thing even when an earlier burst is still in flight. The token is taken
  // after this, because Rebuild restarts it.
  Rebuild();
  whole->SetActive(false);
  pieces->SetActive(true);
  for (auto& [body, place] : _pieces) {
    auto& piece = body->Object();
    piece.SetParent(*air);
    body->SetKinematic(false);
    body->AddExplosionForce(blast.strength, from, blast.radius, 0, blast.mode);
    body->AddForce(blast.push, blast.pushMode);
    ScaleTo(piece.transform, 0, 0.3f)
        .SetEase(Engine::Ease::InBack)
        .SetDelay(Random::Get().Float(hideDelay.x, hideDelay.y))
        .OnComplete([&piece] { piece.SetActive(false); })
        .Until(_flight.Token());
  }
  Engine::Physics::Stepping().Subscribe(_flight.Token(), [this, gravity = blast.gravity](float) {
    for (auto& piece : _pieces) piece.body->AddForce(gravity, Engine::ForceMode::Acceleration);
  });
}

void Fracturable::Rebuild() {
  // First of all, so that no tween goes on shrinking a piece that is being restored.
  _flight.Restart();
  for (auto& [body, place] : _pieces) {
    auto& piece = body->Object();
    body->SetKinematic(true);
    // Back under its parent before it is placed, as the noted place is relative to that.
    piece.SetParent(*pieces);
    piece.transform.SetLocalPosition(place);
    piece.transform.SetLocalRotation({1, 0, 0, 0});
    piece.transform.SetLocalScale(1);
    piece.SetActive(true);
  }
  pieces->SetActive(false);
  whole->SetActive(true);
}

}  // namespace Vadirivu
