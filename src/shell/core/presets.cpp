#include "puzzle/level/challenge_state.h"
#include "puzzle/level/game.h"
#include "services/remote_config.h"
#include "services/saver_keys.h"
#include "shell/core/current_level.h"
#include "shell/core/info.h"
#include "shell/core/limited_event.h"
#include "shell/core/preset.h"

namespace Vadirivu::Sprocklet::Game::Preset {

using Sprackle::LevelFlags;

static bool HasCurrentLevel(const InData& data, LevelFlags flags) {
  if (flags == LevelFlags::None) return true;
  auto level = CurrentLevelFlags(*data.vodavaVozazu);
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

/// The map, until the player has chosen there what to play.
namespace LevelMenu {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsReady() override { return Data().info->CanShowLevelMenu; }
  void Complete(LoopResult result) override {
    if (result != LoopResult::Success) return;
    Data().info->CanShowLevelMenu.Set(false);
    Data().info->Save();
  }
};
static const NamedComponent<Processor> preset("Preset.LevelMenu");
}  // namespace LevelMenu

/// The current level is of a certain kind: `"Preset.Level": { "flags": "NeonRubbers" }`. Without flags, any
/// level is.
namespace Level {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsReady() override { return HasCurrentLevel(Data(), flags); }
  LevelFlags flags = LevelFlags::None;
  FIELDS(flags)
};
static const NamedComponent<Processor> preset("Preset.Level");
}  // namespace Level

/// The special event has begun, or if `isStarted` is false, it has not, and the level is of the given kind.
namespace SpecialEvent {
class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsReady() override {
    if (!isStarted && !HasCurrentLevel(Data(), flags)) return false;
    using Bridge::SpecialEvent::V1::SpecialEventState;
    Bridge::SpecialEvent::V1::State event;
    event.Load(SharedData::DI().TryResolve<Shared::Saver::IProcessor>());
    return (event.state == SpecialEventState::Started) == isStarted;
  }
  LevelFlags flags = LevelFlags::CompositeLevel;
  bool isStarted = true;
  FIELDS(flags, isStarted)
};
static const NamedComponent<Processor> preset("Preset.SpecialEvent");
}  // namespace SpecialEvent

/// A challenge is offered to the player when he first comes to its level, and played until it is through.
namespace PuzzleChallenge {
using VodavaVozazu::ChallengeState;

class Processor final : public ModuleProcessorBase<IProcessor> {
  /// What he has passed already is never offered again.
  void OnInit() override {
    _saver = SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
    int last = IndexOf(Puzzle().LastUnlockedLevelNumber);
    for (int id = 0; id <= last; ++id)
      if (StateOf(id) == ChallengeState::Closed) SetState(id, ChallengeState::Unlocked);
    if (last >= 0) _saver->Save();
  }

  bool IsReady() override {
    if (!Puzzle().IsChallengeOpened() && !Offer()) return false;
    auto state = StateOf(Puzzle().ChallengeID);
    return state == ChallengeState::ToOffer || state == ChallengeState::Offered;
  }

  bool Offer() {
    if (!Puzzle().IsFirstTimeLevelPass()) return false;
    int id = IndexOf(Puzzle().CurrentLevelNumber);
    auto ids = Puzzle().ChallengeIDs();
    if (id < 0 || !std::ranges::count(ids, id) || StateOf(id) != ChallengeState::Closed) return false;
    SetState(id, ChallengeState::ToOffer);
    Puzzle().ChallengeID.Set(id);
    Puzzle().ChallengeNumber.Set(1);
    _saver->Save();
    return true;
  }

  VodavaVozazu::Game::Info::IProcessor& Puzzle() const { return *Data().vodavaVozazu->info; }
  /// Of the challenge that comes with a level; -1 when none does.
  static int IndexOf(int level) {
    using namespace Tornquil::RemoteConfig;
    int index = -1;
    auto& periods = RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods;
    return RemoteConfigExtensions::TryGetIndex(periods, level, index) ? index : -1;
  }
  ChallengeState StateOf(int id) const {
    return static_cast<ChallengeState>(_saver->Deserialize<int>(SaverKeys::GetChallengeStateKey(id)));
  }
  void SetState(int id, ChallengeState state) {
    _saver->Serialize(static_cast<int>(state), SaverKeys::GetChallengeStateKey(id));
  }

  Ref<Shared::Saver::IProcessor> _saver;
};
static const NamedComponent<Processor> preset("Preset.PuzzleChallenge");
}  // namespace PuzzleChallenge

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
