/*
 * Tells scripts what the running lesson shows, and lets them carry it out with simulated fingers.
 * Both the fact and the command look for a visible tapping hand first and for the zoom hand after
 * it. The command can act on these two alone, and fails for whatever else the fact may name.
 */
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/script/script.h"
#include "puzzle/tutorials/tutorial.h"

// Lets scripts see what a lesson shows, and do it.

namespace Vadirivu::VodavaVozazu::Tutorials {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::Words;

static ClickHand* TappingHand() {
  for (auto& hand : {Hands().verticalHand, Hands().tinyHand, Hands().obliqueHand})
    if (hand->IsVisible()) return &*hand;
  return nullptr;
}
static Vector2 PlaceOf(const ClickHand& hand) {
  // Dividing by the canvas resolution gives a share of the canvas, which the screen size turns
  // into a place for touches: 540 of 1080 is 0.5, so 360 on a screen 720 wide.
  return hand.Position() / Hands().CanvasResolution() * Engine::Screen::Get().Size();
}

/// The pin under the hand.
static int PointedPin(const ClickHand& hand) {
  auto distance = [place = PlaceOf(hand)](auto& pin) {
    return glm::distance(place, Vector2(MainCamera().WorldToScreenPoint(pin->root->Position())));
  };
  auto nearest = std::ranges::min_element(Board().pins, {}, distance);
  return nearest == Board().pins.end() ? -1 : (*nearest)->GetID();
}

// The first match wins, so a blinking hole is reported only while no hand shows.
static const Fact taught("taught", [] {
  if (auto* hand = TappingHand()) return fmt::format("pin{}", PointedPin(*hand));
  if (Hands().tinyHandLeft->IsVisible()) return std::string("button");
  if (Hands().zoomHand->IsVisible()) return std::string("zoom");
  if (Hands().swipeHand->IsSwiping()) return std::string("swipe");
  for (auto& zone : Board().zones)
    if (zone->animator->tutorialAttention->IsPlaying()) return std::string("hole");
  return std::string("none");
});

static Task<> Obey(Words) {
  auto& input = Engine::Input::Get();
  if (auto* hand = TappingHand()) {
    co_return co_await Engine::Script::Tap(PlaceOf(*hand));
  } else if (Hands().zoomHand->IsVisible()) {
    auto middle = Engine::Screen::Get().Size() / 2.f;
    // Step 0 presses both fingers 20 to either side of the middle, and ten moves spread them to
    // 120, one step a frame. Their distance grows from 40 to 240.
    for (int step = 0; step <= 10; ++step) {
      Vector2 offset(20.f + 10.f * static_cast<float>(step), 0);
      for (int finger : {0, 1}) {
        auto place = finger ? middle + offset : middle - offset;
        step ? input.Move(finger, place) : input.Press(finger, place);
      }
      co_await NextFrame();
    }
    for (int finger : {0, 1}) input.Release(finger);
  } else {
    throw Failure("no hand shows what to touch");
  }
  co_await NextFrame();
}
static const Command obey("obey", ": does what the hand of a tutorial shows", Obey);

}  // namespace Vadirivu::VodavaVozazu::Tutorials
