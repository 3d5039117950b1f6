#pragma once

#include "engine/ui/label.h"

namespace Engine {

/// How the whole UI looks: `assets/ui/theme.json`.
struct Theme {
  /// Colours by their names in the pictures: `"green": { "light": "#b5f06a", "main": "#5ccb2e" }`.
  ListedDictionary<std::string, ListedDictionary<std::string, Color>> paints;
  ListedDictionary<std::string, LetterStyle> letters;  // the first is the usual one
  ListedDictionary<std::string, float> sizes;          // of letters
  std::vector<Sprite> icons;                           // in texts: `<sprite=0>` is the first
  std::vector<std::string> fonts;                      // where letters are looked for that a font lacks
  FIELDS(paints, letters, sizes, icons, fonts)

  static const Theme& Get();
  const LetterStyle& Letters(const std::string& name) const;
  using Colors = ListedDictionary<std::string, Color>;
  const Colors* Paint(const std::string& name) const;
  const Color* PaintColor(const std::string& paint, const std::string& color) const;
};

}  // namespace Engine
