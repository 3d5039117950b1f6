#pragma once

#include "band_challenge/item/item.h"
#include "older/crowd/figure.h"
#include "stage/camera/camera.h"
#include "ui/views/view.h"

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

/// Those who watch the player. They stand below his board, in surroundings that grow with it: one in front, who holds what is to
/// burst next, and the others on the pillars behind.
class Crowd final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init() { invitation->Init(); }

  /// Frames a board. Returns the place where things burst: its middle and half of its width.
  Engine::Bounds Surround(const Engine::Bounds& board);
  /// Shows everything at once.
  void LookAtAll(Sprocklet::Camera::IProcessor& camera) const;
  /// Once the player has touched the screen, the camera goes to his board.
  Task<> Invite(Sprocklet::Camera::IProcessor& camera, CancellationToken token);
  /// The next thing to burst waits here, until it is the player's turn.
  SceneObject& Waiting() const { return *waiting; }

  /// Puts one behind a thing, who stays as long as that does.
  Figure& Hold(RubberChallenge::Item& thing);
  /// The one with the thing is in front now. The others take their places: always the same ones before the first level.
  void Gather(RubberChallenge::Item& thing, bool isFirst);
  void SetShown(bool isShown) { spots->SetActive(isShown); }
  void Leave();

  // How they take it

  /// Looks at all of them, each of whom does something else.
  Task<> Greet(Sprocklet::Camera::IProcessor& camera, CancellationToken token);
  void Fear();
  /// Over two of them, one after the other.
  void ShowFaces(bool areGlad, float delay = 0);
  void Burst();

  FIELDS(holder, spots, waiting, own, positive, fright, invitation, frame, margin, above, below)

 private:
  using Faces = std::vector<Ref<Engine::ParticleSystem>>;
  std::size_t Kind(int number) const { return static_cast<std::size_t>(number) % own.size(); }
  void Put(std::size_t spot, std::size_t kind);
  void PlayLater(Ref<Figure> figure, void (Figure::*dance)()) const;
  Vector3 Middle() const;
  float Width() const;
  Task<> AsyncShowFaces(Faces faces, float delay, CancellationToken token);

  Template<Holder> holder;
  Ref<SceneObject> spots, waiting;
  std::vector<Template<Figure>> own;  // one for each spot, and one more
  Faces positive, fright;
  Ref<View> invitation;                             // to begin
  Vector2 frame{5.9f, 10.5f};                       // what the surroundings leave free for a board
  float margin = 0.6f, above = 1.2f, below = 0.8f;  // round its pins, and more over and under them

  Ref<Figure> _front;
  std::size_t _frontKind = 0;
  std::vector<Ref<Figure>> _others;
  std::vector<std::size_t> _kinds;  // of the others
  std::optional<CancellationSource> _visit;
};

/// Picks a reaction for each of a crowd: different ones as long as there are enough. The last of the crowd,
/// who stands in front, gets the first that is left.
std::vector<int> DealReactions(std::size_t figures, int reactions);

}  // namespace Vadirivu::Older
