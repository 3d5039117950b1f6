#include "shell/limited_event.h"

#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1 {

void State::Save(ToolKit::ISaver& saver) {
  ToolKit::Serialize(*this, saver, SaverKeys::SpecialEventButtonState);
  saver.Save();
}

void State::Load(ToolKit::ISaver& saver) {
  ToolKit::Deserialize(*this, saver, SaverKeys::SpecialEventButtonState);
  constexpr std::int64_t ticks = (std::int64_t{1} << 62) - 1, endOfYear9999 = 3155378975999999999;
  auto isTime = [=](std::int64_t time) {
    // A local time is stored as that of Greenwich, which may lie before the year 1: it counts down from the
    // top.
    constexpr std::int64_t day = 864000000000;
    return (time & ticks) <= endOfYear9999 || (time & ticks) > ticks - day;
  };
  bool isState = state >= SpecialEventState::None && state <= SpecialEventState::Ended;
  if (isState && isTime(showDay) && isTime(unlockTime) && isTime(eventEndTime)) return;
  LogError("saved \"{}\" is impossible, it starts afresh", SaverKeys::SpecialEventButtonState);
  Reset();
}

}  // namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1
