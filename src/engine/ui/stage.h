#pragma once

#include "engine/ui/graphic.h"

namespace Engine {

/// Solid things between two layers of the UI: all renderers of its object and below it. They stand in front
/// of what the canvas shows before them, and behind what comes after. One unit is one of the canvas, z leads
/// away from the viewer.
class Stage final : public Graphic {
 public:
  void Paint(UiPainter& painter) override;
};

}  // namespace Engine
