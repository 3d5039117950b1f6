#include "engine/core/at_end.h"
#include "engine/render/particles.h"
#include "engine/tween/tween.h"
#include "puzzle/flow/misses.h"
#include "puzzle/flow/outlook.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "ui/screens/level_screens.h"
#include "ui/splash/splash.h"
#include "ui/views/input_manager.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/counters.h"

// Targets have to be hit by flying bands. Each kind opens the locks of its kind. This is the only way to lose
// a level: a target stands that no band can hit any more.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::HittableTargetsObserver {

using HittableTarget::SkinType;
using Target = HittableTarget::IProcessor;

namespace {

/// Which targets can still be hit: a lock holds its band until a target of its kind is hit, and then that
/// band can fly.
std::set<SkinType> FindReachable() {
  std::set<SkinType> reachable;
  auto opens = [&](int kind) {  // or is just about to
    return reachable.contains(static_cast<SkinType>(kind)) ||
           std::ranges::any_of(Board().hittableTargets, [=](auto& target) {
             return !target->view->IsActive() && target->view->SkinID() == kind;
           });
  };
  auto isHeld = [&](auto* point) {
    auto& pin = LevelExtensions::FindPin(Board(), *point);
    auto& lock = *pin.pinLockTarget->view;
    return Pin::FindConnector(pin, *point).IsHardLocked() && lock.IsActive() && !opens(lock.SkinID());
  };
  for (bool hasGrown = true; hasGrown;) {
    auto known = reachable.size();
    for (auto& band : Board().rubbers) {
      auto points = band->path->ToActivePoints();
      bool canFly = points.size() > 1 && std::ranges::count_if(points, isHeld) <= 1;
      if (canFly || LevelExtensions::IsFlying(*band))
        reachable.insert(band->targetsThatRubberCanHit.begin(), band->targetsThatRubberCanHit.end());
    }
    hasGrown = reachable.size() > known;
  }
  return reachable;
}

}  // namespace

class Processor final : public ScreenLoopProcessorBase<AsyncLoop::IProcessor, HittableTargetsFailScreen> {
  void OnInit() override { _unlockers.emplace(pinTargetUnlocker, Object()); }

  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    HideScreen();
  }
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    if (!Has(GameData::LevelFlags, LevelFlags::HittableTargets)) co_return LoopResult::Success;
    CancellationSource playing(t);
    for (auto& target : Board().hittableTargets)
      target->collider->RubberCollectableCollided.Subscribe(
          playing.Token(), [this, t, &target = *target](auto&...) { OnHit(target, t); });
    for (auto& pin : Board().pins)
      pin->pinLockTarget->input->InputDown.Subscribe(playing.Token(), [&pin = *pin] { ShowKeyOf(pin); });

    _isLost = false;
    bool isDoubtful = true;
    for (auto& band : Board().rubbers) {
      band->provider->Collected.Subscribe(playing.Token(), [&](auto...) { isDoubtful = true; });
      band->animator->pusher->Played.Subscribe(
          t, [this, t, &band = *band](auto&) { DrawWay(band, t).Forget(); });
    }
    Nod(playing.Token()).Forget();
    while (LevelExtensions::HasStandingTargets(Board())) {
      // A frame after the band, as it may hit in the very last moment.
      if (isDoubtful) {
        isDoubtful = LevelExtensions::IsAnyOnItsWay(Board());
        if (auto* missed = FindMissed(!isDoubtful)) {
          playing.Cancel();
          _isLost = true;
          co_await TellLoss(*missed, t);
          Misses::Add();
          Fail();
          co_return LoopResult::Failed;
        }
      }
      co_await NextFrame(t);
    }
    co_await WaitUntil([] { return !LevelExtensions::HasActiveAnimatedRubbers(Board()); }, t);
    Misses::Forget();
    co_return LoopResult::Success;
  }
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    HideScreen();
  }

  /// Of several of a kind one may be lost already, although a band can still hit another one. That shows when all rests.
  static Target* FindMissed(bool isAtRest) {
    auto reachable = FindReachable();
    for (auto& target : Board().hittableTargets)
      if (target->view->IsActive() && !reachable.contains(static_cast<SkinType>(target->view->SkinID())))
        return &*target;
    if (!isAtRest) return nullptr;
    Outlook outlook(Board());
    for (auto& target : Board().hittableTargets)
      if (outlook.IsOutOfReach(*target)) return &*target;
    return nullptr;
  }

  void OnHit(Target& target, CancellationToken token) {
    target.animator->fracturedDestruct->Play();
    target.view->Deactivate();
    target.collider->Deactivate();
    target.input->Deactivate();
    for (auto& pin : Board().pins) {
      auto& lock = *pin->pinLockTarget->view;
      if (lock.IsActive() && lock.SkinID() == target.view->SkinID()) Unlock(pin, target, token).Forget();
    }
  }

  /// A copy of the target flies to the lock, in a curve over the bands, and opens it.
  Task<> Unlock(Ref<Pin::IProcessor> pin, Target& from, CancellationToken token) {
    {
      auto& flying = _unlockers->Pop();
      Engine::AtEnd back([&pool = *_unlockers, copy = Ref<Target>(flying)] {
        copy->view->Deactivate();
        copy->animator->particleTail->Stop();
        if (copy) pool.Push(*copy);
      });
      flying.view->SetSkin(from.view->SkinID());
      flying.SetPosition(from.view->Position());
      flying.view->Activate();
      flying.animator->particleTail->Play();
      pin->pinLockTarget->input->Deactivate();
      auto way = pin->pinLockTarget->view->Position() - flying.Position();
      float seconds = std::sqrt(glm::length(way)) * 0.18f * Random::Get().Float(0.95f, 1.05f);
      auto& root = *flying.root;
      auto flight = Engine::Sequence::New();
      flight.Append(Engine::MoveBy(root, way, seconds).SetEase(Engine::Ease::OutSine));
      flight.Join(Engine::MoveBy(root, {-6, 0, 0}, seconds / 2)
                      .SetEase(Engine::Ease::OutSine)
                      .SetLoops(2, Engine::LoopKind::Yoyo));
      flight.Until(token);
      co_await flight.WaitForEnd(token);
    }
    pin->pinLockTarget->animator->fracturedDestruct->Play();
    pin->pinLockTarget->view->Deactivate();  // or the pin would never again show that something else holds it
    if (!pin->Connectors().empty()) pin->Connectors()[0]->SetHardLocked(false);
  }

  /// Shows what opens the lock that was touched.
  static void ShowKeyOf(const Pin::IProcessor& pin) {
    for (auto& target : Board().hittableTargets)
      if (target->view->SkinID() == pin.pinLockTarget->view->SkinID()) target->animator->idleMove->Play();
  }

  /// All targets nod as the level begins, so that a new kind is noticed. Later one does as soon as a band that has
  /// two pins left points at it: so one sees how to aim before one throws.
  static Task<> Nod(CancellationToken token) {
    auto known = Outlook(Board()).FindAims();
    co_await Delay(2, token);  // the board has come to rest
    for (auto& target : Board().hittableTargets)
      if (target->view->IsActive()) target->animator->idleMove->Play();
    for (;;) {
      co_await Delay(0.1f, token);
      if (LevelExtensions::IsAnyOnItsWay(Board())) continue;
      auto aims = Outlook(Board()).FindAims();
      for (auto& aim : aims)
        if (!std::ranges::count(known, aim)) aim.second->animator->idleMove->Play();
      known = std::move(aims);
    }
  }

  /// A trace follows the ring. It stays for a while if the throw has lost the level, so one sees by how much it
  /// missed.
  Task<> DrawWay(Ref<Rubber::IProcessor> band, CancellationToken token) {
    constexpr float seconds = 0.45f;  // then it has passed whatever it could hit
    Ref ring = *band->Object().All<Rubber::ICollectable>().at(0);
    Ref trace = way.Clone(Object());
    Engine::AtEnd end([trace] {
      if (trace) trace->Object().Destroy();
    });
    trace->SetStartColor(band->view->material->MainColor().Value().WithAlpha(0.35f));
    CancellationSource flight(token);
    Engine::EachFrame(Phase::PostLateUpdate, flight.Token(),
                      [=] { trace->Object().transform.SetPosition(ring->Object().transform.Position()); });
    co_await NextFrame(token);
    trace->Play();
    co_await Delay(seconds, token);
    trace->Stop();
    flight.Cancel();
    if (!_isLost) {
      auto fade = Engine::TweenFrom(1, 0, 0.25f, [=](float alpha) {
        if (trace) trace->SetColorOverLife({{1, 1, 1, alpha}, {1, 1, 1, alpha}});
      });
      co_await fade.Until(token).WaitForEnd(token);
      co_return;
    }
    co_await WaitUntil([=] { return !trace->IsPlaying(); }, token);
  }

  Task<> TellLoss(Target& missed, CancellationToken token) {
    InputBlock block;
    auto& screen = Screen();
    screen.ShowImmediately();
    screen.InputBlocker->SetActive(true);
    for (int i = 0; i < 2 && !SharedData::IsFirstLoop; ++i) {
      missed.animator->idleMove->Play();
      co_await Delay(0.5f, token);
    }
    if (auto* picture = hittableTargetImages.Find(static_cast<SkinType>(missed.view->SkinID())))
      screen.HittableTargetImage->sprite = *picture;
    ShowAll(*screen.BG, *screen.Header, *screen.HittableTargetView);
    // Last, so that no touch meant for the board meets it. As soon as it is seen it works.
    co_await Delay(0.3f, token);
    ShowInLoop(*screen.RestartBtn);
    co_await UIHelper::AsyncWaitForClick(token, *screen.RestartBtn);
    // The next run begins under it, and takes it away.
    co_await ToolKit::AsyncWaitForCompletion(ShowInLoop(*Counters().splashView), token);
  }

  void HideScreen() {
    auto& screen = Screen();
    screen.InputBlocker->SetActive(false);
    HideAllImmediately(*screen.HittableTargetView, *screen.Header, *screen.BG, *screen.RestartBtn, screen);
  }

  Template<Target> pinTargetUnlocker;
  ListedDictionary<SkinType, Engine::Sprite> hittableTargetImages;
  Template<Engine::ParticleSystem> way;
  FIELDS(pinTargetUnlocker, hittableTargetImages, way)

  std::optional<ProcessorBehaviourPool<Target>> _unlockers;
  bool _isLost = false;
};

static const NamedComponent<Processor> loop("Puzzle.ObserveTargets");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::HittableTargetsObserver
