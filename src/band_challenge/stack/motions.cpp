/*
 * Moves the dish and throws the bands that lie in it. Slides, hops and the finishing jump all go
 * through _move, so one replaces another; the bounce and the idle have tweens of their own. The
 * dish itself follows tweens while its bands are physical, so they are given a velocity of their
 * own beside its motion. Catch brings a new band in: it flies as a tween and turns physical at the
 * end.
 */
#include "band_challenge/stack/stack.h"
#include "engine/core/at_end.h"
#include "services/sound/sounds.h"
#include "services/variants/ab_splitter.h"
#include "stage/camera/camera.h"

// How the dish moves. Towards the player is -x: bands in it are thrown up that way, and fall back.

namespace Vadirivu::RubberChallenge {

using Engine::Ease, Engine::Sequence;

Engine::Tween Stack::MoveTo(const Vector3& place, Ease ease) {
  return _move = Engine::LocalMoveTo(Root(), place, 0.7f).SetEase(ease);
}
/// Bands that still fall would hang beside the rim when the dish slides in.
std::vector<Ref<Rubber>> Stack::LayToRest() {
  // Bands and places are matched by index, so with 12 bands and 10 places the last two stay as
  // they are. The ones returned have their physics off until the caller turns it on.
  std::vector<Ref<Rubber>> resting;
  for (std::size_t i = 0; i < std::min(_rubbers.size(), pile.size()); ++i) {
    auto& rubber = _rubbers[i];
    if (rubber->IsPlaying()) continue;
    rubber->SetPhysics(false);
    rubber->Root().SetLocalPosition(pile[i].place);
    rubber->Root().SetLocalEuler(pile[i].turn);
    resting.push_back(rubber);
  }
  return resting;
}
void Stack::Settle() {
  for (auto& rubber : LayToRest()) rubber->SetPhysics(true);
}

Engine::Tween Stack::Show() {
  Activate();
  // More than half the way out counts as away: with an offset of length 6, a distance over 3.
  // Nearer by, the bands aren't laid out anew, because they would be seen to jump.
  bool isAway = glm::distance(Root().LocalPosition(), _place) > glm::length(hiddenOffset) / 2;
  auto resting = isAway ? LayToRest() : std::vector<Ref<Rubber>>();
  // Tied to the kill, not to completion, so the bands are freed even when another motion cuts the
  // slide short.
  return MoveTo(_place, Ease::OutBack).OnKill([this, resting] {
    for (auto& rubber : _rubbers)
      if (!rubber->IsPlaying() && std::ranges::count(resting, rubber) > 0) rubber->SetPhysics(true);
  });
}
Engine::Tween Stack::Hide() {
  return MoveTo(_place + hiddenOffset, Ease::InBack);
}
void Stack::ShowImmediately() {
  _move.Kill();
  Activate();
  Root().SetLocalPosition(_place);
}
void Stack::HideImmediately() {
  _move.Kill();
  Root().SetLocalPosition(_place + hiddenOffset);
}
// In world space, unlike the local places above. The home place stays the same, so the next Show
// slides back there.
void Stack::MoveImmediatelyTo(const Vector3& place) {
  Root().SetPosition(place);
}

/// Up, with a lean to one side and the other, and down again. A wave is softer.
Sequence Stack::Rock(float jump, float lean, float duration, bool isWave) {
  auto turn = [&](float degrees, float from, Ease ease) {
    return Engine::LocalRotateBy(*viewRoot, {degrees * lean, 0, 0}, 0.1f * duration)
        .SetDelay(from)
        .SetEase(ease);
  };
  auto up = Engine::MoveBy(Root(), {-jump * Root().Scale().x, 0, 0}, 0.2f * duration)
                .SetEase(isWave ? Ease::InOutSine : Ease::OutQuad);
  auto down = Engine::MoveBy(Root(), {jump * Root().Scale().x, 0, 0}, 0.2f * duration)
                  .SetEase(isWave ? Ease::InOutSine : Ease::InQuad);
  // The steps cancel out: the moves are equal and opposite, and the turns give 10 - 20 + 20 - 10 =
  // 0, so the dish ends as it began. The whole takes 0.4 of the duration.
  auto rock = Sequence::New();
  rock.Append(up)
      .Join(turn(10, 0, isWave ? Ease::InSine : Ease::Linear))
      .Join(turn(-20, 0.1f * duration, Ease::InOutQuad));
  rock.Append(down)
      .Join(turn(20, 0, Ease::InOutQuad))
      .Join(turn(-10, 0.1f * duration, isWave ? Ease::OutSine : Ease::Linear));
  return rock;
}

void Stack::ThrowRubbersUp(float strength) {
  for (auto& rubber : _rubbers) {
    // Bands that lie higher fly higher, which pulls the heap apart. A local x of -0.3 gives 4.5,
    // while 0 is raised to 3.2 and -0.5 is cut to 6.1.
    float height = std::clamp(-15 * rubber->Root().LocalPosition().x, 3.2f, 6.1f);
    rubber->AddForce({-height * strength * Root().Scale().x, 0, 0}, Engine::ForceMode::VelocityChange);
  }
}

void Stack::ThrowRubbersOut() {
  ThrowRubbersUp(1);
  for (auto& rubber : _rubbers) {
    rubber->SetActiveCollider(false);  // the dish has high walls
    rubber->AddForce(Vector3(0, -8, Random::Get().Float(-3, 3)) * Root().Scale(),
                     Engine::ForceMode::VelocityChange);
  }
}

/// Back into the dish, quicker than they would fall.
void Stack::ThrowRubbersDown(float strength) {
  for (auto& rubber : _rubbers)
    rubber->AddForce({7 * strength * Root().Scale().x, 0, 0}, Engine::ForceMode::VelocityChange);
}

Engine::Tween Stack::Hop() {
  ThrowRubbersUp(0.7f);
  return _move = Rock(0.8f, 0.5f, 1);
}

/// To the middle of the view, so near that it fills most of the width.
Engine::Tween Stack::FinishJump() {
  Sound::PlaySound(SoundType::StackJump);
  auto& camera = MainCamera();
  constexpr float width = 4, part = 0.62f;
  // The view's width at a distance of 1. With a field of view of 60 degrees and an aspect of 0.5
  // it is about 0.58, so a dish of scale 1 comes to a distance of 4 / (0.62 * 0.58), about 11.
  float seen = 2 * std::tan(glm::radians(camera.FoV()) / 2) * Sprocklet::Camera::PlayedAspect();
  auto from = Root().Position(),
       to = camera.ViewportToWorldPoint({0.5f, 0.5f, width * Root().Scale().x / (part * seen)});
  auto middle = (from + to) / 2.f - Vector3(2, 0, 0);
  auto jump = Sequence::New();
  jump.Append(Engine::MoveBy(Root(), middle - from, 0.25f).SetEase(Ease::Linear));
  jump.Append(Engine::MoveBy(Root(), to - middle, 0.25f).SetEase(Ease::OutQuad));
  jump.Append([this] {
    ThrowRubbersUp(1);
    Poof();
  });
  jump.AppendInterval(0.1f)
      .Append(Rock(1, 1, 1))
      .Append([this] { ThrowRubbersDown(1); })
      .AppendInterval(0.4f);
  return _move = jump;
}

void Stack::Bounce() {
  Sound::PlaySound(SoundType::RedadeRubber);
  // Completed, not dropped: half a relative rock would leave the dish displaced.
  _bounce.Complete();
  bool rocks = GetABVariant("stack_collect_animation") == 1;
  _bounce = rocks ? Engine::Tween(Rock(0.25f, 0.4f, 0.8f))
                  : Engine::PunchScale(*viewRoot, Vector3(0.12f), 0.3f, 4, 0.6f);
}

void Stack::StartIdle() {
  // A running idle goes on, and a wish to end it after its loop is withdrawn.
  if (_idle.IsPlaying()) return _idle.EndAfterLoop(false);
  auto idle = Sequence::New();
  idle.Append([this] { ThrowRubbersUp(0.7f); }).Append(Rock(0.4f, 0.3f, 1.1f, true));
  idle.Append([this] { ThrowRubbersDown(0.4f); }).AppendInterval(1);
  idle.SetLoops(-1);
  _idle = idle;
}

/// From here on the ring is only a picture. The board's own one goes as ever, but unseen: what it can still hit
/// doesn't depend on the dish.
Task<> Stack::Catch(VodavaVozazu::Rubber::IProcessor& band, CancellationToken token) {
  auto& ring = band.view->material->Root();
  std::vector<Ref<Engine::MeshRenderer>> meshes;
  for (auto* mesh : ring.Object().All<Engine::MeshRenderer>()) meshes.push_back(*mesh);
  for (auto& mesh : meshes) mesh->SetEnabled(false);
  Engine::AtEnd show([meshes] {
    for (auto& mesh : meshes)
      if (mesh) mesh->SetEnabled(true);
  });

  Ref<Rubber> rubber = rubberTemplate.Clone(bands->Object());
  auto& skins = *band.view->collection;
  rubber->SetSkin(static_cast<CollectionType>(skins.GetID()), skins.GetSkinID());
  if (auto& light = *band.view->highlight; band.view->SpecialSkinId() != -1 && !meshes.empty())  // neon
    rubber->Shine(meshes[0]->SharedMaterial(), light.Color(), light.Width(), light.Intensity() - 1);
  auto& root = rubber->Root();
  root.SetPosition(ring.Position());
  root.SetRotation(ring.Rotation() * Engine::FromEuler({0, 0, 90}));
  // Undoes the parent's scale: under a scale of 0.5 the band gets 2. In flight it comes to the
  // dish's own scale.
  root.SetLocalScale(1 / bands->Scale().x);
  _rubbers.push_back(*rubber);

  constexpr float seconds = 0.35f, rise = 1.6f;
  // It lands near the middle: a z of 2 becomes 0.6, and one of 5 is held at 0.9.
  Vector3 from = root.LocalPosition(), to(-0.9f, 0, std::clamp(from.z * 0.3f, -0.9f, 0.9f));
  auto fly = Sequence::New();
  fly.Append(Engine::TweenFrom(0, 1, seconds, [&root, from, to](float t) {
               // The factor 4t(1 - t) is 0 at both ends and 1 halfway, so the arc rises by 1.6 at
               // its top.
               root.SetLocalPosition(glm::mix(from, to, t) - Vector3(rise * 4 * t * (1 - t), 0, 0));
             }).SetEase(Ease::InQuad));
  fly.Join(Engine::ScaleTo(root, 1, seconds));
  fly.Join(Engine::LocalRotateBy(root, Random::Get().OnUnitSphere() * 180.f, seconds));
  rubber->Play(fly);
  co_await fly.WaitForEnd(token);
  if (!rubber) co_return;
  rubber->SetPhysics(true);
  Bounce();
  // In a full dish the lowest one makes room.
  if (static_cast<int>(_rubbers.size()) > capacity) {
    _rubbers.front()->Object().Destroy();
    _rubbers.erase(_rubbers.begin());
    ++_waiting;
  }
}

}  // namespace Vadirivu::RubberChallenge
