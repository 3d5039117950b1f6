#pragma once

#include "older/data/levels.h"

namespace Vadirivu::Older {

/// What a row of levels looks like.
struct Theme {
  std::string name;
  Engine::Sprite icon, fillerIcon;
  int environment = 1;
  FIELDS(name, icon, fillerIcon, environment)
};

/// Levels from 0 on, both ends included.
struct ThemeRange {
  int theme = 0, startLevel = 0, endLevel = 0;
  FIELDS(theme, startLevel, endLevel)
  int Count() const { return endLevel - startLevel + 1; }
};

/// Which theme comes at which level. The ranges lie one behind the other, and after the last one they begin anew.
class Themes {
 public:
  std::vector<Theme> themes;
  int standard = 0, majong = 0, bonus = 0;  // for level 0, the rows of majong levels, and those with gems
  std::vector<ThemeRange> ranges;           // as they are written; `Init` counts them from 1 and closes gaps

  void Init();
  const Theme& Get(int level) const;
  const Theme& Next(int level) const;
  int IndexInTheme(int level) const;
  int CountInTheme(int level) const;
  /// Of each round.
  bool IsFirst(int level) const { return ranges.empty() || Wrapped(level) <= ranges.front().endLevel; }
  const Theme& At(int theme) const { return EntryAt(themes, theme); }

  FIELDS(themes, standard, majong, bonus, ranges)

 private:
  const ThemeRange* Find(int level) const;
  int Wrapped(int level) const { return level % (ranges.back().endLevel + 1); }
};

}  // namespace Vadirivu::Older
