// The commands of scripts for the screen: touches and pictures.

#include <fmt/format.h>

#include <numbers>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "engine/script/script.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"

namespace Engine::Script {

namespace {

std::string& PicturesFolder() {
  static std::string folder = "build/pictures";
  return folder;
}

/// Scripts are written for a window of 540 x 960.
Vector2 ToScreen(const std::string& x, const std::string& y) {
  // In a window of 1080 x 1920, "270" and "480" become 540 and 960: the middle stays the middle.
  return Vector2(ToNumber(x), ToNumber(y)) * Screen::Get().Size() / Vector2(540, 960);
}

/// How scripts tap.
struct Hand {
  float seconds = 0;            // until the finger is lifted
  float drift = 0, beside = 0;  // pixels, each time in another direction
  int taps = 0;
} hand;

Task<> SetHand(Words words) {
  float scale = Screen::Get().Size().x / 540;
  // `taps` is left out and so starts at 0 again: after each `hand` the directions repeat in the
  // same order. Lengths scale with the width alone.
  hand = {ToNumber(words[0]), ToNumber(words[1]) * scale, ToNumber(words[2]) * scale};
  co_return;
}
const Command setHand(
    "hand",
    "SECONDS DRIFT BESIDE: from now on a touch lasts so long, drifts by so many pixels and comes down "
    "so far beside; `hand 0 0 0` is quick and sure",
    SetHand);

float tremble = 0;  // pixels

Task<> SetTremble(Words words) {
  tremble = ToNumber(words[0]) * Screen::Get().Size().x / 540;
  co_return;
}
const Command setTremble("tremble",
                         "PIXELS: from now on fingers swing so far to either side of their place, six times "
                         "a second; `tremble 0` is calm",
                         SetTremble);

/// How far a finger is from where it should be. It comes down at one end of its swing, so that a low frame rate sees both.
Vector2 Trembling(double start) {
  auto seconds = static_cast<float>(FrameLoop::Get().UnscaledNow() - start);
  float direction = static_cast<float>(start) + seconds;
  // At the start the cosine is 1, a full swing to one side; 1/12 of a second later it is -1, on
  // the other side. Meanwhile the axis of the swing turns by one radian a second.
  return tremble * std::cos(6 * 2 * std::numbers::pi_v<float> * seconds) *
         Vector2(std::cos(direction), std::sin(direction));
}

Task<> TapThere(Words words) {
  co_await Script::Tap(ToScreen(words[0], words[1]));
  co_await NextFrame();
}
const Command tap("tap", "X Y: pixels of a window of 540 x 960, from the lower left", TapThere);

Task<> Drag(Words words) {
  auto from = ToScreen(words[0], words[1]), to = ToScreen(words[2], words[3]);
  float seconds = words.size() > 4 ? ToNumber(words[4]) : 0.3f;
  auto& loop = FrameLoop::Get();
  double start = loop.UnscaledNow();
  Input::Get().Press(0, from + Trembling(start));
  while (loop.UnscaledNow() < start + seconds) {
    co_await NextFrame();
    // The share of the way follows the clock and not the count of frames, so a drag lasts as long
    // at any frame rate. It is capped at 1, as the last frame can come after the end.
    float t = std::min(static_cast<float>(loop.UnscaledNow() - start) / std::max(seconds, 1e-3f), 1.f);
    Input::Get().Move(0, from + (to - from) * t + Trembling(start));
  }
  Input::Get().Move(0, to + Trembling(start));
  // The end point gets a frame of its own before the finger lifts, so the drag comes to rest
  // there.
  co_await NextFrame();
  Input::Get().Release(0);
  co_await NextFrame();
  co_await NextFrame();
}
const Command drag("drag", "X Y TO_X TO_Y [SECONDS]: with one finger", Drag);

/// Screens tell where a finger was until the frame began, and that it has gone in the same breath.
Task<> Swipe(Words words) {
  auto from = ToScreen(words[0], words[1]), to = ToScreen(words[2], words[3]);
  float seconds = ToNumber(words[4]);
  auto& loop = FrameLoop::Get();
  double start = loop.UnscaledNow();
  Input::Get().Press(0, from + Trembling(start));
  for (;; co_await NextFrame()) {
    // Looks one frame ahead. With 60 frames a second and 0.1 seconds, the first pass already moves
    // the finger by a sixth of the way, in the frame of the press. If the swipe is no longer than
    // a frame, the loop ends at once, and 0 seconds never reach the division.
    float passed = static_cast<float>(loop.UnscaledNow() - start) + FrameLength();
    if (passed >= seconds) break;
    Input::Get().Move(0, from + (to - from) * (passed / seconds) + Trembling(start));
  }
  Input::Get().Move(0, to + Trembling(start));
  Input::Get().Release(0);
}
const Command swipe("swipe",
                    "X Y TO_X TO_Y SECONDS: as `drag`, but the finger lifts while it moves, also within one "
                    "frame; the next line follows in the same frame",
                    Swipe);

Task<> Size(Words words) {
  Vector2 size(ToNumber(words[0]), ToNumber(words[1]));
  if (size.x < 1 || size.y < 1) throw Failure("a window needs some pixels");
  Screen::Get().Resize(size, Screen::Get().DotsPerInch());
  co_await NextFrame();
}
const Command resize("size", "WIDTH HEIGHT: the player makes the window so large, in real pixels", Size);

Task<> Wheel(Words words) {
  // The mouse goes first, so that the wheel turns over the right place.
  Input::Get().MoveMouse(ToScreen(words[1], words[2]));
  Input::Get().TurnWheel(ToNumber(words[0]));
  co_await NextFrame();
  co_await NextFrame();
}
const Command wheel("wheel", "NOTCHES X Y: turns the mouse's wheel there", Wheel);

Task<> HoldAt(Vector2 from, Vector2 to, float seconds) {
  static int last = 0;
  // Gives fingers 3 to 12 in turn, apart from 0, which taps, drags and swipes use, and from 0 to 2
  // of `mash`. The eleventh touch gets 3 again, so at most ten may overlap.
  int finger = 3 + last++ % 10;  // one for each, as they may overlap
  double start = FrameLoop::Get().UnscaledNow();
  Input::Get().Press(finger, from + Trembling(start));
  // The finger stays down for at least one frame, also with 0 seconds. It doesn't glide: after the
  // first frame it is at `to`.
  do {
    co_await NextFrame();
    Input::Get().Move(finger, to + Trembling(start));
  } while (FrameLoop::Get().UnscaledNow() < start + seconds);
  Input::Get().Release(finger);
}

Task<> Hold(Words words) {
  // All words are read before the task is let go, so a wrong number still fails this line.
  HoldAt(ToScreen(words[0], words[1]), ToScreen(words[2], words[3]), ToNumber(words[4])).Forget();
  co_return;
}
const Command hold("hold", "X Y TO_X TO_Y SECONDS: with another finger, while the script goes on", Hold);

Task<> TakeAway(Words) {
  Input::Get().Cancel();
  co_await NextFrame();
  co_await NextFrame();
}
const Command takeAway("cancel", "the system takes all touches away, as when it shows its messages",
                       TakeAway);

/// Plays like a small child who got hold of the phone.
Task<> Mash(Words words) {
  auto& input = Input::Get();
  auto& random = Random::Get();
  std::array<bool, 3> isDown{};
  for (double end = FrameLoop::Get().UnscaledNow() + ToNumber(words[0]);
       FrameLoop::Get().UnscaledNow() < end;) {
    int finger = random.Int(0, 2);
    auto place = Screen::Get().Size() * Vector2(random.Float(0, 1), random.Float(0, 1));
    // A finger that is up comes down. One that is down moves in about 3 of 10 cases and else
    // lifts, so none is pressed twice without a release between.
    if (!isDown[finger]) {
      input.Press(finger, place);
      isDown[finger] = true;
    } else if (random.Float(0, 1) < 0.3f) {
      input.Move(finger, place);
    } else {
      input.Release(finger);
      isDown[finger] = false;
    }
    for (int frames = random.Int(0, 4); frames > 0; --frames) co_await NextFrame();
  }
  // Lifts all three, so that no touch is left over for the next command.
  for (int finger : {0, 1, 2}) input.Release(finger);
  co_await NextFrame();
}
const Command mash("mash", "SECONDS: touches anything with three fingers, as fast as it goes", Mash);

Task<> TapAbout(float seconds, std::uint32_t seed) {
  // A generator of its own: the same seed gives the same places and pauses, whatever `mash` draws
  // from the shared one.
  Random random;
  random.Seed(seed);
  for (double end = FrameLoop::Get().UnscaledNow() + seconds; FrameLoop::Get().UnscaledNow() < end;) {
    auto place = Vector2(random.Float(0.05f, 0.95f), random.Float(0.05f, 0.43f)) * Screen::Get().Size();
    HoldAt(place, place, random.Float(0.05f, 0.12f)).Forget();
    co_await Delay(random.Float(0.2f, 0.4f), {}, false);
  }
}
Task<> UseThumbs(Words words) {
  TapAbout(ToNumber(words[0]), static_cast<std::uint32_t>(ToNumber(words[1]))).Forget();
  co_return;
}
const Command useThumbs(
    "thumbs",
    "SECONDS LUCK: two thumbs tap about the lower half, while the script goes on; another "
    "number, other places",
    UseThumbs);

bool IsNamed(const SceneObject& object, const std::string& name) {
  // A name with a slash is the end of a path: "Map/Play" finds "Top/Map/Play", and the slash put
  // before it keeps out "Top/BigMap/Play".
  return object.Name() == name || (name.find('/') != name.npos && object.Path().ends_with("/" + name));
}

/// All elements of a name that are shown, or hidden, from the top of the tree down.
void Collect(SceneObject& object, const std::string& name, std::vector<SceneObject*>& found,
             bool withHidden = false) {
  // Leaves out the whole branch, as nothing below an inactive object is shown.
  if (!withHidden && !object.IsActiveInTree()) return;
  if (IsNamed(object, name) && object.TryGet<Rectangle>()) found.push_back(&object);
  for (auto& child : object.Children()) Collect(*child, name, found, withHidden);
}

bool Exists(const std::string& name) {
  std::vector<SceneObject*> found;
  for (auto* scene : Scene::All()) Collect(scene->Root(), name, found, true);
  return !found.empty();
}

bool IsWithin(const SceneObject* object, const SceneObject& outer) {
  while (object && object != &outer) object = object->Parent();
  // The object itself counts as within. A walk past the top ends with null, which means no.
  return object != nullptr;
}

/// Waits until it can be touched, as a player would.
Task<> Press(Words words) {
  // Why the latest look failed. It is empty as long as no shown element has the name; then
  // `Exists` tells hidden from missing.
  std::string seen;
  for (double end = FrameLoop::Get().UnscaledNow() + 10; FrameLoop::Get().UnscaledNow() < end;
       co_await NextFrame()) {
    std::vector<SceneObject*> found;
    // Collected anew in each frame, as objects may come and go meanwhile; no pointer in `found` is
    // used after a wait.
    for (auto* scene : Scene::All()) Collect(scene->Root(), words[0], found);
    if (found.empty()) seen.clear();
    for (auto* object : found) {
      auto point = Canvas::Of(*object).ToScreen(object->Get<Rectangle>().Center());
      auto& hits = RaycastUi(point);
      // A hit on a child, such as the label of a button, counts as a hit on the button.
      bool isOnTop = !hits.empty() && IsWithin(hits[0].object, *object);
      if (isOnTop && IsAwake(*hits[0].object)) {
        co_await Script::Tap(point);
        co_await NextFrame();
        co_return;
      }
      seen = hits.empty() ? "it takes no touches"
             : isOnTop    ? "it doesn't wake"
                          : "it is covered by " + hits[0].object->Path();
    }
  }
  if (seen.empty())
    seen = Exists(words[0]) ? "it is hidden: has anybody called `Show`?" : "it is nowhere in the object tree";
  throw Failure(seen + ", for 10 seconds");
}
const Command press("press",
                    "ELEMENT: taps the middle of an element of the UI, by its name in the object tree",
                    Press);

Task<> Type(Words words) {
  if (!Input::Get().wantsText) throw Failure("nothing waits for letters");
  Input::Get().Type(words[0]);
  Input::Get().Type("\n");
  co_await NextFrame();
  co_await NextFrame();
}
const Command type("type", "WORD: into the field that was touched, and the enter key", Type);

Task<> Shot(Words words) {
  return TakePicture(words[0]);
}
const Command shot("shot", "FILE: a picture of the screen, as PNG", Shot);

/// Movement can only be judged by many pictures.
Task<> TakeFilm(Words words) {
  // A step shorter than a frame becomes a frame, which also keeps 0 out of the division. `film
  // walk 2 0.5` takes 4 pictures, walk-10.png to walk-13.png: from 10 on, names sort rightly up to
  // 99.
  float step = std::max(words.size() > 2 ? ToNumber(words[2]) : 0.1f, FrameLength());
  int count = static_cast<int>(ToNumber(words[1]) / step);
  for (int i = 10; i < 10 + count; ++i) {
    co_await TakePicture(words[0] + "-" + std::to_string(i) + ".png");
    // Takes off half a frame of 1/60. For a step of 0.1 it waits 0.0917 seconds: five frames
    // (0.083) are too short and the sixth is enough, even if rounding leaves it just below 0.1.
    co_await Delay(step - 1 / 120.f, {}, false);  // it ends in the first frame after it
  }
}
Task<> Film(Words words) {
  TakeFilm(std::move(words)).Forget();
  co_return;
}
const Command film("film",
                   "NAME SECONDS [STEP]: a picture in each step of the time, while the script goes on", Film);

}  // namespace

Task<> Tap(Vector2 place) {
  auto aside = [](float pixels, float angle) { return pixels * Vector2(std::cos(angle), std::sin(angle)); };
  // Each tap turns the drift by 2.4 radians, some 137 degrees, so that neighbours go different
  // ways and yet a script repeats exactly. `beside` turns by 1.7 with the same count.
  auto way = aside(hand.drift, 2.4f * static_cast<float>(++hand.taps));
  auto from = place + aside(hand.beside, 1.7f * static_cast<float>(hand.taps));
  auto& loop = FrameLoop::Get();
  double start = loop.UnscaledNow();
  Input::Get().Press(0, from + Trembling(start));
  // Together with the wait in the loop this keeps the finger down for at least two frames, also
  // after `hand 0 0 0`.
  co_await NextFrame();
  do {
    co_await NextFrame();
    float passed = static_cast<float>(loop.UnscaledNow() - start);
    Input::Get().Move(0,
                      from + way * std::min(passed / std::max(hand.seconds, 0.01f), 1.f) + Trembling(start));
  } while (loop.UnscaledNow() < start + hand.seconds);
  Input::Get().Release(0);
  co_await NextFrame();
}

void SetPicturesFolder(std::string folder) {
  PicturesFolder() = std::move(folder);
}

Task<> TakePicture(std::string file) {
  co_await NextFrame({}, Phase::Draw);
  // Shared by all calls: after the first failure none tries again, so the warning comes once and
  // the script plays on without pictures.
  static bool canDraw = true;
  if (!canDraw || PicturesFolder().empty()) co_return;
  try {
    MakeHiddenContext();
  } catch (const std::exception& error) {
    canDraw = false;
    LogWarning("nothing can be drawn here, so there are no pictures: {}", error.what());
    co_return;
  }
  RenderWorld::Get().SavePicture(PicturesFolder() + "/" + file);
}

}  // namespace Engine::Script
