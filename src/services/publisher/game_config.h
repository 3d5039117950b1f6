/*
 * Holds a flat record of settings whose initialisers are the built-in values, so a fresh one
 * already has an answer for its keys. `FIELDS` makes the members visible by name, and `FindValue`
 * uses that to turn a key into an int, a float or a text. The type of a member decides which of
 * the three comes back, so a change of type also changes what a reader has to expect.
 */
#pragma once

#include "engine/core/fields.h"
#include "engine/platform/preferences.h"

namespace Vadirivu {

/// What the publisher's SDK can change from afar, with the values that the game is built with. The names are
/// the remote keys; that of each int is also an A/B key. Texts are JSON, or lists with commas.
struct OmbKitGameConfig {
  // A text, though it looks like a number: `FindValue` returns "1" as a string here, and asking
  // that result for an int finds nothing.
  std::string active_zoom = "1";
  int version = 1;
  int big_level_challenge_type = 0;
  // Yes and no are ints as well, 1 and 0, so they are looked up like any other number.
  int first_challenge_is_free = 1;
  int environment_props_version = 0;
  int initial_rubbers_number_can_be_purchased_by_reward = 15;
  int initial_rubbers_number_can_be_purchased_by_gems = 10;
  int step_increasing_rubbers_number_per_purchase = 5;
  int gems_for_purchase_rubbers = 50;
  int gems_per_reward_purchase_on_rubber_challenge = 30;
  int step_increasing_gems_per_purchase = 10;
  int hints_per_reward = 5;
  int free_hints_on_start = 5;
  int gems_per_level = 10;
  int rubber_stack_version = 0;
  int rate_me_window_level = 2;
  int rubber_return_tutorial_count = 5;
  int triple_chest_gems_prize = 50;
  int triple_chest_gems_super_prize = 200;
  int rubber_challenge_buttons_version = 0;
  int rubber_challenge_version = 0;
  int rubber_challenge_item_move_up = 1;
  int reset_rubber_stack_on_start = 1;
  int rubber_collector_type = 0;
  int stack_collect_animation = 0;
  int pin_hide_version = 3;
  int hint_version = 0;
  int satisfy_version = 0;
  int main_menu_version = 2;
  // The key ends with a capital V2, while the next one has a small v1. Names are compared letter
  // by letter, so the case must stay as it is.
  int activate_input_on_main_menu_V2 = 1;
  int main_menu_v1_challenges_btn_version = 1;
  int shop_button_glow = 1;
  int shop_version = 0;
  int shop_gems_for_random_unlock = 300;
  int rubber_challenge_close_button = 0;
  int player_ranks = 0;
  int quest_screen_version = 0;
  int daily_reward_version = 0;
  int jigsaw_version = 0;
  int auto_rubber_return = 0;
  int level_menu = 1;
  int level_menu_level_unlock_animation = 1;
  int idler_version = 1;
  int color_blocks_version = 0;
  int end_level_gems_collection_type = 1;
  int sound = 1;
  int music = 0;
  int gameplay_version = 0;
  int art_version = 0;
  int duck_race_join_version = 0;
  int duck_balloon_challenge_join_version = 0;
  int finish_screen_version = 0;
  int special_event_button_version = 0;
  int finish_screen_filler_version = 0;
  int special_event = 0;
  int lock_version = 0;
  // The floats start here. Some have a whole number as their value, such as 3, but `FindValue`
  // still returns a float for them, and a reader that asks for an int gets nothing.
  float finish_screen_maybe_later_delay = 1.5f;
  float rubber_challenge_screen_maybe_later_delay = 0;
  float win_screen_challenge_maybe_later_delay = 3;
  float triple_chest_maybe_later_delay = 3;
  float chest_room_maybe_later_delay = 3;
  float shop_random_reward_animation_duration = 3;
  float challenge_screen_maybe_later_delay = 3;
  float hint_button_no_action_time = 5;
  float spawn_key_chance_on_level = 14;
  float rubber_challenge_tutorial_display_delay = 3;
  // Here a space follows each comma, while the names in `settings` have none. Whoever splits these
  // texts has to cope with both.
  std::string settings_intervals = "7, 7, 9, 9, 9, 11, 11, 11, 13, 13, 15";
  std::string settings = "Beach,Candyshop,Fashion,Kitchen,Office,RichWide";
  std::string chest_room_default_items_values = "25, 35";
  std::string chest_room_best_reward_sequence = "2, 3";
  std::string triple_chest_best_reward_sequence = "2, 3";
  // The three numbers add up to 100.
  std::string triple_chest_chances = "20, 30, 50";
  std::string levels_sequence;
  std::string rubber_challenge_items_sequence;
  std::string rubber_challenge_color_blocks_conditions;
  std::string challenges_sequence;
  // A raw string, so the quotes of the JSON need no backslashes. The text ends only at a bracket
  // followed by a quote, so that pair can't stand inside it.
  std::string rubber_challenge_announcer = R"({"showChance": 1, "cooldown": 0.8})";
  std::string puzzle_rubber_collapse_announcer = R"({"showChance": 1, "cooldown": 0.8})";
  // Both ends are the same, so the range holds a single value, 5.
  std::string roulette_pointer_stop_slots = R"({"from": 5, "to": 5})";
  // The two pieces are joined into one text by the compiler. The comma that parts the records
  // stands at the end of the first piece; without it the array would no longer be valid JSON.
  // Levels 1 to 5 have the interval 2, and those from 6 on have 1.
  std::string interstitial_display_periods = R"([{"fromLevel": 1, "toLevel": 5, "interval": 2}, )"
                                             R"({"fromLevel": 6, "toLevel": 1000, "interval": 1}])";
  // One object, not an array of ranges like the periods. Its `rewards` are a list within it, here
  // from the greatest to the smallest.
  std::string duck_race_config =
      R"({"duration_in_hours": 1, "unlock_level": 2, "levels_to_complete": 1, )"
      R"("rewards": [100, 50, 30], "enemy_min_completion_time": 40, "enemy_max_completion_time": 120, "offer_show_period": 1})";
  // It has the same keys as `duck_race_config`, but its own numbers: 12 hours instead of 1, and
  // 500, 300, 100 instead of 100, 50, 30. A key that is added to one isn't added to the other by
  // itself.
  std::string duck_balloon_race_config =
      R"({"duration_in_hours": 12, "unlock_level": 1, "levels_to_complete": 1, )"
      R"("rewards": [500, 300, 100], "enemy_min_completion_time": 40, "enemy_max_completion_time": 120, "offer_show_period": 1})";
  std::string challenges_unlock_periods = R"([{"fromLevel": 9, "toLevel": 1000, "interval": 7}])";
  std::string hint_button_display_periods = R"([{"fromLevel": 5, "toLevel": 1000, "interval": 1}])";
  std::string show_shop_periods = R"([{"fromLevel": 7, "toLevel": 1000, "interval": 7}])";
  std::string finish_screen_show_periods = R"([{"fromLevel": 0, "toLevel": 1000, "interval": 1}])";
  // The same range and interval as in `challenges_unlock_periods`, but a text of its own: changing
  // one leaves the other as it was.
  std::string triple_chest_show_periods = R"([{"fromLevel": 9, "toLevel": 1000, "interval": 7}])";
  // Each range starts one level after the end of the last, so no level up to 1000 is left out or
  // counted twice: 23 belongs to the first with the count 2, 24 to the second with 3, and 76 to
  // the last with 5. Move both neighbours when a border moves.
  std::string rubbers_on_level = R"([{"fromLevel": 0, "toLevel": 23, "count": 2}, )"
                                 R"({"fromLevel": 24, "toLevel": 48, "count": 3}, )"
                                 R"({"fromLevel": 49, "toLevel": 75, "count": 4}, )"
                                 R"({"fromLevel": 76, "toLevel": 1000, "count": 5}])";
  // These records have a `chance` besides the interval: it is 0 for levels 0 to 10, and 1 from
  // level 11 on. It is separate from the float `spawn_key_chance_on_level`.
  std::string spawn_key_periods_on_level =
      R"([{"fromLevel": 0, "toLevel": 10, "interval": 1, "chance": 0}, )"
      R"({"fromLevel": 11, "toLevel": 1000, "interval": 3, "chance": 1}])";
  std::string spawn_gem_periods_on_level =
      R"([{"fromLevel": 0, "toLevel": 500, "interval": 2, "chance": 0}])";
  std::string connect_random_conditions_threshold = R"([{"min": 27, "max": 50}])";
  std::string spawn_jigsaw_periods_on_level = R"([{"fromLevel": 4, "toLevel": 1000, "interval": 4}])";
  std::string rubber_challenge_show_periods = R"([{"fromLevel": 0, "toLevel": 1000, "interval": 1}])";
  // The only nested object among these texts: `limited_offer` has a `reward` of its own, 50,
  // beside the `ad_reward` of 30 outside it.
  std::string win_screen_config =
      R"({"ad_reward": 30, )"
      R"("limited_offer": {"is_enabled": 1, "skip_count_to_trigger": 3, "reward": 50, "duration": 3600}})";
  // Ints again, after the texts. Their place doesn't matter for a lookup, which goes by name
  // alone.
  int gift_btn_unlock_level_number = 25;
  int gift_btn_unlock_time = 12;
  int gift_btn_version = 0;
  int gift_btn_reward = 100;
  int rubber_challenge_offer_ad_animation_enabled = 1;
  int win_screen_effects_enabled = 1;

  // A new member must be added here too. `FindValue` sees only the fields that are visited, so it
  // would return nothing for a member that isn't listed, though the struct has it.
  FIELDS(active_zoom, version, big_level_challenge_type, first_challenge_is_free, environment_props_version,
         initial_rubbers_number_can_be_purchased_by_reward, initial_rubbers_number_can_be_purchased_by_gems,
         step_increasing_rubbers_number_per_purchase, gems_for_purchase_rubbers,
         gems_per_reward_purchase_on_rubber_challenge, step_increasing_gems_per_purchase, hints_per_reward,
         free_hints_on_start, gems_per_level, rubber_stack_version, rate_me_window_level,
         rubber_return_tutorial_count, triple_chest_gems_prize, triple_chest_gems_super_prize,
         rubber_challenge_buttons_version, rubber_challenge_version, rubber_challenge_item_move_up,
         reset_rubber_stack_on_start, rubber_collector_type, stack_collect_animation, pin_hide_version,
         hint_version, satisfy_version, main_menu_version, activate_input_on_main_menu_V2,
         main_menu_v1_challenges_btn_version, shop_button_glow, shop_version, shop_gems_for_random_unlock,
         rubber_challenge_close_button, player_ranks, quest_screen_version, daily_reward_version,
         jigsaw_version, auto_rubber_return, level_menu, level_menu_level_unlock_animation, idler_version,
         color_blocks_version, end_level_gems_collection_type, sound, music, gameplay_version, art_version,
         duck_race_join_version, duck_balloon_challenge_join_version, finish_screen_version,
         special_event_button_version, finish_screen_filler_version, special_event, lock_version,
         finish_screen_maybe_later_delay, rubber_challenge_screen_maybe_later_delay,
         win_screen_challenge_maybe_later_delay, triple_chest_maybe_later_delay, chest_room_maybe_later_delay,
         shop_random_reward_animation_duration, challenge_screen_maybe_later_delay,
         hint_button_no_action_time, spawn_key_chance_on_level, rubber_challenge_tutorial_display_delay,
         settings_intervals, settings, chest_room_default_items_values, chest_room_best_reward_sequence,
         triple_chest_best_reward_sequence, triple_chest_chances, levels_sequence,
         rubber_challenge_items_sequence, rubber_challenge_color_blocks_conditions, challenges_sequence,
         rubber_challenge_announcer, puzzle_rubber_collapse_announcer, roulette_pointer_stop_slots,
         interstitial_display_periods, duck_race_config, duck_balloon_race_config, challenges_unlock_periods,
         hint_button_display_periods, show_shop_periods, finish_screen_show_periods,
         triple_chest_show_periods, rubbers_on_level, spawn_key_periods_on_level, spawn_gem_periods_on_level,
         connect_random_conditions_threshold, spawn_jigsaw_periods_on_level, rubber_challenge_show_periods,
         win_screen_config, gift_btn_unlock_level_number, gift_btn_unlock_time, gift_btn_version,
         gift_btn_reward, rubber_challenge_offer_ad_animation_enabled, win_screen_effects_enabled)
};

/// The value of a key, if there is such a key.
std::optional<Engine::Preferences::Value> FindValue(OmbKitGameConfig& config, std::string_view key);

}  // namespace Vadirivu
