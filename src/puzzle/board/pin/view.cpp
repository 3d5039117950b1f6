/*
 * Gives a pin its look in three independent ways: the material of its group, one skin out of
 * several, and the sign of a band's colour. Each setter looks its value up in a list and has an
 * answer for a value that is not there. Group and sign come from shared settings, whereas the
 * skins are objects of the pin itself and are switched on and off. A reset goes through the same
 * Show as SetGroup, but without the signal.
 */
#include "puzzle/board/pin/view.h"

#include "engine/render/renderer.h"
#include "services/progress/shop_items.h"

namespace Vadirivu::VodavaVozazu::Pin::View {

namespace Skin::Default {

// Its id comes from the data, and being active means no more than that its model is shown.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  int GetID() const override { return id; }
  void OnActivate() override { root->SetActive(true); }
  void OnDeactivate() override { root->SetActive(false); }

  int id = 0;
  Ref<SceneObject> root;
  FIELDS(id, root)
};

static const NamedComponent<Processor> skin("Pin.Skin");

}  // namespace Skin::Default

namespace Default {

using Engine::Material, Engine::Shared;

struct Sign {
  Shared<Engine::Texture> sprite;
  Engine::Color color;
  FIELDS(sprite, color)
};

struct Settings {
  ListedDictionary<ColorGroupType, Shared<Material>> materials;
  Shared<Material> fallbackMaterial;
  ListedDictionary<Tornquil::Shop::CollectionType, Sign> signs;
  FIELDS(materials, fallbackMaterial, signs)

  const Shared<Material>& Of(int groupId) const {
    // Compares as numbers, because the group arrives as an int that need not be one of the enum's
    // values. A group without an entry gets the fallback material.
    for (auto& [group, material] : materials)
      if (static_cast<int>(group) == groupId) return material;
    return fallbackMaterial;
  }
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int GroupID() const override { return _groupId; }

  void SetGroup(int groupId) override {
    _groupId = groupId;
    // The number -1 means no group, so the part that is only seen in a group is hidden. The signal
    // follows once the new look is in place, so a listener finds it complete.
    Show(groupId, groupId != -1);
    GroupChanged.Raise(groupId);
  }

  void SetSkin(int skinId) override {
    // The others go first, so that two models are never seen at once. The wanted one is spared
    // here, so choosing the current skin again does not switch it off and on.
    for (auto& other : skins)
      if (other->GetID() != skinId) other->Deactivate();
    auto found = std::ranges::find_if(skins, [=](auto& other) { return other->GetID() == skinId; });
    // For an id that none of them has, `skin` keeps pointing to the one before.
    if (found == skins.end()) return;
    (*found)->Activate();
    skin = *found;
  }

  void SetSign(int collectionId) override {
    // Setting the same sign again costs nothing. As the value starts at -1, a first call with -1
    // also ends here and leaves the sign as the scene has it.
    if (std::exchange(_sign, collectionId) == collectionId) return;
    auto* shown = settings->signs.Find(static_cast<Tornquil::Shop::CollectionType>(collectionId));
    // A collection without an entry, such as -1 for none, hides the sign.
    sign->Object().SetActive(shown);
    if (!shown) return;
    sign->SetSprite(shown->sprite);
    sign->SetColor(shown->color);
  }

 private:
  Asset<Settings> settings;
  std::vector<Ref<Skin::IProcessor>> skins;
  Ref<SceneObject> optionalRoot;  // only seen in a group
  std::vector<Ref<Engine::MeshRenderer>> renderers;
  Engine::OptionalRef<Engine::SpriteRenderer> sign;  // the map's pins have none
  FIELDS(settings, skins, optionalRoot, renderers, sign)

  void OnInit() override {
    // The skins have to be initialised before SetSkin activates one. The first in the list is the
    // one a pin starts with.
    for (auto& each : skins) each->Init();
    if (!skins.empty()) SetSkin(skins[0]->GetID());
  }
  void OnReset() override { Show(static_cast<int>(ColorGroupType::Default), false); }

  void Show(int groupId, bool hasGroup) {
    for (auto& renderer : renderers) renderer->SetSharedMaterial(settings->Of(groupId));
    optionalRoot->SetActive(hasGroup);
  }

  int _groupId = -1, _sign = -1;
};

static const NamedComponent<Processor> view("Pin.View");

}  // namespace Default
}  // namespace Vadirivu::VodavaVozazu::Pin::View
