#pragma once

#include <span>

#include "older/data/items.h"
#include "older/data/options.h"
#include "services/saving/saver.h"

namespace Vadirivu::Older {

NAMED_ENUM(ChallengeState, NotInitialized, NotStarted, Scroll, IsStarted, IsCompleted)
SAVED_AS(ChallengeState, "Vadirivu.Tornquil.RubberBandChallenge.ChallengeState")
NAMED_ENUM(ItemState, LockedHidden, Locked, Buyed, Crashed)
SAVED_AS(ItemState, "Vadirivu.Tornquil.RubberBandChallenge.ChallengeItemState")

/// How many bands the player carries, what they are to burst, and how far that is. Changes are saved at once,
/// so a visit goes on where it was left.
class ChallengeProgress {
 public:
  /// `levels` has the bands of each level; after the last, those from `again` on come again.
  ChallengeProgress(std::vector<Thing> things, std::vector<int> levels, int again = 0);

  /// Call it at the start of each level: after a burst the next thing begins. On the plain stage some players
  /// keep leftover bands, and need more each time.
  void BeginLevel(int level, bool isPlain = true);
  /// A level was won. After the very first one, the player carries exactly as many bands as he needs.
  void BeginVisit(int level, bool isImmediate);

  ChallengeState State() const;
  void SetState(ChallengeState state);

  int Carried() const { return _carried; }
  void Carry(int count);
  int Item() const { return _item; }
  const Thing& Current() const { return EntryAt(_things, _item); }
  ItemState StateOf(int item) const;
  /// Takes it as the next one.
  void Choose(int item);
  /// The same, but out of turn: it takes as many bands as any other thing would now.
  void Buy(int item);
  /// The player still has to choose.
  bool IsOpen() const { return StateOf(_item) != ItemState::Buyed; }

  int OnItem() const { return _onItem; }
  int Need() const { return _need; }
  int Crashes() const { return _crashes; }

  /// From the player's hands to the thing.
  void Stretch(int count);
  bool IsFull() const { return _onItem >= _need; }
  /// With what the player carries.
  bool CanBurst() const { return _level == 0 || _onItem + _carried >= _need; }
  /// Call it once. Leftover bands are lost, except for some players.
  void Burst();

  static bool SellsForGems() { return TestsConfig::Get() >= TestType::C; }
  static constexpr int price = 50;
  /// Always enough to burst it.
  int OfferedBands() const;
  int OfferedGems() const { return _rewards * 10 + 30; }
  void TakeOffer();
  void CountReward() { ++_rewards, Save(); }

  void Save() const;

 private:
  void SetStateOf(int item, ItemState state);
  void FindItem();
  int Count() const { return static_cast<int>(_things.size()); }
  int NeedFor(int span) const;

  std::vector<Thing> _things;
  std::vector<int> _levels;
  int _again = 0, _level = 0;
  bool _keepsBands = false;
  int _carried = 0, _item = 0, _onItem = 0, _need = 1, _crashes = 0, _rewards = 0, _bought = 0;
  bool _isCrashed = false;
};

/// From one level to another, both included, in a list that begins anew after its end.
int SumOfLevels(std::span<const int> levels, int from, int to, int again = 0);

}  // namespace Vadirivu::Older
