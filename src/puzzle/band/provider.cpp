/*
 * Keeps track of which points of other bands hang on this one and whether it was collected. `Lock`
 * lists a point and watches it, and `Check` or its deactivation lets it go again without a call
 * from outside. The collected state, the ids and the skin live in the `CollectableTag`, which
 * collectors reach directly, and the processor reads and writes them there. A collection from
 * either side comes out as `Collected`.
 */
#include "puzzle/band/rubber.h"
#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu::VodavaVozazu::Rubber::Provider::Default {

struct Settings {
  ToolKit::EventKey rubberReturnEventId;
  FIELDS(rubberReturnEventId)
};

class CollectableTag final : public ICollectable {
 public:
  int GetID() const override { return id; }
  int CollectionID() const override { return collectionID; }
  int SkinID() const override { return skinID; }
  bool IsCollected() const override { return isCollected; }
  void Collect(CollectID collectID, int count, std::optional<Vector3> target) override {
    // The flag is set before the signal, so a handler that calls `Collect` again changes nothing.
    if (!std::exchange(isCollected, true)) Collected.Raise(collectID, count, target);
  }

  int id = -1, collectionID = -1, skinID = -1;
  bool isCollected = false;
  Signal<CollectID, int, std::optional<Vector3>> Collected;
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  int GetID() const override { return tag->id; }
  void SetID(int id) override { tag->id = id; }

  bool IsCollected() const override { return tag->isCollected; }
  void Collect(CollectID collectID, int count) override { tag->Collect(collectID, count, {}); }
  void Collide(int line) override { OnCollided.Raise(line); }

  std::span<const int> LockIDs() const override { return _lockIDs; }
  void Lock(Point::IProcessor& point) override {
    int id = point.GetID();
    // Set even for a point that is listed already: one that left for another band and came back
    // would otherwise fail the next `Check`.
    point.hookID = GetID();
    if (std::ranges::find(_lockIDs, id) != _lockIDs.end()) return;
    _lockIDs.push_back(id);
    auto until = _watches.try_emplace(id, Token()).first->second.Token();
    point.FlagsChanged.Subscribe(until, [this, point = Ref(point)](auto) { Check(*point); });
    point.Deactivated.Subscribe(until, [this, point = Ref(point)] { Unlock(*point); });  // its band flies off
    // Only the first point raises `Locked`; a second one just joins the list.
    if (_lockIDs.size() == 1) Locked.Raise();
  }
  void Unlock(Point::IProcessor& point) override {
    OmbKitWrapper::TrackEvent(settings->rubberReturnEventId);
    if (std::erase(_lockIDs, point.GetID()) == 0) return;
    _watches.erase(point.GetID());
    // With two points hanging here, the first to go raises nothing and the second raises
    // `Unlocked`.
    if (_lockIDs.empty()) Unlocked.Raise();
  }

 private:
  Asset<Settings> settings;
  Ref<CollectableTag> tag;
  FIELDS(settings, tag)

  void OnInit() override {
    tag->Collected.Subscribe(Token(), [this](auto... how) { Collected.Raise(how...); });
    auto& view = *Data().rubber.view;
    view.CollectionChanged.Subscribe(Token(), [this](auto& collection) { Follow(collection); });
    // The signal tells only of later changes, so the present collection is taken over by hand.
    Follow(*view.collection);
  }
  void Follow(View::Collection::IProcessor& collection) {
    tag->collectionID = collection.GetID();
    tag->skinID = collection.GetSkinID();
    // Ends the subscription to the previous collection, whose skin changes would otherwise still
    // overwrite this one's.
    _untilNextCollection.Restart();
    collection.Changed.Subscribe(_untilNextCollection.Token(), [this](int skinID) { tag->skinID = skinID; });
  }

  void OnReset() override {
    tag->isCollected = false;
    // The points are dropped without raising `Unlocked`.
    _lockIDs.clear();
    _watches.clear();
  }

  /// A point holds the band only as long as it hangs there or is on its way, and never two at once.
  void Check(Point::IProcessor& point) {
    using Point::Flags;
    bool isOnWay = point.Has(Flags::Stuck) || point.Has(Flags::Animated);
    // If a point moves from band 5 to band 7, the lock there sets its `hookID` to 7. That raises
    // no signal, so band 5 lets go at the point's next change of flags.
    if (!point.IsActive() || !isOnWay || point.hookID != GetID()) Unlock(point);
  }

  std::vector<int> _lockIDs;  // in the order in which they came
  std::map<int, CancellationSource> _watches;
  CancellationSource _untilNextCollection{Token()};
};

static const NamedComponent<RubberTag> mark("Rubber.Tag");
static const NamedComponent<CollectableTag> tag("Rubber.CollectableTag");
static const NamedComponent<Processor> provider("Rubber.Provider");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Provider::Default
