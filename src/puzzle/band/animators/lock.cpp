/*
 * Covers four colours of a band's material with locked ones, and fades them back afterwards.
 * Showing starts from what is visible: TakeOver copies the current colours into the properties,
 * activates them and turns the highlight off. Hiding restores the highlight at once, fades to the
 * initial colours and only then deactivates the properties. In the first loop both skip the fade.
 */
#include <array>

#include "engine/tween/tween.h"
#include "framework/processor_di.h"
#include "puzzle/band/rubber.h"
#include "services/variants/ab_splitter.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Lock::Default {

using ColorProperty = View::Material::IProperty<Color>;

// Order matters: entry i here, in both colour sets and in _properties belongs together.
constexpr const char* names[] = {"_Color", "_Color2", "_HColor", "_SColor"};
using Colors = std::array<Color, std::size(names)>;
constexpr Colors lockedColors{{{0.77f, 0.79f, 0.87f}, {0.86f, 0.87f, 0.93f}, {1, 1, 1}, {0.6f, 0.58f, 0.8f}}};

constexpr Colors darkColors{
    {{0.36f, 0.38f, 0.52f}, {0.42f, 0.44f, 0.6f}, {0.75f, 0.78f, 0.95f}, {0.3f, 0.3f, 0.5f}}};
static const Colors& LockedColors() {
  return GetABVariant("lock_version") == 1 ? darkColors : lockedColors;
}

/// Takes the colour out of a locked band, and its outline away.
class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _animation.IsPlaying(); }

  void Show() override {
    TakeOver();
    if (SharedData::IsFirstLoop) return SetColors(LockedColors());
    AnimateTo(LockedColors());
  }
  void ShowImmediately() override {
    TakeOver();
    SetColors(LockedColors());
  }

  void Hide() override {
    GiveBackHighlight();
    if (SharedData::IsFirstLoop) return Release();
    Colors own;
    std::ranges::transform(_properties, own.begin(), [](auto* property) { return property->InitialValue(); });
    // Released only after the fade. A Show in between kills the sequence, so the pending Release
    // can't take the locked colours away.
    AnimateTo(own).Append([this] { Release(); });
  }
  void HideImmediately() override {
    GiveBackHighlight();
    Release();
  }

 private:
  View::IProcessor& BandView() const { return *Data().rubber.view; }

  void OnInit() override {
    std::ranges::transform(names, _properties.begin(), [this](auto* name) {
      auto& property = BandView().material->GetColor(name, 0);
      property.Deactivate();
      return &property;
    });
    // Read here too, because Hide may come before any Show: the Locker bridge calls it on
    // activation for a band that isn't locked.
    _hadHighlight = BandView().highlight->IsActive();
    BandView().material->Refresh();
  }
  void OnReset() override {
    _animation.Kill();
    for (auto* property : _properties) property->Deactivate();
  }

  /// From the colours that the band shows now.
  void TakeOver() {
    _animation.Kill();
    for (auto* property : _properties) {
      // The value is set before the property is activated, so that the colour doesn't jump.
      property->SetValue(property->RealValue());
      property->Activate();
    }
    // Only the first of several Shows in a row reads the highlight. The second would find it
    // already off, and Hide would then not turn it on again.
    if (!std::exchange(_isShown, true)) _hadHighlight = BandView().highlight->IsActive();
    BandView().highlight->Deactivate();
    BandView().material->Refresh();
  }
  void GiveBackHighlight() {
    _animation.Kill();
    _isShown = false;
    _hadHighlight ? BandView().highlight->Activate() : BandView().highlight->Deactivate();
    BandView().material->Refresh();
  }
  void Release() {
    for (auto* property : _properties) property->Deactivate();
    BandView().material->Refresh();
  }

  void SetColors(const Colors& colors) {
    for (std::size_t i = 0; i < colors.size(); ++i) _properties[i]->SetValue(colors[i]);
    BandView().material->Refresh();
  }
  Engine::Sequence& AnimateTo(const Colors& colors) {
    _animation = Engine::Sequence::New();
    for (std::size_t i = 0; i < colors.size(); ++i) {
      auto* property = _properties[i];
      _animation.Join(Engine::TweenTo([=] { return property->Value(); },
                                      [=](Color color) { property->SetValue(color); }, colors[i], 0.2f)
                          .SetEase(Engine::Ease::OutQuad));
    }
    // One refresh per update serves all four tweens.
    _animation.OnUpdate([this] { BandView().material->Refresh(); }).Until(Token());
    return _animation;
  }

  std::array<ColorProperty*, std::size(names)> _properties{};
  Engine::Sequence _animation;
  bool _isShown = false, _hadHighlight = false;
};

static const NamedComponent<Processor> lock("Rubber.Animator.Lock");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Lock::Default
