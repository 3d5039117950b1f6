#pragma once

#include <functional>
#include <optional>

#include "services/saving/saver.h"

// The rules of the boards of coloured blocks: no view, no time, no input.

namespace Vadirivu::RubberChallenge::ColorBlocks {

constexpr int colorCount = 4;

struct Cell {
  int Row = 0, Column = 0;  // from the lower left
  bool operator==(const Cell&) const = default;
};

/// A board as it is saved: colours row by row, -1 where nothing is.
struct BlocksState {
  int RowCount = 0, ColumnCount = 0;
  std::vector<int> Colors;
  bool operator==(const BlocksState&) const = default;

  bool IsEmpty() const { return Colors.empty(); }
  /// A damaged one counts as none.
  void Check();
  FIELDS(RowCount, ColumnCount, Colors)
};

/// A grid of blocks. What falls, moves or is new comes back as a list, in the order in which the grid is
/// walked: row by row from below, columns ascending.
class AreaModel {
 public:
  enum class Touch { Sides, SidesAndCorners };
  /// How many touching blocks of one colour make a move.
  AreaModel(Touch touch, int leastGroup) : _touch(touch), _leastGroup(leastGroup) {}

  struct Block {
    int ID = -1, Color = -1;
    Vadirivu::RubberChallenge::ColorBlocks::Cell Cell;
  };
  struct MoveData {
    int ID;
    Cell FromPosition, ToPosition;
  };

  int RowCount() const { return _rowCount; }
  int ColumnCount() const { return _columnCount; }
  int BlockCount() const;
  int LeastGroup() const { return _leastGroup; }
  bool IsInside(Cell cell) const {
    return cell.Row >= 0 && cell.Row < _rowCount && cell.Column >= 0 && cell.Column < _columnCount;
  }
  /// Nothing where the cell is empty or outside.
  const Block* TryGetBlock(Cell cell) const;
  const Block* TryFindBlock(int id) const;

  /// An empty grid. Ids go on where they were.
  void SetSize(int rowCount, int columnCount);
  /// A random colour for each empty cell, drawn until there is a move.
  std::vector<Block> SpawnBlocks();
  /// Restores saved colours, as far as the grid reaches.
  std::vector<Block> SpawnBlocks(const BlocksState& state);
  BlocksState GetState() const;

  /// All connected blocks of one colour, breadth first from this one.
  std::vector<Block> FindGroup(Cell start) const;
  /// Each group that makes a move, from its lowest and there leftmost block.
  std::vector<std::vector<Block>> FindGroups() const;
  bool HasMove() const { return !FindGroups().empty(); }

  void Destroy(Cell cell);
  std::vector<MoveData> Fall();
  /// Columns move left over empty ones.
  std::vector<MoveData> CleanEmptyColumns();

 private:
  Block& At(int row, int column) { return _blocks[static_cast<std::size_t>(row * _columnCount + column)]; }
  Block Add(Cell cell, int color);
  MoveData Move(Cell from, Cell to);

  Touch _touch;
  int _leastGroup, _rowCount = 0, _columnCount = 0, _nextId = 0;
  std::vector<Block> _blocks;
};

SAVED_AS(BlocksState, "ColorBlocks")

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
