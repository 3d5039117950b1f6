#pragma once

#include "puzzle/band/view/view.h"

namespace Vadirivu::VodavaVozazu::Rubber::View::Material::Default {

/// For a look at what colours a band can take. It works on its `module`.
class RubberViewMaterialDefaultTester final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// The band's own colour.
  void SetColor(const Color& color) { module->MainColor().SetValue(color); }
  /// Over it, until it is discarded.
  void SetColorThrowProperty(const Color& color);
  void DiscardProperties();

  Ref<IProcessor> module;
  FIELDS(module)

 private:
  IProperty<Color>* _colorProperty = nullptr;
};

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Material::Default
