#pragma once

#include "band_challenge/rubber/property_layers.h"
#include "engine/physics/physics.h"
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "framework/module.h"
#include "services/progress/shop_items.h"

namespace Vadirivu::RubberChallenge {

using Tornquil::Shop::CollectionType;

/// A band that the player has won: a plump ring in his dish, and a wide one once it is stretched. Code that
/// takes it from its place owns it. When the player chooses another skin, it changes too.
class Rubber final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// What each band is cloned from. Nothing when its file is damaged.
  static Template<Rubber> Source();
  Transform& Root() const { return Object().transform; }

  /// An unknown skin changes nothing.
  void SetSkin(CollectionType collection, int skinId);
  /// As the player wears this colour.
  void SetSkin(CollectionType collection);
  void SetRandomSkin();
  /// A look that is no skin, with a glow round it. It stays when the player chooses another skin.
  void Shine(const Engine::Shared<Engine::Material>& look, const Color& glow, float width, float intensity);
  CollectionType GetCollection() const { return _collection; }
  int GetSkin() const { return _skin; }

  /// From 0 to 1: a pattern runs round the whole of it more often.
  void SetStretch(float stretch);
  float GetStretch() const { return view->weights.empty() ? 0 : view->weights[0]; }

  /// Whether it falls and is pushed about, or stays where it is put.
  void SetPhysics(bool isActive);
  /// Without a collider it flies through everything.
  void SetActiveCollider(bool isActive);
  void AddForce(const Vector3& force, Engine::ForceMode mode) { body->AddForce(force, mode); }

  // Movement. A new one takes the place of the last.

  /// Moves it, and ends any other movement.
  void Play(const Engine::Tween& motion) { _motion = motion; }
  void Stop() { _motion.Kill(); }
  bool IsPlaying() const { return _motion.IsPlaying(); }
  /// Shines for a moment.
  void Flash();
  /// Lets go of what it held, and then it is flung away over the table.
  void Scatter(float power);
  /// A burst of sparks where it is.
  void Puff();
  /// Bursts like a bubble. Its object is gone then.
  void Pop();

 private:
  friend struct Engine::FieldAccess;
  void OnCreate() override;

  Ref<Engine::MeshRenderer> view, shape;  // smooth; of beads and the like, until it is stretched
  Ref<Engine::Body> body;
  std::vector<Ref<Engine::Collider>> colliders;
  float stretchedRepeats = 3;
  Template<Engine::ParticleSystem> popEffect;
  FIELDS(view, shape, body, colliders, stretchedRepeats, popEffect)

  CollectionType _collection = CollectionType::Red;
  int _skin = -1;
  PropertyLayers _layers{view};
  PropertyLayers::Layer<float>& _glow = _layers.Add<float>("_Glow", 0);
  Engine::OwnedTween _motion{Token()}, _flash{Token()};
};

/// The spring of rubber: it snaps to its end, goes a little beyond it and comes back.
inline Engine::Tween& Springy(Engine::Tween& tween) {
  return tween.SetEase(Engine::Ease::OutElastic, 1, 0.45f);
}

}  // namespace Vadirivu::RubberChallenge
