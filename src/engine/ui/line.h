#pragma once

#include "engine/render/mesh.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rectangle.h"

namespace Engine {

/// A line through other elements, wherever they go.
///
///   "Line": { "through": ["../Level1", "../Level2"], "thickness": 12, "color": "#ffd84a" }
class Line final : public Graphic {
 public:
  std::vector<Ref<Rectangle>> through;  // those that are gone are left out
  float thickness = 10;

  void Paint(UiPainter& painter) override;

 private:
  friend struct FieldAccess;
  void VisitFields(FieldVisitor& visitor);

  Mesh _ribbon;
};

}  // namespace Engine
