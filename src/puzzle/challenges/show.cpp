#include "engine/core/at_end.h"
#include "puzzle/challenges/challenges.h"
#include "puzzle/tutorials/tutorial.h"

// How a big board of a challenge is shown: it is more than fits on the screen.

namespace Vadirivu::VodavaVozazu::Challenges {

/// First from near, then the camera goes back until all of it is seen.
class ShowBigBoard final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!IsLevel(LevelFlags::Big)) co_return;
    auto& camera = CameraRig();
    auto& input = *Puzzle().gameplay->input;
    Engine::AtEnd end([&camera, &input, before = camera.BlendType(), wasActive = input.IsActive()] {
      camera.SetBlendType(before);
      if (wasActive) input.Activate();
    });
    input.Deactivate();
    camera.SetBlendType(blendType);
    auto& bounds = *camera.bounds;
    bounds.Activate();
    bounds.zoom = std::max(bounds.MaxZoom() - distance, bounds.MaxZoom() / 2);
    bounds.RefreshImmediately();
    camera.Blender().RefreshImmediately();
    bounds.zoom = 0;
    bounds.RefreshImmediately();
    camera.Blender().Refresh();
    co_await WaitUntil([&camera] { return !camera.Blender().IsBlending(); }, t);
  }
  int blendType = 0;
  float distance = 5;  // from the nearest place
  FIELDS(blendType, distance)
};
static const NamedComponent<ShowBigBoard> showBigBoard("Challenges.ShowBigBoard");

/// The player learns to look closer. He can do nothing else until then, but only for a while: players who
/// don't find out how must still be able to play.
class TeachZoom final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!IsLevel(LevelFlags::Big)) co_return;
    CancellationSource rest(t), hand(t);
    Tutorials::TouchOnlyCamera(rest.Token());
    auto& bounds = *CameraRig().bounds;
    bounds.Activate();
    Tutorials::Hands().ShowImmediatelySafe();
    ShowUntil(Tutorials::Hands().Zoom(), hand.Token());
    double end = Engine::FrameLoop::Get().Now() + patience;
    co_await WaitUntil([&bounds, end] { return bounds.zoom > 0 || Engine::FrameLoop::Get().Now() > end; }, t);
    hand.Cancel();
    co_await Delay(endDelay, t);
  }
  float patience = 6, endDelay = 0;  // seconds
  FIELDS(patience, endDelay)
};
static const NamedComponent<TeachZoom> teachZoom("Challenges.TeachZoom");

}  // namespace Vadirivu::VodavaVozazu::Challenges
