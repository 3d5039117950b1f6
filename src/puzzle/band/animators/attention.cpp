/*
 * Blinks a band's colours towards a near white, as a refusal or as a hint. StartBlink builds the
 * tween over the material's two colours, BlinkOutline may add the outline to it, and Release takes
 * the blink's colours off again. The refusal ends by itself after two blinks, while the hint runs
 * until Stop and then fades out. Both write to the same material and outline, so each looks at the
 * other before it starts.
 */
#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"

namespace Vadirivu::VodavaVozazu::Rubber::Animator::Attention {

using ColorProperty = View::Material::IProperty<Color>;

struct Settings {
  float blinkInDuration = 0.25f, blinkOutDuration = 0.25f;
  FIELDS(blinkInDuration, blinkOutDuration)
};
constexpr Color blinkColor{1, 0.98f, 0.9f};
constexpr float blinkOutDelay = 0.15f;

class ProcessorBase : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _isPlaying; }

 protected:
  Asset<Settings> settings;
  FIELDS(settings)

  View::IProcessor& BandView() const { return *this->Data().rubber.view; }

  void OnInit() override {
    // Above the grey of a locked band, which blinks, too.
    for (auto* name : {"_Color", "_Color2"}) _properties.push_back(&BandView().material->GetColor(name, 1));
    // Switched off until a blink, so that they don't cover the band's own colours.
    for (auto* property : _properties) property->Deactivate();
  }
  void OnReset() override {
    _isPlaying = false;
    _tween.Kill();
    _outlineColor.reset();  // the next level gives it another
    for (auto* property : _properties) property->Deactivate();
  }

  /// All colours at once to the blink's and back to those that the band shows now.
  void StartBlink(float delay) {
    // The hint's fade-out may still be running, though IsPlaying is false by then. Left alive, it
    // would write to the same colours and call Release in the middle of the new blink.
    _tween.Kill();
    // Off before RealValue is read below, or a half-blinked colour would be taken for the band's
    // own.
    for (auto* property : _properties) property->Deactivate();
    BandView().material->Refresh();
    _tween = Engine::Sequence::New();
    for (auto* property : _properties) {
      Color own = property->RealValue();
      // Starts from the shown colour, so that activating it causes no jump.
      property->SetValue(own);
      _tween.Join(Blink([=] { return property->Value(); }, [=](Color color) { property->SetValue(color); },
                        own, delay));
      property->Activate();
    }
    // The setters change only the properties; one Refresh per step brings them all to the
    // material.
    _tween.OnUpdate([this] { BandView().material->Refresh(); }).Until(Token());
    BandView().material->Refresh();
    _isPlaying = true;
  }

  Engine::Sequence Blink(std::function<Color()> get, std::function<void(Color)> set, const Color& own,
                         float delay) {
    auto blink = Engine::Sequence::New();
    // With the default durations a blink takes 0.5 seconds without a delay and 0.65 with the
    // hint's 0.15.
    blink.Append(
        Engine::TweenTo(get, set, blinkColor, settings->blinkInDuration).SetEase(Engine::Ease::OutQuad));
    blink.AppendInterval(delay);
    blink.Append(Engine::TweenTo(get, set, own, settings->blinkOutDuration).SetEase(Engine::Ease::InQuad));
    return blink;
  }

  void BlinkOutline(float delay) {
    auto& outline = *BandView().highlight;
    // Kept for GiveBackOutline, as a blink stopped halfway leaves the outline at a mixed colour.
    _outlineColor = outline.Color();
    // Joins the running sequence, so StartBlink must come first: it replaces _tween.
    _tween.Join(Blink([&outline] { return outline.Color(); },
                      [&outline](Color color) { outline.SetColor(color); }, *_outlineColor, delay));
  }
  void GiveBackOutline() {
    // Emptied as it is given back, so a second call can't overwrite a colour set since.
    if (auto own = std::exchange(_outlineColor, {})) BandView().highlight->SetColor(*own);
  }

  void Release() {
    for (auto* property : _properties) property->Deactivate();
    BandView().material->Refresh();
  }

  std::vector<ColorProperty*> _properties;
  Engine::Sequence _tween;
  bool _isPlaying = false;

 private:
  std::optional<Color> _outlineColor;
};

/// Says "not this one": blinks twice, as the finger hides much of the first time. Bands that shine are white already: their outline blinks, too.
namespace Default {
class Processor final : public ProcessorBase {
  void Play() override {
    if (_isPlaying) return;
    StartBlink(0);
    // While the hint blinks, the outline's colour is a passing one: saved here, it would be given
    // back as the band's own.
    bool blinksAlready = Data().rubber.animator->goodAttention->IsPlaying();
    if (BandView().highlight->Intensity() > 1 && !blinksAlready) BlinkOutline(0);
    // Two blinks last one second with the default durations; then Stop restores the colours.
    _tween.SetLoops(2).OnComplete([this] { Stop(); });
  }
  void Stop() override {
    // The hint calls this even when no refusal is playing, and then there is nothing to undo.
    if (!std::exchange(_isPlaying, false)) return;
    _tween.Kill();
    Release();
    GiveBackOutline();
  }
};
static const NamedComponent<Processor> attention("Rubber.Animator.Attention");
}  // namespace Default

/// Says "try this one": blinks together with its outline until it is stopped.
namespace Good {
class Processor final : public ProcessorBase {
  void Play() override {
    if (_isPlaying) return;
    Data().rubber.animator->badAttention->Stop();  // or its half-white colours would stay
    StartBlink(blinkOutDelay);
    BlinkOutline(blinkOutDelay);
    // Repeats without end, so whoever starts it must stop it or reset the band.
    _tween.SetLoops(-1);
  }

  void Stop() override {
    // Cleared before the fade below has finished, so Play can start anew during it; StartBlink
    // then kills the fade.
    if (!std::exchange(_isPlaying, false)) return;
    _tween.Kill();
    _tween = Engine::Sequence::New();
    // Fades from wherever the blink stands now, so that stopping halfway causes no jump.
    for (auto* property : _properties)
      _tween.Join(Engine::TweenTo([=] { return property->Value(); },
                                  [=](Color color) { property->SetValue(color); }, property->InitialValue(),
                                  settings->blinkOutDuration)
                      .SetEase(Engine::Ease::InQuad));
    // Release waits for the end: with the properties off, the fade couldn't be seen.
    _tween.OnUpdate([this] { BandView().material->Refresh(); })
        .OnComplete([this] { Release(); })
        .Until(Token());
    // The outline doesn't take part in the fade and gets its colour back at once.
    GiveBackOutline();
  }
};
static const NamedComponent<Processor> attention("Rubber.Animator.GoodAttention");
}  // namespace Good

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Attention
