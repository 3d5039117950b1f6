#include "puzzle/board/pin/inputs.h"

#include "engine/tween/tween.h"
#include "puzzle/band/rubber.h"
#include "puzzle/board/pin/pin.h"
#include "services/progress/game_data.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "toolkit/geometry.h"

namespace Vadirivu::VodavaVozazu::Pin::Input {

using Rubber::Point::Flags, ToolKit::InputActionType, ToolKit::InputData;

/// Where a touch meets the board at the height of a point.
static std::optional<Vector3> OnBoard(const InputData& touch, const Vector3& height) {
  float distance;
  if (!touch.WorldRay.Meets(height, {-1, 0, 0}, distance) || distance < 0) return {};
  return touch.WorldRay.At(distance);
}

/// A sphere round the band's point. All report the same distance, so that the one whose middle is nearest to
/// the finger wins.
namespace Collider::Sphere {

/// With `lineRadius` it is a grip: also the band's lines to its point can be taken, though pins right below the finger come first.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return Data().id; }
  float Scale() const override { return _scale; }
  void SetScale(float scale) override { _scale = scale; }

  ToolKit::IntersectInfo Intersect(const InputData& touch) const override {
    auto toCenter = Data().connector.point->Position() - touch.WorldRay.origin;
    auto direction = Engine::Normalized(touch.WorldRay.direction);
    float across = glm::length(glm::cross(toCenter, direction));
    if (!IsActive() || !Data().connector.rubber->IsShown() || glm::dot(toCenter, direction) <= 0) return {};
    if (across > radius * _scale) {
      constexpr float handicap = 0.3f;
      float aside = FromLines(touch);
      return aside <= lineRadius * _scale ? ToolKit::IntersectInfo{true, aside + handicap, -1}
                                          : ToolKit::IntersectInfo{};
    }
    if (yieldsToGrips &&
        std::ranges::any_of(Grips(), [&](auto* grip) { return grip->Intersect(touch).IsHit; }))
      return {};
    return {true, across, -1};
  }

 private:
  static std::vector<const Processor*>& Grips() {
    static std::vector<const Processor*> grips;
    return grips;
  }
  void OnActivate() override {
    if (lineRadius > 0) Grips().push_back(this);
  }
  void OnDeactivate() override { std::erase(Grips(), this); }

  /// How far the finger is from them, or very far. They end before the next pin.
  float FromLines(const InputData& touch) const {
    auto& point = *Data().connector.point;
    float nearest = std::numeric_limits<float>::max();
    auto place = lineRadius > 0 ? OnBoard(touch, point.Position()) : std::nullopt;
    if (!place) return nearest;
    for (auto& line : Data().connector.rubber->path->ToLines()) {
      if (line.left != &point && line.right != &point) continue;
      auto from = ToZY(point.Position()),
           way = ToZY((line.left == &point ? line.right : line.left)->Position()) - from,
           to = ToZY(*place) - from;
      float length = glm::length(way);
      if (length <= radius) continue;
      float part = std::clamp(glm::dot(to, way) / (length * length), 0.f, 1 - radius / length);
      nearest = std::min(nearest, glm::distance(to, way * part));
    }
    return nearest;
  }

  float radius = 0.6f, lineRadius = 0;
  bool yieldsToGrips = false;
  FIELDS(radius, lineRadius, yieldsToGrips)

  void OnReset() override { ResetActiveState(); }

  float _scale = 1;
};

static const NamedComponent<Processor> sphere("Pin.Input.Sphere");

}  // namespace Collider::Sphere

/// Common to the inputs.
class ProcessorBase : public ActivatableProcessorBase<IProcessor> {
 public:
  int GetID() const override { return _id; }
  int Layer() const override { return static_cast<int>(InputLayer::Pin); }
  int GetActionsCount(InputActionType type) const override { return _actionsCounts[static_cast<int>(type)]; }

 protected:
  FIELDS(collider)

  Rubber::Point::IProcessor& Point() const { return *Data().connector.point; }
  void Count(InputActionType type) { ++_actionsCounts[static_cast<int>(type)]; }

  void OnInit() override { collider->Init({Data().connector, _id}); }
  void OnReset() override { collider->Reset(); }
  void OnActivate() override { collider->Activate(); }
  void OnDeactivate() override { collider->Deactivate(); }

 private:
  const int _id = GameData::GenerateID();
  int _actionsCounts[2] = {};
};

/// While the band sits on the pin: a tap lets it go. A pin with a track follows the finger, and an arrow that is drawn there
/// flies off when it is let go.
namespace OnPin {

class Processor final : public ProcessorBase {
 public:
  void OnInputDown(const InputData&) override { _progress = Data().dragPath->Progress(); }

  void OnInputDrag(const InputData& touch) override {
    auto place = HasTrack() ? OnBoard(touch, Point().Position()) : std::nullopt;
    if (place) Data().dragPath->SetPinInProgress(Data().dragPath->Project(*place));
  }

  void OnInputClick(const InputData& touch) override {
    if (touch.HasMoved && MayDrag()) return OnInputClickFailed(touch);
    if (HasTrack()) {
      if (touch.IsResting) return OnInputClickFailed(touch);
      Data().dragPath->SetPinInProgress(_progress);  // a tap beside its middle doesn't spoil the aim
    }
    Count(InputActionType::Success);
    Haptics::Play(haptic);
    Point().Collapse();
  }

  void OnInputClickFailed(const InputData&) override { Count(InputActionType::Failed); }
  void OnInputUp(const InputData& touch) override {
    if (touch.HasMoved && IsArrowDrawn()) Shoot();
  }

 private:
  void OnReset() override {
    ProcessorBase::OnReset();
    _shot.Kill();
  }

  bool HasTrack() const { return !Data().dragPath->Points().empty(); }
  /// Whether a finger that moves is after something else: the pin, the view, or the bands on its way.
  bool MayDrag() const {
    using Sprackle::LevelFlags;
    constexpr auto drawn = LevelFlags::Big | LevelFlags::Long | LevelFlags::Majong;
    return HasTrack() || (GameData::LevelFlags & drawn) != LevelFlags::None;
  }

  /// A band on two pins that the track has stretched along itself.
  bool IsArrowDrawn() const {
    auto& track = *Data().dragPath;
    auto points = Data().connector.rubber->path->ToActivePoints();
    constexpr float enough = 0.5f, straight = 0.98f;
    if (track.Points().size() < 2 || track.Progress() < enough || points.size() != 2) return false;
    auto& tip = *points[points[0] == &Point() ? 1 : 0];
    return glm::dot(Engine::Normalized(track.Points()[1] - track.Points()[0]),
                    Engine::Normalized(Point().Position() - tip.Position())) > straight;
  }
  /// The string takes it along.
  void Shoot() {
    constexpr float seconds = 0.1f;
    auto& track = *Data().dragPath;
    _shot = Engine::TweenFrom(track.Progress(), 0, seconds, [&track](float progress) {
              track.SetPinInProgress(progress);
            }).SetEase(Engine::Ease::InQuad);
    _shot.OnComplete([this] {
      Haptics::Play(haptic);
      if (IsActive()) Point().Collapse();
    });
  }

  HapticType haptic = HapticType::LightImpact;
  FIELDS_OF(ProcessorBase, haptic)

  Engine::OwnedTween _shot{Token()};
  float _progress = 0;  // on the track, when the finger came
};

static const NamedComponent<Processor> tap("Pin.Input.OnPin");

}  // namespace OnPin

/// A padlock holds the band: it can only answer.
namespace Locked {

class Processor final : public ProcessorBase {
  void OnInputClick(const InputData&) override {
    Sound::PlaySound(SoundType::RubberCollision);
    Haptics::Play(HapticType::MediumImpact);
    Data().connector.rubber->animator->badAttention->Play();
  }
};

static const NamedComponent<Processor> refuse("Pin.Input.Locked");

}  // namespace Locked

/// While the band hangs on another one: the player draws it back towards the pin. Near enough, it goes home;
/// let go before, it flies again.
namespace Stucked {

class Processor final : public ProcessorBase {
 public:
  bool IsBlocking() const override { return true; }

  void OnInputDown(const InputData& touch) override {
    if (_canDrag || Point().Has(Flags::Busy)) return;
    _stuckPosition = Point().Position();
    Rubber::Physics::IntersectData caught;
    if (Data().connector.rubber->physics->TryIntersect(Point().GetID(), caught)) {
      auto direction = Engine::Normalized(_stuckPosition - Home());
      _stuckPosition = Home() + direction * glm::dot(direction, caught.position - Home());
    }
    auto place = OnBoard(touch, Home());
    if (!place) return;
    Count(InputActionType::Success);
    _touchPosition = *place;
    _finger = touch.TouchID;
    _canDrag = true;
    Sound::PlaySound(SoundType::RubberPull);
  }

  void OnInputDrag(const InputData& touch) override {
    if (!_canDrag || touch.TouchID != _finger) return;
    Point().Set(Flags::Busy, true);
    _needCollapse = true;
    auto place = OnBoard(touch, Home());
    if (!place) return;
    // Only along the line to the pin, and never past its ends.
    auto wayHome = Home() - _stuckPosition;
    float length = glm::length(wayHome);
    auto direction = Engine::Normalized(wayHome);
    float drawn = std::clamp(glm::dot(direction, *place - _touchPosition), 0.f, length);
    Point().SetPosition(_stuckPosition + direction * drawn);
    // Also when he took hold of it nearer to the pin than where it hangs.
    if (length - drawn < returnDistance || glm::distance(ToZY(*place), ToZY(Home())) < returnDistance) {
      _needCollapse = false;
      OnInputUp(touch);
    }
  }

  void OnInputUp(const InputData& touch) override {
    if (touch.TouchID != _finger || !std::exchange(_canDrag, false)) return;
    _needCollapse ? LetGo() : ReturnHome();
    Sound::StopSound(SoundType::RubberPull);
  }

 private:
  void OnReset() override {
    ProcessorBase::OnReset();
    Drop();
  }
  void OnDispose() override { Drop(); }  // the sound must end, too

  void Drop() {
    if (std::exchange(_canDrag, false)) Sound::StopSound(SoundType::RubberPull);
    _return.Kill();
  }

  Vector3 Home() const { return Data().connector.Position(); }

  void LetGo() {
    auto& point = Point();
    if (point.Has(Flags::Locked)) {  // another band has caught on it meanwhile: it hangs where it did, to be
                                     // drawn again
      _return = SlideTo([this] { return _stuckPosition; });
      _return.OnComplete([&point] { point.Set(Flags::Busy, false); });
      return;
    }
    point.Set(Flags::Animated, true);
    point.Set(heldAndStuck, false);
    Data().connector.rubber->animator->collapse->Play(point.GetID());
  }

  void ReturnHome() {
    auto& point = Point();
    auto widen = Engine::TweenTo([&point] { return point.RadiusIndex(); },
                                 [&point](float to) { point.SetRadiusIndex(to); }, 1, returnDuration)
                     .SetEase(Engine::Ease::OutQuad);
    auto home = Engine::Sequence::New();
    home.Append(SlideTo([this] { return Home(); })).Join(widen);
    home.OnUpdate([this] { Data().connector.rubber->view->spline->Refresh(); });
    home.OnComplete([&point] { point.Set(heldAndStuck, false); });
    _return = home;
  }

  /// Follows an end that moves.
  Engine::Tween SlideTo(std::function<Vector3()> end) {
    auto& point = Point();
    return Engine::TweenTo([&point] { return point.Position(); },
                           [&point](Vector3 to) { point.SetPosition(to); }, std::move(end), returnDuration)
        .SetEase(Engine::Ease::OutBack);
  }

  float returnDistance = 0.6f, returnDuration = 0.2f;
  FIELDS_OF(ProcessorBase, returnDistance, returnDuration)

  static constexpr auto heldAndStuck =
      static_cast<Flags>(static_cast<int>(Flags::Stuck) | static_cast<int>(Flags::Busy));
  Vector3 _stuckPosition{0}, _touchPosition{0};
  int _finger = -1;
  bool _canDrag = false, _needCollapse = false;
  Engine::OwnedTween _return{Token()};
};

static const NamedComponent<Processor> pull("Pin.Input.Stucked");

}  // namespace Stucked
}  // namespace Vadirivu::VodavaVozazu::Pin::Input
