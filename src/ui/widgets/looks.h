#pragma once

#include "framework/module.h"

namespace Vadirivu {

/// The looks of one thing, of which one is seen at a time:
///
///   Looks<ShopItemState> looks;              // "looks": { "Locked": "Locked", "Unlocked": "Unlocked" }
///   looks.Show(ShopItemState::Locked);
template <class State>
struct Looks : ListedDictionary<State, Ref<SceneObject>> {
  /// None, when there is no such look.
  void Show(const State& state) const {
    HideAll();
    if (auto* look = this->Find(state)) (*look)->SetActive(true);
  }
  void HideAll() const {
    for (auto& [state, look] : *this) look->SetActive(false);
  }
};

}  // namespace Vadirivu
