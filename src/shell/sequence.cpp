/*
 * Runs a row of loops in the order and overlap that the data asks for. AsyncRun starts each
 * element through RunLoop without awaiting it; the loops write their states and the worst result
 * into a shared Run, and the waits watch that. The first result other than success makes FailAll
 * end the rest, and WindDown then starts the required loops that haven't run and gives them a
 * short time. A saved place lets the next run begin in the middle, and is cleared when a run winds
 * down.
 */
#include "shell/sequence.h"

#include "engine/core/at_end.h"
#include "engine/core/failure.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Sprocklet::Game::Sequence::Default {

/// How long the loops of a failed run may take to wind down. Then the game goes on without them.
constexpr float windDownSeconds = 0.7f;

enum class State { Waiting, Running, Ended };

/// A loop that outlasts its run must not meet the next one.
struct Run {
  explicit Run(int count) : states(count), latest(count, std::numeric_limits<double>::infinity()) {}

  std::vector<State> states;   // of the elements
  std::vector<double> latest;  // when patience with each of them is over
  LoopResult result = LoopResult::Success;
  bool isWindingDown = false;

  bool IsRunning() const { return std::ranges::count(states, State::Running) > 0; }
  /// Whether anything is still worth waiting for.
  bool IsAwaited(int from, int end) const {
    // An element that hasn't started doesn't count as awaited, so skipped ones hold nobody up.
    double now = Engine::FrameLoop::Get().Now();
    for (int i = from; i < end; ++i)
      if (states[i] == State::Running && now <= latest[i]) return true;
    return false;
  }
};

class Processor final : public ModuleProcessorBase<IProcessor> {
  bool IsActive() const override { return _run != nullptr; }
  void SetID(int id) override { _id = id; }

  Task<LoopResult> AsyncRun(CancellationToken token) override {
    // One run at a time: a second call fails at once and leaves the first alone.
    if (_run) co_return LoopResult::Failed;
    auto run = _run = std::make_shared<Run>(Count());
    // Also covers a wait that is cancelled by an exception. _run is emptied before the loops are
    // told to fail, so their endings belong to no current run.
    Engine::AtEnd end([this] { FailAll(*std::exchange(_run, nullptr)); });

    int first = SavedPlace();
    // With a saved place of 2, elements 0 and 1 are skipped unless they are required; those start
    // together and are awaited before element 2.
    StartRequired(run, first);
    co_await WaitFor(run, 0, first, token);
    for (int i = first; i < Count(); ++i) {
      if (i > 0) co_await WaitToStart(run, i, token);
      if (run->result != LoopResult::Success) break;
      // Stored before the loop starts, so a program killed during element i begins again with i.
      if (ElementAt(i).Has(PriorityFlags::Save)) SavePlace(i);
      if (float patience = ElementAt(i).patience)
        for (int before = 0; before <= i; ++before)
          run->latest[before] = std::min(run->latest[before], Engine::FrameLoop::Get().Now() + patience);
      RunLoop(run, i).Forget();
    }
    co_await WaitFor(run, 0, Count(), token);
    if (run->result == LoopResult::Success) TellWhatRuns(*run);
    // Copied before winding down, as loops that are ended there may still worsen the result of a
    // run that succeeded.
    auto result = run->result;
    co_await WindDown(run, token);
    co_return result;
  }

  Task<> AsyncFail(CancellationToken token) override {
    // Hands over its own share of the run, which stays valid even if AsyncRun finishes during the
    // wait.
    if (_run) co_await WindDown(_run, token);
  }

  Task<> RunLoop(std::shared_ptr<Run> run, int i) {
    auto& element = ElementAt(i);
    run->states[i] = State::Running;
    // Stands when the loop is cancelled: that counts as failed, but isn't logged as an error.
    auto result = LoopResult::Failed;
    try {
      result = co_await Data().loops.GetLoop(element.loop).AsyncRun();
    } catch (const Engine::Cancelled&) {
    } catch (...) {
      LogError("loop {} was stopped by an error: {}", element.loop.Name(), Engine::CaughtFailure());
      result = LoopResult::Exception;
    }
    run->states[i] = State::Ended;
    bool isFirst = std::exchange(run->result, std::max(run->result, result)) == LoopResult::Success;
    if (result == LoopResult::Success) co_return;
    if (isFirst && !run->isWindingDown && !HasEnded())
      LogInfo("loop {} has ended its sequence", element.loop.Name());
    // A loop left over from an earlier run must not end the loops of the present one, and a
    // failure while winding down must not end the required loops.
    if (run == _run && !run->isWindingDown) FailAll(*run);
  }

  /// They end in a later update, so nothing changes while this walks through them.
  void FailAll(const Run& run) {
    // The try is inside the loop, so one that throws doesn't keep the others from being ended.
    for (int i = 0; i < Count(); ++i) try {
        if (run.states[i] == State::Running) Data().loops.GetLoop(ElementAt(i).loop).Fail();
      } catch (...) {
        LogError("loop {} doesn't end as it should: {}", ElementAt(i).loop.Name(), Engine::CaughtFailure());
      }
  }

  void StartRequired(const std::shared_ptr<Run>& run, int end) {
    for (int i = 0; i < end; ++i)
      if (ElementAt(i).Has(PriorityFlags::Required) && run->states[i] == State::Waiting)
        RunLoop(run, i).Forget();
  }

  /// A loop has started when its body has: what runs beside a level finds that level loaded.
  Task<> WaitToStart(std::shared_ptr<Run> run, int i, CancellationToken token) {
    auto blend = ElementAt(i).blend;
    // For element 3, AwaitAll waits for 0, 1 and 2, AwaitLast only for 2, even if earlier ones
    // still run.
    if (blend != BlendType::Parallel) return WaitFor(run, blend == BlendType::AwaitAll ? 0 : i - 1, i, token);
    return WaitForBody(run, i - 1, token);
  }
  Task<> WaitForBody(std::shared_ptr<Run> run, int i, CancellationToken token) {
    auto isOver = [=, this] {
      return run->result != LoopResult::Success || run->states[i] != State::Running ||
             Data().loops.GetLoop(ElementAt(i).loop).IsActive();
    };
    if (!isOver()) co_await WaitUntil(isOver, token);
  }

  /// Waits until they have ended, something has failed, or the patience is over.
  Task<> WaitFor(std::shared_ptr<Run> run, int from, int end, CancellationToken token) {
    auto isOver = [=] { return run->result != LoopResult::Success || !run->IsAwaited(from, end); };
    if (!isOver()) co_await WaitUntil(isOver, token);
  }

  Task<> WindDown(std::shared_ptr<Run> run, CancellationToken token) {
    // AsyncFail and AsyncRun may both come here for the same run. Only the first ends and starts
    // loops; the other just waits.
    if (!std::exchange(run->isWindingDown, true)) {
      ClearPlace();
      // Must come before StartRequired, or the required loops would be told to fail as soon as
      // they start.
      FailAll(*run);
      // From here on nothing ends them, even if others fail.
      StartRequired(run, Count());
    }
    // Unscaled time, so a paused or slowed game doesn't stretch the wait.
    double latest = Engine::FrameLoop::Get().UnscaledNow() + windDownSeconds;
    auto isOver = [=] { return !run->IsRunning() || Engine::FrameLoop::Get().UnscaledNow() > latest; };
    if (!isOver()) co_await WaitUntil(isOver, token, Phase::PostLateUpdate);
    TellWhatRuns(*run);
  }
  void TellWhatRuns(const Run& run) const {
    for (int i = 0; i < Count(); ++i)
      if (run.states[i] == State::Running)
        LogError("loop {} doesn't end: the game goes on without it", ElementAt(i).loop.Name());
  }

  int Count() const { return static_cast<int>(Data().settings.elements.size()); }
  const Element& ElementAt(int i) const { return Data().settings.elements[static_cast<std::size_t>(i)]; }

  std::string PlaceKey() const { return SaverKeys::GetLoopSequenceIndexKey(_id); }
  int SavedPlace() const {
    // The row may have become shorter since the place was stored: 5 in a row of 3 becomes 3, and
    // then only required loops run.
    return Saver().Has<int>(PlaceKey()) ? std::clamp(Saver().Deserialize<int>(PlaceKey()), 0, Count()) : 0;
  }
  void SavePlace(int i) {
    Saver().Serialize(i, PlaceKey());
    Saver().Save();
  }
  void ClearPlace() {
    if (!Saver().Has<int>(PlaceKey())) return;
    Saver().Clear<int>(PlaceKey());
    Saver().Save();
  }

  std::shared_ptr<Run> _run;
  int _id = 0;
};

}  // namespace Vadirivu::Sprocklet::Game::Sequence::Default

Vadirivu::Sprocklet::Game::Sequence::IProcessor& Vadirivu::Sprocklet::Game::Sequence::Make(
    SceneObject& object, const InData& data) {
  auto& sequence = object.Add<Default::Processor>();
  sequence.Init(data);
  return sequence;
}
