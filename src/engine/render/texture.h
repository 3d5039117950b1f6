#pragma once

#include <atomic>
#include <cstdint>
#include <future>

#include "engine/assets/shared.h"
#include "engine/core/vector.h"
#include "engine/render/gpu_resource.h"
#include "engine/render/pixels.h"

namespace Engine {

NAMED_ENUM(TexturePattern, None, Glow, Disc, Ring, Star, Stripes, Checker, Dots, Gradient)

/// A picture for materials, sprites and the UI: an SVG or PNG file, a pattern, or pixels that code writes.
/// Nothing is loaded or drawn before it is seen. On the graphics card colours are multiplied by their alpha.
class Texture {
 public:
  /// What data says. A file name alone is enough: `"stripes.svg"`, or `{ "file": "stripes.svg", "size": 64,
  /// "repeats": true }`.
  struct Source {
    std::string file;
    std::string svg;  // a text in place of that of the file: its colours were changed
    TexturePattern pattern = TexturePattern::None;  // in place of a file
    std::vector<Color> colors;                      // of the pattern: what it shows, then its ground
    int count = 1;                                  // of stripes, dots, points...
    float softness = 0;                             // of edges, 0 to 1
    int size = 0;          // width in pixels at which it is drawn; 0 takes the file's own
    bool repeats = false;  // beyond its edges; then it is square and its size a power of two
    bool isSmooth = true;  // between its pixels
    float bumps = 0;       // above 0 it is a relief: what is opaque stands out, for `_BumpMap`
    FIELDS(file, pattern, colors, count, softness, size, repeats, isSmooth, bumps)
  };

  Texture();
  explicit Texture(Source source);
  /// Written by code, at first empty. One channel is plain coverage, which shaders read as `.r`.
  Texture(int width, int height, int channels = 4);
  ~Texture();
  Texture(const Texture&) = delete;

  int Id() const { return _id; }  // unique among all textures of the program
  /// In pixels, as its file has it. Cheap: nothing is drawn for it.
  glm::ivec2 Size() const;
  int Width() const { return Size().x; }
  int Height() const { return Size().y; }
  /// It is never drawn wider, in pixels: an SVG without fine edges says so in its first tag, by `data-widest`.
  int Widest() const { return Size(), _widest; }

  /// As it looks at that width in pixels; 0 takes its own. Only for pictures and patterns. Empty when its
  /// file is damaged, which is logged once.
  Pixels Draw(int width = 0) const;

  /// In a window: pictures are drawn on other threads, as soon as it is known that they will be seen. What comes into
  /// view waits for them, and no frame does.
  static inline bool isDrawnAhead = false;
  static inline std::atomic<int> drawnNow = 0;  // so many
  /// Begins to draw it, if nobody has. Of many widths, as while a window is resized, the newest ones stay.
  bool IsDrawn(int width = 0) const;
  /// For the graphics card: the picture, then its smaller levels, if it is one for all sizes. Waits if it is being drawn.
  std::vector<Pixels> Take(int width = 0) const;
  /// More than one picture ever needs at once, or each frame would have to draw some anew.
  static constexpr std::size_t mostWidths = 12;
  /// Whether a picture drawn so wide will do for another width.
  static bool Serves(int drawn, int width) {
    return drawn == width || (width > 0 && drawn >= width && 2 * drawn <= 3 * width);
  }

  // Of a texture that code writes. Rows run from the top down.
  std::vector<std::uint8_t>& Texels() { return _texels; }
  void Changed() { ++_version; }  // after writing

  static std::shared_ptr<Texture> FromData(DataReader& reader);

 private:
  friend class Graphics;
  int DrawnWidth(int width) const;
  Source _source;
  int _id, _version = 0, _channels = 4;
  mutable glm::ivec2 _size{0};
  mutable int _widest = 4096;
  std::vector<std::uint8_t> _texels;
  struct Coming {
    int width;
    std::future<std::vector<Pixels>> levels;
  };
  mutable std::vector<Coming> _coming;
  mutable GpuCopy _gpu;
};

Pixels DrawPattern(const Texture::Source& source);

}  // namespace Engine
