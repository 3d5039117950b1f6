/*
 * Stands between the game's features and the publisher: it adds key names from a settings file, a
 * switch for statistics, signals around ads, and plural forms for texts. `Init` restores the
 * switch, and the tracking methods ask it before they pass anything on. An ad raises `OnBeforeAd`,
 * waits for the publisher's callback through a shared `AdState`, and then raises `OnAfterAd`, so
 * that whatever was paused for it can go on. Texts come from the publisher first and from the
 * settings' fallbacks second.
 */
#include "services/publisher/omb_kit_wrapper.h"

#include "services/publisher/omb_kit.h"
#include "services/saving/static_savers.h"

namespace Vadirivu::ToolKit {

namespace {

// An id without a key gets the first key of the list, and an empty list gives "unknown", so the
// caller always has something to send.
std::string FindKey(const KeyContainers& keys, int id) {
  for (auto& [known, key] : keys)
    if (known == id) return key;
  // With -1 the caller asks for the first key on purpose, so that isn't logged.
  if (id != -1 && !keys.empty())
    LogError("omb_kit_settings.json has no key \"{}\"", ID::NameOf(id));  // a misspelt name
  return keys.empty() ? "unknown" : keys[0].second;
}

}  // namespace

const OmbKitSettings& OmbKitSettings::I() {
  static const OmbKitSettings settings = [] {
    OmbKitSettings read;
    Engine::ReadData("services/omb_kit_settings.json", read);
    return read;
  }();
  return settings;
}

std::string OmbKitSettings::GetEventKey(int id) const {
  return eventPrefix + FindKey(eventKeys, id);
}
std::string OmbKitSettings::GetInterstitialKey(int id) const {
  return interstitialPrefix + FindKey(interstitialKeys, id);
}
std::string OmbKitSettings::GetRewardedKey(int id) const {
  return rewardedPrefix + FindKey(rewardedKeys, id);
}
std::string OmbKitSettings::GetSoftCurrencyKey(int id) const {
  return softCurrencyPrefix + FindKey(softCurrencyKeys, id);
}
std::string OmbKitSettings::GetLevelKey(int number) const {
  return levelKey + " " + std::to_string(number);
}

std::string OmbKitSettings::GetFallbackLocalizationString(const std::string& key) const {
  // The order is the precedence: a key in both is answered by the first. The second is a pointer
  // that may be null, and is then passed over.
  for (auto* texts : {&localizationFallback, idlerLocalizationFallBack})
    if (texts)
      for (auto& [name, text] : *texts)
        if (name == key) return text;
  return key;
}

}  // namespace Vadirivu::ToolKit

namespace Vadirivu::Tornquil::OmbKitWrapping {

namespace {

constexpr const char* trackingStateKey = "TRACKING_STATE_KEY";
constexpr int challengeModifier = 300;       // the last main level that is reported; challenges follow it
constexpr int challengeNumberModifier = 10;  // levels that each challenge may have

// A challenge number of -1 stands for a main level. Those above 300 aren't reported, because their
// numbers would run into those of the challenges.
bool IsTracked(int levelNumber, int challengeNumber) {
  return OmbKitWrapper::TrackingIsActive && (challengeNumber != -1 || levelNumber <= challengeModifier);
}

struct AdState {
  bool isClosed = false, isSuccess = false;
};

/// Whoever has waited for a film books what it pays at once.
Task<> SaveWithThisFrame() {
  co_await NextFrame({}, Phase::PostLateUpdate);
  Saver().Save();
}

// `OnAfterAd` is raised on both ways out, also when the token cancels the wait. Otherwise those
// who heard `OnBeforeAd` would wait for the end of the ad for ever. The exception then goes on to
// the caller.
Task<> WaitForClose(std::shared_ptr<AdState> ad, CancellationToken token) {
  try {
    co_await WaitUntil([&] { return ad->isClosed; }, token);
  } catch (...) {
    OmbKitWrapper::OnAfterAd.Raise();
    throw;
  }
  OmbKitWrapper::OnAfterAd.Raise();
}

}  // namespace

void OmbKitWrapper::Init() {
  using SDK::Systems::PrefsSaver;
  // A saved switch wins over the built-in one. At the first start the built-in value is saved, so
  // a later change of it in the code doesn't reach players who already have an entry.
  if (PrefsSaver::HasData<bool>(trackingStateKey)) {
    TrackingIsActive = PrefsSaver::Deserialize<bool>(trackingStateKey);
  } else {
    PrefsSaver::Serialize(TrackingIsActive, trackingStateKey);
  }
}

void OmbKitWrapper::TrackTutorialStep(const std::string& tutorialName, const std::string& stepName) {
  if (TrackingIsActive) OmbKit::Get().trackTutorialStep(tutorialName, stepName);
}
void OmbKitWrapper::TrackLevelStep(int level, const std::string& event) {
  // Only the first levels count as a tutorial. Level 1 with the event "start" is sent as the step
  // "Level_1_start"; level 2 sends nothing.
  if (level == 0 || level == 1)
    TrackTutorialStep(ToolKit::OmbKitSettings::I().GetLevelKey(level),
                      fmt::format("Level_{}_{}", level, event));
}
void OmbKitWrapper::TrackInitEvent(const std::string& key) {
  TrackTutorialStep("Initialization", key);
}

int OmbKitWrapper::CalcNumberModifier(int levelNumber, int challengeNumber) {
  if (challengeNumber == -1) return levelNumber;
  // Level 3 of challenge 2 becomes 2 * 10 + 3 + 300 = 323. Levels 1 to 10 of challenge 0 take 301
  // to 310, and those of challenge 1 go on from 311. An eleventh level would share its number with
  // the first of the next challenge.
  return challengeNumber * challengeNumberModifier + levelNumber + challengeModifier;
}
void OmbKitWrapper::TrackStartLevel(int levelNumber, int challengeNumber) {
  if (IsTracked(levelNumber, challengeNumber))
    OmbKit::Get().trackLevelStarted(CalcNumberModifier(levelNumber, challengeNumber));
}
void OmbKitWrapper::TrackCompleteLevel(int levelNumber, int challengeNumber, int score) {
  if (IsTracked(levelNumber, challengeNumber))
    OmbKit::Get().trackLevelCompleted(CalcNumberModifier(levelNumber, challengeNumber), score);
}
void OmbKitWrapper::TrackLoseLevel(int levelNumber, int challengeNumber, int score) {
  if (IsTracked(levelNumber, challengeNumber))
    OmbKit::Get().trackLevelFailed(CalcNumberModifier(levelNumber, challengeNumber), score);
}

void OmbKitWrapper::TrackRestartLevel(int levelNumber) {
  TrackEvent("level_restarted", levelNumber);
}
void OmbKitWrapper::TrackRestartChallenge(int challengeId, int challengeNumber) {
  TrackEvent("challenge_restarted", challengeId, challengeNumber);
}
void OmbKitWrapper::TrackSoftIncome(int amount, int total, const std::string& place) {
  if (TrackingIsActive) OmbKit::Get().trackSoftIncome(amount, total, place);
}
void OmbKitWrapper::TrackSoftOutcome(int amount, int total, const std::string& place) {
  if (TrackingIsActive) OmbKit::Get().trackSoftOutcome(amount, total, place);
}

void OmbKitWrapper::TrackEvent(const std::string& name) {
  if (TrackingIsActive) OmbKit::Get().trackEvent(name);
}
void OmbKitWrapper::TrackEvent(const std::string& name, const std::string& value) {
  if (TrackingIsActive) OmbKit::Get().trackEvent(name, {value});
}
void OmbKitWrapper::TrackEvent(const std::string& name, int value) {
  // The switch is asked in the overload for texts, so it isn't needed here.
  TrackEvent(name, std::to_string(value));
}
void OmbKitWrapper::TrackEvent(const std::string& name, int first, int second) {
  if (TrackingIsActive) OmbKit::Get().trackEvent(name, {std::to_string(first), std::to_string(second)});
}
void OmbKitWrapper::TrackEvent(const std::string& name, int first, int second, int third) {
  if (TrackingIsActive)
    OmbKit::Get().trackEvent(name, {std::to_string(first), std::to_string(second), std::to_string(third)});
}

void OmbKitWrapper::TrackLevelActions(int levelNumber, int total, int successful, int failed,
                                      const std::string& percentage) {
  TrackEvent("successful_actions_on_level",
             fmt::format("levelNumber : {}, totalActionsCount : {}, successfulActionsCount : {}, "
                         "failedActionsCount : {}, percentage : {}",
                         levelNumber, total, successful, failed, percentage));
}
void OmbKitWrapper::TrackChallengeActions(int challengeId, int challengeNumber, int total, int successful,
                                          int failed, const std::string& percentage) {
  TrackEvent("successful_actions_on_challenge",
             fmt::format("challengeId : {},challengeNumber : {}, totalActionsCount : {}, "
                         "successfulActionsCount : {}, failedActionsCount : {}, percentage : {}",
                         challengeId, challengeNumber, total, successful, failed, percentage));
}

Task<bool> OmbKitWrapper::AsyncShowRewarded(std::string placement, CancellationToken token) {
  // Without an ad neither signal is raised, as nothing interrupts the game; the player just gets a
  // message.
  if (!GetRewardAvailable(placement)) {
    ShowMessage(MessageType::RewardIsNotAvailable);
    co_return false;
  }
  // Shared with the callback, which may outlive this coroutine and must still have something to
  // write to.
  auto ad = std::make_shared<AdState>();  // it may close after the task was cancelled
  OnBeforeAd.Raise();
  OmbKit::Get().showRewarded(placement, [ad](bool isSuccess) { *ad = {true, isSuccess}; });
  co_await WaitForClose(ad, token);
  if (ad->isSuccess) {
    RewardAdsShown.Raise();
    // Started before this task returns, but it saves only at the end of a frame. The caller gets
    // its result first and books the reward, and the save then contains it.
    SaveWithThisFrame().Forget();
  } else {
    ShowMessage(MessageType::RewardError);
  }
  co_return ad->isSuccess;
}

Task<> OmbKitWrapper::AsyncShowInterstitial(std::string placement, CancellationToken token) {
  if (!OmbKit::Get().isInterstitialAvailable(placement)) co_return;
  auto ad = std::make_shared<AdState>();
  OnBeforeAd.Raise();
  if (OmbKit::Get().showInterstitial(placement, [ad] { ad->isClosed = true; })) {
    co_await WaitForClose(ad, token);
  } else {
    // Nothing was shown, so the callback never comes and waiting for it wouldn't end. The signal
    // is raised here to match `OnBeforeAd`.
    OnAfterAd.Raise();
  }
}

bool OmbKitWrapper::GetRewardAvailable(const std::string& placement) {
  return OmbKit::Get().isRewardedAvailable(placement);
}
void OmbKitWrapper::ShowBanner() {
  OmbKit::Get().showBanner();
}
void OmbKitWrapper::HideBanner() {
  OmbKit::Get().hideBanner();
}

std::string OmbKitWrapper::GetLocalizedString(const std::string& key) {
  auto text = OmbKit::Get().getLocalizedString(key);
  // The publisher returns the key itself when it has no text, which is how a missing one is
  // noticed. If the fallbacks lack it too, the key is shown.
  return text == key ? ToolKit::OmbKitSettings::I().GetFallbackLocalizationString(key) : text;
}

/// The place of the form that a number takes, among those that a text gives. The text "plurals" names the rule.
static std::size_t FormFor(int number) {
  // If no language file names a rule, the text is none of those below, and the last line decides:
  // one form for 1, another for all else.
  auto rule = OmbKitWrapper::GetLocalizedString("plurals");
  if (rule == "slavic" || rule == "polish") {
    if (number == 1) return 0;
    int last = number % 10;
    bool isTeen = number / 10 % 10 == 1;
    if (last == 1 && !isTeen && rule == "slavic") return 0;
    // In "slavic" 1 and 21 take form 0, 2 to 4 and 22 take form 1, and 5, 11, 12 and 111 take form
    // 2. "polish" differs for 21, which takes form 2, as only 1 itself has form 0 there.
    return isTeen || last < 2 || last > 4 ? 2 : 1;
  }
  return number == 1 || (rule == "zeroIsOne" && number == 0) ? 0 : 1;
}

/// "red apple|apples!" becomes "red apple!" or "red apples!".
static std::string ChooseForms(std::string text, std::size_t form) {
  constexpr const char* ends = " !?.,:;<>()^";
  // Each round replaces a whole word with one of its forms, which has no bar left, so the search
  // from the start comes to an end.
  for (auto bar = text.find('|'); bar != text.npos; bar = text.find('|')) {
    // In "red apple|apples!" the word runs from after the space to before the "!", so only
    // "apple|apples" is exchanged. Forms can't contain any of the characters in `ends`, such as a
    // space.
    auto from = text.find_last_of(ends, bar) + 1;  // 0 when there is none
    auto to = std::min(text.find_first_of(ends, bar), text.size());
    auto forms = text.substr(from, to - from);
    // Drops one form for each step. It stops at the last one, so a text with two forms still gives
    // its second when form 2 is asked for.
    for (auto left = form; left > 0 && forms.find('|') != forms.npos; --left)
      forms.erase(0, forms.find('|') + 1);
    text.replace(from, to - from, forms.substr(0, forms.find('|')));
  }
  return text;
}

std::string OmbKitWrapper::GetLocalizedString(const std::string& key, const std::string& value) {
  auto text = GetLocalizedString(key);
  // The search goes on behind the inserted value, so a "^" within the value is left alone and
  // can't make the loop endless.
  for (auto at = text.find('^'); at != text.npos; at = text.find('^', at + value.size()))
    text.replace(at, 1, value);
  return text;
}
std::string OmbKitWrapper::GetLocalizedString(const std::string& key, int number) {
  // The number is put in first and the forms are chosen afterwards: "^ apple|apples" with 3
  // becomes "3 apple|apples" and then "3 apples".
  return ChooseForms(GetLocalizedString(key, std::to_string(number)), FormFor(number));
}
void OmbKitWrapper::ShowMessage(MessageType type) {
  auto* key = type == MessageType::RewardIsNotAvailable ? "error_no_ads" : "error_no_rewarded";
  // Asks the publisher directly, so the fallback texts of the settings aren't searched for these
  // two keys.
  MessageRequested.Raise(OmbKit::Get().getLocalizedString(key), "");
}

}  // namespace Vadirivu::Tornquil::OmbKitWrapping
