#include "puzzle/challenges/event/event.h"

namespace Vadirivu {

static const NamedComponent<SpecialEventScreen> screen("SpecialEventScreen");

void SpecialEventScreen::SetState(SpecialEventViewType state) {
  bool isLocked = state == SpecialEventViewType::Locked;
  backgrounds.Show(state);
  SetShowHideImmediately(*UntilUnlockText, isLocked);
  isLocked ? WaitBtn->Show() : WaitBtn->Hide();
  for (auto* button : {&*CloseBtn, &*StartEventBtn}) isLocked ? button->Hide() : button->Show();
}

}  // namespace Vadirivu
