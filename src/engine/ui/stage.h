#pragma once

#include "engine/ui/graphic.h"

namespace Engine {

/// Solid things between two layers of the UI: all renderers of its object and below it. They stand in front
/// of everything that the canvas paints before them, and behind everything after. One unit is one of the
/// canvas, z leads away from the viewer.
class Stage final : public Graphic {
 public:
  void Paint(UiPainter& painter) override;
};

}  // namespace Engine
