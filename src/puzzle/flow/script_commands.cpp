#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/script/script.h"
#include "engine/ui/pointer.h"
#include "puzzle/flow/outlook.h"
#include "puzzle/flow/script_touch.h"
#include "puzzle/flow/stuck_points.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/zips/script_pull.h"
#include "services/progress/game_data.h"
#include "shell/level_player.h"
#include "shell/main_loop.h"
#include "stage/camera/camera.h"

// How scripts play levels: with touches, as a player does.

namespace Vadirivu::VodavaVozazu {

using Engine::Script::Command, Engine::Script::Fact, Engine::Script::Failure, Engine::Script::WaitFor,
    Engine::Script::Tap, Engine::Script::Words;

std::optional<Vector2> FindOnScreen(const Vector3& place) {
  auto& camera = MainCamera();
  auto at = Vector2(camera.WorldToScreenPoint(place)), size = Engine::Screen::Get().Size();
  bool isVisible = at.x > 0 && at.y > 0 && at.x < size.x && at.y < size.y && !Engine::IsOverUi(at);
  return isVisible ? std::optional(at) : std::nullopt;
}

Task<> DragAlong(Vector3 fromPlace, Vector3 toPlace) {
  auto from = FindOnScreen(fromPlace), to = FindOnScreen(toPlace);
  if (!from || !to) throw Failure("what is to be dragged can't be seen");
  auto& input = Engine::Input::Get();
  input.Press(0, *from);
  for (int i = 1; i <= 10; ++i) {
    co_await NextFrame();
    input.Move(0, glm::mix(*from, *to, static_cast<float>(i) / 10));
  }
  co_await NextFrame();
  input.Release(0);
  co_await NextFrame();
}

namespace {

/// The loop that plays the current board.
IAsyncLoop& PlayLoop() {
  static const ID level("PlayLevel"), others[]{ID("PlayChallenge"), ID("PlaySpecialEvent")};
  for (int id : others) {
    auto& loop = SharedData::DI().Resolve<Sprocklet::Game::MainLoop::IProcessor>().GetLoop(id);
    if (loop.IsActive()) return loop;
  }
  auto* loop = Puzzle().loops.Find(level);
  return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
}

/// The band on top of a pin, if it would come free of it without getting caught.
Rubber::Point::IProcessor* FindFreePoint(const Pin::IProcessor& pin, Outlook& outlook) {
  using Pin::Connector::ConnectionState, Rubber::Point::Flags;
  for (auto& connector : pin.Connectors()) {
    if (connector->State() == ConnectionState::None) continue;
    // A lesson waits for another pin, or a level of several boards shows another one.
    if (!connector->input->IsActive() || !connector->rubber->IsShown()) return nullptr;
    auto& point = *connector->point;
    Rubber::Physics::IntersectData caught;
    bool isFree = connector->State() == ConnectionState::OnPin && point.GetFlags() == Flags::None &&
                  !connector->rubber->physics->TryIntersect(point.GetID(), caught) &&
                  (outlook.IsWise(*connector->rubber, point) || !outlook.CanWin());  // then it has to be lost
    return isFree ? &point : nullptr;
  }
  return nullptr;
}

/// The lowest one that can be seen: long levels are climbed. Bands that get caught all the same aren't
/// touched again at once.
std::optional<Vector2> FindMove(Ref<Rubber::Point::IProcessor>& moved,
                                const std::vector<Ref<Rubber::Point::IProcessor>>& refused) {
  std::optional<Vector2> lowest;
  Outlook outlook(Board());
  for (auto& pin : Board().pins) {
    auto* point = FindFreePoint(*pin, outlook);
    auto place = point && std::ranges::find(refused, Ref(*point)) == refused.end()
                     ? FindOnScreen(point->Position())
                     : std::nullopt;
    if (!place || (lowest && lowest->y <= place->y)) continue;
    lowest = place;
    moved = *point;
  }
  return lowest;
}

/// A band that got caught and can be drawn back to its pin, or sent there: none hangs on it there. On long levels that may lie out
/// of sight.
Rubber::Point::IProcessor* FindCaughtPoint() {
  for (auto& rubber : Board().rubbers)
    for (auto* point : rubber->path->ToActivePoints())
      if (point->Has(Rubber::Point::Flags::Stuck) && !point->Has(Rubber::Point::Flags::Locked)) {
        auto& pin = LevelExtensions::FindPin(Board(), *point);
        auto& connector = Pin::FindConnector(pin, *point);
        bool isSeen = FindOnScreen(point->Position()) && FindOnScreen(connector.Position());
        if (isSeen || !connector.input->IsActive()) return point;
      }
  return nullptr;
}

/// A long board stays where somebody has dragged it, perhaps far from all that can be touched, and a big one as near as he
/// has come.
Task<> LookFor(Vector3 wanted) {
  auto& camera = MainCamera();
  auto size = Engine::Screen::Get().Size();
  auto& input = Engine::Input::Get();
  input.TurnWheel(-9);
  bool isBelow = camera.WorldToScreenPoint(wanted).y < size.y / 2;
  for (int i = 0; i <= 10; ++i) {
    float part = 0.35f + 0.03f * static_cast<float>(i);
    Vector2 place(0.03f * size.x, (isBelow ? part : 1 - part) * size.y);
    i ? input.Move(0, place) : input.Press(0, place);
    co_await NextFrame();
  }
  input.Release(0);
  co_await NextFrame();
}

/// A caught band goes home by itself after a moment, or else by hand.
Task<> WaitForHome() {
  for (int tries = 0; LevelExtensions::AnyFail(Board()); ++tries) {
    double patience = Engine::FrameLoop::Get().Now() + 2;
    co_await WaitUntil(
        [=] { return !LevelExtensions::AnyFail(Board()) || Engine::FrameLoop::Get().Now() > patience; });
    if (tries == 60) throw Failure("a band stays caught");
    if (!LevelExtensions::AnyFail(Board())) co_return;
    auto* point = FindCaughtPoint();
    if (!point) {
      auto& hidden = LevelExtensions::FindFailPoint(Board());
      co_return co_await LookFor(LevelExtensions::FindPin(Board(), hidden).root->Position());
    }
    auto& pin = LevelExtensions::FindPin(Board(), *point);
    auto& connector = Pin::FindConnector(pin, *point);
    if (connector.input->IsActive()) {
      co_await DragAlong(point->Position(), connector.Position());
    } else {  // where only a button takes it home
      ReturnToPin(Board(), *point);
    }
  }
}
const Command home("home", ": draws the bands that got caught back to their pins",
                   [](Words) { return WaitForHome(); });

/// Where something new is to be learnt, the first touch only begins the level, and the same one comes again.
Task<> TouchFreePin() {
  double latest = Engine::FrameLoop::Get().Now() + 20;
  std::vector<Ref<Rubber::Point::IProcessor>> refused;
  if (LevelExtensions::HasStandingTargets(Board()))  // who aims first sees what the last throw has hit
    co_await WaitUntil([] { return !LevelExtensions::IsAnyOnItsWay(Board()); });
  while (LevelExtensions::HasActiveRubbers(Board())) {
    if (Engine::FrameLoop::Get().Now() > latest) throw Failure("no touch frees a band");
    if (Engine::IsOverUi(Engine::Screen::Get().Size() / 2.f)) co_return;  // it is lost, and says so
    Ref<Rubber::Point::IProcessor> point;
    if (!Puzzle().gameplay->input->IsActive()) {
      Engine::Input::Get().TurnWheel(-0.1f);  // a big board may wait until the player has zoomed
      co_await NextFrame();
    }
    if (auto drag = FindDrag(Board())) {
      co_await DragAlong(drag->from, drag->to);
    } else if (auto place = FindMove(point, refused)) {
      co_await Tap(*place);
      double patience = Engine::FrameLoop::Get().Now() + 1;
      co_await WaitUntil([=] { return !point->IsActive() || Engine::FrameLoop::Get().Now() > patience; });
      if (!point->IsActive()) co_return;
      refused.push_back(point);
      co_await WaitForHome();
      latest = Engine::FrameLoop::Get().Now() + 20;
    } else if (LevelExtensions::AnyFail(Board())) {
      co_await WaitForHome();
      latest = Engine::FrameLoop::Get().Now() + 20;  // it takes long to bring many home
    } else {
      refused.clear();
      Outlook outlook(Board());
      for (auto& pin : Board().pins)
        if (auto* hidden = FindFreePoint(*pin, outlook)) {
          co_await LookFor(hidden->Position());
          break;
        }
      co_await NextFrame();
    }
  }
}

/// Of the thing that lay under the bands. When there is none, the last band still flies towards a target.
Task<> OpenZip() {
  for (auto& zip : Board().zipItem->zips) {
    if (zip->IsUnlocked()) continue;
    co_await WaitFor([=] { return !zip->IsHardBlocked(); }, 10, "the zip can't be touched");
    co_return co_await ZipPuzzle::PullSlider(*zip);
  }
  co_await NextFrame();
}

class BoardPlayer final : public Sprocklet::LevelPlayer {
 public:
  bool IsPlaying() const override { return PlayLoop().IsActive() && !LevelExtensions::IsSolved(Board()); }
  bool IsWon() const override { return LevelExtensions::IsSolved(Board()); }
  Task<> Move() override {
    if (LevelExtensions::HasActiveRubbers(Board())) return TouchFreePin();
    return OpenZip();
  }
  void Restart() override { PlayLoop().Fail(); }
};
const BoardPlayer player;

bool IsAnySliding() {
  for (auto& rubber : Board().rubbers)
    for (auto& point : rubber->path->Points())
      if (point->IsActive() && point->Has(Rubber::Point::Flags::Animated)) return true;
  return false;
}

Task<> TapPin(Ref<Pin::IProcessor> pin) {
  auto find = [=] { return FindOnScreen(pin->root->Position()); };
  co_await WaitFor([=] { return find().has_value(); }, 10, "the pin can't be seen");
  co_await Tap(*find());
}
/// Whatever comes of it.
Task<> TouchPin(Words words) {
  co_await WaitFor([] { return player.IsPlaying(); }, 20, "no level is being played");
  int id = static_cast<int>(Engine::Script::ToNumber(words[0]));
  auto found = std::ranges::find(Board().pins, id, &Pin::IProcessor::GetID);
  if (found == Board().pins.end() || !Pin::AnyActiveConnectedRubber(**found))
    throw Failure("no band holds that pin");
  Ref<Pin::IProcessor> pin = *found;
  auto takesTouches = [] { return Puzzle().gameplay->input->IsActive(); };
  if (!takesTouches()) {  // then the first one only begins the level
    co_await TapPin(pin);
    co_await WaitFor(takesTouches, 10, "the board takes no touches");
  }
  co_await TapPin(pin);
  for (int i = 0; i < 10; ++i) co_await NextFrame();
  co_await WaitFor([] { return !IsAnySliding(); }, 10, "a band never rests");
}
const Command pin("pin", "ID: touches that pin, and waits until the bands rest", TouchPin);

/// Gets a band caught, as players do by mistake.
Task<> Snag(Words) {
  co_await WaitFor([] { return player.IsPlaying(); }, 20, "no level is being played");
  double latest = Engine::FrameLoop::Get().Now() + 10;
  while (!LevelExtensions::AnyFail(Board())) {
    if (Engine::FrameLoop::Get().Now() > latest) throw Failure("no touch gets a band caught");
    for (auto& pin : Board().pins)
      for (auto& connector : pin->Connectors()) {
        Rubber::Physics::IntersectData caught;
        auto& point = *connector->point;
        if (connector->State() != Pin::Connector::ConnectionState::OnPin ||
            point.GetFlags() != Rubber::Point::Flags::None ||
            !connector->rubber->physics->TryIntersect(point.GetID(), caught) ||
            LevelExtensions::AnyFail(Board()))
          continue;
        if (auto place = FindOnScreen(point.Position())) {
          co_await Tap(*place);
          for (int i = 0; i < 30 && !LevelExtensions::AnyFail(Board()); ++i) co_await NextFrame();
        }
      }
    co_await NextFrame();
  }
}
const Command snag("snag", "lets a band go that gets caught on another one", Snag);

const Fact won("won", [] { return LevelExtensions::HasActiveAnimatedRubbers(Board()) ? "no" : "yes"; });
const Fact pins("pins", [] {  // that bands hold, each for itself
  int count = 0;
  for (auto& rubber : Board().rubbers) count += rubber->path->GetActivePointsCount();
  return std::to_string(count);
});
const Fact bands("bands", [] { return std::to_string(LevelExtensions::GetActiveRubbersCount(Board())); });
const Fact targets("targets", [] {  // that nothing has hit yet
  return std::to_string(
      std::ranges::count_if(Board().hittableTargets, [](auto& one) { return one->view->IsActive(); }));
});
const Fact finds("finds", [] {  // gems, keys and the like that still lie on the board
  return std::to_string(
      std::ranges::count_if(Board().collectables, [](auto& one) { return !one->IsCollected(); }));
});
const Fact caught("caught", [] { return LevelExtensions::AnyFail(Board()) ? "yes" : "no"; });

}  // namespace

}  // namespace Vadirivu::VodavaVozazu
