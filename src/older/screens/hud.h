#pragma once

#include "older/screens/stars.h"
#include "ui/hud/game_hud.h"
#include "ui/widgets/counters.h"

namespace Vadirivu::Older {

class Level;

/// Over the board: what level it is, how much the player has, and his tools, which are today's. Each level begins it anew.
class HUDScreen final : public Sprocklet::UI::GameHUD {
 public:
  Ref<View> title;
  Ref<UniversalCounter> gems, stack, keys;
  Ref<ButtonView> shop, collection, rows;
  Ref<Older::Stars> stars;  // in place of the levels, once he has begun
  Ref<View> news;           // on the collection's button
  Ref<View> notice, pointer, lost;

  /// Buttons that lead away from the board are there until the first move.
  void Begin(Level& level);
  void ShowOnlyGems(bool isImmediate = false);
  /// What `ShowOnlyGems` has hidden.
  void ShowAgain();
  void HideSideButtons();
  /// The bands that the player carries, including those of this level, and the maximum.
  void CountBands(int collected, int all);

  FIELDS_OF(GameHUD, title, gems, stack, keys, shop, collection, rows, stars, news, notice, pointer, lost,
            titleText)

 protected:
  void OnInit() override;

 private:
  void CountTo(int before);
  void ShowLevels(const Level& level);
  Task<> CountMistakes(Ref<Level> level, CancellationToken token);

  Ref<Engine::Label> titleText;
  Ref<Level> _level;
  std::vector<Ref<View>> _hidden;
  CancellationSource _counting{Token()};
  int _carried = 0, _gems = 0;
  bool _hasBegun = false;
  Engine::OwnedTween _count{Token()};
  std::size_t _current = 0;  // the level that is played, in its bar
};

inline HUDScreen& Hud() {
  return UIMain::Get().GetWindow<HUDScreen>();
}

}  // namespace Vadirivu::Older
