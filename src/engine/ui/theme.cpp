/*
 * Reads the theme on first use and looks up its entries by name. Unknown letters fall back to a
 * usual style, unknown paints and colours give null.
 */
#include "engine/ui/theme.h"

#include "engine/text/font.h"

namespace Engine {

const Theme& Theme::Get() {
  static const Theme& theme = []() -> const Theme& {
    // Never deleted, so pointers into it stay valid. Nothing that runs while it is read may call
    // Get, as the static isn't ready yet.
    auto& read = *new Theme;
    ReadData("ui/theme.json", read);
    Font::others = read.fonts;
    return read;
  }();
  return theme;
}

const LetterStyle& Theme::Letters(const std::string& name) const {
  static const LetterStyle plain;
  for (auto& [known, style] : letters)
    if (known == name) return style;
  return letters.empty() ? plain : letters[0].second;
}

const Theme::Colors* Theme::Paint(const std::string& name) const {
  for (auto& [known, colors] : paints)
    if (known == name) return &colors;
  return nullptr;
}

const Color* Theme::PaintColor(const std::string& paint, const std::string& color) const {
  auto* colors = Paint(paint);
  if (!colors) return nullptr;
  auto found = std::ranges::find(*colors, color, &std::pair<std::string, Color>::first);
  return found == colors->end() ? nullptr : &found->second;
}

}  // namespace Engine
