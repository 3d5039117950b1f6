/*
 * Turns tunable values between their C++ types and the form in which they arrive or are stored.
 * Each value registers itself when it is constructed and is read at its first use: the stored form
 * is tried first, then the one sent, then the built-in value. A converter that returns false moves
 * the reading on to the next source.
 */
#include "services/remote/remote_value.h"

#include "engine/core/log.h"
#include "services/publisher/omb_kit.h"
#include "toolkit/text.h"

namespace Vadirivu {

using Engine::Preferences;

namespace {

// Created on first use, so globals of different files can register in any order; never destroyed,
// so it stays usable during exit.
std::vector<const AnyRemoteValue*>& Known() {
  static auto& known = *new std::vector<const AnyRemoteValue*>;
  return known;
}

std::optional<AnyRemoteValue::Form> Sent(const std::string& key) {
  auto& sent = OmbKit::Get().gameConfig;
  auto found = sent.find(key);
  return found == sent.end() ? std::nullopt : std::optional(found->second);
}

std::string Join(const std::vector<std::string>& words) {
  std::string text;
  for (auto& word : words) text += (&word == words.data() ? "" : ",") + word;
  return text;
}

}  // namespace

AnyRemoteValue::AnyRemoteValue(const char* key, Kept kept) : key(key), kept(kept) {
  Known().push_back(this);
}

const std::vector<const AnyRemoteValue*>& AnyRemoteValue::All() {
  return Known();
}

// Unlike Read, this doesn't test whether a form can be converted: the first source that has the
// key wins.
std::optional<AnyRemoteValue::Form> AnyRemoteValue::Find(const std::string& key) {
  if (auto stored = Preferences::Get().Find(key)) return stored;
  if (auto sent = Sent(key)) return sent;
  for (auto* value : All())
    if (value->key == key) return value->BuiltIn();
  return {};
}

void AnyRemoteValue::Read() const {
  _isRead = true;
  bool isDamaged = false;
  for (auto& form : {Preferences::Get().Find(key), Sent(key)}) {
    // Remembered before the attempt, so that ToStore can return exactly the form that was
    // accepted.
    _received = form;
    if (form && Take(*form)) return;
    isDamaged |= form.has_value();
  }
  // Neither form was accepted, so ToStore must fall back on the current value.
  _received.reset();
  TakeBuiltIn(isDamaged);
  if (isDamaged) Engine::LogWarning("the remote value \"{}\" can't be read", key);
}

bool FromForm(const AnyRemoteValue::Form& form, int& value) {
  auto* number = std::get_if<int>(&form);
  if (number) value = *number;
  return number;
}
bool FromForm(const AnyRemoteValue::Form& form, float& value) {
  int whole = 0;
  auto* number = std::get_if<float>(&form);
  // An int form serves too, so 5 reads as 5.0; an int value, however, refuses a float form.
  if (!number && !FromForm(form, whole)) return false;
  value = number ? *number : static_cast<float>(whole);
  return true;
}
bool FromForm(const AnyRemoteValue::Form& form, std::string& value) {
  auto* text = std::get_if<std::string>(&form);
  if (text) value = *text;
  return text;
}
bool FromForm(const AnyRemoteValue::Form& form, std::vector<std::string>& words) {
  std::string text;
  if (!FromForm(form, text)) return false;
  words.clear();
  for (auto& word : ToStringList(text, ',')) words.emplace_back(Trim(word));
  return true;
}
bool FromForm(const AnyRemoteValue::Form& form, std::vector<int>& values) {
  std::vector<std::string> words;
  if (!FromForm(form, words)) return false;
  for (auto& word : words) {
    auto number = ParseInt(word);
    if (!number) return false;
    // Numbers are appended, and earlier ones stay on failure: "7, x" leaves 7 and returns false.
    // Take passes an empty list and drops it then.
    values.push_back(*number);
  }
  return true;
}
bool FromJsonForm(const AnyRemoteValue::Form& form, Engine::AnyField value) {
  auto* text = std::get_if<std::string>(&form);
  if (!text) return false;
  if (FromJson(*text, value)) return true;
  // A record may come as a list of one.
  auto begin = text->find('['), end = text->rfind(']');
  // Strips the outermost brackets. Without an opening one, begin is npos, the greatest value, so
  // the first comparison already fails.
  return begin < end && end != text->npos && FromJson(text->substr(begin + 1, end - begin - 1), value);
}

AnyRemoteValue::Form ToForm(int value) {
  return value;
}
AnyRemoteValue::Form ToForm(float value) {
  return value;
}
AnyRemoteValue::Form ToForm(const std::string& value) {
  return value;
}
AnyRemoteValue::Form ToForm(const std::vector<std::string>& words) {
  return Join(words);
}
AnyRemoteValue::Form ToForm(const std::vector<int>& values) {
  std::vector<std::string> words;
  for (int value : values) words.push_back(std::to_string(value));
  return Join(words);
}

}  // namespace Vadirivu
