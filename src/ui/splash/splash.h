#pragma once

#include "engine/ui/graphic.h"
#include "ui/views/ui_main.h"

namespace Vadirivu {

/// The game's name, as it is put together at the start.
class LogoView : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Init();
  Task<> AnimateAppearance(CancellationToken token);
  FIELDS(backGround, upperSign, lowerSign)

 private:
  Ref<View> backGround, upperSign, lowerSign;
};

/// Covers the screen.
class SplashView : public View {
 public:
  const Color& BackgroundColor() const { return _splashBackground->color; }
  void SetBackgroundColor(const Color& color) { _splashBackground->color = color; }
  void VisitFields(Engine::FieldVisitor& visitor);

 private:
  Ref<Engine::Image> _splashBackground;
};

}  // namespace Vadirivu
