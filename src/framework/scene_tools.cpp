/*
 * Recolours groups of particle systems, turns the pointer and the first touch into signals about
 * one collider, sizes a flat camera by its width and pulls a picture of a hand after the pointer.
 * The detector and the hand work in the Update phase until their token is cancelled. The detector
 * compares what it finds with what it kept from the frame before, so a change is told once.
 */
#include "framework/scene_tools.h"

#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include "framework/module.h"

namespace Vadirivu {

namespace Utility::Particle {

void ParticleWrapper::VisitFields(Engine::FieldVisitor& visitor) {
  visitor.Fields("main, particles", {main, particles});
}

void ParticleWrapper::SetHUE(const Color& color) {
  // One colour serves both ends of the gradient. The entries are wrappers themselves, so the
  // colour goes down a tree; a wrapper that led back to itself would never finish.
  main->startColor = ChangeHUEGradient(main->startColor, color, color);
  for (auto& particle : particles) particle->SetHUE(color);
}

Engine::Gradient ParticleWrapper::ChangeHUEGradient(const Engine::Gradient& base, const Color& minimum,
                                                    const Color& maximum) {
  // The old colour gives the strength, the new one the hue: old (0.2, 0.5, 0.1) and new (1, 0.5,
  // 0) make (0.5, 0.25, 0). Alpha becomes 1 whatever it was.
  auto paint = [](const Color& old, const Color& color) {
    float light = GetLightness(old, 1).r;
    auto hue = GetHue(color, 1);
    return Color{light * hue.r, light * hue.g, light * hue.b, 1};
  };
  return {paint(base.At(0), minimum), paint(base.At(1), maximum)};
}

Color ParticleWrapper::GetLightness(const Color& color, float alpha) {
  float light = std::max({color.r, color.g, color.b});
  return {light, light, light, alpha};
}

Color ParticleWrapper::GetHue(const Color& color, float alpha) {
  float low = std::min({color.r, color.g, color.b}), high = std::max({color.r, color.g, color.b});
  // (0.8, 0.4, 0.2) becomes about (1, 0.33, 0). Equal parts would divide by zero, hence the 0.
  auto part = [&](float value) { return high > low ? (value - low) / (high - low) : 0; };
  return {part(color.r), part(color.g), part(color.b), alpha};
}

static const NamedComponent<ParticleWrapper> particleWrapper("ParticleWrapper");

}  // namespace Utility::Particle

namespace SDK {

void ColliderMouseDetector::Watch(Engine::CancellationToken token) {
  Engine::EachFrame(Phase::Update, std::move(token), [this] { Look(); });
}

void ColliderMouseDetector::Look() {
  if (!IsActive) return;
  auto& input = Engine::Input::Get();
  auto hit = Engine::Physics::Raycast(Engine::Camera::Main().ScreenRay(input.MousePosition()));
  bool wasOver = std::exchange(_isOver, hit && &hit.collider->Object() == &Object());
  if (_isOver != wasOver) (_isOver ? OnMouseEnterEvent : OnMouseExitEvent).Raise();
  if (_isOver) OnMouseOverEvent.Raise();

  auto* finger = input.Touches().empty() ? nullptr : &input.Touches()[0];
  if (finger && finger->phase == Engine::TouchPhase::Began && _isOver) {
    _isDown = true;
    OnMouseDownEvent.Raise();
  }
  // A press that began here goes on off the collider too, until the finger is lifted or gone from
  // the list. The drag is also raised in the frames of the press and the release.
  if (!_isDown) return;
  OnMouseDragEvent.Raise();
  if (finger && finger->IsDown()) return;
  _isDown = false;
  if (_isOver) OnMouseUpAsButtonEvent.Raise();
  OnMouseUpEvent.Raise();
}

static const NamedComponent<ColliderMouseDetector> detector("ColliderMouseDetector");

void SetWidth(Engine::Camera& camera, float width) {
  // Half the width over the aspect: 10 units at an aspect of 0.5 give 10.
  camera.orthographicSize = width / 2 / Engine::Screen::Get().Aspect();
}

}  // namespace SDK

namespace Tornquil::OmbKitWrapping::UiHand {

/// A picture of a hand that follows the pointer, for films of the game.
class UiHand final : public Engine::Component {
 private:
  void OnCreate() override {
    Engine::EachFrame(Phase::Update, Token(), [this] {
      auto reference = Engine::Canvas::Of(hand->Object()).reference;
      auto target = Engine::Input::Get().MousePosition() / Engine::Screen::Get().Size() * reference;
      auto position = hand->AnchoredPosition();
      // With 0.3 a way of 100 goes 30, 51, 65.7; the clamp keeps it from overshooting.
      hand->SetAnchoredPosition(position + (target - position) * std::clamp(moveSmooth, 0.f, 1.f));
    });
  }

  Ref<Engine::Rectangle> hand;
  float moveSmooth = 0.3f;  // the part of the way in each frame
  FIELDS(hand, moveSmooth)
};

static const NamedComponent<UiHand> uiHand("UiHand");

}  // namespace Tornquil::OmbKitWrapping::UiHand

}  // namespace Vadirivu
