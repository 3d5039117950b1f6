#pragma once

#include "engine/ui/graphic.h"
#include "ui/views/view.h"

namespace Vadirivu::Older {

/// How well a level goes: each mistake costs one, and the edges of the screen flash.
class Stars final : public View {
 public:
  void Begin(int lit);
  int Lit() const { return _lit; }
  /// A star can be lost only once.
  void Lose();
  FIELDS_OF(View, stars, vignette)

 private:
  std::vector<Ref<Engine::Image>> stars;  // each lies over its dark place
  Ref<Engine::Image> vignette;

  int _lit = 0;
  Engine::OwnedTween _loss{Token()}, _flash{Token()};
};

}  // namespace Vadirivu::Older
