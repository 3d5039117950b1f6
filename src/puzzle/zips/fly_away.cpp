/*
 * Throws the bodies of a zip apart by physics, shrinks them to nothing and then switches them off.
 * Their places are noted on init and written back on reset by index, so the list of parts must
 * keep its order and length in between. One flag stands for both the running and the finished
 * state, so after either way of playing it a reset is needed before it plays again.
 */
#include "engine/physics/physics.h"
#include "engine/render/particles.h"
#include "puzzle/zips/zip.h"
#include "toolkit/geometry.h"

namespace Vadirivu::ZipPuzzle::Zip::FlyAway {

/// A part of the zip, and how it is thrown: to its right, to where its face shows, and along it.
struct Part {
  Ref<Engine::Body> body;
  Vector3 push{0}, spin{0};
  FIELDS(body, push, spin)
};

/// An open zip goes to pieces, which fall and shrink away.
class Processor final : public ModuleProcessorBase<IAnimatorProcessor<>> {
 public:
  bool IsPlaying() const override { return _isPlaying; }

  void Play() override {
    if (std::exchange(_isPlaying, true)) return;
    particles->Play();
    auto hiding = Engine::Sequence::New();
    for (auto& part : parts) {
      part.body->SetKinematic(false);
      part.body->AddRelativeForce(part.push, Engine::ForceMode::VelocityChange);
      part.body->AddRelativeTorque(part.spin, Engine::ForceMode::VelocityChange);
      auto& object = part.body->Object();
      // Inserted at one time, not appended: the parts shrink together, from 0.25 s to 0.6 s with
      // the default values.
      hiding.Insert(hideDelay, ScaleTo(object.transform, 0, hideDuration).SetEase(hideEase));
    }
    _hiding = hiding.OnComplete([this] { Hide(); });
  }
  void PlayImmediately() override {
    if (!std::exchange(_isPlaying, true)) Hide();
  }
  void Stop() override { Reset(); }

 private:
  std::vector<Part> parts;
  Ref<Engine::ParticleSystem> particles;
  float hideDelay = 0.25f, hideDuration = 0.35f;
  Engine::Ease hideEase = Engine::Ease::InBack;
  FIELDS(parts, particles, hideDelay, hideDuration, hideEase)

  void OnInit() override {
    for (auto& part : parts) _places.emplace_back(part.body->Object().transform);
  }
  void OnReset() override {
    // The shrinking is ended first, or it would go on scaling parts that are already back in
    // place.
    _hiding.Kill();
    _isPlaying = false;
    for (std::size_t i = 0; i < parts.size(); ++i) {
      auto& object = parts[i].body->Object();
      parts[i].body->SetKinematic(true);
      _places[i].ApplyLocalValues(object.transform);
      object.SetActive(true);
    }
  }
  void Hide() {
    for (auto& part : parts) part.body->Object().SetActive(false);
  }

  bool _isPlaying = false;  // also when all has gone
  Engine::OwnedTween _hiding{Token()};
  std::vector<TransformValues> _places;
};

static const NamedComponent<Processor> flyAway("Zip.FlyAway");

}  // namespace Vadirivu::ZipPuzzle::Zip::FlyAway
