#pragma once

#include <optional>

#include "engine/assets/shared.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/sprite.h"

namespace Engine {

class Material;
class UiPainter;

/// Something of the UI that can be seen, in the rectangle of its object.
class Graphic : public Component {
 public:
  Color color;
  /// Touches stop at it, and go to the nearest `PointerListener` above. All others are only for show.
  bool takesTouches = false;

  virtual void Paint(UiPainter&) {}
  /// The bounds of everything that it paints, in the space of its object: it is skipped when they are off the
  /// screen. Without bounds it is always painted.
  virtual std::optional<Area> PaintedArea() const { return std::nullopt; }
  /// For the layout and for `ContentFitter`.
  virtual Vector2 NaturalSize() const { return {0, 0}; }

  FIELDS(color, takesTouches)
};

NAMED_ENUM(Fill, Whole, FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise)

/// A sprite, or a plain box without one. A sprite with borders is stretched between them.
///
///   "Image": { "sprite": "ui/plates/button.svg", "paint": "green" }
class Image final : public Graphic {
 public:
  Image();
  ~Image() override;

  Sprite sprite;
  std::string paint;              // of the theme: which colours the picture has
  bool isSilhouette = false;      // in its `color` alone
  bool keepsProportions = false;  // as large as fits into the rectangle
  Fill fill = Fill::Whole;
  /// For a special shader, which data names as `material`: a copy that only this image has.
  Material& OwnMaterial();

  /// How much of it is seen: always within 0 to 1.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);

  void Paint(UiPainter& painter) override;
  std::optional<Area> PaintedArea() const override;
  Vector2 NaturalSize() const override { return sprite.Size(); }

 private:
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);

  float _fillAmount = 1;
  Sprite _seen;
  Shared<Material> _sharedMaterial;
  std::shared_ptr<Material> _ownMaterial;
};

}  // namespace Engine
