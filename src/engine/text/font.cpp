/*
 * Turns letters of a font file into distance fields, packed row by row into one texture with a
 * single channel. `For` chooses the font that has a letter, `Get` only measures it, and `Drawn`
 * also renders it with FreeType at first need, lets `Depths` compute the distances and stores
 * where the picture lies. A file that can't be used leaves the face null; the methods check for
 * that and give letters without width or picture.
 */
#include "engine/text/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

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
  // Runs before the members are destroyed, so `bytes` still exists while FreeType closes the face.
  // The face goes before its library.
  ~Face() {
    FT_Done_Face(face);
    FT_Done_FreeType(library);
  }
};

/// The first bytes list where each part of the file lies: FreeType opens it also without some.
static bool BreaksOff(std::string_view bytes) {
  // Reads a number with its highest byte first, and stops at the end of the bytes, so a very short
  // file is never read beyond its end.
  auto number = [&](std::size_t at, int length) {
    std::size_t value = 0;
    for (; length > 0 && at < bytes.size(); ++at, --length)
      value = value << 8 | static_cast<unsigned char>(bytes[at]);
    return value;
  };
  // The count of parts is at byte 4; each has 16 bytes, with its place from 20 and its length from
  // 24. A part at 1000 with 500 bytes needs a file of at least 1500.
  for (std::size_t part = 0; part < number(4, 2); ++part)
    if (number(20 + 16 * part, 4) + number(24 + 16 * part, 4) > bytes.size()) return true;
  return false;
}

// Each file is loaded once. The map owns the fonts through pointers, so the references stay valid
// as more are added.
Font& Font::Load(const std::string& file) {
  static std::map<std::string, std::unique_ptr<Font>> fonts;
  auto& font = fonts[file];
  if (!font) font = std::make_unique<Font>(file);
  return *font;
}

Font::Font(const std::string& file) : picture(width, height, 1), _face(std::make_unique<Face>()) {
  FT_Init_FreeType(&_face->library);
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
  // The picture goes to the graphics card anew with each new letter, so the common ones come at once.
  for (char32_t code = '!'; code <= '~'; ++code)
    if (Has(code)) Drawn(code);
}
// Stands here because the `unique_ptr` needs the complete `Face` to delete it, and the header only
// declares it.
Font::~Font() = default;

bool Font::Has(char32_t code) const {
  auto known = _letters.find(code);
  // An entry alone proves nothing, as `Get` also makes one for letters that the font lacks. A
  // drawn one counts even when the font is no longer dynamic.
  if (known != _letters.end() && known->second.isDrawn) return true;
  return isDynamic && _face->face && FT_Get_Char_Index(_face->face, code) != 0;
}
Font& Font::For(char32_t code) {
  if (Has(code)) return *this;
  // Other fonts are asked with `Has` and not `For`, so fonts can't send each other in circles.
  if (!ofLanguage.empty())
    if (auto& font = Load(ofLanguage); font.Has(code)) return font;
  for (auto& file : others)
    if (auto& font = Load(file); font.Has(code)) return font;
  // The set keeps this to one message for each letter. A font without a face stays silent here, as
  // its damage was already told.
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
  // FreeType gives this advance in 1/65536 pixels. One of 24 pixels becomes 24 / 48 + 0.03 = 0.53
  // of the letter size. If loading fails it stays 0, and isn't tried again.
  if (isNew && face && FT_Load_Char(face, code, FT_LOAD_NO_HINTING) == 0)
    known->second.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536.f / pixels + tracking;
  return known->second;
}

/// How far each texel lies inside of the letter, or outside: then it is below 0.
class Depths {
 public:
  Depths(const FT_Bitmap& bitmap, int margin)
      : across(static_cast<int>(bitmap.width) + 2 * margin),
        down(static_cast<int>(bitmap.rows) + 2 * margin) {
    _texels.resize(static_cast<std::size_t>(across * down));
    for (int y = margin; y < down - margin; ++y)
      for (int x = margin; x < across - margin; ++x)
        At(x, y).cover = static_cast<float>(bitmap.buffer[(y - margin) * bitmap.pitch + x - margin]) / 255;
    for (int y = 1; y < down - 1; ++y)
      for (int x = 1; x < across - 1; ++x) {
        auto& texel = At(x, y);
        // The outline passes through texels that are partly covered, or fully covered beside an
        // empty one.
        bool isEdge =
            texel.cover > 0 && (texel.cover < 1 || At(x - 1, y).cover == 0 || At(x + 1, y).cover == 0 ||
                                At(x, y - 1).cover == 0 || At(x, y + 1).cover == 0);
        if (isEdge) texel.edge = {x, y}, texel.distance = 0;
      }
    // Each asks its neighbours for the edge that they know: once on the way down, once on the way up.
    for (int way : {1, -1})
      for (int row = 1; row < down; ++row) {
        // Down, each row asks the one above it; up, the one below. The two runs along the row then
        // carry edges from left to right and back.
        int y = way > 0 ? row : down - 1 - row;
        for (int x = 0; x < across; ++x)
          for (int side : {-1, 0, 1}) Ask(x, y, x + side, y - way);
        for (int x = 1; x < across; ++x) Ask(x, y, x - 1, y);
        for (int x = across - 2; x >= 0; --x) Ask(x, y, x + 1, y);
      }
  }
  float Of(int x, int y) {
    auto& texel = At(x, y);
    if (texel.distance == 0) return texel.cover - 0.5f;
    return texel.cover > 0 ? texel.distance : -texel.distance;
  }
  const int across, down;

 private:
  struct Texel {
    float cover = 0, distance = 1e6f;
    glm::ivec2 edge{-1};  // the nearest one known
  };
  Texel& At(int x, int y) { return _texels[static_cast<std::size_t>(y * across + x)]; }
  void Ask(int x, int y, int otherX, int otherY) {
    if (otherX < 0 || otherX >= across) return;
    auto edge = At(otherX, otherY).edge;
    auto& texel = At(x, y);
    if (edge.x < 0 || texel.distance == 0) return;
    // The cover of a texel tells where between its sides the edge runs.
    float shift = At(edge.x, edge.y).cover - 0.5f;
    // For an edge texel covered by 0.75 the shift is 0.25: the outline lies farther out, so a
    // texel 2 away is 1.75 from it outside, but 2.25 inside.
    float distance = glm::length(Vector2(edge.x - x, edge.y - y)) + (texel.cover > 0 ? shift : -shift);
    if (distance < texel.distance) texel.edge = edge, texel.distance = distance;
  }

  std::vector<Texel> _texels;
};

/// Letters are drawn when they are first needed.
const Font::Letter& Font::Drawn(char32_t code) {
  auto& letter = const_cast<Letter&>(Get(code));
  auto* face = _face->face;
  if (letter.isDrawn || !isDynamic || !face) return letter;
  // Set before the rendering, so that a letter that fails or finds no room isn't tried again at
  // each use.
  letter.isDrawn = true;

  if (FT_Load_Char(face, code, FT_LOAD_RENDER | FT_LOAD_NO_HINTING) != 0) return letter;
  auto* glyph = face->glyph;
  auto& bitmap = glyph->bitmap;
  if (bitmap.width == 0) return letter;  // a space

  constexpr int margin = static_cast<int>(pixels * reach);
  Depths depths(bitmap, margin);
  const int across = depths.across, down = depths.down;
  // A letter that doesn't fit into the rest of the row starts a new one, below the tallest letter
  // of this row.
  if (_x + across > width) _x = 0, _y += _rowHeight, _rowHeight = 0;
  if (_y + down > height) {
    LogError("too many different letters: {:x} is not drawn", static_cast<unsigned>(code));
    return letter;
  }
  // The outline becomes 128. With a margin of 48 * 0.25 = 12 texels, 3 inside give 160, 12 outside
  // give 0, and 12 inside are cut to 255.
  for (int y = 0; y < down; ++y)
    for (int x = 0; x < across; ++x)
      picture.Texels()[static_cast<std::size_t>((_y + y) * width + _x + x)] =
          static_cast<std::uint8_t>(std::clamp(128 + 128 * depths.Of(x, y) / margin, 0.f, 255.f));
  picture.Changed();

  const Vector2 whole(width, height);
  letter.offset =
      Vector2(glyph->bitmap_left - margin, glyph->bitmap_top + margin - down) / static_cast<float>(pixels);
  letter.size = Vector2(across, down) / static_cast<float>(pixels);
  // Rows of the picture run downwards, so the lower edge of the letter has the larger y.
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
    // How many bytes must follow, or -1 for a byte that can't begin a letter. C3 A9 wants one: 3
    // << 6 | 0x29 is U+00E9. If bytes are missing, a question mark stands for the broken letter,
    // and reading goes on at the byte that didn't fit.
    int more = first < 0x80 ? 0 : first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : first >= 0xc0 ? 1 : -1;
    char32_t letter = more <= 0 ? first : first & (0x3f >> more);
    for (; more > 0 && i < text.size() && (text[i] & 0xc0) == 0x80; --more)
      letter = letter << 6 | (static_cast<unsigned char>(text[i++]) & 0x3f);
    letters += more == 0 ? letter : U'?';
  }
  return letters;
}

}  // namespace Engine
