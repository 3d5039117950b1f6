#pragma once

#include "puzzle/band/view/view.h"
#include "services/progress/skins.h"

namespace Vadirivu::VodavaVozazu::Rubber::View::Skin {

using Settings = Tornquil::Shop::Skin;
using List = std::vector<Settings>;

/// The one with this id, if there is one.
const Settings* Find(const List& skins, int id);
/// Dresses the band. The outline is that of the skin, or its glow.
void Wear(const Settings& skin, bool glows, IProcessor& view);

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Skin

namespace Vadirivu::VodavaVozazu::Rubber::View::Collection {

using Settings = Tornquil::Shop::ItemsShopCollection;

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Collection
