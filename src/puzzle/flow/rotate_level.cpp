#include "engine/core/at_end.h"
#include "engine/tween/ease.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// While such a level is played, the view slowly circles, and shows the piles of bands from all sides.
class RotateLevel final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!Has(GameData::LevelFlags, LevelFlags::RotateLevel)) co_return;
    if (awaits) co_await WaitUntil([this] { return awaits->IsActive(); }, t);
    co_await WaitUntil([] { return LevelExtensions::AnyActivePoint(Board()); }, t);
    co_await Delay(1, t);  // the camera still comes from where it showed the level

    auto& bounds = *CameraRig().bounds;
    const auto front = bounds.normal;
    // The next level is seen from there. Until then the camera stays where it is.
    Engine::AtEnd turnBack([&bounds, front] { bounds.normal = front; });
    // The circle widens slowly: the camera's place is quicker than its direction, and the board would leap.
    auto side = normal;
    for (float width = 0; !LevelExtensions::AllRubbersCollected(Board());) {
      float delta = Engine::FrameLoop::Get().Delta();
      width = std::min(width + delta / secondsToWiden, 1.f);
      side = Engine::FromEuler({360 / secondsPerTurn * delta, 0, 0}) * side;
      bounds.normal = glm::mix(front, side, Engine::Eased(Engine::Ease::InOutSine, width));
      bounds.Refresh();
      co_await NextFrame(t);
    }
  }

  Vector3 normal{-1, 0.15f, 0};  // at first
  float secondsPerTurn = 12, secondsToWiden = 2;
  Ref<IActivatable> awaits;  // what has to be shown first
  FIELDS(normal, secondsPerTurn, secondsToWiden, awaits)
};

static const NamedComponent<RotateLevel> rotateLevel("Puzzle.RotateLevel");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
