#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"

// A few boards have a thing under their bands. Its zips open only when the bands are gone.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

class UnblockZipItem final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& level = Board();
    co_await WaitUntil([&] { return !LevelExtensions::HasActiveRubbers(level); }, t);
    for (auto& zip : level.zipItem->zips) zip->Unblock();
  }
};
static const NamedComponent<UnblockZipItem> unblockZipItem("Puzzle.UnblockZips");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
