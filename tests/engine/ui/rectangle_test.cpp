/*
 * Checks that a Rectangle and its Transform stay in step whichever of them is changed, and when
 * the parent grows or is replaced. Elements supplies an inner rectangle in an outer one of 1000 x
 * 2000. Results are read right after a change, with no frame run. Local positions count from the
 * middle of the parent, anchored ones from the anchor.
 */
#include "engine/ui/rectangle.h"

#include <gtest/gtest.h>

#include "engine/engine.h"

namespace Engine::RectangleTest {

// A Transform position loses its z on the way in, so depth isn't compared here.
static void ExpectNear(const Vector2& a, const Vector2& b) {
  EXPECT_LT(glm::distance(a, b), 1e-3f) << a.x << ", " << a.y << " instead of " << b.x << ", " << b.y;
}

// The members are built from one another, so their order matters.
struct Elements {
  Scene scene;
  Rectangle& outer = scene.Root().AddChild("outer").Add<Rectangle>();
  Rectangle& inner = outer.Object().AddChild("inner").Add<Rectangle>();
  Transform& stands = inner.Object().transform;
  Elements() { outer.SetSize({1000, 2000}); }
};

TEST(Rectangle, HoldsOnToItsAnchorsWhenItsParentGrows) {
  struct Case {
    Anchor anchor;
    Vector2 position, size, standsBefore, standsAfter, sizeAfter;
  };
  // For TopRight the corner moves from (500, 1000) to (300, 500), and the element stays 40 inside
  // it: 460, 960 becomes 260, 460. For Fill the size is added to that of the parent: 600 - 20 =
  // 580.
  for (auto& [anchor, position, size, before, after, sizeAfter] :
       std::vector<Case>{{Anchor::Center, {10, 20}, {100, 50}, {10, 20}, {10, 20}, {100, 50}},
                         {Anchor::TopRight, {-40, -40}, {100, 50}, {460, 960}, {260, 460}, {100, 50}},
                         {Anchor::Fill, {0, 0}, {-20, -40}, {0, 0}, {0, 0}, {580, 960}},
                         {Anchor::FillTop, {0, -30}, {0, 120}, {0, 970}, {0, 470}, {600, 120}}}) {
    Elements ui;
    ui.inner.SetAnchor(anchor);
    ui.inner.SetAnchoredPosition(position);
    ui.inner.SetSizeDelta(size);
    ExpectNear(ui.stands.LocalPosition(), before);
    ui.outer.SetSize({600, 1000});
    ExpectNear(ui.stands.LocalPosition(), after);
    ExpectNear(ui.inner.Size(), sizeAfter);
  }
}

TEST(Rectangle, FollowsWhoeverMovesItsTransform) {
  Elements ui;
  ui.inner.SetAnchor(Anchor::BottomLeft);
  ui.inner.SetAnchoredPosition({30, 40});
  ui.stands.SetLocalPosition(ui.stands.LocalPosition() + Vector3(5, 6, 7));
  ExpectNear(ui.inner.AnchoredPosition(), {35, 46});
  ui.outer.SetSize({100, 100});
  ExpectNear(ui.inner.AnchoredPosition(), {35, 46});
  // The lower left corner is now at (-50, -50), and adding (35, 46) gives this place.
  ExpectNear(ui.stands.LocalPosition(), {-15, -4});
  // The z that was set through the transform survives the new layout.
  EXPECT_EQ(ui.stands.LocalPosition().z, 7);
}

TEST(Rectangle, StaysWhereItIsInAnotherParent) {
  Elements ui;
  auto& other = ui.scene.Root().AddChild("other").Add<Rectangle>();
  other.SetSize({400, 400});
  other.Object().transform.SetLocalPosition({100, 0, 0});
  ui.inner.SetAnchor(Anchor::BottomLeft);
  auto before = ui.stands.Position();
  ui.inner.Object().SetParent(other.Object());
  ExpectNear(ui.stands.Position(), before);
  // The new parent stands at x 100, and its lower left corner is 200 to the left of and below its
  // middle.
  ExpectNear(ui.inner.AnchoredPosition(), Vector2(before) - Vector2(100, 0) + Vector2(200));
  other.SetSize({600, 400});
  // Half the width grows from 200 to 300, so the corner and the element with it move 100 to the
  // left; the height is the same.
  ExpectNear(ui.stands.Position(), Vector2(before) - Vector2(100, 0));
}

TEST(Rectangle, IsReadFromData) {
  auto& data = ParseData(R"({
    "components": { "Rectangle": { "size": [300, 200] } },
    "children": [
      { "name": "bar", "active": false, "components": { "Rectangle": { "anchor": "FillBottom", "margins": [10, 0, 30, 0], "size": [0, 50], "position": [0, 5] } } },
      { "name": "all", "components": { "Rectangle": { "anchor": "Fill", "margins": [10, 20, 30, 40] } } }
    ]
  })",
                         "panel");
  Scene scene;
  auto& panel = Template<>(data).Clone(scene.Root());
  auto &bar = panel.Find("bar")->Get<Rectangle>(), &all = panel.Find("all")->Get<Rectangle>();
  // Margins are left, bottom, right, top. The width is 300 - 10 - 30 = 260, and the middle moves
  // by (10 - 30) / 2 = -10. The y is the bottom edge at -100 plus 5. Being inactive changes
  // nothing about it.
  ExpectNear(bar.Size(), {260, 50});
  ExpectNear(bar.Object().transform.LocalPosition(), {-10, -95});
  ExpectNear(all.Size(), {260, 140});
  // From bottom and top come the height, 200 - 20 - 40 = 140, and the shift of (20 - 40) / 2 =
  // -10.
  ExpectNear(all.Object().transform.LocalPosition(), {-10, -10});
}

}  // namespace Engine::RectangleTest
