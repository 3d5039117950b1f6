#include <set>

#include "races/screens.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/sound/sounds.h"
#include "shell/loops.h"
#include "ui/hud/game_hud.h"
#include "ui/screens/level_screens.h"
#include "ui/views/input_manager.h"

// What the player sees of the races.

namespace Vadirivu::Races {

static RaceButtonView& ButtonOf(const Race& race) {
  auto& hud = Hud();
  return race.Kind() == RaceKind::Duck ? *hud.FivePlayersRaceEventButton : *hud.DuckBalloonEventButton;
}

/// Beside the map: a button for each race that is open to the player, and what opens by itself. One screen at a
/// time, and each is gone when the map closes.
class OfferRaces final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (Level() < 1) co_return;
    _seen.clear();
    for (auto& race : AllRaces()) {
      if (!race->IsUnlocked()) continue;
      auto& button = ButtonOf(*race);
      ShowUntilCovered(button, t);
      Refresh(*race);
      race->Ticked.Subscribe(t, [race] { Refresh(*race); });
      button.OnClickEvent.Subscribe(t, [this, race, t] {
        if (!InputBlock::IsAny()) Open(*race, t).Forget();  // else another finger was first
      });
      if (!race->IsOfferDue() && !race->HasReachedGoal()) continue;
      bool wasJoined = race->IsJoined();
      // Not over what the player has opened first, nor again what he has just closed. Only how it ended can't wait.
      co_await WaitUntil(
          [=] {
            return (race->HasReachedGoal() || UIMain::Get().GetWindow<LevelMenuScreen>().IsAtRest) &&
                   !InputBlock::IsAny();
          },
          t);
      if (!_seen.contains(race->Kind())) co_await Open(*race, t);
      if (wasJoined && race->IsOfferDue()) co_await Open(*race, t);  // the next one
    }
    co_await Forever(t);
  }

  static void Refresh(const Race& race) {
    auto& button = ButtonOf(race);
    if (!race.IsJoined()) return button.ActivateJoinText();
    if (race.IsFinished() || race.HasReachedGoal()) return button.ActivateFinishedText();
    button.ActivateTimer();
    button.SetRemainingTime(race.Remaining());
  }

  Task<> Open(Race& race, CancellationToken t) {
    _seen.insert(race.Kind());
    InputBlock block;
    if (!race.IsJoined()) {
      if (!co_await OfferToJoin(race, t)) co_return;
      race.Join();
      Refresh(race);
    }
    bool hasWon = race.HasReachedGoal() && race.Place() <= 3;
    co_await (hasWon ? GivePrize(race, t) : ShowStandings(race, t));
    Refresh(race);
  }

  /// False when he would rather not.
  Task<bool> OfferToJoin(Race& race, CancellationToken t) {
    using namespace Tornquil::RemoteConfig;
    auto& variants = RemoteConfig::GetConfig<VariantsConfig>();
    bool isFree = (race.Kind() == RaceKind::Duck ? variants.DuckRaceJoinVersion
                                                 : variants.DuckBalloonChallengeJoinVersion) == 0;
    auto& screen = FindScreen<StartScreen>(race.Kind());
    screen.Describe(race);
    CancellationSource open(t);
    ShowUntil(screen, open.Token());
    ShowUntil(*screen.closeButton, open.Token());
    SetShowHideImmediately(*screen.joinButton, isFree);
    screen.joinAdsButton->HideImmediatelySafe();
    bool isWanted =
        isFree ? co_await UIHelper::AsyncWaitForClick(t, *screen.closeButton, *screen.joinButton) == 1
               : co_await OfferFilm({join}, *screen.joinAdsButton, *screen.closeButton, t);
    if (!isWanted) co_return false;
    if (!isFree) race.Join();  // he has paid, also if he leaves now
    if (auto& others = FindScreen<JoinPlayersScreen>(race.Kind()); &others != &None<JoinPlayersScreen>())
      co_await ShowOthersJoin(others, t);
    co_return true;
  }

  static Task<> ShowOthersJoin(JoinPlayersScreen& screen, CancellationToken t) {
    constexpr int all = 100;
    screen.SetCount(0, all);
    screen.tapToContinueButton->HideImmediately();
    CancellationSource open(t);
    ShowUntil(screen, open.Token());
    co_await screen.Show().WaitForEnd(t);
    Pace pace;
    for (int joined = 0; joined < all;) {
      int until = std::min(joined + Random::Get().Int(10, 30), all);
      while (joined < until) {
        screen.SetCount(++joined, all);
        co_await pace.Wait(0.02f, t);
      }
      co_await pace.Wait(Random::Get().Float(0.2f, 0.5f), t);
    }
    ShowInLoop(*screen.tapToContinueButton);
    co_await UIHelper::AsyncWaitForClick(t, *screen.tapToContinueButton);
  }

  /// A player who has seen how it ended may join again.
  static Task<> ShowStandings(Race& race, CancellationToken t) {
    auto isOver = [&race] { return race.IsFinished() || race.HasReachedGoal(); };
    auto& screen = FindScreen<StandingsScreen>(race.Kind());
    CancellationSource open(t);
    open.Token().OnCancel([&screen] { HideInLoop(screen); });
    // The second counter would lie on the button that closes the screen.
    Ref<View> hammers = Counters().hammersCounterContainer->Counter();
    if (hammers->IsVisible()) {
      hammers->Hide();
      open.Token().OnCancel([hammers] {
        if (hammers) hammers->Show();
      });
    }
    screen.Open(race, isOver());
    race.Ticked.Subscribe(open.Token(), [&] { screen.Refresh(race, isOver()); });
    co_await UIHelper::AsyncWaitForClick(t, *screen.closeButton, *screen.continueButton);
    if (!isOver()) co_return;
    race.Leave();
    Saver().Save();
  }

  Task<> GivePrize(Race& race, CancellationToken t) {
    // Hammers that still fly would seem to come out of its chest.
    co_await WaitUntil([] { return Purse::Shown(Currency::Hammers) == Purse::Get(Currency::Hammers); }, t);
    auto& screen = FindScreen<WinScreen>(race.Kind());
    int gems = race.Prize();
    screen.SetPrize(race.Place(), gems);
    CancellationSource open(t);
    Sound::PlaySound(SoundType::RankUp);
    ShowAllUntil(open.Token(), screen, *screen.rewardChestView, *screen.rewardBadgeView);
    screen.getRewardButton->HideImmediately();
    if (co_await OfferFilm({.placement = multiply, .later = 1}, *screen.getMultipliedRewardButton,
                           *screen.getRewardButton, t))
      screen.SetTotal(gems *= 3);
    // In one save: else a kill could take the prize away, or pay it twice.
    race.Leave();
    Purse::Book(Currency::Gems, gems);
    Saver().Save();
    std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, gems);
    auto& chest = *screen.rewardChestView;
    ShowUntil(chest.LootRays(), open.Token());
    co_await chest.Chest().AsyncOpen(t);
    unseen.reset();
    Helpers::RewardsHelper::GemsHelper(*screen.rewardTransporter, "")
        .AsyncAnimateGemsAddition(gems, 50, 0.05f, Counters().Token())
        .Forget();
    chest.LootRays().Hide();
    co_await Delay(0.3f, t);  // it goes open: gems still fly out of it
  }

  static int Level() { return PlayerProgress().CurrentLevelNumber; }

  ToolKit::RewardedKey join, multiply;
  FIELDS(join, multiply)
  std::set<RaceKind> _seen;  // since the map opened
};
static const NamedComponent<OfferRaces> offerRaces("Races.Offer");

/// A won level counts in each race.
class CountForRaces final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    int level = PlayerProgress().CurrentLevelNumber;
    for (auto& race : AllRaces()) race->Credit(level);
    co_return;
  }
};
static const NamedComponent<CountForRaces> countForRaces("Races.Count");

}  // namespace Vadirivu::Races
