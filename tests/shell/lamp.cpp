#include "lamp.h"

namespace Vadirivu::Lamp::Default {

struct Settings {  // shared by all lamps that read the same data: nobody changes it
  float seconds = 0.5f;
  FIELDS(seconds)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
  float Brightness() const override { return _brightness; }

  void OnInit() override {
    auto& progress = PlayerProgress();
    bulb->Init({*this, progress});  // its parts, in an order of its own choice
    progress.LastUnlockedLevelNumber.Subscribe(Token(), [this](int) { Glow(Token()).Forget(); });
  }
  void OnReset() override { _brightness = 0; }

  Task<> Glow(CancellationToken token) {
    bulb->Activate();
    for (_brightness = 0; _brightness < 1; _brightness += 0.1f) co_await Delay(settings->seconds / 10, token);
    Glowing.Raise();
  }

  Asset<Settings> settings;
  Ref<Bulb::IProcessor> bulb;
  FIELDS(settings, bulb)  // what data fills

  float _brightness = 0;
};

static const NamedComponent<Processor> lamp("Lamp");  // its name in data

}  // namespace Vadirivu::Lamp::Default
