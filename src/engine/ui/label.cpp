/*
 * Sets text in lines and paints it. `PiecesOf` turns the text and its tags into pieces with widths
 * at letter size 1, `BreakLines` and `BreakEvenly` part them into lines, and `Lines::Break` does
 * so for one letter size. `Broken` ties this together and keeps the result until an input changes;
 * measuring and painting both go through it, so they agree. `Paint` walks over the same lines for
 * each layer: shadow, outline, letters, and at last the icons.
 */
#include "engine/ui/label.h"

#include "engine/text/font.h"
#include "engine/ui/theme.h"
#include "engine/ui/ui_painter.h"

namespace Engine {

static const NamedComponent<Label> label("Label");

namespace {

constexpr float iconHeight = 1.2f, iconGap = 0.1f;  // parts of the letter size

/// A letter or an icon, as it stands in the text.
struct Piece {
  char32_t letter = 0;  // 0 for an icon
  int icon = 0;
  float width = 0;  // at letter size 1
};

std::vector<Piece> PiecesOf(std::string_view text, Font& font) {
  auto& icons = Theme::Get().icons;
  std::vector<Piece> pieces;
  constexpr std::string_view iconTag = "<sprite=";
  while (!text.empty()) {
    // Behind the plain part, the rest is empty or begins with `<`. If that begins no known tag, it
    // is written as a letter and the text goes on right after it.
    auto plain = std::min(text.find('<'), text.size());
    for (auto letter : FromUtf8(text.substr(0, plain)))
      pieces.push_back({letter, 0, letter == U'\n' ? 0 : font.For(letter).Get(letter).advance});
    text.remove_prefix(plain);
    auto end = text.find('>');
    if (text.starts_with("<br>")) {
      pieces.push_back({U'\n'});
    } else if (text.starts_with(iconTag) && end != text.npos) {
      // `atoi` stops at the `>`. A negative number becomes a huge one here, so its tag is dropped,
      // like one past the last icon.
      auto number = static_cast<std::size_t>(std::atoi(std::string(text.substr(iconTag.size())).c_str()));
      if (number < icons.size()) {
        auto size = icons[number].Size();
        // Scaled to the icon height, with a gap on both sides: 64 x 32 gives 2 * 1.2 + 0.2 = 2.6.
        pieces.push_back(
            {0, static_cast<int>(number), size.x / std::max(size.y, 1.f) * iconHeight + 2 * iconGap});
      }
    } else if (!text.empty()) {  // it is no tag
      pieces.push_back({U'<', 0, font.Get(U'<').advance});
      end = 0;
    }
    text.remove_prefix(std::min(end == text.npos ? text.size() : end + 1, text.size()));
  }
  return pieces;
}

struct TextLine {
  std::size_t from, to;
  float width;
};

/// Chinese and Japanese have no spaces. A line begins with no closing mark or small letter, and ends with no opening mark.
bool MayPart(char32_t before, char32_t after) {
  auto isEastern = [](char32_t letter) {
    return (letter >= 0x3000 && letter < 0xa000) || (letter >= 0xff00 && letter < 0xfff0);
  };
  return isEastern(before) && isEastern(after) &&
         std::u32string_view(U"「『（【").find(before) == std::u32string_view::npos &&
         std::u32string_view(U"、。，！？：；）」』】…ー々ぁぃぅぇぉっゃゅょァィゥェォッャュョ")
                 .find(after) == std::u32string_view::npos;
}

/// Between words, where a line would get too long. Spaces at the end of a line take no room. Words are only parted when
/// they are longer than a line.
std::vector<TextLine> BreakLines(const std::vector<Piece>& pieces, float room) {
  std::vector<TextLine> lines;
  // `wordEnd` is where the last whole word ends, `nextWord` the piece behind the spaces after it,
  // and `part` the last place between Eastern letters. `nextWord` and `part` are of use only
  // beyond `start`.
  std::size_t start = 0, wordEnd = 0, nextWord = 0, part = 0;
  float width = 0, widthAtWordEnd = 0, widthAtPart = 0;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    auto& piece = pieces[i];
    if (piece.letter == U'\n') {
      lines.push_back({start, i, width});
      start = nextWord = i + 1;
      width = 0;
      continue;
    }
    if (i > start && MayPart(pieces[i - 1].letter, piece.letter)) part = i, widthAtPart = width;
    if (piece.letter == U' ') {
      // In a run of spaces only the first one ends the word. A space that begins a line ends an
      // empty one.
      if (nextWord != i || i == start) wordEnd = i, widthAtWordEnd = width;
      nextWord = i + 1;
    } else if (width + piece.width > room && (nextWord > start || part > start)) {
      // A space is preferred; between Eastern letters nothing is left out. With neither, a long
      // word stays whole and sticks out. "aa bb cc" with widths of 1 and a room of 5 gives "aa
      // bb", 5 wide, and the next line starts at the first c.
      if (nextWord <= start) wordEnd = nextWord = part, widthAtWordEnd = widthAtPart;
      lines.push_back({start, wordEnd, widthAtWordEnd});
      start = nextWord;
      width = 0;
      for (auto k = start; k < i; ++k) width += pieces[k].width;
    }
    width += piece.width;
  }
  lines.push_back({start, pieces.size(), width});
  return lines;
}

/// Lines of about the same length: as narrow as they get without one more of them.
std::vector<TextLine> BreakEvenly(const std::vector<Piece>& pieces, float room) {
  auto lines = BreakLines(pieces, room);
  if (lines.size() < 2) return lines;
  // Halves its step five times, going narrower after a good width and wider after a bad one: in a
  // room of 400 it tries 200, after a failure 300, and if that is good 250. So the last good one
  // is the narrowest found.
  for (float narrow = room / 2, step = room / 4; step > room / 100; step /= 2) {
    auto tried = BreakLines(pieces, narrow);
    // The number of lines alone won't do: a word that can't be parted may stick out.
    bool isGood = tried.size() == lines.size() &&
                  std::ranges::all_of(tried, [&](auto& line) { return line.width <= narrow; });
    if (isGood) lines = std::move(tried);
    narrow += isGood ? -step : step;
  }
  return lines;
}

/// A number, or its name in the theme.
struct LetterSize {
  // Refers to the field of the label. A name is looked up when it is read and only its number is
  // kept; an unknown name or another kind of data is reported and leaves the size as it was.
  float& value;
  friend void Visit(FieldVisitor& visitor, LetterSize& size) {
    visitor.Link(&size, [](DataReader& reader, void* link) {
      auto* data = reader.Given();
      if (!data) return;
      auto& [value] = *static_cast<LetterSize*>(link);
      auto* named = data->kind == Data::Kind::Text ? Theme::Get().sizes.Find(data->text) : nullptr;
      if (named) {
        value = *named;
      } else if (data->kind == Data::Kind::Integer || data->kind == Data::Kind::Number) {
        value = static_cast<float>(data->number);
      } else {
        reader.Expected("a number, or one of the sizes in ui/theme.json");
      }
    });
  }
};

}  // namespace

/// The text broken into lines, and what it was broken for.
struct Label::Lines {
  // From here to `wraps` is the key, in the order in which `Broken` fills it. Another input that
  // changes the lines must join it, and the comparison there.
  std::string text, letters;
  float size, smallestSize, lineSpacing;
  Vector2 room;
  bool wraps;

  std::vector<Piece> pieces;
  std::vector<TextLine> lines;
  float fitted = 0;
  Vector2 block{0};

  void Break(float newSize) {
    fitted = newSize;
    // Widths are at letter size 1, so the room is divided instead: 300 at size 50 is 6. Without
    // `wraps` only line feeds part the text.
    lines =
        wraps ? BreakEvenly(pieces, room.x / newSize) : BreakLines(pieces, std::numeric_limits<float>::max());
    float widest = 0;
    for (auto& line : lines) widest = std::max(widest, line.width);
    block = Vector2(widest, LineHeight() * static_cast<float>(lines.size())) * newSize;
  }
  float LineHeight() const { return Font::lineHeight * lineSpacing; }
};

Label::Label() = default;
Label::~Label() = default;

void Label::VisitFields(FieldVisitor& visitor) {
  Graphic::VisitFields(visitor);
  LetterSize namedSize{size};
  visitor.Fields("text, before, after, size, letters, paint, align, wraps, lineSpacing, smallestSize",
                 {text, before, after, namedSize, letters, paint, align, wraps, lineSpacing, smallestSize});
}

// The reference holds until a call after an input has changed, which replaces the lines.
const Label::Lines& Label::Broken() const {
  auto room = Object().Get<Rectangle>().Size();
  auto whole = before + text + after;
  auto* known = _lines.get();
  if (known && known->text == whole && known->letters == letters && known->size == size &&
      known->smallestSize == smallestSize && known->lineSpacing == lineSpacing && known->room == room &&
      known->wraps == wraps)
    return *known;
  auto& style = Theme::Get().Letters(letters);
  _lines.reset(new Lines{whole, letters, size, smallestSize, lineSpacing, room, wraps});
  _lines->pieces = PiecesOf(whole, Font::Load(style.font));
  _lines->Break(size);
  // Each try is 5% smaller: 40, 38, then 37 if that is the smallest, where it ends even if the
  // text still doesn't fit.
  while (smallestSize > 0 && _lines->fitted > smallestSize &&
         (_lines->block.x > room.x || _lines->block.y > room.y))
    _lines->Break(std::max(_lines->fitted * 0.95f, smallestSize));
  return *_lines;
}

// With `wraps` it depends on the width that the rectangle has now.
Vector2 Label::NaturalSize() const {
  return Broken().block;
}
float Label::FittedSize() const {
  return Broken().fitted;
}

Area Label::Block() const {
  auto inside = Object().Get<Rectangle>().Inside();
  auto& block = Broken().block;
  // `align` shares out the spare room: of 100 left over, a share of 0.5 puts 50 before the block.
  // A block that is too large sticks out by the same rule.
  auto lowerLeft = inside.min + (inside.Size() - block) * PointOf(align);
  return {lowerLeft, lowerLeft + block};
}

/// Outlines, shadows and some letters stick out a little.
std::optional<Area> Label::PaintedArea() const {
  auto block = Block();
  auto beyond = Broken().fitted * 0.5f;
  return Area{block.min - beyond, block.max + beyond};
}

void Label::Paint(UiPainter& painter) {
  auto& style = Theme::Get().Letters(letters);
  auto& font = Font::Load(style.font);
  auto& broken = Broken();
  const float scale = broken.fitted;
  const auto lowerLeft = Block().min;

  auto forEachPiece = [&](auto draw) {
    float lineHeight = broken.LineHeight() * scale, top = lowerLeft.y + broken.block.y;
    for (auto& line : broken.lines) {
      // Capitals stand in the middle of the line: if it is 60 high and they are 35, the pen is
      // 47.5 below the top, which leaves 12.5 above and below them.
      Vector2 pen(lowerLeft.x + (broken.block.x - line.width * scale) * PointOf(align).x,
                  top - (lineHeight + Font::capitalHeight * scale) * 0.5f);
      for (auto i = line.from; i < line.to; ++i) {
        draw(broken.pieces[i], pen);
        pen.x += broken.pieces[i].width * scale;
      }
      top -= lineHeight;
    }
  };
  // Whole layers one over the other: a letter's outline must not cover its neighbour.
  const Color fade{1, 1, 1, color.a};
  auto outline = style.outlineColor, shadow = style.shadowColor;
  if (auto* line = Theme::Get().PaintColor(paint, "line")) outline = shadow = *line;
  auto layer = [&](float grow, float drop, const Color& topColor, const Color& bottomColor) {
    Font* used = nullptr;
    forEachPiece([&](const Piece& piece, const Vector2& pen) {
      if (!piece.letter) return;
      auto& owner = font.For(piece.letter);
      // Letters may come from several fonts, each with a picture of its own; it is set only where
      // the font changes.
      if (std::exchange(used, &owner) != &owner) {
        float wider = &owner == &font ? grow : grow - style.fatness;  // dense letters would run together
        // No growth puts the edge at 0.5, and more growth lowers it, down to 0 at the full reach.
        painter.UseLetters(owner.picture, 0.5f - 0.5f * wider / Font::reach);
      }
      auto& letter = owner.Drawn(piece.letter);
      if (letter.size.x <= 0) return;
      auto corner = pen + (letter.offset - Vector2(0, drop)) * scale;
      // The gradient runs from the base line to the top of capitals, and on beyond them.
      auto colorAt = [&](float height) { return Mix(bottomColor, topColor, height / Font::capitalHeight); };
      painter.AddBox({corner, corner + letter.size * scale}, {letter.from, letter.to},
                     colorAt(letter.offset.y), colorAt(letter.offset.y + letter.size.y));
    });
  };
  if (style.shadow > 0) layer(style.outline, style.shadow, shadow * fade, shadow * fade);
  if (style.outline > 0) layer(style.outline, 0, outline * fade, outline * fade);
  layer(style.fatness, 0, style.top * color, style.bottom * color);

  forEachPiece([&](const Piece& piece, const Vector2& pen) {
    if (piece.letter) return;
    // Without the gaps that `PiecesOf` added to the width. At letter size 40 an icon is 48 high,
    // with 4 on either side, centred on the capitals.
    auto size = Vector2(piece.width - 2 * iconGap, iconHeight) * scale;
    Vector2 corner(pen.x + iconGap * scale, pen.y + (Font::capitalHeight * scale - size.y) * 0.5f);
    painter.AddSprite(Theme::Get().icons[static_cast<std::size_t>(piece.icon)], paint,
                      {corner, corner + size}, fade);
  });
}

}  // namespace Engine
