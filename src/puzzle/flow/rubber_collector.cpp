/*
 * Starts one waiting task for each band that has active points when Run begins, and ends once all
 * of them have finished.
 */
#include "puzzle/level/game.h"

/// Collects every band that flies off the board, unless a zone has taken it before.
namespace Vadirivu::RubberChallenge::Game::AsyncLoop::RubberCollector::V0 {

using VodavaVozazu::Rubber::CollectID;
namespace Rubber = VodavaVozazu::Rubber;

class Processor final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    std::vector<Task<>> waits;
    for (auto& rubber : VodavaVozazu::Board().rubbers)
      if (rubber->HasActivePoints()) waits.push_back(WaitCollect(rubber, t));
    co_await WhenAll(std::move(waits));
  }

  // Takes the band and token by value: the coroutine goes on after the call, when references to
  // its arguments might no longer hold.
  Task<> WaitCollect(Ref<Rubber::IProcessor> rubber, CancellationToken token) {
    co_await Rubber::WaitForFlight(rubber, token);
    rubber->provider->Collect(collectId, 1);
  }

  CollectID collectId = CollectID::None;
  FIELDS(collectId)
};

static const NamedComponent<Processor> loop("RubberChallenge.CollectRubbers");

}  // namespace Vadirivu::RubberChallenge::Game::AsyncLoop::RubberCollector::V0
