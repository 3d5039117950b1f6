#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/rectangle.h"

namespace Engine {

/// Fat letters with a gradient, an outline, and its shadow below. Widths are parts of the letter size.
struct LetterStyle {
  std::string font = "fonts/Quicksand-Bold.ttf";
  Color top, bottom{0.86f, 0.92f, 1}, outlineColor{0.15f, 0.25f, 0.56f}, shadowColor{0.15f, 0.25f, 0.56f};
  float fatness = 0.035f, outline = 0.13f, shadow = 0.07f;
  FIELDS(font, top, bottom, outlineColor, shadowColor, fatness, outline, shadow)
};

/// A text in the rectangle of its object. `\n` and `<br>` begin a line, `<sprite=0>` is an icon in the line.
///
///   "Label": { "text": "Level 12", "size": "heading", "letters": "title" }
class Label final : public Graphic {
 public:
  Label();
  ~Label() override;

  std::string text;
  std::string before, after;  // stand there whatever the text becomes, say an icon
  float size = 48;            // data may give the name that it has in the theme
  std::string letters;        // a style of the theme
  std::string paint;          // whose line colour the outline takes
  Align align = Align::Center;
  bool wraps = false;
  float lineSpacing = 1;  // of the height of a line
  /// Above 0, letters shrink down to this size until all fits.
  float smallestSize = 0;

  void SetText(std::string newText) { text = std::move(newText); }
  void SetNumber(std::int64_t number) { text = std::to_string(number); }

  void Paint(UiPainter& painter) override;
  std::optional<Area> PaintedArea() const override;
  Vector2 NaturalSize() const override;
  /// The size at which it is written now.
  float FittedSize() const;

 private:
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);
  struct Lines;
  const Lines& Broken() const;  // into lines, as long as nothing changes
  Area Block() const;           // where they stand

  mutable std::shared_ptr<Lines> _lines;
};

}  // namespace Engine
