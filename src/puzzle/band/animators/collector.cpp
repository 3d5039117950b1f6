/*
 * Makes a collected band vanish: its mesh or root shrinks to nothing while a particle burst marks
 * the place. Two of the variants share a base that keeps a single sequence; Play replaces it, and
 * its last step switches the root off. The third scales the root itself with one tween and leaves
 * it active. Reset kills the animation before it restores the scale, since a live tween would
 * write over it.
 */
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Collector {

using Engine::Ease, Engine::ParticleSystem;

static void BounceVignette() {
  Engine::FindLive<Sprocklet::UI::GameHUD>().BounceVignette();
}

/// Common to all ways to be collected: the band shrinks, something sparkles in its place, and it is gone.
class ProcessorBase : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return hideTween.IsPlaying(); }
  void Stop() override { hideTween.Kill(); }

 protected:
  Ref<Transform> rubberMeshTransform;
  Ref<ParticleSystem> particle;  // beside the root, as it outlives it
  Ref<SceneObject> root;
  FIELDS(rubberMeshTransform, particle, root)

  void OnReset() override {
    hideTween.Kill();
    rubberMeshTransform->SetLocalScale(1);
  }

  Engine::Sequence& Restart() {
    hideTween.Kill();
    hideTween = Engine::Sequence::New();
    hideTween.Until(Token());
    return hideTween;
  }
  /// It stays with the band for a second.
  void PlayParticle(const Vector3& degrees) {
    auto& place = particle->Object().transform;
    place.SetEuler(degrees);
    place.SetPosition(rubberMeshTransform->Position());
    // The tweened number is ignored: the tween is just a one-second frame callback that copies the
    // mesh's position. It is not part of hideTween, so Stop and Restart leave it running.
    Engine::TweenFrom(0, 1, 1, [&place, body = rubberMeshTransform](float) {
      place.SetPosition(body->Position());
    }).SetTarget(place);
    particle->Play();
  }

  Engine::Sequence hideTween;
};

/// Sucked in on a curve.
namespace BlackHole {
class Processor final : public ProcessorBase {
  void Play(std::optional<Vector3> target) override {
    if (!target) return;
    constexpr float duration = 0.3f, swing = 0.249f;
    auto& body = *rubberMeshTransform;
    Vector3 way = *target - body.Position();
    // The sideways bulge, at right angles to the way and to the x axis and a quarter of the
    // distance long: a way of (0, 0, 4) gives (0, -1, 0).
    Vector3 side = glm::cross(Engine::Normalized(way), Vector3(-1, 0, 0)) * glm::length(way) * 0.25f;
    auto& hide = Restart();
    // Ends the throw first, which makes the bodies kinematic again; otherwise physics would go on
    // moving the band against these tweens.
    hide.Append([this] { Data().rubber.animator->pusher->Stop(); });
    hide.Append(Engine::ScaleTo(body, 0, duration).SetEase(Ease::InSine));
    hide.Join(Engine::MoveBy(body, way, duration).SetEase(Ease::Linear));
    hide.Join(Engine::MoveBy(body, side, swing).SetEase(Ease::OutCubic));
    // The bulge is taken back in the last 0.051 s of the 0.3, so the three moves add up to just
    // the way, and the band ends on the target.
    hide.Insert(swing, Engine::MoveBy(body, -side, duration - swing).SetEase(Ease::InCubic));
    hide.Insert(0.1f, BounceVignette);
    hide.Append([this] {
      PlayParticle({0, 90, 0});
      root->SetActive(false);
    });
  }
  void OnReset() override {
    ProcessorBase::OnReset();
    rubberMeshTransform->SetLocalPosition(Vector3(0));
  }
};
static const NamedComponent<Processor> collector("Rubber.Animator.Collector.BlackHole");
}  // namespace BlackHole

/// In a zone of its own colour, or of another one: then it is lost.
namespace Color {
struct Settings {
  float delay = 0.05f, duration = 0.1f;
  Engine::Curve scaleOutEase{{{0, 0}, {1, 1}}};
  float particleRotation = 90;
  bool isLost = false;
  FIELDS(delay, duration, scaleOutEase, particleRotation, isLost)
};

class Processor final : public ProcessorBase {
  void Play(std::optional<Vector3>) override {
    if (settings->isLost) BounceVignette();
    auto& hide = Restart();
    // With the defaults the sparkles and the shrinking both start at 0.05 s, and the root goes off
    // at 0.15 s.
    hide.AppendInterval(settings->delay).Append([this] { PlayParticle({0, 0, settings->particleRotation}); });
    hide.Append(Engine::ScaleTo(*rubberMeshTransform, 0, settings->duration).SetEase(settings->scaleOutEase));
    hide.Append([this] { root->SetActive(false); });
  }
  Asset<Settings> settings;
  FIELDS(settings, rubberMeshTransform, particle, root)
};
static const NamedComponent<Processor> collector("Rubber.Animator.Collector.Color");
}  // namespace Color

namespace Default {
struct Settings {
  float scaleOutDuration = 0.15f;
  FIELDS(scaleOutDuration)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsPlaying() const override { return _tween.IsAlive(); }
  void Play(std::optional<Vector3>) override {
    // InBack first swells the band a little beyond its size, then shrinks it.
    _tween = Engine::ScaleTo(*root, 0, settings->scaleOutDuration).SetEase(Ease::InBack);
    auto follow = [this] { sparklesParticle->Object().transform.SetPosition(root->Position()); };
    // The sparkles are placed before they play, so that none starts where the last burst ended.
    _tween.OnStart([this, follow] {
      follow();
      sparklesParticle->Play();
    });
    _tween.OnUpdate(follow);
    _tween.OnComplete([this] { sparklesParticle->Stop(); });  // what flies already outlasts the band
  }
  void Stop() override {
    _tween.Kill();
    sparklesParticle->Stop(true, true);
  }
  void OnReset() override {
    Stop();
    root->SetLocalScale(1);
  }

  Asset<Settings> settings;
  Ref<Transform> root;
  Ref<ParticleSystem> sparklesParticle;
  FIELDS(settings, root, sparklesParticle)
  Engine::OwnedTween _tween{Token()};
};
static const NamedComponent<Processor> collector("Rubber.Animator.Collector");
}  // namespace Default

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Collector
