/*
 * Groups of tunable numbers, texts and lists. Each value is declared with its remote key and its
 * built-in value and, where needed, with how it is kept and a check of its contents. There is one
 * instance of each group, and RemoteConfig::GetConfig returns it. Some raw numbers are private and
 * reach callers through methods that turn them into a yes or no or an enum. A new group also needs
 * its place in the tuple and an instantiation in remote_config.cpp. The sequences have their own
 * Init, Save and Delete.
 */
#pragma once

#include "services/remote/remote_models.h"
#include "services/remote/remote_value.h"

// Older remote values, in groups. A new one stands with the feature that reads it.
//
//   int gems = RemoteConfig::GetConfig<LevelConfig>().GemsPerLevel;

namespace Vadirivu::Tornquil::RemoteConfig {

using Models::DisplayPeriod, Models::SpawnPeriod, Models::RubbersRewardPerLevelPeriod, Models::RaceModel;

// The order counts: LevelConfig casts false to the first and true to the second.
enum class RubberStackVersion { OnLevel, OnRubberChallenge };
// Not in the order of the remote numbers, which are 1 for None, 2 for Up, 3 for Bottom and
// anything else for All. LevelConfig translates them.
enum class EnvironmentPropsVersion { None, All, Up, Bottom };

// What nobody can use is taken out. False when nothing is left.
bool KeepAboveZero(std::vector<int>& numbers);
// Takes out empty names only: {"Beach", "", "Office"} becomes {"Beach", "Office"}, while a name
// made of blanks stays.
bool KeepNames(std::vector<std::string>& names);
/// Longer than a minute would lock the player in.
bool IsWait(float& seconds);

struct AdsConfig {
  // The first entry has 5 as its second number and the next one begins with 6. To keep them
  // joined, change both together.
  RemoteList<DisplayPeriod> InterstitialDisplayPeriods{
      "interstitial_display_periods", {{1, 5, 2}, {6, 1000, 1}}, Kept::AsReceived};
  RemoteInt RateMeWindowLevel{"rate_me_window_level", 2};
};

struct UIConfig {
  // The check is the fourth argument, so the third has to be written out wherever IsWait is used.
  // A delay of 0 passes it too.
  RemoteFloat FinishScreenMaybeLaterDelay{"finish_screen_maybe_later_delay", 1.5f, Kept::UntilUpdate, IsWait};
  RemoteFloat RubberChallengeScreenMaybeLaterDelay{"rubber_challenge_screen_maybe_later_delay", 0,
                                                   Kept::UntilUpdate, IsWait};
  RemoteFloat ChallengeScreenMaybeLaterDelay{"challenge_screen_maybe_later_delay", 3, Kept::UntilUpdate,
                                             IsWait};
  RemoteFloat WinScreenChallengeMaybeLaterDelay{"win_screen_challenge_maybe_later_delay", 3,
                                                Kept::UntilUpdate, IsWait};
  RemoteFloat ShopRandomRewardAnimationDuration{"shop_random_reward_animation_duration", 1.2f,
                                                Kept::UntilUpdate, IsWait};
  RemoteFloat TripleChestMaybeLaterDelay{"triple_chest_maybe_later_delay", 3, Kept::UntilUpdate, IsWait};
  RemoteFloat ChestRoomMaybeLaterDelay{"chest_room_maybe_later_delay", 3, Kept::UntilUpdate, IsWait};
  RemoteFloat HintButtonNoActionTime{"hint_button_no_action_time", 5, Kept::UntilUpdate, IsWait};
  RemoteInt FinishScreenVersion{"finish_screen_version", 0};
  RemoteInt SpecialEventButtonVersion{"special_event_button_version", 0};
  RemoteInt FinishScreenFillerVersion{"finish_screen_filler_version", 0};
  RemoteInt HintsPerReward{"hints_per_reward", 5};
  RemoteInt FreeHintsOnStart{"free_hints_on_start", 5};
  RemoteInt MainMenuVersion{"main_menu_version", 2};
  RemoteInt ShopVersion{"shop_version", 0};
  RemoteInt RubberChallengeCloseButton{"rubber_challenge_close_button", 0};
  RemoteInt ActivateInputOnMainMenuV2{"activate_input_on_main_menu_V2", 1};
  RemoteInt MainMenuV1ChallengesBtnVersion{"main_menu_v1_challenges_btn_version", 1};
  RemoteInt HintVersion{"hint_version", 0};
  RemoteInt PlayerRanks{"player_ranks", 0};
  RemoteInt LevelMenu{"level_menu", 1};
  RemoteInt LevelMenuLevelUnlockAnimation{"level_menu_level_unlock_animation", 1};
  RemoteInt GiftButtonReward{"gift_btn_reward", 100};
  RemoteInt GiftButtonUnlockLevelNumber{"gift_btn_unlock_level_number", 25};
  RemoteInt GiftButtonUnlockTime{"gift_btn_unlock_time", 12};
  RemoteInt GiftButtonVersion{"gift_btn_version", 0};
  // With Kept::Never, SaveConfigs doesn't store the value and ResetConfigs passes over it.
  RemoteValue<Models::Announcer> RubberChallengeAnnouncer{
      "rubber_challenge_announcer", {1, 0.8f}, Kept::Never};
  RemoteValue<Models::Announcer> PuzzleRubberCollapseAnnouncer{
      "puzzle_rubber_collapse_announcer", {1, 0.8f}, Kept::Never};
  RemoteValue<Models::RoulettePointerStopSlots> RoulettePointerStopSlots{"roulette_pointer_stop_slots",
                                                                         {0, 0}};
  RemoteList<DisplayPeriod> HintButtonDisplayPeriods{"hint_button_display_periods", {{5, 1000, 1}}};
  RemoteList<DisplayPeriod> ShowShopPeriods{"show_shop_periods", {{7, 1000, 7}}};
  RemoteList<DisplayPeriod> FinishScreenShowPeriods{"finish_screen_show_periods", {{0, 1000, 1}}};
  RemoteValue<RemoteConfig::WinScreenConfig> WinScreenConfig{"win_screen_config", {30, {1, 3, 50, 3600}}};

  // 0 means yes and every other number no, so the built-in 1 gives no.
  bool IsShopButtonGlow() const { return _shopButtonGlow == 0; }

 private:
  RemoteInt _shopButtonGlow{"shop_button_glow", 1};
};

struct RubberChallengeConfig {
  RemoteInt RubberChallengeButtonVersion{"rubber_challenge_buttons_version", 0};
  RemoteInt RubberChallengeVersion{"rubber_challenge_version", 0};
  RemoteInt RubberChallengeItemMoveUp{"rubber_challenge_item_move_up", 1, Kept::Never};
  RemoteInt InitialRubbersNumberCanBePurchasedByReward{"initial_rubbers_number_can_be_purchased_by_reward",
                                                       15};
  RemoteInt InitialRubbersNumberCanBePurchasedByGems{"initial_rubbers_number_can_be_purchased_by_gems", 10};
  RemoteInt StepIncreasingRubbersNumberPerPurchase{"step_increasing_rubbers_number_per_purchase", 5};
  RemoteInt GemsForPurchaseRubbers{"gems_for_purchase_rubbers", 50};
  RemoteInt GemsPerRewardPurchaseOnRubberChallenge{"gems_per_reward_purchase_on_rubber_challenge", 30};
  RemoteInt StepIncreasingGemsPerPurchase{"step_increasing_gems_per_purchase", 10};
  RemoteFloat RubberChallengeTutorialDisplayDelay{"rubber_challenge_tutorial_display_delay", 3,
                                                  Kept::UntilUpdate, IsWait};
};

struct LevelConfig {
  RemoteFloat SpawnKeyChanceOnLevel{"spawn_key_chance_on_level", 14};
  RemoteInt GemsPerLevel{"gems_per_level", 10};
  RemoteInt ShopGemsForRandomUnlock{"shop_gems_for_random_unlock", 300};
  RemoteInt RubberReturnTutorialCount{"rubber_return_tutorial_count", 5};
  RemoteInt QuestScreenVersion{"quest_screen_version", 0};
  RemoteInt DailyRewardVersion{"daily_reward_version", 0};
  RemoteInt JigsawVersion{"jigsaw_version", 0};
  RemoteInt RubberCollectorType{"rubber_collector_type", 0};
  RemoteInt PinHideVersion{"pin_hide_version", 3};
  RemoteInt SatisfyVersion{"satisfy_version", 0};
  RemoteInt AutoRubberReturn{"auto_rubber_return", 0};
  RemoteInt EndLevelGemsCollectionType{"end_level_gems_collection_type", 1};
  RemoteInt SpecialEvent{"special_event", 0};
  RemoteInt ColorBlocksVersion{"color_blocks_version", 0};
  RemoteInt LockVersion{"lock_version", 0};
  RemoteValue<Models::ConnectConditionThreshold> ConnectRandomConditionsThreshold{
      "connect_random_conditions_threshold", {27, 50}};
  RemoteList<SpawnPeriod> SpawnGemPeriodsOnLevel{"spawn_gem_periods_on_level", {{0, 500, 2, 0}}};
  RemoteList<SpawnPeriod> SpawnKeyPeriodsOnLevel{"spawn_key_periods_on_level",
                                                 {{0, 10, 1, 0}, {11, 1000, 3, 1}}};
  // Gives three numbers where the other spawn lists give four; the last one is left to the default
  // of the type.
  RemoteList<SpawnPeriod> SpawnJigsawPeriodsOnLevel{"spawn_jigsaw_periods_on_level", {{4, 1000, 4}}};
  // The entries join without a gap: 23 and 24, 48 and 49, 75 and 76. Moving one bound means moving
  // its neighbour.
  RemoteList<RubbersRewardPerLevelPeriod> RubbersRewardPerLevelPeriods{
      "rubbers_on_level", {{0, 23, 2}, {24, 48, 3}, {49, 75, 4}, {76, 1000, 5}}};
  RemoteList<DisplayPeriod> RubberChallengeShowPeriods{"rubber_challenge_show_periods", {{0, 1000, 1}}};

  // Here too 0 is the yes, and the built-in 1 gives no.
  bool ResetRubberStackOnLevelStart() const { return _resetRubberStackOnLevelStart == 0; }
  // The method has the name of the enum, so the return type needs RemoteConfig:: in front. That
  // means the namespace only while this struct stands above the class RemoteConfig, which would
  // hide it.
  RemoteConfig::RubberStackVersion RubberStackVersion() const;
  RemoteConfig::EnvironmentPropsVersion EnvironmentPropsVersion() const;
  // Every number but 0 counts, so 2 gives true just as 1 does. RubberStackVersion is derived from
  // this answer.
  bool IsRubberStackOnRubberChallenge() const { return _rubberStackVersion != 0; }
  bool ColorBlocksVersionIs2() const { return ColorBlocksVersion == 2; }

 private:
  RemoteInt _rubberStackVersion{"rubber_stack_version", 0};
  RemoteInt _environmentPropsVersion{"environment_props_version", 0};
  RemoteInt _resetRubberStackOnLevelStart{"reset_rubber_stack_on_start", 1};
};

struct ChestRoomRemoteConfig {
  // Single items can drop out, and then the later ones move up: {25, 0, 35} becomes {25, 35}. A
  // position in the received list is therefore not always the position here.
  RemoteList<int> ChestRoomDefaultItemsValues{
      "chest_room_default_items_values", {25, 35}, Kept::UntilUpdate, KeepAboveZero};
  RemoteList<int> ChestRoomBestRewardSequence{"chest_room_best_reward_sequence", {2, 3}};
};

struct TripleChestConfig {
  RemoteList<DisplayPeriod> TripleChestShowPeriods{"triple_chest_show_periods", {{9, 1000, 7}}};
  RemoteInt TripleChestGemsPrize{"triple_chest_gems_prize", 50};
  RemoteInt TripleChestGemsSuperPrize{"triple_chest_gems_super_prize", 200};
  // The built-in three add up to 100; to keep that sum, a change to one needs a change to another.
  RemoteList<int> TripleChestChances{"triple_chest_chances", {20, 30, 50}};
  RemoteList<int> TripleChestBestRewardSequence{"triple_chest_best_reward_sequence", {2, 3}};
};

struct ChallengesConfig {
  RemoteInt BigLevelChallengeType{"big_level_challenge_type", 0};
  RemoteList<DisplayPeriod> ChallengesUnlockPeriods{
      "challenges_unlock_periods", {{9, 1000, 7}}, Kept::AsReceived};
  // True for 0 only, so with the built-in 1 the first challenge isn't free.
  bool FirstChallengeIsFree() const { return _firstChallengeIsFree == 0; }

 private:
  RemoteInt _firstChallengeIsFree{"first_challenge_is_free", 1};
};

/// How many levels each setting lasts, and the names of the settings. Every level needs one.
struct LevelSettingsConfig {
  // The built-in eleven add up to 115 levels: 7, then 7 more up to 14, then 9 up to 23, and so on.
  // There are only six built-in names below, so the two lists don't pair off one to one.
  RemoteList<int> SettingsIntervals{
      "settings_intervals", {7, 7, 9, 9, 9, 11, 11, 11, 13, 13, 15}, Kept::UntilUpdate, KeepAboveZero};
  RemoteList<std::string> Settings{"settings",
                                   {"Beach", "Candyshop", "Fashion", "Kitchen", "Office", "RichWide"},
                                   Kept::UntilUpdate,
                                   KeepNames};
};

struct SettingsConfig {
  RemoteInt Sound{"sound", 1}, Music{"music", 0}, GameplayVersion{"gameplay_version", 0};
};

struct RacesConfig {
  RemoteValue<RaceModel> DuckRace{"duck_race_config", {1, 2, 1, {100, 50, 30}, 40, 120, 1}, Kept::AsReceived};
  RemoteValue<RaceModel> DuckBalloonRace{
      "duck_balloon_race_config", {12, 1, 1, {500, 300, 100}, 40, 120, 1}, Kept::AsReceived};
};

/// Variants that are never kept.
struct VariantsConfig {
  // Each value names Kept::Never for itself, as nothing in the struct does it for the group. A new
  // one has to do the same to stay out of the preferences.
  RemoteInt IdlerVersion{"idler_version", 1, Kept::Never};
  RemoteInt ArtVersion{"art_version", 0, Kept::Never};
  RemoteInt StackCollectAnimation{"stack_collect_animation", 0, Kept::Never};
  RemoteInt DuckRaceJoinVersion{"duck_race_join_version", 0, Kept::Never};
  RemoteInt DuckBalloonChallengeJoinVersion{"duck_balloon_challenge_join_version", 0, Kept::Never};
  RemoteInt RubberChallengeOfferAdAnimationEnabled{"rubber_challenge_offer_ad_animation_enabled", 1,
                                                   Kept::Never};
  RemoteInt WinScreenEffectsEnabled{"win_screen_effects_enabled", 1, Kept::Never};
};

/// The order of levels, things and challenges. Each list comes from a saved file, or else from the publisher,
/// or else from the game itself; the first one that a player gets is saved.
class RemoteSequencesConfig {
 public:
  std::vector<Sprackle::ChallengeModel> ChallengeSequence;
  std::vector<Sprackle::LevelModel> LevelSequence;
  std::vector<Sprackle::RubberChallengeItemModel> RubberChallengeItemsSequence;
  std::vector<RubberChallenge::ColorBlocks::Linear::RemoteLinearColorBlocksConditions>
      RubberChallengeColorBlocksConditions;

  // Can run twice in one start: for a GetConfig that comes before InitConfigs, and again in
  // InitConfigs.
  void Init();
  void Save();
  // ResetConfigs calls this without going through GetConfig, so Init may not have run yet.
  void Delete();

 private:
  bool _isWhole = true;
};

// Has static methods only; the groups and flags live in remote_config.cpp. From here on the plain
// name RemoteConfig means this class inside the namespace of the same name.
class RemoteConfig {
 public:
  /// Start-up: once the SDK is ready, `ResetConfigs` if the program has another version, then `InitConfigs`.
  static void InitConfigs();
  // Stores all values but those with Kept::Never, then the sequences and the mark that IsSaved
  // goes by at the next start. InitConfigs calls it when nothing was saved and the SDK is ready.
  // If the SDK isn't ready, the mark stays unset and the next start tries again.
  static void SaveConfigs();
  // Deletes what is stored and clears the mark, but leaves the values in memory alone. That is why
  // it comes before InitConfigs, which would otherwise read the old values first.
  static void ResetConfigs();

  /// Before `InitConfigs` it already holds the values that this would read.
  template <class T>
  static T& GetConfig();

  // Whether InitConfigs found saved values. It stays false for the whole run in which they are
  // first saved.
  static bool IsSaved();
  static bool IsInit();
};

}  // namespace Vadirivu::Tornquil::RemoteConfig
