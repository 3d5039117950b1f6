#include "order.h"

#include <algorithm>
#include <array>
#include <random>
#include <span>

namespace Vadirivu::LevelOrder {

namespace {

constexpr int beginners = 56;                // levels whose boards don't come again
constexpr int soonest = 112;                 // a board comes back
constexpr int longestCalm = 7;               // levels
constexpr int visitsByHand = 3;              // one after the other, at most
constexpr int period = 7, fewestBands = 34;  // from one visit to the next

/// Every second round has all boards of the first one; the others have room for some more.
bool EndsWholeRound(int level) {
  return level > firstRound && (level - firstRound) % (2 * round) == 0;
}

/// Goes through the list, level by level. A copy goes on from there.
class Judge {
 public:
  explicit Judge(const List& list) : _list(list), _last(list.boards.size()) {}

  /// Up to this level.
  std::vector<Fault> Go(int end) {
    _faults.clear();
    while (_level < end) Look(++_level);
    return std::move(_faults);
  }

 private:
  const Board& At(int level) const { return _list.boards[_list.order[level - 1]]; }
  const Place& PlaceOf(int level) const { return _list.places[level - 1]; }

  void Look(int level) {
    auto& board = At(level);
    auto& place = PlaceOf(level);
    auto& last = _last[board.drawing];
    auto judge = [&](bool isBroken, const char* rule, int other = 0) {
      if (isBroken) _faults.push_back({level, rule, other});
    };
    _calm = board.isCalm ? _calm + 1 : 0;
    if (level > firstRound) {
      judge(last[0] && level - last[0] == round, "comes exactly a round after level", last[0]);
      judge(last[0] && level - last[0] < soonest, "comes again too soon after level", last[0]);
      for (int before : last)
        judge(before && !board.hasOwnSurroundings && !At(before).hasOwnSurroundings &&
                  PlaceOf(before).surroundings == place.surroundings,
              "has the surroundings of level", before);
      judge(board.sign >= 0 && board.sign == At(level - 1).sign, "is of one kind with level", level - 1);
      judge(_calm > longestCalm, "has nothing at stake, like all since level", level - _calm + 1);
      judge(board.hasParts && !place.isChestOfParts, "is in parts, but no triple chest follows");
      judge(board.isZip && (level - _lastZip) % period != 0,  // or there would soon be no places for all
            "is of zips, and not whole sevens after level", _lastZip);
      judge(board.isZip && place.isBusy, "is of zips, which leave out what comes there");
      judge(!board.isZip && board.room < place.finds,
            "has no room for the key or part of a picture that lies there");
      judge(std::ranges::count(place.inChallenge, board.drawing),
            "is in a challenge that is offered near by");
    }
    if (board.isZip) _lastZip = level;
    last = {level, last[0]};
    if (place.hasVisit) LookAtVisit(level, judge);
    if (EndsWholeRound(level))
      for (int first = beginners + 1; first <= firstRound; ++first)
        if (_last[At(first).drawing][0] <= level - round)
          _faults.push_back({first, "doesn't come again in the round from level", level - round + 1});
  }

  void LookAtVisit(int level, auto judge) {
    _visits.push_back(At(level).leadsToBlocks);
    _byHand = _visits.back() ? 0 : _byHand + 1;
    if (level <= firstRound) return;
    int bands = 0;
    for (int each = level - period + 1; each <= level; ++each) bands += At(each).bands;
    judge(bands < fewestBands, "ends seven levels with too few bands for a visit");
    judge(_byHand > visitsByHand, "leads to one more visit by hand, after three");
    judge(_visits.back() && _visits.end()[-2], "leads to a board of blocks, like the visit before it");
    constexpr int count = round / period;
    if ((level - firstRound) % round != 0) return;
    auto latest = _visits.end() - count;
    for (int before = level - round; before >= firstRound; before -= round)
      judge(std::equal(latest, _visits.end(), latest - (level - before) / period),
            "ends a round whose visits come in the order of the round before level", before + 1);
  }

  const List& _list;
  std::vector<std::array<int, 2>> _last;  // levels of each drawing
  std::vector<bool> _visits;              // to blocks
  std::vector<Fault> _faults;
  int _level = 0, _calm = 0, _byHand = 0, _lastZip = 0;
};

}  // namespace

std::vector<Fault> FindFaults(const List& list) {
  return Judge(list).Go(static_cast<int>(list.order.size()));
}

std::string Tell(const List& list, const Fault& fault) {
  std::string text = "level " + std::to_string(fault.level) + ", \"" +
                     list.boards[list.order[fault.level - 1]].name + "\", " + fault.rule;
  return fault.other ? text + " " + std::to_string(fault.other) : text;
}

/// Boards that are new in the first round take the places of those that it doesn't have.
static void Complete(List& list) {
  auto all = std::span(list.order);
  auto first = all.subspan(beginners, firstRound - beginners);
  for (int end = firstRound + round; end <= std::ssize(all); end += round) {
    if (!EndsWholeRound(end)) continue;
    auto boards = all.subspan(end - round, round);
    for (int missing : first) {
      if (std::ranges::count(boards, missing)) continue;
      auto other = std::ranges::find_if(boards, [&](int board) { return !std::ranges::count(first, board); });
      if (other != boards.end()) *other = missing;
    }
  }
}

/// Now and then an exchange that breaks more rules is the way to one that mends several.
bool Deal(List& list) {
  constexpr int patience = 1000000;
  std::mt19937 random(1);
  auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
  Complete(list);
  for (int start = firstRound; start < std::ssize(list.order); start += round) {
    int count = std::min(round, static_cast<int>(list.order.size()) - start);
    auto* boards = &list.order[start];
    Judge before(list);
    before.Go(start);
    auto findFaults = [&] { return Judge(before).Go(start + count); };
    auto faults = findFaults();
    for (int tries = 0; !faults.empty(); ++tries) {
      if (tries == patience) return false;
      if (tries % 50000 == 49999) {  // a dead end
        for (int i = 0; i < count; ++i) std::swap(boards[i], boards[any(count)]);
        faults = findFaults();
        continue;
      }
      // A rule is broken by this board, or by one of those before it.
      int one = faults[any(static_cast<int>(faults.size()))].level - 1 - start - any(2) * any(period);
      int other = any(count);
      if (one < 0) continue;
      std::swap(boards[one], boards[other]);
      auto left = findFaults();
      bool isTaken = true;
      for (auto more = std::ssize(left) - std::ssize(faults); more > 0 && isTaken; --more)
        isTaken = any(50) == 0;
      if (isTaken)
        faults = std::move(left);
      else
        std::swap(boards[one], boards[other]);
    }
  }
  return true;
}

}  // namespace Vadirivu::LevelOrder
