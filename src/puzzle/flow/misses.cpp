/*
 * Keeps one loss count in the saver beside the ID of its board, so a count left by another board
 * reads as zero.
 */
#include "puzzle/flow/misses.h"

#include "puzzle/level/game.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::VodavaVozazu::Misses {

static int BoardID() {
  return std::get<0>(Puzzle().gameplay->loader->LoadedPreset());
}
static void Set(int count) {
  Saver().Serialize(BoardID(), SaverKeys::MissedBoard);
  Saver().Serialize(count, SaverKeys::MissedCount);
  Saver().Save();
}

int Count() {
  bool isHere = Saver().Deserialize(SaverKeys::MissedBoard, 0) == BoardID();
  return isHere ? Saver().Deserialize(SaverKeys::MissedCount, 0) : 0;
}
void Add() {
  Set(Count() + 1);
}
void Forget() {
  // A stored count of zero, or of another board, needs no write.
  if (Count() > 0) Set(0);
}

}  // namespace Vadirivu::VodavaVozazu::Misses
