/*
 * Fits the surroundings to a board and fills them with figures. Surround scales the scene; Gather
 * puts one figure behind a thing through a Holder and spreads the other kinds over the spots. The
 * reactions act on what Gather has set up, _front, _others and _visit, so it has to come first,
 * and again after Leave. A Holder works by itself each frame.
 */
#include "older/crowd/crowd.h"

#include <numeric>

#include "band_challenge/stage/input.h"
#include "engine/core/random.h"

namespace Vadirivu::Older {

using Engine::Random;

Figure& Holder::Take(const Template<Figure>& kind) {
  auto& figure = kind.Clone(*place);
  figure.Setup(left, right);
  figure.Activate();
  figure.SetWeightImmediately(1);
  figure.PlayHoldsAnimation();
  // Taken before Follow first runs. Each frame starts from these places again, so shifts don't add
  // up.
  _wide = {left->LocalPosition(), right->LocalPosition()};
  Engine::EachFrame(Phase::Update, Token(),
                    [this] { Follow(Object().Parent()->Get<RubberChallenge::Item>()); });
  return figure;
}

/// The hands stay on the thing, however it moves and narrows.
void Holder::Follow(const RubberChallenge::Item& thing) {
  auto& own = Object().transform;
  // The hands are set in local space, so the offset is turned back and divided by the scale:
  // unrotated at scale 2, an offset of 1 becomes 0.5.
  auto moved = glm::inverse(own.LocalRotation()) * thing.Offset() / own.LocalScale();
  Vector3 inwards(closer * thing.Pressed(), 0, 0);
  left->SetLocalPosition(_wide[0] + inwards + moved);
  right->SetLocalPosition(_wide[1] - inwards + moved);
}

Figure& Crowd::Hold(RubberChallenge::Item& thing) {
  // Follow looks for the Item on the holder's parent, so the clone has to hang under the thing.
  return holder.Clone(thing.Object()).Take(own[Kind(thing.GetID())]);
}

// Where they are

/// A thing of the surroundings that keeps to an edge of the board's frame, a little inside.
class AtEdge final : public Engine::Component {
 public:
  void Align(const Engine::Bounds& frame, float scale) const {
    auto& own = Object().transform;
    auto least = frame.Min(), most = frame.Max(), place = own.Position();
    own.SetPosition({frame.center.x,
                     toUp     ? most.y
                     : toDown ? least.y
                              : place.y,
                     toLeft    ? most.z
                     : toRight ? least.z
                               : place.z});
    constexpr float nearest = 12.23f, farthest = 50;  // scales between which the gap closes
    // From -0.12 at scale 12.23 to -0.01 at scale 50, -0.065 halfway; the clamp keeps these ends
    // beyond the range. Left lies at the greatest z, so only the right side needs the sign turned
    // to point inside.
    float inset = std::lerp(-0.12f, -0.01f, std::clamp((scale - nearest) / (farthest - nearest), 0.f, 1.f));
    aligned->SetLocalPosition({toUp ? inset : 0, 0, toLeft ? inset : toRight ? -inset : 0});
  }

 private:
  Ref<Transform> aligned;
  bool toUp = false, toDown = false, toLeft = false, toRight = false;
  FIELDS(aligned, toUp, toDown, toLeft, toRight)
};
static const NamedComponent<AtEdge> atEdge("Older.AtEdge");

constexpr float middleOfBoard = 9.5f;  // above that of the table

/// The surroundings cover all of the board, and begin right below it.
Engine::Bounds Crowd::Surround(const Engine::Bounds& board) {
  // The tighter direction decides, and nothing shrinks below 1. With the default frame and
  // margins, board extents of 5 in y and 3 in z need 13.2 by 7.2, so the scale is 13.2 / 10.5,
  // about 1.26.
  float high = 2 * board.extents.y + above + below + 2 * margin, wide = 2 * (board.extents.z + margin);
  float scale = std::max({1.f, wide / frame.x, high / frame.y}), bottom = board.Min().y - margin - below;
  auto& place = Object().transform;
  place.SetPosition({0, bottom + (frame.y / 2 - middleOfBoard) * scale, board.center.z});
  place.SetLocalScale(scale);
  Object().SetActive(true);
  // Align sets world positions, so the object needs its final place and scale first.
  for (auto* thing : Object().All<AtEdge>()) thing->Align(board, scale);
  return {place.Position(), Vector3(2.5f * scale)};
}

Vector3 Crowd::Middle() const {
  return Object().transform.PointToWorld({0, middleOfBoard - 3.8f, 0});
}
float Crowd::Width() const {
  return 10.2f * Object().transform.Scale().x;
}
void Crowd::LookAtAll(Sprocklet::Camera::IProcessor& camera) const {
  LookAt(camera, Middle(), Width());
  camera.Blender().RefreshImmediately();
}

Task<> Crowd::Invite(Sprocklet::Camera::IProcessor& camera, CancellationToken token) {
  int blending = camera.BlendType();
  // Cancelling while the invitation waits for a finger would otherwise leave it on the screen.
  token.OnCancel([view = invitation] { view->HideImmediatelySafe(); });
  invitation->Show();
  co_await WaitUntil(RubberChallenge::HasNewFinger, token);
  invitation->Hide();
  camera.bounds->Activate();
  camera.bounds->RefreshImmediately();
  co_await Travel(camera, token);
  camera.SetBlendType(blending);
}

// Who stands where

void Crowd::Put(std::size_t spot, std::size_t kind) {
  if (_others[spot]) _others[spot]->Object().Destroy();
  _others[spot] = own[kind].Clone(*spots->Children()[spot]);
  _kinds[spot] = kind;
}

void Crowd::Gather(RubberChallenge::Item& thing, bool isFirst) {
  auto kind = Kind(thing.GetID());
  _front = Hold(thing);
  if (!_others.empty()) {  // the one who comes to the front changes places with the one who stood there
    // With kinds 0, 1, 3 behind and 2 in front, a thing of kind 1 gives its spot to 2. _frontKind
    // must therefore keep the old kind until Put is done. The same kind again isn't found and
    // changes nothing.
    auto found = std::ranges::find(_kinds, kind);
    if (found != _kinds.end()) Put(static_cast<std::size_t>(found - _kinds.begin()), _frontKind);
  } else {
    _visit.emplace(Token());
    std::vector<std::size_t> kinds(own.size());
    std::iota(kinds.begin(), kinds.end(), std::size_t{0});
    std::erase(kinds, kind);
    if (!isFirst) Random::Get().Shuffle(kinds);
    _others.resize(kinds.size()), _kinds.resize(kinds.size());
    for (std::size_t i = 0; i < kinds.size(); ++i) Put(i, kinds[i]);
  }
  _frontKind = kind;
  SetShown(true);
}

void Crowd::Leave() {
  _visit.reset();
  for (auto& figure : _others) figure->Object().Destroy();
  _others.clear(), _kinds.clear();
  _front = {};
  Object().SetActive(false);
}

// How they take it

std::vector<int> DealReactions(std::size_t figures, int reactions) {
  // Numbers not dealt yet, in ascending order. If the others of three draw 0 and 3 out of five,
  // the front one gets 1. Once the numbers run out, the others may repeat any and the front one
  // gets 0.
  std::vector<int> left(static_cast<std::size_t>(reactions)), dealt;
  std::iota(left.begin(), left.end(), 0);
  while (dealt.size() < figures) {
    bool isFront = dealt.size() + 1 == figures;
    if (left.empty()) {
      dealt.push_back(isFront ? 0 : Random::Get().Int(0, reactions));
      continue;
    }
    auto picked = left.begin() + (isFront ? 0 : Random::Get().Int(0, static_cast<int>(left.size())));
    dealt.push_back(*picked);
    left.erase(picked);
  }
  return dealt;
}

Task<> Crowd::Greet(Sprocklet::Camera::IProcessor& camera, CancellationToken token) {
  auto reactions = DealReactions(_others.size() + 1, 5);
  for (std::size_t i = 0; i < _others.size(); ++i) _others[i]->PlayReaction(reactions[i]);
  _front->StopHoldsAnimation();
  _front->PlayReaction(reactions.back());
  ShowFaces(true, 0.5f);
  auto& place = Object().transform;
  co_await TravelTo(camera, place.PointToWorld({0, 0.9f, 0}), 6.4f * place.Scale().x, token);
  co_await Delay(1.9f, token);
}

void Crowd::PlayLater(Ref<Figure> figure, void (Figure::*dance)()) const {
  // Figure and dance are captured by value, as the call comes after this method has returned.
  Engine::DelayedCall(1, [=] { (*figure.*dance)(); }).Until(_visit->Token());
}

void Crowd::Fear() {
  Random::Get().Shuffle(_others);
  for (std::size_t i = 0; i < _others.size(); ++i) {
    if (i == 0) _others[i]->PlayReaction(4);
    if (i == 1) _others[i]->PlayRandomIdle();
    if (i > 1) _others[i]->PlayRandomScare({1});
  }
  _front->StopHoldsAnimation();
  _front->PlayRandomScare({0});
  // The one who played reaction 4 idles afterwards. front() needs a vector that isn't empty.
  if (!_others.empty()) PlayLater(_others.front(), &Figure::PlayRandomIdle);
}

void Crowd::Burst() {
  // Captures the figure itself, since _front may be another one by the time the weight has gone.
  _front->SetWeight(0).OnComplete([figure = _front] { figure->Deactivate(); });
  _front->PlayRandomExplosion();
  for (auto& figure : _others) figure->PlayRandomReaction();
  ShowFaces(true, 0.3f);
  PlayLater(_front, &Figure::PlayRandomReaction);
}

void Crowd::ShowFaces(bool areGlad, float delay) {
  auto faces = positive;
  // Fright only adds to the choice, so a glad face can still come up.
  if (!areGlad) faces.insert(faces.end(), fright.begin(), fright.end());
  AsyncShowFaces(std::move(faces), delay, _visit->Token()).Forget();
}

Task<> Crowd::AsyncShowFaces(Faces faces, float delay, CancellationToken token) {
  if (faces.empty()) co_return;
  co_await Delay(delay, token);
  // Copied after the delay, so it is the crowd of that moment, and shuffling leaves _others in
  // order. The min below keeps resize from adding empty entries to a crowd of one.
  auto figures = _others;
  Random::Get().Shuffle(figures);
  figures.resize(std::min<std::size_t>(figures.size(), 2));
  for (auto& figure : figures) {
    auto& face = *Random::Get().Pick(faces);
    face.Object().transform.SetPosition(figure->Object().transform.PointToWorld({0, 1.5f, 0}));
    face.Play();
    co_await Delay(Random::Get().Float(0.5f, 1), token);
  }
}

static const NamedComponent<Crowd> crowd("Older.Crowd");
static const NamedComponent<Holder> holder("Older.Holder");

}  // namespace Vadirivu::Older
