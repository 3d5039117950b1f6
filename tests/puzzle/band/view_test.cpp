/*
 * Follows a band from its path to what is drawn: the spline turns active points into straight
 * lines and arcs, the view redraws it in a frame, and the material decides which look the tube
 * renderer shows. Collections choose colour and skin, while properties and modifiers lie over them
 * by priority. Later tests take the value classes alone, without a scene. Lines are read from the
 * spline after a Refresh or a run frame, since a moved point alone doesn't rebuild them.
 */
#include "puzzle/band/view/view.h"

#include <gmock/gmock.h>

#include "engine/render/highlight.h"
#include "engine/render/spline.h"
#include "puzzle/band/view/material_tester.h"
#include "puzzle/band/view/values.h"
#include "services/progress/game_data.h"

namespace Vadirivu::VodavaVozazu::Rubber::View {

using testing::ElementsAre, testing::IsEmpty;

class BandView : public testing::Test {
 protected:
  static constexpr float radius = 0.3f;  // of a pin and half the band

  template <class T>
  T& Make(const char* component) {
    auto& data =
        Engine::ParseData("{ \"components\": { \"" + std::string(component) + "\": {} } }", component);
    auto& made = Template<T>(data).Clone(scene.Root());
    made.Init();
    return made;
  }
  Point::IProcessor& Add(int id, float y, float z) {
    auto& point = Make<Point::IProcessor>("Rubber.Point");
    point.SetID(id);
    point.Activate();
    point.SetPosition({0, y, z});
    path.Add(point);
    return point;
  }
  // The view is tied to the fixture's path, so points may be added before or after this call.
  IProcessor& MakeView() {
    auto& made = Template<IProcessor>("puzzle/band/view/view.json").Clone(scene.Root());
    made.Init({path});
    return made;
  }
  const Engine::Material& ShownBy(IProcessor& view) {
    return view.Object().All<Engine::TubeRenderer>()[0]->ShownMaterial();
  }

  // Declared before the scene, so it is destroyed after it and its frame finds the scene gone.
  struct LastFrame {
    ~LastFrame() { Engine::FrameLoop::Get().RunFrame(); }
  } lastFrame;  // in which all tasks of the scene leave
  Engine::Scene scene;
  Path::IProcessor& path = Make<Path::IProcessor>("Rubber.Path");
};

TEST_F(BandView, RunsStraightFromPinToPinAndRoundEach) {
  Add(1, 0, 2), Add(2, 3, 0), Add(3, 0, -2), Add(4, -3, 0);
  auto& spline = *MakeView().spline;
  spline.Refresh();
  auto points = path.ToActivePoints();
  auto lines = spline.Lines();
  ASSERT_EQ(lines.size(), 4u);
  for (std::size_t i = 0; i < 4; ++i) {
    // The loop closes, so the line after the last one is the first: for i = 3 the next index is 4
    // % 4 = 0.
    auto &line = lines[i], &next = lines[(i + 1) % 4];
    EXPECT_EQ(line.leftID, points[i]->GetID());
    EXPECT_EQ(line.rightID, next.leftID);
    EXPECT_NEAR(glm::distance(line.left.position, points[i]->Position()), radius, 1e-4f);
    Vector3 along = glm::normalize(line.right.position - line.left.position);
    EXPECT_NEAR(glm::dot(along, line.left.normal), 0, 1e-4f) << "it leaves the pin without a bend";
    EXPECT_NEAR(glm::dot(along, line.right.normal), 0, 1e-4f) << "and reaches the next one so";
    // The pins stand round the origin, so a normal that points away from the origin has a positive
    // product with the position.
    EXPECT_GT(glm::dot(line.left.position, line.left.normal), 0) << "outside of the pins";
  }
  // Each side is the root of 2 * 2 + 3 * 3 = 13 long, and the arcs round all four pins add up to
  // one full circle of 2 * pi * radius.
  EXPECT_NEAR(spline.Length(), 4 * std::sqrt(13.f) + 6.283f * radius, 0.05f);
  // Project gives a share of the whole length; times Length it is a way along the band, which must
  // grow by exactly the straight line between both ends.
  EXPECT_NEAR(spline.Project(lines[0].left.position) * spline.Length() +
                  glm::distance(lines[0].left.position, lines[0].right.position),
              spline.Project(lines[0].right.position) * spline.Length(), 0.05f);
}

TEST_F(BandView, IsWiderThanItsTwoPinsOnlyWhenItIsTilted) {
  auto &low = Add(1, 0, 0), &high = Add(2, 4, 0);
  auto& spline = *MakeView().spline;
  auto width = [&] {
    spline.Refresh();
    auto lines = spline.Lines();
    // With two pins there are two lines, there and back. The left end of the first and the right
    // end of the second both lie on the first pin, so their distance is the width of the band.
    return glm::distance(lines[0].left.position, lines[1].right.position);
  };
  EXPECT_NEAR(width(), 2 * radius, 1e-3f);
  spline.SetTiltAngle(90);
  EXPECT_GT(width(), 2 * radius + 0.1f);
  // The tilt is still 90 here; with radius index 0 on both pins it no longer widens the band.
  low.SetRadiusIndex(0), high.SetRadiusIndex(0);
  EXPECT_NEAR(width(), 2 * radius, 1e-3f);
  // The tilt stays set, but with a third pin it must have no effect on the distance from the pin.
  Add(3, 0, 3);
  spline.Refresh();
  EXPECT_NEAR(glm::distance(spline.Lines()[0].left.position, path.ToActivePoints()[0]->Position()), radius,
              1e-3f)
      << "on three pins it lies flat";
}

TEST_F(BandView, HasNoLinesOnOnePinAndSurvivesPointsInOnePlace) {
  Add(1, 0, 0);
  auto& spline = *MakeView().spline;
  EXPECT_THAT(spline.Lines(), IsEmpty());
  // Point 2 lies on point 1, so the direction between them has no length, and normalizing it would
  // give NaN that spreads into the length.
  Add(2, 0, 0), Add(3, 1, 0), Add(4, 2, 0);
  spline.Refresh();
  for (auto& line : spline.Lines()) EXPECT_FALSE(std::isnan(line.left.position.y));
  EXPECT_FALSE(std::isnan(spline.Length()));
}

TEST_F(BandView, IsDrawnAnewOncePerFrameWhenItsPathChanges) {
  auto& point = Add(1, 0, 0);
  Add(2, 4, 0);
  auto& view = MakeView();
  point.SetPosition({0, -4, 0});
  point.SetPosition({0, -6, 0});
  // Both moves are made, but no frame has run, so this is still the length from before them.
  float before = view.spline->Length();
  Engine::FrameLoop::Get().RunFrame();
  // The pins were 4 apart and are now 10 apart; the band runs there and back, which adds 2 * 6 =
  // 12.
  EXPECT_NEAR(view.spline->Length(), before + 12, 0.1f);
}

TEST_F(BandView, KeepsTheNumberOfItsSkinFromColourToColour) {
  auto& view = MakeView();
  std::vector<int> told;
  view.CollectionChanged.Subscribe({}, [&](auto& collection) { told.push_back(collection.GetID()); });
  view.collection->Set(3);
  view.SetCollection(CollectionType::Blue);
  view.SetCollection(CollectionType::Blue);
  // There is no such collection, so this must change nothing and tell nothing.
  view.SetCollection(static_cast<CollectionType>(9));
  EXPECT_THAT(told, ElementsAre(static_cast<int>(CollectionType::Blue)));
  EXPECT_EQ(view.collection->GetSkinID(), 3);
  // An unknown skin is refused and the former number stays.
  view.collection->Set(99);
  EXPECT_EQ(view.collection->GetSkinID(), 3);
  // Blue is still worn here, since the call with 9 was refused; the colour of Red has to differ
  // from it.
  Color red = view.material->MainColor().Value();
  view.SetCollection(CollectionType::Red);
  EXPECT_NE(view.material->MainColor().Value(), red);
}

TEST_F(BandView, TellsEachChangeOnce) {
  auto& view = MakeView();
  std::vector<RubberViewType> types;
  std::vector<int> shadows;
  view.ViewTypeChanged.Subscribe({}, [&](auto type) { types.push_back(type); });
  view.ShadowChanged.Subscribe({}, [&](auto& shadow) { shadows.push_back(shadow.GetID()); });
  // The second round sets the same values again and must stay silent.
  for (int i = 0; i < 2; ++i) {
    view.SetViewType(RubberViewType::Torus);
    view.SetShadow(Shadow::ShadowType::Off);
  }
  EXPECT_THAT(types, ElementsAre(RubberViewType::Torus));
  EXPECT_THAT(shadows, ElementsAre(static_cast<int>(Shadow::ShadowType::Off)));
}

TEST_F(BandView, AllColoursHaveTheSameSkins) {
  auto& view = MakeView();
  for (auto color :
       {CollectionType::Red, CollectionType::Yellow, CollectionType::Green, CollectionType::Blue}) {
    view.SetCollection(color);
    for (int skin = 0; skin < 12; ++skin) {
      view.collection->Set(skin);
      // Since an unknown skin leaves the former number in place, a colour that lacks one of the
      // twelve would show up here.
      EXPECT_EQ(view.collection->GetSkinID(), skin);
    }
  }
  for (auto type : {RubberViewType::Optimised, RubberViewType::Default, RubberViewType::Torus})
    for (int neon = 1; neon <= 4; ++neon) {
      view.SetViewType(type);
      view.SetSpecialSkin(neon);
      EXPECT_EQ(view.SpecialSkinId(), neon);
    }
}

TEST_F(BandView, TestersTryColoursOverIt) {
  auto& view = MakeView();
  auto& tester =
      Template<Material::Default::RubberViewMaterialDefaultTester>(
          Engine::ParseData(R"({"components": {"RubberViewMaterialDefaultTester": {}}})", "tester"))
          .Clone(scene.Root());
  // The tester has no material of its own; it works on the module it is given.
  tester.module = *view.material;
  int id = Engine::PropertyId("_Color");
  Color own = ShownBy(view).GetColor(id), black{0, 0, 0, 1};
  tester.SetColorThrowProperty(black);
  EXPECT_EQ(ShownBy(view).GetColor(id), black);
  tester.DiscardProperties();
  // Discarding must bring back the colour of the collection, not leave the last one tried.
  EXPECT_EQ(ShownBy(view).GetColor(id), own);
}

TEST_F(BandView, SharesItsLookUntilSomethingLiesOverIt) {
  auto &one = MakeView(), &other = MakeView();
  // The addresses are compared: two views that look the same use one material object, not two
  // equal copies.
  EXPECT_EQ(&ShownBy(one), &ShownBy(other));
  int id = Engine::PropertyId("_Color");
  Color own = ShownBy(one).GetColor(id), black{0, 0, 0, 1}, white;

  // The second argument is the priority. high and late ask for the same property with the same
  // priority and are still separate, so the one made first decides.
  auto &low = one.material->GetColor("_Color", 0), &high = one.material->GetColor("_Color", 5),
       &late = one.material->GetColor("_Color", 5);
  low.SetValue({1, 0, 0, 1}), high.SetValue(black), late.SetValue(white);
  one.material->Refresh();
  EXPECT_EQ(ShownBy(one).GetColor(id), black) << "of equal ones the first";
  EXPECT_EQ(ShownBy(other).GetColor(id), own);
  high.SetValue({0, 1, 0, 1});
  EXPECT_EQ(ShownBy(one).GetColor(id), (Color{0, 1, 0, 1})) << "an animated value is seen without a refresh";
  // low lies beneath high, so its new value must not be seen.
  low.SetValue(white);
  EXPECT_EQ(ShownBy(one).GetColor(id), (Color{0, 1, 0, 1}));
  // RealValue is what is shown in the end, here the value of high, whereas InitialValue is what
  // lies under all properties.
  EXPECT_EQ(low.RealValue(), high.Value());
  EXPECT_EQ(low.InitialValue(), own);

  // With no active property left, the view goes back to the shared material, but only after a
  // refresh.
  for (auto* property : {&low, &high, &late}) property->Deactivate();
  one.material->Refresh();
  EXPECT_EQ(&ShownBy(one), &ShownBy(other));

  SubColorModifier shade{{0.1f, 0.1f, 0.1f, 0}};
  one.material->MainColor().AddModifier(shade, 0);
  one.SetCollection(CollectionType::Blue);
  other.SetCollection(CollectionType::Blue);
  // The modifier works on whatever colour the collection supplies, so it outlives the change to
  // Blue and takes 0.1 from it.
  EXPECT_EQ(ShownBy(one).GetColor(id).b, ShownBy(other).GetColor(id).b - 0.1f) << "whatever it wears";
  EXPECT_EQ(low.RealValue(), ShownBy(one).GetColor(id)) << "or a blink would begin and end with a jump";
  // Without modifiers nothing sets this view apart, and it returns to the shared material without
  // a refresh.
  one.material->MainColor().RemoveModifier(shade);
  EXPECT_EQ(&ShownBy(one), &ShownBy(other));
}

TEST_F(BandView, KeepsTheValuesOfItsOutlineWhileThatIsOff) {
  auto& highlight = *MakeView().highlight;
  int told = 0;
  highlight.Changed.Subscribe({}, [&](auto...) { ++told; });
  highlight.Deactivate();
  highlight.Set(1, 0.1f, {1, 0, 0, 1});
  highlight.SetColor({0, 1, 0, 1});
  highlight.SetColor({0, 1, 0, 1});
  EXPECT_EQ(told, 3);
  // Values set while the outline is off are kept, but must not switch the rendering component on.
  EXPECT_FALSE(highlight.Object().Get<Engine::Highlight>().IsLive());
  highlight.Activate();
  EXPECT_TRUE(highlight.Object().Get<Engine::Highlight>().IsLive());
  EXPECT_EQ(highlight.Width(), 0.1f);
}

TEST_F(BandView, ComesBackCleanFromTheStore) {
  Add(1, 0, 0);
  auto& view = MakeView();
  view.SetViewType(RubberViewType::Torus);
  view.SetSpecialSkin(2);
  view.Reset();
  EXPECT_EQ(view.SpecialSkinId(), -1);
  EXPECT_EQ(view.collection->GetSkinID(), -1);
  // After the reset the view has to take type, colour and skin again as a fresh one does.
  view.SetViewType(RubberViewType::Optimised);
  view.SetCollection(CollectionType::Red);
  view.collection->Set(0);
  EXPECT_EQ(view.collection->GetSkinID(), 0);
}

TEST_F(BandView, LooksAsTheLevelWantsIt) {
  // Doubled braces are literal ones for fmt; only {0} is replaced, by the name of the child that
  // serves as root and body.
  auto material = [](const char* name) {
    return fmt::format(
        R"({{ "Rubber.View.Material": {{ "root": "{0}", "bodies": {{ "Optimised": "{0}" }} }} }})", name);
  };
  auto& data = Engine::ParseData(
      fmt::format(R"({{ "components": {{ "Rubber.View.Material.LevelFlagsSplitter": {{ "variants": {{
        "elements": {{ "NeonRubbers": {} }}, "fallbackModule": {} }} }} }},
        "children": [{{ "name": "Neon" }}, {{ "name": "Plain" }}] }})",
                  material("Neon"), material("Plain")),
      "material.json");
  auto& byLevel = Template<Material::IProcessor>(data).Clone(scene.Root());
  byLevel.Init();
  byLevel.SetSkin(Engine::Material("toon"));
  // Asked for once and held across both resets: it has to reach whichever variant the flags
  // select.
  auto& color = byLevel.GetColor("_Color", 0);
  // Gem has no variant of its own and takes the fallback Plain, NeonRubbers takes Neon. The flags
  // are read again by Reset, so they must be set before it.
  for (auto flags : {Sprackle::LevelFlags::Gem, Sprackle::LevelFlags::NeonRubbers}) {
    GameData::LevelFlags = flags;
    byLevel.Reset();
    bool isNeon = flags == Sprackle::LevelFlags::NeonRubbers;
    EXPECT_EQ(byLevel.Object().Find("Neon")->IsActive(), isNeon);
    EXPECT_EQ(byLevel.Object().Find("Plain")->IsActive(), !isNeon);
    // The green part differs in each round, so a value left from the round before can't pass.
    color.SetValue({1, isNeon ? 1.f : 0.f, 0, 1});
    EXPECT_EQ(color.RealValue(), color.Value());
  }
  // The flags are global and would otherwise reach into later tests.
  GameData::LevelFlags = Sprackle::LevelFlags::None;
}

TEST(Values, PassThroughTheirModifiersByPriority) {
  FloatValue value;
  int changes = 0;
  value.Changed.Subscribe({}, [&](float, float) { ++changes; });
  value.SetValue(10);
  UniversalFloatModifier minus({3, FloatOperation::Subtraction}), times({2, FloatOperation::Multiply});
  value.AddModifier(times, 1);
  value.AddModifier(minus, 0);
  // Lower priorities come first: (10 - 3) * 2 = 14, whereas the order of adding would give 10 * 2
  // - 3 = 17.
  EXPECT_EQ(value.ModifiedValue(), 14);
  value.AddModifier(minus, 5);  // it keeps its place
  EXPECT_EQ(value.ModifiedValue(), 14);
  // The value and the two modifiers count; adding minus a second time tells nothing.
  EXPECT_EQ(changes, 3);

  FloatValue copy;
  value.CopyTo(copy);
  EXPECT_EQ(copy.ModifiedValue(), 14);

  // A modifier doesn't report changes of its Data, so the old result stays until Refresh. Division
  // by 0 then leaves the value alone: 10 * 2 = 20.
  minus.Data = {0, FloatOperation::Division};
  EXPECT_EQ(value.ModifiedValue(), 14);
  value.Refresh();
  EXPECT_EQ(value.ModifiedValue(), 20);
  times.Data = {3, FloatOperation::Reminder};
  value.SetValue(-7);
  // The remainder keeps the sign of the value, so -7 by 3 gives -1, not 2.
  EXPECT_EQ(value.ModifiedValue(), -1);
  value.RemoveModifier(times);
  EXPECT_EQ(value.ModifiedValue(), -7);
}

TEST(Values, OfColoursAndTexturesAreNotClamped) {
  ColorValue color;
  color.SetValue({0.25f, 0.25f, 0.25f, 1});
  SubColorModifier shade{{0.5f, 0.5f, 0.5f, 0}};
  MulColorModifier half(0.5f);
  color.AddModifier(shade, 0);
  color.AddModifier(half, 1);
  // 0.25 - 0.5 = -0.25, halved -0.125; clamping at 0 in between would lose this. The alpha is
  // halved too.
  EXPECT_EQ(color.ModifiedValue(), (Color{-0.125f, -0.125f, -0.125f, 0.5f}));

  TextureValue texture;
  TilingSetTextureModifier tiling(Vector2(3));
  texture.AddModifier(tiling, 0);
  texture.SetTiling(Vector2(2));
  texture.SetOffset(Vector2(1));
  EXPECT_EQ(texture.Value().Tiling, Vector2(2));
  // The modifier replaces the tiling in the result only; the value keeps its 2 and the offset
  // passes through.
  EXPECT_EQ(texture.ModifiedValue().Tiling, Vector2(3));
  EXPECT_EQ(texture.ModifiedValue().Offset, Vector2(1));
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::View
