/*
 * Opens a thing once its zips are all unlocked, either through their signals while it is played or
 * at once from saved progress. Both ways scale the zips away. A reset closes them, gives them
 * their full scale back and stops both animators.
 */
#include "puzzle/zips/item.h"

namespace Vadirivu::ZipPuzzle::Item {

bool ZipLockItem::IsUnlocked() const {
  return std::ranges::all_of(zips, [](auto& zip) { return zip->IsUnlocked(); });
}

namespace Default {

class Processor final : public ModuleProcessorBase<ZipLockItem> {
 public:
  void SetActive(bool isShown) override { view->SetActive(isShown); }
  void Restore(std::span<const float> progress) override {
    for (std::size_t i = 0; i < std::min(progress.size(), zips.size()); ++i) zips[i]->Restore(progress[i]);
    // An empty list counts as unlocked in `IsUnlocked`, so a thing without zips is kept out here.
    if (zips.empty() || !IsUnlocked()) return;
    for (auto& zip : zips) zip->Object().transform.SetLocalScale(0);
    unlockAnimator->PlayImmediately();
    content->PlayImmediately();
  }

 private:
  Ref<SceneObject> view;
  FIELDS(zips, view, bounceAnimator, unlockAnimator, content, BlockPointOffset, CameraBlendPositionType,
         CameraBlendToPositionType)

  void OnInit() override {
    InitModules(zips);
    for (auto& zip : zips)
      zip->Unlocked.Subscribe(Token(), [this] {
        // Asked at each signal, so the order in which the zips are opened doesn't matter.
        if (IsUnlocked()) Open();
      });
  }
  void Open() {
    // They would hang in the air where its halves met.
    for (auto& zip : zips) ScaleTo(zip->Object().transform, {0, 0, 1}, 0.15f);
    unlockAnimator->Play();
    content->Play();
  }
  void OnReset() override {
    for (auto& zip : zips) {
      zip->Reset();
      zip->Object().transform.SetLocalScale(1);
    }
    unlockAnimator->Stop();
    content->Stop();
  }
};

static const NamedComponent<Processor> item("Zip.Item");

}  // namespace Default

}  // namespace Vadirivu::ZipPuzzle::Item
