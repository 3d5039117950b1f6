/*
 * Gathers the lines of the bands on the board and sets the lock point of each zip of the level's
 * item from them. This is done once a level has loaded, and again whenever a band's collapse stops
 * or a band raises Collected. The subscriptions to the bands hang on the token of _level, which
 * starts anew with each level and is cancelled when it unloads.
 */
#include "puzzle/level/gameplay.h"
#include "puzzle/zips/lock_points.h"
#include "toolkit/geometry.h"

/// The thing on the board can be opened only up to the first band that lies over each of its zips.
namespace Vadirivu::VodavaVozazu::Gameplay::Bridge::RebuildZipItemLockPoints {

class Processor final : public ActivatableProcessorBase<IProcessor> {
  bool GetBaseActiveState() const override { return true; }

  void OnActivate() override {
    auto& loader = *Data().gameplay.loader;
    loader.Loaded.Subscribe(ActivatableToken(), [this](int) { OnLoaded(); });
    loader.Unloaded.Subscribe(ActivatableToken(), [this] { _level.Cancel(); });
  }

  void OnLoaded() {
    _level.Restart();
    auto& level = *Data().gameplay.level;
    // Without the item no band is subscribed to, so Rebuild may use zipItem unchecked.
    if (!level.zipItem) return;
    for (auto& band : level.rubbers) {
      band->animator->collapse->Stopped.Subscribe(_level.Token(), [this](int) { Rebuild(); });
      band->provider->Collected.Subscribe(_level.Token(), [this](auto...) { Rebuild(); });
    }
    Rebuild();
  }

  void Rebuild() {
    auto& level = *Data().gameplay.level;
    // Collected from scratch each time. A band with fewer than two active points adds nothing, as
    // its ToLines is empty.
    std::vector<ZipPuzzle::Line> lines;
    for (auto& band : level.rubbers)
      for (auto& [left, right] : band->path->ToLines())
        lines.push_back({ToZY(left->Position()), ToZY(right->Position())});
    for (auto& zip : level.zipItem->zips) SetLockPoint(*zip, lines, level.zipItem->BlockPointOffset);
  }

  CancellationSource _level{Token()};
};

static const NamedComponent<Processor> bridge("Puzzle.Bridge.ZipItemLockPoints");

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Bridge::RebuildZipItemLockPoints
