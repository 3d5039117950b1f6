/*
 * Checks how a Choice picks one of several lamps: by the flags of the level, by the player's
 * variant, or because the data name just one. Init chooses, Choose and Reset choose again, and a
 * change of the flags alone leaves the lamp as it is. The Name of a lamp also tells whether it is
 * on and which data it has, so one string shows what a switch has carried over.
 */
#include "services/variants/choice.h"

#include "engine/platform/preferences.h"

namespace Vadirivu::ChoiceTest {

using enum Sprackle::LevelFlags;
using VodavaVozazu::GameData::LevelFlags;

/// Records its calls.
class ILamp : public IActivatableProcessor<int> {
 public:
  // An empty Choice can still be asked through its arrow, and this is the answer then.
  virtual std::string Name() const { return "none"; }
};
class Lamp final : public ActivatableProcessorBase<ILamp> {
  std::string Name() const override { return name + (IsActive() ? " on" : " off") + std::to_string(Data()); }
  bool GetBaseActiveState() const override { return true; }
  void OnReset() override { ResetActiveState(); }
  std::string name;
  FIELDS(name)
};
static const NamedComponent<Lamp> lamp("Test.Lamp");

struct Holder final : Engine::Component {
  Choice<ILamp> lamp;
  FIELDS(lamp)
};
static const NamedComponent<Holder> holder("Test.LampHolder");

// lamps goes in as raw JSON, so it may be an object or a quoted name; the name "Red" means the
// child made here.
static Holder& Make(Engine::Scene& scene, const std::string& lamps) {
  auto text = R"({"components": {"Test.LampHolder": {"lamp": )" + lamps + R"(}},
    "children": [{"name": "Red", "components": {"Test.Lamp": {"name": "red"}}}]})";
  return Template<Holder>(Engine::ParseData(text, "lamps")).Clone(scene.Root());
}

TEST(Choice, IsMadeByTheLevelAndKeptUntilAskedAgain) {
  Engine::Scene scene;
  auto& holder =
      Make(scene, R"({"elements": {"Gates + Gem": {"Test.Lamp": {"name": "blue"}}, "Gates": "Red"}})");
  LevelFlags = Gates | Gem;
  holder.lamp.Init(7);
  // Held apart from the choice, so that blue can still be asked after red has taken its place.
  Ref<ILamp> blue = *holder.lamp;
  EXPECT_EQ(blue->Name(), "blue on7");
  LevelFlags = Gates;
  EXPECT_EQ(holder.lamp->Name(), "blue on7");

  holder.lamp.Choose();
  EXPECT_EQ(holder.lamp->Name() + ", " + blue->Name(), "red on7, blue off7");
  // The new lamp takes over the state of the old one: since red is off, blue comes in off as well,
  // but keeps the 7.
  holder.lamp->Deactivate();
  LevelFlags = Gates | Gem;
  holder.lamp.Choose();
  EXPECT_EQ(holder.lamp->Name(), "blue off7");

  // No entry fits, so the choice ends up empty.
  LevelFlags = None;
  holder.lamp.Reset();
  EXPECT_EQ(holder.lamp->Name() + ", " + blue->Name(), "none, blue off7");
  EXPECT_FALSE(holder.lamp);
}

TEST(Choice, IsMadeByTheVariantOfThePlayerOrByDataAlone) {
  Engine::Scene scene;
  Engine::Preferences::Get().Open("");
  Engine::Preferences::Get().Set("lamp_version", 2);
  auto& byVariant = Make(scene, R"({"abKey": "lamp_version", "fallbackModule": "Red",
    "modules": {"1": {"Test.Lamp": {"name": "one"}}, "2": {"Test.Lamp": {"name": "two"}}}})");
  byVariant.lamp.Init(1);
  EXPECT_EQ(byVariant.lamp->Name(), "two on1");
  // There is no module 3, so Reset turns to the fallbackModule.
  Engine::Preferences::Get().Set("lamp_version", 3);
  byVariant.lamp.Reset();
  EXPECT_EQ(byVariant.lamp->Name(), "red on1");
  // The preferences are shared, so the variant is dropped before the cases that have none.
  Engine::Preferences::Get().Open("");

  for (auto lamps : {R"("Red")", R"({"Test.Lamp": {"name": "red"}})"}) {
    auto& only = Make(scene, lamps);
    only.lamp.Init(1);
    EXPECT_EQ(only.lamp->Name(), "red on1");
  }
  // The keys of modules have to be numbers; a word is refused while the data are read, before any
  // Init.
  EXPECT_THROW(Make(scene, R"({"modules": {"one": "Red"}})"), Engine::DataError);
}

}  // namespace Vadirivu::ChoiceTest
