#pragma once

#include "framework/module.h"
#include "toolkit/id.h"

// Ads, statistics and texts of the publisher. Data names events and ad placements by their ids in the key
// settings (assets/services/omb_kit_settings.json):
//
//   OmbKitWrapper::TrackEvent(levelWon);                                 // EventKey levelWon, filled by data
//   if (co_await OmbKitWrapper::AsyncShowRewarded(hintAd, Token())) AddHints();

namespace Vadirivu::ToolKit {

/// In the order of the file: the first key counts for ids that have none.
using KeyContainers = ListedDictionary<ID, std::string>;

struct OmbKitSettings {
  KeyContainers rewardedKeys, interstitialKeys, eventKeys, softCurrencyKeys;
  ListedDictionary<std::string, std::string> localizationFallback;
  std::string rewardedPrefix = "ad_rewarded_", interstitialPrefix = "ad_interstitial_",
              eventPrefix = "event_", softCurrencyPrefix = "soft_", firstTutorialKey = "Tutorial",
              levelKey = "Level";

  static const OmbKitSettings& I();

  // An id that the list doesn't have gives the first key; an empty list gives "unknown".
  std::string GetEventKey(int id) const;
  std::string GetInterstitialKey(int id) const;
  std::string GetRewardedKey(int id) const;
  std::string GetSoftCurrencyKey(int id) const;

  const std::string& GetFirstTutorialKey() const { return firstTutorialKey; }
  std::string GetLevelKey(int number) const;  // "Level 12"
  /// Without a text it returns the key itself.
  std::string GetFallbackLocalizationString(const std::string& key) const;

  /// Texts of a mode that comes with its own, asked after the settings' own.
  static inline const ListedDictionary<std::string, std::string>* idlerLocalizationFallBack = nullptr;

  FIELDS(rewardedKeys, interstitialKeys, eventKeys, softCurrencyKeys, localizationFallback, rewardedPrefix,
         interstitialPrefix, eventPrefix, softCurrencyPrefix, firstTutorialKey, levelKey)
};

/// An id of the key settings, which reads as the name that the SDK wants.
template <std::string (OmbKitSettings::*getKey)(int) const>
struct SettingsKey {
  ID key;
  operator std::string() const { return (OmbKitSettings::I().*getKey)(key); }
  friend void Visit(Engine::FieldVisitor& visitor, SettingsKey& value) { Visit(visitor, value.key); }
};
using EventKey = SettingsKey<&OmbKitSettings::GetEventKey>;
using InterstitialKey = SettingsKey<&OmbKitSettings::GetInterstitialKey>;
using RewardedKey = SettingsKey<&OmbKitSettings::GetRewardedKey>;
using SoftCurrencyKey = SettingsKey<&OmbKitSettings::GetSoftCurrencyKey>;

}  // namespace Vadirivu::ToolKit

namespace Vadirivu::Tornquil::OmbKitWrapping {

enum class MessageType { RewardIsNotAvailable, RewardError };

class OmbKitWrapper {
 public:
  static void Init();

  // Statistics. While tracking is off, nothing is sent.
  static void SetActiveTracking(bool isActive) { TrackingIsActive = isActive; }
  static inline bool TrackingIsActive = true;

  static void TrackTutorialStep(const std::string& tutorialName, const std::string& stepName);
  /// Only the first two levels are a tutorial: later ones report nothing.
  static void TrackLevelStep(int level, const std::string& event);
  static void TrackInitEvent(const std::string& key);
  /// The challenge number is -1 in the main levels, of which only the first 300 are reported.
  static void TrackStartLevel(int levelNumber, int challengeNumber);
  static void TrackCompleteLevel(int levelNumber, int challengeNumber, int score);
  static void TrackLoseLevel(int levelNumber, int challengeNumber, int score);
  static int CalcNumberModifier(int levelNumber, int challengeNumber);
  static void TrackRestartLevel(int levelNumber);
  static void TrackRestartChallenge(int challengeId, int challengeNumber);
  static void TrackSoftIncome(int amount, int total, const std::string& place);
  static void TrackSoftOutcome(int amount, int total, const std::string& place);
  static void TrackEvent(const std::string& name);
  static void TrackEvent(const std::string& name, int value);
  static void TrackEvent(const std::string& name, const std::string& value);
  static void TrackEvent(const std::string& name, int first, int second);
  static void TrackEvent(const std::string& name, int first, int second, int third);
  static void TrackLevelActions(int levelNumber, int total, int successful, int failed,
                                const std::string& percentage);
  static void TrackChallengeActions(int challengeId, int challengeNumber, int total, int successful,
                                    int failed, const std::string& percentage);

  // Ads

  /// Whether the player has earned the reward. When there is no ad or it fails, a message tells him. What is
  /// booked in the frame in which it ends is saved with it. Buttons do all of it: see `OfferFilm`.
  static Task<bool> AsyncShowRewarded(std::string placement, CancellationToken token = {});
  /// Ends at once when there is none.
  static Task<> AsyncShowInterstitial(std::string placement, CancellationToken token = {});
  static bool GetRewardAvailable(const std::string& placement);
  static void ShowBanner();
  static void HideBanner();
  /// Each `OnBeforeAd` has its `OnAfterAd`, whatever comes between.
  static inline Signal<> OnBeforeAd, OnAfterAd, RewardAdsShown;

  // Texts

  static std::string GetLocalizedString(const std::string& key);
  /// With the number where the text has "^". Of "level|levels" it takes the form that goes with the number.
  static std::string GetLocalizedString(const std::string& key, int number);
  /// The same for what is more than a number: "3/4", "+20".
  static std::string GetLocalizedString(const std::string& key, const std::string& value);
  /// Shows a short message in passing.
  static void ShowMessage(MessageType type);
  /// For the screen that shows them: a text, and the question that it answers, whose place it takes.
  static inline Signal<const std::string&, const std::string&> MessageRequested;
};

}  // namespace Vadirivu::Tornquil::OmbKitWrapping

namespace Vadirivu {
using Tornquil::OmbKitWrapping::OmbKitWrapper;
}
