/*
 * Lays optional paper, marks and a plain ground around a level, as four saved options tell. The
 * component builds them a frame after it was created, and the switches of the panel store an
 * option and then refresh what the current level holds. Paper and marks are children of the
 * component and go with it, but the ground belongs to the environment and has to be put back.
 */
#include "engine/render/render_world.h"
#include "engine/render/renderer.h"
#include "older/data/options.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"
#include "services/saving/saver.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::Older {

constexpr Option onPaper("PAPER_FOLD_BACKGROUND"), inTheDark("DARK_BACKGROUND"),
    plainGround("SIMPLE_BACKGROUND"), touches("System.BooleanActiveDebugVisibleSphereCollidersKey");

/// Things that developers can put below the board and round its pins, anew on each level.
class Surroundings final : public Engine::Component {
 public:
  // Builds everything anew from the options, so it can run at any time once the board is there.
  // The loop relies on `Destroy` taking the child out of the list at once.
  void Refresh() {
    while (!Object().Children().empty()) Object().Children().back()->Destroy();
    auto& level = Game::Get().Level();
    auto& board = *level.gameplay;
    // Dark wins when both papers are on: 2 is saved, not 1.
    Saver().Serialize(inTheDark.Get() ? 2 : onPaper.Get() ? 1 : 0, "SettingNumber");
    bool isPlainLevel = !level.IsInRow() && !level.Is(LevelFlags::Gem);  // the others keep their ground
    if (isPlainLevel && (onPaper.Get() || inTheDark.Get())) AddPaper(board.field->Bounds());
    if (touches.Get())
      for (auto& pin : board.level->pins)
        touch.Clone(Object()).transform.SetPosition(pin->Object().transform.Position());
    SetPlain(plainGround.Get());
  }
  FIELDS(paper, touch)

 private:
  void OnCreate() override { Start(Token()).Forget(); }
  void OnDestroy() override { SetPlain(false); }
  Task<> Start(CancellationToken token) {
    // `Game::Run` clones the level first and sets it up afterwards, so in the first moment there
    // is no board to measure.
    co_await NextFrame(token);
    Refresh();
  }

  /// It frames all that stands there, and reaches the top of the view.
  void AddPaper(const Engine::Bounds& bounds) {
    static const int light = Engine::PropertyId("_Color"), fold = Engine::PropertyId("_Color2");
    constexpr float margin = 1, ground = 0.39f;
    auto& eye = *MainCamera().EngineCamera();
    auto ray = eye.ViewportRay({0.5f, 1});
    float distance = 0;
    // Where the upper edge of the view meets the plane of the sheet. The distance along that ray
    // gives the height to be covered.
    ray.Meets({ground, 0, 0}, {-1, 0, 0}, distance);
    float bottom = bounds.Min().y - margin,
          top = std::max(bounds.Max().y + margin, ray.At(distance).y + margin);
    auto& sheet = paper.Clone(Object());
    // Its middle lies halfway: from -5 to 9 that is 2, with a height of 14. An extent of 3 along z
    // makes it 2 * (3 + 1) = 8 wide.
    sheet.transform.SetPosition({ground, (top + bottom) / 2, bounds.center.z});
    sheet.transform.SetLocalScale({2 * (bounds.extents.z + margin), top - bottom, 1});
    if (!inTheDark.Get()) return;
    auto& material = sheet.Get<Engine::MeshRenderer>().OwnMaterial();
    material.SetColor(light, {0.2f, 0.22f, 0.42f, 1});
    material.SetColor(fold, {0.11f, 0.12f, 0.27f, 1});
  }
  /// Without the pattern of the ground, which stays when the level goes.
  void SetPlain(bool isPlain) {
    static const int pattern = Engine::PropertyId("_MainTex");
    // Stores the new state and compares the old one. A repeated call ends here, and so does
    // `OnDestroy` when the ground was never plain.
    if (isPlain == std::exchange(_isPlain, isPlain)) return;
    auto& background = *SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background;
    auto* ground = background.view->ScaleRoot().Object().TryGet<Engine::MeshRenderer>();
    if (!ground) return;
    // Both directions start from the shared materials and a refreshed background; the pattern is
    // taken away after that, or the refresh could bring it back.
    auto shared = ground->SharedMaterials();
    ground->SetSharedMaterials(std::move(shared));
    background.Refresh();
    if (isPlain) ground->OwnMaterial().SetTexture(pattern, {});
  }

  Template<> paper, touch;
  bool _isPlain = false;
};
static const NamedComponent<Surroundings> surroundings("Older.Surroundings");

static const Debug::Rows rows("Looks", [](Debug::Page& page) {
  if (&Game::Get() == &None<Game>()) return;
  auto add = [&page](const char* name, const Option& option) {
    page.Switch(
        name, [&option] { return option.Get(); },
        [&option](bool isOn) {
          option.Set(isOn);
          // The option is set first, because `Refresh` reads it.
          for (auto* below : Game::Get().Level().Object().All<Surroundings>()) below->Refresh();
        });
  };
  add("Folded paper below the board", onPaper);
  add("Dark paper below the board", inTheDark);
  add("Ground without a pattern", plainGround);
  add("Show where pins are touched", touches);
  page.Switch(
      "Rougher edges", [] { return Engine::RenderWorld::Get().samples == 2; },
      [](bool are) { Engine::RenderWorld::Get().samples = are ? 2 : 4; });
});

}  // namespace Vadirivu::Older
