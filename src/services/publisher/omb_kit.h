#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/platform/preferences.h"

namespace Vadirivu {

/// Remote values that differ from those that the game is built with, by their keys. Features read them
/// through `RemoteValue`.
using OmbKitGameConfig = std::map<std::string, Engine::Preferences::Value>;

/// The publisher's numbers. Each file of texts tells its own; here stand only those that the code names.
enum class OmbKitLanguage { English = 10, French = 14, German = 15 };

/// A language of the game: each file in `assets/services/texts/` is one.
struct Language {
  std::string code, name;  // "de", as devices call it and its file; "German"
  OmbKitLanguage number{};

  static const std::vector<Language>& All();
};

/// The publisher's SDK: ads, statistics, remote values, texts. This base class is a device without any of it.
/// Features go through `OmbKitWrapper`; only the start-up and the settings speak with it directly.
class OmbKit {
 public:
  /// The one in use: a stand-in, unless another was set.
  static OmbKit& Get();
  /// It must outlive its use; null brings the stand-in back.
  static void Use(OmbKit* kit);

  virtual ~OmbKit() = default;

  /// The values that it has received, which may change from start to start.
  OmbKitGameConfig gameConfig;
  /// A whole number among them, if it was sent.
  std::optional<int> configNumber(const std::string& key) const {
    auto found = gameConfig.find(key);
    auto* number = found == gameConfig.end() ? nullptr : std::get_if<int>(&found->second);
    return number ? std::optional(*number) : std::nullopt;
  }
  virtual float initializedProgress() { return 1; }
  /// The remote values have come.
  bool isReady() { return initializedProgress() >= 0.6f; }

  // Statistics
  void trackTutorialStep(const std::string& tutorial, const std::string& step) {
    Report("tutorial step", {tutorial, step});
  }
  void trackTutorialCompleted() { Report("tutorial completed", {}); }
  void trackLevelStarted(int level) { Report("level started", {std::to_string(level)}); }
  void trackLevelCompleted(int level, std::int64_t score) {
    Report("level completed", {std::to_string(level), std::to_string(score)});
  }
  void trackLevelFailed(int level, std::int64_t score) {
    Report("level failed", {std::to_string(level), std::to_string(score)});
  }
  void trackEvent(const std::string& name, std::vector<std::string> values = {}) {
    values.insert(values.begin(), name);
    Report("event", values);
  }
  void trackSoftIncome(std::int64_t amount, std::int64_t total, const std::string& place) {
    Report("soft income", {std::to_string(amount), std::to_string(total), place});
  }
  void trackSoftOutcome(std::int64_t amount, std::int64_t total, const std::string& place) {
    Report("soft outcome", {std::to_string(amount), std::to_string(total), place});
  }
  void trackRewardedOffer(const std::string& placement) { Report("rewarded offer", {placement}); }
  /// The player has left something unfinished that can go on later.
  void trackChunkCompleted() { Report("chunk completed", {}); }
  void trackApplicationLoaded() { Report("application loaded", {}); }

  virtual bool isRewardedAvailable(const std::string& /*placement*/) { return false; }
  /// `onClosed` is called once, with whether the reward was earned.
  virtual void showRewarded(const std::string& /*placement*/, std::function<void(bool)> onClosed) {
    onClosed(false);
  }
  virtual bool isInterstitialAvailable(const std::string& /*placement*/) { return false; }
  /// False when it shows nothing; then `onClosed` never comes.
  virtual bool showInterstitial(const std::string& /*placement*/, std::function<void()> /*onClosed*/) {
    return false;
  }
  virtual void showBanner() {}
  virtual void hideBanner() {}

  /// The key itself when there is no text for it.
  virtual std::string getLocalizedString(const std::string& key) { return key; }
  /// Texts that are asked for from now on are in this language.
  virtual void setLanguage(OmbKitLanguage /*language*/) {}

  virtual void openSupportPage() {}
  virtual void openRatePrompt() {}
  /// Whether the player can withdraw his consent.
  virtual bool isGdprApplicable() { return false; }
  virtual void revokeGdprConsent() {}

 protected:
  virtual void Track(const std::string& /*what*/, const std::vector<std::string>& /*values*/) {}

 private:
  /// The game goes on even if this fails.
  void Report(const std::string& what, const std::vector<std::string>& values);
};

}  // namespace Vadirivu
