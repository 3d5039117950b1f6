#pragma once

#include "idle/info.h"
#include "idle/screen.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

// One visit to the toy shop. All of it hangs below one object, which is destroyed when the player leaves.
// Controllers, which data lists, do everything that happens there:
//
//   class Doors final : public Controller {
//     void OnInit() override { RunTick(); }
//     void OnTick(float) override { for (auto& person : Shop().people) ... }
//   };
//   static const NamedComponent<Doors> doors("Idle.Doors");

namespace Vadirivu::Idler {

class Shop;
struct ControllerInData {
  Shop& shop;
};
class IController : public IModuleProcessor<ControllerInData> {};

class Controller : public ModuleProcessorBase<IController> {
 protected:
  Idler::Shop& Shop() const { return Data().shop; }
};

class Shop final : public ModuleProcessorBase<IModuleProcessor<>> {
 public:
  const ShopData& Numbers() const;
  Ref<Info> info;
  Ref<Items> items;
  Ref<IdlerScreen> screen;
  std::optional<Idler::Ways> ways;
  std::vector<Ref<Building>> buildings;
  std::vector<Ref<Person>> people;
  Ref<Person> player;
  Ref<SceneObject> camera;
  Ref<SceneObject> arrow;  // over the place where the player should go; it may be hidden
  int freezes = 0;         // while there are some, the player stands still

  /// The missing building when there is none; that is logged.
  Building& Find(BuildingType type, ProductType gives) const;
  Building& Find(int building) const;
  std::vector<Vector2> Points(const std::string& name) const;
  Vector3 ToWorld(const Vector2& place, float height = 0) const {
    return Object().transform.PointToWorld({place.x, height, place.y});
  }

  /// Somewhere on a circle, so that they don't all come into being on one spot.
  Person& CreatePerson(CharacterType type, const Vector2& middle, float radius = 0);
  /// Removes him with all that he carries.
  void RemovePerson(Person& person);
  Signal<Person&> PersonCreated;
  Box& CreateBox(const Vector3& place);
  Ref<Box> unpaid;  // in which a customer's goods lie until he pays

  /// A customer has all that he wants, and stands in line; he has paid, and goes home.
  Signal<Person&> CustomerReady, CustomerServed;

  /// The last thing that there is has been bought.
  Signal<Building&> Completed;

  /// Saves within a second, together with all that is written by then.
  void SaveSoon() { _isUnsaved = true; }
  void Save();
  /// The visit is over: what somebody still carries, or hasn't paid yet, goes back to where it is sold or made.
  void Close();

  FIELDS(items, camera, buildingTemplates, playerTemplate, customerTemplate, staffTemplate, boxTemplate,
         signTemplate, controllers)

 private:
  void OnInit() override;
  void OnTick(float deltaTime) override;
  void CreateBuildings();
  std::vector<Area> SolidBodies() const;
  Task<> LayWays(CancellationToken token);

  ListedDictionary<BuildingType, Template<Building>> buildingTemplates;
  Template<Person> playerTemplate, customerTemplate, staffTemplate;
  Template<Box> boxTemplate;
  Template<> signTemplate;
  std::vector<Ref<IController>> controllers;

  std::map<CharacterType, std::vector<Ref<Person>>> _store;
  std::vector<Ref<Box>> _boxes;
  CancellationSource _laying{Token()};
  bool _isUnsaved = false;
  float _sinceSave = 0;
  std::set<std::pair<int, ProductHolderID>> _changed;
};

}  // namespace Vadirivu::Idler
