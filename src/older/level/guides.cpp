#include "engine/input/input.h"
#include "older/data/options.h"
#include "older/game.h"
#include "older/level/level.h"
#include "older/screens/hud.h"
#include "puzzle/tutorials/tutorial.h"

namespace Vadirivu::Older {

using namespace VodavaVozazu;
using Rubber::Point::Flags, Tutorials::Hands;

/// Hands that show how, and an arrow to bands out of sight. Undo, hints and a new beginning are today's.
class Guides final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& level = Game::Get().Level();
    ClearSides(t).Forget();
    if (IsLevel(LevelFlags::Big) || IsLevel(LevelFlags::Long)) PointToRest(t).Forget();
    ShowDanger(t).Forget();
    if (!level.IsInRow()) {
      if (IsLevel(LevelFlags::Big) || IsLevel(LevelFlags::Long)) ShowLook(t).Forget();
      if (!IsLevel(LevelFlags::Big)) Wake(t).Forget();
      ShowWayHome(t).Forget();
    }
    co_await WaitForWin(t);
  }

  static bool HasMoved() { return PlayedLevel::Current().HasMoved(); }
  static Vector2 OnCanvas(const Vector3& place) {
    return Vector2(MainCamera().WorldToViewportPoint(place)) * Hands().CanvasResolution();
  }

  /// In the middle of the screen, at this height.
  static Vector3 OnBoard(float height) {
    auto* eye = MainCamera().EngineCamera();
    if (!eye) return Vector3(0);
    auto ray = eye->ViewportRay({0.5f, height});
    float distance = 0;
    ray.Meets(Vector3(0), {-1, 0, 0}, distance);
    return ray.At(distance);
  }

  /// Some bands tremble when a level has just come.
  static Task<> Wake(CancellationToken t) {
    co_await Delay(0.5f, t);
    auto bands = Board().rubbers;
    Random::Get().Shuffle(bands);
    for (std::size_t i = 0; i < std::min<std::size_t>(bands.size(), 3); ++i)
      if (bands[i]->path->GetActivePointsCount() > 1) bands[i]->animator->vibration->Play({}, 0, 20, 30);
  }

  /// A band that got caught has to be drawn home, or sent there by a button. A hand shows how as long as one waits for
  /// that, until the player has done it three times.
  static Task<> ShowWayHome(CancellationToken t) {
    constexpr const char* key = "INTERACTIVE_TUTORIAL_SHOWN";
    while (Engine::Preferences::Get().Int(key) < 3) {
      co_await WaitUntil([] { return LevelExtensions::AnyFail(Board()); }, t);
      for (; LevelExtensions::AnyFail(Board()); co_await NextFrame(t))
        co_await ShowWayHome(LevelExtensions::FindFailPoint(Board()), t);
      Keep(key, Engine::Preferences::Get().Int(key) + 1);
    }
  }
  /// Until it is drawn, or lies elsewhere on the screen.
  static Task<> ShowWayHome(Ref<Rubber::Point::IProcessor> point, CancellationToken t) {
    auto isWaiting = [point] { return point->Has(Flags::Stuck) && !point->Has(Flags::Busy); };
    if (!isWaiting()) co_return;
    CancellationSource shown(t);
    auto begin = OnCanvas(point->Position());
    if (TestsConfig::Is(TestType::B)) {
      auto besideUndo = [] {  // as it covers what it lies on
        auto& button = *Hud().UndoTurnBtn->Rect;
        auto corners = button.Corners();
        return TutorialHands::OnScreen(button.Center() + 0.8f * (corners[3] - corners[0]));
      };
      Hands().PointAt(*Hands().obliqueHand, besideUndo, shown.Token());
    } else {
      Tutorials::Swipe(point->Position(), LevelExtensions::FindPin(Board(), *point).root->Position(),
                       shown.Token());
    }
    co_await WaitUntil([=] { return !isWaiting() || glm::distance(OnCanvas(point->Position()), begin) > 10; },
                       t);
  }

  /// Two fingers bring a big board nearer, one draws a long one along. The hands are only an offer: any touch of the board ends
  /// it, and who has looked round once doesn't see them again.
  static Task<> ShowLook(CancellationToken t) {
    bool isBig = IsLevel(LevelFlags::Big);
    const char* key = isBig ? "ZOOM_TUTOR_IS_SHOWED" : "SCROLL_TUTOR_IS_SHOWED";
    if (HasMoved() || Saver().Deserialize<bool>(key)) co_return;
    auto& bounds = *CameraRig().bounds;
    constexpr float patience = 3;  // who begins at once needs no hand for a board that moves along by itself
    if (!isBig) co_await Delay(patience, t);
    if (HasMoved()) co_return;
    auto begin = bounds.scroll;
    auto hasLooked = [&bounds, begin, isBig] {
      // A big board gives way to one finger, too, but springs back.
      return bounds.zoom != 0 || (!isBig && glm::distance(bounds.scroll, begin) > 0.1f);
    };
    {
      CancellationSource shown(t);
      Hands().ShowImmediatelySafe();
      if (isBig)
        ShowUntil(Hands().Zoom(), shown.Token());
      else
        Tutorials::Swipe(OnBoard(0.62f), OnBoard(0.38f), shown.Token());
      co_await WaitUntil([=] { return HasMoved() || hasLooked(); }, t);
    }
    if (!hasLooked()) co_return;
    Saver().Serialize(true, key);
    Saver().Save();
  }

  /// When no pin in sight holds a band, an arrow at the edge leads to the nearest that does.
  static Task<> PointToRest(CancellationToken t) {
    Ref<View> pointer = Hud().pointer;
    for (;; co_await NextFrame(t, Phase::PostLateUpdate)) {
      auto hidden = FindHidden();
      if (!hidden) {
        if (pointer->IsVisible()) pointer->DisableAttention(), pointer->Hide();
        continue;
      }
      float high = hidden->y > 0 ? 0.36f : 0.42f;  // below what the player has
      auto edge =
          *hidden * std::min(0.42f / std::abs(hidden->x), high / std::abs(hidden->y)) * Hud().Rect->Size();
      pointer->Object().transform.SetLocalEuler({0, 0, glm::degrees(std::atan2(edge.y, edge.x))});
      if (pointer->IsVisible()) {  // on to the next one
        auto place = pointer->Rect->AnchoredPosition(), way = edge - place;
        float step = 1000 * Engine::FrameLoop::Get().Delta(), length = glm::length(way);
        pointer->Rect->SetAnchoredPosition(length <= step ? edge : place + way * (step / length));
      } else {
        pointer->Rect->SetAnchoredPosition(edge);
        pointer->Show();
        pointer->EnableAttention(-1);
      }
    }
  }
  /// From the middle of the screen to the nearest pin that holds a band, unless one is in sight.
  static std::optional<Vector2> FindHidden() {
    std::optional<Vector2> nearest;
    for (auto& band : Board().rubbers)
      if (band->path->GetActivePointsCount() > 1)
        for (auto* point : band->path->ToActivePoints()) {
          auto place = Vector2(MainCamera().WorldToViewportPoint(point->Position())) - 0.5f;
          if (std::abs(place.x) < 0.5f && std::abs(place.y) < 0.5f) return {};
          if (!nearest || glm::length(place) < glm::length(*nearest)) nearest = place;
        }
    return nearest;
  }

  /// Holes blink until the first move, on the first board that has some.
  static Task<> ShowDanger(CancellationToken t) {
    constexpr const char* key = "BLACKHOLE_TUTORIAL_PREFS_KEY";
    if (Engine::Preferences::Get().Int(key) > 0) co_return;
    CancellationSource shown(t);
    for (auto& zone : Board().zones) {
      if (zone->Type() != ZoneType::BlackHole) continue;
      Keep(key, 1);
      zone->animator->tutorialAttention->Play(Vector3(0));
      shown.Token().OnCancel([zone] { zone->animator->tutorialAttention->Stop(); });
    }
    co_await WaitUntil(HasMoved, t);
  }

  /// Buttons that lead away go with the first move. The sticks of the levels also go when he zooms.
  static Task<> ClearSides(CancellationToken t) {
    co_await WaitUntil([] { return HasMoved() || Engine::Input::Get().Touches().size() > 1; }, t);
    if (!HasMoved()) Hud().GameSettingsBar->Hide();
    co_await WaitUntil(HasMoved, t);
    Hud().HideSideButtons();
  }
};
static const NamedComponent<Guides> guides("Older.Guides");

}  // namespace Vadirivu::Older
