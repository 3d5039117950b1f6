/*
 * Turns encoded images into `Pixels` and back, and derives new pictures from them. SVG and PNG
 * input both pass through `FromSurface`, which brings them to RGBA with multiplied colours, so
 * `Halved` can average all four channels alike. `ToNormals` reads only the alpha. No state is
 * shared between calls.
 */
#include "engine/render/pixels.h"

#include <SDL_image.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <stdexcept>

namespace Engine {

// Takes over `loaded` and frees it. A null surface, from a failed load, gives an empty picture of
// 0 by 0 instead of an exception.
static Pixels FromSurface(SDL_Surface* loaded, int widest = 1 << 20, int highest = 1 << 20) {
  if (!loaded) return {};
  auto* surface = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
  SDL_FreeSurface(loaded);
  Pixels pixels{std::min(surface->w, widest), std::min(surface->h, highest), {}};
  pixels.rgba.resize(static_cast<std::size_t>(4 * pixels.width * pixels.height));
  auto* to = pixels.rgba.data();
  for (int y = 0; y < pixels.height; ++y) {
    // Rows are found by `pitch`, as SDL may pad them beyond four bytes per pixel.
    auto* from = static_cast<std::uint8_t*>(surface->pixels) + y * surface->pitch;
    for (int x = 0; x < pixels.width; ++x, from += 4, to += 4) {
      // Rounds down: a colour of 200 with alpha 128 becomes 25600 / 255 = 100.
      for (int i = 0; i < 3; ++i) to[i] = static_cast<std::uint8_t>(from[i] * from[3] / 255);
      to[3] = from[3];
    }
  }
  SDL_FreeSurface(surface);
  return pixels;
}

Pixels DrawSvg(const std::string& svg, int width, int height) {
  // Height 0 lets SDL_image derive it from the width, which keeps the proportions; `FromSurface`
  // then cuts off rows beyond `height`.
  return FromSurface(
      IMG_LoadSizedSVG_RW(SDL_RWFromConstMem(svg.data(), static_cast<int>(svg.size())), width, 0), width,
      height);
}

Pixels ReadPng(const std::string& bytes) {
  return FromSurface(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1));
}

/// Quickly rather than small: a test takes many pictures.
void WritePng(const Pixels& pixels, const std::string& file) {
  png_image picture{};
  picture.version = PNG_IMAGE_VERSION;
  picture.width = static_cast<png_uint_32>(pixels.width);
  picture.height = static_cast<png_uint_32>(pixels.height);
  // Alpha is dropped, so see-through pixels look as if they lay on black.
  picture.format = PNG_FORMAT_RGB;
  picture.flags = PNG_IMAGE_FLAG_FAST;
  std::vector<std::uint8_t> colors;
  colors.reserve(pixels.rgba.size() / 4 * 3);
  for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
    colors.insert(colors.end(), &pixels.rgba[i], &pixels.rgba[i] + 3);
  std::error_code error;  // if the folder can't be made, writing the file fails below
  std::filesystem::create_directories(std::filesystem::path(file).parent_path(), error);
  if (!png_image_write_to_file(&picture, file.c_str(), 0, colors.data(), 0, nullptr))
    throw std::runtime_error(file + ": " + picture.message);
}

Pixels ToNormals(const Pixels& heights, float strength) {
  Pixels normals{heights.width, heights.height, {}};
  normals.rgba.reserve(heights.rgba.size());
  auto height = [&](int x, int y) {
    // Adding the size first keeps -1 from giving a negative remainder: at width 8, -1 becomes 7
    // and 8 becomes 0.
    x = (x + heights.width) % heights.width, y = (y + heights.height) % heights.height;
    return static_cast<float>(heights.rgba[static_cast<std::size_t>(4 * (y * heights.width + x) + 3)]) /
           255.f;
  };
  auto pack = [](float part) {
    // Maps -1..1 to 0..255, rounded; flat ground gives 128, 128, 255.
    return static_cast<std::uint8_t>(std::clamp(part * 0.5f + 0.5f, 0.f, 1.f) * 255 + 0.5f);
  };
  for (int y = 0; y < heights.height; ++y)
    for (int x = 0; x < heights.width; ++x) {
      float u = (height(x - 1, y) - height(x + 1, y)) * strength,
            v = (height(x, y - 1) - height(x, y + 1)) * strength;
      float length = std::sqrt(u * u + v * v + 1);
      for (auto part : {pack(u / length), pack(v / length), pack(1 / length), std::uint8_t{255}})
        normals.rgba.push_back(part);
    }
  return normals;
}

Pixels Halved(const Pixels& pixels) {
  // Odd sizes round down, so 5 becomes 2 and the last column is ignored; 1 stays 1.
  Pixels half{std::max(pixels.width / 2, 1), std::max(pixels.height / 2, 1), {}};
  half.rgba.resize(static_cast<std::size_t>(4 * half.width * half.height));
  // The neighbours of a pixel; a side of one pixel has none.
  const int right = pixels.width > 1 ? 4 : 0, below = pixels.height > 1 ? 4 * pixels.width : 0;
  auto* to = half.rgba.data();
  for (int y = 0; y < half.height; ++y) {
    // Eight bytes times the width are two source rows.
    auto* from = pixels.rgba.data() + std::ptrdiff_t{8} * y * pixels.width;
    for (int x = 0; x < half.width; ++x, from += 8)
      for (int i = 0; i < 4; ++i)
        *to++ = static_cast<std::uint8_t>(
            (from[i] + from[i + right] + from[i + below] + from[i + right + below] + 2) / 4);
  }
  return half;
}

}  // namespace Engine
