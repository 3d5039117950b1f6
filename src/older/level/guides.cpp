#include "older/level/guides.h"

#include "engine/input/input.h"
#include "engine/platform/preferences.h"
#include "older/data/test_group.h"
#include "older/screens/hud.h"
#include "older/screens/side_buttons.h"
#include "puzzle/flow/stuck_points.h"
#include "puzzle/hud/hints.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "shell/played_level.h"
#include "stage/camera/camera.h"
#include "ui/hud/game_hud.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::Older {

using namespace VodavaVozazu;
using Rubber::Point::Flags;

namespace {

HUDScreen& Hud() {
  return UIMain::Get().GetWindow<HUDScreen>();
}
TutorialHands& Hands() {
  return UIMain::Get().GetWindow<TutorialHands>();
}
Sprocklet::Camera::Main::IProcessor& Camera() {
  return *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main;
}
Vector2 OnCanvas(const Vector3& place) {
  return Vector2(Camera().WorldToViewportPoint(place)) * Hands().CanvasResolution();
}
bool HasMoved() {
  return Sprocklet::PlayedLevel::Current().HasMoved();
}

/// Some bands tremble when a level has just come.
Task<> Wake(Ref<Level> level, CancellationToken token) {
  co_await Delay(0.5f, token);
  auto bands = level->Board().rubbers;
  Random::Get().Shuffle(bands);
  for (std::size_t i = 0; i < std::min<std::size_t>(bands.size(), 3); ++i)
    if (bands[i]->path->GetActivePointsCount() > 1) bands[i]->animator->vibration->Play({}, 0, 20, 30);
}

/// A pin of the highest band that comes free, until it has moved.
Task<> ShowFirstTap(Ref<Level> level, CancellationToken token) {
  auto& band = Hints::FindAnyRubber(level->Board());
  auto points = band.path->ToActivePoints();
  if (points.empty()) co_return;
  Ref<TutorialHands> hands = Hands();
  token.OnCancel([hands] { hands->obliqueHand->HideImmediatelySafe(), hands->HideImmediatelySafe(); });
  hands->ShowImmediatelySafe();
  hands->obliqueHand->SetPosition(OnCanvas(points.back()->Position()));
  hands->obliqueHand->Show();
  co_await WaitUntil(HasMoved, token);
  hands->obliqueHand->Hide();
  hands->HideImmediatelySafe();
}

/// A band that got caught has to be drawn home, or sent there by a button. A hand shows how, until the player has done it three times.
Task<> ShowWayHome(Ref<Level> level, CancellationToken token) {
  constexpr const char* key = "INTERACTIVE_TUTORIAL_SHOWN";
  auto& stored = Engine::Preferences::Get();
  Ref<TutorialHands> hands = Hands();
  while (stored.Int(key) < 3) {
    co_await WaitUntil([=] { return LevelExtensions::AnyFail(level->Board()); }, token);
    Ref<Rubber::Point::IProcessor> point = LevelExtensions::FindFailPoint(level->Board());
    auto home = LevelExtensions::FindPin(level->Board(), *point).root->Position();
    CancellationSource shown(token);
    shown.Token().OnCancel([hands] {
      hands->swipeHand->StopAnimate();
      hands->obliqueHand->HideImmediatelySafe(), hands->HideImmediatelySafe();
    });
    hands->ShowImmediatelySafe();
    if (TestsConfig::Is(TestType::B)) {
      hands->obliqueHand->SetGlobalPositionXY(Vector2(Hud().undo->Rect->Center()));
      hands->obliqueHand->Show();
    } else {
      hands->swipeHand
          ->Animate(OnCanvas(point->Position()), OnCanvas(home), Engine::LoopKind::Restart, shown.Token())
          .Forget();
    }
    co_await WaitUntil([=] { return point->Has(Flags::Busy) || !point->Has(Flags::Stuck); }, token);
    shown.Cancel();
    co_await WaitUntil([=] { return !LevelExtensions::AnyFail(level->Board()); }, token);
    stored.Set(key, stored.Int(key) + 1);
    stored.Save();
  }
}

/// On the first big level nothing can be touched until the player has zoomed once, be it with two fingers or a wheel. After
/// a visit to the shop the board is open without that.
Task<> ShowZoom(Ref<Level> level, CancellationToken token) {
  bool isFirst = !Saver().Deserialize<bool>("FIRST_BIG_LEVEL_FINISHED");
  Ref<TutorialHands> hands = Hands();
  CancellationSource shown(token);
  shown.Token().OnCancel([hands, level] {
    hands->zoomHand->HideImmediatelySafe(), hands->HideImmediatelySafe();
    if (level && Hud().shop->IsVisible()) level->gameplay->input->Activate();
  });
  hands->ShowImmediatelySafe();
  hands->zoomHand->Show();
  if (isFirst) level->gameplay->input->Deactivate();
  co_await WaitUntil(
      [=] {
        auto& input = Engine::Input::Get();
        return !Hud().shop->IsVisible() || input.Wheel() != 0 ||
               static_cast<int>(input.Touches().size()) > (isFirst ? 1 : 0);
      },
      token);
  Saver().Serialize(true, "ZOOM_TUTOR_IS_SHOWED");
}

/// The last one that got caught goes home first, and its band trembles.
Task<> OfferUndo(Ref<Level> level, CancellationToken token) {
  StuckPoints stuck;
  Ref<ButtonView> button = Hud().undo;
  CancellationSource clicks(token);
  bool isWished = false;
  button->OnClickEvent.Subscribe(clicks.Token(), [&isWished] { isWished = true; });
  for (;;) {
    co_await NextFrame(token, Phase::PostLateUpdate);
    stuck.Refresh(level->Board(), 0);
    if (stuck.empty() == button->IsVisible()) stuck.empty() ? button->Hide() : button->Show();
    if (!std::exchange(isWished, false) || stuck.empty()) continue;
    auto& point = LevelExtensions::FindPoint(level->Board(), stuck.back().pointId);
    if (ReturnToPin(level->Board(), point))
      LevelExtensions::FindRubber(level->Board(), point).animator->vibration->Play({}, 1, 4);
  }
}

/// Whether any band was let go or dragged home.
Task<> WaitForMove(Ref<Level> level, CancellationToken token) {
  CancellationSource listening(token);
  bool hasMoved = false;
  for (auto& band : level->Board().rubbers)
    for (auto& point : band->path->Points()) {
      point->Collapsed.Subscribe(listening.Token(), [&hasMoved] { hasMoved = true; });
      point->FlagsChanged.Subscribe(listening.Token(), [&hasMoved](Flags flags) {
        hasMoved |= (static_cast<int>(flags) & static_cast<int>(Flags::Busy)) != 0;
      });
    }
  co_await WaitUntil([&hasMoved] { return hasMoved; }, token);
}

/// A band that gets caught nowhere, if there is one.
Rubber::IProcessor& FindFreest(const VodavaVozazu::Level::IProcessor& board) {
  for (auto& band : board.rubbers) {
    auto points = band->path->ToActivePoints();
    if (points.size() > 1 &&
        std::ranges::all_of(points, [&](auto* point) { return Hints::CanHint(*band, *point); }))
      return *band;
  }
  return Hints::FindAnyRubber(board);
}

/// For a film, a band that can be let go pulses until the player does something.
Task<> OfferHelp(Ref<Level> level, CancellationToken token) {
  Ref<AdsButton> button = Hud().help;
  co_await WaitUntil(HasMoved, token);
  button->Offer("ad_rewarded_hint", token);
  for (;;) {
    co_await WaitUntil([=] { return Hints::CanHint(level->Board()); }, token);
    button->Show();
    if (!co_await AsyncWaitForClickUnless(*button, [=] { return !Hints::CanHint(level->Board()); }, token)) {
      button->Hide();
      continue;
    }
    if (!co_await button->AsyncWatch(token)) continue;
    auto& camera = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
    camera.bounds->zoom = 0;
    if (level->Is(LevelFlags::Big)) camera.bounds->scroll = Vector2(0);
    camera.bounds->Refresh();
    Ref<Rubber::IProcessor> band = FindFreest(level->Board());
    band->animator->goodAttention->Play();
    button->Hide();
    co_await WaitForMove(level, token);
    band->animator->goodAttention->Stop();
  }
}

/// After a move that gained nothing, as the band got caught or others lie on it, the restart button appears.
Task<> OfferRestart(Ref<Level> level, CancellationToken token) {
  static const ID play("PlayLevel");
  Ref<ButtonView> button = Hud().restart;
  bool isWasted = false;
  {
    CancellationSource moves(token);
    for (auto& band : level->Board().rubbers)
      for (auto& point : band->path->Points())
        point->Collapsed.Subscribe(
            moves.Token(), [&isWasted, &point = *point] { isWasted |= point.Has(Flags::PathCovered); });
    co_await WaitUntil([&] { return isWasted || LevelExtensions::AnyFail(level->Board()); }, token);
  }
  button->Show();
  co_await button->AsyncWaitForClick(token);
  (*level->loops.Find(play))->Fail();
}

/// When no pin in sight holds a band, an arrow at the edge leads to the nearest that does.
Task<> PointToRest(Ref<Level> level, CancellationToken token) {
  Ref<View> pointer = Hud().pointer;
  auto size = Hud().Rect->Size();
  for (;;) {
    co_await NextFrame(token, Phase::PostLateUpdate);
    std::optional<Vector2> nearest;
    bool isSeen = false;
    for (auto& band : level->Board().rubbers)
      if (band->path->GetActivePointsCount() > 1)
        for (auto* point : band->path->ToActivePoints()) {
          auto place = Vector2(Camera().WorldToViewportPoint(point->Position())) - 0.5f;
          isSeen |= std::abs(place.x) < 0.5f && std::abs(place.y) < 0.5f;
          if (!nearest || glm::length(place) < glm::length(*nearest)) nearest = place;
        }
    if (isSeen || !nearest) {
      if (pointer->IsVisible()) pointer->DisableAttention(), pointer->Hide();
      continue;
    }
    float high = nearest->y > 0 ? 0.36f : 0.42f;  // below what the player has
    auto edge = *nearest * std::min(0.42f / std::abs(nearest->x), high / std::abs(nearest->y)) * size;
    pointer->Object().transform.SetLocalEuler({0, 0, glm::degrees(std::atan2(edge.y, edge.x))});
    if (pointer->IsVisible()) {  // on to the next one
      constexpr float speed = 1000;
      auto place = pointer->Rect->AnchoredPosition();
      auto way = edge - place;
      float step = speed * Engine::FrameLoop::Get().Delta(), length = glm::length(way);
      pointer->Rect->SetAnchoredPosition(length <= step ? edge : place + way * (step / length));
    } else {
      pointer->Rect->SetAnchoredPosition(edge);
      pointer->Show();
      pointer->EnableAttention(-1);
    }
  }
}

/// Holes blink until the first move, on the first board that has some.
Task<> ShowDanger(Ref<Level> level, CancellationToken token) {
  constexpr const char* key = "BLACKHOLE_TUTORIAL_PREFS_KEY";
  auto& stored = Engine::Preferences::Get();
  if (stored.Int(key) > 0) co_return;
  CancellationSource shown(token);
  for (auto& zone : level->Board().zones) {
    if (zone->Type() != ZoneType::BlackHole) continue;
    stored.Set(key, 1);
    zone->animator->tutorialAttention->Play(Vector3(0));
    shown.Token().OnCancel([zone] { zone->animator->tutorialAttention->Stop(); });
  }
  stored.Save();
  co_await WaitUntil(HasMoved, token);
}

/// Buttons that lead away go with the first move. The sticks of the levels also go when he zooms.
Task<> ClearSides(CancellationToken token) {
  co_await WaitUntil([] { return HasMoved() || Engine::Input::Get().Touches().size() > 1; }, token);
  if (!HasMoved()) Hud().levels->Hide();
  co_await WaitUntil(HasMoved, token);
  Hud().HideSideButtons();
}

}  // namespace

void StartGuides(Level& level, CancellationToken token) {
  ClearSides(token).Forget();
  ServeSideButtons(level, token).Forget();
  if (level.Is(LevelFlags::Big) || level.Is(LevelFlags::Long)) PointToRest(level, token).Forget();
  ShowDanger(level, token).Forget();
  if (level.Number() > 0) OfferRestart(level, token).Forget();
  if (TestsConfig::Is(TestType::B)) OfferUndo(level, token).Forget();  // the only way home
  if (level.IsInRow()) return;
  if (!level.Is(LevelFlags::Big)) Wake(level, token).Forget();
  if (level.Number() == 0) ShowFirstTap(level, token).Forget();
  if (level.Is(LevelFlags::Big)) ShowZoom(level, token).Forget();
  if (TestsConfig::Is(TestType::B)) OfferHelp(level, token).Forget();
  ShowWayHome(level, token).Forget();
}

}  // namespace Vadirivu::Older
