/*
 * Moves a pin's `root` when the layers that still hold it change, in two styles registered under
 * separate names. Both get the active layer and the full height through `Play`, and compare with
 * the previous call to tell a change from a repeat. The shared base notes the resting place at
 * init and restores it on reset. The connector listener passes -1 when no connector is live.
 */
#include "engine/tween/tween.h"
#include "puzzle/board/pin/animators.h"

namespace Vadirivu::VodavaVozazu::Pin::Animator::Click {

using Engine::Ease, Engine::OwnedTween;

template <class Settings>
class ProcessorBase : public ModuleProcessorBase<IProcessor> {
 public:
  void Stop() override { _tween.Kill(); }

 protected:
  Asset<Settings> settings;
  Ref<Transform> root;
  FIELDS(settings, root)

  OwnedTween _tween{Token()};
  Vector3 _outLocalPosition{0};
  int _nPrevActiveLayers = -1;

 private:
  void OnInit() override { _outLocalPosition = root->LocalPosition(); }
  void OnReset() override {
    // Killed first, or a running tween would move `root` away from the place restored below.
    _tween.Kill();
    _nPrevActiveLayers = -1;
    root->SetLocalPosition(_outLocalPosition);
  }
};

/// The head is pressed and springs back, once for each layer that lets go.
namespace Default {

struct Settings {
  Vector3 inLocalPosition{0};
  float inDuration = 0.06f, inDelay = 0;
  Ease inEase = Ease::Unset;
  float outDuration = 0.12f, outDelay = 0;
  Ease outEase = Ease::Unset;
  FIELDS(inLocalPosition, inDuration, inDelay, inEase, outDuration, outDelay, outEase)
};

class Processor final : public ProcessorBase<Settings> {
 public:
  void Play(int nActiveLayers, int nLayers) override {
    // With three layers, Play(3, 3) is only remembered, Play(2, 3) bobs, and a second Play(2, 3)
    // ends here, so repeated refreshes don't restart the bob.
    if (std::exchange(_nPrevActiveLayers, nActiveLayers) == nActiveLayers) return;
    if (nActiveLayers == nLayers) return;
    auto& s = *settings;
    auto bob = Engine::Sequence::New();
    bob.Append(LocalMoveTo(*root, s.inLocalPosition, s.inDuration).SetEase(s.inEase).SetDelay(s.inDelay));
    bob.Append(LocalMoveTo(*root, _outLocalPosition, s.outDuration).SetEase(s.outEase).SetDelay(s.outDelay));
    _tween = bob;
  }
};

static const NamedComponent<Processor> bob("Pin.Click");

}  // namespace Default

/// The pin is as high as the layers that it holds, and sinks with each that lets go.
namespace Majong {

struct Settings {
  Vector3 layerOffset{0};
  float duration = 0.2f, delay = 0;
  Ease ease = Ease::Unset;
  FIELDS(layerOffset, duration, delay, ease)
};

class Processor final : public ProcessorBase<Settings> {
 public:
  void Play(int nActiveLayers, int nLayers) override {
    // Counted from local zero. Play(3, 3) after -1 jumps to three offsets, Play(2, 3) glides down
    // to two, and another Play(3, 3) jumps up again because 2 < 3.
    auto height = settings->layerOffset * static_cast<float>(nActiveLayers);
    if (nActiveLayers != nLayers) {
      _tween =
          LocalMoveTo(*root, height, settings->duration).SetEase(settings->ease).SetDelay(settings->delay);
    } else if (_nPrevActiveLayers < nActiveLayers) {
      _tween.Kill();  // or the pin would sink again
      root->SetLocalPosition(height);
    } else {
      return;
    }
    _nPrevActiveLayers = nActiveLayers;
  }
};

static const NamedComponent<Processor> sink("Pin.Click.Majong");

}  // namespace Majong
}  // namespace Vadirivu::VodavaVozazu::Pin::Animator::Click
