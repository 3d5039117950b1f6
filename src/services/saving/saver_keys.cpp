/*
 * Builds the texts under which values kept per id are saved, and takes two of those kinds apart
 * again. The builders hand a prefix and one or two numbers to `Join`, which puts an underscore
 * between the numbers; the way back strips the prefix and reads the numbers. Nothing is kept
 * between calls, so their order doesn't matter.
 */
#include "services/saving/saver_keys.h"

#include <charconv>
#include <string_view>

#include "services/progress/shop_items.h"

namespace Vadirivu::SaverKeys {

namespace {

constexpr std::string_view shopItemState = "shop_item_state_", jigsawPartState = "jigsaw_part_state_";

std::string Join(std::string_view prefix, int number) {
  return std::string(prefix) + std::to_string(number);
}
std::string Join(std::string_view prefix, int first, int second) {
  return Join(prefix, first) + "_" + std::to_string(second);
}
// The enumerator's number becomes part of the key: if it changes, entries saved before are no
// longer found.
std::string Join(std::string_view prefix, CollectionType collection, int skinId) {
  return Join(prefix, static_cast<int>(collection), skinId);
}

int ToNumber(std::string_view text) {
  int number = -1;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole text must be a number: "12" gives 12, but "12a", an empty text or one too large for
  // an int gives -1.
  return error == std::errc() && end == text.data() + text.size() ? number : -1;
}

KeyNumbers Revert(std::string key, std::string_view prefix) {
  // "jigsaw_part_state_3_12" becomes "3_12" and then {3, 12}; a lone "3" gives {3, -1}, and
  // whatever follows a second underscore is ignored.
  for (std::size_t at; (at = key.find(prefix)) != key.npos;) key.erase(at, prefix.size());
  std::string_view rest = key;
  auto end = rest.find('_');
  KeyNumbers numbers{ToNumber(rest.substr(0, end)), -1};
  if (end == rest.npos) return numbers;
  rest.remove_prefix(end + 1);
  numbers.second = ToNumber(rest.substr(0, rest.find('_')));
  return numbers;
}

}  // namespace

std::string GetChallengeStateKey(int challengeId) {
  return Join("challenge_state_", challengeId);
}
std::string GetChallengeWonKey(int challengeId) {
  return Join("challenge_won_", challengeId);
}
std::string GetLoopSequenceIndexKey(int sequenceId) {
  return Join("loop_sequence_index_", sequenceId);
}
std::string GetShopItemStateKey(CollectionType collection, int skinId) {
  return Join(shopItemState, collection, skinId);
}
std::string GetShopItemUsedInFillerKey(CollectionType collection, int skinId) {
  return Join("shop_item_used_in_filler_", collection, skinId);
}
std::string GetJigsawPartStateKey(int title, int partId) {
  return Join(jigsawPartState, title, partId);
}
std::string GetJigsawRewardStateKey(int jigsawNumber) {
  return Join("jigsaw_reward_state_", jigsawNumber);
}
std::string GetCollectionSkinKey(CollectionType collection) {
  return Join("collection_skin_", static_cast<int>(collection));
}

KeyNumbers RevertShopItemStateKey(std::string key) {
  return Revert(std::move(key), shopItemState);
}
KeyNumbers RevertLastUnlockedPartKey(std::string key) {
  return Revert(std::move(key), jigsawPartState);
}

}  // namespace Vadirivu::SaverKeys
