#include "engine/platform/screen.h"
#include "puzzle/hud/hud.h"
#include "services/sound/haptics.h"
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
    t.OnCancel([&announcer] { HideInLoop(announcer); });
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
  float fontSize = 82;    // it lies on bands that are pressed next
  FIELDS(border, highest, fontSize)

  double _next = 0;  // when there may be another one
};
static const NamedComponent<Praise> praise("Hud.Praise");

/// Paper and a word when a level is won, but not when a band went astray. The word is left to the band challenge, where that follows,
/// or tells what still lies there.
class Celebrate final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto now = [] { return Engine::FrameLoop::Get().Now(); };
    double end = now() + duration;
    if (MayMiss() || FindLeft()) co_await WaitForLastBand(t);
    if (CurrentLosses().lost > 0) co_return;
    auto& paper = *Hud().explosionConfetti;
    paper.Play();
    t.OnCancel([&paper] { paper.Stop(); });
    Sound::PlaySound(SoundType::Congrats);
    Haptics::Play(HapticType::Success);
    if (auto left = FindLeft()) {
      TellLeft(*left, t);
    } else if (hasWord && !IsVisitNext()) {
      // Never two words.
      HideAll(*Hud().TextAnnouncer, *Hud().DoubleAnnouncer, *Hud().CorrectGateAnnouncer);
      ShowUntil(*Hud().levelCompleteText, t);
      Hud().levelCompleteText->ShowInSpawnPoint();
    }
    constexpr float leaving = 0.15f;  // then the next screen opens from where the word was
    co_await Delay(std::max(static_cast<float>(end - now()), readTime) - leaving, t);
    HideInLoop(*Hud().levelCompleteText);
    co_await Delay(leaving, t);
  }

  /// A key or a part of a picture that no ring has taken.
  static Ref<Collectable::IProcessor> FindLeft() {
    for (auto& thing : Board().collectables)
      if (!thing->IsCollected() &&
          (thing->Type() == CollectableType::Key || thing->Type() == CollectableType::Jigsaw))
        return thing;
    return {};
  }
  void TellLeft(Collectable::IProcessor& thing, const CancellationToken& t) {
    Engine::PunchScale(thing.Object().transform, Vector3(0.5f), 1, 3);
    auto& word = leftWord.Clone(*Hud().FlyingJigs);
    t.OnCancel([word = Ref(word)] {
      if (word) word->Object().Destroy();
    });
    word.SetWord("missed");
    auto place = MainCamera().WorldToViewportPoint(thing.Position());
    place.x = std::clamp(place.x, 0.31f, 0.69f);
    place.y += place.y < 0.7f ? 0.08f : -0.08f;
    Vector2 at{0};
    auto& root = Hud().FlyingJigs->Get<Engine::Rectangle>();
    UIMain::Get().Canvas().ToLocal(root, Vector2(place) * Engine::Screen::Get().Size(), at);
    word.Rect().SetAnchoredPosition(at);
    word.Object().transform.SetLocalScale(0);
    Engine::ScaleTo(word.Object().transform, 1, 0.3f).SetEase(Engine::Ease::OutBack);
  }

  static bool IsVisitNext() {
    auto& info = *Puzzle().info;
    auto& periods = RemoteConfig::GetConfig<LevelConfig>().RubberChallengeShowPeriods;
    return RemoteConfigExtensions::CanDisplay(periods, info.CurrentLevelNumber) &&
           !IsLevel(LevelFlags::NeonRubbers) && info.IsFirstTimeLevelPass() && !info.IsChallengeOpened();
  }

  float duration = 1, readTime = 0.8f;
  bool hasWord = true;  // else it is only paper, on each level
  Template<AnnouncerText> leftWord;
  FIELDS(duration, readTime, hasWord, leftWord)
};
static const NamedComponent<Celebrate> celebrate("Hud.Celebrate");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
