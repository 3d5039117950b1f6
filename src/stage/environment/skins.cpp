#include "engine/platform/screen.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "services/variants/choice.h"
#include "stage/environment/background.h"

namespace Vadirivu::Sprocklet::Environment::Background::View {

namespace Skin {

/// Things that are there or not.
namespace Default {

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return id; }

 protected:
  void OnActivate() override { root->SetActive(true); }
  void OnDeactivate() override { root->SetActive(false); }

 private:
  int id = 0;
  Ref<SceneObject> root;
  FIELDS(id, root)
};
static const NamedComponent<Processor> skin("BackgroundSkin");

}  // namespace Default

/// The same ground in other materials. Their patterns can keep their size while the ground is scaled.
namespace MaterialBased {

enum class TilingType { None, Const, ScaleBased };
VALUES(TilingType, None, Const, ScaleBased)

struct TilingPreset {
  TilingType tilingType = TilingType::None;
  Vector2 constTiling{1};
  float relativeScale = 1, relativeTiling = 1;
  FIELDS(tilingType, constTiling, relativeScale, relativeTiling)

  Vector2 GetTiling(const Vector3& scale) const {
    if (tilingType != TilingType::ScaleBased) return constTiling;
    return Vector2(scale.x, scale.z) * (relativeTiling / relativeScale);
  }
};

struct MaterialInfo {
  Engine::Shared<Engine::Material> Material;
  Asset<MaterialBased::TilingPreset> TilingPreset;
  FIELDS(Material, TilingPreset)
};

/// A thing that lies on the ground at the edge of the view. It is made for a view that is 10 wide.
struct Decoration {
  Ref<Transform> thing;
  Vector2 place{0.5f};  // of a phone's screen, 0 to 1
  float height = 0.2f;  // of its middle above the ground
  FIELDS(thing, place, height)

  /// As far from its edges of the screen as on a phone, whatever the shape of the window.
  Vector3 Place() const {
    float played = Camera::PlayedAspect();
    auto edge = glm::round(place);
    return {edge + (place - edge) * Vector2(played / Engine::Screen::Get().Aspect(), played * 16 / 9), 0};
  }
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return id; }
  void Refresh() override {
    static const int texture = Engine::PropertyId("_MainTex");
    for (std::size_t i = 0; i < materials.size(); ++i)
      if (auto& tiling = *materials[i].TilingPreset; tiling.tilingType != TilingType::None)
        view->OwnMaterial(static_cast<int>(i))
            .SetTextureScale(texture, tiling.GetTiling(view->Object().transform.LocalScale()));
    float width = VisibleWidth(*_camera);
    for (auto& system : particles) system->Object().transform.SetLocalScale(0.2f * width);
    Decorate();
  }

 protected:
  void OnInit() override { _camera = SharedData::DI().TryResolve<Camera::IProcessor>(); }
  void OnActivate() override {
    root->SetActive(true);
    std::vector<Engine::Shared<Engine::Material>> shown;
    for (auto& material : materials) shown.push_back(material.Material);
    // The splash, which takes the colour behind the scene, then looks as if the ground came nearer.
    static const int color = Engine::PropertyId("_Color");
    if (!shown.empty()) _camera->main->SetBackgroundColor(shown[0]->GetColor(color));
    view->SetSharedMaterials(std::move(shown));
    if (!decorations.empty()) RunTick(Phase::PostLateUpdate);
  }
  void OnDeactivate() override {
    root->SetActive(false);
    StopTick();
  }
  void OnTick(float) override {
    if (_camera->bounds->zoom == 0) Decorate();
  }

 private:
  /// At the edges, wherever the camera looks from. When the player looks closer, they stay behind; on a board
  /// that is longer than the screen they would be in the way.
  void Decorate() {
    bool isWhole = glm::length(_camera->bounds->ScrollSize()) < 0.01f;
    float width = VisibleWidth(*_camera), ground = view->Object().transform.Position().x;
    for (auto& decoration : decorations) {
      auto& thing = *decoration.thing;
      thing.Object().SetActive(isWhole);
      auto ray = _camera->main->ViewportPointToRay(decoration.Place());
      float distance;
      if (!ray.Meets({ground - decoration.height * width / 10, 0, 0}, {-1, 0, 0}, distance)) continue;
      thing.SetPosition(ray.At(distance));
      thing.SetLocalScale(width / 10);
    }
  }

  int id = 0;
  Ref<SceneObject> root;
  Ref<Engine::MeshRenderer> view;
  std::vector<MaterialInfo> materials;
  std::vector<Ref<Engine::ParticleSystem>> particles;
  std::vector<Decoration> decorations;
  FIELDS(id, root, view, materials, particles, decorations)

  Ref<Camera::IProcessor> _camera;
};
static const NamedComponent<Processor> skin("BackgroundSkin.Material");

}  // namespace MaterialBased

}  // namespace Skin

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  ViewType ViewTypeID() const override { return _viewType; }
  int SkinID() const override { return _skinId; }
  Transform& ScaleRoot() const override { return *scaleRoot; }

  void SetViewType(ViewType type) override {
    if (type == _viewType || !viewTypes.Find(type)) return;
    Select(type, _skinId);
    _viewType = type;
  }
  void SetSkin(int id) override {
    if (id != _skinId && Select(_viewType, id)) _skinId = id;
  }
  void Refresh() override {
    Select(_viewType, _skinId);
    if (!_skin) return;
    _skin->Choose();  // another level may have another one
    (*_skin)->Refresh();
  }

 protected:
  void OnInit() override {
    for (auto& [type, skins] : viewTypes)
      for (auto& skin : skins) skin.Init();
    SetViewType(ViewType::Default);
  }

 private:
  /// False when there is no such skin, and when it is the current one.
  bool Select(ViewType type, int id) {
    auto* skins = viewTypes.Find(type);
    if (!skins) return false;
    auto found = std::ranges::find_if(*skins, [&](auto& skin) { return skin->GetID() == id; });
    if (found == skins->end() || &*found == _skin) return false;
    if (_skin) (*_skin)->Deactivate();
    _skin = &*found;
    (*_skin)->Activate();
    (*_skin)->Refresh();
    return true;
  }

  Ref<Transform> scaleRoot;
  ListedDictionary<ViewType, std::vector<Choice<Skin::IProcessor>>> viewTypes;
  FIELDS(scaleRoot, viewTypes)

  ViewType _viewType = ViewType::None;
  int _skinId = -1;
  Choice<Skin::IProcessor>* _skin = nullptr;
};
static const NamedComponent<Processor> view("BackgroundView");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::Environment::Background::View
