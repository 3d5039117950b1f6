#pragma once

#include "puzzle/band/parts.h"
#include "puzzle/rules/sweep.h"

// The lines of all bands on the board, for whatever runs into them: contracting bands, flying rings, fingers.
namespace Vadirivu::VodavaVozazu::Rubber::Physics {

using Engine::Vector2, Rules::Height, Rules::Meets, Rules::OnBoard;

class Line : public ITag, public Rules::Line {};

/// All that are on the board now. Every change of a band replaces some: never keep one until the next frame.
std::span<Line* const> Lines();
void AddLine(Line& line);
void RemoveLine(Line& line);

/// The line nearest to a place, within a distance and not below a height, if there is one.
Line* FindLine(Vector2 place, float within, float fromHeight = -1e9f);

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
