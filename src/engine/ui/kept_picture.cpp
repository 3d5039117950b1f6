/*
 * Paints the last picture with the alpha of `color`, or a plain box when the painter adds none.
 */
#include "engine/ui/kept_picture.h"

#include "engine/ui/ui_painter.h"

namespace Engine {

static const NamedComponent<KeptPicture> keptPicture("KeptPicture");

void KeptPicture::Paint(UiPainter& painter) {
  if (painter.AddLastPicture(color.a)) return;
  painter.UsePicture(nullptr);
  painter.AddBox(Object().Get<Rectangle>().Inside(), {{0, 1}, {1, 0}}, color, color);
}

}  // namespace Engine
