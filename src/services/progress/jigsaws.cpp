/*
 * Keeps which jigsaw parts and picture rewards the player has, both in memory and in the Saver.
 * I() reads the album once and Init fills in the saved states; the unlock methods choose a locked
 * part and pass it to Unlock. Parts from UnlockNextPart are also written to a list of keys, from
 * which RevertLastUnlockedPart takes them back one by one, the newest first, until ForgetFoundPart
 * empties it.
 */
#include "services/progress/jigsaws.h"

#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::VodavaVozazu::UI {

using Tornquil::Shop::ShopItemState;

static std::string KeyOf(const JigsawState& part) {
  return SaverKeys::GetJigsawPartStateKey(static_cast<int>(part.Title), part.ID);
}
static std::string KeyOf(JigsawTitle title) {
  return SaverKeys::GetJigsawRewardStateKey(static_cast<int>(title));
}

/// Those of the running level, with one between them.
constexpr char separator = ' ';
static std::string FoundParts() {
  auto found = Saver().Deserialize<std::string>(SaverKeys::LastUnlockedPartKey);
  if (found.ends_with(separator)) found.pop_back();  // older versions had one behind each
  return found;
}
// "a b" gives "b". With a single key rfind gives npos, and npos + 1 is 0, so the whole text is
// returned.
static std::string LastFoundPart() {
  auto found = FoundParts();
  return found.substr(found.rfind(separator) + 1);
}

JigsawCollectionData& JigsawCollectionData::I() {
  // Never deleted, so the album can still be used while other statics are destroyed.
  static auto& album = []() -> JigsawCollectionData& {
    auto& read = *new JigsawCollectionData;
    Engine::ReadData("pictures/album.json", read);
    return read;
  }();
  if (album._states.empty()) album.Init();
  return album;
}

void JigsawCollectionData::Init() {
  // Those that were handed out stay.
  if (_states.empty())
    for (auto& picture : jigsaws)
      for (auto& part : picture.jigsawParts) _states.push_back({picture.jigsawTitle, part.partId});
  for (auto& part : _states) part.State = static_cast<ShopItemState>(Saver().Deserialize(KeyOf(part), 0));
  for (auto& picture : jigsaws) {
    auto title = picture.jigsawTitle;
    _rewardStates[title] = static_cast<JigsawRewardState>(Saver().Deserialize(KeyOf(title), 0));
  }
  _lastUnlockedPartData = Find(LastFoundPart());  // the player hasn't seen its picture yet
}
// Null when the album has no such part. The pointer leads into _states, so that list must not be
// rebuilt while it is in use.
JigsawState* JigsawCollectionData::Find(const std::string& key) {
  auto [title, id] = SaverKeys::RevertLastUnlockedPartKey(key);
  auto part = std::ranges::find_if(
      _states, [&](auto& part) { return static_cast<int>(part.Title) == title && part.ID == id; });
  return part == _states.end() ? nullptr : &*part;
}

void JigsawCollectionData::Refresh() {
  ForgetFoundPart();
  _unlockedByRewarded.clear();
}
void JigsawCollectionData::ForgetFoundPart() {
  Saver().Serialize("", SaverKeys::LastUnlockedPartKey);
  Saver().Save();
  _lastUnlockedPartData = nullptr;
}

// Needs a part of _states, not null. The state is set before IsJigsawUnlocked looks, so the last
// missing part makes the reward ready. The event comes last, when the Saver and the last-part
// fields are up to date for its listeners.
const JigsawState* JigsawCollectionData::Unlock(JigsawState* part) {
  part->State = ShopItemState::Unlocked;
  Saver().Serialize(static_cast<int>(ShopItemState::Unlocked), KeyOf(*part));
  if (IsJigsawUnlocked(part->Title)) WriteRewardState(part->Title, JigsawRewardState::ReadyToClaim);
  Saver().Save();
  auto& parts = GetPictureData(part->Title).jigsawParts;
  _lastUnlockedPart = &*std::ranges::find(parts, part->ID, &JigsawItemData::partId);
  _lastUnlockedPartData = part;
  PartUnlocked.Raise();
  return part;
}

// Takes the first locked part in the album's order; null when none is left. The list is written
// before Unlock, whose Save covers both.
const JigsawState* JigsawCollectionData::UnlockNextPart() {
  auto part = std::ranges::find(_states, false, &JigsawState::IsUnlocked);
  if (part == _states.end()) return nullptr;
  auto found = FoundParts();
  if (!found.empty()) found += separator;
  Saver().Serialize(found + KeyOf(*part), SaverKeys::LastUnlockedPartKey);
  return Unlock(&*part);
}
// Not entered in the list of found parts, so RevertLastUnlockedPart doesn't take it back.
const JigsawState* JigsawCollectionData::UnlockPartByRewarded(JigsawTitle title) {
  auto part =
      std::ranges::find_if(_states, [=](auto& part) { return part.Title == title && !part.IsUnlocked(); });
  if (part == _states.end()) return nullptr;
  _unlockedByRewarded.push_back(title);
  return Unlock(&*part);
}

bool JigsawCollectionData::RevertLastUnlockedPart() {
  auto key = LastFoundPart();
  if (key.empty()) return false;
  auto found = FoundParts();
  // "a b" loses "b" and then the separator, which leaves "a"; after a single key there is nothing
  // to pop.
  found.resize(found.size() - key.size());
  if (!found.empty()) found.pop_back();
  Saver().Serialize(found, SaverKeys::LastUnlockedPartKey);
  auto* part = Find(key);
  if (!part) return true;
  part->State = ShopItemState::Locked;
  Saver().Serialize(static_cast<int>(ShopItemState::Locked), key);
  // A picture with a locked part isn't complete, so its reward is locked again.
  WriteRewardState(part->Title, JigsawRewardState::Locked);
  Saver().Save();
  return true;
}

bool JigsawCollectionData::HasLockedParts() const {
  return !std::ranges::all_of(_states, &JigsawState::IsUnlocked);
}
// An unknown title gives an empty picture; it is static, so the reference stays valid.
const JigsawPictureData& JigsawCollectionData::GetPictureData(JigsawTitle title) const {
  static const JigsawPictureData none;
  auto picture = std::ranges::find(jigsaws, title, &JigsawPictureData::jigsawTitle);
  return picture == jigsaws.end() ? none : *picture;
}
std::vector<JigsawState> JigsawCollectionData::GetPartsState(JigsawTitle title) const {
  std::vector<JigsawState> parts;
  std::ranges::copy_if(_states, std::back_inserter(parts), [=](auto& part) { return part.Title == title; });
  return parts;
}
JigsawRewardState JigsawCollectionData::GetRewardState(JigsawTitle title) const {
  auto state = _rewardStates.find(title);
  return state == _rewardStates.end() ? JigsawRewardState::Locked : state->second;
}
void JigsawCollectionData::MarkAsClaimed(JigsawTitle title) {
  WriteRewardState(title, JigsawRewardState::Claimed);
}
// Leaves Saver().Save() to the caller, which may have more to write first.
void JigsawCollectionData::WriteRewardState(JigsawTitle title, JigsawRewardState state) {
  _rewardStates[title] = state;
  Saver().Serialize(static_cast<int>(state), KeyOf(title));
}

bool JigsawCollectionData::IsUnlockedPartRecently(JigsawTitle title) const {
  return std::ranges::find(_unlockedByRewarded, title) != _unlockedByRewarded.end();
}
// Parts of other titles are passed over, so a title without parts counts as unlocked.
bool JigsawCollectionData::IsJigsawUnlocked(JigsawTitle title) const {
  return std::ranges::all_of(_states, [=](auto& part) { return part.Title != title || part.IsUnlocked(); });
}

}  // namespace Vadirivu::VodavaVozazu::UI
