/*
 * Lays a test colour over the band's own through a property of priority 0, which is asked for once
 * and then reused.
 */
#include "puzzle/band/view/material_tester.h"

namespace Vadirivu::VodavaVozazu::Rubber::View::Material::Default {

void RubberViewMaterialDefaultTester::SetColorThrowProperty(const Color& color) {
  if (!_colorProperty) _colorProperty = &module->GetColor("_Color", 0);
  _colorProperty->SetValue(color);
  _colorProperty->Activate();
  // Activate() alone doesn't swap the skin's material for the band's copy.
  module->Refresh();
}
void RubberViewMaterialDefaultTester::DiscardProperties() {
  if (!_colorProperty) return;
  _colorProperty->Deactivate();
  module->Refresh();
}

static const NamedComponent<RubberViewMaterialDefaultTester> tester("RubberViewMaterialDefaultTester");

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Material::Default
