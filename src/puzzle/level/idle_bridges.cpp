/*
 * Three bridges that start animations on a quiet board: a single tremble after loading, repeated
 * trembles, and swaying pins. The last two share a base that notes the time of the last change and
 * passes the seconds since then to OnIdle in each frame. Loading a level starts their
 * subscriptions and timers, and unloading it or deactivating the bridge ends them through the
 * token of _level.
 */
#include "engine/input/input.h"
#include "puzzle/level/gameplay.h"
#include "services/variants/ab_splitter.h"

// Small movements on a board on which nothing happens.

namespace Vadirivu::VodavaVozazu::Gameplay::Bridge {

/// Makes some bands tremble.
struct Wobble {
  int minCount = 1, maxCount = 3;
  float PathLength = 0, Tension = 20, Frequency = 10;
  FIELDS(minCount, maxCount, PathLength, Tension, Frequency)

  void Play(const Level::IProcessor& level) const {
    // Shuffles a copy, so the level keeps its own order; the first entries are then a random
    // choice without repeats.
    auto bands = level.rubbers;
    Random::Get().Shuffle(bands);
    auto count = static_cast<std::size_t>(Random::Get().Int(minCount, maxCount + 1));
    // The count drawn may be larger than what is left: with 3 drawn and two bands on the board,
    // both tremble and the loop ends.
    for (std::size_t i = 0; i < std::min(count, bands.size()); ++i)
      bands[i]->animator->vibration->Play({}, PathLength, Tension, Frequency);
  }
};

/// Once, when a level has just appeared.
namespace RubberVibration {
class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }
  void OnActivate() override {
    auto& loader = *Data().gameplay.loader;
    loader.Loaded.Subscribe(ActivatableToken(), [this](int) {
      // A fresh token for each level, so that a delay left over from the one before can't play on
      // this board.
      _level.Restart();
      PlayLater(_level.Token()).Forget();
    });
    loader.Unloaded.Subscribe(ActivatableToken(), [this] { _level.Cancel(); });
  }
  void OnDeactivate() override { _level.Cancel(); }
  Task<> PlayLater(CancellationToken token) {
    co_await Vadirivu::Delay(delay, token);
    wobble->Play(*Data().gameplay.level);
  }

  float delay = 0.5f;
  Asset<Wobble> wobble;
  FIELDS(delay, wobble)
  CancellationSource _level{Token()};
};
static const NamedComponent<Processor> bridge("Puzzle.Bridge.RubberVibration");
}  // namespace RubberVibration

/// Counts the time since anything has moved on the board.
class IdlerBase : public ActivatableProcessorBase<IProcessor> {
 protected:
  virtual void OnBegin() {}
  virtual void OnIdle(float seconds) = 0;  // in each frame
  virtual void OnChanged() {}

  double Now() const { return Engine::FrameLoop::Get().Now(); }
  // Sets the idle time back to zero. The clock is set before OnChanged, so an override already
  // sees the new state.
  void Wake() {
    _changed = Now();
    OnChanged();
  }

 private:
  bool GetBaseActiveState() const final { return true; }
  void OnActivate() final {
    auto& loader = *Data().gameplay.loader;
    loader.Loaded.Subscribe(ActivatableToken(), [this](int) { Begin(); });
    loader.Unloaded.Subscribe(ActivatableToken(), [this] { End(); });
  }
  void OnDeactivate() final { End(); }

  void Begin() {
    _level.Restart();
    _changed = Now();
    OnBegin();
    auto onChanged = [this] { Wake(); };
    // Subscribes to the points that the paths have at loading. The token of _level ends these
    // subscriptions with the level, so a band used again in the next one doesn't report twice.
    for (auto& band : Data().gameplay.level->rubbers)
      for (auto& point : band->path->Points()) {
        point->Changed.Subscribe(_level.Token(), onChanged);
        point->Collapsed.Subscribe(_level.Token(), onChanged);
      }
    // Late in the frame, so that a change made by the updates before it has already set the clock
    // back when OnIdle reads it.
    RunTick(Phase::PostLateUpdate);
  }
  void End() {
    _level.Cancel();
    StopTick();
  }
  void OnTick(float) final { OnIdle(static_cast<float>(Now() - _changed)); }

  double _changed = 0;
  CancellationSource _level{Token()};
};

/// Every now and then some bands tremble.
namespace RubberIdler {
class Processor final : public IdlerBase {
  void OnBegin() override { _next = Now() + Random::Get().Float(period.x, period.y); }
  void OnIdle(float seconds) override {
    // Both times must have passed. Loaded at second 0 with 5 drawn and the last change at 3, the
    // bands tremble just after 7, since the delay of 4 counts from the change. The validator is
    // asked last, and only if it has a key.
    if (seconds <= delay || Now() <= _next || (!AB.abKey.empty() && !AB.Validate())) return;
    // Draws the next time from now on, so trembles that were missed during play aren't made up
    // for.
    OnBegin();
    wobble->Play(*Data().gameplay.level);
  }

  float delay = 4;       // without a change
  Vector2 period{3, 6};  // from one time to the next
  ABValidator AB;        // for some players only
  Asset<Wobble> wobble;
  FIELDS(delay, period, AB, wobble)
  double _next = 0;
};
static const NamedComponent<Processor> bridge("Puzzle.Bridge.RubberIdler");
}  // namespace RubberIdler

/// Pins that still hold a band sway until something changes.
namespace PinIdler {
class Processor final : public IdlerBase {
  void OnBegin() override { _isPlaying = false; }
  void OnIdle(float seconds) override {
    // While a finger is down, each frame counts as a change: the swaying stops and the delay
    // starts again once it is lifted.
    if (restsWhenTouched && Engine::Input::Get().IsAnyBusy()) return Wake();
    // The exchange runs only after the delay has passed. The first such frame finds false and
    // starts the pins; later ones find true and leave, so the animation isn't started again in
    // each frame.
    if (seconds <= activateDelay || std::exchange(_isPlaying, true)) return;
    for (auto& pin : Data().gameplay.level->pins)
      if (Pin::AnyActiveConnectedRubber(*pin)) pin->animator->idle->Play();
  }
  void OnChanged() override {
    // Changes come often while a band moves; only the first one after the swaying began has
    // anything to stop.
    if (!std::exchange(_isPlaying, false)) return;
    // Goes to all pins, also to those that never started, since a pin may have lost its last band
    // since then.
    for (auto& pin : Data().gameplay.level->pins) pin->animator->idle->Stop();
  }

  float activateDelay = 8;
  bool restsWhenTouched = false;  // wherever that is
  FIELDS(activateDelay, restsWhenTouched)
  bool _isPlaying = false;
};
static const NamedComponent<Processor> bridge("Puzzle.Bridge.PinIdler");
}  // namespace PinIdler

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Bridge
