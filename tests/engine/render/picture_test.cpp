// Draws real pictures, with any GL that the machine has.

#include <thread>

#include "engine/core/at_end.h"
#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/highlight.h"
#include "engine/render/render_world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace Engine {

// Needs a GL context before anything is drawn. The small screen makes pixels easy to work out, and
// the usual size is put back for other tests.
struct Picture : testing::Test {
  Picture() {
    MakeHiddenContext();
    Screen::Get().Resize({90, 160});
  }
  ~Picture() override { Screen::Get().Resize({540, 960}); }

  void Clone(const char* data) { Template<>(ParseData(data, "picture.json")).Clone(scene.Root()); }
  /// As "#rrggbb", from the lower left.
  static std::string At(const Pixels& pixels, int x, int y) {
    // Rows are stored from the top, so y is turned over: in a picture of 90 by 160, pixel (2, 80)
    // starts at byte 4 * (79 * 90 + 2) = 28448.
    auto* pixel = &pixels.rgba[static_cast<std::size_t>(4 * ((pixels.height - 1 - y) * pixels.width + x))];
    return fmt::format("#{:02x}{:02x}{:02x}", pixel[0], pixel[1], pixel[2]);
  }
  Scene scene;
};

// A half height of 8 units on 160 pixels makes 10 pixels a unit. Far covers x from 25 to 65 and
// Near, 2 units to the right, from 45 to 85. The parent's turn points its z axis away from the
// camera, so Near, at -1, is in front.
static constexpr auto cameraAndSprites = R"({ "children": [
  { "position": [-10, 0, 0], "rotation": [0, 90, 0], "components": { "Camera": { "isOrthographic": true, "orthographicSize": 8, "background": "#0000ff" } } },
  { "rotation": [0, 90, 0], "children": [
    { "name": "Near", "position": [2, 0, -1], "components": { "SpriteRenderer": { "sprite": { "pattern": "Gradient", "colors": ["#ff0000", "#ff0000"] }, "size": [4, 4] } } },
    { "name": "Far", "position": [0, 0, 1], "components": { "SpriteRenderer": { "sprite": { "pattern": "Gradient", "colors": ["#00ff00", "#00ff00"] }, "size": [4, 4] } } }
  ] }
] })";

TEST_F(Picture, ShowsNearerSpritesBeforeFartherOnes) {
  Clone(cameraAndSprites);
  auto pixels = RenderWorld::Get().DrawToPicture();
  EXPECT_EQ(At(pixels, 2, 80), "#0000ff");
  EXPECT_EQ(At(pixels, 35, 80), "#00ff00");
  EXPECT_EQ(At(pixels, 50, 80), "#ff0000");  // the screen's right is the object's
}

TEST_F(Picture, LeavesOutTheWorldBehindAShutCurtain) {
  Clone(cameraAndSprites);
  Clone(R"({ "name": "Canvas", "components": { "Canvas": {}, "Rectangle": {} }, "children": [
    { "name": "Screen", "components": { "Rectangle": {}, "CanvasGroup": { "alpha": 0.5 } }, "children": [{ "components": { "Rectangle": {}, "Curtain": {} } }] }
  ] })");
  // Draws anew at each call, so it shows changes made in between.
  auto middle = [] { return At(RenderWorld::Get().DrawToPicture(), 50, 80); };
  EXPECT_EQ(middle(), "#ff0000");
  auto& screen = *scene.Root().Children()[1]->Find("Screen");
  screen.Get<CanvasGroup>().alpha = 1;
  // Black and not the camera's blue: the world's background is left out along with its sprites.
  EXPECT_EQ(middle(), "#000000");
  screen.SetActive(false);
  EXPECT_EQ(middle(), "#ff0000");
}

TEST_F(Picture, ComesIntoViewWhenItIsDrawn) {
  Texture::isDrawnAhead = true;
  // Resets the flag on every way out of the test, as it is shared by all textures.
  AtEnd stop([] { Texture::isDrawnAhead = false; });
  Clone(cameraAndSprites);
  Clone(R"({ "components": { "Canvas": {}, "Rectangle": {} }, "children": [{
    "name": "Screen", "components": { "Rectangle": { "anchor": "Fill" }, "CanvasGroup": {} },
    "children": [{ "name": "Image", "components": { "Rectangle": { "anchor": "Fill" }, "Image": { "sprite": "ui/icons/gem.svg" }, "Curtain": {} } }]
  }] })");
  auto draws = [] {
    RenderWorld::Get().DrawToWindow();
    return RenderWorld::Get().LastCounts().draws;
  };
  auto wait = [] {
    while (Texture::drawnNow > 0) std::this_thread::yield();
  };
  int world = draws();
  EXPECT_GT(world, 0) << "the world is seen until then";
  wait();
  // In the first frame with the picture the world is still drawn below it; the curtain takes
  // effect one frame later.
  EXPECT_EQ(draws(), world + 1);
  EXPECT_EQ(draws(), 1) << "now the screen hides it";

  auto& image = *scene.Root().Children()[1]->Find("Screen/Image");
  image.Get<Image>().sprite = Sprite("ui/icons/key.svg");
  // While the new picture is being made, the old one goes on covering the world, which would
  // otherwise flash up.
  EXPECT_EQ(draws(), 1) << "the last picture stays";
  wait();
  EXPECT_EQ(draws(), 1);
  EXPECT_EQ(Texture::drawnNow, 0);
}

TEST(Texture, FillsItsEdgesAtEachWidth) {
  Texture plate({.file = "plate.svg",
                 .svg = R"(<svg viewBox="0 0 90 160"><rect width="90" height="160" fill="#fff"/></svg>)"});
  // The height is seldom a whole number: at width 10 it is 17.8. A last row covered to just 0.8
  // would have an alpha near 200, below the limit.
  for (int width = 9; width < 300; ++width) {
    auto pixels = plate.Draw(width);
    ASSERT_EQ(pixels.width, width);
    ASSERT_GT(pixels.rgba.back(), 240) << width;  // the lower right corner
  }
}

TEST_F(Picture, OutlinesWhatLiesBelowAHighlight) {
  Clone(R"({ "children": [
    { "position": [-10, 0, 0], "rotation": [0, 90, 0], "components": { "Camera": { "isOrthographic": true, "orthographicSize": 8 } } },
    { "name": "Both", "children": [
      { "name": "Low", "position": [0, -4, 0], "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball", "radius": 2 }] } } } },
      { "name": "High", "position": [0, 4, 0], "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball", "radius": 2 }] } } } }
    ] }
  ] })");
  auto& both = *scene.Root().Children()[0]->Find("Both");
  // The balls' lower edges are at y 20 and 100, and an outline of 0.5 reaches 5 pixels further
  // down, so 18 and 98 lie within it.
  auto outlines = [&] {  // 10 pixels are a unit
    auto pixels = RenderWorld::Get().DrawToPicture();
    return At(pixels, 45, 18) + At(pixels, 45, 98);
  };
  auto add = [](SceneObject& object, const Color& color) -> auto& {
    auto& highlight = object.Add<Highlight>();
    highlight.color = color;
    highlight.width = 0.5f;
    highlight.intensity = 0;
    return highlight;
  };
  auto& all = add(both, {1, 0, 0, 1});
  EXPECT_EQ(outlines(), "#ff0000#ff0000");
  add(*both.Find("High"), {0, 1, 0, 1});
  // Hiding the parent's highlight leaves Low without an outline, while High keeps its own.
  all.isHidden = true;
  EXPECT_EQ(outlines(), "#000000#00ff00");
}

TEST_F(Picture, MasksWhatOverlaysPaint) {
  struct Square final : Overlay {
    void Paint(Painter& painter) override {
      Mesh mask, all;
      auto quad = [](Mesh& mesh, float size) {
        mesh.AddQuad({{0, 0, 0}}, {{size, 0, 0}}, {{0, size, 0}}, {{size, size, 0}});
        mesh.Changed();
      };
      quad(mask, 40), quad(all, 100);
      Material red("sprite");
      red.SetColor(PropertyId("_Color"), {1, 0, 0, 1});
      painter.PushMask(mask, Matrix(1));
      painter.Draw(all, red, Matrix(1));
      // Takes the same mesh and matrix as PushMask().
      painter.PopMask(mask, Matrix(1));
    }
  } square;
  RenderWorld::Get().Add(square);
  auto pixels = RenderWorld::Get().DrawToPicture();
  // The overlay is a local object, so it has to leave the shared world before it goes out of
  // scope.
  RenderWorld::Get().Remove(square);
  EXPECT_EQ(At(pixels, 20, 20), "#ff0000");
  // Inside the square of 100 that was drawn, but outside the mask of 40.
  EXPECT_EQ(At(pixels, 60, 20), "#000000");
}

}  // namespace Engine
