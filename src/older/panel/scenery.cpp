#include "engine/render/renderer.h"
#include "engine/tween/tween.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

// What lies behind a board, and a closer look at it.

namespace Vadirivu::Older {

namespace {

Sprocklet::Environment::Background::IProcessor& Background() {
  return *SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background;
}

bool isPlain = false;  // until the next level
void SetPlain(bool isOn) {
  isPlain = isOn;
  auto& view = Background().view->ScaleRoot().Object().Get<Engine::MeshRenderer>();
  static std::vector<Engine::Shared<Engine::Material>> patterned;
  if (!isOn) return view.SetSharedMaterials(patterned);
  patterned = view.SharedMaterials();
  auto plain = *patterned.front();
  for (const char* pattern : {"_MainTex", "_MainTex2", "_BumpMap"}) plain.SetTexture(Engine::PropertyId(pattern), {});
  view.SetSharedMaterial(Engine::Shared(std::move(plain)));
}

/// Swings toward the first pin, and back.
void LookCloser() {
  auto& eye = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main->EngineCamera();
  auto& pins = Game::Get().Level().Board().pins;
  if (pins.empty()) return;
  constexpr float there = 0.2f, back = 0.9f, nearer = 0.85f;
  auto way = Engine::Normalized(pins.front()->root->Position() * Vector3(0, 1, 1)) * 0.4f;
  auto& shaken = eye.Object().transform;
  auto place = shaken.LocalPosition();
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
    int next = Background().PresetID() % 7 + 1;
    Background().SetPreset(next);
    isPlain = false;
  });
  page.Switch("Plain background", [] { return isPlain; }, SetPlain);
  page.Button("Look closer", LookCloser);
});

}  // namespace

}  // namespace Vadirivu::Older
