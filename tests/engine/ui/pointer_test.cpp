/*
 * Plays fingers, a mouse wheel and typed letters through the shared Input and checks what
 * listeners heard, where a scroll view came to rest and what a text field holds. Ear components
 * write into one string, which the fixture clears before a test. Input takes effect while
 * FrameLoop runs, so the helpers run frames after what they feed in. Touches are in screen pixels,
 * elements in canvas units of half a pixel counted from the middle: (x, y) is found at pixel (250
 * + x / 2, 500 + y / 2).
 */
#include "engine/ui/pointer.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_field.h"

namespace Engine::PointerTest {

static std::string heard;

// Writes the name of its object and the event into `heard`, so that one comparison covers the
// order of events across several objects.
class Ear final : public Component, public PointerListener {
  void Say(const char* what) { heard += Object().Name() + " " + what + "; "; }
  void PointerDown(const PointerEvent&) override { Say("down"); }
  void PointerUp(const PointerEvent&) override { Say("up"); }
  void PointerClick(const PointerEvent&) override { Say("click"); }
  void PointerEnter(const PointerEvent&) override { Say("enter"); }
  void PointerLeave(const PointerEvent&) override { Say("leave"); }
};

/// A canvas of 1000 x 2000 on a screen of half that size.
struct Pointer : testing::Test {
  Pointer() {
    Screen::Get().Resize({500, 1000});
    Input::Get().Reset();
    root.Add<Rectangle>();
    root.layer = uiLayer;
    root.Add<Canvas>().reference = {1000, 2000};
    FrameLoop::Get().RunFrame();
    // The string outlives a test, so what the one before has left must go.
    heard.clear();
  }
  ~Pointer() override {
    Screen::Get().Resize({540, 960});
    // The canvas goes first, and the frame after it lets the shared frame loop run once without
    // it.
    root.Destroy();
    FrameLoop::Get().RunFrame();
  }

  SceneObject& AddButton(SceneObject& parent, const char* name, Vector2 position, Vector2 size) {
    auto& button = parent.AddChild(name);
    button.Add<Rectangle>().SetSize(size);
    button.Get<Rectangle>().SetAnchoredPosition(position);
    button.Add<Image>().takesTouches = true;
    button.Add<Ear>();
    return button;
  }
  // Needs at least one place, since the first is where the finger comes down. The same place twice
  // keeps the finger still for a frame.
  static void Touch(std::vector<Vector2> way) {  // one place in each frame
    auto& input = Input::Get();
    input.Press(0, way[0]);
    FrameLoop::Get().RunFrame();
    for (auto& point : std::span(way).subspan(1)) {
      input.Move(0, point);
      FrameLoop::Get().RunFrame();
    }
    input.Release(0);
    FrameLoop::Get().RunFrame();
    FrameLoop::Get().RunFrame();
  }
  static std::string NamesAt(const Vector2& point) {
    std::string names;
    for (auto& hit : RaycastUi(point)) names += hit.object->Name() + " ";
    return names;
  }

  Scene scene;
  SceneObject& root = scene.Root().AddChild("canvas");
};

TEST_F(Pointer, TellsWhoeverWasPressed) {
  AddButton(root, "a", {-200, 0}, {200, 200});
  AddButton(root, "b", {200, 0}, {200, 200});
  Touch({{150, 500}});
  EXPECT_EQ(heard, "a enter; a down; a up; a click; a leave; ");
  heard.clear();
  Touch({{150, 500}, {350, 500}});
  // The finger slides from a to b. "Up" goes to the one that was pressed, though the finger is
  // elsewhere by then; nobody gets a click, and b hears just that it was entered and left.
  EXPECT_EQ(heard, "a enter; a down; a leave; b enter; a up; b leave; ");
  heard.clear();
  Touch({{250, 900}});
  EXPECT_EQ(heard, "");
}

TEST_F(Pointer, FindsAllUnderAFingerTheTopmostFirst) {
  auto& below = AddButton(root, "below", {0, 0}, {400, 400});
  auto& above = AddButton(root, "above", {0, 0}, {100, 100});
  auto& inner = AddButton(below, "inner", {0, 0}, {300, 300});
  // In pixels, below spans 150 to 350, inner 175 to 325 and above 225 to 275. A child lies over
  // its parent, and a later sibling over an earlier one with its children. At 170 there is just
  // the outermost.
  EXPECT_EQ(NamesAt({250, 500}), "above inner below ");
  EXPECT_EQ(NamesAt({170, 500}), "below ");
  EXPECT_TRUE(IsOverUi({170, 500}));
  EXPECT_FALSE(IsOverUi({20, 20}));
  above.Get<Image>().takesTouches = false;
  // The group switches off inner although the image of inner still takes touches.
  inner.Add<CanvasGroup>().takesTouches = false;
  EXPECT_EQ(NamesAt({250, 500}), "below ");
  below.layer = 0;
  EXPECT_FALSE(IsOverUi({250, 500}));
}

TEST_F(Pointer, TellsNobodyWhoIsGone) {
  // Goes away in the middle of its own press. After that neither it nor the Ear beside it may be
  // told of the release.
  struct Ender final : Component, PointerListener {
    void PointerDown(const PointerEvent&) override { Object().Destroy(); }
    void PointerClick(const PointerEvent&) override { heard += "too late"; }
  };
  AddButton(root, "a", {0, 0}, {200, 200}).Add<Ender>();
  Touch({{250, 500}});
  EXPECT_EQ(heard, "a enter; a down; ");
}

// The content is 1600 high in a list of 600, so it has 1000 to travel: its y is -500 at position
// 1, the top, and 500 at position 0.
struct Scrolling : Pointer {
  Scrolling() {
    list.Add<Rectangle>().SetSize({400, 600});
    list.Add<Image>().takesTouches = true;
    list.Add<Mask>();
    content.Add<Rectangle>().SetSize({400, 1600});
    scroll.content = content.Get<Rectangle>();
    FrameLoop::Get().RunFrame();
  }
  // These members are set up in this order before the constructor body runs, so the body can
  // already use the scroll view.
  SceneObject &list = root.AddChild("list"), &content = list.AddChild("content");
  ScrollView& scroll = list.Add<ScrollView>();
};

TEST_F(Scrolling, FollowsTheFingerAndLetsGoOfButtons) {
  AddButton(content, "row", {0, 500}, {400, 800});
  scroll.SetPosition({0, 1});
  EXPECT_EQ(scroll.Position().y, 1);
  EXPECT_EQ(content.transform.LocalPosition().y, -500);
  // Pixel 660 is 320 units above the middle. The row reaches up to 400, but the mask of the list
  // ends at 300.
  EXPECT_EQ(NamesAt({250, 660}), "") << "nobody sees the row there";
  heard.clear();
  // The finger goes up 50 pixels, which is 100 units and takes the content from -500 to about
  // -400. It then rests for six frames, so no speed is left for a flick.
  Touch({{250, 500},
         {250, 525},
         {250, 550},
         {250, 550},
         {250, 550},
         {250, 550},
         {250, 550},
         {250, 550},
         {250, 550}});
  // The row was pressed, but the drag turned the touch into scrolling, so it gets no click.
  EXPECT_EQ(heard, "row enter; row down; row up; row leave; ");
  EXPECT_NEAR(content.transform.LocalPosition().y, -400, 12);
}

TEST_F(Scrolling, FlicksOnAndSpringsBackFromItsEnds) {
  scroll.SetPosition({0, 0.5f});
  // Still moves 20 pixels in the last step before the release, and that speed carries the content
  // on.
  Touch({{250, 480}, {250, 500}, {250, 520}, {250, 540}});
  auto atRelease = content.transform.LocalPosition().y;
  for (int i = 0; i < 200; ++i) FrameLoop::Get().RunFrame();
  EXPECT_GT(content.transform.LocalPosition().y, atRelease + 50);
  EXPECT_FALSE(scroll.IsMoving());

  scroll.SetPosition({0, 1});
  // Pulls the content 200 pixels down from its top end and holds it there. Shortly after the
  // release it is still out of bounds, and the frames below bring it back to -500.
  Touch({{250, 600}, {250, 500}, {250, 400}, {250, 400}, {250, 400}, {250, 400}, {250, 400}});
  EXPECT_LT(content.transform.LocalPosition().y, -510);
  for (int i = 0; i < 100; ++i) FrameLoop::Get().RunFrame();
  EXPECT_NEAR(content.transform.LocalPosition().y, -500, 0.1);
}

TEST_F(Scrolling, FollowsTheWheelOverIt) {
  scroll.SetPosition({0, 0.5f});
  auto turn = [&](Vector2 mouse, float notches) {
    float before = content.transform.LocalPosition().y;
    Input::Get().MoveMouse(mouse);
    Input::Get().TurnWheel(notches);
    // The content glides after a turn of the wheel, so it gets a second or so to settle.
    for (int i = 0; i < 60; ++i) FrameLoop::Get().RunFrame();
    return content.transform.LocalPosition().y - before;
  };
  EXPECT_EQ(turn({5, 5}, 1), 0) << "it is elsewhere";
  EXPECT_NEAR(turn({250, 500}, 1), -200, 2) << "toward its beginning";
  // Nine notches of 200 would be 1800, far more than the 700 that are left, so it stops at the
  // end.
  turn({250, 500}, -9);
  EXPECT_EQ(scroll.Position().y, 0);
}

TEST_F(Scrolling, KeepsSmallContentAtTheTop) {
  scroll.SetPosition({0, 0.5f});
  content.Get<Rectangle>().SetSize({400, 200});
  FrameLoop::Get().RunFrame();
  // The list ends at 300, and half of the 200 high content is 100, so its middle stands at 200.
  EXPECT_EQ(content.transform.LocalPosition().y, 200);
  EXPECT_EQ(scroll.Position(), Vector2(0, 1));
}

TEST_F(Pointer, LettersGoToTheFieldThatWasTouchedLast) {
  std::string entered;
  auto addField = [&](const char* name, float y) -> TextField& {
    auto& field = AddButton(root, name, {0, y}, {400, 100}).Add<TextField>();
    field.label = field.Object().AddChild("Text").Add<Label>();
    field.label->text = "12";
    // The name is captured by value, because the parameter is gone by the time the event comes.
    field.Entered.Subscribe({}, [&entered, name](auto& text) { entered += name + (" " + text + "; "); });
    return field;
  };
  auto &first = addField("first", 0), &second = addField("second", 400);
  second.replaces = true;
  // Hands over all letters before a single frame, so that frame has to take them in order.
  auto type = [](std::vector<std::string> letters) {
    for (auto& letter : letters) Input::Get().Type(letter);
    FrameLoop::Get().RunFrame();
  };

  type({"7", "\n"});
  EXPECT_FALSE(Input::Get().wantsText);
  Touch({{250, 500}});
  type({"3", "ж", "\b"});
  // The backspace removes the whole "ж", which is two bytes in UTF-8. The bar at the end is the
  // caret.
  EXPECT_EQ(first.label->text, "123|");
  Touch({{250, 700}});
  EXPECT_EQ(first.label->text, "12") << "left without the enter key";
  type({"4", "0", "\n", "5"});
  // The first letter takes the place of the old "12", so it isn't 1240. The 5 after the enter key
  // goes nowhere.
  EXPECT_EQ(entered, "second 40; ");
  EXPECT_FALSE(Input::Get().wantsText);

  Touch({{250, 500}});
  // Gives up the keyboard at once, with no frame in between.
  first.Object().SetActive(false);
  EXPECT_FALSE(Input::Get().wantsText);
}

}  // namespace Engine::PointerTest
