/*
 * Keeps count, across levels, of the bands in the player's hands, those already on the current
 * thing and those it needs to burst. BeginLevel loads the stored numbers and picks the thing, and
 * the later calls work on what it has filled in. Burst only marks the thing and raises a flag; the
 * next BeginLevel turns that flag into a new thing with a new need. The numbers live in members
 * until they are written back, while the states are read from the saver each time.
 */
#include "older/challenge/progress.h"

#include "engine/platform/preferences.h"

namespace Vadirivu::Older {

constexpr const char *stateKey = "CHALLENGE_STATE", *crashesKey = "CHALLENGE_CRASH_NUMBER",
                     *crashedKey = "CHALLENGE_ITEM_CRASHED", *carriedKey = "STACK_RUBBER_DATA_COUNT",
                     *shareKey = "CHALLENGE_SESSION_PROGRESS", *progressKey = "CHALLENGE_ITEM_PROGRESS",
                     *nameKey = "CHALLENGE_ITEM_NAME", *onItemKey = "CHALLENGE_ITEM_RUBBERS_COUNT",
                     *needKey = "CHALLENGE_ITEM_RUBBERS_NEED", *rewardsKey = "CHALLENGE_REWARDS_COUNT",
                     *boughtKey = "CHALLENGE_RUBBERS_BUYED_COUNT";

// The key holds the thing's place in the list, so a list in another order would give the stored
// states to other things.
static std::string ItemKey(int item) {
  return "RUBBER_ITEM_" + std::to_string(item) + "_STATE";
}

int SumOfLevels(std::span<const int> levels, int from, int to, int again) {
  int sum = 0;
  // At least one level counts: from -2 to -1 becomes level 0 alone.
  from = std::max(from, 0);
  for (int level = from; level <= std::max(to, from) && !levels.empty(); ++level)
    sum += levels[static_cast<std::size_t>(Wrap(level, levels.size(), again))];
  return sum;
}

ChallengeProgress::ChallengeProgress(std::vector<Thing> things, std::vector<int> levels, int again)
    : _things(std::move(things)), _levels(std::move(levels)), _again(again) {}

void ChallengeProgress::BeginLevel(int level, bool isPlain) {
  _level = level;
  _keepsBands = isPlain && TestsConfig::Is(TestType::C);
  auto& stored = Engine::Preferences::Get();
  _carried = std::max(0, Saver().Deserialize<int>(carriedKey));
  _crashes = Saver().Deserialize<int>(crashesKey);
  _isCrashed = Saver().Deserialize<bool>(crashedKey);
  // Burst leaves the count as it was, so the flag is what empties the new thing.
  _onItem = _isCrashed ? 0 : stored.Int(onItemKey);
  _need = std::max(1, stored.Int(needKey));
  _rewards = stored.Int(rewardsKey);
  _bought = stored.Int(boughtKey);
  // This has to come before NeedFor, which gets the span of the thing found here.
  FindItem();
  if (_isCrashed || level == 0 || !stored.Has(needKey)) _need = NeedFor(Current().span);
  if (std::exchange(_isCrashed, false)) Save();
}

/// The one that the player has taken, or else the next new one. When all have burst, the row begins anew.
void ChallengeProgress::FindItem() {
  auto find = [this](ItemState state) {
    for (int i = 0; i < Count(); ++i)
      if (StateOf(i) == state) return i;
    return -1;
  };
  // Only burst things are left, so all are hidden again before the search below.
  if (find(ItemState::LockedHidden) < 0 && find(ItemState::Locked) < 0 && find(ItemState::Buyed) < 0)
    for (int i = 0; i < Count(); ++i) SetStateOf(i, ItemState::LockedHidden);
  // The first thing is never offered for choice: it counts as taken at once, also when the row
  // begins anew.
  if (StateOf(0) == ItemState::LockedHidden) SetStateOf(0, ItemState::Buyed);
  for (auto state : {ItemState::Buyed, ItemState::Locked, ItemState::LockedHidden})
    if (int found = find(state); found >= 0) {
      _item = found;
      // Once shown it is found ahead of the hidden ones, so the next level offers the same thing.
      if (state == ItemState::LockedHidden) SetStateOf(found, ItemState::Locked);
      return;
    }
  _item = 0;
}

/// The bands of this many levels; 0: of more with each burst.
int ChallengeProgress::NeedFor(int span) const {
  static constexpr int levelSum[] = {1, 3, 3, 5};
  // After one burst the span is 3, so level 7 sums levels 7 to 9; from the third burst on it stays
  // 5.
  if (span <= 0) span = levelSum[std::clamp(_crashes, 0, 3)];
  int need = SumOfLevels(_levels, _level, _level + span - 1, _again);
  // Leftovers are added so that they give no head start: 7 carried after 2 bursts add 27.
  if (_keepsBands) need += _carried + 10 * _crashes;
  return std::max(1, need);
}

void ChallengeProgress::BeginVisit(int level, bool isImmediate) {
  if (level == 0 && !isImmediate) _need = std::max(1, _carried);
  // A visit already started goes on without asking for a choice again.
  if (State() != ChallengeState::IsStarted)
    SetState(IsOpen() ? ChallengeState::Scroll : ChallengeState::IsStarted);
  Save();
}

ChallengeState ChallengeProgress::State() const {
  return Saver().Deserialize<ChallengeState>(stateKey);
}
void ChallengeProgress::SetState(ChallengeState state) {
  Saver().Serialize(state, stateKey);
  Saver().Save();
}
ItemState ChallengeProgress::StateOf(int item) const {
  return Saver().Deserialize<ItemState>(ItemKey(item));
}
void ChallengeProgress::SetStateOf(int item, ItemState state) {
  Saver().Serialize(state, ItemKey(item));
}

void ChallengeProgress::Carry(int count) {
  _carried = std::max(0, _carried + count);
  Saver().Serialize(_carried, carriedKey);
}
void ChallengeProgress::Choose(int item) {
  _item = std::clamp(item, 0, std::max(0, Count() - 1));
  SetStateOf(_item, ItemState::Buyed);
  Save();
}
void ChallengeProgress::Buy(int item) {
  // Bands already on the former thing are lost. Both numbers must be set before Choose, which
  // saves them.
  _onItem = 0;
  _need = NeedFor(0);
  Choose(item);
}
void ChallengeProgress::Stretch(int count) {
  // With 8 in hand, a call for 12 moves 8, so the sum of both counts stays the same.
  count = std::min(count, _carried);
  _onItem += count;
  Carry(-count);
  Save();
}

void ChallengeProgress::Burst() {
  // The flag stays up until the next BeginLevel, so a second call can't count the burst twice.
  if (std::exchange(_isCrashed, true)) return;
  ++_crashes;
  _rewards = _bought = 0;
  if (!_keepsBands) _carried = 0;
  SetStateOf(_item, ItemState::Crashed);
  Saver().Serialize(ChallengeState::IsCompleted, stateKey);
  Saver().Serialize(false, "SHOP_SHOWN_ONCE");  // it may show itself again
  Save();
}

int ChallengeProgress::OfferedBands() const {
  int missing = std::max(1, _need - _onItem - _carried);
  // With 20 missing and 3 offers taken, gems bring 25 bands; after none they bring 20.
  return SellsForGems() ? std::max(missing, _bought * 5 + 10) : missing;
}
void ChallengeProgress::TakeOffer() {
  // The bands are added before the offer is counted, or the player would get the size of the next
  // one.
  _carried += OfferedBands();
  ++_bought;
  Save();
}

void ChallengeProgress::Save() const {
  auto& stored = Engine::Preferences::Get();
  Saver().Serialize(_carried, carriedKey);
  Saver().Serialize(_crashes, crashesKey);
  Saver().Serialize(_isCrashed, crashedKey);
  // Every place that sets the need keeps it at 1 or more, which these divisions rely on.
  stored.Set(shareKey, 1 / static_cast<float>(_need));
  stored.Set(progressKey, std::min(1.f, static_cast<float>(_onItem) / static_cast<float>(_need)));
  stored.Set(nameKey, Current().name);
  stored.Set(onItemKey, _onItem);
  stored.Set(needKey, _need);
  stored.Set(rewardsKey, _rewards);
  stored.Set(boughtKey, _bought);
  stored.Save();
}

}  // namespace Vadirivu::Older
