#include "older/crowd/crowd.h"

#include <numeric>

#include "engine/core/random.h"

namespace Vadirivu::Older {

using Engine::Random;

Figure& Holder::Take(const Template<Figure>& kind) {
  auto& figure = kind.Clone(*place);
  figure.Setup(left, right);
  figure.Activate();
  figure.SetWeightImmediately(1);
  figure.PlayHoldsAnimation();
  _wide = {left->LocalPosition(), right->LocalPosition()};
  Engine::EachFrame(Phase::Update, Token(), [this] { Follow(Object().Parent()->Get<RubberChallenge::Item>()); });
  return figure;
}

/// The hands stay on the thing, however it moves and narrows.
void Holder::Follow(const RubberChallenge::Item& thing) {
  auto& own = Object().transform;
  auto moved = glm::inverse(own.LocalRotation()) * thing.Offset() / own.LocalScale();
  Vector3 inwards(closer * thing.Pressed(), 0, 0);
  left->SetLocalPosition(_wide[0] + inwards + moved);
  right->SetLocalPosition(_wide[1] - inwards + moved);
}

Figure& Crowd::Hold(SceneObject& thing, int number) {
  return holder.Clone(thing).Take(own[Kind(number)]);
}

void Crowd::Gather(Figure& front, int number, bool isFirst) {
  Leave();
  _front = front;
  _visit.emplace(Token());
  std::vector<std::size_t> kinds(own.size());
  std::iota(kinds.begin(), kinds.end(), std::size_t{0});
  std::swap(kinds[Kind(number)], kinds.back());
  kinds.pop_back();
  if (!isFirst) Random::Get().Shuffle(kinds);
  for (std::size_t i = 0; i < kinds.size(); ++i) _others.push_back(own[kinds[i]].Clone(*spots->Children()[i]));
}

void Crowd::Leave() {
  if (_visit) _visit->Cancel();
  _visit.reset();
  for (auto& figure : _others) figure->Object().Destroy();
  _others.clear();
  _front = {};
}

/// Each in another way.
void Crowd::Greet() {
  for (int i = 0; auto& figure : _others) figure->PlayReaction(i++);
  ShowFaces(true, 0.5f);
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
  auto calm = [](Ref<Figure> figure, CancellationToken token) -> Task<> {
    co_await Delay(1, token);
    figure->PlayRandomIdle();
  };
  if (!_others.empty()) calm(_others.front(), _visit->Token()).Forget();
}

void Crowd::Burst() {
  _front->SetWeight(0).OnComplete([figure = _front] { figure->Deactivate(); });
  _front->PlayRandomExplosion();
  for (auto& figure : _others) figure->PlayRandomReaction();
  ShowFaces(true, 0.3f);
  auto cheer = [](Ref<Figure> figure, CancellationToken token) -> Task<> {
    co_await Delay(1, token);
    figure->PlayRandomReaction();
  };
  cheer(_front, _visit->Token()).Forget();
}

void Crowd::ShowFaces(bool areGlad, float delay) {
  auto faces = positive;
  if (!areGlad) faces.insert(faces.end(), fright.begin(), fright.end());
  AsyncShowFaces(std::move(faces), delay, _visit->Token()).Forget();
}

Task<> Crowd::AsyncShowFaces(Faces faces, float delay, CancellationToken token) {
  co_await Delay(delay, token);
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
