#include "engine/platform/script.h"

#include "band_challenge/game/game.h"
#include "band_challenge/visit/request.h"
#include "puzzle/level/game.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/preset.h"

// How scripts come to a thing, without the levels before it.

namespace Vadirivu::RubberChallenge::Visit {

/// Ready when a visit of its kind is asked for: `{ "BandChallenge.Requested": { "visit": "hand" } }`.
class Requested final : public ModuleProcessorBase<Sprocklet::Game::Preset::IProcessor> {
  bool IsReady() override { return requested == visit; }
  void Complete(LoopResult) override { requested.clear(); }
  std::string visit;
  FIELDS(visit)
};
static const NamedComponent<Requested> preset("BandChallenge.Requested");

namespace {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::WaitFor,
    Engine::Script::Words;

IAsyncLoop& PlayLoop() {
  static const ID play("PlayLevel");
  auto* loop = VodavaVozazu::Puzzle().loops.Find(play);
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}

Task<> Visit(Words words) {
  if (words[0] != "hand" && words[0] != "default" && words[0] != "linear")
    throw Failure("a visit is by hand, or to the default or the linear board");
  co_await WaitFor([] { return PlayLoop().IsActive(); }, 20, "no level is being played");
  co_await Delay(0.5f);  // a level that fails at once counts as broken
  if (words.size() > 1) Challenge().info->AddRubbers(static_cast<int>(Engine::Script::ToNumber(words[1])));
  requested = words[0];
  PlayLoop().Fail();
  co_await WaitFor([] { return std::string_view(phase) != "none"; }, 10, "the visit doesn't begin");
}
const Command visit("visit", "KIND [BANDS]: so many more bands, and then a visit: hand, default or linear", Visit);

Info::IProcessor& Progress() {
  return *Challenge().info;
}
const Fact phaseFact("visit", [] { return std::string(phase); });
const Fact onItem("onItem", [] { return std::to_string(Progress().ItemAbsoluteProgress); });
const Fact need("need", [] { return std::to_string(Progress().ItemCapacity); });
const Fact missing("missing", [] { return std::to_string(Progress().Conditions.GetAllRubbersCount()); });
const Fact carried("carried", [] { return std::to_string(Progress().StackCount.Value()); });
const Fact turns("turns", [] { return std::to_string(Progress().TurnsCount); });
const Fact burst("burst", [] { return std::to_string(Progress().CrushedItemsCount); });
const Fact hammers("hammers", [] {
  auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
  return std::to_string(saver.Deserialize<int>(SaverKeys::IdlerHammers) +
                        saver.Deserialize<int>(SaverKeys::IdlerRewardScreenHammers));
});

}  // namespace

}  // namespace Vadirivu::RubberChallenge::Visit
