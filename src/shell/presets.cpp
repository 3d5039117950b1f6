#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "services/progress/won_level.h"
#include "shell/info.h"
#include "shell/preset.h"

namespace Vadirivu::Sprocklet::Game::Preset {

using Sprackle::LevelFlags;

static bool HasCurrentLevel(LevelFlags flags) {
  if (flags == LevelFlags::None) return true;
  auto level = CurrentLevelFlags();
  return level && Has(*level, flags);
}

/// The first pass after a launch, once.
namespace GameStart {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsReady() override { return _canPlay; }
  void Complete(LoopResult) override { _canPlay = false; }
  bool _canPlay = true;
};
static const NamedComponent<Processor> preset("Preset.GameStart");
}  // namespace GameStart

/// The map, until the player has chosen there what to play. After a restart in the middle of a level's
/// rewards, they go on first.
namespace LevelMenu {
class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { _info = SharedData::DI().TryResolve<Info::IProcessor>(); }
  bool IsReady() override { return _info->CanShowLevelMenu && !WonLevel::IsPending(); }
  void Complete(LoopResult result) override {
    if (result != LoopResult::Success) return;
    _info->CanShowLevelMenu.Set(false);
    _info->Save();
  }
  Ref<Info::IProcessor> _info;
};
static const NamedComponent<Processor> preset("Preset.LevelMenu");
}  // namespace LevelMenu

/// The current level is of a certain kind: `"Preset.Level": { "flags": "NeonRubbers" }`. Without flags, any
/// level is.
namespace Level {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsReady() override { return HasCurrentLevel(flags); }
  LevelFlags flags = LevelFlags::None;
  FIELDS(flags)
};
static const NamedComponent<Processor> preset("Preset.Level");
}  // namespace Level

/// Always ready.
namespace RaceEvents {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsReady() override { return true; }
  void Start() override { LogInfo("Update race sequence started"); }
  void Complete(LoopResult) override { LogInfo("Update race sequence complete"); }
};
static const NamedComponent<Processor> preset("Preset.RaceEvents");
}  // namespace RaceEvents

}  // namespace Vadirivu::Sprocklet::Game::Preset
