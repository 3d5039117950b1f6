/*
 * Adds a debug page with a button that unlocks the next jigsaw part.
 */
#include "services/debug/rows.h"
#include "services/progress/jigsaws.h"

namespace Vadirivu::Debug {

static const Rows pictures("Pictures", [](Page& page) {
  page.Button("Find a part", [] { VodavaVozazu::UI::JigsawCollectionData::I().UnlockNextPart(); });
});

}  // namespace Vadirivu::Debug
