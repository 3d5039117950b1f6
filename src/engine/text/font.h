#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/render/texture.h"

namespace Engine {

/// A font as distance fields: a texel tells how far it lies from the edge of its letter. So one small picture
/// gives letters that are sharp at every size, also while they spring. Moving the edge makes them fat, or
/// gives their outline.
class Font {
 public:
  /// A file below the assets folder. A missing one is logged once, and has invisible letters.
  static Font& Load(const std::string& file);

  // Lengths are parts of the letter size.
  static constexpr float capitalHeight = 0.7f, lineHeight = 1.25f;
  static constexpr float reach = 0.25f;  // how far the edge can be moved out

  struct Letter {
    float advance = 0;
    Vector2 offset{0}, size{0};  // of its picture, from the pen
    Vector2 from{0}, to{0};      // lower left and upper right of it, in `picture`
    bool isDrawn = false;
  };
  /// The first of all fonts that has this letter, beginning with this one.
  Font& For(char32_t code);
  bool Has(char32_t code) const;
  static inline std::vector<std::string> others;  // where letters are looked for that a font lacks
  static inline std::string ofLanguage;  // and before them: the same letter can look otherwise elsewhere

  // For developers. A static font has only the letters that it has drawn.
  bool isDynamic = true;
  std::vector<char32_t> DrawnLetters() const;
  void Forget(char32_t code) { _letters.erase(code); }

  /// Good for measuring.
  const Letter& Get(char32_t code);
  /// With its picture.
  const Letter& Drawn(char32_t code);

  Texture picture;

  explicit Font(const std::string& file);
  ~Font();

 private:
  struct Face;
  std::unique_ptr<Face> _face;
  std::map<char32_t, Letter> _letters;
  std::set<char32_t> _missing;
  int _x = 0, _y = 0, _rowHeight = 0;  // where the next letter goes
};

/// The letters of a text. Invalid UTF-8 becomes a question mark.
std::u32string FromUtf8(std::string_view text);

}  // namespace Engine
