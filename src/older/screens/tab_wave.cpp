/*
 * While this component is enabled, a loop stretches the children of its object in turn, each one
 * waiting for the one before; disabling cancels the token that the loop waits on.
 */
#include "engine/tween/tween.h"
#include "framework/module.h"

namespace Vadirivu::Older {

/// As long as tabs are seen, one after the other stretches.
class TabWave final : public Engine::Component {
  void OnEnable() override {
    _seen.Restart();
    Play(_seen.Token()).Forget();
  }
  void OnDisable() override { _seen.Cancel(); }

  Task<> Play(CancellationToken token) {
    for (;; co_await Delay(1, token)) {
      co_await Delay(0.5f, token);
      // A stretch takes 0.4 seconds: four tabs need 1.6, and with both pauses a round lasts 3.1.
      for (std::size_t i = 0; i < Object().Children().size(); ++i) {
        auto& tab = Object().Children()[i]->transform;
        auto wave = Engine::Sequence::New();
        wave.Append(Engine::ScaleTo(tab, Vector3(1.06f, 1.14f, 1), 0.2f))
            .Append(Engine::ScaleTo(tab, 1, 0.2f));
        co_await wave.WaitForEnd(token);
      }
    }
  }

  CancellationSource _seen{Token()};
};
static const NamedComponent<TabWave> tabWave("Older.TabWave");

}  // namespace Vadirivu::Older
