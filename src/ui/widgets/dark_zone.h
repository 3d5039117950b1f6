#pragma once

#include "engine/tween/tween.h"
#include "engine/ui/graphic.h"
#include "framework/module.h"

// Darkens the screen but for some spots of light:
//
//   zone->SetLightPoints({{0.3f, 0.5f}});       // viewport points: 0 to 1 from the lower left
//   zone->Show();
//
//   lineZone->SetLightLine({0.4f, 0.4f}, {0.6f, 0.5f});

namespace Vadirivu {

class DarkZone : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// It is hidden then.
  void Init();
  /// A spot each, or one light round all.
  void SetLightPoints(const std::vector<Vector2>& viewportPoints, bool isOne = false);

  void Show();
  void ShowImmediately();
  void Hide();
  void HideImmediately();

  FIELDS()

 protected:
  /// More aren't lit.
  virtual int Capacity() const { return 5; }

 private:
  void SetupZoneToSquare();
  void SetDarkness(float alpha);
  Engine::Image& Picture() const;

  float _darkness = 1;  // what data gave it
  Engine::OwnedTween _fade{Token()};
};

/// Lights a way, too.
class LineDarkZone : public DarkZone {
 public:
  void SetLightLine(const Vector2& start, const Vector2& end);
  FIELDS(lineStep)

 protected:
  int Capacity() const override { return 50; }

 private:
  float lineStep = 0.04f;  // from light to light, in screens
};

}  // namespace Vadirivu
