#pragma once

#include "plan.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

/// Finds everything that makes a level hard to read or to touch on a phone, or breaks its saved form, with
/// the pins or bands concerned.
std::vector<std::string> Complaints(const LevelText::Level& text);

/// How often the outlines of two bands cross, over the whole board.
int CountCrossings(const Level& level);

}  // namespace Vadirivu::VodavaVozazu::LevelTool
