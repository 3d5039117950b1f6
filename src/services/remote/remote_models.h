#pragma once

#include <climits>
#include <string>

#include "engine/core/fields.h"

// The types of remote values that are sent as JSON. Fields that the JSON leaves out keep the values below.

/// Fields with the names that their JSON has: JSON_FIELDS("fromLevel, toLevel", FromLevel, ToLevel)
#define JSON_FIELDS(names, ...)                     \
  friend struct Engine::FieldAccess;                \
  void VisitFields(Engine::FieldVisitor& visitor) { \
    visitor.Fields(names, {__VA_ARGS__});           \
  }

namespace Vadirivu::Tornquil::RemoteConfig {

namespace Models {

/// Every `Interval` levels, from one level to another.
struct DisplayPeriod {
  int FromLevel = 0, ToLevel = 1000, Interval = 1;
  JSON_FIELDS("fromLevel, toLevel, interval", FromLevel, ToLevel, Interval)
};

struct SpawnPeriod {
  int FromLevel = 0, ToLevel = 10000, Interval = 1;
  float Chance = 0.5f;
  JSON_FIELDS("fromLevel, toLevel, interval, chance", FromLevel, ToLevel, Interval, Chance)
};

struct RubbersRewardPerLevelPeriod {
  int FromLevel = 0, ToLevel = 10000, Count = 2;
  JSON_FIELDS("fromLevel, toLevel, count", FromLevel, ToLevel, Count)
};

struct ConnectConditionThreshold {
  int Min = 27, Max = 40;
  JSON_FIELDS("min, max", Min, Max)
};

struct Announcer {
  float showChance = 0, cooldown = 5;
  JSON_FIELDS("showChance, cooldown", showChance, cooldown)
};

struct RoulettePointerStopSlots {
  int From = 5, To = 10;
  JSON_FIELDS("from, to", From, To)
};

struct RaceModel {
  int DurationInHours = 0, UnlockLevel = 0, LevelsToComplete = 0;
  std::vector<int> Rewards;
  int EnemyMinCompletionTime = 0, EnemyMaxCompletionTime = 0, OfferShowPeriod = 0;
  JSON_FIELDS(
      "duration_in_hours, unlock_level, levels_to_complete, rewards, enemy_min_completion_time, "
      "enemy_max_completion_time, offer_show_period",
      DurationInHours, UnlockLevel, LevelsToComplete, Rewards, EnemyMinCompletionTime, EnemyMaxCompletionTime,
      OfferShowPeriod)
};

}  // namespace Models

struct LimitedOffer {
  int IsEnabled = 0, SkipCountToTrigger = 0, Reward = 0, Duration = 0;
  JSON_FIELDS("is_enabled, skip_count_to_trigger, reward, duration", IsEnabled, SkipCountToTrigger, Reward,
              Duration)
};

struct WinScreenConfig {
  int AdReward = 0;
  RemoteConfig::LimitedOffer LimitedOffer;
  JSON_FIELDS("ad_reward, limited_offer", AdReward, LimitedOffer)
};

}  // namespace Vadirivu::Tornquil::RemoteConfig

namespace Vadirivu::Sprackle {

struct LevelModel {
  std::string Name;
  FIELDS(Name)
};

struct ChallengeModel {
  int ChallengeNumber = 0, Reward = 0;
  std::vector<std::string> Levels;
  FIELDS(ChallengeNumber, Reward, Levels)
};

struct RubberChallengeItemModel {
  std::string Name;
  int Number = 0, RubbersForExplosion = 0, HammersReward = 0;
  FIELDS(Name, Number, RubbersForExplosion, HammersReward)
};

}  // namespace Vadirivu::Sprackle

namespace Vadirivu::RubberChallenge::ColorBlocks::Linear {

struct RemoteLinearColorBlocksConditions {
  int AnyRubbers = 0;
  std::vector<int> Rubbers;
  int Turns = 0;
  FIELDS(AnyRubbers, Rubbers, Turns)
};

}  // namespace Vadirivu::RubberChallenge::ColorBlocks::Linear

/// Whether a level lies on a period: the first one of a list that covers it counts. No list covers a level
/// below 0.
namespace Vadirivu::RemoteConfigExtensions {

using Tornquil::RemoteConfig::Models::DisplayPeriod, Tornquil::RemoteConfig::Models::SpawnPeriod,
    Tornquil::RemoteConfig::Models::RubbersRewardPerLevelPeriod;

bool CanDisplay(const std::vector<DisplayPeriod>& periods, int level);
bool CanDisplay(const DisplayPeriod& period, int level);
/// How many covered levels come before this one; -1 and false when it isn't covered itself.
bool TryGetIndex(const std::vector<DisplayPeriod>& periods, int level, int& index);
/// The lowest `FromLevel`; of no periods, the greatest int.
int GetLowBorder(const std::vector<DisplayPeriod>& periods);
/// The `FromLevel` of the period that covers the level, or 0.
int GetLowBorder(const std::vector<DisplayPeriod>& periods, int level);
/// The covered level before this one, or 0.
int GetPrevLevel(const std::vector<DisplayPeriod>& periods, int level);

bool CanSpawn(const std::vector<SpawnPeriod>& periods, int level);
/// 0 when nothing covers the level.
float GetChance(const std::vector<SpawnPeriod>& periods, int level);
int GetCount(const std::vector<RubbersRewardPerLevelPeriod>& periods, int level);

}  // namespace Vadirivu::RemoteConfigExtensions
