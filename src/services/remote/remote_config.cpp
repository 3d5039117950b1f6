#include "services/remote/remote_config.h"

#include "engine/core/log.h"
#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_values.h"
#include "services/saving/static_savers.h"
#include "toolkit/text.h"

namespace Vadirivu::Tornquil::RemoteConfig {

using Engine::Preferences;

namespace {

constexpr const char* isSavedKey = "REMOTE_CONFIG_DATA_SAVED";
bool isSaved = false, isInit = false;

/// "7, 7, 9"
bool ToNumbers(const std::string& text, std::vector<int>& numbers) {
  numbers.clear();
  for (auto& word : ToStringList(text, ',')) {
    auto number = ParseInt(word);
    if (!number) return false;
    numbers.push_back(*number);
  }
  return true;
}

std::string Join(const std::vector<std::string>& words) {
  std::string text;
  for (auto& word : words) text += (&word == words.data() ? "" : ",") + word;
  return text;
}

}  // namespace

RemoteValues::RemoteValues(IConfig& group, Work work, OmbKitGameConfig& config)
    : _group(group), _work(work), _config(config) {}

template <class T>
T RemoteValues::Read(const char* key) const {
  if (auto stored = Preferences::Get().Find(key); stored && std::holds_alternative<T>(*stored))
    return std::get<T>(*stored);
  return std::get<T>(*FindValue(_config, key));
}

const std::string& RemoteValues::Receive(const char* key) {
  return _group._received[key] = Read<std::string>(key);
}

void RemoteValues::Refuse(const char* key) {
  Engine::LogWarning("the remote value \"{}\" can't be read", key);
}

std::string RemoteValues::BuiltIn(const char* key) {
  OmbKitGameConfig builtIn;
  return std::get<std::string>(*FindValue(builtIn, key));
}

void RemoteValues::Store(const char* key, Preferences::Value value, Kept kept) {
  if (kept == Kept::Never) return;
  if (_work == Work::Save) Preferences::Get().Set(key, std::move(value));
  if (_work == Work::Delete) Preferences::Get().Delete(key);
}
void RemoteValues::Store(const char* key, Engine::AnyField value, Kept kept) {
  Store(key, kept == Kept::AsReceived ? _group._received[key] : ToJson(value), kept);
}

void RemoteValues::Add(const char* key, int& value, Kept kept) {
  if (_work == Work::Read) value = Read<int>(key);
  Store(key, Preferences::Value(value), kept);
}
void RemoteValues::Add(const char* key, float& value, Kept kept) {
  if (_work == Work::Read) value = Read<float>(key);
  Store(key, Preferences::Value(value), kept);
}
void RemoteValues::Add(const char* key, std::vector<int>& values) {
  if (_work == Work::Read && !ToNumbers(Read<std::string>(key), values)) {
    Refuse(key);
    ToNumbers(BuiltIn(key), values);
  }
  std::vector<std::string> words;
  for (int value : values) words.push_back(std::to_string(value));
  Store(key, Join(words), Kept::UntilUpdate);
}
void RemoteValues::Add(const char* key, std::vector<std::string>& words) {
  if (_work == Work::Read) words = ToStringList(Read<std::string>(key), ',');
  Store(key, Join(words), Kept::UntilUpdate);
}

void IConfig::Init() {
  RemoteValues values(*this, RemoteValues::Work::Read, OmbKit::Get().gameConfig);
  Values(values);
}
void IConfig::Save() {
  RemoteValues values(*this, RemoteValues::Work::Save, OmbKit::Get().gameConfig);
  Values(values);
}
void IConfig::Delete() {
  RemoteValues values(*this, RemoteValues::Work::Delete, OmbKit::Get().gameConfig);
  Values(values);
}

void AdsConfig::Values(RemoteValues& values) {
  values.AddJson("interstitial_display_periods", InterstitialDisplayPeriods, Kept::AsReceived);
  values.Add("rate_me_window_level", RateMeWindowLevel);
}

void UIConfig::Values(RemoteValues& values) {
  values.Add("finish_screen_maybe_later_delay", FinishScreenMaybeLaterDelay);
  values.Add("rubber_challenge_screen_maybe_later_delay", RubberChallengeScreenMaybeLaterDelay);
  values.Add("challenge_screen_maybe_later_delay", ChallengeScreenMaybeLaterDelay);
  values.Add("win_screen_challenge_maybe_later_delay", WinScreenChallengeMaybeLaterDelay);
  values.AddJson("roulette_pointer_stop_slots", RoulettePointerStopSlots);
  values.Add("shop_random_reward_animation_duration", ShopRandomRewardAnimationDuration);
  values.Add("triple_chest_maybe_later_delay", TripleChestMaybeLaterDelay);
  values.Add("chest_room_maybe_later_delay", ChestRoomMaybeLaterDelay);
  values.AddJson("hint_button_display_periods", HintButtonDisplayPeriods);
  values.Add("hint_button_no_action_time", HintButtonNoActionTime);
  values.Add("hints_per_reward", HintsPerReward);
  values.Add("free_hints_on_start", FreeHintsOnStart);
  values.AddJson("show_shop_periods", ShowShopPeriods);
  values.AddJson("finish_screen_show_periods", FinishScreenShowPeriods);
  values.AddJson("puzzle_rubber_collapse_announcer", PuzzleRubberCollapseAnnouncer, Kept::Never);
  values.AddJson("rubber_challenge_announcer", RubberChallengeAnnouncer, Kept::Never);
  values.Add("main_menu_version", MainMenuVersion);
  values.Add("shop_button_glow", _shopButtonGlow);
  values.Add("rubber_challenge_close_button", RubberChallengeCloseButton);
  values.Add("shop_version", ShopVersion);
  values.Add("activate_input_on_main_menu_V2", ActivateInputOnMainMenuV2);
  values.Add("hint_version", HintVersion);
  values.Add("player_ranks", PlayerRanks);
  values.Add("main_menu_v1_challenges_btn_version", MainMenuV1ChallengesBtnVersion);
  values.Add("level_menu", LevelMenu);
  values.Add("level_menu_level_unlock_animation", LevelMenuLevelUnlockAnimation);
  values.Add("color_blocks_version", ColorBlocksVersion);
  values.Add("finish_screen_version", FinishScreenVersion);
  values.Add("special_event_button_version", SpecialEventButtonVersion);
  values.Add("finish_screen_filler_version", FinishScreenFillerVersion);
  values.Add("gift_btn_unlock_level_number", GiftButtonUnlockLevelNumber);
  values.Add("gift_btn_unlock_time", GiftButtonUnlockTime);
  values.Add("gift_btn_version", GiftButtonVersion);
  values.Add("gift_btn_reward", GiftButtonReward);
  values.AddJson("win_screen_config", WinScreenConfig);
}

void RubberChallengeConfig::Values(RemoteValues& values) {
  values.Add("initial_rubbers_number_can_be_purchased_by_reward", InitialRubbersNumberCanBePurchasedByReward);
  values.Add("initial_rubbers_number_can_be_purchased_by_gems", InitialRubbersNumberCanBePurchasedByGems);
  values.Add("step_increasing_rubbers_number_per_purchase", StepIncreasingRubbersNumberPerPurchase);
  values.Add("gems_for_purchase_rubbers", GemsForPurchaseRubbers);
  values.Add("gems_per_reward_purchase_on_rubber_challenge", GemsPerRewardPurchaseOnRubberChallenge);
  values.Add("step_increasing_gems_per_purchase", StepIncreasingGemsPerPurchase);
  values.Add("rubber_challenge_tutorial_display_delay", RubberChallengeTutorialDisplayDelay);
  values.Add("rubber_challenge_buttons_version", RubberChallengeButtonVersion);
  values.Add("rubber_challenge_version", RubberChallengeVersion);
  values.Add("rubber_challenge_item_move_up", RubberChallengeItemMoveUp, Kept::Never);
}

void LevelConfig::Values(RemoteValues& values) {
  values.Add("spawn_key_chance_on_level", SpawnKeyChanceOnLevel);
  values.AddJson("spawn_gem_periods_on_level", SpawnGemPeriodsOnLevel);
  values.AddJson("spawn_key_periods_on_level", SpawnKeyPeriodsOnLevel);
  values.AddJson("spawn_jigsaw_periods_on_level", SpawnJigsawPeriodsOnLevel);
  values.Add("gems_per_level", GemsPerLevel);
  values.Add("rubber_return_tutorial_count", RubberReturnTutorialCount);
  values.Add("rubber_stack_version", _rubberStackVersion);
  values.AddJson("rubbers_on_level", RubbersRewardPerLevelPeriods);
  values.Add("environment_props_version", _environmentPropsVersion);
  values.Add("reset_rubber_stack_on_start", _resetRubberStackOnLevelStart);
  values.Add("quest_screen_version", QuestScreenVersion);
  values.Add("daily_reward_version", DailyRewardVersion);
  values.Add("jigsaw_version", JigsawVersion);
  values.AddJson("rubber_challenge_show_periods", RubberChallengeShowPeriods);
  values.Add("rubber_collector_type", RubberCollectorType);
  values.Add("shop_gems_for_random_unlock", ShopGemsForRandomUnlock);
  values.Add("pin_hide_version", PinHideVersion);
  values.Add("satisfy_version", SatisfyVersion);
  values.Add("auto_rubber_return", AutoRubberReturn);
  values.Add("color_blocks_version", ColorBlocksVersion);
  values.Add("end_level_gems_collection_type", EndLevelGemsCollectionType);
  values.Add("special_event", SpecialEvent);
  values.AddJson("connect_random_conditions_threshold", ConnectRandomConditionsThreshold);
  values.Add("lock_version", LockVersion);
}

void ChestRoomRemoteConfig::Values(RemoteValues& values) {
  values.Add("chest_room_default_items_values", ChestRoomDefaultItemsValues);
  values.Add("chest_room_best_reward_sequence", ChestRoomBestRewardSequence);
}

void TripleChestConfig::Values(RemoteValues& values) {
  values.Add("triple_chest_chances", TripleChestChances);
  values.Add("triple_chest_gems_prize", TripleChestGemsPrize);
  values.Add("triple_chest_gems_super_prize", TripleChestGemsSuperPrize);
  values.Add("triple_chest_best_reward_sequence", TripleChestBestRewardSequence);
  values.AddJson("triple_chest_show_periods", TripleChestShowPeriods);
}

void ChallengesConfig::Values(RemoteValues& values) {
  values.Add("big_level_challenge_type", BigLevelChallengeType);
  values.Add("first_challenge_is_free", _firstChallengeIsFree);
  values.AddJson("challenges_unlock_periods", ChallengesUnlockPeriods, Kept::AsReceived);
}

/// Every level needs a setting: what leads to none is left out, and where nothing is left, the game has its
/// own.
void LevelSettingsConfig::Values(RemoteValues& values) {
  values.Add("settings_intervals", SettingsIntervals);
  values.Add("settings", Settings);
  std::erase_if(SettingsIntervals, [](int length) { return length < 1; });
  std::erase(Settings, "");
  OmbKitGameConfig builtIn;
  if (SettingsIntervals.empty()) ToNumbers(builtIn.settings_intervals, SettingsIntervals);
  if (Settings.empty()) Settings = ToStringList(builtIn.settings, ',');
}

void SettingsConfig::Values(RemoteValues& values) {
  values.Add("sound", Sound);
  values.Add("music", Music);
  values.Add("gameplay_version", GameplayVersion);
}

void RacesConfig::Values(RemoteValues& values) {
  values.AddJson("duck_race_config", DuckRace, Kept::AsReceived);
  values.AddJson("duck_balloon_race_config", DuckBalloonRace, Kept::AsReceived);
}

RubberStackVersion LevelConfig::RubberStackVersion() const {
  return static_cast<Tornquil::RemoteConfig::RubberStackVersion>(IsRubberStackOnRubberChallenge());
}

EnvironmentPropsVersion LevelConfig::EnvironmentPropsVersion() const {
  using Version = Tornquil::RemoteConfig::EnvironmentPropsVersion;
  switch (_environmentPropsVersion) {
    case 1:
      return Version::None;
    case 2:
      return Version::Up;
    case 3:
      return Version::Bottom;
    default:
      return Version::All;
  }
}

/// Whether the groups hold what the preferences say.
static bool areGroupsFilled = false;

RemoteConfig::AllGroups& RemoteConfig::Groups() {
  static AllGroups groups;
  if (!std::exchange(areGroupsFilled, true)) ForEach(&IConfig::Init);
  return groups;
}

void RemoteConfig::ForEach(void (IConfig::*call)()) {
  std::apply([&](auto&... group) { ((group.*call)(), ...); }, Groups());
}

void RemoteConfig::InitConfigs() {
  isSaved = ToolKit::PrefsSaver::Deserialize<bool>(isSavedKey);
  areGroupsFilled = true;  // by the next line; otherwise `Groups` would read everything a first time
  ForEach(&IConfig::Init);
  if (!isSaved) SaveConfigs();
  isInit = true;
}

void RemoteConfig::SaveConfigs() {
  ForEach(&IConfig::Save);
  ToolKit::PrefsSaver::Serialize(true, isSavedKey);
  Preferences::Get().Save();
}

void RemoteConfig::ResetConfigs() {
  ForEach(&IConfig::Delete);
  ToolKit::PrefsSaver::Serialize(false, isSavedKey);
  Preferences::Get().Save();
}

bool RemoteConfig::IsSaved() {
  return isSaved;
}
bool RemoteConfig::IsInit() {
  return isInit;
}

}  // namespace Vadirivu::Tornquil::RemoteConfig
