#include "band_challenge/stage/gameplay.h"

#include <numbers>

#include "band_challenge/stage/input.h"
#include "engine/core/at_end.h"
#include "engine/physics/physics.h"
#include "engine/platform/screen.h"
#include "engine/render/renderer.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"

namespace Vadirivu::RubberChallenge {

using Engine::Ease;

void Gameplay::OnInit() {
  stack->Init();
  itemSelector->Init();
  _input = std::make_shared<InputManager>(*this);
  RunTick(Phase::PreUpdate);
}

void Gameplay::OnTick(float deltaTime) {
  if (IsActive()) _input->Update(deltaTime);
}

/// So deep below a place of the screen.
static Vector3 Below(const Vector2& viewportPoint, float depth) {
  auto ray = CameraRig().main->ViewportPointToRay(viewportPoint);
  float distance = 0;
  ray.Meets({depth, 0, 0}, {-1, 0, 0}, distance);
  return ray.At(distance);
}

void Gameplay::UpdateScaleAndPosition(const Engine::Bounds& bounds) {
  float scale = std::max(0.4f * bounds.extents.z, 1.f);  // no nearer: what flies to the player must be seen
  Object().transform.SetPosition({0, bounds.center.y, bounds.center.z});
  Object().transform.SetLocalScale(scale);
  SetGravity(true);
}

void Gameplay::ResetScaleAndPosition() {
  Object().transform.SetPosition(Vector3(0));
  Object().transform.SetLocalScale(1);
  SetGravity(false);
}

void Gameplay::FillView() {
  _standing.Cancel();
  auto &table = Object().transform, &dish = stack->Root();
  auto place = dish.Position();
  float size = dish.Scale().x, half = (Below({0.5f, 1}, 0).y - Below({0.5f, 0}, 0).y) / 2;
  UpdateScaleAndPosition({Below({0.5f, 0.5f}, 0), {0, half, half * Sprocklet::Camera::PlayedAspect()}});
  table.SetPosition(table.Position() + Vector3(boardSurface * (1 - table.Scale().x), 0, 0));
  dish.SetPosition(place);
  dish.SetLocalScale(size / table.Scale().x);
}

void Gameplay::StandBelowBoard(float depth, bool makesRoom) {
  Activate();
  stack->Activate();
  _standing.Restart();
  PlaceBelowBoard(depth, makesRoom);
  if (makesRoom) {
    CameraRig().bounds->RefreshImmediately();
    CameraRig().Blender().RefreshImmediately();
  }
  FollowScreen(depth, makesRoom, _standing.Token()).Forget();
}

Task<> Gameplay::FollowScreen(float depth, bool makesRoom, CancellationToken token) {
  std::vector<Ref<Engine::Renderer>> shadeless;
  Engine::AtEnd putBack([&shadeless] {
    for (auto& part : shadeless) part->shadows = Engine::ShadowMode::On;
  });
  // High over the ground its shadow would lie far beside it, like a hole.
  auto takeShadows = [&] {
    for (auto* part : stack->Object().All<Engine::Renderer>())
      if (part->shadows == Engine::ShadowMode::On) {
        part->shadows = Engine::ShadowMode::Off;
        shadeless.emplace_back(*part);
      }
  };
  for (;;) {
    float height = (depth - stack->Root().Position().x) / Object().transform.Scale().x;
    if (depth < boardSurface || height > 1.5f) takeShadows();  // also when it jumps up to the player
    PlaceBelowBoard(depth, makesRoom);
    co_await NextFrame(token, Phase::PostLateUpdate);
  }
}

/// Lengths are parts of the width that is played on. Longer screens have more room below the dish.
void Gameplay::PlaceBelowBoard(float depth, bool makesRoom) {
  constexpr float dishWidth = 0.5f, dishHeight = 0.25f, room = 0.015f, units = 4;
  auto& screen = Engine::Screen::Get();
  float width = Sprocklet::Camera::PlayedAspect();  // to the height of the screen
  float bottom = screen.SafeMin().y / screen.Size().y;
  float middle = 0.2f + 0.2f * (1 / width - 16 / 9.f);

  auto& frame = *CameraRig().bounds;
  float edge = bottom + (middle + dishHeight / 2 + room) * width;
  if (makesRoom && std::exchange(frame.lowerEdge, edge) != edge) frame.Refresh();

  float half = width / screen.Aspect() / 2, height = bottom + middle * width;
  float scale = glm::distance(Below({0.5f - half, height}, depth), Below({0.5f + half, height}, depth)) *
                dishWidth / units;
  constexpr Vector3 dish(0.38f, -2.95f, 0);  // the middle of its bottom
  auto place = Below({0.5f, height}, depth) - dish * scale;
  // Bands in a dish that is moved in each frame never come to rest.
  auto& stage = Object().transform;
  if (glm::distance(place, stage.Position()) + std::abs(scale - stage.LocalScale().x) < 0.001f) return;
  stage.SetPosition(place);
  stage.SetLocalScale(scale);
  SetGravity(true);
}

/// Down is away from the player.
void Gameplay::SetGravity(bool isOurs) {
  if (isOurs) {
    if (!_gravity) _gravity = Engine::Physics::Gravity();
    Engine::Physics::SetGravity({11 * Object().transform.Scale().x, 0, 0});
  } else if (_gravity) {
    Engine::Physics::SetGravity(*_gravity);
    _gravity.reset();
  }
}

/// All screens show the whole width of the table, and longer ones more of it above and below. Between a board
/// and the top of a short screen there is less room for the thing, so it is seen from farther away.
float Gameplay::Width(View view) const {
  constexpr float whole = 5.02f, board = 0.99f, counters = 0.14f, thing = 0.8f;  // parts of the width
  float room = 1 / Engine::Screen::Get().Aspect() - board - counters;
  float farther = view == View::Board ? std::clamp(thing / std::max(room, 0.1f), 1.f, 1.3f) : 1;
  return whole * farther * Object().transform.Scale().x;
}
Vector3 Gameplay::MiddleOf(View view) const {
  auto middle = Object().transform.Position();
  if (view == View::Board)
    middle.y = itemPivot->Position().y - 0.385f * Width(view);  // the thing is above it
  return middle;
}

Task<> Gameplay::Look(View view, CancellationToken token) {
  return TravelTo(CameraRig(), MiddleOf(view), Width(view), std::move(token));
}

void Gameplay::SetItem(Item& item) {
  RemoveItem();
  _item = item;
  item.Object().SetParent(Object(), false);
  item.Root().SetLocalPosition(itemPivot->LocalPosition());
  item.Root().SetLocalScale(itemPivot->LocalScale());
}

void Gameplay::SetItem(Item& item, int need, int bands) {
  item.SetRubbersNeedCount(need);
  SetItem(item);
  auto rubber = Rubber::Source();
  for (int i = 0; i < bands; ++i) {
    auto& band = rubber.Clone(item.Object());
    band.SetRandomSkin();
    item.AddRubberImmediate(band);
  }
  Sound::PlaySound(SoundType::ShowRubberChallengeItem);
  item.Bounce();
}

Task<> Gameplay::Burst(HapticType haptic, CancellationToken token) {
  constexpr float strained = 0.55f;
  Sound::PlaySound(SoundType::LevelCompleteRise);
  _item->Strain(strained);
  co_await Delay(strained, token);
  Sound::PlaySound(SoundType::RedadeWin);
  Haptics::Play(haptic);
  CameraRig().shake->Play();
  _item->Crush();
  blast->Play();
}

void Gameplay::RemoveItem() {
  if (_item) _item->Object().Destroy();
  _item = {};
}

void Gameplay::OnReset() {
  _standing.Cancel();
  CameraRig().bounds->lowerEdge = 0;
  _progress = 0;
  DropRubber();
  _input->SetUse(InputManager::Use::Nothing);
  _slowmotion.Kill();
  _float.Kill();
  Engine::FrameLoop::Get().timeScale = 1;
  RemoveItem();
  stack->Reset();
  stack->Deactivate();
  Deactivate();
}

// The band in the hand.

Vector3 Gameplay::PointUnder(const Vector2& screenPoint) const {
  auto ray = CameraRig().main->ScreenPointToRay(screenPoint);
  float distance = 0;
  ray.Meets(itemPivot->Position(), {-1, 0, 0}, distance);
  return ray.At(distance);
}

Ref<Rubber> Gameplay::TakeRubberUnder(const Vector3& finger) {
  Ref<Rubber> highest;
  for (auto& rubber : stack->Rubbers()) {
    auto away = rubber->Root().Position() - finger;
    if (std::hypot(away.y, away.z) > 0.45f * Object().transform.Scale().x) continue;
    if (!highest || rubber->Root().Position().x < highest->Root().Position().x) highest = rubber;
  }
  if (!highest) return stack->PopRubber();
  stack->TakeRubber(*highest);
  return highest;
}

void Gameplay::SendRubber(const Vector3& finger) {
  if (_item->IsReadyToCrush()) return;
  if (auto rubber = TakeRubberUnder(finger)) _item->AddRubber(*rubber);
}

void Gameplay::PickRubber(const Vector3& finger) {
  if (_held) return;
  _held = TakeRubberUnder(finger);
  if (!_held) return;
  auto& root = _held->Root();
  _heldFrom = {root.LocalPosition(), root.LocalRotation(), root.LocalScale()};
  _fingerFrom = Object().transform.PointFromWorld(finger), _sideways = Vector3(0);
  auto open = _item->GetOpenRubberData(_item->RubbersCount());
  _way = Object().transform.PointFromWorld(open.Position) - _heldFrom.Position;
  _way.x = 0;
  _progress = _wobble = 0;
  _picked = Engine::FrameLoop::Get().Now();
  Sound::PlaySound(SoundType::RubberPull);
}

void Gameplay::DragRubber(const Vector3& finger) {
  if (!_held) return;
  auto pull = Object().transform.PointFromWorld(finger) - _fingerFrom;
  pull.x = 0;
  float progress = glm::dot(pull, _way) / glm::dot(_way, _way);
  _sideways = pull - _way * progress;
  _wobble = std::lerp(_wobble, std::clamp((progress - _progress) * 12, -0.3f, 0.3f), 0.35f);
  _fingerFrom += _way * std::min(progress + 0.15f, 0.f);  // who comes from above draws from the dish on
  SetRubberProgress(std::max(progress, -0.15f));
}

void Gameplay::SetRubberProgress(float progress) {
  if (!_held) return;
  _progress = std::min(progress, 1.f);
  if (progress >= 1) return DropRubber();
  ArrangeHeld();
}

/// It falls behind the finger the more it is stretched, as rubber does.
void Gameplay::ArrangeHeld() {
  auto& stage = Object().transform;
  auto open = _item->GetOpenRubberData(_item->RubbersCount());
  float along = _progress * (1 - 0.3f * std::max(_progress, 0.f));
  float opened = std::clamp(along / 0.42f, 0.f, 1.f);
  float lifted = std::min(static_cast<float>(Engine::FrameLoop::Get().Now() - _picked) / 0.08f, 1.f);

  auto target = stage.PointFromWorld(open.Position);
  auto place = glm::mix(_heldFrom.Position, target, along);
  place.z = std::lerp(_heldFrom.Position.z, target.z, opened);  // it must fit over the thing in time
  place += _sideways * std::lerp(0.9f, 0.12f, opened);
  place.x -= 1.1f * lifted * (1 - along);  // over the edge of the dish
  auto turn = glm::slerp(_heldFrom.Rotation, glm::inverse(stage.Rotation()) * open.Rotation,
                         std::max(opened, 0.35f * lifted));
  auto scale = glm::mix(_heldFrom.Scale, open.Scale / stage.Scale(), opened);

  auto& root = _held->Root();
  root.SetLocalPosition(place);
  root.SetLocalRotation(turn);
  root.SetLocalScale(scale * Vector3(1 - _wobble * 0.5f, 1, 1 + _wobble));
  _held->SetStretch(opened);
}

void Gameplay::DropRubber() {
  if (!_held) return;
  Sound::StopSound(SoundType::RubberPull);
  auto rubber = std::exchange(_held, {});
  if (std::exchange(_progress, 0) > snapsFrom && _item && !_item->IsReadyToCrush())
    _item->AddRubber(*rubber);
  else
    stack->PushRubber(*rubber);
}

/// While time nearly stands still, the player floats closer and a little aside: so he sees how the pieces hang in the
/// air, some near to him and some far.
void Gameplay::FloatRound() {
  constexpr float seconds = 2.7f, closer = 0.1f, aside = 7, tilt = 2.5f;
  auto& camera = CameraRig();
  auto middle = itemPivot->Position();
  auto from = camera.Blender().position - middle;
  auto look = camera.Blender().rotation;
  float side = Random::Get().Float() < 0.5f ? -1.f : 1.f;
  _float = Engine::TweenFrom(0, 1, seconds,
                             [=, blender = Ref(camera.Blender())](float t) {
                               float there = 0.5f - 0.5f * std::cos(2 * std::numbers::pi_v<float> * t);
                               auto turn = Engine::FromEuler({0, side * aside * there, 0});
                               blender->position = middle + turn * from * (1 - closer * there);
                               blender->rotation =
                                   turn * look * Engine::FromEuler({0, 0, side * tilt * there});
                               blender->RefreshImmediately();
                             })
               .SetEase(Ease::Linear)
               .SetUnscaled();
}

/// Its own clock is slowed, too, so it takes the player nearly three seconds.
Task<> Gameplay::PlaySlowmotion(CancellationToken token) {
  auto scale = [](float to, float seconds, Ease ease) {
    return Engine::TweenTo([] { return Engine::FrameLoop::Get().timeScale; },
                           [](float value) {
                             Engine::FrameLoop::Get().timeScale = value;
                             Engine::Physics::SetStepLength(0.02f * value);
                           },
                           to, seconds)
        .SetEase(ease);
  };
  FloatRound();
  sparkle->Play();
  auto slow = Engine::Sequence::New();
  slow.Append(scale(0.1f, 0.1f, Ease::OutQuad)).AppendInterval(0.15f).Append(scale(1, 0.5f, Ease::OutSine));
  _slowmotion = slow.OnKill([] {
    Engine::FrameLoop::Get().timeScale = 1;
    Engine::Physics::SetStepLength(0.02f);
  });
  co_await _slowmotion.WaitForEnd(token);
}

static const NamedComponent<Gameplay> gameplay("BandChallenge.Gameplay");

}  // namespace Vadirivu::RubberChallenge
