#include "puzzle/board/pin/view.h"

#include "engine/render/renderer.h"

namespace Vadirivu::VodavaVozazu::Pin::View {

namespace Skin::Default {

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

struct Settings {
  ListedDictionary<ColorGroupType, Shared<Material>> materials;
  Shared<Material> fallbackMaterial;
  FIELDS(materials, fallbackMaterial)

  const Shared<Material>& Of(int groupId) const {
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
    Show(groupId, groupId != -1);
    GroupChanged.Raise(groupId);
  }

  void SetSkin(int skinId) override {
    for (auto& other : skins)
      if (other->GetID() != skinId) other->Deactivate();
    auto found = std::ranges::find_if(skins, [=](auto& other) { return other->GetID() == skinId; });
    if (found == skins.end()) return;
    (*found)->Activate();
    skin = *found;
  }

 private:
  Asset<Settings> settings;
  std::vector<Ref<Skin::IProcessor>> skins;
  Ref<SceneObject> optionalRoot;  // only seen in a group
  std::vector<Ref<Engine::MeshRenderer>> renderers;
  FIELDS(settings, skins, optionalRoot, renderers)

  void OnInit() override {
    for (auto& each : skins) each->Init();
    if (!skins.empty()) SetSkin(skins[0]->GetID());
  }
  void OnReset() override { Show(static_cast<int>(ColorGroupType::Default), false); }

  void Show(int groupId, bool hasGroup) {
    for (auto& renderer : renderers) renderer->SetSharedMaterial(settings->Of(groupId));
    optionalRoot->SetActive(hasGroup);
  }

  int _groupId = -1;
};

static const NamedComponent<Processor> view("Pin.View");

}  // namespace Default
}  // namespace Vadirivu::VodavaVozazu::Pin::View
