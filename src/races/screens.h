#pragma once

#include "engine/ui/scroll_view.h"
#include "races/race.h"
#include "ui/hud/menu_buttons.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/chests.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/ranks.h"

namespace Vadirivu::Races {

/// Each race has its own screen of each kind:
///
///   auto& screen = FindScreen<StartScreen>(RaceKind::Duck);
class RaceScreen : public ScreenView {
 public:
  RaceKind race{};
  FIELDS_OF(ScreenView, race)
};

template <class T>
T& FindScreen(RaceKind race) {
  for (auto& screen : UIMain::Get().screens)
    if (auto* found = dynamic_cast<T*>(&*screen); found && found->race == race) return *found;
  return None<T>();
}

/// The player may join, for free or after a film.
class StartScreen : public RaceScreen {
 public:
  void Describe(const Race& race);
  Ref<ButtonView> joinButton, closeButton;
  Ref<AdsButton> joinAdsButton;
  FIELDS_OF(RaceScreen, joinButton, joinAdsButton, closeButton, raceDurationText, raceDescriptionText)

 private:
  Ref<Engine::Label> raceDurationText, raceDescriptionText;
};

/// The others join. Then a tap leads on.
class JoinPlayersScreen : public RaceScreen {
 public:
  void SetCount(int joined, int all);
  Ref<ButtonView> tapToContinueButton;
  FIELDS_OF(RaceScreen, tapToContinueButton, progressBar, playerJoined)

 protected:
  void OnInit() override;

 private:
  Ref<ProgressBarBase> progressBar;
  Ref<View> playerJoined;  // hops for each
};

/// How the race stands, or how it has ended.
class StandingsScreen : public RaceScreen {
 public:
  /// `isOver` is also true when the player has come too late.
  void Open(const Race& race, bool isOver);
  void Refresh(const Race& race, bool isOver);
  Ref<ButtonView> closeButton, continueButton;
  FIELDS_OF(RaceScreen, closeButton, continueButton, youLoseView, raceDescriptionText, timeText, goalText,
            showsSeconds)

 protected:
  void OnBeforeHide() override;
  virtual void ShowRacers(const Race&, bool /*isOver*/) {}
  virtual void ShowPlayer(const Race&) {}
  bool _isOpening = false;

 private:
  Ref<View> youLoseView;
  Ref<Engine::Label> raceDescriptionText, timeText;
  std::string goalText;  // key of the description
  bool showsSeconds = false;
};

/// A row for each.
class RowsScreen final : public StandingsScreen {
 public:
  FIELDS_OF(StandingsScreen, rows)

 private:
  void OnInit() override;
  void ShowRacers(const Race& race, bool isOver) override;
  std::vector<Ref<RankRow>> rows;  // by their ids
};

/// A height that the balloons reach.
class LevelMark : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Ref<Engine::Label> numberText;
  FIELDS(numberText)
};

class Duck : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void SetIsPlayer(bool isPlayer) const;
  /// Dozens of rivals may have reached the same height: colours and a little room let one see them.
  void Vary(int number) const;
  Ref<Engine::Rectangle> root;
  FIELDS(root, enemy, player, paints)

 private:
  Ref<SceneObject> enemy, player;
  std::vector<std::string> paints;  // rivals have them in turn
};

/// All of them on their way up. It refreshes them every few seconds.
class BoardScreen final : public StandingsScreen {
 public:
  FIELDS_OF(StandingsScreen, scroll, levelsRoot, ducksRoot, currentLevelText, levelTemplate, prizeTemplate,
            duckTemplate, maxDucksInOneGroup, refreshRate, lowestLevelColor, highestLevelColor,
            prizeLevelColor, currentLevelColor)

 private:
  void ShowRacers(const Race& race, bool isOver) override;
  void ShowPlayer(const Race& race) override;
  void MakeMarks(int levels);
  void MakeDucks(const std::vector<Racer>& racers);
  void Paint(int level) const;

  Ref<Engine::ScrollView> scroll;
  Ref<SceneObject> levelsRoot;
  Ref<SceneObject> ducksRoot;  // from the lowest height to the prize
  Ref<Engine::Label> currentLevelText;
  Template<LevelMark> levelTemplate, prizeTemplate;
  Template<Duck> duckTemplate;
  int maxDucksInOneGroup = 5;  // of a race that is over
  int refreshRate = 5;
  Color lowestLevelColor, highestLevelColor, prizeLevelColor, currentLevelColor;

  std::vector<Ref<LevelMark>> _marks;  // the last is the prize
  std::vector<Ref<Duck>> _ducks;       // by their ids
  float _playerX = 0.5f;
  int _untilRefresh = 0;
};

/// One of the first three. His chest holds the prize, or three times as much after a film.
class WinScreen : public RaceScreen {
 public:
  void SetPrize(int place, int gems);
  void SetTotal(int gems) { totalRewardText->text = std::to_string(gems); }
  Ref<ButtonView> getRewardButton;
  Ref<AdsButton> getMultipliedRewardButton;
  Ref<View> rewardBadgeView;
  Ref<BonusChestView> rewardChestView;
  Ref<GemsTransporter> rewardTransporter;
  FIELDS_OF(RaceScreen, getRewardButton, rewardText, getMultipliedRewardButton, totalRewardText,
            raceDescriptionText, rewardTransporter, rewardBadgeView, rewardChestView, chest, placeText)

 protected:
  void OnInit() override;

 private:
  Ref<Engine::Label> rewardText, totalRewardText, raceDescriptionText;
  int chest = 1;
  std::string placeText;  // keys of the texts begin with it
};

}  // namespace Vadirivu::Races
