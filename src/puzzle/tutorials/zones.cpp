#include "puzzle/level/level_store.h"
#include "puzzle/tutorials/tutorial.h"

// What takes flying bands.

namespace Vadirivu::VodavaVozazu::Tutorials {

static bool IsBoard(const std::string& name) {
  return Puzzle().gameplay->loader->LoadedPreset() == std::tuple(ToGameplayID(name));
}
static Pin::IProcessor& FindPin(int id) {
  for (auto& pin : Board().pins)
    if (pin->GetID() == id) return *pin;
  return None<Pin::IProcessor>();
}

static void Warn(Zone::IProcessor& zone, const CancellationToken& until) {
  zone.animator->tutorialAttention->Play(Vector3(0));
  until.OnCancel([zone = Ref(zone)] { zone->animator->tutorialAttention->Stop(); });
}

/// All holes blink until the first move. If that came too soon to see it, they will do so on the next board.
class BlackHoles final : public Tutorial {
 public:
  BlackHoles() : Tutorial(SaverKeys::BlackholeTutorialAffectCount, LevelFlags::BlackHoles) {}

 private:
  Task<> Teach(CancellationToken t) override {
    constexpr double noticed = 0.5;
    double begin = Engine::FrameLoop::Get().Now();
    {
      CancellationSource marks(t);
      for (auto& zone : Board().zones)
        if (zone->Type() == ZoneType::BlackHole) Warn(*zone, marks.Token());
      co_await WaitUntil([] { return LevelExtensions::AnyActivePoint(Board()); }, t);
    }
    if (Engine::FrameLoop::Get().Now() - begin < noticed) co_await Forever(t);
  }
};
static const NamedComponent<BlackHoles> blackHoles("Tutorial.BlackHoles");

/// One band after the other, with the zone where it is at home.
class ColorZones final : public Tutorial {
 public:
  ColorZones() : Tutorial(SaverKeys::ColorZoneTutorialAffectCount, LevelFlags::ColorZones) {}

 private:
  bool IsPossible() const override {
    return IsBoard(board) && std::ranges::all_of(pins, [](int id) { return FindPin(id).GetID() == id; });
  }
  Task<> Teach(CancellationToken t) override {
    co_await WaitForInput(t);
    for (int pin : pins) {
      Ref connector = TopOf(FindPin(pin));
      while (IsHeld(*connector)) co_await Show(*connector, t);
    }
    LogInfo("tutorial finish");
  }
  /// As long as no other band hangs on this one, and until it is touched: a hand that rode along with it would seem to drag it.
  static Task<> Show(Pin::Connector::IProcessor& connector, CancellationToken t) {
    Ref shown = connector;
    auto isBusy = [=] { return shown->rubber->provider->IsLocked() || IsTouched(*shown->point); };
    co_await WaitUntil([=] { return !isBusy() || !IsHeld(*shown); }, t);
    if (!IsHeld(*shown)) co_return;
    CancellationSource marks(t);
    PointAt(*Hands().tinyHand, *shown->point, marks.Token());
    for (auto& zone : Board().zones)
      if (zone->Type() == ZoneType::Color && zone->view->SkinID() == shown->rubber->view->collection->GetID())
        Warn(*zone, marks.Token());
    co_await WaitUntil([=] { return isBusy() || !IsHeld(*shown); }, t);
  }
  static bool IsHeld(const Pin::Connector::IProcessor& connector) {
    return connector.point->IsActive() && connector.rubber->path->GetActivePointsCount() > 1;
  }

  std::string board;
  std::vector<int> pins;  // to be touched in this order
  FIELDS(board, pins)
};
static const NamedComponent<ColorZones> colorZones("Tutorial.ColorZones");

/// Nothing else can be touched, so that the first throw hits.
class Targets final : public Tutorial {
 public:
  Targets() : Tutorial(SaverKeys::HittableTargetTutorialAffectCount, LevelFlags::HittableTargets) {}

 private:
  bool IsPossible() const override {
    return IsBoard(board) && FindPin(pin).GetID() == pin && !Board().hittableTargets.empty();
  }
  Task<> Teach(CancellationToken t) override {
    Count();
    co_await WaitForInput(t);
    Ref target = *Board().hittableTargets[0];
    Ref connector = TopOf(FindPin(pin));
    std::vector<Ref<Pin::IProcessor>> shown;
    for (auto& each : Board().pins)
      if (each->GetID() == pin || each->pinLockTarget->view->IsActive()) shown.push_back(each);
    std::vector<Ref<Transform>> places{target->root};
    for (auto& each : shown) places.push_back(each->root);
    TouchOnly(shown, t);
    {
      CancellationSource marks(t);
      LightUp(places, marks.Token());
      PointAt(*Hands().tinyHand, *connector->point, marks.Token());
      co_await WaitUntil([=] { return IsTouched(*connector->point); }, t);
    }
    co_await WaitUntil(
        [=] { return !target->view->IsActive() || connector->rubber->path->GetActivePointsCount() < 2; }, t);
  }

  std::string board;
  int pin = 0;
  FIELDS(board, pin)
};
static const NamedComponent<Targets> targets("Tutorial.Targets");

}  // namespace Vadirivu::VodavaVozazu::Tutorials
