#include "engine/core/at_end.h"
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
    co_await WaitUntil([] { return LevelExtensions::AnyActivePoint(*Puzzle().gameplay->level); }, t);
    co_await Delay(1, t);  // the camera still comes from where it showed the level

    auto& bounds = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().bounds;
    {
      // However the loop ends, the next level is seen from the front.
      Engine::AtEnd turnBack([&bounds, front = bounds.normal] { bounds.normal = front; });
      bounds.normal = normal;
      while (!LevelExtensions::AllRubbersCollected(*Puzzle().gameplay->level)) {
        float degrees = 360 / secondsPerTurn * Engine::FrameLoop::Get().Delta();
        bounds.normal = Engine::FromEuler({degrees, 0, 0}) * bounds.normal;
        bounds.Refresh();
        co_await NextFrame(t);
      }
    }
    bounds.Refresh();
    co_await Delay(1, t);
  }

  Vector3 normal{-1, 0.15f, 0};  // at first
  float secondsPerTurn = 12;
  Ref<IActivatable> awaits;  // what has to be shown first
  FIELDS(normal, secondsPerTurn, awaits)
};

static const NamedComponent<RotateLevel> rotateLevel("Puzzle.RotateLevel");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
