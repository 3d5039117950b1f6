#include "band_challenge/rubber/property_layers.h"

#include <ranges>

namespace Vadirivu::RubberChallenge {

void PropertyLayers::Apply() {
  for (auto& layer : _layers | std::views::reverse)  // the last one who writes is seen
    if (layer->_isActive) layer->Write(_renderer->OwnMaterial());
}

void PropertyLayers::Refresh() {
  _renderer->SetSharedMaterials(_renderer->SharedMaterials());  // that drops its own copy
  Apply();
}

}  // namespace Vadirivu::RubberChallenge
