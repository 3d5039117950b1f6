/*
 * Keeps the bands of a dish as a list from below to the top, plus a bare number of waiting ones
 * that have no object yet; the total is the sum of both. Bands enter through Spawn, or through
 * PushRubber when one comes back, and leave through TakeRubber, after which Refill turns waiting
 * ones into real ones. Room exists only while the dish is active and below its capacity, so
 * activation refills as well. A reset empties both and remembers the colours for the next filling.
 * StackCounter shows a value held within its maximum.
 */
#include "band_challenge/stack/stack.h"

namespace Vadirivu::RubberChallenge {

void Stack::OnInit() {
  counter->Init();
  _place = Root().LocalPosition();
  CatchBands(false);
  minusText->Object().SetActive(false);
  _minusSize = minusText->Object().transform.LocalScale().x;
  _minusPlace = minusText->Object().transform.LocalPosition();
}

/// They fall into the dish one over the other, as if poured from a bag.
Rubber& Stack::Spawn() {
  auto& rubber = rubberTemplate.Clone(bands->Object());
  // Runs on until the next reset, whatever has left the dish. Up is negative x: number 5 starts at
  // x = -1.5 in the last of three columns, z about 0.95. After 24 bands the heights repeat.
  int number = _spawned++;
  auto& random = Random::Get();
  Vector3 place(-0.4f - 0.22f * static_cast<float>(number % 24), random.Float(-0.3f, 0.3f),
                (static_cast<float>(number % 3) - 1) * 0.95f + random.Float(-0.15f, 0.15f));
  rubber.Root().SetLocalPosition(place);
  // Nearly flat, as one that falls on its edge goes on standing there.
  rubber.Root().SetLocalEuler({random.Float(-25, 25), random.Float(-35, 35), 90 + random.Float(-25, 25)});
  rubber.SetPhysics(true);
  _rubbers.push_back(rubber);
  return rubber;
}

void Stack::AddRubber(int count) {
  for (; count > 0; --count) {
    if (!HasRoom()) {
      ++_waiting;
      continue;
    }
    // Read before Spawn, which makes the list longer.
    auto place = _rubbers.size();
    auto& rubber = Spawn();
    place < _colors.size() ? rubber.SetSkin(_colors[place]) : rubber.SetRandomSkin();
  }
}

void Stack::AddRubber(int count, CollectionType collection, int skinId) {
  for (; count > 0; --count) {
    if (!HasRoom())
      ++_waiting;
    else
      Spawn().SetSkin(collection, skinId);
  }
}

void Stack::Refill() {
  for (; _waiting > 0 && HasRoom(); --_waiting) Spawn().SetRandomSkin();
}

// Empty if nothing lies in the dish, even when bands are waiting.
Ref<Rubber> Stack::PopRubber() {
  if (_rubbers.empty()) return {};
  auto rubber = _rubbers.back();
  TakeRubber(*rubber);
  return rubber;
}

void Stack::TakeRubber(Rubber& rubber) {
  // Must come before Refill, as it makes the room. A waiting band then takes over, so the total
  // falls by just one.
  std::erase_if(_rubbers, [&rubber](auto& other) { return &*other == &rubber; });
  rubber.Stop();
  rubber.SetPhysics(false);
  if (Object().Parent()) rubber.Object().SetParent(*Object().Parent());
  Refill();
}

/// It closes on the way, and falls in.
void Stack::PushRubber(Rubber& rubber) {
  // Physics stays off until the flight ends, so that only the tweens move it. Capacity isn't
  // checked: if a waiting band has filled the gap, the dish holds one more.
  rubber.SetPhysics(false);
  rubber.Object().SetParent(bands->Object());
  _rubbers.push_back(rubber);
  auto& root = rubber.Root();
  Vector3 over(-0.9f, 0, root.LocalPosition().z * 0.3f);
  float seconds = std::clamp(glm::distance(root.LocalPosition(), over) / 14, 0.1f, 0.3f);
  auto back = Engine::Sequence::New();
  back.Append(Engine::LocalMoveTo(root, over, seconds).SetEase(Engine::Ease::InQuad));
  back.Join(Engine::ScaleTo(root, 1, seconds));
  back.Join(Engine::TweenFrom(rubber.GetStretch(), 0, seconds,
                              [&rubber](float stretch) { rubber.SetStretch(stretch); }));
  back.Append([&rubber] { rubber.SetPhysics(true); });
  rubber.Play(back);
}

void Stack::RemoveRubbers(int count) {
  count = std::min(count, RubberCount());
  if (count <= 0) return;
  // Those burst that are seen, and others take their places.
  std::vector<Ref<Rubber>> popped(_rubbers.end() - std::min(count, static_cast<int>(_rubbers.size())),
                                  _rubbers.end());
  // Before TakeRubber refills, or bands that should vanish would be spawned. With 20 lying and 5
  // waiting, removing 22 bursts 20 and leaves 3 waiting, which then drop in.
  _waiting -= count - static_cast<int>(popped.size());
  auto pop = Engine::Sequence::New();
  for (auto& rubber : popped) {
    TakeRubber(*rubber);
    pop.Append([rubber] {
      if (rubber) rubber->Pop();
    });
    pop.AppendInterval(0.1f);
  }
  // These have left the list, so OnReset no longer destroys them; this does.
  pop.Until(TokenUntilReset()).OnKill([popped] {
    for (auto& rubber : popped)
      if (rubber) rubber->Object().Destroy();
  });

  auto& label = *minusText;
  label.text = "-" + std::to_string(count);
  label.Object().SetActive(true);
  auto& place = label.Object().transform;
  auto fade = [&label](float alpha, float seconds) {
    return Engine::TweenTo([&label] { return label.color.a; },
                           [&label](float value) { label.color.a = value; }, alpha, seconds);
  };
  auto sink = [&](float depth, float seconds) {
    return Engine::LocalMoveTo(place, _minusPlace - Vector3(0, depth, 0), seconds)
        .SetEase(Engine::Ease::OutQuad);
  };
  // From the saved pose, as an earlier run may have left the label sunken or half grown.
  place.SetLocalPosition(_minusPlace);
  place.SetLocalScale(0.75f * _minusSize);
  label.color.a = 0.4f;
  auto show = Engine::Sequence::New();
  show.Append(fade(1, 0.15f))
      .Join(Engine::ScaleTo(place, _minusSize, 0.15f))
      .Join(sink(0.3f, 0.25f))
      .Append(sink(0.4f, 1))
      .Append(fade(0, 0.15f));
  show.Append([&label] { label.Object().SetActive(false); });
  _minus = show;
}

// Waiting bands go first. From 20 lying and 5 waiting down to 18, the surplus is 7: 5 waiting ones
// are dropped and 2 popped. A negative surplus adds bands instead.
void Stack::SetRubberCount(int count) {
  int surplus = RubberCount() - std::max(count, 0);
  int unseen = std::clamp(surplus, 0, _waiting);
  _waiting -= unseen;
  for (int i = unseen; i < surplus; ++i) PopRubber()->Object().Destroy();
  AddRubber(-surplus);
}

void Stack::OnActivate() {
  // First, as HasRoom refuses an inactive dish.
  Object().SetActive(true);
  Refill();
}

void Stack::OnReset() {
  // A dish that is reset while empty keeps the colours it remembered before.
  if (!_rubbers.empty()) _colors.clear();
  for (auto& rubber : _rubbers) _colors.push_back(rubber->GetCollection());
  for (auto& rubber : _rubbers) rubber->Object().Destroy();
  _rubbers.clear();
  _waiting = _spawned = 0;
  for (auto* tween : {&_move, &_idle, &_bounce, &_minus}) tween->Kill();
  minusText->Object().SetActive(false);
  counter->Deactivate();
  // Completes the fade-out, so the counter vanishes at once.
  counter->ResetAnimations();
  CatchBands(false);
  Root().SetLocalPosition(_place);
  Root().SetLocalScale(1);
  viewRoot->SetLocalEuler({0, 0, 0});
  viewRoot->SetLocalScale(1);  // it may just have swollen
}

void Stack::CatchBands(bool catches) {
  // Ends the former subscription, so that switching on twice doesn't collect a band twice.
  _catching.Restart();
  trigger->SetEnabled(catches);  // all bands in the dish would be held against it in each step
  if (!catches) return;
  trigger->TriggerEntered.Subscribe(_catching.Token(), [this](Engine::Collider& other) {
    auto& band = other.Object().Nearest<VodavaVozazu::Rubber::ICollectable>();
    band.Collect(collectId, 1, bands->Position());
  });
}

static const NamedComponent<Stack> stack("BandChallenge.Stack");

// The number over it.

void StackCounter::SetMaxValue(int value) {
  _maxValue = std::max(value, 0);
  Write();
}

void StackCounter::SetValue(int value) {
  // The maximum must be set first: it starts at 0, which would turn any value into 0.
  _value = std::clamp(value, 0, _maxValue);
  Write();
  ResetAnimations();
  _bounce = Engine::PunchScale(text->Object().transform, Vector3(0.3f), 0.35f, 4, 0.6f);
}

void StackCounter::Write() {
  text->text = std::to_string(_value) + "/" + std::to_string(_maxValue);
  // The base width covers one character: "3/12" has four, so 90 + 3 * 36 = 198 by default.
  background->SetWidth(width + widthPerCharacter * static_cast<float>(text->text.size() - 1));
}

void StackCounter::ResetAnimations() {
  _bounce.Complete();
  _fade.Complete();
}

void StackCounter::OnActivate() {
  // Before the object is switched on, as completing a running fade-out switches it off.
  _fade.Complete();
  Object().SetActive(true);
  _fade = Engine::TweenTo(*group, &Engine::CanvasGroup::alpha, 1, 0.25f);
}

void StackCounter::OnDeactivate() {
  _fade.Complete();
  _fade = Engine::TweenTo(*group, &Engine::CanvasGroup::alpha, 0, 0.25f).OnComplete([this] {
    Object().SetActive(false);
  });
}

static const NamedComponent<StackCounter> counterComponent("BandChallenge.StackCounter");

}  // namespace Vadirivu::RubberChallenge
