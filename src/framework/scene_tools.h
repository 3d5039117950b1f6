#pragma once

#include "engine/core/log.h"
#include "engine/render/camera.h"
#include "engine/render/particles.h"

// Small things that scenes and effects use.

namespace Vadirivu::Utility::Particle {

/// An effect of several particle systems that takes a colour as a whole:
/// `"ParticleWrapper": { "main": ".", "particles": ["Sparks", "Smoke"] }`
class ParticleWrapper final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  void Play(bool withChildren = true) { main->Play(withChildren); }
  /// Each system keeps how light it is.
  void SetHUE(const Engine::Color& color);

  /// Both ends of a range of colours get the hues of two others.
  static Engine::Gradient ChangeHUEGradient(const Engine::Gradient& base, const Engine::Color& minimum,
                                            const Engine::Color& maximum);
  /// A grey as strong as its strongest part.
  static Engine::Color GetLightness(const Engine::Color& color, float alpha);
  /// The strongest part becomes 1 and the weakest 0; a grey has no hue and gives black.
  static Engine::Color GetHue(const Engine::Color& color, float alpha);

 private:
  friend struct Engine::FieldAccess;
  Engine::Ref<Engine::ParticleSystem> main;
  std::vector<Engine::Ref<ParticleWrapper>> particles;
  void VisitFields(Engine::FieldVisitor& visitor);
};

}  // namespace Vadirivu::Utility::Particle

namespace Vadirivu::SDK {

/// Tells what the pointer does on the collider of its object.
class ColliderMouseDetector final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  Engine::Signal<> OnMouseDownEvent, OnMouseUpEvent;  // up: wherever the pointer is by then
  Engine::Signal<> OnMouseUpAsButtonEvent;            // still on it
  Engine::Signal<> OnMouseDragEvent;                  // in each frame between
  Engine::Signal<> OnMouseEnterEvent, OnMouseOverEvent, OnMouseExitEvent;

  bool IsActive = true;
  /// Switches its object, and with it all this.
  void SetActiveInput(bool isActive) { Object().SetActive(isActive); }

 private:
  void OnEnable() override { _enabled.Restart(), Watch(_enabled.Token()); }
  void OnDisable() override { _enabled.Cancel(), _isOver = _isDown = false; }
  void Watch(Engine::CancellationToken token);
  void Look();

  Engine::CancellationSource _enabled{Token()};
  bool _isOver = false, _isDown = false;
};

/// Lets a flat camera see so many units of the world from its left to its right edge.
void SetWidth(Engine::Camera& camera, float width);

/// Errors that only matter to developers who look for them.
struct CustomDebug {
  static inline bool ActiveLog = false;
  static void LogError(const std::string& message) {
    if (ActiveLog) Engine::LogError("{}", message);
  }
};

}  // namespace Vadirivu::SDK

namespace Vadirivu::Constants {

struct EffectsPlayerConstants {
  static constexpr float PlayEffectsDuration = 3.1f, DestroyItemsDelay = 2.8f;  // seconds
};
struct TutorialConstants {
  static constexpr const char* InteractiveTutorialShownKey =
      "INTERACTIVE_TUTORIAL_SHOWN";  // raw int: how often
};

}  // namespace Vadirivu::Constants
