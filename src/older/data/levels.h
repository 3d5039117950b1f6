#pragma once

#include "engine/ui/sprite.h"
#include "puzzle/level/level_data.h"

// The older game's levels: boards of today's game, by the names of their files.
namespace Vadirivu::Older {

using VodavaVozazu::LevelFlags;

/// The place of a number in a list that begins anew after its end, there or at another place; -1 when the list is empty or
/// the number below 0.
constexpr int Wrap(int number, std::size_t size, int again = 0) {
  int end = static_cast<int>(size);
  if (end == 0 || number < 0) return -1;
  again = std::clamp(again, 0, end - 1);
  return number < end ? number : again + (number - again) % (end - again);
}

/// The missing one beyond both ends of a list.
template <class T>
const T& EntryAt(const std::vector<T>& list, int index) {
  static const T none{};
  return index < 0 || index >= std::ssize(list) ? none : list[static_cast<std::size_t>(index)];
}
template <class T>
T Looped(const std::vector<T>& list, int number) {
  return EntryAt(list, Wrap(number, list.size()));
}

struct LevelEntry {
  std::string board;
  LevelFlags flags = LevelFlags::None;  // Tutorial, Big, Long, Gem
  FIELDS(board, flags)
};

/// Some majong levels one after the other, offered when the player comes to level `unlock`.
struct RowEntry {
  std::string name;  // in saves
  int unlock = 0, reward = 0;
  Engine::Sprite icon;
  std::vector<LevelEntry> levels;
  std::string title;  // a text
  FIELDS(name, title, unlock, reward, icon, levels)
};

struct LevelList {
  std::vector<LevelEntry> sequence;
  int again = 0;  // from there on it comes again after its end
  std::vector<RowEntry> challenges;
  RowEntry parts;  // opened by developers only
  FIELDS(sequence, again, challenges, parts)

  const LevelEntry& At(int number) const;
  /// Leaves out levels whose board can't be read. Returns how many bands the others have.
  std::vector<int> Check();
};

/// The flags of the board's file, as the older game uses them.
VodavaVozazu::LevelData ToRecord(const LevelEntry& level);

/// The level that the player has reached, from 0 on. Setting it saves.
struct LevelNumber {
  static int Get();
  static void Set(int number);
};

}  // namespace Vadirivu::Older
