/*
 * Adds rows for what the whole game shares: purse, clock, speed, camera, sound, language, test
 * group and saves. Most rows read and write the service itself and keep no copy; the lead of the
 * clock and the chosen sound of a band are remembered here, in ahead and version. Changes of the
 * clock go through GoAhead(), and both buttons for saves go through Restart().
 */
#include <chrono>

#include "debug/screen.h"
#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/simulated_ad.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"
#include "toolkit/date_time.h"

// Rows that belong to no single mode.

namespace Vadirivu::Debug {

namespace {

// What the player owns

void AddCurrency(Page& page, const char* name, Currency currency) {
  page.Number(
      name, [currency] { return Purse::Get(currency); },
      [currency](int amount) { Purse::Set(currency, amount); });
}

const Rows purse("Purse", [](Page& page) {
  AddCurrency(page, "Gems", Currency::Gems);
  AddCurrency(page, "Keys", Currency::Keys);
  AddCurrency(page, "Bands", Currency::Bands);
  AddCurrency(page, "Hammers", Currency::Hammers);
  AddCurrency(page, "Coins", Currency::Dollars);
  // Rows are taken by position: 3 is Hammers and 4 is Coins, counted from 0 in the order of the
  // calls above. A row added before them shifts both numbers. The copies are made while the page
  // is built, so this button has to come after those rows.
  page.Button("1000 hammers, 1000 coins", [hammers = page.rows[3], coins = page.rows[4]] {
    for (auto& row : {hammers, coins}) row.set("1000");
  });
});

// Time

double ahead = 0;  // seconds

/// The whole game reads this clock.
void GoAhead(double seconds) {
  // The clock from before is fetched once, at the first call. Were it fetched each time, a second
  // call would wrap the clock that is already ahead and count the lead twice. So seconds is the
  // whole lead: 3600 and then 7200 makes two hours, not three, and 0 returns to the former clock.
  static const std::function<double()> clock = DateTime::Clock ? DateTime::Clock : [] {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
  };
  ahead = seconds;
  DateTime::Clock = [] { return clock() + ahead; };
}

std::string Clock() {
  auto ticks = DateTime::Now().ticks;
  // sys_days counts from 1970, so the days before it are taken off first: day 719163 shows as
  // 1970-01-02.
  std::chrono::year_month_day date(std::chrono::sys_days(std::chrono::days(ticks / DateTime::Day - 719162)));
  return fmt::format("{}-{:02}-{:02} {:02}:{:02}", int(date.year()), unsigned(date.month()),
                     unsigned(date.day()), ticks / DateTime::Hour % 24, ticks / DateTime::Minute % 60);
}

// Must keep the order and number of the labels in the row "Speed", as a choice is an index into
// both: 2 stands for 0.25. A speed that is not in the table yields 8, one past the last label.
constexpr float speeds[] = {0, 0.1f, 0.25f, 0.5f, 1, 2, 4, 10};

const Rows time("Time", [](Page& page) {
  auto& speed = Engine::FrameLoop::Get().timeScale;
  page.Choice(
      "Speed", {"0", "0.1", "0.25", "0.5", "1", "2", "4", "10"},
      [&speed] { return std::ranges::find(speeds, speed) - speeds; },
      [&speed](int choice) { speed = speeds[choice]; });
  page.Fact("Clock", Clock);
  page.Number("Hours ahead", [] { return ahead / 3600; }, [](double hours) { GoAhead(hours * 3600); });
  // Adds to the present lead, so presses add up: from 2 hours ahead to 26, then to 50.
  page.Button("A day later", [] { GoAhead(ahead + 24 * 3600); });
});

const Rows films("Tools", [](Page& page) { page.Switch("Films", SimulatedAd::areThereAny); });

// What is seen and heard

const Rows camera("View", [](Page& page) {
  auto& camera = CameraRig();
  page.Number(
      "Zoom", [&camera] { return camera.bounds->zoom; },
      [&camera](float zoom) {
        // Both fields are set before Refresh(), so that it finds the new zoom switched on.
        camera.bounds->useZoom = true;
        camera.bounds->zoom = zoom;
        camera.bounds->Refresh();
      });
  page.Button("Shake the camera", [&camera] { camera.shake->Play(); });
});

int version = 0;

const Rows sound("Sound", [](Page& page) {
  page.Switch("Mute sounds", Sound::Mute);
  page.Switch("Mute music", Sound::MusicMute);
  page.Switch("Knocks", Haptics::isOn);
  page.Choice(
      "Sound of a band that flies", {"0", "1", "2", "3"}, [] { return version; },
      [](int chosen) {
        version = chosen;
        // Plays the sound right after the switch, so that the choice is heard without a band
        // having to fly.
        Sound::Switch(SoundType::RubberRemove, version);
        Sound::PlaySound(SoundType::RubberRemove);
      });
});

// Texts

const Rows texts("Texts", [](Page& page) {
  auto& languages = Language::All();
  std::vector<std::string> names;
  for (auto& known : languages) names.push_back(known.name.substr(0, 3));
  page.Choice(
      "Language", names,
      [&languages] {
        // The current language is found by its full name, not by the shortened one on the button.
        // If no name matches, the index is one past the last.
        auto spoken = OmbKit::Get().getLocalizedString("language");
        return std::ranges::find(languages, spoken, &Language::name) - languages.begin();
      },
      [&languages](int chosen) { OmbKit::Get().setLanguage(languages[chosen].number); });
});

// Groups of testers

constexpr const char* groupKey = "abcd_test";

const KeptRows groups("Remote", [](Page& page) {
  static const std::vector<std::string> letters{"A", "B", "C", "D", "None"};
  auto& store = Engine::Preferences::Get();
  page.Choice(
      "Test group", letters,
      [&store] {
        // "C" shows as 2. A stored text that is none of the letters shows as 4, "None".
        auto found = std::ranges::find(letters, store.Text(groupKey));
        return found == letters.end() ? 4 : found - letters.begin();
      },
      [&store](int letter) {
        store.Set(groupKey, letter < 4 ? letters[letter] : "");
        store.Save();
      });
});

// Saves

void Restart(std::function<void()> between = {}) {
  Engine::Application::StartScene("debug/game.json", std::move(between));
}

const Rows saves("Saves", [](Page& page) {
  page.Button("Start the game anew", [] { Restart(); });
  page.Button("Clear all saves", [] {
    // The deletion is handed to the restart as its step in between, not done at the press itself.
    // The test group lies in the same store and is lost as well.
    Restart([] {
      Engine::Preferences::Get().DeleteAll();
      Engine::Preferences::Get().Save();
    });
  });
});

}  // namespace

}  // namespace Vadirivu::Debug
