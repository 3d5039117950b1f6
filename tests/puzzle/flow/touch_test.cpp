/*
 * Plays with simulated fingers and a mouse wheel and checks what the camera, the bands and the
 * input counters make of it. Places on the board are turned into pixels with OnScreen, then Press,
 * Move and LetGo send them to the input and let a little time pass. Play has to come before the
 * first touch, as it activates the input of the board. Some tests start a loop beside that and
 * watch which boards, camera angles or points it leaves behind.
 */
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "flow.h"

namespace Vadirivu::VodavaVozazu::Test {

using ToolKit::InputActionType;

/// Fingers on the board of a level.
class Touches : public Flow {
 protected:
  // The input is one object for the whole program. Without a reset before and after, a finger left
  // down by one test would still be there in the next.
  Touches() { Engine::Input::Get().Reset(); }
  ~Touches() override { Engine::Input::Get().Reset(); }

  // Unloads first, so that a test can call it several times for different levels.
  void Play(const char* level) {
    loader->UnloadImmediately();
    Load(level);
    puzzle->gameplay->input->Activate();
    Wait(0.1f);
  }
  // Static like Move and LetGo, so lambdas without a capture can use them. Each one waits a
  // little, so that frames run between two events.
  static void Press(int finger, const Vector2& pixel) {
    Engine::Input::Get().Press(finger, pixel);
    Wait(0.02f);
  }
  static void Move(int finger, const Vector2& pixel) {
    Engine::Input::Get().Move(finger, pixel);
    Wait(0.02f);
  }
  static void LetGo(int finger) {
    Engine::Input::Get().Release(finger);
    Wait(0.05f);
  }
  Vector2 OnScreen(const Vector3& place) const { return Vector2(Camera().main->WorldToScreenPoint(place)); }
  Sprocklet::Camera::IProcessor& Camera() const {
    return SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
  }
  // A running total, so tests that touch more than once compare it with an earlier count.
  int Count(InputLayer layer, InputActionType type) const {
    return puzzle->gameplay->input->GetActionsCount(static_cast<int>(layer), type);
  }
};

TEST_F(Touches, ABigBoardIsZoomedAndScrolled) {
  auto& bounds = *Camera().bounds;
  auto pinch = [] {
    Press(0, {250, 480});
    Press(1, {290, 480});
    // The fingers start 40 pixels apart, at 250 and 290. The last step has way = 140, which puts
    // them at 110 and 430, 320 pixels apart.
    for (float way = 0; way < 150; way += 10) {
      Move(0, {250 - way, 480});
      Move(1, {290 + way, 480});
    }
    LetGo(0), LetGo(1);
  };
  Play("tick");
  pinch();
  EXPECT_EQ(bounds.zoom, 0) << "a small board stays as it is";

  Play("balloon");
  EXPECT_EQ(bounds.scroll, Vector2(0));
  auto& collider = *ConnectorOf(Point(1, 0)).input->collider;
  // The size of the touch area in pixels: the scale of the collider times the pixels that one unit
  // of the board covers. If a unit grows from 50 to 100 pixels, the scale has to halve.
  auto inPixels = [&] {
    Wait(2);  // the camera is on its way
    return collider.Scale() * glm::distance(OnScreen({0, 0, 0}), OnScreen({0, 1, 0}));
  };
  float before = inPixels();
  pinch();
  EXPECT_NEAR(inPixels(), before, 0.02f * before) << "pins that look small are as easy to touch";
  EXPECT_GT(bounds.zoom, 1);
  EXPECT_GT(bounds.ScrollSize().y, 1);
  EXPECT_EQ(Count(InputLayer::CameraZoom, InputActionType::Success), 1);

  int scrolls = Count(InputLayer::CameraScroll, InputActionType::Success);
  auto start = bounds.scroll;
  Press(0, {270, 480});
  // About 17 pixels from where the finger went down, which still has to count as a tap.
  Move(0, {286, 485});
  EXPECT_EQ(bounds.scroll, start) << "a tap may tremble";
  for (float y = 480; y > 40; y -= 40) Move(0, {270, y});
  EXPECT_GT(bounds.scroll.y, start.y + 1) << "the board follows the finger";
  // Swings between both ends of the screen twenty times, far more than the board has to scroll.
  for (int i = 0; i < 20; ++i) Move(0, {270, i % 2 ? 40 : 900});
  LetGo(0);
  // The scroll is measured from the middle of the board, so half of the size is allowed to either
  // side.
  EXPECT_LE(std::abs(bounds.scroll.y), bounds.ScrollSize().y / 2 + 0.001f) << "not beyond the edge";
  // One finger from press to release is one scroll, however often it has turned round.
  EXPECT_EQ(Count(InputLayer::CameraScroll, InputActionType::Success), scrolls + 1);

  auto turnWheel = [](float notches) {
    Engine::Input::Get().MoveMouse({530, 950});  // at a corner, where nothing of the board is
    for (int i = 0; i < 100; ++i) Engine::Input::Get().TurnWheel(notches), Wait(0.05f);
  };
  turnWheel(1);
  EXPECT_NEAR(bounds.zoom, bounds.MaxZoom(), 0.5f);
  EXPECT_LE(std::abs(bounds.scroll.y), bounds.ScrollSize().y / 2 + 0.001f);
  Engine::Screen::Get().Resize({540, 400});
  turnWheel(-1);
  Engine::Screen::Get().Resize({540, 960});
  EXPECT_EQ(bounds.zoom, 0) << "the board stays as large as the screen";
  EXPECT_EQ(bounds.scroll, Vector2(0));
}

TEST_F(Touches, AHandThatRestsDoesNotPinch) {
  Play("balloon");
  auto& bounds = *Camera().bounds;
  // Zoomed in directly, so that there is room to scroll without a pinch before it.
  bounds.zoom = 0.7f * bounds.MaxZoom();
  float zoom = bounds.zoom;
  Press(1, {25, 30});
  Wait(1.1f);
  // The resting finger is number 1 and the moving one number 0, so the order of the numbers can't
  // be what tells them apart.
  Press(0, {270, 600});
  for (float y = 600; y > 400; y -= 20) Move(0, {270, y});
  EXPECT_EQ(bounds.zoom, zoom);
  EXPECT_GT(bounds.scroll.y, 1);
  LetGo(0), LetGo(1);
}

TEST_F(Touches, AQuickSwipeMovesABigBoardAsFarOnASlowPhone) {
  Play("balloon");
  auto& bounds = *Camera().bounds;
  std::vector<float> ends;
  for (int framesPerSecond : {60, 20, 12}) {
    bounds.zoom = 0.7f * bounds.MaxZoom(), bounds.scroll = Vector2(0);
    bounds.RefreshImmediately();
    Wait(2);
    auto& input = Engine::Input::Get();
    float frame = 1 / static_cast<float>(framesPerSecond), seconds = 0.15f;
    // Sent to the input directly, because the helpers wait for a fixed time of their own and would
    // spoil the frame rate that is tested.
    input.Press(0, {270, 600});
    for (float passed = frame; passed < seconds; passed += frame) {
      // The finger covers 300 pixels in 0.15 seconds at any frame rate. With 12 frames a second
      // there is one step in between, after 0.083 seconds, at about y = 433.
      input.Move(0, {270, 600 - 300 * passed / seconds});
      Engine::FrameLoop::Get().RunFrame(frame);
    }
    // The last step and the release come without a frame between them, as on a slow phone. The
    // board has to take that step into account all the same.
    input.Move(0, {270, 300});
    input.Release(0);
    for (int i = 0; i < 20; ++i) Engine::FrameLoop::Get().RunFrame(frame);
    ends.push_back(bounds.scroll.y);
  }
  // Three boards that didn't move at all would agree as well, so the first one has to have moved.
  EXPECT_GT(ends[0], 1);
  EXPECT_NEAR(ends[1], ends[0], 0.05f);
  EXPECT_NEAR(ends[2], ends[0], 0.05f);
}

TEST_F(Touches, ABandIsPluckedAndATapBesideAllPinsCounts) {
  Play("crossed");
  auto failed = [this] { return Count(InputLayer::Pin, InputActionType::Failed); };
  Press(0, {20, 480}), LetGo(0);
  EXPECT_EQ(failed(), 1);
  Press(0, OnScreen(Point(2, 0).Position())), LetGo(0);
  EXPECT_EQ(failed(), 1);
  Wait(2);
  EXPECT_FALSE(Point(2, 0).IsActive());

  auto from = OnScreen(Point(1, 0).Position()), to = OnScreen(Point(1, 1).Position());
  // At right angles to the band: a band along (3, 4) gives (0.8, -0.6).
  auto middle = (from + to) / 2.f, across = glm::normalize(Vector2(to.y - from.y, from.x - to.x));
  auto& vibration = *LevelExtensions::FindRubber(*level, 1).animator->vibration;
  EXPECT_FALSE(vibration.IsPlaying());
  int plucked = Count(InputLayer::Rubber, InputActionType::Success);
  Press(0, middle - across * 60.f);
  bool hasTrembled = false;
  for (float way = -60; way < 60; way += 4) {
    Move(0, middle + across * way);
    // Collected during the whole stroke, as the trembling may be over when the finger is lifted.
    hasTrembled |= vibration.IsPlaying();
  }
  LetGo(0);
  EXPECT_TRUE(hasTrembled);
  EXPECT_EQ(Count(InputLayer::Rubber, InputActionType::Success), plucked + 2) << "both sides of it";
}

/// A band flies over the pin that it leaves last. Letting go of the upper one first throws it home.
TEST_F(Touches, BandsAreThrownIntoTheirPots) {
  using Rubber::CollectID;
  Play("paint-pots");
  Loop("CollectRubbers").AsyncRun().Forget();
  for (int id : {3, 2, 1}) {
    auto& band = LevelExtensions::FindRubber(*level, id);
    // None is kept if the band is never collected, so a miss and a band that stays away both fail.
    auto how = CollectID::None;
    band.provider->Collected.Subscribe({}, [&](CollectID id, auto...) { how = id; });
    int upper = Point(id, 0).Position().y > Point(id, 1).Position().y ? 0 : 1;
    Release(id, upper);
    Wait(2);
    EXPECT_EQ(how, CollectID::ColorCorrect) << id;
  }
}

TEST_F(Touches, ALongLevelShowsWhatLiesBelowItsLowestBand) {
  Play("rapunzel");
  auto below = level->pins[0]->root->Position();
  // One unit below the lowest pin: if that stands at -7, the gem goes to -8.
  for (auto& pin : level->pins) below.y = std::min(below.y, pin->root->Position().y - 1);
  auto& gem = level->CreateCollectable(CollectableType::Gem);
  gem.SetPosition(below);
  auto& view = *Camera().bounds;
  view.bounds.Encapsulate(below);
  view.Refresh();
  Wait(0.1f);
  float seen = view.scroll.y;
  gem.SetCollected(true);
  Wait(0.1f);
  // The gem was the one thing below the lowest pin, by one unit, so the view moves up by one when
  // it is gone.
  EXPECT_NEAR(view.scroll.y - seen, 1, 0.01f);
}

TEST_F(Touches, OnlyOneOfSeveralBoardsIsThereAtATime) {
  Load("bears");
  // The positions of all parts of which at least one band is shown.
  auto shown = [&] {
    std::set<int> boards;
    for (int i = 0; i < std::ssize(GameData::CompositeLevelParts); ++i)
      for (int id : GameData::CompositeLevelParts[i].LevelPart.RubberIDs)
        if (LevelExtensions::FindRubber(*level, id).IsShown()) boards.insert(i);
    return boards;
  };
  EXPECT_EQ(shown(), (std::set{0, 1, 2}));
  Release(4, 0);  // a level that has begun
  auto run = Loop("PlaySubLevels").AsyncRun();
  Wait(2);
  EXPECT_EQ(shown(), std::set{0});
  auto& hidden = Point(5, 0);
  // A touch where a hidden board has its pin must not let go of that band.
  Press(0, OnScreen(hidden.Position())), LetGo(0);
  EXPECT_TRUE(hidden.IsActive());

  // Empties the first part without playing it, which has to bring up the second but not yet the
  // third.
  for (int id : GameData::CompositeLevelParts[0].LevelPart.RubberIDs)
    LevelExtensions::FindRubber(*level, id).path->Reset();
  Wait(2);
  EXPECT_TRUE(shown().contains(1) && !shown().contains(2));
}

TEST_F(Touches, ALevelIsShownFromAsideUntilTheFirstTouch) {
  auto& bounds = *Camera().bounds;
  auto& input = *puzzle->gameplay->input;
  auto& show = Loop("ShowLevel");
  Play("crossed");
  auto normal = bounds.normal;
  int blend = Camera().BlendType();
  auto begin = [&] {
    show.AsyncRun().Forget();
    Wait(0.1f);
  };
  begin();
  Wait(2);
  EXPECT_NE(bounds.normal, normal);
  EXPECT_TRUE(input.IsActive()) << "the first touch may be the first move";
  Press(0, {20, 480}), LetGo(0);
  Wait(2);
  EXPECT_FALSE(show.IsActive());
  EXPECT_EQ(bounds.normal, normal);
  EXPECT_EQ(Camera().BlendType(), blend);

  begin();
  show.Fail();
  Wait(0.1f);
  EXPECT_EQ(bounds.normal, normal) << "the player begins anew";

  for (bool isFirstTouchMove : {false, true}) {
    // This setting decides whether the player may touch the board while it is still seen from
    // aside. Both ways have to end with the normal view and an active input, without a touch.
    Engine::Preferences::Get().Set("activate_input_on_main_menu_V2", static_cast<int>(isFirstTouchMove));
    Play("comet");
    begin();
    EXPECT_NE(bounds.normal, normal);
    EXPECT_EQ(input.IsActive(), isFirstTouchMove);
    Wait(2);
    EXPECT_EQ(bounds.normal, normal) << "a hole is to be explained, on the board as it is played";
    EXPECT_TRUE(input.IsActive());
  }

  Play("balloon");
  begin();
  EXPECT_FALSE(show.IsActive()) << "a big board is seen whole from the start";
  Play("crossed");
  Release(2, 0);
  begin();
  EXPECT_FALSE(show.IsActive()) << "this one is played already";
}

/// The way home of a caught band ends with the level.
TEST_F(Touches, NothingOfALevelMovesTheNextOne) {
  Play("crossed");
  Release(1, 0);
  Wait(0.8f);
  Loop("AutoReturn").AsyncRun().Forget();
  // Waits up to two seconds for the return to begin. The ASSERT after it makes sure that the level
  // is unloaded in the middle of a movement.
  for (int frame = 0; !Point(1, 0).Has(Flags::Busy) && frame < 200; ++frame) Wait(0.01f);
  ASSERT_TRUE(Point(1, 0).Has(Flags::Busy));
  loader->UnloadImmediately();
  Load("umbrella");
  Wait(0.3f);
  for (auto& band : level->rubbers)
    for (auto& point : band->path->Points()) {
      EXPECT_EQ(point->GetFlags() == Flags::Stuck || point->Has(Flags::Busy), false);
      // All points of the new level have to sit on their own pins. A return that went on would
      // have dragged one away.
      EXPECT_LT(glm::distance(point->Position(), ConnectorOf(*point).Position()), 0.001f);
    }
}

}  // namespace Vadirivu::VodavaVozazu::Test
