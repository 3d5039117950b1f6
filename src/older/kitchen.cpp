#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/platform/application.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer.h"
#include "older/music.h"
#include "ui/views/buttons.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::Older {

/// Things to look at: the camera glides to the one that is touched, and until it is back no other can be
/// chosen.
class Kitchen final : public Engine::Component {
 public:
  /// Moves back to where all of them are visible.
  void Reset() { Select({}); }
  FIELDS(camera, rest, items, back, focusPositionOffset, lerpSpeed)

 private:
  void OnCreate() override {
    Engine::EachFrame(Phase::Update, Token(), [this] { Touch(); });
    Engine::EachFrame(Phase::LateUpdate, Token(), [this] { Glide(); });
    back->Init();
    back->ShowImmediately();
    StartMusic(Music::Crowd);
    Leave(Token()).Forget();
  }

  void Select(Ref<Engine::Collider> item) {
    _selected = std::move(item);
    for (auto& other : items) other->SetEnabled(!_selected);
  }
  void Touch() {
    for (auto& touch : Engine::Input::Get().Touches()) {
      if (touch.phase != Engine::TouchPhase::Began || Engine::IsOverUi(touch.position)) continue;
      auto hit = Engine::Physics::Raycast(camera->ScreenRay(touch.position)).collider;
      for (auto& item : items)
        if (hit && &*item == &*hit) return Select(item);
    }
  }

  void Glide() {
    auto& eye = camera->Object().transform;
    float way = std::clamp(lerpSpeed * Engine::FrameLoop::Get().Delta(), 0.f, 1.f);
    Vector3 place = rest->Position(), forward = rest->Forward();
    if (_selected) {
      auto item = _selected->Object().transform.Position();
      place = item + glm::normalize(focusPositionOffset);
      forward = glm::normalize(item - eye.Position());
    }
    eye.SetPosition(glm::mix(eye.Position(), place, way));
    eye.SetForward(glm::mix(eye.Forward(), forward, way));
  }

  /// With the button, when nothing is chosen.
  Task<> Leave(CancellationToken token) {
    for (;;) {
      co_await UIHelper::AsyncWaitForClick(token, *back);
      if (!_selected) break;
      Reset();
    }
    Engine::Application::StartScene("older/debug.json", [] { SharedData::DI().Clear(); });
  }

  Ref<Engine::Camera> camera;
  Ref<Transform> rest;
  std::vector<Ref<Engine::Collider>> items;
  Ref<ButtonView> back;
  Vector3 focusPositionOffset{-1, 0, 0};  // the side from which things are viewed
  float lerpSpeed = 5;

  Ref<Engine::Collider> _selected;
};

static const NamedComponent<Kitchen> kitchen("Older.Kitchen");

}  // namespace Vadirivu::Older
