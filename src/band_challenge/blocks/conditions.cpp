/*
 * Keeps the goals of the linear board and counts burst blocks off them. Colour -1 stands for a
 * goal that any block serves.
 */
#include "band_challenge/blocks/conditions.h"

#include <algorithm>

#include "band_challenge/blocks/area_model.h"

namespace Vadirivu::RubberChallenge::ColorBlocks::Linear {

/// A colour that no block has could never be collected.
LinearColorBlocksConditions::LinearColorBlocksConditions(const RemoteLinearColorBlocksConditions& remote)
    : Turns(std::max(remote.Turns, 1)) {
  if (remote.AnyRubbers > 0) Rubbers.push_back({-1, remote.AnyRubbers});
  // Entries beyond the known colours are ignored, and a count of zero makes no goal.
  for (int color = 0; color < std::min(static_cast<int>(remote.Rubbers.size()), colorCount); ++color)
    if (int count = remote.Rubbers[static_cast<std::size_t>(color)]; count > 0)
      Rubbers.push_back({color, count});
}

bool LinearColorBlocksConditions::TryClampDifferentRubbers(int colorId, int difference) {
  int left = difference;
  for (int key : {colorId, -1})
    if (auto* count = const_cast<Count*>(Find(key))) {
      // What the own colour can't take goes on to the goal for any. With 5 burst, 3 left of the
      // colour and 1 of any, it takes 3, then 1; the last one is lost and the result is true.
      int taken = std::clamp(left, 0, count->Left);
      count->Left -= taken, left -= taken;
    }
  return left < difference;
}

const LinearColorBlocksConditions::Count* LinearColorBlocksConditions::Find(int colorId) const {
  auto found = std::ranges::find(Rubbers, colorId, &Count::Color);
  return found == Rubbers.end() ? nullptr : &*found;
}

int LinearColorBlocksConditions::GetAllRubbersCount() const {
  int sum = 0;
  for (auto& count : Rubbers) sum += count.Left;
  return sum;
}

}  // namespace Vadirivu::RubberChallenge::ColorBlocks::Linear
