// The main loop runs for as long as the game does. In each pass the first preset that is ready tells what
// happens: the start, the map, a level of some kind. Its sequence plays, and the preset hears how that went.
//
// Nothing may end it. A pass that breaks off is logged, and the next one begins with the next frame. A level
// that twice breaks off, or fails before anybody could touch it, is passed over.

#include "puzzle/level/game.h"
#include "shell/core/info.h"
#include "shell/core/preset.h"
#include "shell/core/sequence.h"

namespace Vadirivu::Sprocklet::Game::AsyncLoop::Default {

struct PresetInfo {
  Ref<Preset::IProcessor> preset;
  Asset<Sequence::Settings> sequence;
  FIELDS(preset, sequence)
};

class Processor final : public AsyncLoopProcessorBase<IProcessor>, public ILoopDistributor {
  IAsyncLoop& GetLoop(int id) override {
    for (auto& loop : _loops)
      if (loop->GetID() == id) return *loop;
    return None<IAsyncLoop>();
  }

  void OnInit() override {
    for (auto& [preset, sequence] : presets) {
      preset->Init({Data().vodavaVozazu, Data().info});
      _sequences.push_back(Sequence::Make(Object(), {*this, sequence->elements}));
    }
    // The shell's own come first: they hide those of the modes that have the same id.
    _loops = InitLoops(loops, Data());
    for (auto& loop : Data().vodavaVozazu->loops) _loops.push_back(*loop);
    CheckSequences();
  }

  void CheckSequences() {
    for (auto& info : presets)
      for (auto& element : info.sequence->elements)
        if (GetLoop(element.loop).GetID() != element.loop)
          LogError("a sequence names the loop \"{}\", which there is not", element.loop.Name());
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    SharedData::IsFirstLoop = true;
    EndFirstLoop().Forget();
    while (!t.IsCancelled()) {
      auto frame = Engine::FrameLoop::Get().Frame();
      co_await PlayPass(t);
      if (Engine::FrameLoop::Get().Frame() == frame) co_await NextFrame(t);
    }
    co_return LoopResult::Success;
  }
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    if (result != LoopResult::Success) co_await _activeSequence->AsyncFail(t);
  }

  static Task<> EndFirstLoop() {
    co_await NextFrame({}, Phase::PostLateUpdate);
    SharedData::IsFirstLoop = false;
  }

  Task<> PlayPass(AsyncTokenEXT t) {
    SharedData::TempGems = 0;
    double start = Engine::FrameLoop::Get().UnscaledNow();
    int level = Data().vodavaVozazu->info->CurrentLevelNumber;
    auto result = LoopResult::Exception;
    try {
      auto place = FindPreset();
      auto& preset = *presets[place].preset;
      preset.Start();
      _activeSequence = _sequences[place];
      result = co_await _activeSequence->AsyncRun(t);
      _activeSequence = {};
      preset.Complete(result);
    } catch (const Engine::Cancelled&) {
      if (t.IsCancelled()) throw;
      result = LoopResult::Failed;
    } catch (const std::exception& error) {
      LogError("the main loop goes on after: {}", error.what());
      result = LoopResult::Exception;
    }
    _activeSequence = {};
    bool wasPlayable = Engine::FrameLoop::Get().UnscaledNow() - start > secondsToTouch;
    bool isBroken = result == LoopResult::Exception || (result == LoopResult::Failed && !wasPlayable);
    if (isBroken) {
      CountFailure(level);
    } else {
      _failures = 0;
    }
  }

  /// The first that is ready, or else the last.
  std::size_t FindPreset() {
    for (std::size_t i = 0; i + 1 < presets.size(); ++i)
      if (presets[i].preset->IsReady()) return i;
    if (presets.empty()) throw std::runtime_error("there is no preset");
    return presets.size() - 1;
  }

  void CountFailure(int level) {
    Data().info->CanShowLevelMenu.Set(true);
    if (std::exchange(_failedLevel, level) != level) _failures = 0;
    if (++_failures < 2) return;
    _failures = 0;
    auto& info = *Data().vodavaVozazu->info;
    if (info.CurrentLevelNumber != level) return;
    LogError("level {} can't be played: the next one comes", level);
    info.CurrentLevelNumber.Set(level + 1);
    info.LastUnlockedLevelNumber.Set(std::max(info.LastUnlockedLevelNumber.Value(), level + 1));
    info.Save();
  }

  /// Before, a failure is no restart by the player.
  static constexpr float secondsToTouch = 0.4f;

  std::vector<PresetInfo> presets;  // the first that is ready counts
  ListedDictionary<ID, Ref<IProcessor>> loops;
  FIELDS(presets, loops)

  std::vector<Ref<Sequence::IProcessor>> _sequences;  // one for each preset
  std::vector<Ref<IAsyncLoop>> _loops;
  Ref<Sequence::IProcessor> _activeSequence;
  int _failures = 0, _failedLevel = 0;
};

static const NamedComponent<Processor> mainLoop("Shell.MainLoop");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop::Default
