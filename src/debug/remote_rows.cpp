/*
 * Fills two pages of the debug menu: one lists the remote values as text or number rows, narrowed
 * by a search word, the other offers known variants by name. Both look values up with
 * AnyRemoteValue::Find each time a row is read, so a row shows a change made elsewhere. Both write
 * through Store, which brings the received configuration, the saved preferences and the live
 * values with that key up to date together.
 */
#include <set>

#include "debug/screen.h"
#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_value.h"

// The remote values, and with them the variants of features that this player has. A changed value stays until
// the program has another version.

namespace Vadirivu::Debug {

namespace {

using Form = AnyRemoteValue::Form;

/// In one line, as JSON may come in several.
std::string ToText(const Form& form) {
  // Works for whichever type the form holds, as long as fmt can format it.
  auto text = std::visit([](auto& value) { return fmt::format("{}", value); }, form);
  // Each line break goes together with the blanks and breaks after it, so a brace, a break, two
  // spaces and a word become brace, space, word. If nothing else follows, find_first_not_of gives
  // npos and replace stops at the end of the text.
  for (std::size_t end; (end = text.find('\n')) != text.npos;)
    text.replace(end, text.find_first_not_of(" \n", end) - end, " ");
  return text;
}

void Store(const std::string& key, Form form) {
  auto& sent = OmbKit::Get().gameConfig;
  // Only an entry that is already there is changed; an unknown key is not added. The form is
  // copied here because the store takes it by move below, so this has to come first.
  if (auto found = sent.find(key); found != sent.end()) found->second = form;  // the start only asks for this
  auto& store = Engine::Preferences::Get();
  store.Set(key, std::move(form));
  store.Save();
  // Goes through all values without stopping at the first match, as nothing here rules out two
  // with the same key.
  for (auto* value : AnyRemoteValue::All())
    if (value->key == key) value->Read();
}

// The key must be one that Find knows, since the result is used at once. The kind of row is
// settled when the page is filled, from the form that the value has then.
void AddValue(Page& page, const std::string& key) {
  auto get = [key] { return ToText(*AnyRemoteValue::Find(key)); };
  auto form = AnyRemoteValue::Find(key);
  if (std::holds_alternative<std::string>(*form)) {
    page.Text(key, get, [key](auto& text) { Store(key, text); });
  } else {
    // Remembered so that a changed number keeps its type: 3 is saved as an int in a whole row and
    // as a float in any other. In a whole row 3.7 is cut to 3.
    bool isWhole = std::holds_alternative<int>(*form);
    page.Number(
        key, [get] { return std::strtod(get().c_str(), nullptr); },
        [key, isWhole](double number) {
          Store(key, isWhole ? Form(static_cast<int>(number)) : Form(static_cast<float>(number)));
        });
  }
}

// Lives outside the page because the page is filled anew after each search, and the search row
// keeps a reference to it.
std::string searched;

// The set sorts the keys and shows a key once even if it is both a live value and in the
// configuration. The search respects upper and lower case.
const Rows remote("Remote", [](Page& page) {
  AddSearch(page, "Remote", searched);
  std::set<std::string> keys;
  for (auto* value : AnyRemoteValue::All()) keys.insert(value->key);
  for (auto& [key, value] : OmbKit::Get().gameConfig) keys.insert(key);
  for (auto& key : keys)
    if (key.find(searched) != key.npos) AddValue(page, key);
});

/// Values that choose between looks or rules, with what each number stands for. They count from the next board or
/// screen on.
struct Variant {
  // The key finds the remote value; the name is what the row shows.
  const char *key, *name;
  std::vector<std::pair<int, const char*>> choices;
};
const std::vector<Variant>& Variants() {
  // Static, as the rows of the page keep references to these entries. The order of the choices is
  // the order on the screen and need not follow the numbers: "main_menu_version" begins with 2.
  static const std::vector<Variant> all{
      {"art_version", "Time of day", {{0, "day"}, {1, "night"}}},
      {"rubber_stack_version", "Bands of a level", {{0, "dish"}, {1, "bar"}}},
      {"rubber_collector_type", "Way into the dish", {{0, "flight"}, {1, "drop"}}},
      {"stack_collect_animation", "Dish that gets a band", {{0, "swells"}, {1, "rocks"}}},
      {"main_menu_version", "Before a level", {{2, "nothing"}, {1, "tap to play"}}},
      {"activate_input_on_main_menu_V2", "First touch", {{1, "moves"}, {0, "only starts"}}},
      {"level_menu", "Between levels", {{0, "no map"}, {1, "map"}, {2, "list"}}},
      {"level_menu_level_unlock_animation", "Way to a new level", {{0, "short"}, {1, "long"}}},
      {"level_counter_version", "Level's number", {{0, "words"}, {1, "boxes"}}},
      {"counters_version", "Counters", {{0, "column"}, {1, "row"}}},
      {"environment_props_version",
       "Things beside a board",
       {{0, "all"}, {1, "none"}, {2, "above"}, {3, "below"}}},
      {"pin_hide_version", "Free pins", {{0, "stay"}, {1, "burst"}, {2, "sink at once"}, {3, "sink"}}},
      {"gameplay_version", "Last pins", {{0, "one by one"}, {1, "together"}}},
      {"lock_version", "Locked bands", {{0, "pale"}, {1, "dark"}}},
      {"hint_version", "Hints", {{0, "in stock"}, {1, "for films"}}},
      {"finish_screen_version",
       "Win",
       {{0, "by level"},
        {1, "three times"},
        {2, "skin"},
        {3, "wheel"},
        {4, "roulette"},
        {5, "offer, always"},
        {6, "offer"}}},
      {"finish_screen_filler_version", "Bar of a win", {{0, "skin"}, {1, "place"}}},
      {"shop_version", "Skin shop", {{0, "gems"}, {1, "films"}, {2, "rare skins"}}},
      {"challenge_selector_version", "Challenges", {{0, "cards"}, {1, "list"}}},
      {"rubber_challenge_version", "Behind a visit", {{0, "ground"}, {1, "picture"}}},
      {"rubber_challenge_buttons_version", "Larger button of an offer", {{0, "film"}, {1, "bands"}}},
      {"special_event_button_version", "Button of the event", {{0, "violet"}, {1, "golden"}}},
      {"color_blocks_version", "Carried bands", {{2, "shown by hand"}, {0, "shown on boards"}}},
      {"rubber_challenge_close_button", "Visits can be closed", {{0, "no"}, {1, "yes"}}},
      {"quest_screen_version", "Quests", {{0, "none"}, {1, "one by one"}, {2, "daily"}}},
      {"daily_reward_version", "Daily gift", {{0, "no"}, {1, "yes"}}},
      {"jigsaw_version", "Pictures", {{0, "no"}, {1, "yes"}}},
      {"idler_version", "Toy shop", {{0, "no"}, {1, "yes"}}},
      {"satisfy_version", "Name at the start", {{0, "plain"}, {1, "put together"}}},
  };
  return all;
}

const Rows variants("Variants", [](Page& page) {
  for (auto& variant : Variants()) {
    std::vector<std::string> names;
    for (auto& [value, name] : variant.choices) names.emplace_back(name);
    // The row deals in places within the list, the remote value in numbers, so both functions
    // translate. For "main_menu_version" the number 1 is at place 1, but the number 2 is at place
    // 0.
    page.Choice(
        variant.name, names,
        [&variant] {
          // No variant uses -1 as a number, so a key without a value matches no choice and none is
          // marked.
          int now = -1;
          if (auto form = AnyRemoteValue::Find(variant.key)) FromForm(*form, now);
          auto found = std::ranges::find(variant.choices, now, [](auto& choice) { return choice.first; });
          return found == variant.choices.end() ? -1 : static_cast<int>(found - variant.choices.begin());
        },
        [&variant](int place) {
          // The way back from place to number: place 0 of "main_menu_version" stores 2. It is an
          // int, so the value is saved as a whole number.
          Store(variant.key, variant.choices[static_cast<std::size_t>(place)].first);
        });
  }
});

}  // namespace

}  // namespace Vadirivu::Debug
