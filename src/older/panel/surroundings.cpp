#include "engine/render/render_world.h"
#include "engine/render/renderer.h"
#include "older/data/options.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"
#include "stage/environment/environment.h"

namespace Vadirivu::Older {

constexpr Option onPaper("PAPER_FOLD_BACKGROUND"), plainGround("SIMPLE_BACKGROUND"),
    touches("ACTIVE_DEBUG_SPHERES");

/// Things that developers can put below the board and round its pins, anew on each level.
class Surroundings final : public Engine::Component {
 public:
  void Refresh() {
    while (!Object().Children().empty()) Object().Children().back()->Destroy();
    auto& board = *Game::Get().Level().gameplay;
    if (onPaper.Get()) AddPaper(board.field->Bounds());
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
    co_await NextFrame(token);
    Refresh();
  }

  /// It frames all that stands there.
  void AddPaper(const Engine::Bounds& bounds) {
    constexpr float margin = 2, ground = 0.39f;
    auto& sheet = paper.Clone(Object()).transform;
    sheet.SetPosition({ground, bounds.center.y, bounds.center.z});
    sheet.SetLocalScale({2 * bounds.extents.z + margin, 2 * bounds.extents.y + margin, 1});
  }
  /// Without the pattern of the ground, which stays when the level goes.
  void SetPlain(bool isPlain) {
    static const int pattern = Engine::PropertyId("_MainTex");
    if (isPlain == std::exchange(_isPlain, isPlain)) return;
    auto& background = *SharedData::DI().TryResolve<Sprocklet::Environment::IProcessor>().background;
    auto* ground = background.view->ScaleRoot().Object().TryGet<Engine::MeshRenderer>();
    if (!ground) return;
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
          for (auto* below : Game::Get().Level().Object().All<Surroundings>()) below->Refresh();
        });
  };
  add("Folded paper below the board", onPaper);
  add("Ground without a pattern", plainGround);
  add("Show where pins are touched", touches);
  page.Switch(
      "Rougher edges", [] { return Engine::RenderWorld::Get().samples == 2; },
      [](bool are) { Engine::RenderWorld::Get().samples = are ? 2 : 4; });
});

}  // namespace Vadirivu::Older
