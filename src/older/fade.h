#pragma once

#include "ui/views/ui_main.h"

namespace Vadirivu::Older {

/// Covers all while one level makes way for the next.
class Fade final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init();

  /// Keeps the screen that the player saw last until the next level stands, with the cover behind it. Of
  /// several, the last.
  void Keep(ScreenView& screen);
  /// Drops it, as something else is shown first.
  void Drop();

  /// Rows of majong levels have a colour of their own.
  Task<> Close(bool isInRow, CancellationToken token);
  /// Returns whether it leaves the kept screen to go.
  bool Open();

  FIELDS(cover, behind, color, rowColor)

 private:
  Ref<View> cover, behind;  // over and below the screens
  Color color{1}, rowColor{1};

  Ref<ScreenView> _kept;
  double _since = 0;
};

}  // namespace Vadirivu::Older
