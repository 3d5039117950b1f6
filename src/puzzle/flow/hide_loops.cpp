/*
 * Clears the pins and everything else off a finished board, in one of three interchangeable ways,
 * and unloads the level in a loop of its own. Two of the ways share a sequence that starts with
 * the pins, lets the bands finish and then hides the rest; they differ in how a pin goes and
 * whether it is waited for. The third switches everything off without waiting. All of them work on
 * the current Board and choose what to hide through the same base class.
 */
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"

// The board is cleared: what stands on it goes away, then the level is taken down.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

namespace GameplayHide {

class ProcessorBase : public Loop {
 protected:
  static void HideWays(Pin::IProcessor& pin) {
    pin.pathMover->Hide();
    pin.dragPath->Hide();
  }
  /// Besides pins and bands.
  bool HasOthers() const {
    // Counts collectables that have already been collected too, so a level that had some still
    // takes the longer route in Run.
    auto& level = Board();
    return !level.collectables.empty() || !level.zones.empty() || !level.gates.empty() ||
           LevelExtensions::HasMovingHittableTargets(level);
  }
  // The callers say how to hide, this says what: collected items are left out, and a target only
  // has its road hidden while its path is active.
  template <class Hide, class HideRoad>
  void HideOthers(Hide hide, HideRoad hideRoad) const {
    auto& level = Board();
    for (auto& collectable : level.collectables)
      if (!collectable->IsCollected()) hide(*collectable->animator->main);
    for (auto& zone : level.zones) hide(*zone->animator->main);
    for (auto& gate : level.gates) hide(*gate->animator->main);
    for (auto& target : level.hittableTargets)
      if (target->path->IsActive()) hideRoad(*target->animator->roadHide);
  }
};

/// Pins go first. Zones and the like wait until every band has found its way.
class AnimatedProcessorBase : public ProcessorBase {
 protected:
  virtual Task<> HidePin(Pin::IProcessor& pin, CancellationToken token) = 0;
  // Matters only on a board without other things. If false, Run doesn't wait for the pins' own
  // tasks there; with other things it waits for them in any case.
  virtual bool AwaitsPins() const { return false; }

  Task<> Run(AsyncTokenEXT t) override {
    std::vector<Task<>> tasks;
    for (auto& pin : Board().pins) {
      tasks.push_back(HidePin(*pin, t));
      HideWays(*pin);
    }
    if (HasOthers()) {
      co_await WaitUntil([] { return LevelExtensions::AllRubbersCollected(Board()); }, t);
      co_await Delay(0.7f, t);
      // These join the pins' tasks in the same list, so the WhenAll below waits for both.
      HideOthers([&](auto& main) { tasks.push_back(AsyncHideInLoop(main, t)); },
                 [&](auto& road) { tasks.push_back(AsyncPlay(road, t)); });
      co_await WhenAll(std::move(tasks));
    } else if (AwaitsPins()) {
      co_await WhenAll(std::move(tasks));
    }
    // Reached from every branch: the loop doesn't end while a band is still animated.
    co_await WaitUntil([] { return !LevelExtensions::HasActiveAnimatedRubbers(Board()); }, t);
  }
};

/// All pins together.
namespace V0 {

class Processor final : public AnimatedProcessorBase {
  Task<> HidePin(Pin::IProcessor& pin, CancellationToken token) override {
    return AsyncHideInLoop(*pin.animator->main, token);
  }
};

static const NamedComponent<Processor> loop("Puzzle.Hide.V0");

}  // namespace V0

/// One pin after the other, each by its own animation, if it has one.
namespace V1 {

struct Settings {
  ID animatorId;
  // Each pin draws its own pause from this range, so pins that draw 0.1 and 0.3 start 0.2 apart.
  Vector2 pinHideDelayRange{0, 0.35f};
  FIELDS(animatorId, pinHideDelayRange)
};

class Processor final : public AnimatedProcessorBase {
  bool AwaitsPins() const override { return true; }

  Task<> HidePin(Pin::IProcessor& pin, CancellationToken token) override {
    // Pins without connectors must not get to PlayPin, which takes the first connector without
    // checking.
    if (SharedData::IsFirstLoop || pin.Connectors().empty())
      return AsyncHideInLoop(*pin.animator->main, token);
    return PlayPin(pin, token);
  }
  Task<> PlayPin(Pin::IProcessor& pin, CancellationToken token) {
    auto& range = settings->pinHideDelayRange;
    co_await Delay(Random::Get().Float(range.x, range.y), token);
    pin.animator->lock->Hide();
    // The lock has to be gone before the pin's own animation begins.
    co_await WaitWhilePlaying(*pin.animator->lock, token);
    if (Ref animator = pin.animator->GetStandard(settings->animatorId)) {
      co_await AsyncPlay(*animator, pin.Connectors()[0]->GetID(), token);
    } else {
      // A pin that lacks the animation named in the settings is hidden in the plain way.
      co_await AsyncHideInLoop(*pin.animator->main, token);
    }
  }

  Asset<Settings> settings;
  FIELDS(settings)
};

static const NamedComponent<Processor> loop("Puzzle.Hide.V1");

}  // namespace V1

/// Everything at once.
namespace V2 {

// Nothing is awaited, not even the bands, so the loop is through in one go. HasOthers isn't asked,
// as HideOthers does nothing with empty lists.
class Processor final : public ProcessorBase {
  Task<> Run(AsyncTokenEXT) override {
    Board().zipItem->SetActive(false);
    for (auto& pin : Board().pins) {
      pin->animator->main->HideImmediately();
      HideWays(*pin);
    }
    HideOthers([](auto& main) { main.HideImmediately(); }, [](auto& road) { road.PlayImmediately(); });
    co_return;
  }
};

static const NamedComponent<Processor> loop("Puzzle.Hide.V2");

}  // namespace V2

}  // namespace GameplayHide

class GameplayUnload final : public Loop {
  // Ends only when the loader has finished unloading.
  Task<> Run(AsyncTokenEXT t) override { co_await AsyncUnloadInLoop(*Puzzle().gameplay->loader, t); }
};

static const NamedComponent<GameplayUnload> gameplayUnload("Puzzle.Unload");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
