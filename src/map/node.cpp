/*
 * Swaps the pictures beside a level, plays its particles and runs the pin itself. Pins are reused:
 * a new number wipes the state, and only a real change of state then reaches the look and wakes
 * the input. While a pin is active, its tick lays the number on the head, turned by where the
 * camera is.
 */
#include "map/node.h"

#include "engine/render/particles.h"
#include "engine/ui/label.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Sprocklet::LevelMenu {

static const NamedComponent<Sign> sign("Map.Sign");

void Sign::SetSkin(int id) {
  // A new sign already holds -1, so asking for -1 first touches nothing. Later, an id that isn't
  // in the list hides every picture.
  if (std::exchange(_skin, id) == id) return;
  for (auto& [skin, object] : skins) object->SetActive(skin == id);
}

namespace Element {

/// Plays an effect of particles.
class Sparks final : public IAnimator<> {
  void Play() override { particles->Play(); }
  void Stop() override { particles->Stop(); }
  Ref<Engine::ParticleSystem> particles;
  FIELDS(particles)
};
static const NamedComponent<Sparks> sparks("Map.Sparks");

namespace Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int Number() const override { return _number; }
  void SetNumber(int number) override {
    _number = number;
    // The look isn't told of this. It matters for the next change: a pin that was Passed as 5 and
    // becomes 12 shows Passed anew, since that is compared with None.
    _state = LevelMenu::State::None;
    text->SetNumber(number);
    look->SetNumber(number);
  }

  LevelMenu::State State() const override { return _state; }
  void SetState(LevelMenu::State state) override {
    if (Change(state)) look->Show(state);
  }
  void SetStateImmediately(LevelMenu::State state) override {
    if (Change(state)) look->ShowImmediately(state);
  }
  bool IsSwitchingState() const override { return look->IsPlaying(); }

  Vector3 Position() const override { return Object().transform.LocalPosition(); }
  void SetPosition(const Vector3& position) override { Object().transform.SetLocalPosition(position); }

 private:
  Ref<SceneObject> root;    // what is seen of it
  Ref<Engine::Label> text;  // its number
  Ref<Transform> face;      // the middle of the head, on which it is written
  float textDistance = 0;   // from there
  Ref<Look::IProcessor> look;
  FIELDS(root, text, face, textDistance, look, mechanics, rewards, selectParticle, bounce, input)

  bool Change(LevelMenu::State state) {
    if (std::exchange(_state, state) == state) return false;
    input->Activate();
    input->collider->Activate();
    return true;
  }

  void OnInit() override {
    _camera = SharedData::DI().TryResolve<Camera::IProcessor>();
    // Has to come before SetNumber, which already colours the pin through the look.
    look->Init();
    input->Init({Clicked});
    SetNumber(0);
  }
  // 0 is no level on the map, so the pin is free to take another number.
  void OnReset() override { SetNumber(0); }
  /// After the camera, or the numbers would trail behind their heads.
  void OnActivate() override {
    root->SetActive(true);
    RunTick(Phase::PostLateUpdate);
  }
  void OnDeactivate() override {
    root->SetActive(false);
    StopTick();
  }

  /// The number lies on the head where the eye meets it.
  void OnTick(float) override {
    auto eye = _camera->main->Position();
    auto& place = text->Object().transform;
    // The eye is taken into the space of the face, so the distance is in its units: an eye at (0,
    // 0, -10) and a distance of 0.5 give (0, 0, -0.5).
    place.SetPosition(face->PointToWorld(Engine::Normalized(face->PointFromWorld(eye)) * textDistance));
    auto away = place.Position() - eye;
    away.z = 0;
    place.SetRotation(Engine::LookRotation(Engine::Normalized(away)));
  }

  int _number = 0;
  LevelMenu::State _state = LevelMenu::State::None;
  Ref<Camera::IProcessor> _camera;
};

static const NamedComponent<Processor> node("Map.Node");

}  // namespace Default
}  // namespace Element

}  // namespace Vadirivu::Sprocklet::LevelMenu
