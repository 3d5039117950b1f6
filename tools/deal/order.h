#pragma once

#include <string>
#include <vector>

/// The order in which boards come back after the first 224 levels, so that no round feels like the one before.
namespace Vadirivu::LevelOrder {

/// What a board brings along.
struct Board {
  std::string name;
  int drawing = 0;  // one number for all boards that show the same, by day or by night
  int sign = -1;    // beside its level on the map
  int bands = 0;
  int room = 0;  // for keys and parts of pictures
  bool isZip = false, hasParts = false;
  bool isCalm = false;              // nothing is at stake
  bool leadsToBlocks = false;       // and not to a thing that is squeezed by hand
  bool hasOwnSurroundings = false;  // wherever it stands
};

/// What comes at a level, whatever its board.
struct Place {
  int surroundings = 0;
  int finds = 0;  // keys and parts of pictures
  bool hasVisit = false;
  bool isChestOfParts = false;   // it opens after a board in parts
  bool isBusy = false;           // something comes that levels of zips would leave out
  std::vector<int> inChallenge;  // drawings that a challenge near by has
};

/// All levels of the game from 1 on, by the number of their board.
struct List {
  std::vector<Board> boards;
  std::vector<Place> places;
  std::vector<int> order;
};

constexpr int firstRound = 224, round = 168;

struct Fault {
  int level = 0;
  const char* rule = "";
  int other = 0;  // the level with which it collides
};
/// Of the levels behind the first round.
std::vector<Fault> FindFaults(const List& list);
/// "level 300, Octopus: ..."
std::string Tell(const List& list, const Fault& fault);

/// Exchanges boards within each round until no rule is broken. Always the same ones; in a faultless list none. False where it
/// finds no way.
bool Deal(List& list);

}  // namespace Vadirivu::LevelOrder
