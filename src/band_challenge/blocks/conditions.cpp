#include "band_challenge/blocks/conditions.h"

#include <algorithm>

#include "band_challenge/blocks/area_model.h"

namespace Vadirivu::RubberChallenge::ColorBlocks::Linear {

/// A colour that no block has could never be collected.
LinearColorBlocksConditions::LinearColorBlocksConditions(const RemoteLinearColorBlocksConditions& remote)
    : Turns(std::max(remote.Turns, 1)) {
  if (remote.AnyRubbers > 0) Rubbers.Set(-1, remote.AnyRubbers);
  for (int color = 0; color < std::min(static_cast<int>(remote.Rubbers.size()), colorCount); ++color)
    if (int count = remote.Rubbers[static_cast<std::size_t>(color)]; count > 0) Rubbers.Set(color, count);
}

bool LinearColorBlocksConditions::TryClampDifferentRubbers(int colorId, int difference) {
  int left = difference;
  for (int key : {colorId, -1})
    if (auto* count = Rubbers.Find(key)) {
      int taken = std::clamp(left, 0, *count);
      *count -= taken, left -= taken;
    }
  return left < difference;
}

int LinearColorBlocksConditions::GetAllRubbersCount() const {
  int sum = 0;
  for (auto& [color, count] : Rubbers) sum += count;
  return sum;
}

}  // namespace Vadirivu::RubberChallenge::ColorBlocks::Linear
