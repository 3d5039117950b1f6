#pragma once

#include "puzzle/band/parts.h"
#include "puzzle/rules/sweep.h"

// The lines of all bands on the board, for whatever runs into them: contracting bands, flying rings, fingers.
namespace Vadirivu::VodavaVozazu::Rubber::Physics {

using Engine::Vector2, Rules::Height, Rules::Meets, Rules::OnBoard;

class Line : public ITag, public Rules::Line {};

/// All that are on the board now. They come and go with every change of a band: take none to the next frame.
std::span<Line* const> Lines();
void AddLine(Line& line);
void RemoveLine(Line& line);

/// The line that lies nearest to a place, within a distance and not below a height; nothing when there is
/// none.
Line* FindLine(Vector2 place, float within, float fromHeight = -1e9f);

}  // namespace Vadirivu::VodavaVozazu::Rubber::Physics
