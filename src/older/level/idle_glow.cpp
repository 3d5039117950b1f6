/*
 * Adds up the time without input while the component is enabled, starts the glow at
 * `inactivityDuration` and stops it at the next press.
 */
#include "engine/input/input.h"
#include "ui/views/small_animators.h"

namespace Vadirivu::Older {

/// A button glows when nobody has touched anything for a while.
class IdleGlow final : public Engine::Component {
  void OnCreate() override { glow->Init(); }
  void OnEnable() override {
    // `OnDisable` cancels this source, so it needs a restart before a new update is tied to its
    // token.
    _live.Restart();
    _idle = 0;
    Engine::EachFrame(Phase::Update, _live.Token(), [this] { Wait(Engine::FrameLoop::Get().Delta()); });
  }
  void OnDisable() override {
    _live.Cancel();
    if (std::exchange(_glows, false)) glow->StopGlowAnimation();
  }

  void Wait(float delta) {
    if (Engine::Input::Get().IsAnyDown()) {
      _idle = 0;
      if (std::exchange(_glows, false)) glow->StopGlowAnimation();
    }
    _idle += delta;
    // The exchange is reached only when the time is up, so the glow starts once and not in every
    // later frame.
    if (_idle >= inactivityDuration && !std::exchange(_glows, true)) glow->StartGlowAnimation();
  }

  Ref<GlowAnimator> glow;
  float inactivityDuration = 15;  // seconds
  FIELDS(glow, inactivityDuration)

  CancellationSource _live{Token()};
  float _idle = 0;
  bool _glows = false;
};
static const NamedComponent<IdleGlow> idleGlow("Older.IdleGlow");

}  // namespace Vadirivu::Older
