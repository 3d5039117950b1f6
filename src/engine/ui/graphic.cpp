/*
 * Paints pictures of the UI into the rectangles of their objects. `Image::Paint` picks the sprite
 * to show, finds its place, reduces it to the filled part and hands it to the `UiPainter`; `Stage`
 * passes its object on instead. An image remembers the sprite that it showed last, and has a
 * material of its own once that is asked for.
 */
#include "engine/ui/graphic.h"

#include "engine/render/material.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/stage.h"
#include "engine/ui/ui_painter.h"

namespace Engine {

static const NamedComponent<Image> image("Image");
static const NamedComponent<Stage> stage("Stage");

Image::Image() = default;
Image::~Image() = default;

void Image::VisitFields(FieldVisitor& visitor) {
  Graphic::VisitFields(visitor);
  visitor.Fields("sprite, paint, isSilhouette, keepsProportions, fill, fillAmount, material",
                 {sprite, paint, isSilhouette, keepsProportions, fill, _fillAmount, _sharedMaterial});
}

void Image::SetFillAmount(float amount) {
  _fillAmount = std::clamp(amount, 0.f, 1.f);
}

Material& Image::OwnMaterial() {
  // Copied at the first call; from then on changes to the shared one don't reach this image.
  if (!_ownMaterial && _sharedMaterial) _ownMaterial = std::make_shared<Material>(*_sharedMaterial);
  return _ownMaterial ? *_ownMaterial : None<Material>();
}

static Area Fitted(const Area& room, const Vector2& size) {
  // The smaller ratio wins: 50 x 50 in a room of 200 x 100 gives 4 and 2, so it becomes 100 x 100.
  // The 0.001 avoids a division by zero.
  auto fit = room.Size() / glm::max(size, 0.001f);
  auto half = size * std::min(fit.x, fit.y) * 0.5f;
  return {room.Center() - half, room.Center() + half};
}

std::optional<Area> Image::PaintedArea() const {
  return Object().Get<Rectangle>().Inside();
}

void Image::Paint(UiPainter& painter) {
  if (sprite && sprite.Size().x <= 0) return;  // its file is damaged
  auto placeOf = [this](const Sprite& sprite) {
    auto room = Object().Get<Rectangle>().Inside();
    return keepsProportions && sprite ? Fitted(room, sprite.Size()) : room;
  };
  // The last picture stays until the next one is drawn.
  float width = sprite.Borders() == Vector4(0) ? placeOf(sprite).Size().x : sprite.Size().x;
  if (!_seen || _seen == sprite || painter.IsReady(sprite.Picture(paint), width)) _seen = sprite;
  // From `_seen`, not `sprite`: an old picture keeps its own proportions while the new one isn't
  // ready.
  auto place = placeOf(_seen);
  painter.SetSilhouette(isSilhouette);
  auto* material = _ownMaterial ? _ownMaterial.get() : _sharedMaterial ? &*_sharedMaterial : nullptr;

  auto seen = place;
  // At 0.3, a box from 0 to 100 is seen from 0 to 30 with `FromLeft`, and from 70 to 100 with
  // `FromRight`.
  auto part = place.Size() * _fillAmount;
  switch (fill) {
    case Fill::Whole:
      break;
    case Fill::FromLeft:
      seen.max.x = place.min.x + part.x;
      break;
    case Fill::FromRight:
      seen.min.x = place.max.x - part.x;
      break;
    case Fill::FromBottom:
      seen.max.y = place.min.y + part.y;
      break;
    case Fill::FromTop:
      seen.min.y = place.max.y - part.y;
      break;
    case Fill::Clockwise:
    case Fill::CounterClockwise:
      painter.UsePicture(_seen.Picture(paint), place.Size().x, material);
      // A quarter runs from 0 to 0.25 clockwise, and from 0.75 to 1 the other way.
      return painter.AddPie(place, {{0, 1}, {1, 0}}, color, fill == Fill::Clockwise ? 0 : 1 - _fillAmount,
                            fill == Fill::Clockwise ? _fillAmount : 1);
  }
  if (seen.Size().x <= 0 || seen.Size().y <= 0) return;
  // One with borders is shorter, and not cut: a bar keeps its round end.
  if (_seen.Borders() != Vector4(0)) place = seen;
  if (seen != place) painter.SetCrop(seen);
  painter.AddSprite(_seen, paint, place, color, material);
  // Else the crop would stay set for what is painted next.
  painter.SetCrop({});
}

void Stage::Paint(UiPainter& painter) {
  painter.AddObjects(Object());
}

}  // namespace Engine
