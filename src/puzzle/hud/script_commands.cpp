#include <random>

#include "engine/script/script.h"
#include "puzzle/flow/script_touch.h"
#include "puzzle/hud/hints.h"
#include "puzzle/hud/hud.h"

// What scripts see above a level.

namespace Vadirivu::VodavaVozazu {

using Engine::Script::Fact, Engine::Script::Failure, Engine::Script::WaitFor;

/// Whether a band pulses, and whether that one can really be let go.
static const Fact hint("hint", [] {
  for (auto& rubber : Board().rubbers)
    if (rubber->animator->goodAttention->IsPlaying()) return Hints::CanHint(*rubber) ? "right" : "wrong";
  return "none";
});

/// Follows only hints. Where the shown band needs no certain pin, any will do.
static Task<> Heed(Engine::Script::Words words) {
  std::mt19937 random(static_cast<unsigned>(Engine::Script::ToNumber(words[0])));
  co_await WaitFor([] { return LevelExtensions::HasActiveRubbers(Board()); }, 20, "no level is being played");
  int lost = 0;  // to holes, wrong baskets and gates: those that travel take whom they meet
  bool canForesee = std::ranges::none_of(Board().zones, [](auto& zone) { return zone->mover->IsActive(); }) &&
                    std::ranges::none_of(Board().gates, [](auto& gate) { return gate->mover->IsActive(); });
  CancellationSource watched;
  for (auto& rubber : Board().rubbers)
    rubber->provider->Collected.Subscribe(watched.Token(),
                                          [&](auto, int count, const auto&) { lost += count < 1; });
  while (LevelExtensions::HasActiveRubbers(Board())) {
    Hints::Advice advice;  // a lock may just be opening
    co_await WaitFor([&] { return static_cast<bool>((advice = Hints::Find(Board())).band); }, 3,
                     "there is no hint");
    if (advice.drag) {
      co_await DragAlong(advice.drag->from, advice.drag->to);
      continue;
    }
    auto points = advice.band->path->ToActivePoints();
    std::erase_if(points, [&](auto* point) { return !Hints::CanHint(*advice.band, *point); });
    Ref point = advice.needsPin ? *advice.point : *points[random() % points.size()];
    auto& input = *Pin::FindConnector(LevelExtensions::FindPin(Board(), *point), *point).input;
    auto place = FindOnScreen(point->Position());
    if (place && input.IsActive()) {
      co_await Engine::Script::Tap(*place);
    } else {  // a player would look for it, or end his lesson
      point->Collapse();
    }
    for (int i = 0; i < 10; ++i) co_await NextFrame();
    co_await WaitFor([] { return !LevelExtensions::IsAnyOnItsWay(Board()); }, 10, "a band never rests");
    if (LevelExtensions::AnyFail(Board())) throw Failure("the hint leads into a catch");
    if (lost && canForesee) throw Failure("the hint gives a band away");
  }
  co_await WaitFor([] { return !LevelExtensions::HasStandingTargets(Board()); }, 3,
                   "the hint gives a target away");
}
static const Engine::Script::Command heed("heed",
                                          "SEED: lets go what hints show, and fails where they lead astray",
                                          Heed);

static const Fact bandBar("bandBar", [] {
  auto& bar = *Hud().RubbersCounterProgressBar;
  return fmt::format("{:.0f}/{:.0f}", bar.Value() * bar.Multiplier(), bar.Multiplier());
});
static const Fact rankBar("rankBar", [] {
  auto& bar = *Hud().RankProgress;
  return bar.IsVisible() ? fmt::format("{:.0f}%", 100 * bar.Fill()) : "none";
});
static const Fact praise("praise", [] {
  return std::to_string(Hud().TextAnnouncer->Object().All<AnnouncerText>().size());
});

}  // namespace Vadirivu::VodavaVozazu
