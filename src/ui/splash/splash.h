#pragma once

#include "engine/render/last_picture.h"
#include "engine/ui/kept_picture.h"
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

/// Covers the screen with what was seen last, so that the next scene appears out of it.
class SplashView : public View {
 public:
  const Color& BackgroundColor() const { return _splashBackground->color; }
  void SetBackgroundColor(const Color& color) { _splashBackground->color = color; }
  void VisitFields(Engine::FieldVisitor& visitor);

 private:
  void OnBeforeShow() override { Engine::LastPicture::Keep(); }

  Ref<Engine::KeptPicture> _splashBackground;
};

}  // namespace Vadirivu
