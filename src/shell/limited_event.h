#pragma once

#include "services/saving/byte_record.h"

namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1 {

enum class SpecialEventState { None, Unlocked, Started, Ended };
VALUES(SpecialEventState, None, Unlocked, Started, Ended)

/// What is saved of the special event. Whoever needs it, loads it; whoever changes it, saves all of it.
struct State {
  bool unlockTimerStarted = false, eventEndTimerStarted = false;
  // 100 ns since the year 1 in the lower 62 bits, the kind of the time above them.
  std::int64_t showDay = 0, unlockTime = 0, eventEndTime = 0;
  bool isInited = false, canShow = false;
  SpecialEventState state = SpecialEventState::None;
  FIELDS(unlockTimerStarted, eventEndTimerStarted, showDay, unlockTime, eventEndTime, isInited, canShow,
         state)

  void Reset() { *this = {}; }
  void Save(ToolKit::ISaver& saver);
  /// Starts afresh when nothing sensible is saved.
  void Load(ToolKit::ISaver& saver);
};

}  // namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1
