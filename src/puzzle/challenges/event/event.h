#pragma once

#include "services/saving/byte_record.h"
#include "toolkit/date_time.h"
#include "ui/hud/menu_buttons.h"
#include "ui/widgets/chests.h"

// The special event is a level that the player can begin from the map for a short while, once: a chest waits behind it.

namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1 {

NAMED_ENUM(SpecialEventState, None, Unlocked, Started, Ended)

/// What is saved of it. Load it before use; after a change, save all of it.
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

namespace Vadirivu {

class SpecialEventScreen : public ScreenView {
 public:
  void SetState(SpecialEventViewType state);
  Ref<ButtonView> WaitBtn, StartEventBtn, CloseBtn;
  Ref<View> UntilUnlockText;
  Ref<UITextComponent> Timer;
  Ref<BonusChestView> ChestView;
  Ref<View> backgroundFx;
  FIELDS_OF(ScreenView, WaitBtn, StartEventBtn, CloseBtn, UntilUnlockText, Timer, ChestView, backgroundFx,
            backgrounds)

 private:
  Looks<SpecialEventViewType> backgrounds;
};

}  // namespace Vadirivu
