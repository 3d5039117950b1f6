#pragma once

#include "ui/views/buttons.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::Quests {

/// Today's tasks. Whoever counts them fills it; a loop only opens and closes it.
class QuestScreen : public ScreenView {
 public:
  Ref<ButtonView> closeBtn;
  FIELDS_OF(ScreenView, closeBtn)

 protected:
  void OnInit() override;
};

}  // namespace Vadirivu::Quests
