#pragma once

#include "framework/async_token.h"
#include "framework/processor.h"
#include "toolkit/id.h"

// A flow of the game: a level is played, a screen waits for its button. Sequences run loops and await their
// results.
//
//   class PlayLevel final : public Loop {
//     Task<> Run(AsyncTokenEXT t) override {                 // succeeds when it returns, unless it calls `Fail`
//       level->PinTapped.Subscribe(t, [this] { ++_taps; });  // ends with this run
//       co_await WaitUntil([this] { return level->IsWon(); }, t);
//     }
//   };
//
// Data gives a mode its loops, by the ids under which sequences name them; `InitLoops` starts them.
//
//   "loops": { "PlayLevel": { "Puzzle.PlayLevel": {} }, "ShowWin": { "Puzzle.ShowWin": { "delay": 0.5 } } }

namespace Vadirivu {

enum class LoopResult { Success, Failed, Exception };  // a loop that throws passes its exception on instead

class IAsyncLoop : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  /// The name by which sequences find it.
  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}

  /// Runs it once. A run that is still going on is cancelled.
  virtual Task<LoopResult> AsyncRun();
  /// Ends the run with `Failed` in the next update, without waiting for the body.
  virtual void Fail() {}
  /// The same, but also cancels everything that the run's hooks have started.
  virtual void Cancel() {}

  /// From after the hook before the loop until after the hook behind it.
  virtual bool IsActive() const { return false; }
  Signal<> Started;
  Signal<LoopResult> Ended;

  virtual std::shared_ptr<AsyncBreakSet> GetBreakSet() const { return std::make_shared<AsyncBreakSet>(); }
  /// Holds the loop at its next stop, while it is active.
  std::shared_ptr<AsyncBreakPoint> CreateBreakPoint(int order) const { return GetBreakSet()->Create(order); }
  bool IsPaused() const { return GetBreakSet()->IsBreak(); }
};

template <class TInData = NoneData>
using IAsyncLoopProcessor = IModuleProcessor<TInData, IAsyncLoop>;

/// Gives each loop of a mode its id and starts it. Sequences find them in what this returns.
template <class IProcessor, class InData>
std::vector<Ref<IAsyncLoop>> InitLoops(const ListedDictionary<ID, Ref<IProcessor>>& loops,
                                       const InData& data) {
  std::vector<Ref<IAsyncLoop>> started;
  for (auto& [id, loop] : loops) {
    loop->SetID(id);
    loop->Init(data);
    started.push_back(*loop);
  }
  return started;
}

/// Fails the loop and waits until it has ended.
Task<> AsyncFail(IAsyncLoop& loop, CancellationToken token);

/// What a loop does. If you override a hook that a base class already has, await the base's version first.
class LoopBody {
 public:
  virtual ~LoopBody() = default;

 protected:
  friend class LoopRuns;
  /// `t` is cancelled at the end of the run.
  virtual Task<LoopResult> AsyncLoop(AsyncTokenEXT t) = 0;
  // Their `t` lives on until the next run, `Cancel` or the end of the loop.
  virtual Task<> OnBeforeLoop(AsyncTokenEXT t);
  virtual Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t);
  virtual void OnFail() {}
  virtual void OnCancel() {}
};

/// The runs of one loop.
class LoopRuns {
 public:
  LoopRuns(IAsyncLoop& loop, LoopBody& body) : _loop(loop), _body(body) {}
  Task<LoopResult> Start(CancellationToken lifetime);
  void Fail();
  void Cancel();
  bool IsActive() const;
  CancellationToken InternalToken() const;
  std::shared_ptr<AsyncBreakSet> BreakSet() const { return _breakSet; }

 private:
  struct Run;
  static Task<LoopResult> Play(IAsyncLoop& loop, LoopBody& body, std::shared_ptr<Run> run,
                               std::shared_ptr<AsyncBreakSet> breakSet);
  static Task<> PlayBody(IAsyncLoop& loop, LoopBody& body, std::shared_ptr<Run> run, AsyncTokenEXT t);
  static Task<> EndSoon(std::shared_ptr<Run> run);

  IAsyncLoop& _loop;
  LoopBody& _body;
  std::shared_ptr<Run> _run;  // the current or last one
  bool _hasFailedBefore = false;
  std::shared_ptr<AsyncBreakSet> _breakSet = std::make_shared<AsyncBreakSet>();
};

template <class IProcessor>
class AsyncLoopProcessorBase : public ModuleProcessorBase<IProcessor>, protected LoopBody {
 public:
  int GetID() const override { return _id; }
  void SetID(int id) final { _id = id; }
  Task<LoopResult> AsyncRun() final { return _runs.Start(this->Token()); }
  void Fail() final { _runs.Fail(); }
  void Cancel() final { _runs.Cancel(); }
  bool IsActive() const final { return _runs.IsActive(); }
  std::shared_ptr<AsyncBreakSet> GetBreakSet() const final { return _runs.BreakSet(); }

 protected:
  /// For tasks that events start during a run. Before the first run it is never cancelled.
  CancellationToken InternalToken() const { return _runs.InternalToken(); }

 private:
  int _id = -1;
  LoopRuns _runs{*this, *this};
};

/// The usual loop. It has succeeded when `Run` returns, and failed when that calls `Fail` on the way.
template <class IProcessor>
class LoopOf : public AsyncLoopProcessorBase<IProcessor> {
 protected:
  virtual Task<> Run(AsyncTokenEXT t) = 0;

 private:
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) final {
    co_await Run(t);
    co_return LoopResult::Success;
  }
};
using Loop = LoopOf<IAsyncLoopProcessor<>>;

// Most features are loops, so their bases are compiled only once.
extern template class ModuleProcessorBase<IAsyncLoopProcessor<>>;
extern template class AsyncLoopProcessorBase<IAsyncLoopProcessor<>>;
extern template class LoopOf<IAsyncLoopProcessor<>>;

}  // namespace Vadirivu
