// The main loop runs for as long as the game does. In each pass the first preset that is ready decides what
// happens: the start, the map, a level of some kind. Its sequence plays, and the preset learns how that went.
//
// Nothing may end it. Failures are logged, and the next pass begins with the next frame. A preset that has
// broken off isn't asked again on the same level: the next one takes its place. Only the last one has none,
// so when that twice breaks off, or fails before anybody could touch the level, the next level comes.

#include "shell/main_loop.h"

#include "engine/core/failure.h"
#include "services/progress/info.h"
#include "shell/info.h"

namespace Vadirivu::Sprocklet::Game::MainLoop::Default {

class Processor final : public AsyncLoopProcessorBase<IProcessor>, public ILoopDistributor {
  IAsyncLoop& GetLoop(int id) override {
    for (auto& loop : _loops)
      if (loop->GetID() == id) return *loop;
    return None<IAsyncLoop>();
  }

  void OnInit() override {
    SharedData::DI().Register<IProcessor>(*this);
    _info = SharedData::DI().TryResolve<Info::IProcessor>();
    _progress = SharedData::DI().TryResolve<VodavaVozazu::Game::Info::IProcessor>();
    for (auto& mode : Data().modes)
      for (auto& info : mode->presets)
        _presets.insert(std::ranges::upper_bound(_presets, info.order, {}, &Mode::PresetInfo::order), info);
    std::erase_if(_presets,
                  [](auto& info) { return info.sequence->elements.empty(); });  // its file is damaged
    if (_presets.empty()) throw std::runtime_error("the main loop has no preset");
    _failures.resize(_presets.size());
    for (auto& info : _presets) {
      info.preset->Init();
      _sequences.push_back(Sequence::Make(Object(), {*this, *info.sequence}));
    }
    for (auto& mode : Data().modes)
      for (auto& loop : InitLoops(mode->loops, NoneData{})) AddLoop(*loop);
    if (Data().areAllThere) CheckSequences();
  }

  void AddLoop(IAsyncLoop& loop) {
    if (GetLoop(loop.GetID()).GetID() == loop.GetID())
      LogError("there are two loops of the name \"{}\": only the first one plays", ID::NameOf(loop.GetID()));
    _loops.push_back(loop);
  }

  void CheckSequences() {
    for (auto& info : _presets)
      for (auto& element : info.sequence->elements)
        if (GetLoop(element.loop).GetID() != element.loop)
          LogError("a sequence names the loop \"{}\", which doesn't exist", element.loop.Name());
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    SharedData::IsFirstLoop = true;
    EndFirstLoop().Forget();
    // At the start some presets have nothing to do yet: the first that has something is still put in its
    // place.
    for (std::size_t passes = 1; !t.IsCancelled(); ++passes) {
      auto frame = Engine::FrameLoop::Get().Frame();
      try {
        co_await PlayPass(t);
      } catch (const Engine::Cancelled&) {
        if (t.IsCancelled()) throw;
      } catch (...) {
        TellFailure();
      }
      if (Engine::FrameLoop::Get().Frame() == frame && passes >= _presets.size()) co_await NextFrame(t);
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
    int level = _progress->CurrentLevelNumber;
    if (std::exchange(_level, level) != level) std::ranges::fill(_failures, 0);
    double start = Engine::FrameLoop::Get().UnscaledNow();
    auto place = FindPreset();
    auto result = co_await Play(place, t);
    _activeSequence = {};
    try {
      _presets[place].preset->Complete(result);
    } catch (...) {
      TellFailure();
      result = LoopResult::Exception;
    }

    bool wasPlayable = Engine::FrameLoop::Get().UnscaledNow() - start > secondsToTouch;
    if (result == LoopResult::Exception || (result == LoopResult::Failed && !wasPlayable)) {
      Avoid(place);
      // More than one level is broken. Then there is no use in trying again in every frame.
      if (++_brokenPasses > 6) co_await Delay(1, t, false);
    } else {
      // Give broken presets another chance: one failure shouldn't take the map away for good.
      std::ranges::fill(_failures, 0);
      _brokenPasses = 0;
    }
  }

  Task<LoopResult> Play(std::size_t place, AsyncTokenEXT t) {
    try {
      _presets[place].preset->Start();
      _activeSequence = _sequences[place];
      co_return co_await _activeSequence->AsyncRun(t);
    } catch (const Engine::Cancelled&) {
      if (t.IsCancelled()) throw;
    } catch (...) {
      TellFailure();
    }
    co_return LoopResult::Exception;
  }

  /// The first that is ready, or else the last.
  std::size_t FindPreset() {
    std::size_t place = 0;
    while (place + 1 < _presets.size() && !IsReady(place)) ++place;
    return place;
  }
  bool IsReady(std::size_t place) {
    if (_failures[place] > 0) return false;
    try {
      return _presets[place].preset->IsReady();
    } catch (...) {
      TellFailure();
      ++_failures[place];
      return false;
    }
  }

  void Avoid(std::size_t place) {
    _info->CanShowLevelMenu.Set(true);
    auto& info = *_progress;
    if (++_failures[place] < 2 || place + 1 < _presets.size() || info.CurrentLevelNumber != _level) return;
    // This isn't saved before the next one is won: a new version of the game may have mended it.
    LogError("level {} can't be played: the next one comes", _level);
    info.CurrentLevelNumber.Set(_level + 1);
    info.LastUnlockedLevelNumber.Set(std::max(info.LastUnlockedLevelNumber.Value(), _level + 1));
  }

  static void TellFailure() { LogError("the main loop goes on after an error: {}", Engine::CaughtFailure()); }

  /// Before that, a failure can't be the player's wish to restart.
  static constexpr float secondsToTouch = 0.4f;

  Ref<Info::IProcessor> _info;
  Ref<VodavaVozazu::Game::Info::IProcessor> _progress;
  std::vector<Mode::PresetInfo> _presets;             // of all modes, in their order
  std::vector<Ref<Sequence::IProcessor>> _sequences;  // one for each preset
  std::vector<Ref<IAsyncLoop>> _loops;
  Ref<Sequence::IProcessor> _activeSequence;
  std::vector<int> _failures;  // of each preset, on this level
  int _level = 0, _brokenPasses = 0;
};

static const NamedComponent<Processor> mainLoop("Shell.MainLoop");

}  // namespace Vadirivu::Sprocklet::Game::MainLoop::Default
