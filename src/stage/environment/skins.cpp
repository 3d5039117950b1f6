/*
 * Gives the ground its look. The view keeps a list of skins for each view type and has at most one
 * of them active; changes of type or skin go through Select, which swaps the skins and refreshes
 * the new one. The tint belongs to the view and is handed to the skin at each refresh, so it
 * outlasts a change of skin. Skins are initialised before one is activated, because the material
 * skin fetches the camera in Init and needs it to refresh.
 */
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "services/variants/choice.h"
#include "stage/environment/background.h"

namespace Vadirivu::Sprocklet::Environment::Background::View {

namespace Skin {

/// Things that are there or not.
namespace Default {

// It overrides neither Refresh nor GroundColor, so a tint leaves it as it is and it reports the
// default colour.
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

/// In another hue, but as strong as before: a tint alone makes the opposite colour grey.
static Color Tinted(const Color& ground, const Color& tint) {
  auto strength = [](const Color& color) {
    return std::max({color.r, color.g, color.b}) - std::min({color.r, color.g, color.b});
  };
  Color mixed = ground * tint;
  // Ground (0.2, 0.6, 0.4) with tint (1, 0.5, 1) mixes to (0.2, 0.3, 0.4). The strength fell from
  // 0.4 to 0.2, so the channels are spread twice as far from their middle of 0.3, which gives
  // (0.1, 0.3, 0.5).
  float middle = (mixed.r + mixed.g + mixed.b) / 3, now = strength(mixed);
  // A mixture that is almost grey has no hue to bring out, and dividing by its strength would blow
  // up tiny differences. The lower bound of 1 keeps a tint that adds strength from being dulled.
  float more = now > 0.01f ? std::max(strength(ground) / now, 1.f) : 1;
  auto spread = [=](float part) { return std::clamp(middle + (part - middle) * more, 0.f, 1.f); };
  return {spread(mixed.r), spread(mixed.g), spread(mixed.b), mixed.a};
}

/// The same ground in other materials. Their patterns can keep their size while the ground is scaled.
namespace MaterialBased {

NAMED_ENUM(TilingType, None, Const, ScaleBased)

struct TilingPreset {
  TilingType tilingType = TilingType::None;
  Vector2 constTiling{1};
  float relativeScale = 1, relativeTiling = 1;
  FIELDS(tilingType, constTiling, relativeScale, relativeTiling)

  Vector2 GetTiling(const Vector3& scale) const {
    if (tilingType != TilingType::ScaleBased) return constTiling;
    // With a scale of 10 by 6, a relativeScale of 5 and a relativeTiling of 2, the tiling is 4 by
    // 2.4, so the pattern keeps its size as the ground grows. relativeScale must not be 0.
    return Vector2(scale.x, scale.z) * (relativeTiling / relativeScale);
  }
};

struct MaterialInfo {
  Engine::Shared<Engine::Material> Material;
  Asset<MaterialBased::TilingPreset> TilingPreset;
  FIELDS(Material, TilingPreset)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return id; }
  Color GroundColor() const override { return _groundColor; }
  void Refresh(const Color& tint) override {
    static const int texture = Engine::PropertyId("_MainTex"), top = Engine::PropertyId("_Color"),
                     bottom = Engine::PropertyId("_Color2");
    // Colours are read from the listed material and written to the renderer's own one. Reading
    // back the own one would add the tint again at each refresh.
    for (std::size_t i = 0; i < materials.size(); ++i)
      for (int color : {top, bottom})
        view->OwnMaterial(static_cast<int>(i))
            .SetColor(color, Tinted(materials[i].Material->GetColor(color), tint));
    // Read after the tinting, so GroundColor tells what is on the screen.
    if (!materials.empty()) _groundColor = view->OwnMaterial().GetColor(top);
    for (std::size_t i = 0; i < materials.size(); ++i)
      if (auto& tiling = *materials[i].TilingPreset; tiling.tilingType != TilingType::None)
        view->OwnMaterial(static_cast<int>(i))
            .SetTextureScale(texture, tiling.GetTiling(view->Object().transform.LocalScale()));
    float width = VisibleWidth(*_camera);
    for (auto& system : particles) system->Object().transform.SetLocalScale(0.2f * width);
  }

 protected:
  void OnInit() override { _camera = SharedData::DI().TryResolve<Camera::IProcessor>(); }
  void OnActivate() override {
    root->SetActive(true);
    std::vector<Engine::Shared<Engine::Material>> shown;
    for (auto& material : materials) shown.push_back(material.Material);
    // The order of the list is kept, because Refresh reaches the materials by the same index. They
    // come without a tint, which the Refresh that follows in Select puts on.
    view->SetSharedMaterials(std::move(shown));
  }
  void OnDeactivate() override { root->SetActive(false); }

 private:
  int id = 0;
  Ref<SceneObject> root;
  Ref<Engine::MeshRenderer> view;
  std::vector<MaterialInfo> materials;
  std::vector<Ref<Engine::ParticleSystem>> particles;
  FIELDS(id, root, view, materials, particles)

  Ref<Camera::IProcessor> _camera;
  Color _groundColor;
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
    // The result doesn't matter here: the type changes even if it has no skin with the current id,
    // and the old skin then stays active.
    Select(type, _skinId);
    _viewType = type;
    ViewTypeChanged.Raise(type);
  }
  void SetSkin(int id) override {
    if (id == _skinId || !Select(_viewType, id)) return;
    _skinId = id;
    SkinChanged.Raise(id);
  }
  void SetColorBehind(const Color& color) override {
    constexpr float share = 0.35f;
    // Mixed from the default colour each time, so repeated calls don't add up.
    _tint = Engine::Mix(Color(), color, share);
    Refresh();
  }
  Color GroundColor() const override { return _skin ? (*_skin)->GroundColor() : Color(); }
  void Refresh() override {
    Select(_viewType, _skinId);
    if (!_skin) return;
    _skin->Choose();  // another level may have another one
    (*_skin)->Refresh(_tint);
  }

 protected:
  void OnInit() override {
    for (auto& [type, skins] : viewTypes)
      for (auto& skin : skins) skin.Init();
    // After the loop, since this may already activate a skin. With no skin id chosen yet, it
    // usually just sets the type.
    SetViewType(baseViewType);
  }

 private:
  /// False when there is no such skin, and when it is the current one.
  bool Select(ViewType type, int id) {
    auto* skins = viewTypes.Find(type);
    if (!skins) return false;
    // The first match wins, so a second skin with the same id in a list is not reached.
    auto found = std::ranges::find_if(*skins, [&](auto& skin) { return skin->GetID() == id; });
    if (found == skins->end() || &*found == _skin) return false;
    if (_skin) (*_skin)->Deactivate();
    _skin = &*found;
    (*_skin)->Activate();
    (*_skin)->Refresh(_tint);
    return true;
  }

  Ref<Transform> scaleRoot;
  ListedDictionary<ViewType, std::vector<Choice<Skin::IProcessor>>> viewTypes;
  ViewType baseViewType = ViewType::Default;
  FIELDS(scaleRoot, viewTypes, baseViewType)

  ViewType _viewType = ViewType::None;
  int _skinId = -1;
  Color _tint;
  // Points into the lists of viewTypes, so these must not grow or be replaced while a skin is
  // current.
  Choice<Skin::IProcessor>* _skin = nullptr;
};
static const NamedComponent<Processor> view("BackgroundView");

}  // namespace Default

}  // namespace Vadirivu::Sprocklet::Environment::Background::View
