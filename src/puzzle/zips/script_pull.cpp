/*
 * Plays a finger that presses on a slider, moves along its zip frame by frame and lets go.
 */
#include "puzzle/zips/script_pull.h"

#include "engine/input/input.h"
#include "stage/camera/camera.h"

namespace Vadirivu::ZipPuzzle {

Task<> PullSlider(Ref<Zip::ZipLock> zip, float to) {
  auto placeAt = [=](float progress) {
    auto& camera = MainCamera();
    return Vector2(
        camera.WorldToScreenPoint(zip->StartPoint() + (zip->EndPoint() - zip->StartPoint()) * progress));
  };
  auto& input = Engine::Input::Get();
  float from = zip->Progress();
  input.Press(0, placeAt(from));
  constexpr int frames = 24;
  // Both ends are included: from 0 to 1.05, step 0 is at 0, step 12 at 0.525 and step 24 at 1.05.
  for (int i = 0; i <= frames; ++i) {
    input.Move(0, placeAt(from + (to - from) * static_cast<float>(i) / frames));
    co_await NextFrame();
  }
  input.Release(0);
  co_await NextFrame();
}

}  // namespace Vadirivu::ZipPuzzle
