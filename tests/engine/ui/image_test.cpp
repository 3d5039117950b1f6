/*
 * Draws small canvases into a picture and checks single pixels or the number of draw calls. A test
 * makes the hidden context, sizes the screen, parses a scene from JSON, clones it under a local
 * Scene and reads what RenderWorld draws. Canvas and screen start out with the same proportions,
 * so a canvas unit is one or two pixels and the expected places can be worked out by hand. Screen,
 * RenderWorld, LastPicture and FrameLoop are shared between the tests, which is why each test sets
 * the screen back to 540 x 960.
 */
#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/last_picture.h"
#include "engine/render/material.h"
#include "engine/render/render_world.h"
#include "engine/ui/canvas.h"
#include "engine/ui/kept_picture.h"

namespace Engine {

TEST(Image, ChangesItsMaterialForItselfAlone) {
  MakeHiddenContext();
  Screen::Get().Resize({100, 50});
  Scene scene;
  auto& canvas =
      Template<>(
          ParseData(R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [100, 50] } } })", "test"))
          .Clone(scene.Root());
  Template<Image> dark(ParseData(R"({ "components": { "Rectangle": { "size": [50, 50] },
    "Image": { "color": "#ff0000", "material": { "shader": "shaders/spots.json" } } } })",
                                 "test"));
  auto add = [&](Anchor anchor, const Vector4& light) {
    auto& image = dark.Clone(canvas);
    image.Object().Get<Rectangle>().SetAnchor(anchor);
    // OwnMaterial has to give this clone a material of its own. With one material for both clones,
    // the second call of add would overwrite the light of the first.
    image.OwnMaterial().SetArray(PropertyId("_Points"), {&light, 1});
    image.OwnMaterial().SetFloat(PropertyId("_PointsCount"), 1);
  };
  // A light is given as a share of its image. 0.2 and 0.8 of 50 pixels put this one at (10, 40);
  // the right image begins at x 50, so its light is at (90, 10).
  add(Anchor::Left, {0.2f, 0.8f, 0, 0});
  add(Anchor::Right, {0.8f, 0.2f, 0, 0});
  auto pixels = RenderWorld::Get().DrawToPicture();
  // The rows of the picture run down from the top while y counts up from the bottom, hence the
  // flip: y 40 is row 50 - 1 - 40 = 9. The images are red, so a red byte of 0 marks a spot.
  auto isLit = [&](int x, int y) {
    return pixels.rgba[static_cast<std::size_t>(4 * ((pixels.height - 1 - y) * pixels.width + x))] == 0;
  };
  Screen::Get().Resize({540, 960});
  EXPECT_TRUE(isLit(10, 40));
  // This place and the next would be lit if the two images had got each other's light.
  EXPECT_FALSE(isLit(40, 10));
  EXPECT_FALSE(isLit(60, 40));
  EXPECT_TRUE(isLit(90, 10));
}

// The cover begins inactive, so the first picture shows the bare scene. That red is what the cover
// has to show later in place of its own blue.
TEST(KeptPicture, ShowsWhatWasSeenLast) {
  MakeHiddenContext();
  Screen::Get().Resize({100, 50});
  Scene scene;
  auto& canvas =
      Template<>(
          ParseData(
              R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [100, 50] } }, "children": [
    { "name": "Scene", "components": { "Rectangle": { "anchor": "Fill" }, "Image": { "color": "#ff0000" } } },
    { "name": "Cover", "active": false, "components": { "Rectangle": { "anchor": "Fill" }, "KeptPicture": { "color": "#0000ff" } } }
  ] })",
              "test"))
          .Clone(scene.Root());
  auto seen = [&] {
    auto pixels = RenderWorld::Get().DrawToPicture();
    // The first pixel is enough, because scene and cover both fill the canvas.
    return std::vector(pixels.rgba.begin(), pixels.rgba.begin() + 3);
  };
  using Pixel = std::vector<std::uint8_t>;
  const Pixel red{255, 0, 0}, blue{0, 0, 255};
  auto& image = canvas.Find("Scene")->Get<Image>();
  auto& cover = *canvas.Find("Cover");
  EXPECT_EQ(seen(), red);
  // Has to come before the scene turns green: red under the cover then comes from the kept picture
  // and not from the scene.
  LastPicture::Keep();
  image.color = {0, 1, 0, 1};
  cover.SetActive(true);
  EXPECT_EQ(seen(), red);
  EXPECT_EQ(seen(), red) << "as long as it is there";
  cover.Get<KeptPicture>().color.a = 0.5f;
  // Half of the kept red over the green scene leaves about 255 / 2 in the green byte.
  EXPECT_NEAR(seen()[1], 127, 2) << "the scene appears out of it";
  cover.Get<KeptPicture>().color.a = 1;
  // Five frames of 0.1 make the half second after which the cover shows its own colour instead of
  // the old picture.
  for (int i = 0; i < 5; ++i) FrameLoop::Get().RunFrame(0.1f);
  LastPicture::Keep();
  EXPECT_EQ(seen(), blue) << "nobody has seen anything for half a second";
  LastPicture::Keep();
  Screen::Get().Resize({50, 50});
  EXPECT_EQ(seen(), blue) << "another window";
  Screen::Get().Resize({540, 960});
}

TEST(Image, IsLeftOutWhereNobodySeesIt) {
  MakeHiddenContext();
  Screen::Get().Resize({200, 100});
  Scene scene;
  auto& canvas =
      Template<>(
          ParseData(
              R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [100, 50] } }, "children": [
    { "name": "Window", "components": { "Rectangle": { "size": [40, 40] }, "Mask": {} }, "children": [
      { "name": "Row", "components": { "Rectangle": { "size": [40, 10] }, "Image": {} }, "children": [
        { "components": { "Rectangle": { "size": [0, 0], "position": [0, -60] }, "Label": { "text": "l", "size": 10 } } }] }] }] })",
              "test"))
          .Clone(scene.Root());
  // Moves the row, then draws. The count belongs to the latest picture, so it can't be asked for
  // before DrawToPicture.
  auto draws = [&](const Vector2& row) {
    canvas.Find("Window/Row")->Get<Rectangle>().SetAnchoredPosition(row);
    RenderWorld::Get().DrawToPicture();
    return RenderWorld::Get().LastCounts().draws;
  };
  // At x 100 the row spans 80 to 120, far from the window, which spans -20 to 20. What is left is
  // the cost of the mask, the number that the other counts are compared with.
  int mask = draws({100, 0});
  EXPECT_EQ(draws({0, 0}), mask + 1);
  // The row spans 19 to 29 and the window ends at 20, so a strip one unit high is enough to have
  // it drawn.
  EXPECT_EQ(draws({0, 24}), mask + 1);  // half of it
  // Now it spans 21 to 31, and the canvas reaches up to 25.
  EXPECT_EQ(draws({0, 26}), mask);      // outside of the window, though on the screen
  // The letter hangs 60 below the row, so 60 - 60 = 0 puts it in the middle of the window. An
  // element that is left out mustn't take its children with it.
  EXPECT_GT(draws({0, 60}), mask);      // only the letter that it holds
  canvas.Find("Window")->Get<Rectangle>().SetAnchoredPosition({200, 0});
  // The mask itself takes two draws, and they go too once the window stands at 200, past the
  // canvas edge at 50.
  EXPECT_EQ(draws({0, 0}), mask - 2);  // not even the window
  Screen::Get().Resize({540, 960});
}

TEST(Line, JoinsElementsWhereverTheyAre) {
  MakeHiddenContext();
  Screen::Get().Resize({200, 100});
  Scene scene;
  auto& canvas =
      Template<>(ParseData(R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [100, 50] } },
    "children": [
    { "name": "A", "components": { "Rectangle": { "size": [0, 0], "position": [-40, 0] } } },
    { "name": "B", "components": { "Rectangle": { "size": [0, 0] } } },
    { "components": { "Rectangle": {}, "Line": { "through": ["../A", "../B"], "thickness": 10 } } }] })",
                           "test"))
          .Clone(scene.Root());
  // Draws anew at each call, so it sees the latest move or removal without a frame in between. The
  // line has no colour in its data and comes out white, hence the 255.
  auto isLit = [](int x, int y) {
    auto pixels = RenderWorld::Get().DrawToPicture();
    return pixels.rgba[static_cast<std::size_t>(4 * ((pixels.height - 1 - y) * pixels.width + x))] == 255;
  };
  // At two pixels to a unit A is at (20, 50) and B at (100, 50). A thickness of 10 is 20 pixels,
  // so the line covers y 40 to 60: 58 is on it, 62 is not, and x 110 lies past B.
  EXPECT_TRUE(isLit(60, 50));
  EXPECT_TRUE(isLit(60, 58));
  EXPECT_FALSE(isLit(60, 62));
  EXPECT_FALSE(isLit(110, 50));
  // B comes to pixel (20, 90), straight above A, and the line turns upright.
  canvas.Find("B")->Get<Rectangle>().SetAnchoredPosition({-40, 20});
  EXPECT_FALSE(isLit(60, 50));
  EXPECT_TRUE(isLit(20, 80));
  // With one of its two ends gone the line isn't drawn at all.
  canvas.Find("B")->Destroy();
  EXPECT_FALSE(isLit(20, 80));
  Screen::Get().Resize({540, 960});
}

TEST(Image, ShowsItsShapeInOneColour) {
  MakeHiddenContext();
  Screen::Get().Resize({40, 20});
  Scene scene;
  Template<>(
      ParseData(R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [40, 20] } }, "children": [
    { "components": { "Rectangle": { "size": [40, 40] }, "Image": { "sprite": "ui/icons/gem.svg", "color": "#ffff00", "isSilhouette": true } } }
  ] })",
                "test"))
      .Clone(scene.Root());
  auto pixels = RenderWorld::Get().DrawToPicture();
  Screen::Get().Resize({540, 960});
  // Pixel 420 is row 10, column 20 of a picture 40 wide (10 * 40 + 20), the middle of the gem. The
  // exact 255, 255, 0 shows that no shade of the sprite is mixed in.
  EXPECT_EQ(std::vector(&pixels.rgba[4 * 420], &pixels.rgba[4 * 420] + 3),
            (std::vector<std::uint8_t>{255, 255, 0}));
}

/// On a canvas of any kind, wherever the camera looks.
TEST(Stage, TurnsParticlesToTheViewer) {
  // The eye is turned by a quarter, so a particle that faces the wrong way would be seen edge on
  // and leave hardly any green.
  MakeHiddenContext();
  Screen::Get().Resize({100, 100});
  for (auto* place : {"OverAll", "BeforeCamera"}) {
    // Lives inside the loop, so the first canvas is gone before the second is drawn.
    Scene scene;
    Template<>(ParseData(R"({ "children": [
      { "name": "Eye", "rotation": [0, 90, 0], "components": { "Camera": {} } },
      { "layer": 5, "components": { "Rectangle": {}, "Canvas": { "reference": [100, 100], "place": ")" +
                             std::string(place) + R"(" } }, "children": [
        { "components": { "Rectangle": {}, "Stage": {} }, "children": [{ "components": { "ParticleSystem": {
          "emitter": { "burst": 1, "shape": "Point", "speed": 0, "startSize": 60, "isInWorld": false }, "material": { "shader": "shaders/sprite.json" } } } }] },
        { "components": { "Rectangle": { "size": [10, 10] }, "Image": { "color": "#ff0000" } } }] }] })",
                         "test"))
        .Clone(scene.Root());
    // The burst comes out in this frame. At speed 0 its one particle stays in the middle.
    FrameLoop::Get().RunFrame();
    auto pixels = RenderWorld::Get().DrawToPicture();
    auto green = [&](int x, int y) { return pixels.rgba[static_cast<std::size_t>(4 * (y * 100 + x) + 1)]; };
    // The particle is 60 wide around 50, so it spans 20 to 80 and these three places lie on it;
    // white would give 3 * 255 = 765. The next check takes x 15, which is beside it, and the
    // middle, where the red image covers it.
    EXPECT_GT(green(25, 50) + green(75, 50) + green(50, 25), 600) << place;
    EXPECT_LT(green(15, 50) + green(50, 50), 10) << place;
  }
  Screen::Get().Resize({540, 960});
}

TEST(Stage, ShowsAThingBehindWhatComesAfterIt) {
  MakeHiddenContext();
  Screen::Get().Resize({200, 100});
  Scene scene;
  Template<>(
      ParseData(R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [100, 50] } }, "children": [
    { "components": { "Rectangle": {}, "Stage": {},
      "SpriteRenderer": { "sprite": { "pattern": "Gradient", "colors": ["#ffffff", "#ffffff"] }, "size": [100, 20] } } },
    { "components": { "Rectangle": { "size": [10, 10] }, "Image": { "color": "#ff0000" } } }] })",
                "test"))
      .Clone(scene.Root());
  auto pixels = RenderWorld::Get().DrawToPicture();
  Screen::Get().Resize({540, 960});
  auto at = [&](int x, int y) { return &pixels.rgba[static_cast<std::size_t>(4 * (y * pixels.width + x))]; };
  // At two pixels to a unit the sprite is 200 x 40 and fills rows 30 to 70: 33 is on it, 27 is
  // not. Without the scale of the canvas it would begin at x 50 and miss this place.
  EXPECT_EQ(at(20, 33)[1], 255);  // as wide as the canvas measures
  EXPECT_EQ(at(20, 27)[1], 0);
  // White has a green byte of 255, so 0 here means that the red image, which follows the stage in
  // the tree, lies on top.
  EXPECT_EQ(at(100, 50)[1], 0);
  EXPECT_EQ(at(100, 50)[0], 255);
}

/// What stands behind another thing doesn't shine through it.
TEST(Stage, FadesWithItsGroup) {
  MakeHiddenContext();
  Screen::Get().Resize({100, 100});
  Scene scene;
  auto& canvas =
      Template<>(
          ParseData(
              R"({ "components": { "Rectangle": {}, "Canvas": { "reference": [100, 100] }, "CanvasGroup": {} }, "children": [
    { "components": { "Rectangle": {}, "Stage": {} }, "children": [
      { "position": [0, 0, 40], "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball", "radius": 20 }] } } } },
      { "components": { "MeshRenderer": { "mesh": { "parts": [{ "shape": "Ball", "radius": 20 }] } } } }] }] })",
              "test"))
          .Clone(scene.Root());
  // Reads the middle pixel, where the two balls stand one behind the other.
  auto brightness = [&](float alpha) {
    canvas.Get<CanvasGroup>().alpha = alpha;
    return int(RenderWorld::Get().DrawToPicture().rgba[4 * (50 * 100 + 50)]);
  };
  int whole = brightness(1);
  // With a ball that is almost black the comparison of halves below would prove nothing.
  EXPECT_GT(whole, 60);
  // The stage has to fade as one picture. If the balls faded one by one, the rear one would shine
  // through: a whole of 200 would give 100 + 50 = 150 instead of 100.
  EXPECT_NEAR(brightness(0.5f), whole / 2, 3);
  EXPECT_EQ(brightness(1), whole);
  Screen::Get().Resize({540, 960});
}

}  // namespace Engine
