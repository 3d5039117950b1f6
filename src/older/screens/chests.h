#pragma once

#include "framework/module.h"
#include "services/saving/saver.h"

// Chests that follow some levels of the older game. If the program is killed meanwhile, the visit goes on
// before the next level.
namespace Vadirivu::Older {

/// Three chests, one after the other, each for a film. One of them holds a skin.
struct Chests {
  static bool IsOpen();  // they wait, or were left in the middle
  /// After a level for gems, but not yet after the first.
  static void Open(int level);
};

NAMED_ENUM(ChestRoomItemState, Locked, Unlocked)
NAMED_ENUM(ChestRoomItemType, Gem, Varn, BestGem)

/// A chest of the room, as it is saved. All of them name the skin that one of them holds, if it is one.
struct ChestRoomSaveDataItem {
  ChestRoomItemState state{};
  ChestRoomItemType type{};
  int gemValue = 0;
  std::string skinName;
  FIELDS(state, type, gemValue, skinName)
  bool IsOpen() const { return state == ChestRoomItemState::Unlocked; }
};
SAVED_AS(ChestRoomSaveDataItem, "UI.ChestRoom.ChestRoomSaveDataItem")

/// Nine chests, for three keys. The best thing is in the last one that they open, in every second or third round.
struct ChestRoom {
  static bool IsOpen();
  static bool IsDue(int level);

  /// As they were before a kill. If their skin is no more, all are closed again.
  using Chests = std::vector<ChestRoomSaveDataItem>;
  static Chests Load(std::size_t count);
  static void Write(const Chests& chests);
};

}  // namespace Vadirivu::Older
