#pragma once

#include "engine/text/label.h"

namespace Engine {

/// How the whole UI looks: `assets/ui/theme.json`.
struct Theme {
  /// Colours by their names in the pictures: `"green": { "light": "#b5f06a", "main": "#5ccb2e" }`.
  ListedDictionary<std::string, ListedDictionary<std::string, Color>> paints;
  ListedDictionary<std::string, LetterStyle> letters;  // the first is the usual one
  FIELDS(paints, letters)

  static const Theme& Get();
  const LetterStyle& Letters(const std::string& name) const;
};

}  // namespace Engine
