/*
 * Dresses the bands of a level and changes their look during play. View, vibration, materials and
 * palette are saved as preferences and applied to the bands at once, while shadows, outlines and
 * detail are only applied. `Begin` has to come first, because it sets `_level` and collects the
 * values that `SetVibrating` switches.
 */
#include "older/level/looks.h"

#include "engine/render/camera.h"
#include "engine/render/highlight.h"
#include "older/data/options.h"
#include "services/progress/game_data.h"
#include "services/progress/skins.h"
#include "stage/camera/camera.h"

namespace Vadirivu::Older {

using namespace VodavaVozazu;
using Rubber::View::Shadow::ShadowType;

static Engine::Preferences& Store() {
  return Engine::Preferences::Get();
}

static const SubColorModifier shade({0.12f, 0.12f, 0.12f, 0});

// Call it once for each instance: a second call would subscribe again and append to `_stillness`
// again.
void Looks::Begin(const VodavaVozazu::Level::IProcessor& level) {
  _level = level;
  for (auto& band : level.rubbers) {
    _stillness.push_back(&band->view->material->GetFloat("_VibrationPower", 10));
    // In the plain look a new skin needs the whole of `Dress`; otherwise only the outline has to
    // follow.
    band->view->collection->Changed.Subscribe(
        Token(), [this, &band = *band->view](int) { IsPlain() ? Dress(band) : SetOutline(band); });
    if (IsPlain()) Dress(*band->view);
    // Where bands cover others, the lowest lie in the shade.
    auto points = band->path->Points();
    // The lowest are those whose first point is less than 0.01 from x = 0. `front` needs the check
    // for empty points.
    if (Has(GameData::LevelFlags, LevelFlags::Majong) && !points.empty() &&
        std::abs(points.front()->Position().x) < 0.01f)
      band->view->material->MainColor().AddModifier(shade, 0);
  }
  // Simple materials keep the bands still, even if vibration is saved as on.
  SetVibrating(IsVibrating() && !IsSimple());
  // Hands back the saved value, so nothing is written, but the camera, lights and outlines of this
  // level take it on.
  Set2D(Is2D());
  // The size depends on the camera's position, which may change from frame to frame, so it is
  // worked out late in each one.
  Engine::EachFrame(Phase::PostLateUpdate, Token(), [] {
    if (Is2D()) Flatten();
  });
}

// From above

static constexpr const char *view = "ActiveGameView", *flatView = "CameraLogic.AdaptiveCamera2D",
                            *deepView = "CameraLogic.AdaptiveCamera3D";

/// None when its data is damaged.
static Engine::Camera* Eye() {
  return MainCamera().EngineCamera();
}
bool Looks::Is2D() {
  // Any other text, or none, counts as the deep view.
  return Store().Text(view) == flatView;
}
void Looks::Set2D(bool is2D) {
  if (is2D != Is2D()) Keep(view, is2D ? flatView : deepView);
  if (auto* eye = Eye()) eye->isOrthographic = is2D;
  for (auto* light : Engine::LiveOnes<Engine::Light>()) light->shadowStrength = is2D ? 0 : 1;
  for (auto& band : _level->rubbers) SetOutline(*band->view);
}
/// The visible part stays the same.
void Looks::Flatten() {
  // Half the height that the perspective view shows at x = 0, for a camera at negative x: at -10
  // with a field of view of 60 degrees, 10 * tan(30°) is about 5.77.
  if (auto* eye = Eye())
    eye->orthographicSize =
        -eye->Object().transform.Position().x * std::tan(glm::radians(eye->fieldOfView) / 2);
}

// Bands

static constexpr const char* vibration = "ACTIVE_VIBRATION";

bool Looks::IsVibrating() {
  return Store().Int(vibration, 1) != 0;
}
void Looks::SetVibrating(bool isVibrating) {
  if (isVibrating != IsVibrating()) Keep(vibration, isVibrating ? 1 : 0);
  // An active entry holds its band still, so switching vibration on deactivates them.
  for (auto* still : _stillness) isVibrating ? still->Deactivate() : still->Activate();
  for (auto& band : _level->rubbers) band->view->material->Refresh();
}

static constexpr const char* materials = "ShaderChangeState";

bool Looks::IsSimple() {
  return Store().Text(materials) == "Simple";
}
void Looks::SetSimple(bool isSimple) {
  Keep(materials, isSimple ? "Simple" : "Complex");
  // Vibration goes along with the materials, so its saved value is replaced, too.
  SetVibrating(!isSimple);
  for (auto& band : _level->rubbers) Dress(*band->view);
}

static constexpr const char* palette = "MaterialPalette";

const MaterialPalette& Looks::Palette() const {
  // Static, as the caller gets a reference to it.
  static const MaterialPalette none;
  if (palettes->empty()) return none;
  auto found = std::ranges::find(*palettes, Store().Text(palette), &MaterialPalette::type);
  // An unknown or unsaved type falls back to the first palette.
  return found == palettes->end() ? palettes->front() : *found;
}
void Looks::SetPalette(const std::string& type) {
  // Saved first, because `Dress` looks the palette up by the saved type.
  Keep(palette, type);
  for (auto& band : _level->rubbers) Dress(*band->view);
}

static Tornquil::Shop::CollectionType ColorOf(const Rubber::View::IProcessor& band) {
  return static_cast<Tornquil::Shop::CollectionType>(band.collection->GetID());
}
static const Tornquil::Shop::VarnShopItem& SkinOf(const Rubber::View::IProcessor& band) {
  return *Tornquil::Shop::SkinCollections::Of(ColorOf(band)).Find(band.collection->GetSkinID()).skinData;
}
/// Without depth and shadows, only the outline separates the bands.
void Looks::SetOutline(Rubber::View::IProcessor& band) const {
  auto& skin = SkinOf(band);
  float width = Is2D() ? Palette().outline2D : Palette().outline;
  auto* color = Palette().outlineColors.Find(ColorOf(band));
  // A palette width of 0 or less leaves the width to the skin, just as a colour missing from the
  // palette does.
  band.highlight->SetWidth(width > 0 ? width : skin.outlineWidth);
  band.highlight->SetColor(color ? *color : skin.outlineColor);
}

void Looks::Dress(Rubber::View::IProcessor& band) const {
  static const int mainTex = Engine::PropertyId("_MainTex"), mainTex2 = Engine::PropertyId("_MainTex2"),
                   matCap = Engine::PropertyId("_MatCap"), shade = Engine::PropertyId("_SColor"),
                   shine = Engine::PropertyId("_HColor");
  auto& skin = SkinOf(band);
  auto& wanted = Palette();
  // A copy, so that the changes below don't reach the material that the skin itself holds.
  auto look = *skin.material;
  if (IsPlain()) {
    for (int texture : {mainTex, mainTex2}) look.SetTexture(texture, {});
    look.SetTexture(matCap, wanted.matCap);
  }
  if (wanted.isFlat)
    for (int tint : {shade, shine}) look.SetColor(tint, Color(1));
  // Only the plain look puts on the changed copy; otherwise the band gets the skin's own material.
  band.material->SetSkin(IsPlain() ? Engine::Shared(std::move(look)) : skin.material);
  SetOutline(band);
}

void Looks::SetShadows(ShadowType type) const {
  for (auto& band : _level->rubbers) band->view->SetShadow(type);
}
void Looks::SetOutlined(bool isOutlined) const {
  // Reaches every live highlight, not just those of the bands in `_level`.
  for (auto* outline : Engine::LiveOnes<Engine::Highlight>()) outline->isHidden = !isOutlined;
}
void Looks::SetDetail(int sides) const {
  for (auto* tube : Object().All<Engine::TubeRenderer>()) tube->sides = sides;
}

static const NamedComponent<Looks> looks("Older.Looks");

}  // namespace Vadirivu::Older
