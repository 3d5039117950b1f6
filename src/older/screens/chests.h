#pragma once

#include "framework/module.h"
#include "services/saving/saver.h"

// Chests that follow some levels of the older game. If the program is killed meanwhile, the visit goes on
// before the next level.
namespace Vadirivu::Older {

/// Three chests, one after the other, each for a film. One of them holds a skin.
struct Chests {
  static bool IsOpen();  // it was left in the middle
  static bool IsDue(int level, bool isGemLevel) { return level > 13 && isGemLevel; }
  static Task<> Play(CancellationToken token);
};

enum class ChestRoomItemType { Gem, Varn, BestGem };
VALUES(ChestRoomItemType, Gem, Varn, BestGem)

/// A chest of the room, as it is saved.
struct ChestRoomSaveDataItem {
  bool isOpened = false;
  ChestRoomItemType type{};
  int gemValue = 0, collection = 0, skin = -1;
  FIELDS(isOpened, type, gemValue, collection, skin)
};
SAVED_AS(ChestRoomSaveDataItem, "Vadirivu.UI.ChestRoom.ChestRoomSaveDataItem")

/// Nine chests, for three keys. The best thing is in the last one that they open, in every second or third round.
struct ChestRoom {
  static bool IsOpen();
  static bool IsDue(int level);
  static Task<> Play(CancellationToken token);

  /// The chests that were open before a kill. If one of their skins can't be won any more, all are closed
  /// again.
  static std::vector<ChestRoomSaveDataItem> Load(std::size_t count);
  static void Save(std::size_t chest, const ChestRoomSaveDataItem& item);
  static void Clear(std::size_t count);
};

}  // namespace Vadirivu::Older
