#pragma once

#include "services/saving/byte_record.h"
#include "toolkit/date_time.h"

namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1 {

enum class SpecialEventState { None, Unlocked, Started, Ended };
VALUES(SpecialEventState, None, Unlocked, Started, Ended)

/// What is saved of the special event. Whoever needs it, loads it; whoever changes it, saves all of it.
struct State {
  bool unlockTimerStarted = false, eventEndTimerStarted = false;  // nobody uses them any more
  DateTime showDay, unlockTime, eventEndTime;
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
