#include "engine/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include <algorithm>

#include "engine/core/log.h"

namespace Engine {

static constexpr int pixels = 48;                  // of a letter in the picture
static constexpr float tracking = 0.03f;           // fat letters need air
static constexpr int width = 1024, height = 2048;  // some 450 Chinese letters

struct Font::Face {
  std::string bytes;  // FreeType reads them as long as it lives
  FT_Library library = nullptr;
  FT_Face face = nullptr;
  ~Face() {
    FT_Done_Face(face);
    FT_Done_FreeType(library);
  }
};

/// The first bytes list where each part of the file lies: FreeType opens it also without some.
static bool BreaksOff(std::string_view bytes) {
  auto number = [&](std::size_t at, int length) {
    std::size_t value = 0;
    for (; length > 0 && at < bytes.size(); ++at, --length)
      value = value << 8 | static_cast<unsigned char>(bytes[at]);
    return value;
  };
  for (std::size_t part = 0; part < number(4, 2); ++part)
    if (number(20 + 16 * part, 4) + number(24 + 16 * part, 4) > bytes.size()) return true;
  return false;
}

Font& Font::Load(const std::string& file) {
  static std::map<std::string, std::unique_ptr<Font>> fonts;
  auto& font = fonts[file];
  if (!font) font = std::make_unique<Font>(file);
  return *font;
}

Font::Font(const std::string& file) : picture(width, height, 1), _face(std::make_unique<Face>()) {
  FT_Init_FreeType(&_face->library);
  const FT_Int spread = static_cast<int>(pixels * reach);
  FT_Property_Set(_face->library, "bsdf", "spread", &spread);
  try {
    _face->bytes = ReadAsset(file);
    auto& bytes = _face->bytes;
    if (BreaksOff(bytes) || FT_New_Memory_Face(_face->library, reinterpret_cast<const FT_Byte*>(bytes.data()),
                                               static_cast<FT_Long>(bytes.size()), 0, &_face->face) != 0)
      throw DataError(file + ": this is no font");
    FT_Set_Pixel_Sizes(_face->face, 0, pixels);
  } catch (const DataError& error) {
    _face->face = nullptr;
    TellDamage(error.what());
  }
}
Font::~Font() = default;

bool Font::Has(char32_t code) const {
  auto known = _letters.find(code);
  if (known != _letters.end() && known->second.isDrawn) return true;
  return isDynamic && _face->face && FT_Get_Char_Index(_face->face, code) != 0;
}
Font& Font::For(char32_t code) {
  if (Has(code)) return *this;
  if (!ofLanguage.empty())
    if (auto& font = Load(ofLanguage); font.Has(code)) return font;
  for (auto& file : others)
    if (auto& font = Load(file); font.Has(code)) return font;
  if (_face->face && _missing.insert(code).second)
    LogError("no font has the letter U+{:04X}: tools/letters adds those of the game's texts",
             static_cast<unsigned>(code));
  return *this;
}
std::vector<char32_t> Font::DrawnLetters() const {
  std::vector<char32_t> letters;
  for (auto& [code, letter] : _letters)
    if (letter.isDrawn) letters.push_back(code);
  return letters;
}

const Font::Letter& Font::Get(char32_t code) {
  auto [known, isNew] = _letters.try_emplace(code);
  auto* face = _face->face;
  if (isNew && face && FT_Load_Char(face, code, FT_LOAD_NO_HINTING) == 0)
    known->second.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536.f / pixels + tracking;
  return known->second;
}

/// Letters are drawn when they are first needed: each takes about 2 ms.
const Font::Letter& Font::Drawn(char32_t code) {
  auto& letter = const_cast<Letter&>(Get(code));
  auto* face = _face->face;
  if (letter.isDrawn || !isDynamic || !face) return letter;
  letter.isDrawn = true;

  // From a bitmap: distances from the outline itself take six times as long and look no better.
  if (FT_Load_Char(face, code, FT_LOAD_RENDER | FT_LOAD_NO_HINTING) != 0) return letter;
  auto* glyph = face->glyph;
  if (FT_Render_Glyph(glyph, FT_RENDER_MODE_SDF) != 0) return letter;  // a space

  const int across = static_cast<int>(glyph->bitmap.width), down = static_cast<int>(glyph->bitmap.rows);
  if (_x + across > width) _x = 0, _y += _rowHeight, _rowHeight = 0;
  if (_y + down > height) {
    LogError("too many different letters: {:x} is not drawn", static_cast<unsigned>(code));
    return letter;
  }
  for (int row = 0; row < down; ++row)
    std::copy_n(glyph->bitmap.buffer + row * glyph->bitmap.pitch, across,
                picture.Texels().begin() + (_y + row) * width + _x);
  picture.Changed();

  const Vector2 whole(width, height);
  letter.offset = Vector2(glyph->bitmap_left, glyph->bitmap_top - down) / static_cast<float>(pixels);
  letter.size = Vector2(across, down) / static_cast<float>(pixels);
  letter.from = Vector2(_x, _y + down) / whole;
  letter.to = Vector2(_x + across, _y) / whole;
  _x += across;
  _rowHeight = std::max(_rowHeight, down);
  return letter;
}

std::u32string FromUtf8(std::string_view text) {
  std::u32string letters;
  for (std::size_t i = 0; i < text.size();) {
    auto first = static_cast<unsigned char>(text[i++]);
    int more = first < 0x80 ? 0 : first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : first >= 0xc0 ? 1 : -1;
    char32_t letter = more <= 0 ? first : first & (0x3f >> more);
    for (; more > 0 && i < text.size() && (text[i] & 0xc0) == 0x80; --more)
      letter = letter << 6 | (static_cast<unsigned char>(text[i++]) & 0x3f);
    letters += more == 0 ? letter : U'?';
  }
  return letters;
}

}  // namespace Engine
