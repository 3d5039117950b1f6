/*
 * Helps the player along in the shop with a hand, a pointing arrow, notes on the floor, a trail of
 * arrows and shaking counters, and keeps the clock for films. The controllers don't call each
 * other; they meet in what Shop() holds. After OnInit they run by ticks or as a task tied to their
 * Token. Mostly they work out what to show from the shop's present state, and a few events add to
 * that. Where a State is saved, OnInit loads it before anything reads it.
 */
#include "idle/shop.h"
#include "services/progress/info.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/saving/state_save_loader.h"
#include "ui/widgets/counters.h"

// Help for the first visits, and the clock.

namespace Vadirivu::Idler {

/// A hand shows how to walk, until he has gone some steps. Who has been here twice knows it, and sees it only if he stands still: he may
/// have forgotten it since.
class TutorialJoystick final : public Controller {
  void OnInit() override {
    _start = Shop().player->Place();
    RunTick();
  }
  void OnTick(float deltaTime) override {
    if (glm::distance(Shop().player->Place(), _start) > 1) {
      StopTick();
      return Hide();
    }
    // Nothing sets this back, so it also grows while he takes small steps near his start. By
    // default the hand comes after 6 seconds from the third visit on, and in the first tick before
    // that.
    _stood += deltaTime;
    if (Shop().info->LoadsCount() <= 2 || _stood > patience) Shop().screen->tutorialJoystick->SetActive(true);
  }
  void OnDispose() override { Hide(); }
  void Hide() { Shop().screen->tutorialJoystick->SetActive(false); }

  float patience = 6;  // seconds
  FIELDS(patience)
  Vector2 _start{0};
  float _stood = 0;
};
static const NamedComponent<TutorialJoystick> tutorialJoystick("Idle.TutorialJoystick");

/// Leads through the first goods that are bought, carried and put on a shelf. Later it comes back to who stands about while there is
/// something to do.
class TutorialArrow final : public Controller {
  struct State final : ToolKit::StateBase {
    bool isTutorialComplete = false;
    int Version() const override { return 0; }
    void OnReset() override { isTutorialComplete = false; }
    STATE_FIELDS(isTutorialComplete)
  };
  void OnInit() override {
    _saved.LoadState();
    Shop().arrow = arrow.Clone(Shop().Object());
    Shop().arrow->SetActive(false);
    Guide(Token()).Forget();
  }
  // After the lessons this goes round until it is cancelled: wait until he has stood about long
  // enough, point at one task until it is done or another comes first, then count the patience
  // afresh.
  Task<> Guide(CancellationToken token) {
    if (!_saved.State.isTutorialComplete) co_await Lead(token);
    auto now = [] { return Engine::FrameLoop::Get().Now(); };
    for (;;) {
      auto place = Shop().player->Place();
      double since = now();
      std::optional<Area> next;
      co_await WaitUntil(
          [&] {
            // A step longer than 0.1 moves the point that is compared and restarts the time. An
            // open offer counts as a step, so reading it isn't taken for idling.
            if (glm::distance(place, Shop().player->Place()) > 0.1f || Shop().screen->IsOffering())
              place = Shop().player->Place(), since = now();
            // The order matters: the buildings are searched only when the patience is used up, and
            // the wait ends only with next filled, so it can be dereferenced below.
            return now() > since + patience && (next = FindTask());
          },
          token);
      co_await PointAt(
          *next,
          [&] {
            auto task = FindTask();
            return !task || task->middle != next->middle;
          },
          token);
    }
  }
  /// Where the player is needed most.
  std::optional<Area> FindTask() const {
    using enum BuildingType;
    // The checks run by urgency and the first that fits wins: the register, goods in his hands, a
    // building he can afford, an empty shelf.
    auto& counter = Shop().Find(CashRegister, ProductType::Money);
    if (!counter.IsUnlocked()) return {};
    auto hasStaff = [this](auto isMeant) {
      return std::ranges::any_of(Shop().people, [&](auto& person) { return isMeant(person->type); });
    };
    if (!counter.HolderOf(ProductHolderID::Money).IsEmpty() ||
        (IsAnybodyInLine() && !hasStaff([](auto type) { return type == CharacterType::Cashier; })))
      return counter.FirstZone();
    // Goes by item first, then by building, so the first item that has room somewhere decides.
    // Goods whose takers are all full fall through to the next checks.
    for (auto* item : Shop().player->stack->All())
      for (auto& building : Shop().buildings) {
        if (!building->IsUnlocked()) continue;
        if (building->type == Shelf && building->gives == item->type &&
            !building->HolderOf(ProductHolderID::Main).IsFull())
          return building->Zone(ColliderID::Main);
        if (building->type == Factory && building->needs == item->type &&
            !building->HolderOf(ProductHolderID::Input).IsFull())
          return building->Zone(ColliderID::Input);
      }
    // Points only to what he can pay off completely: with a price of 50 and 20 paid, 30 in the
    // purse are enough and 29 are not.
    for (auto& building : Shop().buildings)
      if (building->type != None && building->State() == BuildingState::Locked &&
          Purse::Get(PurseOf(building->Currency())) >= building->Price() - building->Paid())
        return building->FirstZone();
    if (!Shop().player->stack->IsEmpty() || hasStaff(IsWorker)) return {};
    for (auto& shelf : Shop().buildings) {
      if (shelf->type != Shelf || !shelf->IsUnlocked() || !shelf->HolderOf(ProductHolderID::Main).IsEmpty())
        continue;
      // Spawners keep their goods in Main, factories the finished ones in Output. An empty source
      // is passed over, or he would walk there in vain.
      for (auto& source : Shop().buildings) {
        if (!source->IsUnlocked() || source->gives != shelf->gives) continue;
        if (source->type == Spawner && !source->HolderOf(ProductHolderID::Main).IsEmpty())
          return source->Zone(ColliderID::Main);
        if (source->type == Factory && !source->HolderOf(ProductHolderID::Output).IsEmpty())
          return source->Zone(ColliderID::Output);
      }
    }
    return {};
  }

  // A step whose condition already holds ends at once, so a player who left halfway goes on where
  // he stopped, without a record of the single steps.
  Task<> Lead(CancellationToken token) {
    auto &spawner = Shop().Find(BuildingType::Spawner, ProductType::YellowRubber),
         &shelf = Shop().Find(BuildingType::Shelf, ProductType::YellowRubber),
         &counter = Shop().Find(BuildingType::CashRegister, ProductType::Money);
    auto& stack = *Shop().player->stack;
    auto& tray = shelf.HolderOf(ProductHolderID::Main);
    for (auto* building : {&spawner, &counter, &shelf})
      co_await PointAt(*building, [=] { return building->IsUnlocked(); }, token);
    // Goods on the shelf count as well: if he has already put everything there, his hands are
    // empty again.
    co_await PointAt(spawner, [&] { return !stack.IsEmpty() || !tray.IsEmpty(); }, token);
    co_await PointAt(shelf, [&] { return !tray.IsEmpty(); }, token);
    // Saved before the part at the register, which depends on a customer coming. Whoever leaves
    // during that wait isn't led again; FindTask can still point to the register later.
    _saved.State.isTutorialComplete = true;
    _saved.SaveState();
    // What he gets for it: somebody has to stand at the register, and to fetch the money.
    auto& notes = counter.HolderOf(ProductHolderID::Money);
    co_await WaitUntil([&] { return IsAnybodyInLine(); }, token);
    co_await PointAt(counter, [&] { return !notes.IsEmpty(); }, token);
    co_await PointAt(counter, [&] { return notes.IsEmpty(); }, token);
  }
  bool IsAnybodyInLine() const {
    return std::ranges::any_of(Shop().people, [](auto& person) {
      return person->type == CharacterType::Customer && !person->box && person->board->IsIconOnly() &&
             !person->IsMovingOrRotate();
    });
  }

  Task<> PointAt(Building& building, std::function<bool()> isDone, CancellationToken token) {
    return PointAt(building.FirstZone(), std::move(isDone), std::move(token));
  }
  /// An arrow that bobs over the place where he should stand.
  Task<> PointAt(Area zone, std::function<bool()> isDone, CancellationToken token) {
    while (!isDone()) {
      Shop().arrow->SetActive(!zone.Meets(Shop().player->Place(), Ways::radius));  // not on his head
      // The height swings between 0.2 and 0.6. With the absolute sine one hop takes pi / 4, about
      // 0.8 seconds.
      auto time = static_cast<float>(Engine::FrameLoop::Get().Now());
      Shop().arrow->transform.SetLocalPosition(
          {zone.middle.x, 0.2f + std::abs(std::sin(time * 4)) * 0.4f, zone.middle.y});
      co_await NextFrame(token);
    }
    Shop().arrow->SetActive(false);
  }

  Template<> arrow;
  float patience = 12;  // seconds without a step
  FIELDS(arrow, patience)
  Shared::Saver::StateSaveLoader<State> _saved{SaverKeys::IdlerTutorialArrowState};
};
static const NamedComponent<TutorialArrow> tutorialArrow("Idle.TutorialArrow");

/// The first dollars lie on the floor.
class MoneyPickups final : public Controller {
  struct State final : ToolKit::StateBase {
    int moneyBonusOnYellowSpawnerUnlock = 0;
    int Version() const override { return 0; }
    void OnReset() override { moneyBonusOnYellowSpawnerUnlock = -1; }  // not known
    STATE_FIELDS(moneyBonusOnYellowSpawnerUnlock)
  };
  void OnInit() override {
    _saved.LoadState();
    // There is no other money at first: without a sound record, all of it lies there again.
    int& rest = _saved.State.moneyBonusOnYellowSpawnerUnlock;
    // Zero is a sound value and means that all was collected. With a reward of 20, a saved 7
    // stays, while -1 or 25 become 20.
    if (rest < 0 || rest > moneyRewardOnYellowSpawnerUnlock) rest = moneyRewardOnYellowSpawnerUnlock;
    Lay(Token()).Forget();
  }
  Task<> Lay(CancellationToken token) {
    auto& spawner = Shop().Find(BuildingType::Spawner, ProductType::YellowRubber);
    co_await WaitUntil([&] { return spawner.IsUnlocked(); }, token);
    // A copy, since laying a note doesn't use it up; Wait lowers the saved number when one is
    // taken. With 3 left, the first 3 points get one, wherever the earlier ones lay.
    int rest = _saved.State.moneyBonusOnYellowSpawnerUnlock;
    for (auto& place : Shop().Points("TutorialMoneyPointsPointsRoot1"))
      if (rest-- > 0) Wait(place, token).Forget();
  }
  Task<> Wait(Vector2 place, CancellationToken token) {
    auto& note = Shop().items->Create(ProductType::Money, Shop().ToWorld(place, 0.15f));
    auto& transform = note.object.transform;
    transform.SetLocalScale(0);
    Engine::ScaleTo(transform, 1.6f, 0.3f).SetEase(Engine::Ease::OutBack);
    auto turning =
        Engine::LocalRotateBy(transform, {0, 360, 0}, 3).SetEase(Engine::Ease::Linear).SetLoops(-1);
    auto& player = *Shop().player;
    co_await WaitUntil([&] { return glm::distance(player.Place(), place) < 0.5f + Ways::radius; }, token);
    turning.Kill();
    // The count and the purse change before the flight, with no wait between them, so leaving
    // while the note is in the air neither loses the dollar nor pays it twice.
    --_saved.State.moneyBonusOnYellowSpawnerUnlock;
    _saved.WriteState();
    Purse::Book(Currency::Dollars, 1);
    Shop().SaveSoon();
    Purse::Flying flying(Currency::Dollars, 1);
    co_await Shop().items->FlyAway(note, *player.hold, MoveType::MoneyCashRegisterPlayer, token);
    Haptics::Play(HapticType::MediumImpact);
    Sound::PlaySound(SoundType::IdlerDollarsCollect);
  }
  int moneyRewardOnYellowSpawnerUnlock = 0;
  FIELDS(moneyRewardOnYellowSpawnerUnlock)
  Shared::Saver::StateSaveLoader<State> _saved{SaverKeys::IdlerTutorialMoneyState};
};
static const NamedComponent<MoneyPickups> moneyPickups("Idle.MoneyPickups");

/// Arrows on the floor run to the next machine that he has hammers for.
class TargetPath final : public Controller {
  void OnInit() override {
    for (auto type : {ProductType::RedRubber, ProductType::GreenRubber, ProductType::BlueRubber})
      _spawners.push_back(Shop().Find(BuildingType::Spawner, type));
    RunTick(Phase::LateUpdate);
  }
  void OnTick(float) override {
    const Building* target = nullptr;
    // One hammer is enough for a trail, even if the price is higher. Without a target the way is
    // zero, so is the count, and the loop leaves before it divides by the length.
    if (Purse::Get(Currency::Hammers) > 0)
      for (auto& spawner : _spawners)
        if (!target && spawner->State() == BuildingState::Locked) target = &*spawner;
    auto from = Shop().player->Place(), way = target ? target->FirstZone().middle - from : Vector2(0);
    float length = glm::length(way);
    constexpr float gap = 0.95f, before = 0.6f, behind = 0.8f;  // free before him, and before the ring
    // As many as fit: a length of 5 leaves 3.6, which makes 3 arrows, and below 2.35 there is
    // none. The max keeps negative numbers out of the unsigned type.
    auto count = static_cast<std::size_t>(std::max(length - before - behind, 0.f) / gap);
    while (_arrows.size() < count) _arrows.push_back(arrow.Clone(Shop().Object()));
    // Runs from 0 to 1 in 0.625 seconds. When it jumps back, each arrow stands where the next one
    // was, so the stream looks unbroken.
    auto run = static_cast<float>(std::fmod(Engine::FrameLoop::Get().Now() * 1.6, 1));
    for (std::size_t i = 0; i < _arrows.size(); ++i) {
      auto& arrow = *_arrows[i];
      arrow.SetActive(i < count);
      if (i >= count) continue;
      // Steps run from 0 to count, and the size depends on the nearer end: 0.5 at step 0.25, full
      // from step 0.5 until half a step before the end.
      float step = static_cast<float>(i) + run, along = before + step * gap;
      auto place = from + way * (along / length);
      arrow.transform.SetLocalPosition({place.x, 0.03f, place.y});
      arrow.transform.SetLocalEuler({0, glm::degrees(std::atan2(way.x, way.y)), 0});
      // They grow out of the floor at one end, and go back into it at the other.
      arrow.transform.SetLocalScale(
          std::clamp(std::min(step, static_cast<float>(count) - step) * 2, 0.f, 1.f));
    }
  }
  Template<> arrow;
  FIELDS(arrow)
  std::vector<Ref<SceneObject>> _arrows;
  std::vector<Ref<Building>> _spawners;
};
static const NamedComponent<TargetPath> targetPath("Idle.TargetPath");

/// The next level after which something can be burst, which pays hammers. 0 is none in sight.
static int NextLevelWithHammers() {
  using namespace Tornquil::RemoteConfig;
  auto& periods = RemoteConfig::GetConfig<LevelConfig>().RubberChallengeShowPeriods;
  // Begins with the last unlocked level itself and gives up after 200, so the search ends even if
  // no period ever fits.
  int first = PlayerProgress().LastUnlockedLevelNumber;
  for (int level = first; level < first + 200; ++level)
    if (RemoteConfigExtensions::CanDisplay(periods, level)) return level;
  return 0;
}

/// While the player stands at something that he can't pay at all, the counter and the sign shake. Where hammers
/// come from is told, as they can't be had in the shop; also when something comes that costs some.
class CountersShake final : public Controller {
  void OnInit() override {
    for (auto& building : Shop().buildings)
      building->Shown.Subscribe(Token(), [this, building] {
        // Set here and counted down in OnTick, so the hint stays about 5 seconds wherever he
        // stands.
        constexpr float readable = 5;
        if (building->type != BuildingType::None && building->Currency() == CurrencyType::Hammer &&
            Purse::Get(Currency::Hammers) < 1)
          _news = readable;
      });
    RunTick();
  }
  void OnTick(float deltaTime) override {
    auto place = Shop().player->Place();
    CurrencyType lacks = CurrencyType::None;
    Ref<Building> wanted;
    // A single coin in the purse is enough not to count as lacking. A building that is paid in
    // full but still locked is left out. If several match, the last one wins.
    for (auto& building : Shop().buildings)
      if (building->type != BuildingType::None && building->State() == BuildingState::Locked &&
          building->FirstZone().Meets(place, Ways::radius) && Purse::Get(PurseOf(building->Currency())) < 1 &&
          building->Paid() < building->Price()) {
        lacks = building->Currency();
        wanted = building;
      }
    // Back to 0 as soon as nothing is lacking. So whenever it reaches 1, wanted is set, which the
    // code after the return relies on.
    _time = lacks == CurrencyType::None ? 0 : _time + deltaTime;
    _news -= deltaTime;
    // Stands before the return, or the hint would stay up after he walks away.
    TellOfHammers(_news > 0 || (_time >= 1 && lacks == CurrencyType::Hammer));
    if (_time < 1) return;
    auto& hud = Counters();
    auto& counter =
        lacks == CurrencyType::Dollar ? *hud.dollarsCounterContainer : *hud.hammersCounterContainer;
    if (counter.ShakeAnimator().IsPlaying()) return;
    counter.ShakeAnimator().Play();
    Engine::KillTweens(wanted->Sign(), true);
    Engine::PunchRotation(wanted->Sign(), {0, 0, 5}, 0.5f, 6);
  }
  // Called in every tick, but changes something only if the wish differs from what is visible.
  // Without a suitable level the hint stays hidden.
  void TellOfHammers(bool isTold) {
    auto& hint = *Shop().screen->hammersHint;
    if (isTold == hint.IsVisible()) return;
    int level = isTold ? NextLevelWithHammers() : 0;
    if (level == 0) {
      if (hint.IsVisible()) hint.Hide();
      return;
    }
    Shop().screen->hammersHintText->text = OmbKitWrapper::GetLocalizedString("idle_hammers", level);
    hint.Show();
  }
  void OnDispose() override { Shop().screen->hammersHint->HideImmediatelySafe(); }
  float _time = 0, _news = 0;
};
static const NamedComponent<CountersShake> countersShake("Idle.CountersShake");

/// Films come at fixed intervals here, but the clock runs slower while the player steers. The last seconds are
/// shown, if there is one.
class InterstitialTimer final : public Controller {
  struct State final : ToolKit::StateBase {
    float SecondsToInterstitialShow = 0;
    int Version() const override { return 0; }
    void OnReset() override { SecondsToInterstitialShow = -1; }  // not known
    STATE_FIELDS(SecondsToInterstitialShow)
  };
  void OnInit() override {
    _saved.LoadState();
    float saved = _saved.State.SecondsToInterstitialShow;
    // A short rest is raised, so that no film comes right after entering: by default 12 seconds
    // become 30, while 100 stay 100.
    _left =
        saved < 0 ? interstitialCooldownSeconds : std::max(saved, minSecondsToInterstitialShowOnLoadIdler);
    _delay = Shop().info->IsIdlerLoadFirstTime() ? timerDelayOnFirstIdlerEnter : 0;
    OmbKitWrapper::RewardAdsShown.Subscribe(Token(), [this] { _left = interstitialCooldownSeconds; });
    RunTick();
  }
  void OnTick(float deltaTime) override {
    // The delay is lowered before the offer is asked about, so it also passes during an offer,
    // while the countdown stands still.
    if ((_delay -= deltaTime) > 0 || Shop().screen->IsOffering()) return;
    // Once the rest is on show it runs at full speed even if he steers. With the joystick held all
    // along, 180 seconds take 350 to come down to 5, and then 5 more.
    bool isSeen = _left < uiTimerShowTime;
    _left -= deltaTime * (!isSeen && Shop().screen->joystick->IsHeld() ? timerSlowdownOnActivePlayer : 1);
    auto& timer = *Shop().screen->interstitialTimer;
    bool isPromised = isSeen && OmbKit::Get().isInterstitialAvailable(interstitialKey);
    isPromised ? timer.ShowImmediately() : timer.HideImmediately();
    if (isSeen) timer.SetProgress(std::max(_left, 0.f), uiTimerShowTime);
    if (_left <= 0) {
      // Set back before the film starts, so that the next tick doesn't start another.
      _left = interstitialCooldownSeconds;
      ShowFilm(Token()).Forget();
    }
    _saved.State.SecondsToInterstitialShow = _left;
    _saved.WriteState();
  }
  /// Whoever still holds the joystick doesn't walk on behind it.
  Task<> ShowFilm(CancellationToken token) {
    ++Shop().freezes;
    co_await OmbKitWrapper::AsyncShowInterstitial(interstitialKey, token);
    --Shop().freezes;
  }
  void OnDispose() override { Shop().screen->interstitialTimer->HideImmediately(); }

  float interstitialCooldownSeconds = 180, timerDelayOnFirstIdlerEnter = 60,
        timerSlowdownOnActivePlayer = 0.5f, uiTimerShowTime = 5, minSecondsToInterstitialShowOnLoadIdler = 30;
  ToolKit::InterstitialKey interstitialKey;
  FIELDS(interstitialCooldownSeconds, timerDelayOnFirstIdlerEnter, timerSlowdownOnActivePlayer,
         uiTimerShowTime, minSecondsToInterstitialShowOnLoadIdler, interstitialKey)
  float _left = 0, _delay = 0;
  Shared::Saver::StateSaveLoader<State> _saved{SaverKeys::IdlerInterstitialControllerState};
};
static const NamedComponent<InterstitialTimer> interstitialTimer("Idle.InterstitialTimer");

}  // namespace Vadirivu::Idler
