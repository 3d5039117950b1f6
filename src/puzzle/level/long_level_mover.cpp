#include "puzzle/level/gameplay.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"

/// Climbs a long level with the play: the lowest band that is left stays near the lower edge of the screen. Where the player
/// has moved the view, it stays until another band is the lowest.
namespace Vadirivu::VodavaVozazu::Gameplay::Bridge::LongLevelMover {

struct Settings {
  Vector3 upAxis{0, 1, 0};
  float offset = 0;
  FIELDS(upAxis, offset)
};

class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }
  void OnActivate() override { RunTick(); }
  void OnDeactivate() override { StopTick(); }

  void OnTick(float) override {
    if (!Has(GameData::LevelFlags, LevelFlags::Long)) return;
    auto lowest = FindLowest();
    if (!lowest) return;
    auto& bounds = *_camera->bounds;
    auto up = Engine::Normalized(settings->upAxis);
    float height = glm::dot(*lowest - bounds.bounds.center + bounds.bounds.extents, up);
    Vector2 scroll(0, std::max(0.f, height) - bounds.ScrollSize().y / 2 + settings->offset);
    if (scroll == _scroll && bounds.scroll != Vector2(0)) return;
    bounds.scroll = _scroll = scroll;
    bounds.Refresh();
    if (!SharedData::IsFirstLoop) return;
    bounds.RefreshImmediately();
    _camera->Blender().RefreshImmediately();
  }

  /// Of bands, and of what lies there for them. A point that moves or hangs counts where its pin is.
  std::optional<Vector3> FindLowest() const {
    auto& level = *Data().gameplay.level;
    std::optional<Vector3> lowest;
    auto take = [&](const Vector3& place) {
      if (!lowest || glm::dot(place - *lowest, settings->upAxis) < 0) lowest = place;
    };
    for (auto& rubber : level.rubbers) {
      if (rubber->path->GetActivePointsCount() < 2) continue;
      for (auto* point : rubber->path->ToActivePoints()) {
        auto place = point->Position();
        if (point->GetFlags() != Rubber::Point::Flags::None)
          if (Ref<Pin::IProcessor> pin = LevelExtensions::FindPin(level, *point))
            place = pin->root->Position();
        take(place);
      }
    }
    if (!lowest) return lowest;
    // The dish would cover a pick-up right below it.
    constexpr float reach = 2;
    float end = glm::dot(*lowest, settings->upAxis) - reach;
    for (auto& collectable : level.collectables)
      if (auto place = collectable->Position();
          !collectable->IsCollected() && glm::dot(place, settings->upAxis) > end)
        take(place);
    return lowest;
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  Vector2 _scroll{0};  // a new level has none
};

static const NamedComponent<Processor> bridge("Puzzle.Bridge.LongLevelMover");

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Bridge::LongLevelMover
