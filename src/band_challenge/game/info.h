#pragma once

#include "band_challenge/blocks/area_model.h"
#include "band_challenge/blocks/conditions.h"
#include "toolkit/reactive.h"

namespace Vadirivu::RubberChallenge {

/// A thing that can be burst, as data lists it.
struct ItemModel {
  std::string Name;
  int RubbersForExplosion = 1;  // 0: as many as the next three levels have
  int HammersReward = 0;
  ColorBlocks::Linear::RemoteLinearColorBlocksConditions Conditions;  // on the linear board
};

namespace Info {

/// What the player has reached: it is there again after any end of the program.
class IProcessor : public IModuleProcessor<> {
 public:
  /// In the order of the scroll; only names that have a thing.
  std::vector<ItemModel> items;
  /// Goals of the linear board for who has burst all of them.
  std::vector<ColorBlocks::Linear::RemoteLinearColorBlocksConditions> laterConditions;

  int ItemIndex = -1;  // of the thing on the stage; -1 is none, and the player chooses
  int ItemAbsoluteProgress = 0, ItemCapacity = 0;  // bands on it, and bands that it takes
  int CrushedItemsCount = 0;
  /// Bands that the player carries. This is also his balance of bands.
  ReactiveProperty<int> StackCount{0};

  ColorBlocks::BlocksState ColorBlocksState;  // an unfinished board
  int TurnsCount = 0;
  int TargetRubbersCount = 0;  // bands that the thing takes on the linear board
  ColorBlocks::Linear::LinearColorBlocksConditions Conditions;  // what the linear board still asks for

  /// All of it at once.
  virtual void Save() {}
  void AddRubbers(int count) {
    TakeBalance();
    StackCount.Set(StackCount + count);
    Save();
  }
  /// Reads the balance again, as others may have changed it.
  virtual void TakeBalance() {}

  /// What the next thing takes: that depends on how many have burst, not on which one the player chooses.
  const ItemModel& NextItem() const;
  int NextCapacity() const;
  /// Of the linear board. It may be another one each time.
  ColorBlocks::Linear::LinearColorBlocksConditions NextGoal() const;
  /// A new thing begins without bands, with its goal and its turns.
  void StartItem(int index, const ColorBlocks::Linear::LinearColorBlocksConditions& goal);
  /// The thing on the stage has burst, and left hammers.
  virtual void CrushItem(int /*hammers*/) {}
  /// Those that wait for the player, who gets them now: the caller books them, which also saves this.
  virtual int TakeHammers() { return 0; }
  Signal<> ItemCrushed;  // also one that had burst before
};

}  // namespace Info
}  // namespace Vadirivu::RubberChallenge
