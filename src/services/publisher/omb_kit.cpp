#include "services/publisher/omb_kit.h"

#include <filesystem>

#include "engine/assets/data.h"
#include "engine/core/log.h"
#include "engine/core/task.h"
#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "engine/text/font.h"
#include "services/publisher/publisher_screens.h"
#include "services/publisher/simulated_ad.h"
#include "services/remote/json.h"

namespace Vadirivu {

namespace {

using Texts = Engine::ListedDictionary<std::string, std::string>;

constexpr const char* textsFolder = "services/texts";

std::string FileOf(const std::string& language) {
  return fmt::format("{}/{}.json", textsFolder, language);
}
Texts TextsOf(const std::string& language) {
  Texts texts;
  Engine::ReadData(FileOf(language), texts);
  return texts;
}

/// Lists and records are sent as texts.
struct RemoteValueData {
  Engine::Preferences::Value value;

  friend void Visit(Engine::FieldVisitor& visitor, RemoteValueData& sent) {
    visitor.Link(&sent, [](Engine::DataReader& reader, void* sent) {
      static_cast<RemoteValueData*>(sent)->value = ToValue(*reader.Given());
    });
  }
  // Whole numbers stay ints and other numbers become floats, so 3 and 3.5 arrive as different
  // types. What is neither a number nor a text is written back as JSON, for its reader to parse.
  static Engine::Preferences::Value ToValue(const Engine::Data& data) {
    using enum Engine::Data::Kind;
    if (data.kind == Integer) return static_cast<int>(data.integer);
    if (data.kind == Number) return static_cast<float>(data.number);
    return data.kind == Text ? data.text : ToJson(data);
  }
};

/// Plays the publisher where there is none: remote values and texts come from files, statistics go into the
/// log, and ads are played by `SimulatedAd`. There is always one.
class StandIn final : public OmbKit {
 public:
  StandIn() {
    Engine::ListedDictionary<std::string, RemoteValueData> sent;
    Engine::ReadData("services/remote_config.json", sent);
    for (auto& [key, data] : sent) gameConfig[key] = data.value;
    Speak(LanguageOfPlayer());
  }

  bool isRewardedAvailable(const std::string&) override { return SimulatedAd::areThereAny; }
  void showRewarded(const std::string& placement, std::function<void(bool)> onClosed) override {
    SimulatedAd::Play({placement, std::move(onClosed)});
  }
  bool isInterstitialAvailable(const std::string&) override { return SimulatedAd::areThereAny; }
  bool showInterstitial(const std::string& placement, std::function<void()> onClosed) override {
    // An interstitial pays nothing, so the result that a simulated ad reports is dropped.
    SimulatedAd::Play({placement, [onClosed = std::move(onClosed)](bool) { onClosed(); }, false});
    return true;
  }
  std::string getLocalizedString(const std::string& key) override {
    auto* text = _texts.Find(key);
    return text ? *text : key;
  }
  void setLanguage(OmbKitLanguage language) override {
    // An unknown number falls back to English instead of leaving the texts as they were.
    auto known = std::ranges::find(Language::All(), language, &Language::number);
    Speak(known == Language::All().end() ? "en" : known->code);
  }
  void openSupportPage() override {
    Track("support page", {});
    // Without a screen for it the wish is remembered in this flag; with one, the flag is cleared
    // before the screen opens.
    PublisherScreens::IsSupportAwaited = !PublisherScreens::Support;
    if (PublisherScreens::Support) PublisherScreens::Support();
  }
  void openRatePrompt() override {
    Track("rate prompt", {});
    if (PublisherScreens::Rate)
      PublisherScreens::Rate([this](int stars) { Track("rated", {std::to_string(stars)}); });
  }
  // Consent counts as given until it is revoked, as the missing entry reads as 1. After that
  // `Track` writes nothing more.
  bool isGdprApplicable() override { return Engine::Preferences::Get().Int(consentKey, 1) == 1; }
  void revokeGdprConsent() override {
    Engine::Preferences::Get().Set(consentKey, 0);
    Engine::Preferences::Get().Save();
  }

 private:
  static constexpr const char* consentKey = "publisher_consent";

  void Track(const std::string& what, const std::vector<std::string>& values) override {
    if (!isGdprApplicable()) return;
    std::string line;
    for (auto& value : values) line += " " + value;
    Engine::LogInfo("{}:{}", what, line);
  }

  /// The first of the player's languages that the game has.
  static std::string LanguageOfPlayer() {
    auto files = Engine::AssetsIn(textsFolder);
    // The order of the device's languages decides, not that of the files: with "pt", "fr", "de" on
    // the device and files for "de" and "fr", it is "fr".
    for (auto& spoken : Engine::Application::languages)
      if (std::ranges::count(files, FileOf(spoken))) return spoken;
    return "en";
  }
  void Speak(const std::string& language) {
    _texts = TextsOf(language);
    // Read before the English texts fill the gaps. Otherwise a language without a font of its own
    // would take the one named in the English file.
    auto* font = _texts.Find("font");
    Engine::Font::ofLanguage = font ? *font : "";
    for (auto& [key, text] : TextsOf("en")) _texts.Add(key, text);  // what the other lacks
  }

  Texts _texts;
};

OmbKit* inUse = nullptr;

// The ad is taken by value, so it lives in the coroutine until the wait is over, long after `Play`
// has returned. It then counts as watched to its end.
Engine::Task<> CloseSoon(SimulatedAd::Ad ad) {
  co_await Engine::Delay(0.5f, {}, false);
  ad.onClosed(true);
}

}  // namespace

const std::vector<Language>& Language::All() {
  // The files are read at the first call only; later calls return the same list.
  static const auto all = [] {
    std::vector<Language> all;
    for (auto& file : Engine::AssetsIn(textsFolder)) {
      auto code = std::filesystem::path(file).stem().string();
      auto texts = TextsOf(code);
      auto name = texts.Get("language");
      int number = std::atoi(texts.Get("publisher_number").c_str());
      // The language is listed all the same. A missing or unreadable number becomes 0, and
      // `setLanguage` can't tell such a file by its number.
      if (name.empty() || !number) Engine::LogError("{} lacks its language or publisher_number", file);
      all.push_back({code, name, static_cast<OmbKitLanguage>(number)});
    }
    return all;
  }();
  return all;
}

OmbKit& OmbKit::Get() {
  // Made at the first call, even if another kit is in use, so that it is there when `Use` gets
  // null.
  static StandIn standIn;
  return inUse ? *inUse : standIn;
}
void OmbKit::Use(OmbKit* kit) {
  inUse = kit;
}

void OmbKit::Report(const std::string& what, const std::vector<std::string>& values) {
  try {
    // `Track` is virtual and may run a real publisher's code, so what it throws ends here in the
    // log.
    Track(what, values);
  } catch (const std::exception& error) {
    Engine::LogError("a report to the publisher is lost, {}: {}", what, error.what());
  }
}

void SimulatedAd::Play(Ad ad) {
  if (Screen) return Screen(std::move(ad));
  CloseSoon(std::move(ad)).Forget();
}

}  // namespace Vadirivu
