// levels check FILE...          solves the levels, tells how hard they are and what is wrong with them
// levels test FILE...           the same in a hurry, and tells only what is wrong
// levels curve COUNT            what players lose on the first levels of the game's list, and where nothing is at stake
// levels curve FILE...          the same of some levels
// levels deal                   orders the later rounds of the game's list: see tools/deal
// levels draw COLUMNS FILE...   writes a sheet of pictures as SVG

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <thread>

#include "curve.h"
#include "engine/assets/data.h"
#include "picture.h"
#include "rules.h"
#include "solver.h"
#include "throws.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

namespace {

/// On all cores.
template <class Measure>
auto ForEach(const std::vector<LevelText::Level>& levels, Measure measure) {
  // Has its full size before the threads start, so that each writes to elements of its own without
  // a lock. This wouldn't hold for a measure that returns bool, since a vector of bools packs
  // several into one byte.
  std::vector<decltype(measure(levels[0]))> all(levels.size());
  std::atomic<std::size_t> next = 0;
  std::vector<std::jthread> workers;
  // The number of cores may be reported as 0, and one worker is needed in any case.
  for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
    workers.emplace_back([&] {
      // The atomic counter hands each index to one worker. Slow levels therefore don't hold up the
      // others, and the results keep the order of the levels.
      for (std::size_t k; (k = next++) < levels.size();) all[k] = measure(levels[k]);
    });
  // Destroying the threads joins them. Without it the results would be returned while some are
  // still being written.
  workers.clear();
  return all;
}
/// Things that move by themselves or are dragged must leave the level winnable at every moment.
bool IsWinnableInMotion(const LevelText::Level& text) {
  // Three samples of the movement stand for all of it; the resting position is measured by the
  // caller.
  for (float progress : {0.25f, 0.5f, 0.75f})
    if (!Measure(Freeze(text, progress), 0).isWinnable) return false;
  return true;
}

/// The player of a long level sees only what stands a screen above the lowest band that is left.
bool CanBeClimbed(const LevelText::Level& text) {
  constexpr float screen = 9;
  Level level = Freeze(text);
  Solver solver(level);
  // Plays the level from below: at each step the lowest pin that gives way is taken. Since no step
  // goes back, the answer holds for this one way of playing.
  for (auto state = solver.Start(); !Solver::IsWon(state);) {
    auto live = solver.LivePins(state);
    std::ranges::sort(live, {}, [&](int pin) { return level.PinOf(pin).place.y; });
    // The pins are sorted by height, so the first one that gives way is also the lowest.
    auto right = std::ranges::find_if(
        live, [&](int pin) { return solver.Try(state, pin) == Solver::Answer::Released; });
    // With the lowest live pin at 2, one at 11 can still be reached and one at 11.5 can't. The
    // test for the end comes first, because without live pins there is no `live[0]`.
    if (right == live.end() || level.PinOf(*right).place.y > level.PinOf(live[0]).place.y + screen)
      return false;
    state = solver.After(state, *right);
  }
  return true;
}

// A way of a single place means that the pin stands still.
bool Moves(const LevelText::Level& text) {
  return std::ranges::any_of(text.pins, [](auto& pin) { return WayOf(pin).size() > 1; });
}

void Describe(const LevelText::Level& text, const Chances& c) {
  std::printf("      throws: %d taps, %.1f slips, won by %.0f%% careless, %.0f%% looking, %.1f taps in vain",
              c.taps, c.slips, c.careless * 100, c.looking * 100, c.inVain);
  if (auto gems = text.AllGems().size()) std::printf(", %d of %zu gems", c.gems, gems);
  if (!text.gates.empty()) std::printf(", %d to %d bands", c.leastBands, c.mostBands);
  std::printf("; for instance");
  for (int pin : c.solution) std::printf(" %d", pin);
  std::puts("");
}

// The widths belong to the heading that `Check` prints, so change both together.
void Describe(const Level& level, const Difficulty& d, int number) {
  std::printf("%2d  %-19s %5zu %4zu %5d %4d %5d  %4.0f%%   %4.0f%% %6.1f %6.1f %6.2g\n", number,
              level.name.c_str(), level.bands.size(), level.pins.size(), CountCrossings(level), d.taps,
              d.waves, d.firstWrong * 100, d.forced * 100, d.slips, d.caught, d.luck);
}

// `throws` stays empty for levels that are won without aiming, and a level passes if it has no
// complaints.
struct Verdict {
  Difficulty difficulty;
  std::optional<Chances> throws;
  std::vector<std::string> complaints;
};

// A quick verdict makes the same tests with far fewer games, so its shares are coarser: of 20
// games a single lost one is already 5 %.
Verdict Judge(const LevelText::Level& text, bool isQuick) {
  Verdict verdict{Measure(Freeze(text), isQuick ? 5 : 300), {}, Complaints(text)};
  auto& [d, throws, complaints] = verdict;
  if (NeedsThrows(text)) {
    throws = MeasureThrows(text, isQuick ? 20 : 300);
    if (!throws->isWinnable) complaints.push_back("no throws win it");
    if (throws->getsStuck) complaints.push_back("can get stuck");
    // Up to 5 % of lost games are tolerated, as a simulated player who looks still has bad luck.
    if (throws->looking < 0.95) complaints.push_back("is lost by somebody who looks");
    for (auto& unfair : UnfairThrows(text)) complaints.push_back(unfair);
  }
  if (!d.isWinnable) complaints.push_back("can't be won");
  if (d.hasDeadEnd) complaints.push_back("has a dead end");
  // Climbing is tried only on levels that can be won, as any other would fail here too and get a
  // second complaint for the same reason.
  if (d.isWinnable && Has(text.flags, LevelFlags::Long) && !CanBeClimbed(text))
    complaints.push_back("what must go first is out of sight");
  if (Moves(text) && !IsWinnableInMotion(text)) complaints.push_back("can't be won at every moment");
  return verdict;
}

// Returns the number of levels with complaints, not of complaints. The measuring runs in parallel,
// but the printing comes after it, so that lines don't mix.
int Check(const std::vector<LevelText::Level>& levels, bool isQuick) {
  int bad = 0;
  if (!isQuick)
    std::puts(" #  level               bands pins cross taps waves  first  forced  slips caught   luck");
  auto all = ForEach(levels, [=](auto& level) { return Judge(level, isQuick); });
  for (std::size_t i = 0; i < levels.size(); ++i) {
    auto& [difficulty, throws, complaints] = all[i];
    if (!isQuick) Describe(Freeze(levels[i]), difficulty, static_cast<int>(i) + 1);
    if (!isQuick && throws) Describe(levels[i], *throws);
    for (auto& complaint : complaints)
      std::printf("    ! %s: %s\n", levels[i].name.c_str(), complaint.c_str());
    bad += !complaints.empty();
  }
  return bad;
}

/// The first levels of the game's list. Those of zips have only a name.
std::vector<LevelText::Level> LoadList(int count) {
  std::vector<LevelText::Level> levels;
  auto list = Engine::LoadData(std::filesystem::absolute("assets/services/levels.json"));
  for (auto& entry : list.items) {
    // Compared before loading, so a count of 0 loads nothing. A count beyond the end of the list
    // gives the whole list.
    if (std::ssize(levels) == count) break;
    auto& name = entry.Find("Name")->text;
    auto file = std::filesystem::absolute("assets/levels/" + name + ".json");
    if (std::filesystem::exists(file))
      levels.push_back(LevelText::Load(file));
    else
      levels.emplace_back().name = name;
  }
  return levels;
}

void DrawCurve(const std::vector<LevelText::Level>& levels) {
  std::puts(
      "                          wrong touches     games that lose   touches   attempts until won: half, 95 "
      "%\n"
      "  #  level                random looking   on top farsighted  to weigh  never waits  band   hand  "
      "learns");
  // A level without bands isn't simulated. Its loss of 0 makes it part of a calm stretch.
  auto all =
      ForEach(levels, [](auto& level) { return level.bands.empty() ? Stakes() : MeasureStakes(level); });
  std::string calm;
  int calmSince = 0;
  // Runs one step beyond the last level, to close a calm stretch that reaches the end of the list.
  for (int i = 0; i <= std::ssize(levels); ++i) {
    // The end is tested first, since `all[i]` doesn't exist there.
    if (i == std::ssize(levels) || all[i].onTop >= leastStake) {
      constexpr int longestCalm = 7;
      // With stakes at levels 3 and 12, `calmSince` is 3 and `i` is 11: the 8 levels between are
      // more than 7, and "4 to 11" is noted.
      if (i - calmSince > longestCalm)
        calm += " " + std::to_string(calmSince + 1) + " to " + std::to_string(i) + ",";
      // The next stretch can begin only behind this level, which has something at stake.
      calmSince = i + 1;
    }
    if (i == std::ssize(levels)) break;
    const Stakes& s = all[i];
    std::printf("%3d  %-19s", i + 1, levels[i].name.c_str());
    if (levels[i].bands.empty()) {
      std::puts("  zips");
      continue;
    }
    std::printf("%8.1f%8.1f%8.0f%%%10.0f%%%10.1f", s.randomSlips, s.lookingSlips, s.onTop * 100,
                s.farsighted * 100, s.choices);
    if (!levels[i].targets.empty())
      for (auto& attempts : {s.neverWaits, s.followsBand, s.followsHand, s.learns})
        std::printf("%6d/%-2d", attempts.median, attempts.most);
    std::puts("");
  }
  // Turns the comma after the last stretch into a full stop.
  if (!calm.empty()) calm.back() = '.';
  std::printf("Nothing is at stake for more than seven levels: %s\n",
              calm.empty() ? "nowhere." : calm.c_str());
}

void Draw(const std::vector<LevelText::Level>& levels, int columns) {
  auto all = ForEach(levels, [](auto& level) { return Measure(Freeze(level)); });
  std::vector<Picture> pictures;
  for (std::size_t i = 0; i < levels.size(); ++i) {
    // A longer caption would be cut off, not written beyond the buffer.
    char caption[80];
    std::snprintf(caption, sizeof caption, "%d taps, %d waves, %.1f slips", all[i].taps, all[i].waves,
                  all[i].slips);
    pictures.push_back({levels[i], caption});
  }
  // The sheet goes to the standard output and messages about damaged files to the error output, so
  // the sheet can be redirected into a file.
  std::cout << DrawSheet(pictures, columns);
}

}  // namespace

}  // namespace Vadirivu::VodavaVozazu::LevelTool

// The handler around the whole function also catches a count or number of columns that isn't a
// number, and ends with status 1.
int main(int argc, char** argv) try {
  using namespace Vadirivu::VodavaVozazu;
  using namespace LevelTool;
  // Stays empty if nothing follows the verb, which leads to the usage text. Any verb that gets
  // past this has an `argv[2]`.
  std::string verb = argc > 2 ? argv[1] : "";
  int firstFile = verb == "draw" ? 3 : 2;
  Engine::SetAssetsFolder("");  // the files are named from the root
  std::vector<LevelText::Level> levels;
  int damaged = 0;
  // The argument is a count unless a file of that name exists, so a file called "20" would win
  // over the number 20.
  bool isCount = verb == "curve" && !std::filesystem::exists(argv[2]);
  if (isCount) levels = LoadList(std::stoi(argv[2]));
  // Has a handler of its own, so that one damaged file is reported and the others are still
  // loaded.
  for (int i = firstFile; i < argc && !isCount; ++i) try {
      levels.push_back(LevelText::Load(std::filesystem::absolute(argv[i])));
    } catch (const Engine::DataError& error) {
      std::cerr << error.what() << "\n";
      ++damaged;
    }
  // The sum is compared with 0 before it becomes the exit status. Returned as a number, 256 bad
  // levels could look like success.
  if (verb == "check" || verb == "test") return Check(levels, verb == "test") + damaged > 0;
  if (verb == "curve") {
    DrawCurve(levels);
  } else if (verb == "draw") {
    Draw(levels, std::stoi(argv[2]));
  } else {
    std::cerr << "levels check FILE...  |  levels test FILE...  |  levels curve COUNT or FILE...  |  levels "
                 "draw COLUMNS FILE...\n";
    return 2;
  }
  return damaged > 0;
} catch (const std::exception& e) {
  std::cerr << e.what() << "\n";
  return 1;
}
