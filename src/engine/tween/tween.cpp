/*
 * Keeps the tweens in one Runner, which steps them in each run of its phase, and gives out handles
 * to them. A handle holds a place and a life number; Kill raises that number, so old handles find
 * nothing when the place is used again. Step adds up the time, Begin reads the start, Go finds the
 * loop, GoInLoop eases within it, and PlayItems passes the time of a sequence on to its members.
 * Callbacks may kill the tween that calls them, so the life number is compared before going on.
 */
#include "engine/tween/tween.h"

#include <algorithm>
#include <deque>
#include <limits>

#include "engine/core/log.h"
#include "engine/tween/tween_state.h"

namespace Engine {

// The shortest loop. Shorter ones pass once in a frame, so that an endless one never spins.
static constexpr double ShortestLoop = 1e-4;
// Frames add up with small errors, which must not cost one more.
static constexpr double Tolerance = 1e-5;

namespace {

// `_places` is a deque because growing at its end does not move what it holds: the two lists, the
// handles and the sequences point into it.
class Runner {
 public:
  static Runner& Get() {
    static auto& runner = *new Runner;  // never freed: others may still hold a tween when the program ends
    return runner;
  }

  TweenState& Add() {
    if (_free.empty()) _free.push_back(&_places.emplace_back());
    auto& state = *_free.back();
    _free.pop_back();
    state.isAlive = true;
    _running.push_back(&state);
    return state;
  }

  /// Tweens that are made meanwhile start in the next frame.
  void Run() {
    auto& loop = FrameLoop::Get();
    double delta = loop.Delta(), unscaledDelta = loop.UnscaledDelta();
    // By index and with a count taken once, as callbacks may make `_running` grow. Nothing is
    // freed during the loop, so `state` stays valid even when its own callback kills it.
    for (std::size_t i = 0, count = _running.size(); i < count; ++i) {
      auto& state = *_running[i];
      if (i + 8 < count) __builtin_prefetch(_running[i + 8]);
      if (i + 4 < count) __builtin_prefetch(_running[i + 4]->motion.get());
      if (!state.isAlive || state.isMember || state.isPaused) continue;
      // A member that throws ends its whole sequence, as it is stepped from there.
      try {
        state.Step(state.isUnscaled ? unscaledDelta : delta);
      } catch (const std::exception& error) {
        LogError("a tween has failed and ends: {}", error.what());
        state.Kill();
      }
    }
    if (!std::exchange(hasChanged, false)) return;
    // Members belong to their sequence, which frees them: so they leave first.
    std::erase_if(_running, [](auto* state) { return state->isMember; });
    // Freeing a sequence resets its members, which then look like dead tweens. Were they still
    // listed, this pass would free them again, and one place would go to two tweens.
    std::erase_if(_running, [this](auto* state) { return !state->isAlive && (Free(*state), true); });
  }

  bool hasChanged = false;  // some have ended or joined a sequence

  template <class Do>
  void ForAll(Do apply) {
    // Tweens that a callback adds meanwhile are not visited. Each is tested when its turn comes,
    // as an earlier call may have killed it.
    for (std::size_t i = 0, count = _running.size(); i < count; ++i)
      if (_running[i]->isAlive && !_running[i]->isMember) apply(*_running[i]);
  }
  template <class Do>
  void ForTarget(const Referable& target, Do apply) {
    // The address alone is not enough: a new object may stand where the old one was.
    ForAll([&](auto& state) {
      if (state.target == &target && !state.IsTargetGone()) apply(state);
    });
  }

 private:
  Runner() {
    FrameLoop::Get().AddSystem(Phase::Tweens, [this] { Run(); });
  }

  // Resets the place but keeps `life`. If Kill raised it from 4 to 5, the next tween here has 5,
  // and a handle with 4 stays dead.
  void Free(TweenState& state) {
    for (auto& item : state.items)
      if (item.tween) Free(*item.tween);
    auto life = state.life;
    state = {};
    state.life = life;
    _free.push_back(&state);
  }

  std::deque<TweenState> _places;
  std::vector<TweenState*> _free, _running;
};

}  // namespace

Motion::~Motion() = default;

// How a tween runs

void TweenState::Call(std::function<void()> Rare::* callback) {
  if (!rare || !((*rare).*callback)) return;
  auto call = (*rare).*callback;  // it may set another one
  call();
}

float TweenState::Curved(float t) const {
  if (ease == Ease::Custom && rare && !rare->curve.IsEmpty()) return rare->curve.At(t);
  return Eased(ease, t, strength, period);
}

void TweenState::Step(double delta) {
  if (IsTargetGone()) return Kill();
  time += delta;
  if (time < delay - Tolerance) return;
  auto current = life;
  if (!hasBegun) Begin();
  if (life != current) return;

  if (loops == 1 && time - delay < duration - Tolerance && !isSequence) {  // nearly always
    motion->Apply(Curved(static_cast<float>((time - delay) / duration)));
    if (rare) Call(&Rare::onUpdate);
    return;
  }
  double to = std::max(time - delay, 0.), total = Total();
  // At the end it goes to exactly `total`, however far the frame ran over: with a total of 0.5, a
  // step to 0.512 applies 0.5.
  bool isOver = loops >= 0 && to >= total - Tolerance;
  Go(isOver ? total : to, 0, false);
  if (life != current) return;
  Call(&Rare::onUpdate);
  if (life == current && isOver) End();
}

// Paused before the callback: if that calls Restart, `isPaused` is false afterwards and the tween
// lives on. A kept one stays paused, which IsComplete looks for.
void TweenState::End() {
  auto current = life;
  isPaused = true;
  Call(&Rare::onComplete);
  if (life == current && !isKept && isPaused) Kill();
}

// Marked dead before anything else runs, so a callback that kills it again does nothing. Members
// go first, so their OnKill comes before that of the sequence.
void TweenState::Kill() {
  if (!isAlive) return;
  isAlive = false;
  ++life;
  Runner::Get().hasChanged = true;
  for (auto& item : items)
    if (item.tween) item.tween->Kill();
  // Without a target nobody knows whether what it moves is still there.
  if (hasBegun && motion && hasTarget && !IsTargetGone()) motion->Leave();
  if (!rare) return;
  if (rare->untilId) rare->until.Forget(rare->untilId);
  Call(&Rare::onKill);
}

// Restart leaves `hasBegun` set, so this runs once. OnStart comes before the start is read, and
// what it changes still counts.
void TweenState::Begin() {
  hasBegun = true;
  auto current = life;
  Call(&Rare::onStart);
  if (life != current || !motion || IsTargetGone()) return;
  // Distance 10 at a speed of 5 gives 2 seconds. Insert has done this for members; a second time
  // would give 10 / 2 = 5. The lower bound keeps a speed of 0 from dividing by zero.
  if (isSpeedBased && !isMember) duration = motion->Distance() / std::max(duration, 1e-9f);
  motion->Begin();
}

// `to` counts from the end of the delay, over all loops. `offset` is the shift that incremental
// sequences hand to their members, and `isSilent` holds back the callbacks of items. `isBefore`
// asks for the start, which a loop without length cannot tell from its end.
void TweenState::Go(double to, double offset, bool isSilent, bool isBefore) {
  int last = loops < 0 ? std::numeric_limits<int>::max() : std::max(loops, 1) - 1;
  if (duration < ShortestLoop) {
    if (loops < 0) BeginPass();
    loop = loops < 0 ? loop + 1 : isBefore ? 0 : last;
    return GoInLoop(isBefore ? 0.f : 1.f, offset, isSilent);
  }

  double passed = to / duration;
  // With loops of 2 seconds, 5 gives 2.5: halfway through loop 2. If there are 3 loops, 6 gives 3,
  // which is held at the end of loop 2 and does not start a fourth.
  int next = static_cast<int>(std::min(std::floor(passed + 1e-9), static_cast<double>(last)));
  if (isSequence && !isSilent) {
    // Each loop on the way plays to its end, for the sake of its callbacks.
    loop = std::max(loop, next - 100);
    // One step makes up 100 loops at the most: from loop 3 to 500 it goes on at 400.
    for (auto current = life; loop < next; ++loop) {
      GoInLoop(1, offset, false);
      if (life != current) return;
      // Puts the members back silently, last one first, so that of two which move the same value
      // the earlier has the last word. Yoyo turns round at the end instead, and Incremental goes
      // on from there.
      if (loopKind == LoopKind::Restart) PlayItems(0, false, offset, true);
      BeginPass();
    }
  }
  loop = next;
  GoInLoop(static_cast<float>(std::clamp(passed - next, 0., 1.)), offset, isSilent);
  if (isSilent && to <= 0) BeginPass();
}

// Callbacks may come again, and -1 marks a member as not reached. Yoyo keeps `at` and `now`, since
// its next pass sets out from where the members stand.
void TweenState::BeginPass() {
  for (auto& item : items) {
    item.isCalled = false;
    if (loopKind != LoopKind::Yoyo) item.at = -1;
  }
  if (loopKind != LoopKind::Yoyo) now = 0;
}

void TweenState::GoInLoop(float t, double offset, bool isSilent) {
  bool isBackwards = loopKind == LoopKind::Yoyo && loop % 2 == 1;
  // Turned round before the ease, so the way back retraces the way there.
  if (isBackwards) t = 1 - t;
  float progress = Curved(t);
  // Progress 0.25 in loop 2 applies 2.25. In a sequence the shift goes to the members, as its own
  // clock stays within its duration.
  double shift = offset + (loopKind == LoopKind::Incremental ? loop : 0);
  if (isSequence) {
    PlayItems(std::clamp(static_cast<double>(progress), 0., 1.) * duration, !isBackwards, shift, isSilent);
  } else if (motion && !IsTargetGone()) {
    motion->Apply(progress + static_cast<float>(shift));
  }
}

// `isForward` is the direction of the pass and decides when a callback is reached; the order of
// the items follows the way the time has moved.
void TweenState::PlayItems(double to, bool isForward, double offset, bool isSilent) {
  bool isAhead = to >= now;
  now = to;
  auto current = life;
  for (std::size_t i = 0; i < items.size() && life == current; ++i) {
    auto& item = items[isAhead ? i : items.size() - 1 - i];
    bool isBefore = to < item.start - Tolerance / 10;
    if (!item.tween) {
      bool isReached = isForward ? !isBefore : to <= item.start + Tolerance / 10;
      if (isSilent || !isReached || std::exchange(item.isCalled, true)) continue;
      // Copied, as the callback may add items to this sequence and so move the one that is being
      // called.
      auto call = item.callback;
      call();
      continue;
    }
    auto& member = *item.tween;
    double at = std::max(to - item.start, 0.);
    // Held at exactly `length` for the == below. With start 1 and length 0.5, time 1.2 gives 0.2
    // and 1.6 gives 0.5, the end. At 1.7 it is still 0.5 and is passed over, so OnComplete comes
    // once and others may move the value.
    if (at > item.length - Tolerance / 10) at = item.length;
    if (isBefore && item.at < 0) continue;
    if (at == item.at && !isBefore && offset == 0) continue;
    bool isEnd = at == item.length && !isBefore && item.at < item.length;
    item.at = isBefore ? -1 : at;
    // Still in its delay: beginning now would read the start too early.
    if (at < member.delay - Tolerance && !member.hasBegun) continue;
    if (!member.hasBegun) member.Begin();
    if (life != current) return;
    member.Go(std::max(at - member.delay, 0.), offset, isSilent, isBefore);
    if (life != current || isSilent) continue;
    member.Call(&Rare::onUpdate);
    // The member stays alive until its sequence is killed, since another loop or Restart may need
    // it.
    if (isEnd && life == current) member.Call(&Rare::onComplete);
  }
}

// Handles

Tween::Tween(TweenState& state) : _state(&state), _life(state.life) {}

TweenState* Tween::Alive() const {
  return _state && _state->life == _life && _state->isAlive ? _state : nullptr;
}

static bool IsAtEnd(const TweenState& state) {
  return state.hasBegun && state.loops >= 0 && state.time >= state.Length() - Tolerance;
}

bool Tween::IsAlive() const {
  return Alive() != nullptr;
}
bool Tween::IsPlaying() const {
  auto* state = Alive();
  return state && !state->isPaused;
}
bool Tween::IsComplete() const {
  auto* state = Alive();
  return state && state->isPaused && IsAtEnd(*state);
}

Tween& Tween::SetEase(Ease ease, float strength, float period) {
  if (auto* state = Alive()) state->ease = ease, state->strength = strength, state->period = period;
  return *this;
}
Tween& Tween::SetEase(const Curve& curve) {
  if (auto* state = Alive()) state->ease = Ease::Custom, state->Rarely().curve = curve;
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  auto* state = Alive();
  if (state && !state->hasBegun && !state->isMember) state->delay = std::max(seconds, 0.f);
  return *this;
}
Tween& Tween::SetLoops(int count, LoopKind kind) {
  auto* state = Alive();
  if (state && !state->isMember) state->loops = count < 0 ? -1 : std::max(count, 1), state->loopKind = kind;
  return *this;
}
Tween& Tween::SetSpeedBased() {
  auto* state = Alive();
  if (state && state->motion) state->isSpeedBased = true;
  return *this;
}
Tween& Tween::SetUnscaled() {
  if (auto* state = Alive()) state->isUnscaled = true;
  return *this;
}
Tween& Tween::Keep() {
  if (auto* state = Alive()) state->isKept = true;
  return *this;
}
Tween& Tween::SetTarget(const Referable& target) {
  if (auto* state = Alive())
    state->target = &target, state->targetLife = target.Life(), state->hasTarget = true;
  return *this;
}
Tween& Tween::Until(const CancellationToken& token) {
  if (token.IsCancelled()) return Kill(), *this;
  auto* state = Alive();
  if (!state) return *this;
  auto& rare = state->Rarely();
  // One token at a time: the former must no longer kill it.
  if (rare.untilId) rare.until.Forget(rare.untilId);
  rare.until = token;
  rare.untilId = token.OnCancel([tween = *this]() mutable { tween.Kill(); });
  return *this;
}

// Call runs a copy, so a callback that is added while the chain runs is first heard the next time.
static void Add(std::function<void()>& all, std::function<void()> callback) {
  if (all) {
    all = [first = std::move(all), second = std::move(callback)] { first(), second(); };
  } else {
    all = std::move(callback);
  }
}

Tween& Tween::OnStart(std::function<void()> callback) {
  if (auto* state = Alive()) Add(state->Rarely().onStart, std::move(callback));
  return *this;
}
Tween& Tween::OnUpdate(std::function<void()> callback) {
  if (auto* state = Alive()) Add(state->Rarely().onUpdate, std::move(callback));
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> callback) {
  if (auto* state = Alive()) Add(state->Rarely().onComplete, std::move(callback));
  return *this;
}
Tween& Tween::OnKill(std::function<void()> callback) {
  if (auto* state = Alive()) Add(state->Rarely().onKill, std::move(callback));
  return *this;
}

void Tween::Kill() {
  auto* state = Alive();
  if (state && !state->isMember) state->Kill();
}
void Tween::Complete() {
  auto* state = Alive();
  if (!state || state->isMember || IsComplete()) return;
  if (state->loops < 0) return state->Kill();
  state->isPaused = false;
  // Not begun, at speed 2 over 10 units, it counts as 2 seconds long, so this goes to 3. Begin
  // then makes the duration 5, and the second step reaches the end.
  state->Step(std::max(state->Length() - state->time, 0.) + 1);  // a speed becomes a duration only there
  if (Alive() && !state->isPaused) state->Step(state->Length());
}
void Tween::Pause() {
  if (auto* state = Alive()) state->isPaused = true;
}
void Tween::Play() {
  auto* state = Alive();
  // At the end another step would call OnComplete again.
  if (state && !IsAtEnd(*state)) state->isPaused = false;
}
void Tween::Restart() {
  auto* state = Alive();
  if (!state || state->isMember) return;
  // Back at once and without callbacks. The start is not read again, and OnStart does not come
  // again.
  if (state->hasBegun) {
    state->Go(0, 0, true, true);
  }
  state->time = 0;
  state->isPaused = false;
}
void Tween::EndAfterLoop(bool ends) {
  auto* state = Alive();
  if (!state) return;
  // SetLoops never stores 0, so 0 here means that nothing is put aside. In loop 2, counted from 0,
  // `loops` becomes 3.
  if (ends && !state->loopsBefore) {
    state->loopsBefore = state->loops;
    state->loops = state->loop + 1;
  } else if (!ends && state->loopsBefore) {
    state->loops = std::exchange(state->loopsBefore, 0);
  }
}

float Tween::Duration() const {
  auto* state = Alive();
  return state ? state->duration : 0;
}

// Takes the handle by value: the coroutine keeps its own copy, so the Tween it was asked of may be
// gone while it waits.
static Task<> WaitForEndOf(Tween tween, CancellationToken token) {
  auto hasEnded = [&] { return !tween.IsAlive() || tween.IsComplete(); };
  if (!hasEnded()) co_await WaitUntil(hasEnded, token);
}
Task<> Tween::WaitForEnd(CancellationToken token) const {
  return WaitForEndOf(*this, std::move(token));
}

OwnedTween::OwnedTween(const CancellationToken& owner) : _owner(owner) {
  // Holds `this`, so the destructor must forget it.
  _ownerId = owner.OnCancel([this] { Kill(); });
}
OwnedTween::~OwnedTween() {
  _owner.Forget(_ownerId);
  Kill();
}
OwnedTween& OwnedTween::operator=(const Tween& tween) {
  if (tween == *this) return *this;
  // The new tween is in place before the last one is killed, so an OnKill callback already finds
  // it here.
  auto last = std::exchange(static_cast<Tween&>(*this), tween);
  last.Kill();
  if (_owner.IsCancelled()) Kill();
  return *this;
}

Tween NewTween(std::unique_ptr<Motion> motion, float seconds) {
  auto& state = Runner::Get().Add();
  state.motion = std::move(motion);
  state.duration = std::max(seconds, 0.f);
  return Tween(state);
}
Tween NewTween(std::unique_ptr<Motion> motion, float seconds, const Referable& target) {
  return NewTween(std::move(motion), seconds).SetTarget(target);
}

// Sequences

Sequence Sequence::New() {
  auto& state = Runner::Get().Add();
  state.isSequence = true;
  // Unset would mean OutQuad and bend the times of the members.
  state.ease = Ease::Linear;
  return Sequence(state);
}

/// Sorted by time; members that begin together keep the order in which they were added.
static void AddItem(TweenState& sequence, SequenceItem item) {
  sequence.duration = std::max(sequence.duration, static_cast<float>(item.start + item.length));
  auto place = std::ranges::upper_bound(sequence.items, item.start, {}, &SequenceItem::start);
  sequence.items.insert(place, std::move(item));
}

// From here on the sequence tells the tween its time. One that is already a member is refused, as
// a place must not be played or freed twice.
Sequence& Sequence::Insert(float time, Tween tween) {
  auto *state = Alive(), *member = tween.Alive();
  if (!state || !member || member->isMember || member == state) return *this;
  member->isMember = true;
  Runner::Get().hasChanged = true;
  member->time = 0;
  member->isPaused = false;
  if (member->loops < 0) member->loops = 1;
  // The length is needed now, so the distance is measured from where things stand at this moment.
  if (member->isSpeedBased && member->motion)
    member->duration = member->motion->Distance() / std::max(member->duration, 1e-9f);
  state->lastStart = time;
  AddItem(*state, {.start = time, .length = member->Length(), .tween = member});
  return *this;
}
// `lastStart` stays as it is, so Join still means the last tween and not the callback.
Sequence& Sequence::Insert(float time, std::function<void()> callback) {
  if (auto* state = Alive()) AddItem(*state, {.start = time, .callback = std::move(callback)});
  return *this;
}
Sequence& Sequence::Append(Tween tween) {
  return Insert(Duration(), tween);
}
Sequence& Sequence::Append(std::function<void()> callback) {
  return Insert(Duration(), std::move(callback));
}
Sequence& Sequence::Join(Tween tween) {
  auto* state = Alive();
  return state ? Insert(static_cast<float>(state->lastStart), tween) : *this;
}
Sequence& Sequence::AppendInterval(float seconds) {
  // After 1 second of tweens, an interval of 0.5 puts `lastStart` at 1 and the end at 1.5: Join
  // runs during the pause, Append after it.
  if (auto* state = Alive()) state->lastStart = state->duration, state->duration += std::max(seconds, 0.f);
  return *this;
}
Sequence& Sequence::PrependInterval(float seconds) {
  auto* state = Alive();
  if (!state || seconds <= 0) return *this;
  for (auto& item : state->items) item.start += seconds;
  state->lastStart += seconds;
  state->duration += seconds;
  return *this;
}
Sequence& Sequence::Prepend(Tween tween) {
  auto* member = tween.Alive();
  if (!Alive() || !member || member->isMember) return *this;
  // The others must make room by the real length, so this comes ahead of Insert. Clearing the flag
  // keeps Insert from dividing again.
  if (member->isSpeedBased && member->motion) {
    member->duration = member->motion->Distance() / std::max(member->duration, 1e-9f);
    member->isSpeedBased = false;
  }
  return PrependInterval(static_cast<float>(member->Length())).Insert(0, tween);
}

// By target

void KillTweens(const Referable& target, bool completes) {
  Runner::Get().ForTarget(target, [=](auto& state) {
    auto tween = Tween(state);
    completes ? tween.Complete() : tween.Kill();
    // Complete leaves a kept tween alive, and one that its callback has restarted.
    tween.Kill();
  });
}
void KillAllTweens() {
  Runner::Get().ForAll([](auto& state) { state.Kill(); });
}

}  // namespace Engine
