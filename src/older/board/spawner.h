#pragma once

#include "older/data/spawns.h"
#include "puzzle/level/level.h"

namespace Vadirivu::Older {

/// A thing or a key, and gems, where bands will fly. Levels that are about gems have one for each band.
void SpawnItems(VodavaVozazu::Level::IProcessor& board, const Spawns& spawns, int level, bool isGemLevel);

/// That of the level which is played. It has only one, however often it is begun.
bool IsKeyTaken();

/// What belongs to the collection looks like the next thing that it lacks.
void PutItem(VodavaVozazu::Level::IProcessor& board, VodavaVozazu::CollectableType type,
             const Vector3& place);

}  // namespace Vadirivu::Older
