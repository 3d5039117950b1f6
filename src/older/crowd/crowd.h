#pragma once

#include "band_challenge/item/item.h"
#include "older/crowd/figure.h"

namespace Vadirivu::Older {

/// Stands on a pillar behind a thing and holds it.
class Holder final : public Engine::Component {
 public:
  Figure& Take(const Template<Figure>& kind);
  FIELDS(left, right, place, closer)

 private:
  void Follow(const RubberChallenge::Item& thing);

  Ref<Transform> left, right;  // where its hands are wanted
  Ref<SceneObject> place;
  float closer = 0.2f;  // each, once the thing is squeezed
  std::array<Vector3, 2> _wide{};
};

/// Those who watch things burst. Each thing has a holder of its own; the others stand on the pillars behind.
class Crowd final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// Puts one behind the thing with this number. It stays as long as the thing.
  Figure& Hold(SceneObject& thing, int number);
  /// The others take their places: always the same ones before the first level.
  void Gather(Figure& front, int number, bool isFirst);
  void Leave();

  // How they take it

  void Greet();
  void Fear();
  /// Over two of them, one after the other.
  void ShowFaces(bool areGlad, float delay = 0);
  void Burst();

  FIELDS(holder, spots, own, positive, fright)

 private:
  using Faces = std::vector<Ref<Engine::ParticleSystem>>;
  std::size_t Kind(int number) const { return static_cast<std::size_t>(number) % own.size(); }
  Task<> AsyncShowFaces(Faces faces, float delay, CancellationToken token);

  Template<Holder> holder;
  Ref<SceneObject> spots;
  std::vector<Template<Figure>> own;  // one for each spot, and one more
  Faces positive, fright;

  Ref<Figure> _front;
  std::vector<Ref<Figure>> _others;
  std::optional<CancellationSource> _visit;
};

}  // namespace Vadirivu::Older
