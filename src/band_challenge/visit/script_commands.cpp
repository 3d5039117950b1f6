/*
 * Lets scripts bring up a visit, get through it with touches and read its numbers. The `visit`
 * command puts the wanted flags into `requested` and fails the running level, whereupon the preset
 * below reports itself ready. From then on the code steers by `phase`, which the visit sets as it
 * goes: commands and the player look at it, act, and look again after a wait, because the visit
 * may have moved on meanwhile. Touches go through the same input as a finger's, so they must last
 * some frames to be seen.
 */
#include "band_challenge/blocks/board.h"
#include "band_challenge/game/game.h"
#include "band_challenge/screens/screens.h"
#include "band_challenge/visit/request.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/script/script.h"
#include "puzzle/level/game.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shell/level_player.h"
#include "shell/preset.h"

// How scripts get to a thing, without playing the levels before it.

namespace Vadirivu::RubberChallenge::Visit {

// The request stays set until the loop completes, because VisitBase::Run still reads it to skip
// the checks that hold for an ordinary visit.
class Requested final : public ModuleProcessorBase<Sprocklet::Game::Preset::IProcessor> {
  bool IsReady() override { return requested.has_value(); }
  void Complete(LoopResult) override { requested.reset(); }
};
static const NamedComponent<Requested> preset("BandChallenge.Requested");

namespace {

using Engine::FindLive, Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure,
    Engine::Script::WaitFor, Engine::Script::Words;

Info::IProcessor& Progress() {
  return *Challenge().info;
}
IAsyncLoop& PlayLoop() {
  static const ID play("PlayLevel");
  auto* loop = VodavaVozazu::Puzzle().loops.Find(play);
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}
IAsyncLoop& VisitLoop() {
  static const ID visit("BandChallenge");
  auto* loop = Challenge().loops.Find(visit);
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}

// Compares the text, not the address: `phase` is a plain pointer, and the string_view on the other
// side makes this a comparison of characters.
bool IsIn(std::string_view part) {
  return phase == part;
}

// Press and release are two frames apart, so that they don't fall into the same frame. The centre
// is in units of the canvas and has to be turned into a place on the screen first.
Task<> Tap(const Engine::Rectangle& button) {
  auto place = Engine::Canvas::Of(button.Object()).ToScreen(button.Center());
  Engine::Input::Get().Press(0, place);
  co_await NextFrame();
  co_await NextFrame();
  Engine::Input::Get().Release(0);
}

// Scrolls back to the selector's home and takes what lies there. Its waits also end when the phase
// is no longer "scroll", so a visit that goes on by itself isn't reported as a failure.
Task<> TakeNextItem() {
  auto& shown = FindLive<RubberChallengeScroll>();
  auto button = shown.GetBtn;
  // Somebody may have turned to another thing, or is just getting one for a film.
  co_await WaitFor([&] { return shown.Arrows->IsVisible() || !IsIn("scroll"); }, 5,
                   "there are no things to choose from");
  if (!IsIn("scroll")) co_return;  // without its buttons it goes on by itself
  auto& selector = *Challenge().gameplay->itemSelector;
  // Below zero when home lies to the right: at thing 2 with home 5 it is -3, and the right arrow
  // is tapped until it is 0.
  auto away = [&] { return static_cast<float>(selector.CurrentItemID()) - selector.home; };
  // Twenty taps at most, so that a row that doesn't move can't hold the script for good.
  for (int turns = 0; turns < 20 && IsIn("scroll") && away() != 0; ++turns) {
    co_await Tap(*(away() < 0 ? shown.Arrows->Right() : shown.Arrows->Left()).Rect);
    co_await Delay(0.5f);
  }
  // The button to get a thing shows only on one that is free, which is why the row had to be
  // brought home before.
  co_await WaitFor([=] { return button->IsVisible() || !IsIn("scroll"); }, 5,
                   "the next thing can't be taken");
  co_await Delay(0.6f);
  // Asked again after the pause, or the tap would land on whatever has taken the place of the
  // scroll.
  if (!IsIn("scroll")) co_return;
  co_await Tap(*button->Rect);
  co_await WaitFor([] { return !IsIn("scroll"); }, 5, "the next thing doesn't come");
}

Task<> Visit(Words words) {
  using Sprackle::LevelFlags;
  LevelFlags level{};
  if (words[0] == "default")
    level = LevelFlags::ColorZones;
  else if (words[0] == "linear")
    level = LevelFlags::BlackHoles;
  else if (words[0] != "hand")
    throw Failure("a visit is by hand, or to the default or the linear board");
  co_await WaitFor([] { return PlayLoop().IsActive(); }, 20, "no level is being played");
  co_await Delay(0.5f);  // a level that fails at once counts as broken
  // Booked before the level fails, so that the visit already finds these bands when it starts.
  if (words.size() > 1) Challenge().info->AddRubbers(static_cast<int>(Engine::Script::ToNumber(words[1])));
  // Has to be set before the level is failed: the next pass of the main loop looks for it.
  requested = level;
  PlayLoop().Fail();
  co_await WaitFor([] { return !IsIn("none"); }, 10, "the visit doesn't begin");
  // The mere presence of a third word keeps the visit at the scroll; what it says isn't compared.
  if (IsIn("scroll") && words.size() < 3) co_await TakeNextItem();
}
const Command visit(
    "visit",
    "KIND [BANDS] [scroll]: so many more bands, and then a visit: hand, default or linear. It takes the next "
    "thing, or stays at the scroll",
    Visit);

// With touches, as a player does.

using ColorBlocks::AreaModel, ColorBlocks::Board, ColorBlocks::GameState;
using Blocks = std::vector<AreaModel::Block>;

// More than one board may exist below the challenge; the one with a state other than None is in
// play.
Board& PlayedBoard() {
  for (auto* board : Challenge().Object().All<Board>())
    if (board->State() != GameState::None) return *board;
  return None<Board>();
}

/// As far as a finger gets through a group that wanders without a plan.
Blocks Wander(const Blocks& group) {
  // Random walks, and the longest is kept. Of three blocks in a row, a start in the middle is
  // stuck after two, while a start at an end covers all three and ends the search early.
  Blocks best;
  for (int tries = 0; tries < 60 && best.size() < group.size(); ++tries) {
    // The start moves on through the group with the tries. An empty group doesn't get here, as the
    // loop's condition is false at once.
    Blocks chain{group[static_cast<std::size_t>(tries) % group.size()]};
    for (;;) {
      Blocks next;
      // Candidates are blocks not yet in the chain and at most one row and one column from its
      // end, so diagonal steps count too.
      for (auto& block : group)
        if (!std::ranges::count(chain, block.ID, &AreaModel::Block::ID) &&
            std::abs(block.Cell.Row - chain.back().Cell.Row) <= 1 &&
            std::abs(block.Cell.Column - chain.back().Cell.Column) <= 1)
          next.push_back(block);
      if (next.empty()) break;
      chain.push_back(Random::Get().Pick(next));
    }
    if (chain.size() > best.size()) best = chain;
  }
  return best;
}

/// How many could never burst any more if nothing else moved.
int LoneBlocksAfter(AreaModel model, const Blocks& move) {
  // The model came by value, so the move is tried on a copy and the real board stays as it is. Ten
  // blocks left with groups of four and three give 10 - 4 - 3 = 3 lone ones.
  for (auto& block : move) model.Destroy(block.Cell);
  model.Fall();
  model.CleanEmptyColumns();
  int lone = model.BlockCount();
  for (auto& group : model.FindGroups()) lone -= static_cast<int>(group.size());
  return lone;
}

/// A good player leaves few blocks alone, and on the linear board bursts what the goal asks for; a bad one does what
/// doesn't help.
Blocks ChooseMove(const Board& board, bool isGood) {
  Blocks best;
  double most = -1;
  for (auto& group : board.Model().FindGroups()) {
    // With a least group below 3 one tap bursts the whole group; otherwise the finger has to draw
    // a chain through it.
    auto move = board.Model().LeastGroup() < 3 ? group : Wander(group);
    if (static_cast<int>(move.size()) < board.Model().LeastGroup()) continue;
    // The chain has at least three blocks at this point, so this can only shorten it.
    if (!isGood && board.Model().LeastGroup() >= 3) move.resize(3);
    // A fresh copy for each group, so that weighing one move doesn't count against the next.
    auto conditions = Progress().Conditions;
    int useful = 0;
    for (auto& block : move) useful += conditions.TryClampDifferentRubbers(block.Color, 1);
    // The higher value wins. On a board for taps, a move that leaves 3 alone is worth 97 to the
    // good player and 3 to the bad one. On the linear board, three blocks of which two are useful
    // are worth 3 to the good one and 50 - 10 - 3 = 37 to the bad one, who would rather have none
    // useful, for 47.
    double value = board.Model().LeastGroup() < 3 ? (isGood ? 100 - LoneBlocksAfter(board.Model(), move)
                                                            : LoneBlocksAfter(board.Model(), move))
                   : isGood                       ? useful + 1
                                                  : 50 - useful * 5 - move.size();
    // The first move that is long enough is taken whatever its value; after that a tie keeps the
    // earlier one. Without a possible move the result is empty.
    if (value > most || best.empty()) most = value, best = move;
  }
  return best;
}

Task<> Turn(bool isGood) {
  auto& input = Engine::Input::Get();
  auto& board = PlayedBoard();
  auto move =
      board.State() == GameState::InProgress && board.CanTurn() ? ChooseMove(board, isGood) : Blocks();
  // While the board is still moving there is nothing to do, but a frame must pass: Play calls this
  // in a loop, which would otherwise spin without letting the board go on.
  if (move.empty()) {
    co_await NextFrame();
    co_return;
  }
  auto place = [&board](const AreaModel::Block& block) {
    return board.View().ViewportPoint(block.Cell) * Engine::Screen::Get().Size();
  };
  input.Press(0, place(move[0]));
  co_await NextFrame();
  // A chain is drawn block by block with two frames for each; on the other boards the press alone
  // is the move.
  if (board.Model().LeastGroup() >= 3)
    for (auto& block : move) {
      input.Move(0, place(block));
      co_await NextFrame();
      co_await NextFrame();
    }
  input.Release(0);
  co_await Delay(0.1f);
}

Task<> Play(Words words) {
  bool isGood = words.empty() || words[0] != "badly";
  // One limit for the whole board, not for a single turn.
  double latest = Engine::FrameLoop::Get().Now() + 240;
  while (IsIn("board")) {
    if (Engine::FrameLoop::Get().Now() > latest) throw Failure("the board doesn't end");
    co_await Turn(isGood);
  }
}
const Command play("play", "[badly]: bursts blocks until the board has ended", Play);

/// Up from the dish to the thing, and then it rests there: some visits go on by themselves.
Task<> Swipe(float rest) {
  auto& input = Engine::Input::Get();
  auto size = Engine::Screen::Get().Size();
  input.Press(0, Vector2(0.5f, 0.15f) * size);
  // Ten steps, the last at about 0.9 of the way, so the finger comes to rest near 0.6 of the
  // screen's height.
  for (float way = 0; way < 1; way += 0.1f) {
    co_await NextFrame();
    input.Move(0, Vector2(0.5f, 0.15f + 0.5f * way) * size);
  }
  co_await Delay(rest);
  input.Release(0);
  co_await NextFrame();
}
Task<> Stretch(Words words) {
  // Without a number 200 is the upper bound; normally the phase changes before that.
  int count = words.empty() ? 200 : static_cast<int>(Engine::Script::ToNumber(words[0]));
  while (count-- > 0 && IsIn("stretch")) {
    co_await Swipe(0.1f);
    co_await Delay(0.1f);
  }
}
const Command stretch("stretch", "[COUNT]: draws so many bands over the thing, one by one, or all", Stretch);

/// A visit doesn't count as a level, but `solve` has to get past it, without films and gems.
class Player final : public Sprocklet::LevelPlayer {
  bool IsPlaying() const override { return !IsIn("none"); }
  bool IsLevel() const override { return false; }
  bool IsWon() const override { return false; }
  // One call makes one step of the current phase, and whatever isn't scroll, board or offer is
  // taken for stretching.
  Task<> Move() override {
    if (IsIn("scroll")) return TakeNextItem();
    if (IsIn("board")) return Turn(true);
    if (IsIn("offer")) return Decline();
    return Stretch();
  }
  /// Some visits take a tap for those that a stroke doesn't reach.
  static Task<> Stretch() {
    co_await Swipe(0.6f);
    if (!IsIn("stretch")) co_return;  // it would press for a film
    Engine::Input::Get().Press(0, Vector2(0.5f, 0.15f) * Engine::Screen::Get().Size());
    co_await Delay(0.1f);
    Engine::Input::Get().Release(0);
    co_await NextFrame();
  }
  static Task<> Decline() {
    auto button = FindLive<RubberChallengeOffer>().SkipBtn;
    // Being visible isn't enough for a tap: the button's object has to be awake as well.
    auto isAwake = [=] { return button->IsVisible() && Engine::IsAwake(button->Object()); };
    co_await WaitFor([=] { return isAwake() || !IsIn("offer"); }, 10, "the offer can't be declined");
    co_await Delay(0.4f);
    if (IsIn("offer")) co_await Tap(*button->Rect);
    co_await WaitFor([] { return !IsIn("offer"); }, 5, "the offer stays");
  }
  void Restart() override { VisitLoop().Fail(); }
};
const Player player;

// These are functions, so a script gets the values of the moment in which it asks.
const Fact phaseFact("visit", [] { return std::string(phase); });
const Fact onItem("onItem", [] { return std::to_string(Progress().ItemAbsoluteProgress); });
const Fact need("need", [] { return std::to_string(Progress().ItemCapacity); });
const Fact missing("missing", [] { return std::to_string(Progress().Conditions.GetAllRubbersCount()); });
const Fact carried("carried", [] { return std::to_string(Progress().StackCount.Value()); });
const Fact turns("turns", [] { return std::to_string(Progress().TurnsCount); });
const Fact burst("burst", [] { return std::to_string(Progress().CrushedItemsCount); });
// Two saved counters together, so that a script sees one sum whichever of them the hammers are
// booked in.
const Fact hammers("hammers", [] {
  return std::to_string(Saver().Deserialize<int>(SaverKeys::IdlerHammers) +
                        Saver().Deserialize<int>(SaverKeys::IdlerRewardScreenHammers));
});

}  // namespace

}  // namespace Vadirivu::RubberChallenge::Visit
