/*
 * Lets scripts open zips by dragging their sliders, not by changing the puzzle's state. The level
 * player picks the first closed zip with nothing in its way, the pull command takes one by its
 * number, and both go through Pull, which waits until the zips can be touched. Whether a level is
 * played or won is read anew from the loop and the container, so nothing is kept here between
 * moves.
 */
#include "engine/script/script.h"
#include "puzzle/zips/script_pull.h"
#include "shell/level_player.h"
#include "zip/game.h"

// How scripts play zips: with a finger, as a player does.

namespace Vadirivu::ZipPuzzle {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::ToNumber,
    Engine::Script::WaitFor, Engine::Script::Words;

namespace {

const ZipContainer& Table() {
  return *ZipGame().container;
}
IAsyncLoop& PlayLoop() {
  auto* loop = ZipGame().loops.Find(ID("PlayZips"));
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}

// A zip is open at 1, so 1.05 drags a little past the end.
Task<> Pull(Ref<Zip::ZipLock> zip, float to = 1.05f) {
  co_await WaitFor([] { return ZipGame().input->IsActive(); }, 10, "the zips can't be touched");
  co_await PullSlider(zip, to);
}

class ZipPlayer final : public Sprocklet::LevelPlayer {
 public:
  // The loop may still run when the last zip is open, but then there is nothing to move.
  bool IsPlaying() const override { return PlayLoop().IsActive() && Table().HasLockedZips(); }
  bool IsWon() const override { return !Table().HasLockedZips(); }
  Task<> Move() override {
    for (auto& zip : Table().Zips())
      if (!zip->IsUnlocked() && zip->BlockPoint() >= 1) return Pull(zip);
    throw Failure("no zip can be opened");
  }
  void Restart() override { PlayLoop().Fail(); }
};
const ZipPlayer player;

Task<> PullZip(Words words) {
  co_await WaitFor([] { return player.IsPlaying(); }, 20, "no zips are being played");
  auto zips = Table().Zips();
  auto number = static_cast<std::size_t>(ToNumber(words[0]));
  // Numbers start at 0: of three zips, 3 is refused.
  if (number >= zips.size()) throw Failure("there are only " + std::to_string(zips.size()) + " zips");
  co_await Pull(zips[number], words.size() > 1 ? ToNumber(words[1]) : 1.05f);
}
const Command pull("pull", "ZIP [TO]: drags the slider of a zip, from 0 on, to its end or a part of its way",
                   PullZip);

const Fact zips("zips", [] {  // that are not open yet
  return std::to_string(std::ranges::count_if(Table().Zips(), [](auto& zip) { return !zip->IsUnlocked(); }));
});

}  // namespace

}  // namespace Vadirivu::ZipPuzzle
