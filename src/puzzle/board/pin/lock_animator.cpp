/*
 * Fades a pin to its blocked colour while a padlock pops up and swings, and undoes both when the
 * lock goes. The fade and the padlock's sequence run side by side, and the hinge swings by its own
 * spring in each frame while it is on. `_isShown` ends repeated calls early, because the connector
 * listener asks again after its refreshes. In the first loop the end state is set at once.
 */
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/board/pin/animators.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::Pin::Animator::Lock {

namespace Default {

/// Lets its object swing about its own z axis, as if it hung from a spring. Switched on, it starts at rest.
class Hinge final : public Engine::Component {
 public:
  float targetAngle = 0;  // degrees

 private:
  float stiffness = 260, damping = 7;
  FIELDS(stiffness, damping)

  void OnEnable() override {
    _speed = 0;
    _swinging.Restart();
    Engine::EachFrame(Phase::Update, _swinging.Token(), [this] { Swing(Engine::FrameLoop::Get().Delta()); });
  }
  void OnDisable() override { _swinging.Cancel(); }

  void Swing(float seconds) {
    auto& transform = Object().transform;
    auto angles = transform.LocalEuler();
    // Brings the angle into -180 to 180: 330 counts as -30, so the spring takes the short way to a
    // target near 0.
    float angle = std::remainder(angles.z, 360.f);
    constexpr float longestStep = 1 / 120.f;  // a longer one would add to the swing
    while (seconds > 0) {
      float step = std::min(seconds, longestStep);
      // The new speed already moves the angle in the same step. From -40 towards 0, with the
      // default values, the first 1/120 s adds 40 * 260 / 120, about 87 degrees per second, and
      // turns it by about 0.7. Such low damping lets it overshoot before it settles.
      _speed += ((targetAngle - angle) * stiffness - _speed * damping) * step;
      angle += _speed * step;
      seconds -= step;
    }
    transform.SetLocalEuler({angles.x, angles.y, angle});
  }

  float _speed = 0;
  CancellationSource _swinging{Token()};
};

struct Settings {
  Color blockColor;
  float colorDuration = 0.2f;
  Engine::Ease colorEase = Engine::Ease::Unset;
  FIELDS(blockColor, colorDuration, colorEase)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  // The fade isn't counted: by default it takes 0.2 s, longer than the 0.18 s in which the padlock
  // goes.
  bool IsPlaying() const override { return _padlock.IsPlaying(); }

  void Show(const Vector3&) override {
    if (SharedData::IsFirstLoop) return ShowImmediately();
    if (std::exchange(_isShown, true)) return;
    Sound::PlaySound(SoundType::LockerOn);
    FadeTo(1);

    // Flat until the sequence widens it, so that it doesn't pop in at full width when `Hang`
    // switches it on.
    lockAnimationRoot->SetLocalScale({0, 1, 1});
    auto pop = Engine::Sequence::New();
    pop.AppendInterval(0.1f);
    pop.Append([this] {
      Hang(-40);
      lockParticle->Play();
    });
    pop.Append(ScaleTo(*lockAnimationRoot, Engine::Axis::X, 1, 0.15f).SetEase(Engine::Ease::Linear));
    _padlock = pop;
  }

  void Hide() override {
    if (SharedData::IsFirstLoop) return HideImmediately();
    if (!std::exchange(_isShown, false)) return;
    Sound::PlaySound(SoundType::LockerOff);
    FadeTo(0);

    lockJoint->targetAngle = -30;
    lockParticle->Play();
    auto drop = Engine::Sequence::New();
    drop.AppendInterval(0.1f);
    drop.Append(ScaleTo(*lockAnimationRoot, Engine::Axis::X, 0, 0.08f).SetEase(Engine::Ease::Linear));
    drop.Append([this] { lockView->Object().SetActive(false); });
    _padlock = drop;
  }

  void ShowImmediately() override {
    _isShown = true;
    _fade.Kill();
    SetTint(1);
    // An unfinished `drop` would otherwise switch the view off again later.
    _padlock.Kill();
    lockAnimationRoot->SetLocalScale(1);
    Hang(0);
  }

  void HideImmediately() override {
    _isShown = false;
    _fade.Kill();
    SetTint(0);
    _padlock.Kill();
    lockView->Object().SetActive(false);
  }

 private:
  Asset<Settings> settings;
  Ref<Transform> root;  // of all that is tinted
  Ref<Transform> lockView, lockAnimationRoot;
  Vector2 startRotationRange{0};  // how far a padlock is turned to the side, by chance
  Ref<Hinge> lockJoint;
  Ref<Engine::ParticleSystem> lockParticle;
  FIELDS(settings, root, lockView, lockAnimationRoot, startRotationRange, lockJoint, lockParticle)

  void OnInit() override {
    _renderers = root->Object().All<Engine::MeshRenderer>();
    lockView->Object().SetActive(false);
    // Drawn once at init. `Hang` keeps this y angle, so the padlock is turned the same way at each
    // showing.
    lockView->SetLocalEuler({0, Random::Get().Float(startRotationRange.x, startRotationRange.y), 0});
  }
  void OnReset() override { HideImmediately(); }

  void Hang(float angle) {
    lockJoint->targetAngle = 0;
    // Off and on again, so that a hinge on this object starts from `angle` without the speed of an
    // earlier swing.
    lockView->Object().SetActive(false);
    lockView->SetLocalEuler({0, lockView->LocalEuler().y, angle});
    lockView->Object().SetActive(true);
  }

  void FadeTo(float tint) {
    // Starts from the present tint: a fade turned round at 0.6 goes on from 0.6 without a jump.
    _fade = Engine::TweenFrom(_tint, tint, settings->colorDuration, [this](float value) {
              SetTint(value);
            }).SetEase(settings->colorEase);
  }

  /// Tints only copies of the pin's materials. At 0 the copies are dropped, and the pin has its own again.
  void SetTint(float tint) {
    static const int mainColor = Engine::PropertyId("_Color");
    _tint = tint;
    for (auto* renderer : _renderers) {
      auto materials = renderer->SharedMaterials();
      // Only an exact 0 ends here; 0.01 still paints copies. The mix below begins at the shared
      // material's colour, so the tints of successive frames don't add up.
      if (tint == 0) {
        renderer->SetSharedMaterials(materials);
        continue;
      }
      for (int slot = 0; slot < static_cast<int>(materials.size()); ++slot)
        renderer->OwnMaterial(slot).SetColor(
            mainColor, Mix(materials[slot]->GetColor(mainColor), settings->blockColor, tint));
    }
  }

  std::vector<Engine::MeshRenderer*> _renderers;
  Engine::OwnedTween _fade{Token()}, _padlock{Token()};
  float _tint = 0;
  bool _isShown = false;
};

static const NamedComponent<Hinge> hinge("Pin.Lock.Hinge");
static const NamedComponent<Processor> padlock("Pin.Lock");

}  // namespace Default
}  // namespace Vadirivu::VodavaVozazu::Pin::Animator::Lock
