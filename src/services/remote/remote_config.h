#pragma once

#include <map>
#include <tuple>

#include "services/publisher/game_config.h"
#include "services/remote/remote_models.h"

// What the game tunes from afar:
//
//   int gems = RemoteConfig::GetConfig<LevelConfig>().GemsPerLevel;
//
// At the first start of a version the values come from the publisher's SDK and are stored; that player keeps
// them until the program has another version. A value that cannot be read is replaced by the one that the
// game is built with.

namespace Vadirivu::Tornquil::RemoteConfig {

/// How long a value stays.
enum class Kept {
  UntilUpdate,
  AsReceived,  // the same, with its JSON stored to the letter
  Never        // follows the SDK at every start
};

class RemoteValues;

/// A group of remote values.
class IConfig {
 public:
  virtual ~IConfig() = default;
  /// Takes each value from the store, or else from the SDK.
  virtual void Init();
  virtual void Save();
  virtual void Delete();

 protected:
  /// Tells key and field of each.
  virtual void Values(RemoteValues&) {}

 private:
  friend class RemoteValues;
  std::map<std::string, std::string> _received;  // JSON that is stored to the letter
};

enum class RubberStackVersion { OnLevel, OnRubberChallenge };
enum class EnvironmentPropsVersion { None, All, Up, Bottom };

class AdsConfig final : public IConfig {
 public:
  std::vector<Models::DisplayPeriod> InterstitialDisplayPeriods;
  int RateMeWindowLevel = 0;

 private:
  void Values(RemoteValues& values) override;
};

class UIConfig final : public IConfig {
 public:
  float FinishScreenMaybeLaterDelay = 0, RubberChallengeScreenMaybeLaterDelay = 0,
        ChallengeScreenMaybeLaterDelay = 0, WinScreenChallengeMaybeLaterDelay = 0,
        ShopRandomRewardAnimationDuration = 0, TripleChestMaybeLaterDelay = 0, ChestRoomMaybeLaterDelay = 0,
        HintButtonNoActionTime = 0;
  int FinishScreenVersion = 0, SpecialEventButtonVersion = 0, FinishScreenFillerVersion = 0,
      HintsPerReward = 0, FreeHintsOnStart = 0, MainMenuVersion = 0, ShopVersion = 0,
      RubberChallengeCloseButton = 0, ActivateInputOnMainMenuV2 = 0, MainMenuV1ChallengesBtnVersion = 0,
      HintVersion = 0, PlayerRanks = 0, LevelMenu = 0, LevelMenuLevelUnlockAnimation = 0,
      ColorBlocksVersion = 0, GiftButtonReward = 0, GiftButtonUnlockLevelNumber = 0, GiftButtonUnlockTime = 0,
      GiftButtonVersion = 0;
  Models::Announcer RubberChallengeAnnouncer, PuzzleRubberCollapseAnnouncer;
  Models::RoulettePointerStopSlots RoulettePointerStopSlots;
  std::vector<Models::DisplayPeriod> HintButtonDisplayPeriods, ShowShopPeriods, FinishScreenShowPeriods;
  RemoteConfig::WinScreenConfig WinScreenConfig;

  bool IsShopButtonGlow() const { return _shopButtonGlow == 0; }

 private:
  void Values(RemoteValues& values) override;
  int _shopButtonGlow = 0;
};

class RubberChallengeConfig final : public IConfig {
 public:
  int RubberChallengeButtonVersion = 0, RubberChallengeVersion = 0, RubberChallengeItemMoveUp = 0,
      InitialRubbersNumberCanBePurchasedByReward = 0, InitialRubbersNumberCanBePurchasedByGems = 0,
      StepIncreasingRubbersNumberPerPurchase = 0, GemsForPurchaseRubbers = 0,
      GemsPerRewardPurchaseOnRubberChallenge = 0, StepIncreasingGemsPerPurchase = 0;
  float RubberChallengeTutorialDisplayDelay = 0;

 private:
  void Values(RemoteValues& values) override;
};

class LevelConfig final : public IConfig {
 public:
  float SpawnKeyChanceOnLevel = 0;
  int GemsPerLevel = 0, ShopGemsForRandomUnlock = 0, RubberReturnTutorialCount = 0, QuestScreenVersion = 0,
      DailyRewardVersion = 0, JigsawVersion = 0, RubberCollectorType = 0, PinHideVersion = 0,
      SatisfyVersion = 0, AutoRubberReturn = 0, EndLevelGemsCollectionType = 0, SpecialEvent = 0,
      ColorBlocksVersion = 0, LockVersion = 0;
  Models::ConnectConditionThreshold ConnectRandomConditionsThreshold;
  std::vector<Models::SpawnPeriod> SpawnGemPeriodsOnLevel, SpawnKeyPeriodsOnLevel, SpawnJigsawPeriodsOnLevel;
  std::vector<Models::RubbersRewardPerLevelPeriod> RubbersRewardPerLevelPeriods;
  std::vector<Models::DisplayPeriod> RubberChallengeShowPeriods;

  bool ResetRubberStackOnLevelStart() const { return _resetRubberStackOnLevelStart == 0; }
  RemoteConfig::RubberStackVersion RubberStackVersion() const;
  RemoteConfig::EnvironmentPropsVersion EnvironmentPropsVersion() const;
  bool IsRubberStackOnRubberChallenge() const { return _rubberStackVersion != 0; }
  bool ColorBlocksVersionIs2() const { return ColorBlocksVersion == 2; }

 private:
  void Values(RemoteValues& values) override;
  int _rubberStackVersion = 0, _environmentPropsVersion = 0, _resetRubberStackOnLevelStart = 0;
};

class ChestRoomRemoteConfig final : public IConfig {
 public:
  std::vector<int> ChestRoomDefaultItemsValues, ChestRoomBestRewardSequence;

 private:
  void Values(RemoteValues& values) override;
};

class TripleChestConfig final : public IConfig {
 public:
  std::vector<Models::DisplayPeriod> TripleChestShowPeriods;
  int TripleChestGemsPrize = 0, TripleChestGemsSuperPrize = 0;
  std::vector<int> TripleChestChances, TripleChestBestRewardSequence;

 private:
  void Values(RemoteValues& values) override;
};

class ChallengesConfig final : public IConfig {
 public:
  int BigLevelChallengeType = 0;
  std::vector<Models::DisplayPeriod> ChallengesUnlockPeriods;
  bool FirstChallengeIsFree() const { return _firstChallengeIsFree == 0; }

 private:
  void Values(RemoteValues& values) override;
  int _firstChallengeIsFree = 0;
};

class LevelSettingsConfig final : public IConfig {
 public:
  std::vector<int> SettingsIntervals;
  std::vector<std::string> Settings;

 private:
  void Values(RemoteValues& values) override;
};

/// What comes in which order. Each list comes from a saved file, else from the SDK, else from the game
/// itself; the first that a player gets is saved.
class RemoteSequencesConfig final : public IConfig {
 public:
  std::vector<Sprackle::ChallengeModel> ChallengeSequence;
  std::vector<Sprackle::LevelModel> LevelSequence;
  std::vector<Sprackle::RubberChallengeItemModel> RubberChallengeItemsSequence;
  std::vector<RubberChallenge::ColorBlocks::Linear::RemoteLinearColorBlocksConditions>
      RubberChallengeColorBlocksConditions;

  void Init() override;
  void Save() override;
  void Delete() override;

 private:
  std::string _challengesJson, _itemsJson, _conditionsJson;
};

class SettingsConfig final : public IConfig {
 public:
  int Sound = 0, Music = 0, GameplayVersion = 0;

 private:
  void Values(RemoteValues& values) override;
};

class RacesConfig final : public IConfig {
 public:
  Models::RaceModel DuckRace, DuckBalloonRace;

 private:
  void Values(RemoteValues& values) override;
};

class RemoteConfig {
 public:
  /// Start-up: once the SDK is ready, `ResetConfigs` if the program has another version, then `InitConfigs`.
  static void InitConfigs();
  static void SaveConfigs();
  static void ResetConfigs();

  /// Before `InitConfigs` it holds what that would read.
  template <class T>
  static T& GetConfig() {
    return std::get<T>(Groups());
  }

  static bool IsSaved();
  static bool IsInit();

 private:
  using AllGroups = std::tuple<AdsConfig, UIConfig, RubberChallengeConfig, LevelConfig, ChestRoomRemoteConfig,
                               TripleChestConfig, ChallengesConfig, LevelSettingsConfig,
                               RemoteSequencesConfig, SettingsConfig, RacesConfig>;
  static AllGroups& Groups();
  static void ForEach(void (IConfig::*call)());
};

}  // namespace Vadirivu::Tornquil::RemoteConfig
