/*
 * Adds two buttons: one steps through the backgrounds of the environment, the other plays a short
 * camera tween toward the first pin.
 */
#include "engine/tween/tween.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

// Changes the background of a board, and looks closer at it.

namespace Vadirivu::Older {

namespace {

/// Swings toward the first pin, and back.
void LookCloser() {
  auto& eye = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main->EngineCamera();
  auto& pins = Game::Get().Level().Board().pins;
  if (pins.empty()) return;
  constexpr float there = 0.2f, back = 0.9f, nearer = 0.85f;
  // Without x, the way stays in the plane of the board. A pin at y 3 and z 4 gives (0, 0.24,
  // 0.32).
  auto way = Engine::Normalized(pins.front()->root->Position() * Vector3(0, 1, 1)) * 0.4f;
  auto& shaken = eye.Object().transform;
  auto place = shaken.LocalPosition();
  // The tween moves the local position, so the target is brought into the space of the parent.
  auto aside = shaken.Object().Parent()->transform.PointFromWorld(shaken.Position() + way);
  float width = eye.fieldOfView;
  Engine::Sequence::New()
      .Append(TweenTo(eye, &Engine::Camera::fieldOfView, width * nearer, there))
      .Join(LocalMoveTo(shaken, aside, there))
      .Append(TweenTo(eye, &Engine::Camera::fieldOfView, width, back))
      .Join(LocalMoveTo(shaken, place, back))
      .SetUnscaled();
}

const Debug::Rows scenery("Looks", [](Debug::Page& page) {
  if (&Game::Get() == &None<Game>()) return;
  page.Button("Next background", [] {
    auto& shown = *SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background;
    constexpr int all = 7;
    // Presets count from 1: after 3 comes 4, and 7 % 7 + 1 leads back to 1.
    shown.SetPreset(shown.PresetID() % all + 1);
  });
  page.Button("Look closer", LookCloser);
});

}  // namespace

}  // namespace Vadirivu::Older
