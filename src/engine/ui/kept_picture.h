#pragma once

#include "engine/ui/graphic.h"

namespace Engine {

/// Covers the whole screen with what was seen last (`LastPicture`), or with its colour when nothing was.
class KeptPicture final : public Graphic {
 public:
  void Paint(UiPainter& painter) override;
};

}  // namespace Engine
