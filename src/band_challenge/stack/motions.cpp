#include "band_challenge/stack/stack.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"

// How the dish moves. Towards the player is -x: bands in it are thrown up that way, and fall back.

namespace Vadirivu::RubberChallenge {

using Engine::Ease, Engine::Sequence;

static const Sprocklet::Camera::Main::IProcessor& MainCamera() {
  return *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main;
}

Engine::Tween Stack::MoveTo(const Vector3& place, Ease ease) {
  return _move = Engine::LocalMoveTo(Root(), place, 0.7f).SetEase(ease);
}
Engine::Tween Stack::Show() {
  Activate();
  return MoveTo(_place, Ease::OutBack);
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
void Stack::MoveImmediatelyTo(const Vector3& place) {
  Root().SetPosition(place);
}

void Stack::FollowCamera(bool follows) {
  _cameraPlace = MainCamera().Position();
  follows ? RunTick(Phase::PostLateUpdate) : StopTick();
}
void Stack::OnTick(float) {
  auto place = MainCamera().Position();
  Root().SetPosition(Root().Position() + place - std::exchange(_cameraPlace, place));
}

/// Up, with a lean to one side and the other, and down again.
Sequence Stack::Rock(float jump, float lean, float duration) {
  auto turn = [&](float degrees, float from, Ease ease) {
    return Engine::LocalRotateBy(*viewRoot, {degrees * lean, 0, 0}, 0.1f * duration)
        .SetDelay(from)
        .SetEase(ease);
  };
  auto up = Engine::MoveBy(Root(), {-jump * Root().Scale().x, 0, 0}, 0.2f * duration).SetEase(Ease::OutQuad);
  auto down = Engine::MoveBy(Root(), {jump * Root().Scale().x, 0, 0}, 0.2f * duration).SetEase(Ease::InQuad);
  auto rock = Sequence::New();
  rock.Append(up).Join(turn(10, 0, Ease::InSine)).Join(turn(-20, 0.1f * duration, Ease::InOutQuad));
  rock.Append(down).Join(turn(20, 0, Ease::InOutQuad)).Join(turn(-10, 0.1f * duration, Ease::OutSine));
  return rock;
}

void Stack::ThrowRubbersUp(float strength) {
  for (auto& rubber : _rubbers) {
    float height = std::clamp(-15 * rubber->Root().LocalPosition().x, 3.2f, 6.1f);
    rubber->AddForce({-height * strength * Root().Scale().x, 0, 0}, Engine::ForceMode::VelocityChange);
  }
}

Engine::Tween Stack::FinishJump() {
  Sound::PlaySound(SoundType::StackJump);
  auto& camera = MainCamera();
  auto from = Root().Position(), to = camera.Position() + camera.Forward() * 9.f;
  auto middle = (from + to) / 2.f - Vector3(2, 0, 0);
  auto jump = Sequence::New();
  jump.Append(Engine::MoveBy(Root(), middle - from, 0.25f).SetEase(Ease::Linear));
  jump.Append(Engine::MoveBy(Root(), to - middle, 0.25f).SetEase(Ease::InOutQuad));
  jump.Append([this] {
    ThrowRubbersUp(1);
    Poof();
  });
  jump.AppendInterval(0.1f).Append(Rock(1, 1, 1)).AppendInterval(0.4f);
  return _move = jump;
}

void Stack::Bounce() {
  Sound::PlaySound(SoundType::RedadeRubber);
  _bounce.Complete();
  _bounce = Engine::PunchScale(*viewRoot, Vector3(0.12f), 0.3f, 4, 0.6f);
}

void Stack::StartIdle() {
  if (_idle.IsPlaying()) return _idle.EndAfterLoop(false);
  auto idle = Sequence::New();
  idle.Append([this] { ThrowRubbersUp(0.7f); }).Append(Rock(0.4f, 0.3f, 1.1f)).AppendInterval(1);
  idle.SetLoops(-1);
  _idle = idle;
}

/// It homes in on the dish, which may move, and shrinks.
Task<> Stack::TakeIn(VodavaVozazu::Rubber::IProcessor& band, CancellationToken token) {
  Ref<Transform> root = band.view->material->Root();
  auto scale = root->LocalScale();
  auto turn = Random::Get().OnUnitSphere() * 180.f;
  float last = 0;
  auto fly = Sequence::New();
  fly.Append(Engine::TweenFrom(0, 1, 0.35f, [=, this](float t) mutable {
               float part = last >= 1 ? 1 : std::clamp((t - last) / (1 - last), 0.f, 1.f);
               last = t;
               root->SetPosition(glm::mix(root->Position(), bands->Position(), part));
               root->SetLocalScale(scale * std::lerp(1.f, 0.35f, t));
             }).SetEase(Ease::InQuad));
  fly.Join(Engine::RotateBy(*root, turn, 0.35f));
  fly.SetTarget(*root).Until(token);
  co_await fly.WaitForEnd(token);
}

Task<> Stack::Carry(VodavaVozazu::Rubber::IProcessor& band, CancellationToken token) {
  Ref<Transform> root = band.view->material->Root();
  for (float left = 0.3f; left > 0; left -= Engine::FrameLoop::Get().Delta()) {
    co_await NextFrame(token, Phase::PostLateUpdate);
    root->SetPosition(bands->Position());
  }
}

}  // namespace Vadirivu::RubberChallenge
