/*
 * Builds a ribbon mesh through the places that other elements have right now, and does so anew at
 * each painting, so the line follows them without being told.
 */
#include "engine/ui/line.h"

#include "engine/render/ribbon.h"
#include "engine/ui/ui_painter.h"

namespace Engine {

static const NamedComponent<Line> line("Line");

void Line::VisitFields(FieldVisitor& visitor) {
  Graphic::VisitFields(visitor);
  visitor.Fields("through, thickness", {through, thickness});
}

void Line::Paint(UiPainter& painter) {
  static std::vector<RibbonStep> steps;  // kept, so that a frame allocates nothing
  steps.clear();
  // Brings world positions into the line's own space.
  auto fromWorld = Object().transform.FromWorld();
  for (auto& element : through)
    if (element)
      steps.push_back({fromWorld * Vector4(element->Object().transform.Position(), 1), thickness, color});
  BuildRibbon(steps, {0, 0, -1, 0}, _ribbon);
  painter.UsePicture(nullptr);
  painter.AddMesh(_ribbon, color);
}

}  // namespace Engine
