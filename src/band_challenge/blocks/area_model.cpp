/*
 * Keeps a board of coloured blocks as one list of cells, in which a negative ID marks an empty
 * cell. SetSize makes the cells and has to come first; SpawnBlocks then fills them, with random
 * colours or from a saved state. FindGroup and FindGroups collect touching blocks of one colour.
 * After blocks are destroyed, Fall moves the rest towards row 0 and CleanEmptyColumns closes gaps
 * towards column 0. Both return their moves in the order in which they were made.
 */
#include "band_challenge/blocks/area_model.h"

#include <fmt/format.h>

#include <algorithm>
#include <deque>

namespace Vadirivu::RubberChallenge::ColorBlocks {

using Block = AreaModel::Block;

// A state that breaks any rule is replaced as a whole by the default one. SpawnBlocks indexes
// Colors without a check, so the size must match: 2 rows of 3 need exactly 6 colours, with -1 for
// an empty cell.
void BlocksState::Check() {
  bool fits = RowCount > 0 && ColumnCount > 0 && RowCount <= 64 && ColumnCount <= 64 &&
              Colors.size() == static_cast<std::size_t>(RowCount * ColumnCount) &&
              std::ranges::all_of(Colors, [](int color) { return color >= -1 && color < colorCount; });
  if (!fits) *this = {};
}

int AreaModel::BlockCount() const {
  return static_cast<int>(std::ranges::count_if(_blocks, [](auto& block) { return block.ID >= 0; }));
}

// The pointer leads to the cell, not to the block: after a move or a destruction it shows whatever
// the cell holds then.
const Block* AreaModel::TryGetBlock(Cell cell) const {
  if (!IsInside(cell)) return nullptr;
  auto& block = const_cast<AreaModel*>(this)->At(cell.Row, cell.Column);
  return block.ID < 0 ? nullptr : &block;
}

// Empty cells have negative IDs too, so without the test a negative id would find one of them.
const Block* AreaModel::TryFindBlock(int id) const {
  auto found = std::ranges::find(_blocks, id, &Block::ID);
  return id < 0 || found == _blocks.end() ? nullptr : &*found;
}

// All blocks are dropped, but the ID counter goes on, so old IDs don't come back.
void AreaModel::SetSize(int rowCount, int columnCount) {
  _rowCount = rowCount, _columnCount = columnCount;
  _blocks.assign(static_cast<std::size_t>(rowCount * columnCount), {});
}

Block AreaModel::Add(Cell cell, int color) {
  return At(cell.Row, cell.Column) = {_nextId++, color, cell};
}

std::vector<Block> AreaModel::SpawnBlocks() {
  std::vector<Block> added;
  for (int row = 0; row < _rowCount; ++row)
    for (int column = 0; column < _columnCount; ++column)
      if (!TryGetBlock({row, column})) added.push_back(Add({row, column}, 0));
  // Each colour is written twice, to the board and to the copy that is returned, so that the two
  // agree.
  auto paint = [&](const std::function<int()>& draw) {
    for (auto& block : added) block.Color = At(block.Cell.Row, block.Cell.Column).Color = draw();
  };
  // Without a move the player would have lost before he began. Hardly any board needs a second draw.
  int draws = 0;
  // At most 100 draws are made. If none allows a move, all new blocks get colour 0; blocks that
  // were there before keep theirs.
  do paint([] { return Random::Get().Int(0, colorCount); });
  while (!added.empty() && !HasMove() && ++draws < 100);
  if (!added.empty() && !HasMove()) paint([] { return 0; });
  return added;
}

std::vector<Block> AreaModel::SpawnBlocks(const BlocksState& state) {
  std::vector<Block> added;
  // Where the sizes differ, only the common part is filled. The index uses the width of the state:
  // in a state 5 wide, row 1, column 2 is entry 7.
  for (int row = 0; row < std::min(_rowCount, state.RowCount); ++row)
    for (int column = 0; column < std::min(_columnCount, state.ColumnCount); ++column)
      if (int color = state.Colors[static_cast<std::size_t>(row * state.ColumnCount + column)]; color >= 0)
        added.push_back(Add({row, column}, color));
  return added;
}

BlocksState AreaModel::GetState() const {
  BlocksState state{_rowCount, _columnCount, {}};
  for (auto& block : _blocks) state.Colors.push_back(block.Color);
  return state;
}

std::vector<Block> AreaModel::FindGroup(Cell start) const {
  // The order decides in which bands fly and hints run through a group.
  static constexpr Cell sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
  static constexpr Cell all[] = {{1, -1}, {1, 0}, {1, 1}, {0, -1}, {0, 1}, {-1, -1}, {-1, 0}, {-1, 1}};
  auto steps = _touch == Touch::Sides ? std::span<const Cell>(sides) : std::span<const Cell>(all);
  auto* first = TryGetBlock(start);
  if (!first) return {};
  std::vector<Block> group{*first};
  // The group is also the queue of the search: blocks added at the end are visited in their turn.
  // It is walked by index because adding may move the elements.
  for (std::size_t i = 0; i < group.size(); ++i)
    for (auto step : steps) {
      auto* block = TryGetBlock({group[i].Cell.Row + step.Row, group[i].Cell.Column + step.Column});
      if (block && block->Color == first->Color && !std::ranges::count(group, block->ID, &Block::ID))
        group.push_back(*block);
    }
  return group;
}

std::vector<std::vector<Block>> AreaModel::FindGroups() const {
  std::vector<std::vector<Block>> groups;
  std::vector<int> known;
  for (auto& block : _blocks) {
    if (block.ID < 0 || std::ranges::count(known, block.ID)) continue;
    auto group = FindGroup(block.Cell);
    // Members of groups that are too small are noted as well, or each of them would start the same
    // search again.
    for (auto& member : group) known.push_back(member.ID);
    if (static_cast<int>(group.size()) >= _leastGroup) groups.push_back(std::move(group));
  }
  return groups;
}

void AreaModel::Destroy(Cell cell) {
  if (!TryGetBlock(cell))
    throw std::runtime_error(
        fmt::format("Attempt to destroy a non-existent block at position [{}, {}].", cell.Row, cell.Column));
  At(cell.Row, cell.Column) = {};
}

// The block carries its own cell along, so that has to be set anew. Whatever was in the target is
// overwritten; the callers here pass empty ones.
AreaModel::MoveData AreaModel::Move(Cell from, Cell to) {
  auto& target = At(to.Row, to.Column);
  target = std::exchange(At(from.Row, from.Column), {});
  target.Cell = to;
  return {target.ID, from, to};
}

std::vector<AreaModel::MoveData> AreaModel::Fall() {
  std::vector<MoveData> moves;
  // Rows nearer to 0 have settled before the next is looked at, so each block lands in one move.
  // With blocks in rows 0, 3 and 4 of a column, 3 goes to 1 and then 4 to 2.
  for (int row = 1; row < _rowCount; ++row)
    for (int column = 0; column < _columnCount; ++column) {
      int target = row;
      while (target > 0 && !TryGetBlock({target - 1, column})) --target;
      if (target < row && TryGetBlock({row, column})) moves.push_back(Move({row, column}, {target, column}));
    }
  return moves;
}

std::vector<AreaModel::MoveData> AreaModel::CleanEmptyColumns() {
  std::vector<MoveData> moves;
  int target = 0;
  for (int column = 0; column < _columnCount; ++column) {
    bool isEmpty = true;
    for (int row = 0; row < _rowCount; ++row) {
      if (!TryGetBlock({row, column})) continue;
      isEmpty = false;
      if (column != target) moves.push_back(Move({row, column}, {row, target}));
    }
    // The target advances only past columns that hold something. If just column 1 of four is
    // empty, column 2 moves to 1 and 3 to 2, each block keeping its row.
    target += !isEmpty;
  }
  return moves;
}

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
