/*
 * Lays out scene objects with StackLayout, GridLayout and ContentFitter and compares the places of
 * the children as text. A test mostly fills one group through the fixture, sets fields of the
 * layout that it gets back, calls UpdateLayouts or ArrangeNow and reads the result. Places are
 * measured from the pivot of the group, which is its middle unless a test moves it. One test
 * measures a Label alone, to see where its lines break.
 */
#include "engine/ui/layout.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/text/font.h"
#include "engine/ui/label.h"

namespace Engine::LayoutTest {

/// Where the children stand, "x,y x,y".
static std::string Places(const SceneObject& object) {
  std::string places;
  for (auto& child : object.Children()) {
    auto& place = child->transform.LocalPosition();
    // The "g" format writes whole numbers without decimals, which keeps the expected texts short.
    // Inactive children are listed as well.
    places += fmt::format("{}{:g},{:g}", places.empty() ? "" : " ", place.x, place.y);
  }
  return places;
}

struct Layout : testing::Test {
  template <class T>
  T& Fill(const Vector2& room, std::vector<Vector2> sizes) {
    group.Add<Rectangle>().SetSize(room);
    for (auto& size : sizes) group.AddChild("child").Add<Rectangle>().SetSize(size);
    // Returned so that the test can go on to set the fields of the layout.
    return group.Add<T>();
  }
  Scene scene;
  // Is made from the scene, so it has to be declared after it.
  SceneObject& group = scene.Root().AddChild("group");
};

TEST_F(Layout, PutsChildrenInARowOrAColumn) {
  auto& stack = Fill<StackLayout>({500, 300}, {{100, 50}, {60, 80}, {40, 20}});
  stack.spacing = 10;
  UpdateLayouts();
  // The row is 100 + 10 + 60 + 10 + 40 = 220 wide and begins at -110, so the middles are -110 +
  // 50, 0 + 30 and 70 + 20.
  EXPECT_EQ(Places(group), "-60,0 30,0 90,0");
  stack.align = Align::TopLeft;
  // The first number is the left side and the last the top. The row begins at -250 + 20 = -230 and
  // hangs from 150 - 30 = 120, so the first child stands at -180, 95.
  stack.padding = {20, 0, 0, 30};
  UpdateLayouts();
  EXPECT_EQ(Places(group), "-180,95 -90,80 -30,110");
  stack.isVertical = true;
  group.Children()[1]->SetActive(false);
  UpdateLayouts();
  EXPECT_EQ(Places(group), "-180,95 -90,80 -210,50");  // the inactive one stays and takes no room
  stack.stretches = true;
  UpdateLayouts();
  // The width is 500 less the 20 of padding; the height stays its own.
  EXPECT_EQ(group.Children()[2]->Get<Rectangle>().Size(), Vector2(480, 20));
}

TEST_F(Layout, LeavesAloneWhatWasMovedUntilSomethingChanges) {
  Fill<StackLayout>({500, 300}, {{100, 50}, {100, 50}});
  UpdateLayouts();
  group.Children()[0]->transform.SetLocalPosition({7, 8, 0});
  UpdateLayouts();
  // Nothing about the layout has changed, so the second update leaves the moved child where it was
  // put.
  EXPECT_EQ(Places(group), "7,8 50,0");
  // A new child is such a change: the whole row is placed again, with the moved child in it.
  group.AddChild("third").Add<Rectangle>().SetSize({100, 50});
  UpdateLayouts();
  EXPECT_EQ(Places(group), "-100,0 0,0 100,0");
}

TEST_F(Layout, FillsAGridRowByRow) {
  auto& grid = Fill<GridLayout>({250, 400}, std::vector<Vector2>(5, {1, 1}));
  grid.spacing = {10, 20};
  grid.align = Align::TopLeft;
  UpdateLayouts();
  // Cells are 100 x 100 although the children measure 1 x 1. Two of them take 210 of the 250, a
  // third would need 320. The first middle is -125 + 50 = -75, and each row is 100 + 20 lower.
  EXPECT_EQ(Places(group), "-75,150 35,150 -75,30 35,30 -75,-90");
  grid.columns = 3;
  UpdateLayouts();
  // A given number of columns outweighs the room: the third cell reaches to 195, past the edge at
  // 125.
  EXPECT_EQ(Places(group), "-75,150 35,150 145,150 -75,30 35,30");
}

TEST_F(Layout, HoldsAColumnAtTheTopOfWhatGrowsWithIt) {
  auto& stack = Fill<StackLayout>({500, 100}, {{100, 50}, {100, 50}});
  stack.isVertical = true;
  stack.align = Align::Top;
  // Puts the origin on the top edge, which stays when the height grows from 100 to 150. From a
  // pivot in the middle the children would stand elsewhere after each growth.
  group.Get<Rectangle>().SetPivot({0.5f, 1});
  group.Add<ContentFitter>();
  UpdateLayouts();
  group.AddChild("third").Add<Rectangle>().SetSize({100, 50});
  UpdateLayouts();
  EXPECT_EQ(Places(group), "0,-25 0,-75 0,-125");
}

TEST_F(Layout, GrowsWithItsContentFromTheInsideOut) {
  auto& inner = group.AddChild("inner");
  auto& text = inner.AddChild("text");
  group.Add<Rectangle>();
  inner.Add<Rectangle>();
  for (auto* object : {&group, &inner})
    object->Add<StackLayout>().isVertical = true, object->Add<ContentFitter>();
  text.Add<Rectangle>().SetSize({300, 10});
  auto& label = text.Add<Label>();
  label.wraps = true;
  label.text = "one two three four five six seven";
  // The width of 300 has to stay, since the text wraps to it; the height follows from the lines.
  text.Add<ContentFitter>().fitsWidth = false;
  // One call must carry the height of the text through inner up to the group.
  ArrangeNow(group);
  auto height = group.Get<Rectangle>().Height();
  EXPECT_EQ(group.Get<Rectangle>().Width(), 300);
  EXPECT_GT(height, 2 * label.size);
  label.text += " eight nine ten eleven twelve";
  ArrangeNow(group);
  EXPECT_GT(group.Get<Rectangle>().Height(), height);
}

TEST_F(Layout, LinesBreakWhereALanguageAllowsItAndAreOfOneLength) {
  group.Add<Rectangle>().SetSize({400, 400});
  auto& label = group.Add<Label>();
  label.wraps = true;
  label.size = 40;
  // Leaves its text in the label, which the last check of this test relies on. Rounding takes up
  // small errors in the measured height.
  auto lines = [&](const std::string& text) {
    label.text = text;
    EXPECT_LE(label.NaturalSize().x, 400) << text;
    return std::lround(label.NaturalSize().y / (40 * Font::lineHeight));
  };
  std::string seven = "皮筋皮筋皮筋皮";
  EXPECT_EQ(lines(seven), 1);
  EXPECT_EQ(lines(seven + seven), 2);
  // No line begins with a full stop, so the letter before it comes along.
  label.text = "皮筋皮筋皮筋皮筋皮。";
  EXPECT_GT(label.NaturalSize().x, 4 * 40);

  // One word would be left alone.
  EXPECT_EQ(lines("tap the stars to rate it"), 2);
  // Filling the first line as far as it goes would make it wider than this; the two lines are
  // evened out instead.
  EXPECT_LT(label.NaturalSize().x, 300);
}

TEST_F(Layout, KeepsItsChildrenWhereTheyBelongWhileItGrows) {
  auto& grid = Fill<GridLayout>({250, 100}, std::vector<Vector2>(2, {100, 100}));
  grid.align = Align::TopLeft;
  grid.columns = 2;
  group.Get<Rectangle>().SetPivot({0, 1});
  group.Add<ContentFitter>();
  UpdateLayouts();
  EXPECT_EQ(Places(group), "50,-50 150,-50");
  for (int i = 0; i < 2; ++i) group.AddChild("child").Add<Rectangle>();
  UpdateLayouts();
  EXPECT_EQ(Places(group), "50,-50 150,-50 50,-150 150,-150");
  // The second number is neither the left side nor the top, so the children keep their distance
  // from the pivot in the top left corner.
  grid.padding = {0, 200, 0, 0};
  UpdateLayouts();
  EXPECT_EQ(Places(group), "50,-50 150,-50 50,-150 150,-150");
}

}  // namespace Engine::LayoutTest
