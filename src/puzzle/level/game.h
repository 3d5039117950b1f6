#pragma once

#include "framework/async_loop.h"
#include "puzzle/level/gameplay.h"
#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "shell/mode.h"

namespace Vadirivu::VodavaVozazu::Game {

/// The puzzle as other features see it.
class IProcessor : public Sprocklet::Mode::IProcessor {
 public:
  Ref<Info::IProcessor> info;
  Ref<Converter::IProcessor> converter;
  Ref<Gameplay::IProcessor> gameplay;
};

namespace AsyncLoop {
using Sprocklet::Game::AsyncLoop::IProcessor;
}

}  // namespace Vadirivu::VodavaVozazu::Game

namespace Vadirivu::VodavaVozazu {

/// For loops and everything else that works on the board.
inline Game::IProcessor& Puzzle() {
  return SharedData::DI().Resolve<Game::IProcessor>();
}

/// That of the level, with all that is on it.
inline Level::IProcessor& Board() {
  return *Puzzle().gameplay->level;
}

/// Whose board a loop works on: that of the level, or of what is played between two levels.
NAMED_ENUM(BoardOf, Level, Challenge, SpecialEvent)
int FindGameplayID(BoardOf board);
int FindEnvironmentID(BoardOf board);

}  // namespace Vadirivu::VodavaVozazu
