#pragma once

#include <string>
#include <vector>

#include "plan.h"

namespace Vadirivu::VodavaVozazu::LevelTool {

struct Picture {
  LevelText::Level level;
  std::string caption;
};

/// A sheet of boards as SVG, `columns` in a row.
std::string DrawSheet(const std::vector<Picture>& pictures, int columns);

}  // namespace Vadirivu::VodavaVozazu::LevelTool
