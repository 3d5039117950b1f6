#include "engine/physics/physics.h"
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Pusher {

using Engine::Body, Engine::ForceMode;

/// Throws a band that has let go of its last pin but one.
namespace Default {

struct Settings {
  float baseStrength = 54;     // of a band that weighs 6: 9 units a second
  float collectDelay = 0.4f;   // from the throw until it counts as gone
  float completeDelay = 0.8f;  // from there until it stops flying
  FIELDS(baseStrength, collectDelay, completeDelay)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _flight.IsPlaying(); }

  void Play(const Vector3& force) override {
    if (IsPlaying() || Data().rubber.path->GetActivePointsCount() > 1) return;
    fx->Object().transform.SetPosition(posRb->Object().transform.Position());
    fx->SetStartColor(Engine::Mix(Data().rubber.view->material->MainColor().Value(), {1, 1, 1, 1}, 0.25f));
    fx->Play();
    SetKinematic(false);
    Vector3 impulse = force * settings->baseStrength;
    posRb->AddForce(impulse, ForceMode::Impulse);
    rotRb->AddRelativeTorque((Random::Get().OnUnitSphere() + Engine::Normalized(impulse)) * 200.f);
    _flight = Engine::Sequence::New();
    _flight.AppendInterval(settings->collectDelay).Append([this] { OnComplete.Raise(); });
    _flight.AppendInterval(settings->completeDelay).Append([this] { SetKinematic(true); }).Until(Token());
    Played.Raise(force);
  }

  void Stop() override {
    _flight.Kill();
    SetKinematic(true);
    OnComplete.Raise();
  }

 private:
  Asset<Settings> settings;
  Ref<Engine::ParticleSystem> fx;
  Ref<Body> posRb, rotRb;  // what flies, and what of it spins
  FIELDS(settings, fx, posRb, rotRb)

  void OnInit() override { SetKinematic(true); }
  void OnReset() override { Stop(); }

  void SetKinematic(bool isKinematic) {
    posRb->SetKinematic(isKinematic);
    rotRb->SetKinematic(isKinematic);
  }

  Engine::Sequence _flight;
};

static const NamedComponent<Processor> pusher("Rubber.Animator.Pusher");

}  // namespace Default

/// Drops a band that a gate has made. It shrinks away by itself.
namespace Gates {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _drop.IsPlaying(); }

  void Play(const Vector3& force) override {
    positionBody->SetKinematic(false);
    positionBody->AddForce(force, ForceMode::Impulse);
    positionBody->AddRelativeTorque(Random::Get().OnUnitSphere() * Random::Get().Float(50, 150));
    _drop = Engine::Sequence::New();
    _drop.AppendInterval(0.6f).Append(Engine::ScaleTo(*root, 0.01f, 0.15f).SetEase(Engine::Ease::Linear));
    _drop.OnComplete([this] { Stop(); }).Until(Token());
    Played.Raise(force);
  }

  void Stop() override {
    positionBody->SetKinematic(true);
    root->SetLocalScale(0);
    OnComplete.Raise();
  }

 private:
  Ref<Body> positionBody;
  Ref<Transform> root;
  FIELDS(positionBody, root)

  Engine::Sequence _drop;
};

static const NamedComponent<Processor> pusher("Rubber.Animator.GatesPusher");

}  // namespace Gates
}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Pusher
