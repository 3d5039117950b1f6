#pragma once

#include <string>
#include <vector>

#include "plan.h"

struct Picture {
  LevelText level;
  std::string caption;
};

/// A sheet of boards as SVG, `columns` in a row.
std::string DrawSheet(const std::vector<Picture>& pictures, int columns);
