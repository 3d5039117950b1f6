#include "engine/render/highlight.h"

#include "puzzle/band/view/view.h"

namespace Vadirivu::VodavaVozazu::Rubber::View {

namespace Highlight::Default {

/// An outline round all bodies of the band.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  float Intensity() const override { return _intensity; }
  float Width() const override { return effect->width; }
  View::Color Color() const override { return effect->color; }
  void Set(float intensity, float width, const View::Color& color) override {
    _intensity = intensity;
    effect->width = width;
    effect->color = color;
    Refresh();
    Changed.Raise(intensity, width, color);
  }
  /// Up to 1 there is a line, above that it glows more and more.
  void Refresh() override {
    effect->SetEnabled(IsActive() && _intensity > 0);
    effect->intensity = std::max(_intensity - 1, 0.f);
  }

  void OnActivate() override { Refresh(); }
  void OnDeactivate() override { Refresh(); }
  void OnReset() override { ResetActiveState(); }

  Ref<Engine::Highlight> effect;
  FIELDS(effect)
  float _intensity = 1;
};

static const NamedComponent<Processor> highlight("Rubber.View.Highlight");

}  // namespace Highlight::Default

namespace Shadow::Default {

/// All shadows of the board are one soft picture, so a band either has a shadow or hasn't.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  int GetID() const override { return static_cast<int>(type); }
  void Refresh() override {
    auto mode = type == ShadowType::Off ? Engine::ShadowMode::Off : Engine::ShadowMode::On;
    for (auto* renderer : Object().All<Engine::Renderer>()) renderer->shadows = mode;
  }
  void OnActivate() override { Refresh(); }

  ShadowType type = ShadowType::Off;
  FIELDS(type)
};

static const NamedComponent<Processor> shadow("Rubber.View.Shadow");

}  // namespace Shadow::Default
}  // namespace Vadirivu::VodavaVozazu::Rubber::View
