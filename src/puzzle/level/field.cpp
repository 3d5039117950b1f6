/*
 * Keeps the box that encloses the board, grown from the places and bounds of its objects. It
 * starts as a default from the settings, and each refresh that finds something replaces it, for
 * the whole level or for one part of it.
 */
#include "puzzle/level/gameplay.h"
#include "puzzle/level/level_queries.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Field::Default {

struct Settings {
  Engine::Bounds defaultBounds;
  FIELDS(defaultBounds)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Engine::Bounds Bounds() const override { return _bounds; }

  void Refresh() override {
    auto& level = *Data().level;
    if (level.pins.empty()) return;
    // Begins anew at a pin: the old box could only grow. Without pins it stays as it was.
    _bounds = {level.pins[0]->root->Position()};
    for (auto& pin : level.pins) {
      _bounds.Encapsulate(pin->root->Position());
      // Both paths count in full, so that a pin stays inside wherever it is dragged or moved.
      for (auto& point : pin->dragPath->Points()) _bounds.Encapsulate(point);
      for (auto& point : pin->pathMover->Path()) _bounds.Encapsulate(point);
    }
    for (auto& collectable : level.collectables) _bounds.Encapsulate(collectable->Position());
    for (auto& zone : level.zones) _bounds.Encapsulate(zone->Bounds());
    for (auto& gate : level.gates) _bounds.Encapsulate(gate->Bounds());
    for (auto& target : level.hittableTargets) _bounds.Encapsulate(target->Bounds());
  }

  void Refresh(int subLevel) override {
    auto points = LevelExtensions::GetObjectsPointsInSubLevel(*Data().level, subLevel);
    if (points.empty()) return;
    _bounds = {points[0]};
    for (auto& point : points) _bounds.Encapsulate(point);
  }

 private:
  Asset<Settings> settings;
  FIELDS(settings)

  void OnInit() override { _bounds = settings->defaultBounds; }

  Engine::Bounds _bounds;  // of the last level, until the next one stands
};

static const NamedComponent<Processor> field("Puzzle.Field");

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Field::Default
