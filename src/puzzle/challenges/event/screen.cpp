/*
 * Switches the special event's screen between two looks: when locked it has the wait button,
 * otherwise the buttons to start and to close.
 */
#include "puzzle/challenges/event/event.h"
#include "ui/views/localization.h"

namespace Vadirivu {

using Sprocklet::LocalizatorText::LocalizationComponent;

static const NamedComponent<SpecialEventScreen> screen("SpecialEventScreen");

void SpecialEventScreen::SetState(SpecialEventViewType state) {
  bool isLocked = state == SpecialEventViewType::Locked;
  backgrounds.Show(state);
  // Needed in both looks, so it is shown whatever the state; the key says which.
  UntilUnlockText->ShowImmediately();
  UntilUnlockText->Object().Get<LocalizationComponent>().SetTextByKey(isLocked ? "opens_in" : "ends_in");
  isLocked ? WaitBtn->Show() : WaitBtn->Hide();
  for (auto* button : {&*CloseBtn, &*StartEventBtn}) isLocked ? button->Hide() : button->Show();
}

}  // namespace Vadirivu
