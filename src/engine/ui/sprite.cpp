/*
 * Loads pictures by name and hands out their textures, recoloured for a paint of the theme where
 * the SVG allows it. A Sprite is only a pointer to a Source, which Load makes once for each name
 * and keeps, so copies are cheap and two sprites are equal when they share a source. Size, borders
 * and replaceable colours are read on loading; the texture for a paint is made when Picture first
 * asks for it, and kept in the source.
 */
#include "engine/ui/sprite.h"

#include <charconv>
#include <map>

#include "engine/core/log.h"
#include "engine/render/texture.h"
#include "engine/ui/theme.h"

namespace Engine {

struct Sprite::Source {
  std::string file, mistake;
  std::string svg;  // in place of a file
  Vector2 size{0};
  Vector4 borders{0};
  std::vector<std::pair<std::string, std::string>> paint;  // names and the colours in the file that have them
  mutable std::map<std::string, Shared<Texture>> pictures;
};

/// What stands behind ` name="` in the first tag.
static std::string Attribute(std::string_view svg, std::string_view name) {
  auto start = svg.find("<svg");
  // A text without the tag gives an empty tag here, since substr would throw for a start beyond
  // the end. The space before the name keeps it from matching the end of a longer one.
  auto tag = svg.substr(std::min(start, svg.size()), svg.find('>', start) - start);
  auto at = tag.find(" " + std::string(name) + "=\"");
  if (start == svg.npos || at == tag.npos) return {};
  auto value = tag.substr(at + name.size() + 3);
  return std::string(value.substr(0, value.find('"')));
}

template <class Word>
static void ForEachWord(std::string_view text, Word word) {
  while (!text.empty()) {
    auto end = std::min(text.find(' '), text.size());
    if (end > 0) word(text.substr(0, end));
    // The last word has no space after it, so the step is held to what is left.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
}

static const Sprite::Source* Load(const std::string& file, const std::string& text = {}) {
  static std::map<std::string, std::unique_ptr<Sprite::Source>> sources;
  // The entry stays even when loading fails, with the mistake in it, so a damaged file isn't read
  // again. A second text under a known name is ignored.
  auto& source = sources[file];
  if (source) return source.get();
  source = std::make_unique<Sprite::Source>();
  source->file = file;
  source->svg = text;
  try {
    source->size = Texture({.file = file, .svg = text}).Size();
    if (source->size.x <= 0) throw DataError(file + ": this is no picture");
    if (!file.ends_with(".svg")) return source.get();
    auto svg = text.empty() ? ReadAsset(file) : text;
    int side = 0;
    ForEachWord(Attribute(svg, "data-borders"), [&](std::string_view word) {
      if (side < 4) std::from_chars(word.data(), word.data() + word.size(), source->borders[side++]);
    });
    ForEachWord(Attribute(svg, "data-paint"), [&](std::string_view word) {
      // "light:#ffe169" gives the name light and the colour #ffe169. Without a colon the colour
      // comes out empty, and Picture passes over it.
      auto colon = std::min(word.find(':'), word.size() - 1);
      source->paint.emplace_back(word.substr(0, colon), word.substr(colon + 1));
    });
  } catch (const DataError& error) {
    source->mistake = error.what();
  }
  return source.get();
}

Sprite::Sprite(const std::string& file) : _source(file.empty() ? nullptr : Load(file)) {
  if (_source && !_source->mistake.empty()) TellDamage(_source->mistake);
}

Sprite Sprite::Drawn(const std::string& name, const std::string& svg) {
  Sprite sprite;
  sprite._source = Load(name + ".svg", svg);
  return sprite;
}

Vector2 Sprite::Size() const {
  return _source ? _source->size : Vector2(0);
}
Vector4 Sprite::Borders() const {
  return _source ? _source->borders : Vector4(0);
}

static std::string ToHex(const Color& color) {
  // Adding 0.5 rounds to the nearest: 0.5 becomes 128, or 80 in hex. Alpha is left out.
  auto byte = [](float value) { return static_cast<int>(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
  return fmt::format("#{:02x}{:02x}{:02x}", byte(color.r), byte(color.g), byte(color.b));
}

/// The colours that the picture names are replaced in its text: so one plate serves for buttons of every
/// colour.
const Texture* Sprite::Picture(const std::string& paint) const {
  if (!_source || _source->size.x <= 0) return nullptr;
  // A picture that names no colours looks the same in every paint, so all paints share the entry
  // with the empty name.
  auto [known, isNew] = _source->pictures.try_emplace(_source->paint.empty() ? std::string() : paint);
  if (!isNew) return &*known->second;
  Texture::Source source{.file = _source->file, .svg = _source->svg};
  auto& theme = Theme::Get();
  if (theme.Paint(known->first)) {
    source.svg = ReadAsset(_source->file);
    for (auto& [name, from] : _source->paint) {
      auto* color = theme.PaintColor(known->first, name);
      // An empty text would be found at every place, and the loop below would not end.
      if (!color || from.empty()) continue;
      auto to = ToHex(*color);
      // The colour must be spelled exactly as in data-paint. The search goes on behind the new
      // colour, so one replaced by itself isn't found again and again.
      for (auto at = source.svg.find(from); at != source.svg.npos; at = source.svg.find(from, at + to.size()))
        source.svg.replace(at, from.size(), to);
    }
  }
  known->second = std::make_shared<Texture>(std::move(source));
  return &*known->second;
}

void Visit(FieldVisitor& visitor, Sprite& sprite) {
  visitor.Link(&sprite, [](DataReader& reader, void* link) {
    auto* data = reader.Given(Data::Kind::Text, "the name of a picture");
    if (!data) return;
    auto* source = data->text.empty() ? nullptr : Load(data->text);
    // Set before the mistake is thrown, so a sprite with a damaged file still counts as having
    // one.
    static_cast<Sprite*>(link)->_source = source;
    if (source && !source->mistake.empty()) throw DataError(source->mistake);
  });
}

}  // namespace Engine
