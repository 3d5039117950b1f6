#pragma once

#include <string>

namespace Vadirivu::Tornquil::Shop {
enum class CollectionType;
}

/// Under which key each value of the progress lies, with the type of the value. Band challenges, races, the
/// older game and the debug menu keep keys of their own, beside the code that uses them.
/// Keys of records end in the saver as texts; "slots" are keys of a `StateSaveLoader`, "raw" ones are entries
/// without a type.
namespace Vadirivu::SaverKeys {

using Key = const char*;
using Tornquil::Shop::CollectionType;

// Program
constexpr Key AppFirstRunKey = "first_run";   // raw int
constexpr Key AppVersionKey = "app_version";  // raw text
constexpr Key BuildGuidKey = "build_guid";    // raw text
constexpr Key NewBuild = "new_build";         // raw int
constexpr Key NewVersion = "new_version";     // raw int

// Ranks, quests, currencies
constexpr Key PlayerRank = "player_rank";                              // int
constexpr Key PlayerRankProgress = "player_rank_progress";             // float
constexpr Key QuestLoadStateV1 = "quest_load_state";                   // record
constexpr Key QuestLoadStateV2 = "quest_load_state_v2";                // record
constexpr Key RubbersCollectedOnLevel = "rubbers_collected_on_level";  // int
constexpr Key SoftGems = "soft_gems";                                  // int
constexpr Key SoftRubbers = "soft_rubbers";                            // int

// Idle mini-game
constexpr Key IdlerHammers = "idler_hammers";                                                      // int
constexpr Key IdlerRewardScreenHammers = "idler_reward_screen_hammers";                            // int
constexpr Key IdlerLoadsCount = "idler_loads_count";                                               // int
constexpr Key IdlerCustomersPassedFromCashRegister = "idler_customers_passed_from_cash_register";  // int
constexpr Key IdlerCustomersPassedFromCashRegisterPerBuilding =
    "idler_customers_passed_from_cash_register_per_building";                // slots
constexpr Key IdlerDollars = "idler_dollars";                                // int
constexpr Key IdlerButtonControllerState = "idler_button_controller_state";  // slots

constexpr Key CollectedGems = "collected_gems";             // int
constexpr Key CollectedKeys = "collected_keys";             // int
constexpr Key KeysBeforeLevel = "keys_before_level";        // int, once the current level has given some
constexpr Key LevelWithoutKeys = "level_without_keys";      // int: it has given one before an update
constexpr Key LevelWithoutPieces = "level_without_pieces";  // int: the same
constexpr Key QuestState = "quest_state";                   // slots: quest id, this
constexpr Key PuzzleChallengeEntryPoint = "puzzle_challenge_entry_point";  // enumeration

constexpr Key IdlerBuildingsState =
    "idler_buildings_state";  // slots: this, building id; also of its unlocker
constexpr Key IdlerProductHolderState =
    "idler_product_holder_state";  // record: this, building id, holder's name
constexpr Key IdlerCharacterControllerState = "idler_character_controller_state";        // slots
constexpr Key IdlerTutorialMoneyState = "idler_tutorial_money_state";                    // slots
constexpr Key IdlerTutorialArrowState = "idler_tutorial_arrow_state";                    // slots
constexpr Key IdlerInterstitialControllerState = "idler_interstitial_controller_state";  // slots

// Puzzle
constexpr Key LastUnlockedPuzzleLevelNumber = "puzzle_level_number";                    // int
constexpr Key CurrentPuzzleLevelNumber = "current_puzzle_level_number";                 // int
constexpr Key CurrentPuzzleSubLevelNumber = "current_puzzle_sub_level_number";          // int
constexpr Key PuzzleChallengeID = "puzzle_challenge_id";                                // int
constexpr Key PuzzleChallengeNumber = "puzzle_challenge_number";                        // int
constexpr Key SpecialEventLevelID = "special_event_level_id";                           // int
constexpr Key PuzzleGameplayState = "puzzle_gameplay_state";                            // record
constexpr Key ZipPuzzleGameplayState = "zip_puzzle_gameplay_state";                     // record
constexpr Key PuzzleChestRoomState = "puzzle_chest_room_state";                         // record
constexpr Key PuzzleChestRoomCount = "puzzle_chest_room_count";                         // int
constexpr Key PuzzleSkinFillerSequenceState = "puzzle_skin_filler_sequence_state";      // record
constexpr Key PuzzleFortuneWheelSequenceState = "puzzle_fortune_wheel_sequence_state";  // record
constexpr Key PuzzleChestSequenceState = "puzzle_chest_sequence_state";                 // record
constexpr Key PuzzleChestSequenceCount = "puzzle_chest_sequence_count";                 // int

// Rubber challenge
constexpr Key RubberChallengeStackState = "rubber_challenge_stack_state";                   // record
constexpr Key RubberChallengeRewardedOfferCount = "rubber_challenge_rewarded_offer_count";  // int
constexpr Key RubberChallengeGemsOfferCount = "rubber_challenge_gems_offer_count";          // int

// How often tutorials were shown: int
constexpr Key ReturnTutorialAffectCount = "return_tutorial_affect_count";
constexpr Key ZoomTutorialAffectCount = "zoom_tutorial_affect_count";
constexpr Key PinGroupTutorialAffectCount = "pin_group_tutorial_affect_count";
constexpr Key BlackholeTutorialAffectCount = "blackhole_tutorial_affect_count";
constexpr Key ColorZoneTutorialAffectCount = "color_zone_tutorial_affect_count";
constexpr Key HittableTargetTutorialAffectCount = "hittable_target_tutorial_affect_count";
constexpr Key KeyTutorialAffectCount = "key_tutorial_affect_count";
constexpr Key JigsawTutorialAffectCount = "jigsaw_tutorial_affect_count";
constexpr Key TrackTutorialAffectCount = "track_tutorial_affect_count";
constexpr Key ChainTutorialAffectCount = "chain_tutorial_affect_count";

constexpr Key PuzzleHintCount = "puzzle_hint_count";     // int
constexpr Key MissedBoard = "missed_board";              // int: on which the player last missed a target
constexpr Key MissedCount = "missed_count";              // int: how often, until he wins it
constexpr Key BandsLostOnLevel = "bands_lost_on_level";  // int
constexpr Key WonLevelRewards = "won_level_rewards";     // text: what was given for it
constexpr Key WinScreenLimitedOfferState = "win_screen_limited_offer_state";  // record
constexpr Key LevelStartedTracked = "level_started";                          // bool
constexpr Key ChallengeStartedTracked = "challenge_started";                  // bool
constexpr Key VibrationState = "vibration_state";                             // bool
constexpr Key SoundState = "sound_state";                                     // bool
constexpr Key MusicState = "music_state";                                     // bool
constexpr Key CanShowLevelMenu = "can_show_level_menu";                       // bool
constexpr Key PassedLevelIsChallenge = "passed_level_is_challenge";           // bool
constexpr Key LastAnimatedUnlockedLevel = "last_animated_unlocked_level";     // int
constexpr Key ShopOpenedLevel = "shop_opened_level";  // int: before it the shop last opened by itself
constexpr Key DailyRewardState =
    "can_show_level_menu";  // record; the type keeps it apart from `CanShowLevelMenu`
constexpr Key LastUnlockedPartKey = "last_unlocked_part";              // text
constexpr Key SpecialEventButtonState = "special_event_button_state";  // record
constexpr Key SpecialEventSecondsLeft =
    "special_event_seconds_left";                           // int: until it opens, or until it is over
constexpr Key GiftBtnState = "gift_btn_state";              // record
constexpr Key CameraBackgroundID = "camera_background_id";  // int
constexpr Key CameraBackgroundsCount = "camera_backgrounds_count";  // int

// Values kept per id.
std::string GetChallengeStateKey(int challengeId);                   // int
std::string GetChallengeWonKey(int challengeId);                     // bool: while it is played again
std::string GetLoopSequenceIndexKey(int sequenceId);                 // int
std::string GetShopItemStateKey(CollectionType, int skinId);         // int: `ShopItemState`
std::string GetShopItemUsedInFillerKey(CollectionType, int skinId);  // bool
std::string GetJigsawPartStateKey(int title, int partId);            // int
std::string GetJigsawRewardStateKey(int jigsawNumber);               // int
std::string GetCollectionSkinKey(CollectionType);                    // int

/// Both numbers of such a key; -1 for what is no number.
struct KeyNumbers {
  int first = -1, second = -1;
  bool operator==(const KeyNumbers&) const = default;
};
KeyNumbers RevertShopItemStateKey(std::string key);
KeyNumbers RevertLastUnlockedPartKey(std::string key);

}  // namespace Vadirivu::SaverKeys
