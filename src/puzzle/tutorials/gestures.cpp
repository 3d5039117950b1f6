#include "engine/input/input.h"
#include "puzzle/flow/stuck_points.h"
#include "puzzle/tutorials/tutorial.h"

// What fingers can do beside tapping.

namespace Vadirivu::VodavaVozazu::Tutorials {

/// A band that got caught can be drawn back to its pin. The first one waits for the player, if not for long.
class CaughtBands final : public Tutorial {
 public:
  CaughtBands() : Tutorial(SaverKeys::ReturnTutorialAffectCount, LevelFlags::None) {}

 private:
  int Limit() const override {
    using namespace Tornquil::RemoteConfig;
    return RemoteConfig::GetConfig<LevelConfig>().RubberReturnTutorialCount;
  }

  Task<> Teach(CancellationToken t) override {
    co_await WaitUntil([] { return LevelExtensions::AnyFail(Board()); }, t);
    co_await WaitUntil([] { return !CameraRig().Blender().IsBlending(); }, t);
    if (TimesShown() == 0) HoldBack(t).Forget();
    Count();
    while (LevelExtensions::AnyFail(Board())) {
      Ref point = LevelExtensions::FindFailPoint(Board());
      CancellationSource swipe(t);
      Swipe(point->Position(), LevelExtensions::FindPin(Board(), *point).root->Position(), swipe.Token());
      co_await WaitUntil([=] { return Ref(LevelExtensions::FindFailPoint(Board())) != point; }, t);
    }
  }
  static Task<> HoldBack(CancellationToken t) {
    ReturnBlock block;
    constexpr float oneSwipe = 2;
    co_await Delay(oneSwipe, t);
  }
};
static const NamedComponent<CaughtBands> caughtBands("Tutorial.CaughtBands");

/// Two fingers bring a big board nearer. At first nothing else counts, but only for a while: players who
/// can't do it must still be able to play. It comes again until somebody has zoomed.
class Zoom final : public Tutorial {
 public:
  Zoom() : Tutorial(SaverKeys::ZoomTutorialAffectCount, LevelFlags::Big) {}

 private:
  int Limit() const override { return affectLevelCount; }
  bool IsPossible() const override { return !HasZoomed() && !PlayedLevel::Current().HasMoved(); }

  Task<> Teach(CancellationToken t) override {
    {
      CancellationSource shown(t);
      Hands().ShowImmediatelySafe();
      ShowUntil(Hands().Zoom(), shown.Token());
      double end = Engine::FrameLoop::Get().Now() + patience;
      if (TimesShown() < blockInputAffectCount && Engine::Input::Get().hasFingers) {
        CancellationSource rest(t);
        TouchOnlyCamera(rest.Token());
        co_await WaitUntil([=] { return HasZoomed() || Engine::FrameLoop::Get().Now() > end; }, t);
      }
      co_await WaitUntil([] { return HasZoomed() || LevelExtensions::AnyActivePoint(Board()); }, t);
    }
    co_await WaitUntil(HasZoomed, t);
  }
  static bool HasZoomed() { return CameraRig().bounds->zoom != 0; }

  int affectLevelCount = 1;       // levels on which it is shown
  int blockInputAffectCount = 1;  // those of them on which nothing else counts at first
  float patience = 4;             // seconds
  FIELDS(affectLevelCount, blockInputAffectCount, patience)
};
static const NamedComponent<Zoom> zoom("Tutorial.Zoom");

/// A pin in a groove can be drawn along it. Whoever begins with another move needs no hand.
class Tracks final : public Tutorial {
 public:
  Tracks() : Tutorial(SaverKeys::TrackTutorialAffectCount, LevelFlags::DragPins) {}

 private:
  bool IsPossible() const override { return !PlayedLevel::Current().HasMoved() && FindTrack(); }

  Task<> Teach(CancellationToken t) override {
    co_await Delay(delay, t);
    Ref track = FindTrack();
    Swipe(track->Points()[0], track->Points()[1], t);
    co_await WaitUntil([=] { return track->Progress() > 0 || LevelExtensions::AnyActivePoint(Board()); }, t);
  }
  static Ref<Pin::DragPath::IProcessor> FindTrack() {
    for (auto& pin : Board().pins)
      if (pin->dragPath->Points().size() > 1) return pin->dragPath;
    return {};
  }

  float delay = 0.5f;  // seconds, to see the board
  FIELDS(delay)
};
static const NamedComponent<Tracks> tracks("Tutorial.Tracks");

}  // namespace Vadirivu::VodavaVozazu::Tutorials
