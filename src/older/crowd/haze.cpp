#include "engine/render/renderer.h"

namespace Vadirivu::Older {

/// Large surroundings are seen from further away, so fog begins further behind them, and their rims are wider.
class Haze final : public Engine::Component {
  void OnEnable() override {
    static const int start = Engine::PropertyId("_FogStart"), end = Engine::PropertyId("_FogEnd"),
                     rim = Engine::PropertyId("_RimMin");
    float scale = Object().transform.Scale().x;
    float grown = std::clamp((scale - rimScales.x) / std::max(rimScales.y - rimScales.x, 0.001f), 0.f, 1.f);
    for (int slot = 0; slot < static_cast<int>(view->SharedMaterials().size()); ++slot) {
      auto& material = view->OwnMaterial(slot);
      material.SetFloat(start, fog.x * scale);
      material.SetFloat(end, fog.y * scale);
      material.SetFloat(rim, std::lerp(rims.x, rims.y, grown));
    }
  }

  Ref<Engine::Renderer> view;
  Vector2 fog{1.2f, 5.4f};  // from where to where it grows, at scale 1
  Vector2 rimScales{0.85f, 2.5f}, rims{0.8f, 0.65f};
  FIELDS(view, fog, rimScales, rims)
};
static const NamedComponent<Haze> haze("Older.Haze");

}  // namespace Vadirivu::Older
