#pragma once

#include "engine/render/renderer.h"

namespace Engine {

/// Draws a line and its glow round all meshes of its object and below it, as long as it is live.
class Highlight : public Component {
 public:
  Color color;
  float width = 0.055f;     // of the line, as its object measures
  float intensity = 1;      // of the glow round it; 0 is none
  float glowWidth = 0.09f;  // beyond the line
  bool isHidden = false;    // for a moment, without switching it off

  FIELDS(color, width, intensity, glowWidth, isHidden)

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

}  // namespace Engine
