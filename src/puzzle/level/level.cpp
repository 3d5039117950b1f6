/*
 * Makes and removes all that stands on the board, taking most of it from pools that OnInit fills
 * from the settings. A Create method pops an object, gives it what it needs, and passes it to Add,
 * which lists it and tells the listeners. The matching Remove method takes it off the list, tells
 * listeners where there is a signal for it, and returns it to its pool. The zip item is the
 * exception: there is at most one, and it is created and destroyed instead of pooled.
 */
#include "puzzle/level/level.h"

#include <algorithm>

#include "puzzle/zips/config.h"
#include "services/progress/game_data.h"

namespace Vadirivu::VodavaVozazu::Level {
IProcessor::IProcessor() = default;
IProcessor::~IProcessor() = default;
}  // namespace Vadirivu::VodavaVozazu::Level

namespace Vadirivu::VodavaVozazu::Level::Default {

// What the pools are built from. Gates and hittable targets may go without a template; no pool is
// made for them then, and their Create methods return None.
struct Settings {
  Template<Pin::IProcessor> pinTemplate;
  Template<Rubber::IProcessor> rubberTemplate;
  ListedDictionary<CollectableType, Template<Collectable::IProcessor>> collectableTemplates;
  ListedDictionary<ZoneType, Template<Zone::IProcessor>> zoneTemplates;
  Template<Gate::IProcessor> gateTemplate;
  Template<HittableTarget::IProcessor> hittableTargetTemplate;
  Asset<ZipPuzzle::ZipPuzzleConfig> zips;
  int rubbersCapacity = 0, pinsCapacity = 0;  // made before the first level
  FIELDS(pinTemplate, rubberTemplate, collectableTemplates, zoneTemplates, gateTemplate,
         hittableTargetTemplate, zips, rubbersCapacity, pinsCapacity)
};

template <class T>
using Pool = ProcessorBehaviourPool<T>;

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Rubber::IProcessor& CreateRubber(int id) override {
    auto& rubber = _rubberPool->Pop();
    // An id of -1 asks for a generated number, from 3000000 upwards; others are taken as given,
    // without a check for duplicates.
    rubber.SetID(id == -1 ? GameData::GenerateID() : id);
    return Add(rubbers, rubber, &RubberCreated);
  }
  void RemoveRubber(Rubber::IProcessor& rubber) override {
    Remove(rubbers, rubber, *_rubberPool, &RubberRemoved);
  }

  Pin::IProcessor& CreatePin(int id) override {
    auto& pin = _pinPool->Pop();
    pin.SetID(id == -1 ? GameData::GenerateID() : id);
    return Add(pins, pin, &PinCreated);
  }
  void RemovePin(Pin::IProcessor& pin) override { Remove(pins, pin, *_pinPool, &PinRemoved); }

  Collectable::IProcessor& CreateCollectable(CollectableType type) override {
    auto* pool = Find(_collectablePools, type);
    // A type without a template has no pool. The caller gets the shared None object, which is
    // neither listed nor announced.
    if (!pool) return None<Collectable::IProcessor>();
    auto& collectable = pool->Pop();
    collectable.Activate();
    return Add(collectables, collectable, &CollectableCreated);
  }
  void RemoveCollectable(Collectable::IProcessor& collectable) override {
    // The pool is looked up by the type of the object, so it goes back to the one that it came
    // from.
    if (auto* pool = Find(_collectablePools, collectable.Type())) Remove(collectables, collectable, *pool);
  }

  Zone::IProcessor& CreateZone(ZoneType type, int id) override {
    auto* pool = Find(_zonePools, type);
    if (!pool) return None<Zone::IProcessor>();
    auto& zone = pool->Pop();
    zone.SetID(id);
    zone.Activate();
    // Id, activation and look are set before Add raises the signal, so listeners meet a zone that
    // is ready.
    zone.animator->main->ShowImmediately();
    return Add(zones, zone, &ZoneCreated);
  }
  void RemoveZone(Zone::IProcessor& zone) override {
    if (auto* pool = Find(_zonePools, zone.Type())) Remove(zones, zone, *pool);
  }

  Gate::IProcessor& CreateGate(int id) override {
    if (!_gatePool) return None<Gate::IProcessor>();
    auto& gate = _gatePool->Pop();
    gate.SetID(id);
    gate.Activate();
    gate.animator->main->ShowImmediately();
    return Add(gates, gate, &GateCreated);
  }
  void RemoveGate(Gate::IProcessor& gate) override { Remove(gates, gate, *_gatePool); }

  HittableTarget::IProcessor& CreateHittableTarget(int id) override {
    if (!_hittableTargetPool) return None<HittableTarget::IProcessor>();
    auto& target = _hittableTargetPool->Pop();
    target.SetID(id);
    return Add(hittableTargets, target, &HittableTargetCreated);
  }
  void RemoveHittableTarget(HittableTarget::IProcessor& target) override {
    Remove(hittableTargets, target, *_hittableTargetPool, &HittableTargetRemoved);
  }

  void CreateZipItem(const ZipItemData& record) override {
    // The old item goes first, whatever the record says, so there are never two.
    if (zipItem) zipItem->Object().Destroy();
    zipItem = {};
    // A negative ID only clears the place.
    if (record.ID < 0) return;
    zipItem = settings->zips->CreateItem(record.ID, Object());
    auto& place = zipItem->Object().transform;
    place.SetPosition(record.Position);
    place.SetEuler(record.Rotation);
    place.SetLocalScale(record.Scale);
    // Comes after the transform is set, so the item starts from its final position, rotation and
    // scale.
    zipItem->Init();
  }

 private:
  Asset<Settings> settings;
  Ref<SceneObject> rubberRoot, pinRoot, collectableRoot, zoneRoot, gateRoot, hittableTargetRoot;
  std::vector<Ref<Bridge::IProcessor>> bridges;
  FIELDS(settings, rubberRoot, pinRoot, collectableRoot, zoneRoot, gateRoot, hittableTargetRoot, bridges)

  void OnInit() override {
    // What comes back is reset at once, so that nothing of it goes on, and again when it goes out: what the
    // next level has decides how it looks.
    _rubberPool.emplace(settings->rubberTemplate, *rubberRoot);
    _pinPool.emplace(settings->pinTemplate, *pinRoot);
    // One pool for each type, all under the same root. The type is handed over as InData, so each
    // object can be told which kind it is.
    for (auto& [type, collectable] : settings->collectableTemplates)
      _collectablePools.try_emplace(type, collectable, *collectableRoot, Collectable::InData{type});
    for (auto& [type, zone] : settings->zoneTemplates)
      _zonePools.try_emplace(type, zone, *zoneRoot, Zone::InData{type});
    // Gates are set up with the data of a zone, under a type of their own.
    if (settings->gateTemplate)
      _gatePool.emplace(settings->gateTemplate, *gateRoot, Zone::InData{ZoneType::Gate});
    if (settings->hittableTargetTemplate)
      _hittableTargetPool.emplace(settings->hittableTargetTemplate, *hittableTargetRoot);
    // At least one is made even with a capacity of 0, as the check below looks for children under
    // the roots.
    _rubberPool->Reserve(std::max(1, settings->rubbersCapacity));
    _pinPool->Reserve(std::max(1, settings->pinsCapacity));
    // After reserving, an empty root means that the template gave nothing. It is better to stop
    // here than to start a level without pieces.
    if (rubberRoot->Children().empty() || pinRoot->Children().empty())
      throw std::runtime_error("without pins and bands every level would be won");
  }
  void AfterOnInit() override { InitModules(bridges, Bridge::InData{*this}); }

  /// Pins before bands: a pin that goes still knows what it holds.
  void OnReset() override {
    while (!pins.empty()) RemovePin(*pins.back());
    while (!rubbers.empty()) RemoveRubber(*rubbers.back());
    while (!collectables.empty()) RemoveCollectable(*collectables.back());
    while (!zones.empty()) RemoveZone(*zones.back());
    while (!gates.empty()) RemoveGate(*gates.front());
    while (!hittableTargets.empty()) RemoveHittableTarget(*hittableTargets.front());
    CreateZipItem({});
  }

  template <class T>
  static T& Add(Objects<T>& objects, T& object, Signal<T&>* created = nullptr) {
    if (&object == &None<T>()) return object;  // its file is missing
    // Listed before the signal is raised, so a listener that walks the list finds the new object
    // in it.
    objects.push_back(object);
    if (created) created->Raise(object);
    return object;
  }

  template <class T>
  static void Remove(Objects<T>& objects, T& object, Pool<T>& pool, Signal<T&>* removed = nullptr) {
    auto found = std::ranges::find_if(objects, [&](auto& other) { return other == object; });
    // Something that isn't on the list is left alone, so a second removal neither raises the
    // signal again nor puts the object into the pool twice.
    if (found == objects.end()) return;
    // Erases only the reference in the list. The object itself lives on, which is why OnReset can
    // pass the last entry and the lines below can still use it.
    objects.erase(found);
    // Raised between erasing and resetting: listeners no longer find the object in the list but
    // can still read what it holds, as the input distributor does with the connectors of a pin.
    if (removed) removed->Raise(object);
    pool.Push(object);
    // Decided when compiling, for each type: those without Deactivate go straight to Reset.
    if constexpr (requires { object.Deactivate(); }) object.Deactivate();
    object.Reset();
  }

  template <class Type, class T>
  static Pool<T>* Find(std::map<Type, Pool<T>>& pools, Type type) {
    auto found = pools.find(type);
    // Null stands for a type without a template. Otherwise the pointer stays valid, as a map
    // doesn't move its entries when others are added.
    return found == pools.end() ? nullptr : &found->second;
  }

  // Optional because a pool needs its template and root, which are known only in OnInit.
  std::optional<Pool<Rubber::IProcessor>> _rubberPool;
  std::optional<Pool<Pin::IProcessor>> _pinPool;
  std::map<CollectableType, Pool<Collectable::IProcessor>> _collectablePools;
  std::map<ZoneType, Pool<Zone::IProcessor>> _zonePools;
  std::optional<Pool<Gate::IProcessor>> _gatePool;
  std::optional<Pool<HittableTarget::IProcessor>> _hittableTargetPool;
};

static const NamedComponent<Processor> level("Puzzle.Level");

}  // namespace Vadirivu::VodavaVozazu::Level::Default
