/*
 * Binds number rows of the panel to fields of the running camera, so that typing a value changes
 * the camera itself and saves nothing here.
 */
#include "stage/camera/camera.h"

#include "older/game.h"
#include "services/debug/rows.h"
#include "stage/camera/step_rule.h"

namespace Vadirivu::Older {

using Debug::Page;

/// How the player scrolls and zooms big levels, until the next start of the game.
static const Debug::Rows rows("Camera", [](Page& page) {
  if (&Game::Get() == &None<Game>()) return;
  auto add = [&page](const char* name, float& value, float least, float most) {
    // The rows keep a reference to the field, but their own copy of the limits: 5 wanted as speed
    // of moving becomes 3.
    page.Number(
        name, [&value] { return value; },
        [&value, least, most](double wanted) {
          value = std::clamp(static_cast<float>(wanted), least, most);
        });
  };
  auto& camera = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
  add("Speed of moving", camera.bounds->scrollSpeed, 0.05f, 3);
  add("Speed of zooming", camera.bounds->zoomSpeed, 0.05f, 20);
  auto* movement = camera.Blender().Movement();
  // Without a movement in the blender there are just the two speeds.
  if (!movement) return;
  add("Acceleration of the camera", movement->acceleration, 0, 1000);
  add("Top speed of the camera", movement->maxSpeed, 0, 1000);
  add("Softness of the camera", movement->lerpStrength, 0, 1000);
});

}  // namespace Vadirivu::Older
