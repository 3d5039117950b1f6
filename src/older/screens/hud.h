#pragma once

#include "older/screens/stars.h"
#include "ui/hud/progress.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Older {

class Level;

/// Over the board: what level it is, how much the player has, and his tools. Each level begins it anew.
class HUDScreen final : public ScreenView {
 public:
  Ref<View> title;
  Ref<GameSettingsBar> levels;  // of this theme, and the next one
  Ref<ChallengeBar> row;        // of majong levels
  Ref<UniversalCounter> gems, stack, keys;
  Ref<ButtonView> restart, undo, shop, collection, rows;
  Ref<AdsButton> help;
  Ref<Older::Stars> stars;  // in place of the levels, once he has begun
  Ref<View> news;           // on the collection's button
  Ref<View> notice, pointer;

  /// Buttons that lead away from the board are there until the first move.
  void Begin(Level& level);
  void ShowOnlyGems();
  /// What `ShowOnlyGems` has hidden.
  void ShowAgain();
  void HideSideButtons();
  /// The bands that the player carries, including those of this level, and the maximum.
  void CountBands(int collected, int all);

  FIELDS_OF(ScreenView, title, levels, row, gems, stack, keys, restart, undo, shop, collection, rows, help,
            stars, news, notice, pointer, titleText)

 protected:
  void OnInit() override;

 private:
  void ShowSideButtons();
  void ShowLevels(const Level& level);
  Task<> CountMistakes(Ref<Level> level, CancellationToken token);

  Ref<Engine::Label> titleText;
  Ref<Level> _level;
  std::vector<Ref<View>> _hidden;
  CancellationSource _counting{Token()};
  int _carried = 0;
};

}  // namespace Vadirivu::Older
