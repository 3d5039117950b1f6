#include "engine/render/texture.h"

#include <algorithm>
#include <charconv>
#include <map>

namespace Engine {

static int NextId() {
  static int id = 0;
  return ++id;
}

Texture::Texture() : _id(NextId()) {}
Texture::Texture(Source source) : _source(std::move(source)), _id(NextId()) {}
Texture::Texture(int width, int height, int channels)
    : _id(NextId()),
      _channels(channels),
      _size(width, height),
      _texels(static_cast<std::size_t>(width * height * channels)) {}
Texture::~Texture() = default;

std::shared_ptr<Texture> Texture::FromData(DataReader& reader) {
  // A damaged file is told where data names it, and not in the middle of a frame.
  auto checked = [](std::shared_ptr<Texture> texture) {
    if (texture->Size().x <= 0) throw DataError(texture->_source.file + ": this is no picture");
    return texture;
  };
  static std::map<std::string, std::weak_ptr<Texture>> files;
  auto* given = reader.Given();
  if (given->kind != Data::Kind::Text) {
    if (!reader.Described()) return nullptr;
    if (!given->made.has_value()) {
      Source source;
      reader.ReadShared(*given, source);
      given->made = checked(std::make_shared<Texture>(std::move(source)));
    }
    auto* made = std::any_cast<std::shared_ptr<Texture>>(&given->made);
    return made ? *made : nullptr;
  }
  auto& known = files[given->text];
  auto texture = known.lock();
  if (!texture) known = texture = std::make_shared<Texture>(Source{.file = given->text});
  return checked(texture);
}

/// The number behind ` name="` in the first tag of an SVG.
static float Attribute(std::string_view tag, std::string_view name, int index = 0) {
  auto at = tag.find(" " + std::string(name) + "=\"");
  if (at == std::string_view::npos) return 0;
  auto text = tag.substr(at + name.size() + 3);
  text = text.substr(0, text.find('"'));
  float value = 0;
  for (int i = 0; i <= index; ++i) {
    text.remove_prefix(std::min(text.find_first_not_of(" ,"), text.size()));
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc()) return 0;
    text.remove_prefix(static_cast<std::size_t>(end - text.data()));
  }
  return value;
}

static std::string_view FirstTag(std::string_view text) {
  auto start = text.find("<svg");
  return start == std::string_view::npos ? std::string_view()
                                         : text.substr(start, text.find('>', start) - start);
}

static glm::ivec2 SizeOfSvg(std::string_view text) {
  auto tag = FirstTag(text);
  glm::vec2 size(Attribute(tag, "width"), Attribute(tag, "height"));
  if (size.x <= 0 || size.y <= 0) size = {Attribute(tag, "viewBox", 2), Attribute(tag, "viewBox", 3)};
  return glm::ivec2(glm::round(size));
}

static glm::ivec2 SizeOfPng(std::string_view text) {
  if (text.size() < 24 || text.substr(1, 3) != "PNG") return {0, 0};
  auto number = [&](std::size_t at) {
    int value = 0;
    for (auto i = at; i < at + 4; ++i) value = value << 8 | static_cast<unsigned char>(text[i]);
    return value;
  };
  return {number(16), number(20)};
}

glm::ivec2 Texture::Size() const {
  if (_size.x > 0) return _size;
  if (!_source.file.empty()) {
    auto text = ReadAsset(_source.file);
    bool isSvg = _source.file.ends_with(".svg");
    _size = isSvg ? SizeOfSvg(text) : SizeOfPng(text);
    if (float widest = isSvg ? Attribute(FirstTag(text), "data-widest") : 0; widest > 0)
      _widest = static_cast<int>(widest);
  } else if (_source.pattern != TexturePattern::None) {
    _size = glm::ivec2(_source.size > 0 ? _source.size : 64);
  }
  return _size;
}

static Pixels DrawFile(const Texture::Source& source, int width) {
  auto text = source.svg.empty() ? ReadAsset(source.file) : source.svg;
  auto drawSvg = [&] {
    auto size = SizeOfSvg(text);
    return DrawSvg(text, width, std::max(1, width * size.y / std::max(1, size.x)));
  };
  auto pixels = source.file.ends_with(".svg") ? drawSvg() : ReadPng(text);
  if (pixels.width == 0) throw DataError(source.file + ": this picture is damaged");
  return pixels;
}

Pixels Texture::Draw(int width) const try {
  if (width <= 0) width = _source.size > 0 ? _source.size : Size().x;
  auto pixels = _source.file.empty() ? DrawPattern(_source) : DrawFile(_source, width);
  return _source.bumps > 0 ? ToNormals(pixels, _source.bumps) : pixels;
} catch (const DataError& error) {
  TellDamage(error.what());
  return {};
}

}  // namespace Engine
