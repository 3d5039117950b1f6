#include "engine/render/texture.h"

#include <algorithm>
#include <charconv>
#include <condition_variable>
#include <deque>
#include <map>
#include <thread>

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
      auto made = checked(std::make_shared<Texture>(std::move(source)));
      constexpr int most = 1 << 18;  // in pixels: larger ones are few, and may never be seen
      if (isDrawnAhead && made->Width() * made->Height() <= most) made->IsDrawn();
      given->made = std::move(made);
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
    auto text = _source.svg.empty() ? ReadAsset(_source.file) : _source.svg;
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

static Pixels DrawSource(const Texture::Source& source, int width) {
  auto pixels = source.file.empty() ? DrawPattern(source) : DrawFile(source, width);
  return source.bumps > 0 ? ToNormals(pixels, source.bumps) : pixels;
}

static std::vector<Pixels> DrawLevels(const Texture::Source& source, int width, bool isForAllSizes) {
  std::vector levels{DrawSource(source, width)};
  while (isForAllSizes && (levels.back().width > 1 || levels.back().height > 1))
    levels.push_back(Halved(levels.back()));
  return levels;
}

namespace {

/// Threads that draw pictures while the frames go on.
class Drawers {
 public:
  static Drawers& Get() {
    static auto& drawers = *new Drawers;  // they end with the program, wherever they are
    return drawers;
  }
  void Add(std::packaged_task<std::vector<Pixels>()> picture) {
    std::lock_guard lock(_lock);
    if (_threads < std::max(std::thread::hardware_concurrency() / 2, 1u)) {  // the frames need cores, too
      std::thread([this] { Draw(); }).detach();
      ++_threads;
    }
    _pictures.push_back(std::move(picture));
    ++Texture::drawnNow;
    _wake.notify_one();
  }

 private:
  [[noreturn]] void Draw() {
    for (;;) {
      std::unique_lock lock(_lock);
      _wake.wait(lock, [this] { return !_pictures.empty(); });
      auto picture = std::move(_pictures.front());
      _pictures.pop_front();
      lock.unlock();
      picture();
      --Texture::drawnNow;
    }
  }

  std::mutex _lock;
  std::condition_variable _wake;
  std::deque<std::packaged_task<std::vector<Pixels>()>> _pictures;
  unsigned _threads = 0;
};

}  // namespace

int Texture::DrawnWidth(int width) const {
  return width > 0 ? width : _source.size > 0 ? _source.size : Size().x;
}

Pixels Texture::Draw(int width) const try {
  return DrawSource(_source, DrawnWidth(width));
} catch (const DataError& error) {
  TellDamage(error.what());
  return {};
}

bool Texture::IsDrawn(int width) const try {
  for (auto& coming : _coming)
    if (Serves(coming.width, width))
      return coming.levels.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
  // The thread has all that it needs, and asks nobody.
  auto source = _source;
  if (!source.file.empty() && source.svg.empty()) source.svg = ReadAsset(source.file);
  std::packaged_task draw([source = std::move(source), drawn = DrawnWidth(width),
                           isForAllSizes = width == 0] { return DrawLevels(source, drawn, isForAllSizes); });
  auto levels = draw.get_future();
  Drawers::Get().Add(std::move(draw));
  if (_coming.size() >= mostWidths) _coming.erase(_coming.begin());
  _coming.push_back({width, std::move(levels)});
  return false;
} catch (const std::exception&) {  // `Take` tells it, or does it without a thread
  return true;
}

std::vector<Pixels> Texture::Take(int width) const try {
  for (auto coming = _coming.begin(); coming != _coming.end(); ++coming)
    if (Serves(coming->width, width)) {
      auto levels = std::move(coming->levels);
      _coming.erase(coming);
      return levels.get();
    }
  return DrawLevels(_source, DrawnWidth(width), width == 0);
} catch (const DataError& error) {
  TellDamage(error.what());
  return {{1, 1, {0, 0, 0, 0}}};  // the game goes on without it
}

}  // namespace Engine
