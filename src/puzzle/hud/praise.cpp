#include "puzzle/hud/hud.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

using namespace Tornquil::RemoteConfig;

/// Where bands can go astray. Other words tell there how well the player has aimed.
static bool MayMiss() {
  return IsLevel(LevelFlags::BlackHoles) || IsLevel(LevelFlags::ColorZones) || IsLevel(LevelFlags::Gates);
}

/// A word beside each band that flies off, but never two at once. A band that has something to hit is praised
/// when it hits.
class Praise final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& announcer = *Hud().TextAnnouncer;
    announcer.ShowImmediatelySafe();
    CancellationToken(t).OnCancel([&announcer] { HideInLoop(announcer); });
    for (auto& rubber : Board().rubbers)
      rubber->animator->pusher->Played.Subscribe(t, [this, rubber](auto&) {
        if (!MayHit(*rubber)) Cheer(rubber->view->material->Root().Position());
      });
    for (auto& target : Board().hittableTargets)
      target->collider->RubberCollectableCollided.Subscribe(
          t, [this, target](auto&...) { Cheer(target->Position()); });
    co_await WaitForLastBand(t);
  }

  static bool MayHit(const Rubber::IProcessor& rubber) {
    auto& aims = rubber.targetsThatRubberCanHit;
    return std::ranges::any_of(Board().hittableTargets, [&](auto& target) {
      return target->view->IsActive() &&
             std::ranges::count(aims, static_cast<HittableTarget::SkinType>(target->view->SkinID())) > 0;
    });
  }

  void Cheer(const Vector3& where) {
    const Models::Announcer& config = Config().PuzzleRubberCollapseAnnouncer;
    double now = Engine::FrameLoop::Get().UnscaledNow();
    bool isLucky = Random::Get().Float(0, 1) <= config.showChance;
    bool isLast = PlayedLevel::Current().IsSolved();  // that one has a word of its own
    if (!isLucky || now <= _next || MayMiss() || isLast) return;
    _next = now + config.cooldown;
    auto place = MainCamera().WorldToViewportPoint(where);
    place.x = std::clamp(place.x, border, 1 - border);
    place.y = std::min(place.y, highest);
    Hud().TextAnnouncer->Show(Vector2(ViewportToWidthScreenPos(place, Hud().Rect->Width())), fontSize);
  }

  float border = 0.27f;   // of the screen's width, free on either side
  float highest = 0.78f;  // of its height: from there the word rises up to the rank, not over it
  float fontSize = 110;
  FIELDS(border, highest, fontSize)

  double _next = 0;  // when there may be another one
};
static const NamedComponent<Praise> praise("Hud.Praise");

/// Paper and a word when a level is won, but not when a band went astray. The word is left to the band challenge, where that follows.
class Celebrate final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (MayMiss()) co_await WaitForLastBand(t);
    if (CurrentAim().lost > 0) co_return;
    auto& paper = *Hud().explosionConfetti;
    paper.Play();
    CancellationToken(t).OnCancel([&paper] { paper.Stop(); });
    Sound::PlaySound(SoundType::Congrats);
    if (hasWord && !IsVisitNext()) {
      // Never two words.
      HideAll(*Hud().TextAnnouncer, *Hud().DoubleAnnouncer, *Hud().CorrectGateAnnouncer);
      ShowUntil(*Hud().levelCompleteText, t);
      Hud().levelCompleteText->ShowInSpawnPoint();
    }
    co_await Delay(duration, t);
  }

  static bool IsVisitNext() {
    auto& info = *Puzzle().info;
    auto& periods = RemoteConfig::GetConfig<LevelConfig>().RubberChallengeShowPeriods;
    return RemoteConfigExtensions::CanDisplay(periods, info.CurrentLevelNumber) &&
           !IsLevel(LevelFlags::NeonRubbers) && info.IsFirstTimeLevelPass() && !info.IsChallengeOpened();
  }

  float duration = 1;
  bool hasWord = true;  // else it is only paper, on each level
  FIELDS(duration, hasWord)
};
static const NamedComponent<Celebrate> celebrate("Hud.Celebrate");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
