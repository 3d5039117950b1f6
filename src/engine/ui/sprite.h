#pragma once

#include "engine/scene/template.h"

namespace Engine {

class Texture;

/// A picture of the UI or of the world, from an SVG or PNG file below the assets folder: `"sprite":
/// "ui/icons/gem.svg"`. An SVG is drawn at the size at which it is seen, so it is always sharp. It may say
/// more of itself in its first element:
///
///   data-borders="60 60 60 70"                    left, bottom, right, top: these stay as they are when it
///   is stretched data-paint="light:#ffe169 main:#ffb319"       colours that a paint of the theme replaces
class Sprite {
 public:
  Sprite() = default;
  /// A missing or damaged file is logged once; then it is a sprite without a picture.
  explicit Sprite(const std::string& file);
  /// A picture that code has written. The first one with a name stays.
  static Sprite Drawn(const std::string& name, const std::string& svg);

  /// It has a file, though that may be damaged: then there is nothing to be seen.
  explicit operator bool() const { return _source != nullptr; }
  bool operator==(const Sprite&) const = default;

  Vector2 Size() const;
  /// Left, bottom, right, top.
  Vector4 Borders() const;

  /// In the colours of a paint; nothing when there is none.
  const Texture* Picture(const std::string& paint = {}) const;

  struct Source;
  friend void Visit(FieldVisitor& visitor, Sprite& sprite);

 private:
  const Source* _source = nullptr;
};

}  // namespace Engine
