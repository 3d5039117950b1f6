/*
 * Holds the zips of a level and the thing under them, turns them into a saved state and back, and
 * finds where locked zips hold those below. The processor makes the thing from its config and
 * takes zips out of a pool. SetState replaces the thing but only adds zips, so those of an earlier
 * level must be gone by a reset, and RebuildLockPoints has to follow it.
 */
#include "zip/container.h"

#include "puzzle/zips/config.h"
#include "puzzle/zips/lock_points.h"
#include "toolkit/geometry.h"

namespace Vadirivu::ZipPuzzle {

std::vector<Ref<Zip::ZipLock>> ZipContainer::Zips() const {
  std::vector<Ref<Zip::ZipLock>> zips;
  for (auto& placed : _placed) zips.push_back(placed.zip);
  zips.insert(zips.end(), item->zips.begin(), item->zips.end());
  return zips;
}

void ZipContainer::SetState(const Save::ZipContainerStateData& state) {
  SetItem(state.Item.Id);
  item->Restore(state.Item.Progress);
  for (auto& saved : state.Zips) {
    Ref zip = TryAddZip(saved.Layer, saved.StartLayerPoint, saved.EndLayerPoint);
    // One that crosses a zip added before it is left out, together with its colour and progress.
    if (!zip) continue;
    zip->SetColor(saved.Color);
    zip->Restore(saved.Progress);
  }
}

Save::ZipContainerStateData ZipContainer::GetState() const {
  Save::ZipContainerStateData state;
  for (auto& [zip, layer, start, end] : _placed)
    state.Zips.push_back({start, end, zip->Progress(), layer, zip->ColorID()});
  state.Item.Id = _itemId;
  for (auto& zip : item->zips) state.Item.Progress.push_back(zip->Progress());
  return state;
}

bool ZipContainer::HasLockedZips() const {
  return !std::ranges::all_of(Zips(), [](auto& zip) { return zip->IsUnlocked(); });
}
bool ZipContainer::AnyZipsMoved() const {
  return std::ranges::any_of(Zips(), [](auto& zip) { return zip->Progress() != 0; });
}

void ZipContainer::RebuildLockPoints() const {
  // For a zip on layer 1 the locked ones on 2 and 3 count, but not its neighbours on 1. Opened
  // ones no longer hold anything.
  auto linesOver = [this](int layer) {
    std::vector<Line> lines;
    for (auto& placed : _placed)
      if (placed.layer > layer && !placed.zip->IsUnlocked()) lines.push_back(LineOf(*placed.zip));
    return lines;
  };
  for (auto& placed : _placed)
    if (!placed.zip->IsUnlocked()) SetLockPoint(*placed.zip, linesOver(placed.layer), 0.02f);
  // Layers of placed zips start at 1, so 0 makes every locked one count as lying over the thing.
  for (auto& zip : item->zips) SetLockPoint(*zip, linesOver(0), item->BlockPointOffset);
}

namespace Default {

class Processor final : public ModuleProcessorBase<ZipContainer> {
  void SetItem(int id) override {
    if (item) item->Object().Destroy();
    // Emptied before the early return, so that nobody reaches the destroyed thing through it.
    item = {};
    _itemId = std::max(id, -1);
    if (id < 0) return;
    item = config->CreateItem(id, Object());
    item->Init();
  }

  Zip::ZipLock& TryAddZip(int layer, const Vector2& start, const Vector2& end) override {
    if (start == end) return None<Zip::ZipLock>();
    layer = std::max(layer, 1);
    auto& zip = _pool->Pop();
    if (!HasSlider(zip)) return None<Zip::ZipLock>();
    zip.SetPosition(ToWorld(start, layer), ToWorld(end, layer), Object().transform.Up());
    // The end moves to the zip's real length: from (0, 0) towards (0, 5) with a length of 3 it is
    // (0, 3). The crossing test below needs this, and a saved end gives the same direction again.
    PlacedZip placed{zip, layer, start, start + WithLength(end - start, zip.Length())};
    Vector2 cross;
    for (auto& other : _placed)
      if (other.layer == layer && LineToLine(other.start, other.end, placed.start, placed.end, cross)) {
        // It goes back before it was ever switched on; the pool's Pushed handler hides it in any
        // case.
        _pool->Push(zip);
        return None<Zip::ZipLock>();
      }
    zip.Object().SetActive(true);
    _placed.push_back(placed);
    return zip;
  }
  Vector3 ToWorld(const Vector2& point, int layer) const {
    return Object().transform.PointToWorld(
        {point.x, config->ZipLayerOffset * static_cast<float>(layer), point.y});
  }

  void OnInit() override {
    _pool.emplace(config->ZipLockTemplate, Object());
    _pool->Pushed.Subscribe(Token(), [](auto& zip) { zip.Object().SetActive(false); });
  }
  void OnReset() override {
    for (auto& placed : _placed) _pool->Push(*placed.zip);
    _placed.clear();
    SetItem(-1);
  }

  Asset<ZipPuzzleConfig> config;
  FIELDS(config)
  std::optional<ProcessorBehaviourPool<Zip::ZipLock>> _pool;
};

static const NamedComponent<Processor> container("Zip.Container");

}  // namespace Default

}  // namespace Vadirivu::ZipPuzzle
