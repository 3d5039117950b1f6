/*
 * Sorts out which touches on the board belong to what, and answers them. The colliders only judge:
 * Intersect says whether a touch is theirs and how near it is. The processors after them act on
 * touches: they count a miss, pluck a band or drag a zip. RubberTrigger and RubberTap find bands
 * by the same FindLine, which goes from the touch's ray to a place on the board and from there to
 * a line. Strokes and zip drags keep state between calls, so down has to come before drag.
 */
#include "puzzle/level/board_inputs.h"

#include "puzzle/band/lines.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/zips/slider_drag.h"
#include "stage/camera/camera.h"

namespace Vadirivu::VodavaVozazu::Gameplay::Input {

using ToolKit::InputActionType, ToolKit::InputData, ToolKit::IntersectInfo;

namespace {

// The board is the plane through the origin across the x axis. Empty if the ray doesn't meet it;
// distance is read only if it does.
std::optional<Vector2> PlaceUnder(const InputData& touch) {
  float distance;
  if (!touch.WorldRay.Meets(Vector3(0), {1, 0, 0}, distance)) return {};
  return Rubber::Physics::OnBoard(touch.WorldRay.At(distance));
}
/// The stretch of a band under a finger.
Rubber::Physics::Line* FindLine(const InputData& touch, float within) {
  auto place = PlaceUnder(touch);
  return place ? Rubber::Physics::FindLine(*place, within) : nullptr;
}

}  // namespace

namespace Collider {

/// Takes every touch, wherever it is.
namespace Everywhere {
class Processor : public ActivatableProcessorBase<IInputColliderProcessor<>> {
 public:
  IntersectInfo Intersect(const InputData&) const override { return {true, 0, 0}; }
};
static const NamedComponent<Processor> collider("Puzzle.Collider.Everywhere");
}  // namespace Everywhere

/// Takes the touches that mean no pin: those nearer to something that lies there to be found, and those that nothing else on its
/// layer wants.
namespace Rest {
class Processor final : public Everywhere::Processor {
 public:
  IntersectInfo Intersect(const InputData& touch) const override {
    IntersectInfo nearest{true, 0};
    auto direction = Engine::Normalized(touch.WorldRay.direction);
    for (auto& find : Board().collectables) {
      if (find->IsCollected()) continue;
      // Distance from the find to the ray's line, which holds only because direction has length 1.
      // An offset of (3, 4, 0) and a direction of (1, 0, 0) give 4.
      float aside = glm::length(glm::cross(find->Position() - touch.WorldRay.origin, direction));
      // -1 marks that a find has been taken, so the first one counts at any distance and later
      // ones only if nearer: 0.8, 0.3, 0.5 give 0.3.
      if (nearest.ForwardDistance >= 0 || aside < nearest.PlaneDistance) nearest = {true, aside, -1};
    }
    return nearest;
  }
};
static const NamedComponent<Processor> collider("Puzzle.Collider.Rest");
}  // namespace Rest

namespace RubberTrigger {
class Processor final : public Everywhere::Processor {
 public:
  IntersectInfo Intersect(const InputData& touch) const override {
    return IsActive() && FindLine(touch, reach) ? IntersectInfo{true, 0, 0} : IntersectInfo();
  }

 private:
  float reach = 0.3f;
  FIELDS(reach)
};
static const NamedComponent<Processor> collider("Puzzle.Collider.Rubber");
}  // namespace RubberTrigger

/// A part of the screen, in fractions of it.
namespace ScreenSpace {
class Processor final : public Everywhere::Processor {
 public:
  IntersectInfo Intersect(const InputData& touch) const override {
    return IsActive() && IsInside(touch.TouchPosition) ? IntersectInfo{true, 0, 0} : IntersectInfo();
  }

 private:
  bool IsInside(const Vector2& position) const {
    auto offset =
        glm::abs(Vector2(_camera->main->ScreenToViewportPoint(Vector3(position, 0))) - viewportCenter);
    // Half the size to either side, edges included: center 0.5 and size 0.4 take 0.3 to 0.7.
    return offset.x <= viewportSize.x / 2 && offset.y <= viewportSize.y / 2;
  }
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }

  Vector2 viewportCenter{0.5f}, viewportSize{1};
  FIELDS(viewportCenter, viewportSize)
  Ref<Sprocklet::Camera::IProcessor> _camera;
};
static const NamedComponent<Processor> collider("Puzzle.Collider.Screen");
}  // namespace ScreenSpace

}  // namespace Collider

/// Counts the taps that miss every pin.
namespace ExceptPins {

class Processor final : public ProcessorBase {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::Pin); }
  void OnInputUp(const InputData&) override { Count(InputActionType::Failed); }

 private:
  FIELDS(collider)
};

static const NamedComponent<Processor> input("Puzzle.Input.ExceptPins");

}  // namespace ExceptPins

/// Plucks the bands that a finger strokes.
namespace RubberTap {

class Processor final : public ProcessorBase {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::Rubber); }

  void OnInputDown(const InputData& touch) override {
    // A new stroke may pluck the same line again.
    _lastRubber = _lastLine = -1;
    _last = PlaceUnder(touch);
  }
  void OnInputDrag(const InputData& touch) override {
    // Moved on before any return, so the way is measured from the drag just before, not from the
    // last pluck.
    auto last = std::exchange(_last, PlaceUnder(touch));
    auto* line = IsActive() ? FindLine(touch, reach) : nullptr;
    if (!line || (line->GetID() == _lastRubber && line->LineIndex() == _lastLine)) return;
    // _last is filled here, since a line is found only if this touch has a place on the board. The
    // touch before may have had none.
    if (!last || !IsAcross(*line, *_last - *last) || IsEnough()) return;
    auto& vibration = *LevelExtensions::FindRubber(*Data().level, line->GetID()).animator->vibration;
    // The line isn't remembered then, so the next drag on it tries again.
    if (vibration.IsLinePlaying(line->LineIndex())) return;
    Count(InputActionType::Success);
    _lastRubber = line->GetID();
    _lastLine = line->LineIndex();
    vibration.Play({_lastLine}, 0, 20, 30);
  }

 private:
  /// Stroking along a band doesn't pluck it.
  bool IsAcross(const Rubber::Physics::Line& line, const Vector2& way) const {
    auto along = line.to - line.from;
    float lengths = glm::length(along) * glm::length(way);
    // With no least angle any way will do. Otherwise a line or a way without length doesn't count
    // as across, and nothing is divided by zero.
    if (leastAngle == 0 || lengths == 0) return leastAngle == 0;
    // The absolute value makes both directions along the line alike, so angles run from 0 to 90;
    // min keeps rounding from pushing acos out of its range. Line (2, 0) and way (1, 1) give 45
    // degrees.
    return glm::degrees(std::acos(std::min(std::abs(glm::dot(along, way)) / lengths, 1.f))) >= leastAngle;
  }
  bool IsEnough() const {
    if (Has(GameData::LevelFlags, LevelFlags::Big)) return mostAtOnce > 0;  // there a finger scrolls
    auto trembles = [](auto& rubber) { return rubber->animator->vibration->IsPlaying(); };
    // Counts bands, not lines. With 2, a third band has to wait until one rests, and so has
    // another line of those two.
    return mostAtOnce > 0 && std::ranges::count_if(Data().level->rubbers, trembles) >= mostAtOnce;
  }

  float reach = 0.3f, leastAngle = 0;
  int mostAtOnce = 0;  // 0: any number, and also on big levels
  FIELDS(collider, reach, leastAngle, mostAtOnce)

  int _lastRubber = -1, _lastLine = -1;
  std::optional<Vector2> _last;
};

static const NamedComponent<Processor> input("Puzzle.Input.RubberTap");

}  // namespace RubberTap

/// Opens the zips of the thing on the board.
namespace ZipItem {

class Processor final : public ProcessorBase {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::ZipItem); }

  void OnInputDown(const InputData& touch) override { _drag.Begin(touch); }
  void OnInputDrag(const InputData& touch) override {
    // The point is worked out for the zip that this touch holds, so that one is looked up first.
    _drag.MoveTo(touch, ZipPuzzle::PointUnderFinger(_drag.ZipOf(touch), touch.WorldRay));
  }
  void OnInputUp(const InputData& touch) override { _drag.End(touch); }

 private:
  FIELDS(collider)
  ZipPuzzle::SliderDrag _drag;
};

static const NamedComponent<Processor> input("Puzzle.Input.ZipItem");

}  // namespace ZipItem

}  // namespace Vadirivu::VodavaVozazu::Gameplay::Input
