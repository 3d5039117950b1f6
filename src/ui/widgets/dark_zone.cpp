/*
 * Darkens the canvas with one square image and passes the places of its lights to the image's
 * material. Init has to run first: it remembers the darkness that data gave the image, which Show
 * later fades to. SetLightPoints turns viewport points into the square's own units, and
 * LineDarkZone builds a row of such points for it. The lights can be changed while the zone is
 * shown.
 */
#include "ui/widgets/dark_zone.h"

#include "engine/render/material.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas.h"

namespace Vadirivu {

static const NamedComponent<DarkZone> darkZone("DarkZone");
static const NamedComponent<LineDarkZone> lineDarkZone("LineDarkZone");

static Vector2 CanvasSize(const Engine::Component& zone) {
  return Engine::Canvas::Of(zone.Object()).Rect().Size();
}

Engine::Image& DarkZone::Picture() const {
  return Object().Get<Engine::Image>();
}

void DarkZone::Init() {
  // Read before HideImmediately sets the alpha to 0. A second Init on a hidden zone would remember
  // 0.
  _darkness = Picture().color.a;
  SetLightPoints({});
  HideImmediately();
}

/// So the spots are round. It lies over the middle of the canvas, which a window may have changed.
void DarkZone::SetupZoneToSquare() {
  auto size = CanvasSize(*this);
  auto& rectangle = Object().Get<Engine::Rectangle>();
  rectangle.SetSize(Vector2(std::max(size.x, size.y)));
  rectangle.SetAnchoredPosition({0, 0});
}

void DarkZone::SetLightPoints(const std::vector<Vector2>& viewportPoints, bool isOne) {
  SetupZoneToSquare();
  auto size = CanvasSize(*this);
  float side = std::max(size.x, size.y) / size.y;
  std::vector<Vector4> points;
  // Units are canvas heights from the square's lower left corner. A canvas of 2000 by 1000 has a
  // side of 2 and an offset of (0, 0.5), so the viewport's middle (0.5, 0.5) becomes (1, 1), the
  // middle of the square.
  for (auto& point : viewportPoints)
    if (std::ssize(points) < Capacity())
      points.emplace_back((side - size / size.y) * 0.5f + size / size.y * point, 0, 0);
  static const int array = Engine::PropertyId("_Points"), count = Engine::PropertyId("_PointsCount"),
                   one = Engine::PropertyId("_IsOne"), square = Engine::PropertyId("_Side");
  auto& material = Picture().OwnMaterial();
  material.SetArray(array, points);
  material.SetFloat(count, static_cast<float>(points.size()));
  material.SetFloat(one, isOne ? 1.f : 0.f);
  material.SetFloat(square, side);
}

void DarkZone::SetDarkness(float alpha) {
  // A fade that still runs would write its own alpha over this one.
  _fade.Kill();
  Picture().color.a = alpha;
}

void DarkZone::Show() {
  if (!Object().IsActive()) SetDarkness(0);  // else it only goes on, for other spots
  Object().SetActive(true);
  _fade = TweenTo(Picture(), &Engine::Image::color, Picture().color.WithAlpha(_darkness), 0.5f);
}

void DarkZone::ShowImmediately() {
  SetDarkness(_darkness);
  Object().SetActive(true);
}

void DarkZone::Hide() {
  _fade = TweenTo(Picture(), &Engine::Image::color, Picture().color.WithAlpha(0), 0.5f).OnComplete([this] {
    // Until the fade ends the object stays active, so a Show in between starts from the alpha
    // reached, not from 0.
    Object().SetActive(false);
  });
}

void DarkZone::HideImmediately() {
  SetDarkness(0);
  Object().SetActive(false);
}

void LineDarkZone::SetLightLine(const Vector2& start, const Vector2& end) {
  auto length = glm::distance(start, end);
  // Halves go to the even number.
  int steps = lineStep > 0 ? static_cast<int>(std::nearbyint(length / lineStep)) : 1;
  std::vector<Vector2> points;
  // The end is added after the loop, so there is one light more than steps: a length of 0.2 with a
  // step of 0.04 gives 5 steps and 6 lights. A length of 0 leaves just the end.
  for (int i = 0; i < steps; ++i)
    points.push_back(glm::mix(start, end, static_cast<float>(i) / static_cast<float>(steps)));
  points.push_back(end);
  SetLightPoints(points);
}

}  // namespace Vadirivu
