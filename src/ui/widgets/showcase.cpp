/*
 * Pours cloned sweets over a tray at the press of a button and counts those inside. Entering and
 * leaving the trigger both go through Count, which updates the label and the static total. The
 * script fact reads that same total, and the sound takes its pitch from it.
 */
#include "engine/audio/audio.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/script/script.h"
#include "engine/tween/tween.h"
#include "engine/ui/label.h"
#include "ui/views/buttons.h"

namespace Vadirivu {

/// Lets sweets fall into a tray, which counts them: to see data, drawing, bodies, sounds and widgets work
/// together.
class Showcase final : public Engine::Component {
 public:
  static inline int Caught = 0;

  std::vector<Template<Engine::Body>> sweets;
  Ref<Transform> above;
  Ref<Engine::Collider> tray;
  Ref<ButtonView> button;
  Ref<Engine::AudioSource> plop;
  Ref<Engine::Label> counter;
  int count = 15;
  FIELDS(sweets, above, tray, button, plop, counter, count)

 private:
  void OnCreate() override {
    // The total is static and outlives the component, so a new one has to start it from zero.
    Count(0);
    tray->TriggerEntered.Subscribe(Token(), [this](auto&) {
      Count(Caught + 1);
      // Count has already gone up: the first sweet sounds at 1.04, the tenth at 1.4.
      plop->SetPitch(1 + 0.04f * static_cast<float>(Caught));
      plop->Play();
    });
    tray->TriggerExited.Subscribe(Token(), [this](auto&) { Count(Caught - 1); });
    Start().Forget();
  }

  Task<> Start() {
    co_await NextFrame(Token());  // the UI is awake by then
    button->Init();
    button->OnClickEvent.Subscribe(Token(), [this] { Pour().Forget(); });
    button->Show();
  }

  void Count(int caught) {
    _hop.Complete();  // so that the next one starts from its own size
    // Hops only when the number rises, so it must be compared before the total is overwritten.
    if (caught > Caught) _hop = Engine::PunchScale(counter->Object().transform, Vector3(0.2f), 0.3f, 4);
    Caught = caught;
    counter->SetNumber(caught);
  }

  Task<> Pour() {
    // Off until the last sweet has dropped, about 1.8 s for fifteen, so that two pours do not
    // overlap.
    button->SetInteractable(false);
    auto& random = Engine::Random::Get();
    for (int i = 0; i < count; ++i) {
      // Takes the kinds in turn: three of them give 0, 1, 2, 0 and so on. The list must hold at
      // least one.
      auto& sweet = sweets[static_cast<std::size_t>(i) % sweets.size()].Clone(above->Object());
      sweet.Object().transform.SetLocalPosition({random.Float(-1.4f, 1.4f), 0, random.Float(-0.1f, 0.1f)});
      sweet.Object().transform.SetLocalEuler({0, 0, random.Float(0, 360)});
      co_await Delay(0.12f, Token());
    }
    button->SetInteractable(true);
  }

  Engine::Tween _hop;
};
static const NamedComponent<Showcase> showcase("Showcase");
static const Engine::Script::Fact sweets("sweets", [] { return std::to_string(Showcase::Caught); });

}  // namespace Vadirivu
