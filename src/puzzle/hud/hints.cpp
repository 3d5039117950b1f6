#include "puzzle/hud/hints.h"

#include "engine/core/at_end.h"
#include "puzzle/hud/hud.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "ui/views/input_manager.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::VodavaVozazu {

namespace Hints {

bool CanHint(const Rubber::IProcessor& rubber, const Rubber::Point::IProcessor& point) {
  Rubber::Physics::IntersectData caught;
  Ref connector = point.Object().Nearest<Pin::Connector::IProcessor>();
  return point.IsActive() && point.GetFlags() == Rubber::Point::Flags::None && !connector->IsHardLocked() &&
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
  return &FindAnyRubber(level) != &None<Rubber::IProcessor>();
}
Rubber::IProcessor& FindAnyRubber(const Level::IProcessor& level) {
  for (auto& rubber : level.rubbers)
    if (CanHint(*rubber)) return *rubber;
  return None<Rubber::IProcessor>();
}
Rubber::IProcessor& FindFreeRubber(const Level::IProcessor& level) {
  for (auto& rubber : level.rubbers) {
    auto points = rubber->path->ToActivePoints();
    if (points.size() > 1 &&
        std::ranges::all_of(points, [&](auto* point) { return CanHint(*rubber, *point); }))
      return *rubber;
  }
  return None<Rubber::IProcessor>();
}
Rubber::IProcessor& FindRubber(const Level::IProcessor& level, const IMainCamera& camera) {
  for (auto& rubber : level.rubbers)
    if (IsInsideCamera(*rubber, camera) && CanHint(*rubber)) return *rubber;
  return None<Rubber::IProcessor>();
}

}  // namespace Hints

namespace Game::AsyncLoop {

/// A button that makes a band pulse that can be let go. It glows when the player hesitates.
class OfferHints : public Loop {
 protected:
  virtual bool IsOffered() const { return true; }
  virtual Task<> Offer(CancellationToken t) = 0;

  Task<> Run(AsyncTokenEXT t) override {
    if (IsLevel(LevelFlags::Tutorial) || !IsOffered()) co_return;
    _lastChange.reset();
    _lastShown.reset();
    auto& button = Button();
    button.ShowStarted.Subscribe(t, [this] { _lastShown = Now(); });
    button.AdsButton().Offer(placement, t);
    t.OnCancel([] {
      auto& button = Button();
      HideInLoop(button);
      button.GlowAnimator().StopGlowAnimation();
    });
    for (auto& rubber : Board().rubbers)
      for (auto& point : rubber->path->Points()) {
        // Its position doesn't count: pins may move by themselves.
        point->FlagsChanged.Subscribe(t, [this](auto) { _lastChange = Now(); });
        point->Collapsed.Subscribe(t, [this] { _lastChange = Now(), _isPulsing = _isGlowing = false; });
      }
    Offer(t).Forget();
    Glow(t).Forget();
    Beckon(t).Forget();
    co_await WaitForWin(t);
  }

  /// The button comes after the first move. Who hesitates before it sees a band that can go, for nothing.
  Task<> Beckon(CancellationToken t) {
    auto hasMoved = [] { return PlayedLevel::Current().HasMoved(); };
    double end = Now() + firstHintDelay;
    co_await WaitUntil([&] { return hasMoved() || Now() > end; }, t);
    auto& hands = UIMain::Get().GetWindow<TutorialHands>();
    Ref rubber = Hints::FindRubber(Board(), MainCamera());
    if (hasMoved() || hands.tinyHand->IsVisible() || hands.zoomHand->IsVisible() || !rubber) co_return;
    rubber->animator->goodAttention->Play();
    Engine::AtEnd stop([attention = rubber->animator->goodAttention] { attention->Stop(); });
    co_await WaitUntil(hasMoved, t);
  }

  /// As long as the player does nothing.
  Task<> Glow(CancellationToken t) {
    for (;;) {
      co_await WaitUntil(
          [this] {
            return _lastShown && _lastChange && Now() - std::max(*_lastShown, *_lastChange) > glowDelay;
          },
          t);
      _isGlowing = true;
      Button().GlowAnimator().StartGlowAnimation();
      co_await WaitUntil([this] { return !_isGlowing; }, t);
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
          return !Hints::CanHint(Board());
        },
        t);
    if (isWished && Hints::CanHint(Board())) co_return true;
    HideInLoop(Button());
    while (!Hints::CanHint(Board())) co_await Delay(std::max(checkHintPeriod, 0.02f), t);
    ShowInLoop(Button());
    co_return false;
  }

  /// Until the player lets any band go.
  Task<> Pulse(Rubber::IProcessor& rubber, CancellationToken t) {
    {
      rubber.animator->goodAttention->Play();
      Engine::AtEnd stop([attention = rubber.animator->goodAttention] { attention->Stop(); });
      _isPulsing = true;
      HideInLoop(Button());
      co_await WaitUntil([this] { return !_isPulsing; }, t);
    }
    ShowInLoop(Button());
  }

  void Track(const ToolKit::EventKey& event) const {
    OmbKitWrapper::TrackEvent(event, Puzzle().info->CurrentLevelNumber);
  }
  static HintButton& Button() { return *Hud().HintBtn; }
  static double Now() { return Engine::FrameLoop::Get().Now(); }
  /// Nobody hesitates who can't touch the board.
  double IdleSeconds() {
    if (_lastChange && InputBlock::IsAny()) _lastChange = Now();
    return _lastChange ? Now() - *_lastChange : -1;
  }

  float checkHintPeriod = 0.2f;  // seconds
  float firstHintDelay = 6, glowDelay = 5;
  ToolKit::RewardedKey placement;
  ToolKit::EventKey event, rewardedEvent;  // a free hint, one for a film
  FIELDS(checkHintPeriod, firstHintDelay, glowDelay, placement, event, rewardedEvent)

 private:
  std::optional<double> _lastChange, _lastShown;  // of any point; of the button
  bool _isPulsing = false, _isGlowing = false;
};

/// Each costs a film.
class HintsForFilms final : public OfferHints {
  Task<> Offer(CancellationToken t) override {
    co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
    Button().SetHintsCountImmediately(0);
    ShowInLoop(Button());
    for (;;) {
      if (!co_await WaitForWish(Button().AdsButton(), t)) continue;
      Track(rewardedEvent);
      if (!co_await Button().AdsButton().AsyncWatch(t)) continue;
      if (Ref rubber = Find(); rubber) co_await Pulse(*rubber, t);
    }
  }
  /// He has paid, so a band at the edge will do as well.
  Rubber::IProcessor& Find() const {
    if (prefersFree) {
      auto& bounds = *CameraRig().bounds;
      bounds.zoom = 0, bounds.scroll = Vector2(0);
      bounds.Refresh();
    }
    Ref rubber = prefersFree ? Hints::FindFreeRubber(Board()) : Hints::FindRubber(Board(), MainCamera());
    return rubber ? *rubber : Hints::FindAnyRubber(Board());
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
    ShowInLoop(Button());
    for (;;) co_await (_count >= 1 ? SpendOne(t) : FillUp(t));
  }

  Task<> SpendOne(CancellationToken t) {
    if (!co_await WaitForWish(Button().CountButton(), t)) co_return;
    Track(event);
    Ref rubber = Hints::FindRubber(Board(), MainCamera());
    if (!rubber) co_return;
    SetCount(_count - 1);
    co_await Pulse(*rubber, t);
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
