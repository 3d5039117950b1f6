#include "puzzle/hud/hints.h"

#include "puzzle/hud/hands.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::VodavaVozazu {

namespace Hints {

bool CanHint(const Rubber::IProcessor& rubber, const Rubber::Point::IProcessor& point) {
  Rubber::Physics::IntersectData caught;
  Ref connector = point.Object().Nearest<Pin::Connector::IProcessor>();
  return rubber.IsShown() && point.IsActive() && point.GetFlags() == Rubber::Point::Flags::None &&
         !connector->IsHardLocked() && connector->input->IsActive() &&
         !rubber.physics->TryIntersect(point.GetID(), caught);
}
bool CanHint(const Rubber::IProcessor& rubber) {
  return std::ranges::any_of(rubber.path->Points(), [&](auto& point) { return CanHint(rubber, *point); });
}

static bool IsInsideCamera(const Rubber::IProcessor& rubber, const IMainCamera& camera) {
  return std::ranges::all_of(rubber.path->Points(), [&](auto& point) {
    auto place = camera.WorldToViewportPoint(point->Position());
    return place.x >= 0 && place.x <= 1 && place.y >= 0.2f && place.y <= 0.86f;
  });
}

bool CanHint(const Level::IProcessor& level) {
  bool isLost = LevelExtensions::HasStandingTargets(level) && !LevelExtensions::IsAnyOnItsWay(level) &&
                !Outlook(level).CanWin();
  return !isLost && std::ranges::any_of(level.rubbers, [](auto& rubber) { return CanHint(*rubber); });
}

/// Pins of one group let go together, and in the older game all bands of a pin. Then another one may get caught.
static bool IsCaughtElsewhere(const Level::IProcessor& level, const Rubber::Point::IProcessor& point) {
  auto isCaught = [](const Pin::Connector::IProcessor& other) {
    Rubber::Physics::IntersectData caught;
    return other.point->IsActive() && other.point->GetFlags() == Rubber::Point::Flags::None &&
           other.rubber->physics->TryIntersect(other.point->GetID(), caught);
  };
  auto& own = LevelExtensions::FindPin(level, point);
  if (std::ranges::any_of(own.Connectors(),
                          [&](auto& other) { return &*other->point != &point && isCaught(*other); }))
    return true;
  return own.GroupID() != -1 && std::ranges::any_of(level.pins, [&](auto& pin) {
           if (pin == own || pin->GroupID() != own.GroupID()) return false;
           auto top = std::ranges::find(pin->Connectors(), Pin::Connector::ConnectionState::OnPin,
                                        &Pin::Connector::IProcessor::State);
           return top != pin->Connectors().end() && isCaught(**top);
         });
}

Advice Find(const Level::IProcessor& level, const IMainCamera* camera) {
  struct Worth {
    bool isWise = false, comesOff = false;
    bool isAlone = false;      // nothing lets go together with it and gets caught
    int bands = 0;             // that can still be brought home
    bool isForgiving = false;  // so it is at all pins of the band
    bool hasBegun = false;
    auto operator<=>(const Worth&) const = default;
  };
  Outlook outlook(level);
  Advice advice;
  Worth best, bestOfAll;
  bool canLose = false;
  for (auto& rubber : level.rubbers) {
    std::vector<std::pair<Rubber::Point::IProcessor*, Worth>> free;
    for (auto* point : rubber->path->ToActivePoints())
      if (CanHint(*rubber, *point))
        free.push_back({point,
                        {.isWise = outlook.IsWise(*rubber, *point),
                         .isAlone = !IsCaughtElsewhere(level, *point),
                         .bands = outlook.BandsAfter(*rubber, *point)}});
    int bands = 0;
    for (auto& each : free) bands = std::max(bands, each.second.bands);
    bool isForgiving = std::ranges::all_of(free, [=](auto& each) {
      return each.second.isWise && each.second.isAlone && each.second.bands == bands;
    });
    for (auto& [point, worth] : free) {
      canLose |= !worth.isWise;
      worth.comesOff = outlook.ComesOff(*rubber);
      worth.isForgiving = isForgiving;
      worth.hasBegun = rubber->path->GetActivePointsCount() < std::ssize(rubber->path->Points());
      bestOfAll = std::max(bestOfAll, worth);
      if ((advice.band && worth <= best) || (camera && !IsInsideCamera(*rubber, *camera))) continue;
      best = worth;
      advice = {.band = rubber, .point = *point, .needsPin = !isForgiving};
    }
  }
  // Better none than one that leads astray, only because the right one can't be seen.
  if (std::tie(best.isWise, best.comesOff) < std::tie(bestOfAll.isWise, bestOfAll.comesOff)) return {};
  if (advice.band && outlook.CanWin()) {
    advice.drag = FindDrag(level);
    if (!best.isWise && !advice.drag) return {};  // the right pin is just being unlocked
  }
  advice.matters = canLose && (best.isWise || advice.drag);
  return advice;
}

Rubber::IProcessor& FindFreeRubber(const Level::IProcessor& level, bool isAlone) {
  for (auto& rubber : level.rubbers) {
    auto points = rubber->path->ToActivePoints();
    if (points.size() > 1 && std::ranges::all_of(points, [&](auto* point) {
          return CanHint(*rubber, *point) && !(isAlone && IsCaughtElsewhere(level, *point));
        }))
      return *rubber;
  }
  return None<Rubber::IProcessor>();
}
void Show(const Advice& advice, const CancellationToken& until) {
  if (advice.drag) return Swipe(advice.drag->from, advice.drag->to, until);
  advice.band->animator->goodAttention->Play();
  until.OnCancel([attention = advice.band->animator->goodAttention] { attention->Stop(); });
  if (advice.point) PointAt(*Hands().tinyHand, *advice.point, until);
}

Task<> Lead(Advice advice, CancellationToken t) {
  bool showsPin = static_cast<bool>(advice.point);
  while (advice.drag) {
    CancellationSource shown(t);
    Show(advice, shown.Token());
    co_await WaitUntil([] { return !FindDrag(Board()); }, t);
    advice = Find(Board());
    if (!showsPin) advice.point = {};
  }
  if (advice.band) Show(advice, t);
}

}  // namespace Hints

namespace Game::AsyncLoop {

/// A button that makes a band pulse that can be let go. It glows when the player hesitates.
class OfferHints : public Loop {
 protected:
  virtual bool IsOffered() const { return true; }
  virtual Task<> Offer(CancellationToken t) = 0;
  virtual bool HasAny() const { return Hints::CanHint(Board()); }
  /// A lesson already says what to do.
  bool IsUseful() const { return !Hands().IsTeaching() && HasAny(); }

  Task<> Run(AsyncTokenEXT t) override {
    if (IsLevel(LevelFlags::Tutorial)) co_return;
    _lastChange = Now();
    for (auto& rubber : Board().rubbers)
      for (auto& point : rubber->path->Points()) {
        // Its position doesn't count: pins may move by themselves.
        point->FlagsChanged.Subscribe(t, [this](auto) { _lastChange = Now(); });
        point->Collapsed.Subscribe(t, [this] { _lastChange = Now(), ++_moves; });
      }
    if (IsOffered()) {
      auto& button = Button();
      button.ShowStarted.Subscribe(t, [this] { _lastChange = Now(); });
      button.AdsButton().Offer(placement, t);
      t.OnCancel([] {
        auto& button = Button();
        HideInLoop(button);
        button.GlowAnimator().StopGlowAnimation();
      });
      Offer(t).Forget();
      Glow(t).Forget();
    }
    Beckon(t).Forget();
    co_await WaitForWin(t);
  }

  /// Who hesitates before his first move sees a band that can go, for nothing. After it the button does that; where there is none,
  /// each time.
  Task<> Beckon(CancellationToken t) {
    // Later levels are there to be thought about.
    float delay = Puzzle().info->CurrentLevelNumber <= lastEasyLevel ? easyHintDelay : firstHintDelay;
    bool isOffered = IsOffered();
    auto isOver = [=] { return isOffered && PlayedLevel::Current().HasMoved(); };
    for (;;) {
      co_await WaitUntil([&] { return isOver() || IdleSeconds() > delay; }, t);
      if (isOver()) co_return;
      _lastChange = Now();  // where there is none, he waits for as long again
      int moves = _moves;
      auto advice = co_await FindInView(t);
      if (isOver()) co_return;
      if (!advice.band || _moves != moves) continue;
      advice.point = {};
      CancellationSource shown(t);
      Hints::Lead(advice, shown.Token()).Forget();
      co_await WaitUntil([&] { return isOver() || _moves != moves; }, t);
    }
  }

  /// As long as the player does nothing.
  Task<> Glow(CancellationToken t) {
    for (;;) {
      co_await WaitUntil([this] { return IdleSeconds() > glowDelay && Button().IsVisible(); }, t);
      Button().GlowAnimator().StartGlowAnimation();
      co_await WaitForMove(t);
      Button().GlowAnimator().StopGlowAnimation();
    }
  }

  /// False when there was nothing left to hint at: then the button was away for a while.
  Task<bool> WaitForWish(ClickableView& clicked, CancellationToken t) {
    double next = Now() + checkHintPeriod;
    bool isWished = co_await AsyncWaitForClickUnless(
        clicked,
        [&] {
          if (Now() < next) return false;
          next = Now() + checkHintPeriod;
          return !IsUseful();
        },
        t);
    if (isWished) co_await WaitUntil([] { return !LevelExtensions::IsAnyOnItsWay(Board()); }, t);
    if (isWished && IsUseful()) co_return true;
    HideInLoop(Button());
    co_await ShowWhenUseful(t);
    co_return false;
  }
  /// Not while only zips are left, for instance.
  Task<> ShowWhenUseful(CancellationToken t) {
    while (!IsUseful()) co_await Delay(std::max(checkHintPeriod, 0.02f), t);
    ShowInLoop(Button());
  }

  /// False when the player sees the whole board already.
  static bool LookAtAll() {
    auto& bounds = *CameraRig().bounds;
    if (bounds.zoom == 0 && bounds.scroll == Vector2(0)) return false;
    bounds.zoom = 0, bounds.scroll = Vector2(0);
    bounds.Refresh();
    return true;
  }
  /// Where the player looks. If nothing can be let go there, the view goes back to the whole board first, or to where a long one is
  /// played: else his touch would have done nothing.
  static Task<Hints::Advice> FindInView(CancellationToken t) {
    auto advice = Hints::Find(Board(), &MainCamera());
    if (advice.band || !LookAtAll()) co_return advice;
    do {
      co_await Delay(0.2f, t);
      advice = Hints::Find(Board(), &MainCamera());
    } while (!advice.band && CameraRig().Blender().IsBlending());
    co_return advice;
  }

  /// Until the player lets any band go. Who has paid sees the pin, too.
  Task<> Pulse(const Hints::Advice& advice, CancellationToken t) {
    {
      CancellationSource shown(t);
      Hints::Lead(advice, shown.Token()).Forget();
      HideInLoop(Button());
      co_await WaitForMove(t);
    }
    ShowInLoop(Button());
  }

  void Track(const ToolKit::EventKey& event) const {
    OmbKitWrapper::TrackEvent(event, Puzzle().info->CurrentLevelNumber);
  }
  static HintButton& Button() { return *Hud().HintBtn; }
  static double Now() { return Engine::FrameLoop::Get().Now(); }
  /// Nobody hesitates who is taught, looks round or can't touch the board.
  double IdleSeconds() {
    auto& bounds = *CameraRig().bounds;
    Vector3 view(bounds.scroll, bounds.zoom);
    if (Hands().IsTeaching() || InputBlock::IsAny() || std::exchange(_view, view) != view)
      _lastChange = Now();
    return Now() - _lastChange;
  }
  Task<> WaitForMove(CancellationToken t) const {
    co_await WaitUntil([this, moves = _moves] { return _moves != moves; }, t);
  }

  float checkHintPeriod = 0.2f;  // seconds
  int lastEasyLevel = 10;
  float easyHintDelay = 6, firstHintDelay = 15, glowDelay = 5;
  ToolKit::RewardedKey placement;
  ToolKit::EventKey event, rewardedEvent;  // a free hint, one for a film
  FIELDS(checkHintPeriod, lastEasyLevel, easyHintDelay, firstHintDelay, glowDelay, placement, event,
         rewardedEvent)

 private:
  double _lastChange = 0;  // when anything last happened
  int _moves = 0;
  Vector3 _view{0};
};

/// Only who hesitates sees one.
class FreeHints final : public OfferHints {
  bool IsOffered() const override { return false; }
  Task<> Offer(CancellationToken) override { co_return; }
};
static const NamedComponent<FreeHints> freeHints("Hud.FreeHints");

/// Each costs a film.
class HintsForFilms final : public OfferHints {
  Task<> Offer(CancellationToken t) override {
    co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
    Button().SetHintsCountImmediately(0);
    co_await ShowWhenUseful(t);
    for (;;) {
      if (!co_await WaitForWish(Button().AdsButton(), t)) continue;
      Track(rewardedEvent);
      if (!co_await Button().AdsButton().AsyncWatch(t)) continue;
      Hints::Advice advice;  // he has paid for one
      while (!(advice = co_await Find(t)).band) co_await NextFrame(t);
      co_await Pulse(advice, t);
    }
  }
  bool HasAny() const override {
    return prefersFree ? static_cast<bool>(Ref(Hints::FindFreeRubber(Board(), false))) : OfferHints::HasAny();
  }
  /// A band at the edge will do as well.
  Task<Hints::Advice> Find(CancellationToken t) const {
    co_await WaitUntil([] { return !Hands().IsTeaching(); }, t);
    if (prefersFree) {
      LookAtAll();
      if (Ref free = Hints::FindFreeRubber(Board()); free) co_return Hints::Advice{free, {}};
    } else if (auto seen = co_await FindInView(t); seen.band) {
      co_return seen;
    }
    co_return Hints::Find(Board());
  }

  bool prefersFree = false;  // at all of its pins, wherever it lies: then the player sees all of the board
  FIELDS_OF(OfferHints, prefersFree)
};
static const NamedComponent<HintsForFilms> hintsForFilms("Hud.HintsForFilms");

/// The player has a number of hints, and a film refills them. They are offered when he hesitates.
class StockOfHints final : public OfferHints {
  bool IsOffered() const override {
    return RemoteConfigExtensions::CanDisplay(Config().HintButtonDisplayPeriods,
                                              Puzzle().info->CurrentLevelNumber);
  }

  Task<> Offer(CancellationToken t) override {
    _count = Saver().Deserialize<int>(SaverKeys::PuzzleHintCount, Config().FreeHintsOnStart);
    co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
    co_await WaitUntil([this] { return IdleSeconds() > Config().HintButtonNoActionTime; }, t);
    Button().SetHintsCountImmediately(_count);
    co_await ShowWhenUseful(t);
    for (;;) co_await (_count >= 1 ? SpendOne(t) : FillUp(t));
  }

  Task<> SpendOne(CancellationToken t) {
    if (!co_await WaitForWish(Button().CountButton(), t)) co_return;
    Track(event);
    auto advice = co_await FindInView(t);
    if (!advice.band || Hands().IsTeaching()) co_return;
    SetCount(_count - 1);
    co_await Pulse(advice, t);
  }
  Task<> FillUp(CancellationToken t) {
    if (!co_await WaitForWish(Button().AdsButton(), t)) co_return;
    Track(rewardedEvent);
    if (co_await Button().AdsButton().AsyncWatch(t)) SetCount(Config().HintsPerReward);
  }

  void SetCount(int count) {
    _count = count;
    Saver().Serialize(count, SaverKeys::PuzzleHintCount);
    Saver().Save();
    Button().SetHintsCountImmediately(count);
  }

  int _count = 0;
};
static const NamedComponent<StockOfHints> stockOfHints("Hud.Hints");

}  // namespace Game::AsyncLoop

}  // namespace Vadirivu::VodavaVozazu
