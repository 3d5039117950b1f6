/*
 * Clones objects from JSON templates into a scene and checks what their components hold, in which
 * order their hooks run and which mistakes are told. Small components registered by name stand in
 * the data; their fields are filled from it, references are resolved by path or described in
 * place, and then the hooks run. Each Lamp hook adds a word with its power to one shared string,
 * so that a whole run can be compared at once. The last test leaves templates aside and follows a
 * transform through changes of parent.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"

namespace Engine::SceneTest {

// Shared by every Lamp in this program and not emptied between tests, so a test that reads it must
// clear it first.
static std::string said;

struct Settings {
  float size = 1;
  Color color;
  FIELDS(size, color)
};

class Lamp : public Component {
 public:
  int power = 1;
  Asset<Settings> settings;
  Ref<Lamp> partner, inner;
  // A missing stand is reported as a mistake, while the tests leave out partner, inner and shade
  // without one.
  Ref<Transform> stand;
  OptionalRef<Transform> shade;
  static constexpr bool isNeeded = false;
  FIELDS(power, settings, partner, inner, stand, shade)

  void OnCreate() override { said += "create" + std::to_string(power) + " "; }
  void OnEnable() override { said += "on" + std::to_string(power) + " "; }
  void OnDisable() override { said += "off" + std::to_string(power) + " "; }
  void OnDestroy() override { said += "end" + std::to_string(power) + " "; }
};
static const NamedComponent<Lamp> lamp("Test.Lamp");

// The object carries two lamps: power 2, and the one described in place as its inner, power 4. The
// child Bulb has the third, power 3. A path is looked up from the object itself, so "." is its own
// transform and "Bulb" the child.
static const std::string lampText = R"({
    "name": "Lamp",
    "components": { "Test.Lamp": { "power": 2, "stand": ".", "partner": "Bulb", "settings": { "size": 3, "color": "#ff0000" },
                                   "inner": { "Test.Lamp": { "power": 4, "stand": "Bulb" } } } },
    "children": [{ "name": "Bulb", "position": [0, 1, 0], "components": { "Test.Lamp": { "power": 3, "stand": "." } } }]
  })";
static const Data& LampData() {
  static auto& data = ParseData(lampText, "lamp");
  return data;
}

TEST(Scene, TheMissingObjectIsNeitherMovedNorFilledNorEnded) {
  Scene scene;
  // One placeholder serves every missing object, so a change to it here would show up wherever
  // else something is missing.
  auto& none = None<SceneObject>();
  none.SetParent(scene.Root());
  EXPECT_TRUE(scene.Root().Children().empty());
  EXPECT_EQ(&Template<Lamp>(LampData()).Clone(none), &None<Lamp>());
  EXPECT_TRUE(none.Children().empty());
  none.Destroy();
  EXPECT_FALSE(none.IsDestroyed()) << "all others still use it";
}

TEST(Scene, HooksComeOnceAllIsFilledAndFollowTheSwitches) {
  said.clear();
  Scene scene;
  // The callback runs before the first hook, so what it changes is already there in OnCreate.
  auto& clone = Template<Lamp>(LampData()).Clone(scene.Root(), [](auto& object) {
    EXPECT_TRUE(said.empty()) << object.Name();
  });
  EXPECT_EQ(said, "create2 on2 create4 on4 create3 on3 ");
  EXPECT_EQ(clone.partner->power, 3);
  EXPECT_EQ(clone.inner->power, 4);
  EXPECT_EQ(clone.settings->color, (Color{1, 0, 0, 1}));
  said.clear();

  clone.Object().SetActive(false);
  // Switched while its object is inactive, the bulb says nothing now, but stays off when the
  // object comes back: "on3" is absent below.
  clone.partner->SetEnabled(false);
  clone.Object().SetActive(true);
  EXPECT_EQ(said, "off2 off4 off3 on2 on4 ");
  said.clear();

  Ref<Lamp> bulb = *clone.partner;
  clone.Object().Destroy();
  // Everything is disabled before anything is destroyed. The bulb was off already, so it has an
  // "end3" but no second "off3".
  EXPECT_EQ(said, "off2 off4 end2 end4 end3 ");
  EXPECT_FALSE(bulb);
  // A reference to something destroyed is false, yet can still be read: it gives the placeholder
  // with the default power of 1, not the bulb's 3.
  EXPECT_EQ(bulb->power, 1);
}

TEST(Template, SaysOnlyWhatDiffersFromAnother) {
  auto& data = ParseData(R"({ "template": )" + lampText + R"(, "name": "Big lamp", "scale": [2, 2, 2],
    "components": { "Test.Lamp": { "power": 7, "inner": { "Test.Lamp": { "power": 8 } } } },
    "children": [{ "name": "Bulb", "active": false }, { "name": "Cord" }]
  })",
                         "big lamp");
  Scene scene;
  auto& clone = Template<Lamp>(data).Clone(scene.Root());
  auto& object = clone.Object();
  EXPECT_EQ(object.Name(), "Big lamp");
  // Still two: the inner lamp described again changes the template's one instead of adding a
  // third. Its stand isn't mentioned and so remains the Bulb.
  EXPECT_EQ(object.Components().size(), 2u);
  EXPECT_EQ(clone.power, 7);
  EXPECT_EQ(clone.settings->size, 3);
  EXPECT_EQ(clone.inner->power, 8);
  EXPECT_EQ(&*clone.inner->stand, &object.Find("Bulb")->transform);
  // Children are matched by name: Bulb is changed and Cord added.
  EXPECT_EQ(object.Children().size(), 2u);
  EXPECT_FALSE(clone.partner->IsLive());
  // The Bulb's own height of 1, doubled by the new scale of its parent.
  EXPECT_EQ(clone.partner->Object().transform.Position(), Vector3(0, 2, 0));
}

class Lantern final : public Lamp {
 public:
  std::string oil;
  FIELDS_OF(Lamp, oil)
};
static const NamedComponent<Lantern> lantern("Test.Lantern");

TEST(Template, GivesThePlaceOfAComponentToAMoreSpecialOne) {
  auto special = R"({ "template": )" + lampText + R"(, "components": {
    "Test.Lantern": { "oil": "whale", "inner": { "Test.Lantern": { "power": 5 } } } } })";
  // A file that builds on that may still use the plain name.
  auto& data = ParseData(
      R"({ "template": )" + special + R"(, "components": { "Test.Lamp": { "power": 9 } } })", "lantern");
  Scene scene;
  said.clear();
  auto& clone = Template<Lamp>(data).Clone(scene.Root());
  EXPECT_EQ(said, "create9 on9 create5 on5 create3 on3 ");  // nothing is left of the plain ones
  auto& outer = dynamic_cast<Lantern&>(clone);
  EXPECT_EQ(outer.oil, "whale");
  EXPECT_EQ(outer.settings->size, 3);
  EXPECT_EQ(outer.partner->power, 3);
  EXPECT_EQ(&*outer.inner->stand, &clone.Object().Find("Bulb")->transform);
  EXPECT_TRUE(dynamic_cast<Lantern*>(&*outer.inner));

  auto& both = ParseData(
      R"({ "components": { "Test.Lamp": { "stand": "." }, "Test.Lantern": { "stand": "." } } })", "both");
  // Within one description neither replaces the other; that happens just between a template and
  // what builds on it.
  EXPECT_EQ(Template<>(both).Clone(scene.Root()).Components().size(), 2u);
}

class Lamps : public Component {
 public:
  struct Place {
    Ref<Lamp> lamp;
    FIELDS(lamp)
  };
  ListedDictionary<int, Ref<Lamp>> byNumber;
  std::vector<Place> places;
  FIELDS(byNumber, places)
};
static const NamedComponent<Lamps> lamps("Test.Lamps");

TEST(Template, DescribesSeveralOfAKindInPlace) {
  auto& data = ParseData(R"({ "components": { "Test.Lamps": {
    "byNumber": { "1": { "Test.Lamp": { "power": 1, "stand": "." } }, "2": { "Test.Lamp": { "power": 2, "stand": "." } } },
    "places": [{ "lamp": { "Test.Lamp": { "power": 3, "stand": "." } } }, { "lamp": { "Test.Lamp": { "power": 4, "stand": "." } } }]
  } } })",
                         "lamps");
  Scene scene;
  auto& clone = Template<Lamps>(data).Clone(scene.Root());
  // The index is the position in the list, not the key: entry 0 has the key 1.
  EXPECT_EQ(clone.byNumber[0].second->power, 1);
  EXPECT_EQ(clone.byNumber[1].second->power, 2);
  EXPECT_EQ(clone.places[0].lamp->power, 3);
  EXPECT_EQ(clone.places[1].lamp->power, 4);
}

TEST(Template, ReplacesAListWithoutATraceOfTheOld) {
  auto& data = ParseData(R"({
    "template": { "components": { "Test.Lamps": { "places": [{ "lamp": "Old" }] } }, "children": [{ "name": "Old", "components": { "Test.Lamp": { "stand": "." } } }] },
    "components": { "Test.Lamps": { "places": [{ "lamp": "New" }, { "lamp": "New" }, { "lamp": "New" }] } },
    "children": [{ "name": "New", "components": { "Test.Lamp": { "power": 5, "stand": "." } } }]
  })",
                         "more lamps");
  Scene scene;
  auto& clone = Template<Lamps>(data).Clone(scene.Root());
  ASSERT_EQ(clone.places.size(), 3u);
  // Merging entry by entry would leave the first place with the old lamp, whose power is the
  // default 1.
  for (auto& place : clone.places) EXPECT_EQ(place.lamp->power, 5);
}

TEST(Template, TellsAllMistakesWithTheirPlaces) {
  auto& data = ParseData(R"({
    "name": "Lamp",
    "components": {
      "Test.Lamp": { "powr": 2, "power": "much", "partner": "Bulp", "settings": { "color": "red" } },
      "Lantern": {}
    },
    "position": [0, "1"]
  })",
                         "wrong.json");
  Scene scene;
  // Stays empty if nothing is thrown, which then fails the comparison below.
  std::string told;
  try {
    Template<Lamp>(data).Clone(scene.Root());
  } catch (const DataError& mistakes) {
    told = mistakes.what();
  }
  // The order is that of the work, not of the text: the object's own fields, then the components'
  // values and names, and last the references, which need the objects to be there. Line numbers
  // count from the opening brace as 1, so "position" is on 7.
  EXPECT_EQ(told, R"(wrong.json:7: position: expected a list of 3 numbers, found a list
wrong.json:4: components.Test.Lamp.power: expected a whole number, found "much"
wrong.json:4: components.Test.Lamp.settings.color: expected a colour like "#ff8800" or "#ff8800cc", found "red"
wrong.json:4: components.Test.Lamp.powr: unknown field, expected one of power, settings, partner, inner, stand, shade
wrong.json:5: components.Lantern: there is no component of this name
wrong.json:4: components.Test.Lamp.partner: Scene/Lamp has no "Bulp"
wrong.json:4: components.Test.Lamp: stand is missing, expected the path of a Engine::Transform)");
  // One mistake is enough to leave nothing half built in the scene.
  EXPECT_TRUE(scene.Root().Children().empty());
}

struct Rack final : Component {
  std::vector<Ref<Lamp>> list;
  ListedDictionary<int, Ref<Lamp>> dictionary;
  FIELDS(list, dictionary)
};
static const NamedComponent<Rack> rack("Test.Rack");

TEST(Template, HasSeveralOfAKindInListsAndDictionaries) {
  Scene scene;
  auto& clone = Template<Rack>(ParseData(R"({ "components": { "Test.Rack": {
    "list": [{ "Test.Lamp": { "power": 1, "stand": "." } }, { "Test.Lamp": { "power": 2, "stand": "." } }],
    "dictionary": { "1": { "Test.Lamp": { "power": 3, "stand": "." } }, "2": { "Test.Lamp": { "power": 4, "stand": "." } } }
  } } })",
                                         "rack"))
                    .Clone(scene.Root());
  // Two values and their order in one number: swapped, they would give 21.
  EXPECT_EQ(clone.list[0]->power * 10 + clone.list[1]->power, 12);
  EXPECT_EQ(clone.dictionary[0].second->power * 10 + clone.dictionary[1].second->power, 34);
}

TEST(Transform, KeepsItsPlaceWhenItGetsAnotherParent) {
  Scene scene;
  auto &a = scene.Root().AddChild("a"), &b = scene.Root().AddChild("b"), &child = a.AddChild("child");
  a.transform.SetLocalEuler({0, 90, 0});
  b.transform.SetLocalPosition({5, 0, 0});
  b.transform.SetLocalScale(2);
  child.transform.SetLocalPosition({0, 0, 3});
  EXPECT_LT(glm::distance(child.transform.Position(), Vector3(3, 0, 0)), 1e-5f);

  int version = child.transform.Version();
  a.transform.SetLocalPosition({0, 1, 0});
  // The child's version must change though only its parent has moved, or whoever keeps a world
  // position by it would miss this.
  EXPECT_NE(child.transform.Version(), version);

  auto forward = child.transform.Forward();
  child.SetParent(b);
  // The world place is kept, so the local one becomes ((3 - 5) / 2, 1 / 2, 0) = (-1, 0.5, 0) under
  // b. With false the next change of parent keeps these local numbers instead.
  EXPECT_LT(glm::distance(child.transform.Position(), Vector3(3, 1, 0)), 1e-5f);
  EXPECT_LT(glm::distance(child.transform.Forward(), forward), 1e-5f);
  EXPECT_LT(glm::distance(child.transform.Scale(), Vector3(1)), 1e-5f);
  child.SetParent(a, false);
  EXPECT_LT(glm::distance(child.transform.LocalPosition(), Vector3(-1, 0.5f, 0)), 1e-5f);
  child.SetPlace(0);
  EXPECT_EQ(child.Place(), 0);
}

}  // namespace Engine::SceneTest
