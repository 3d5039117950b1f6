/*
 * Builds up one visit to the shop, keeps it running and saves it. OnInit creates the buildings,
 * lays the ways around them, puts the player in and starts the controllers, each step using the
 * ones before. Later changes to buildings lay the ways anew, and changes to holders are collected
 * in _changed until Save writes them. People and boxes are kept after use and handed out again.
 * Close puts carried and unpaid goods back into buildings before the last save.
 */
#include "idle/shop.h"

#include <future>

namespace Vadirivu::Idler {

const ShopData& Shop::Numbers() const {
  return *info->data;
}

void Shop::OnInit() {
  info = Info::Get();
  screen = UIMain::Get().GetWindow<IdlerScreen>();
  CreateBuildings();
  // Needs the buildings, whose bodies block the way, and has to come before the first person, who
  // is given *ways.
  ways.emplace(Numbers().plan, SolidBodies());
  player = CreatePerson(CharacterType::Player, Points("Player").at(0));
  player->Face({0, -1});  // the camera
  // Last, because controllers look for buildings, people and the screen as soon as they start.
  for (auto& controller : controllers) controller->Init({*this});
  RunTick();
}

/// What stands is in the way, and what is still packed.
std::vector<Area> Shop::SolidBodies() const {
  std::vector<Area> bodies;
  for (auto& building : buildings)
    if (Area body(building->site.body); !body.IsEmpty() && (building->IsSolid() || building->IsPacked())) {
      if (building->IsPacked()) body.size = {1.8f, 0.9f};  // of the cartons
      bodies.push_back(body);
    }
  // Scenery stands in the way once the section's toy shelf is unlocked. Its places are the same
  // for all sections, so each copy is moved by the section's z: a middle at 2 in a section at 10
  // lies at 12.
  for (auto& section : Numbers().plan.sections)
    if (Find(section.sites.Get("toyShelf")).IsUnlocked())
      for (auto& [name, place] : Numbers().plan.scenery) {
        bodies.emplace_back(place);
        bodies.back().middle.y += section.z;
      }
  return bodies;
}

/// After something was built. That takes longer than a frame, so another thread does it.
Task<> Shop::LayWays(CancellationToken token) {
  co_await NextFrame(token);  // the next sign may appear, too
  // The bodies are collected here, before the thread starts, so it works on its own copy and
  // doesn't touch buildings that change meanwhile. The plan is shared and must stay as it is until
  // the thread is done.
  auto laid = std::async(std::launch::async, [plan = &Numbers().plan, bodies = SolidBodies()] {
    return Idler::Ways(*plan, bodies);
  });
  // Gives the thread time to finish, as get() below blocks the frame if it hasn't. The result is
  // assigned into the existing object, which is the one people were given.
  co_await Delay(0.2f, token);
  *ways = laid.get();
}

void Shop::CreateBuildings() {
  for (auto& [id, type] : Numbers().dataContainer.buildingIDToType) {
    auto* model = buildingTemplates.Find(type);
    if (!model) {
      LogError("there is no building of the kind {}", NameOf(type));
      continue;
    }
    const SectionData* section;
    Numbers().plan.SiteOf(id, &section);
    auto& building = model->Clone(Object());
    building.Setup(id, Numbers(), *items, section ? section->paint : Engine::Shared<Engine::Material>(),
                   signTemplate.Clone(Object()));
    buildings.push_back(building);
    for (auto* changed : {&building.Shown, &building.Unlocked})
      changed->Subscribe(Token(), [this] {
        // All buildings share this source, so a newer change takes the place of a laying that is
        // still under way.
        _laying.Restart();
        LayWays(_laying.Token()).Forget();
      });
    for (auto& [holderID, holder] : building.holders)
      holder.Changed.Subscribe(Token(), [this, key = std::pair(id, holderID)] {
        // A set, so a holder that changes many times between two saves is written once.
        _changed.insert(key);
        SaveSoon();
      });
  }
}

// Says nothing when there is none, unlike the search by type below.
Building& Shop::Find(int id) const {
  for (auto& building : buildings)
    if (building->id == id) return *building;
  return None<Building>();
}
Building& Shop::Find(BuildingType type, ProductType gives) const {
  for (auto& building : buildings)
    if (building->type == type && building->gives == gives) return *building;
  Engine::TellDamage(fmt::format("cant find {} with give product of type: {}", NameOf(type), NameOf(gives)));
  return None<Building>();
}
std::vector<Vector2> Shop::Points(const std::string& name) const {
  auto* points = Numbers().plan.points.Find(name);
  if (points && !points->empty()) return *points;
  // The result is never empty, so callers may take the first point unchecked.
  LogError("the toy shop has no point \"{}\"", name);
  return {Vector2(0)};
}

Person& Shop::CreatePerson(CharacterType type, const Vector2& middle, float radius) {
  auto& store = _store[type];
  if (store.empty()) {
    auto& model = type == CharacterType::Player     ? playerTemplate
                  : type == CharacterType::Customer ? customerTemplate
                                                    : staffTemplate;
    auto& person = model.Clone(Object());
    auto& settings = Numbers().settings;
    person.Setup({type, settings.speeds.Get(type), settings.stacks.Get(type), settings.rotateDuration},
                 *items, *ways);
    // A new person goes through the store as well, so that new and returning ones are taken out by
    // the same lines below.
    store.push_back(person);
  }
  Ref person = store.back();
  store.pop_back();
  float angle = radius > 0 ? Random::Get().Float(0, 2 * std::numbers::pi_v<float>) : 0;
  person->Warp(middle + Vector2(std::cos(angle), std::sin(angle)) * radius);
  person->Object().SetActive(true);
  people.push_back(person);
  // Raised when he is already placed, active and listed in people, so listeners find him complete.
  PersonCreated.Raise(*person);
  return *person;
}

void Shop::RemovePerson(Person& person) {
  person.stack->Clear();
  if (person.box) {
    person.box->products->Clear();
    person.box->Object().SetParent(Object());
    person.box->Object().SetActive(false);
    // The exchange also empties person.box. He would otherwise come back from the store with a box
    // that may by then belong to somebody else.
    _boxes.push_back(std::exchange(person.box, {}));
  }
  person.board->Hide();
  person.Object().SetActive(false);
  std::erase_if(people, [&](auto& other) { return other == person; });
  // Stored by type, because speed and stack size were set for that type and aren't set again.
  _store[person.type].push_back(person);
}

Box& Shop::CreateBox(const Vector3& place) {
  Ref<Box> box;
  if (_boxes.empty()) {
    box = boxTemplate.Clone(Object());
  } else {
    box = _boxes.back();
    _boxes.pop_back();
  }
  box->Object().SetActive(true);
  box->Object().transform.SetPosition(place);
  box->Object().transform.SetRotation({1, 0, 0, 0});
  box->Setup(*items, Numbers().settings.boxCapacity);
  return *box;
}

void Shop::OnTick(float deltaTime) {
  // By index, because people may be added or removed during a Tick, which would invalidate
  // iterators.
  for (std::size_t i = 0; i < people.size(); ++i) people[i]->Tick(deltaTime);
  items->Tick(deltaTime);
  // The time is added in every frame, also when nothing is unsaved. A change after a quiet second
  // is therefore saved in the next tick, while a steady stream of changes is saved about once a
  // second.
  if ((_sinceSave += deltaTime) < 1 || !_isUnsaved) return;
  Save();
}

void Shop::Save() {
  _sinceSave = 0;
  _isUnsaved = false;
  // Emptied before writing, so that a change reported meanwhile is kept for the next save.
  for (auto& [building, holder] : std::exchange(_changed, {})) Find(building).WriteHolder(holder);
  Saver().Save();
}

void Shop::Close() {
  std::vector<Holder*> carried;
  for (auto& person : people) carried.push_back(&*person->stack);
  if (unpaid) carried.push_back(&*unpaid->products);
  for (auto* from : carried)
    for (auto* item : std::vector(from->All()))
      for (auto& building : buildings) {
        if (!building->IsUnlocked() || building->gives != item->type) continue;
        bool isFactory = building->type == BuildingType::Factory;
        auto holder = building->holders.find(isFactory ? ProductHolderID::Output : ProductHolderID::Main);
        // A full holder passes the item on to the next building that gives the same goods. If none
        // has room, it stays where it is.
        if (holder == building->holders.end() || holder->second.IsFull()) continue;
        from->Remove(*item);
        holder->second.Add(*item, MoveType::Warp);
        break;
      }
  Save();
}

static const NamedComponent<Shop> shop("Idle.Shop");

}  // namespace Vadirivu::Idler
