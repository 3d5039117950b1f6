#include "puzzle/band/view/skin.h"

namespace Vadirivu::VodavaVozazu::Rubber::View {

namespace Skin {

const Settings* Find(const List& skins, int id) {
  auto skin = std::ranges::find(skins, id, &Settings::id);
  return skin == skins.end() ? nullptr : &*skin;
}

void Wear(const Settings& skin, bool glows, IProcessor& view) {
  auto& data = *skin.skinData;
  view.meshGenerator->SetSkin(data);
  view.material->SetSkin(data.material);
  view.highlight->Set(data.outlineIntensity, data.outlineWidth, glows ? data.glowColor : data.outlineColor);
}

}  // namespace Skin

namespace Collection::Default {

/// Dresses the band while it is the current one.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  int GetID() const override { return static_cast<int>(settings->collectionType); }
  int GetSkinID() const override { return _skin ? _skin->id : -1; }
  void Set(int skinId) override {
    auto* skin = Skin::Find(settings->skins, skinId);
    if (skin && std::exchange(_skin, skin) != skin) Wear();
    Changed.Raise(GetSkinID());
  }

  void OnActivate() override { Wear(); }
  void OnReset() override {
    Deactivate();
    _skin = nullptr;
  }
  void Wear() {
    if (_skin && IsActive()) Skin::Wear(*_skin, false, Data().view);
  }

  Asset<Settings> settings;
  FIELDS(settings)
  const Skin::Settings* _skin = nullptr;
};

static const NamedComponent<Processor> collection("Rubber.View.Collection");

}  // namespace Collection::Default

namespace Mesh {

using Tornquil::Shop::RubberMeshType, Tornquil::Shop::VarnShopItem;

/// Of a band in a shop window: it has no pins, so it lies on a spline of its own. The tube or the chain: the
/// other one is not seen.
namespace Shop {

class Processor : public ModuleProcessorBase<IProcessor> {
 public:
  RubberMeshType Type() const override {
    return pieces->IsEnabled() ? RubberMeshType::Mesh : RubberMeshType::Tube;
  }
  void SetSkin(const VarnShopItem& skin) override {
    bool isTube = skin.meshType == RubberMeshType::Tube;
    tube->SetEnabled(isTube);
    pieces->SetEnabled(!isTube);
    if (!isTube) pieces->SetChannels(skin.meshGeneratorChannels);
  }

 protected:
  Ref<Engine::TubeRenderer> tube;
  Ref<Engine::PiecesRenderer> pieces;
  FIELDS(tube, pieces)
};

static const NamedComponent<Processor> mesh("Rubber.View.Mesh.Shop");

}  // namespace Shop

/// Of a band on the board. Off its pins it is a ring.
namespace Default {

class Processor final : public Shop::Processor {
  void SetSplineObject(Engine::Spline& spline) override {
    tube->SetSpline(spline);
    pieces->SetSpline(spline);
  }
  void SetSkin(const VarnShopItem& skin) override {
    Shop::Processor::SetSkin(skin);
    ring->SetMesh(skin.torusMesh ? skin.torusMesh : _smoothRing);
  }
  void OnInit() override { _smoothRing = ring->GetMesh(); }

  Ref<Engine::MeshRenderer> ring;
  FIELDS(tube, pieces, ring)
  Engine::Shared<Engine::Mesh> _smoothRing;
};

static const NamedComponent<Processor> mesh("Rubber.View.Mesh");

}  // namespace Default
}  // namespace Mesh
}  // namespace Vadirivu::VodavaVozazu::Rubber::View
