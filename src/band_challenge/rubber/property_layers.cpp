/*
 * Decides which of several layers writes a material property. The list is kept by priority, so the
 * first active layer for a property wins and the others only hold their values. When a layer
 * leaves, the renderer's own material copy is dropped and the winners are written afresh.
 */
#include "band_challenge/rubber/property_layers.h"

namespace Vadirivu::RubberChallenge {

void PropertyLayers::LayerBase::SetActive(bool isActive) {
  if (std::exchange(_isActive, isActive) == isActive) return;
  isActive ? Change() : _layers.Leave(_property);
}

void PropertyLayers::LayerBase::Change() {
  // A covered layer writes nothing, but its own listeners still hear of it.
  if (_layers.Top(_property) == this) {
    Write(_layers._renderer->OwnMaterial());
    _layers.PropertyChanged.Raise(_property);
  }
  Changed.Raise();
}

void PropertyLayers::LayerBase::Dispose() {
  // Erasing the layer destroys this object, so what is needed afterwards is copied out first.
  auto& layers = _layers;
  int property = _property;
  std::erase_if(layers._layers, [this](auto& layer) { return &*layer == this; });
  layers.Leave(property);
}

/// The next one is seen, or what the thing shares with others.
void PropertyLayers::Leave(int property) {
  Refresh();
  (Top(property) ? PropertyChanged : PropertyCleared).Raise(property);
}

const PropertyLayers::LayerBase* PropertyLayers::Top(int property) const {
  for (auto& layer : _layers)
    if (layer->_isActive && layer->_property == property) return &*layer;
  return nullptr;
}

bool PropertyLayers::AnyActiveProperty() const {
  return std::ranges::any_of(_layers, [](auto& layer) { return layer->_isActive; });
}

void PropertyLayers::Apply() {
  for (auto& layer : _layers)
    if (Top(layer->_property) == &*layer) layer->Write(_renderer->OwnMaterial());
}

void PropertyLayers::Refresh() {
  _renderer->SetSharedMaterials(_renderer->SharedMaterials());  // that drops its own copy
  Apply();
}

}  // namespace Vadirivu::RubberChallenge
