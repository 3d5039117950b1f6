/*
 * Checks how rectangles give way to the parts of a screen that a notch takes, and how sorters and
 * fitters arrange children. Safe areas are either handed over directly or come from the resized
 * screen. All tests share a canvas that fills the screen and one rectangle inside it.
 */
#include <gtest/gtest.h>

#include "fixture.h"
#include "ui/views/layouts.h"
#include "ui/views/small_animators.h"

namespace Vadirivu::SafeAreaTest {

using Engine::Anchor, Engine::Rectangle;

struct SafeAreas : UiTest {
  Rectangle& canvas = Clone<Rectangle>(R"({ "components": { "Rectangle": { "anchor": "Fill" } } })");
  // Members are made in the order of their declaration, and this child needs the canvas above.
  Rectangle& safe = canvas.Object().AddChild("safe").Add<Rectangle>();
  SafeAreas() { safe.SetAnchor(Anchor::Fill); }
};

TEST_F(SafeAreas, ShrinkTheScreenBelowANotch) {
  Engine::Screen::Get().Resize({1000, 2000});
  PassFrame();
  auto& area = safe.Object().Add<Vadirivu::SafeArea>();
  auto width = safe.Width();
  area.SetSafeArea({{0, 0}, {1000, 1900}});
  // 100 of 2000 are lost at one end, yet the scale is 1 - 2 * 0.05 = 0.9, as if both ends had lost
  // them.
  EXPECT_NEAR(safe.Object().transform.LocalScale().x, 0.9f, 1e-5f);
  EXPECT_NEAR(safe.OffsetMin().x, -width * (1 / 0.9f - 1) / 2, 0.01f);
  EXPECT_NEAR(safe.Width() * 0.9f, width, 0.01f) << "as wide as the screen";
  area.SetSafeArea({{0, 0}, {1000, 2000}});
  EXPECT_EQ(safe.Object().transform.LocalScale().x, 1);
  EXPECT_EQ(safe.Width(), width);
  safe.SetAnchor(Anchor::Top);
  safe.SetSize({10, 10});
  area.SetSafeArea({{0, 0}, {1000, 1000}});
  EXPECT_EQ(safe.Size(), Vector2(10)) << "only what fills the screen";
}

TEST_F(SafeAreas, FitterPutsTheAnchorsThere) {
  // The last two arguments are corners, not a corner and a size: 100 / 2000 = 0.05 and 1800 / 2000
  // = 0.9.
  Engine::Screen::Get().Resize({1000, 2000}, 96, {0, 100}, {1000, 1800});
  safe.Object().Add<SafeAreaFitter>();
  EXPECT_EQ(safe.AnchorMin(), Vector2(0, 0.05f));
  EXPECT_EQ(safe.AnchorMax(), Vector2(1, 0.9f));
}

TEST_F(SafeAreas, SortersAndFittersMindTheirActiveChildren) {
  auto& sorter = safe.Object().Add<LayoutSorter>();
  for (int i = 0; i < 4; ++i) safe.Object().AddChild("item").SetActive(i != 1);
  sorter.SortImmediately();
  std::vector<float> places;
  for (auto& child : safe.Object().Children()) places.push_back(child->transform.LocalPosition().x);
  // The three active items stand 100 apart around 0, while the second, inactive one stays at 0.
  EXPECT_EQ(places, (std::vector<float>{-100, 0, 0, 100}));

  auto& content = Clone<ScrollContentFitter>(
      R"({ "components": { "Rectangle": { "size": [50, 1] }, "ScrollContentFitter": {
      "rect": ".", "contentTransforms": ["a", "b"], "offset": [0, 50] } },
    "children": [{ "name": "a", "components": { "Rectangle": { "size": [9, 200] } } }, { "name": "b", "components": { "Rectangle": { "size": [9, 300] } } }] })");
  // The fit comes with the next frame, and asking twice does not add twice: 200 + 300 + 50 = 550
  // in height, and the width stays 50.
  content.OnFitCalled.Raise();
  content.OnFitCalled.Raise();
  EXPECT_EQ(content.Object().Get<Rectangle>().Height(), 1);
  PassFrame();
  EXPECT_EQ(content.Object().Get<Rectangle>().Size(), Vector2(50, 550));
}

}  // namespace Vadirivu::SafeAreaTest
