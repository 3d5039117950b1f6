/*
 * Plays the four animations of a target: bursting, bouncing to draw attention, leaving a trail and
 * sinking its rail. The hub passes init and reset on to them, and each is started on its own.
 * Those that take a set time keep a tween, and IsPlaying asks that tween. A reset stops the
 * animation and also undoes what it did, so that the target can be used again.
 */
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/board/target/fracturable.h"
#include "puzzle/board/target/target.h"

namespace Vadirivu::VodavaVozazu::HittableTarget::Animator {

using Engine::Ease, Engine::OwnedTween;

namespace Default {

// These four are reset together, whether they have played or not, so each reset must also work on
// an animation that never ran.
class Processor final : public ModuleProcessorBase<IProcessor> {
  FIELDS(fracturedDestruct, roadHide, idleMove, particleTail)
  void OnInit() override {
    for (auto& each : {fracturedDestruct, roadHide, idleMove, particleTail}) each->Init();
  }
  void OnReset() override {
    for (auto& each : {fracturedDestruct, roadHide, idleMove, particleTail}) each->Reset();
  }
};

static const NamedComponent<Processor> hub("HittableTarget.Animator");

}  // namespace Default

/// It was hit, and bursts.
class FracturedDestruct final : public ModuleProcessorBase<Standard::IProcessor> {
 public:
  bool IsPlaying() const override { return _end.IsPlaying(); }
  void Play() override {
    // A second hit during the burst is ignored, since Burst would put the pieces back together and
    // start again.
    if (IsPlaying()) return;
    for (auto& each : destructibles) each->Burst(*blast, explosionRoot->Position());
    // An empty call that serves as a clock: the pieces move by themselves, and this tells
    // IsPlaying how long they take. It runs in unscaled time, so slowed game time does not stretch
    // it. Stop ends only this clock, while OnReset also rebuilds the pieces.
    _end = Engine::DelayedCall(blast->duration, [] {}).SetUnscaled();
  }
  void Stop() override { _end.Kill(); }

 private:
  std::vector<Ref<Fracturable>> destructibles;  // of which those burst that are seen
  Ref<Transform> explosionRoot;
  Asset<Blast> blast;
  FIELDS(destructibles, explosionRoot, blast)

  void OnReset() override {
    Stop();
    for (auto& each : destructibles) each->Rebuild();
  }

  OwnedTween _end{Token()};
};

/// Says "hit me!": jumps up to the player and leans to both sides.
class IdleMove final : public ModuleProcessorBase<Standard::IProcessor> {
 public:
  bool IsPlaying() const override { return _tween.IsPlaying(); }
  void Play() override {
    // The moves and turns are relative, so they must start from rest. Otherwise a bounce cut short
    // would leave its offset in the next one.
    Rest();
    auto turn = [this](float degrees) {
      return LocalRotateBy(*idleMoveRoot, Vector3(degrees, degrees, 0), 0.09f);
    };
    auto leap = [this](float way) { return Engine::MoveBy(*idleMoveRoot, {way, 0, 0}, 0.18f); };
    auto bounce = Engine::Sequence::New();
    bounce.Append(leap(-0.9f).SetEase(Ease::OutQuad)).Append(leap(0.9f).SetEase(Ease::InQuad));
    float time = 0;
    // The turns add up to 0: the lean goes to 4, -4, 4 and back to 0 degrees. Four turns of 0.09
    // seconds take 0.36, just as long as the two leaps of 0.18, so both end together. Change one
    // and the other has to follow.
    for (float degrees : {4.f, -8.f, 8.f, -4.f}) {
      bounce.Insert(time, turn(degrees));
      time += 0.09f;
    }
    _tween = bounce;
  }

 private:
  Ref<Transform> idleMoveRoot;
  FIELDS(idleMoveRoot)
  void OnReset() override { Rest(); }

  void Rest() {
    _tween.Kill();
    idleMoveRoot->SetLocalPosition(Vector3(0));
    idleMoveRoot->SetLocalRotation({1, 0, 0, 0});
  }

  OwnedTween _tween{Token()};
};

/// A target that flies to a pin leaves a trail.
class ParticleTail final : public ModuleProcessorBase<Standard::IProcessor> {
 public:
  void Play() override {
    // Cleared before it starts, or the trail could run from where the target last was to where it
    // is now.
    trail->Clear();
    particle->Object().SetActive(true);
    particle->Play();
  }
  void Stop() override {
    particle->Object().SetActive(false);
    trail->Clear();
  }

 private:
  Ref<Engine::ParticleSystem> particle;
  Ref<Engine::TrailRenderer> trail;
  FIELDS(particle, trail)
  void OnReset() override { Stop(); }
};

/// The rail sinks into the board.
class RoadHide final : public ModuleProcessorBase<Standard::IProcessor> {
 public:
  bool IsPlaying() const override { return _tween.IsPlaying(); }
  void Play() override {
    // The goal is a fixed local place, not a step, so playing it again later does not sink the
    // rail any deeper. A call while it is sinking is ignored, which keeps it from starting over.
    if (!IsPlaying()) _tween = LocalMoveTo(*pathRoot, {0.5f, 0, 0}, 0.3f).SetEase(Ease::InBack);
  }

 private:
  Ref<Transform> pathRoot;
  FIELDS(pathRoot)
  void OnReset() override {
    _tween.Kill();
    // Rest is the local origin, so the rail has to be placed there in the scene.
    pathRoot->SetLocalPosition(Vector3(0));
  }

  OwnedTween _tween{Token()};
};

static const NamedComponent<FracturedDestruct> fracturedDestruct("HittableTarget.Burst");
static const NamedComponent<IdleMove> idleMove("HittableTarget.Bounce");
static const NamedComponent<ParticleTail> particleTail("HittableTarget.Tail");
static const NamedComponent<RoadHide> roadHide("HittableTarget.RoadHide");

}  // namespace Vadirivu::VodavaVozazu::HittableTarget::Animator
