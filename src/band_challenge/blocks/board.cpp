/*
 * Runs the turns of a block board: finger signals pass through the state of the game, the model
 * changes first, and the view then shows the result. A touch or a release ends in Refuse or in
 * Turn, which starts AsyncTurn; that removes the blocks, lets the derived board settle the rest,
 * and checks for the end. One board bursts the group under a touch and can be won or lost, the
 * other bursts a drawn chain and refills itself. Running turns hold a token of _game, which
 * StopGame renews to abandon them.
 */
#include "band_challenge/blocks/board.h"

#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::RubberChallenge::ColorBlocks {

using Block = AreaModel::Block;

void Board::OnInit() {
  view->OnPointerDownBlock.Subscribe(Token(), [this](Cell cell) {
    if (CanTurn())
      OnTouch(cell);
    else if (_isTurning && _takesInput)
      OnEarlyTouch(cell);
  });
  view->OnPointerEnterBlock.Subscribe(Token(), [this](Cell cell) {
    if (CanTurn()) OnDraw(cell);
  });
  view->OnPointerUpBlock.Subscribe(Token(), [this] {
    if (CanTurn()) OnRelease();
  });
  view->OnPointerUpOutside.Subscribe(Token(), [this] {
    if (CanTurn()) OnReleaseOutside();
  });
}

void Board::OnReset() {
  view->HideImmediate();
  StopGame();
}

void Board::StartGame(const BlocksState& saved, int leastBlocks) {
  StopGame();
  // Rounds up to whole columns, written so that the default, the largest int, doesn't overflow.
  // With 7 rows and at most 7 columns, 40 blocks give 39 / 7 + 1 = 6 columns, 10 give 2 and are
  // raised to 5, and the default is cut to 7.
  int columns = std::min(std::max((leastBlocks - 1) / rowCount + 1, 5), columnCount);
  _state = GameState::InProgress;
  _model.SetSize(rowCount, columns);
  // One that the other kind of board has left would stand in a corner of this one.
  if (saved.RowCount == rowCount && saved.ColumnCount == columns) _model.SpawnBlocks(saved);
  // A restored grid without a move is emptied here, so that the spawn below fills it afresh.
  if (!CanBeLost() && !_model.HasMove()) _model.SetSize(rowCount, columns);
  // On a board that can be lost, gaps in a saved grid are the player's progress and stay empty.
  // The other kind has its gaps filled.
  if (_model.BlockCount() == 0 || !CanBeLost()) _model.SpawnBlocks();
  view->SetSize(rowCount, columns);
  std::vector<Block> blocks;
  for (int row = 0; row < rowCount; ++row)
    for (int column = 0; column < columns; ++column)
      if (auto* block = _model.TryGetBlock({row, column})) blocks.push_back(*block);
  // Blocks that don't drop in grow in a wave from the lower left: cell (0, 0) at once, cell (6, 6)
  // after 0.48 seconds.
  if (DropsIn())
    DropIn(blocks);
  else
    for (auto& block : blocks)
      view->AddBlock(block).Appear(0.04f * static_cast<float>(block.Cell.Row + block.Cell.Column));
  // A restored board may have no move left, and is then over at once.
  CheckEnd();
}

void Board::StopGame() {
  _game.Restart();
  _state = GameState::None;
  _isTurning = false;
  // Done while the block views still exist, so that they can be deselected.
  ForgetSelection();
  _model.SetSize(0, 0);
  view->Clear();
}

void Board::CheckEnd() {
  if (!_model.HasMove()) _state = _model.BlockCount() > 0 ? GameState::Lose : GameState::Win;
}

// The list is taken by value, because the coroutine outlives the caller's one, which may be a
// temporary.
Task<> Board::AsyncTurn(std::vector<Block> blocks, CancellationToken game) {
  _isTurning = true;
  OnStartTurn.Raise();
  // All are removed before the first is announced, so a listener never sees a half-emptied group
  // in the model.
  for (auto& block : blocks) _model.Destroy(block.Cell);
  for (auto& block : blocks) OnDestroyBlock.Raise(block);
  Sound::PlaySound(SoundType::PinDestroy);
  for (auto& block : blocks) view->DestroyBlock(block.ID);
  co_await Settle(game);
  _isTurning = false;
  CheckEnd();
  OnEndTurn.Raise();
  // Asked again after the signal, since a listener may have stopped the game or switched input
  // off, and CheckEnd may have ended it.
  if (CanTurn()) OnReady();
}

void Board::Refuse(const std::vector<Block>& blocks) {
  for (auto& block : blocks)
    if (auto* shown = view->TryGetBlockView(block.ID)) shown->Refuse();
  // The label stands over the last block of the list. An empty list has none, but is still felt
  // and heard.
  if (!blocks.empty()) view->ShowLeast(blocks.back().ID, _model.LeastGroup());
  Haptics::Play(HapticType::LightImpact);
  Sound::PlaySound(SoundType::RubberCollision);
}

static float SecondsFor(float cells) {
  return 0.28f + 0.05f * cells;
}

/// From above the board, one over the other.
void Board::DropIn(const std::vector<Block>& blocks) {
  // Counts the new blocks of each column. With 7 rows the first starts at row 7 and the next at
  // row 8, so they don't overlap; this needs the list in order from below.
  std::vector<float> heights(static_cast<std::size_t>(_model.ColumnCount()));
  for (auto& block : blocks) {
    auto& shown = view->AddBlock(block);
    float above =
        static_cast<float>(_model.RowCount()) + heights[static_cast<std::size_t>(block.Cell.Column)]++;
    // AddBlock has put the view on its final cell. It must be lifted before MoveTo, which starts
    // from the place shown.
    shown.SetPosition({above, block.Cell.Column});
    shown.MoveTo(block.Cell, SecondsFor(above - static_cast<float>(block.Cell.Row)), 0);
    shown.Appear(0);
  }
}

Task<> Board::ShowMoves(std::vector<AreaModel::MoveData> moves, std::vector<Block> added,
                        CancellationToken game) {
  for (auto& move : moves)
    if (auto* block = view->TryGetBlockView(move.ID)) {
      // Falling and closing columns can both list a block. Each entry leads to the cell where the
      // model has it now, not to the step in between.
      auto cell = _model.TryFindBlock(move.ID)->Cell;  // it may have moved twice
      // Rows and columns are added up: two down and one to the left make 3 cells, so 0.43 seconds.
      float cells = std::abs(block->RealAreaPosition().x - static_cast<float>(cell.Row)) +
                    std::abs(block->RealAreaPosition().y - static_cast<float>(cell.Column));
      block->MoveTo(cell, SecondsFor(cells), 0);
    }
  DropIn(added);
  co_await Delay(moves.empty() && added.empty() ? 0.12f : 0.36f, game);
}

/// A touch bursts the whole group. Nothing comes after it, so a board can be cleared.
class DefaultBoard final : public Board {
 public:
  DefaultBoard() : Board(AreaModel::Touch::Sides, 2) {}

 private:
  void OnTouch(Cell cell) override {
    auto group = _model.FindGroup(cell);
    // This also catches an empty group, for which the minimum below would be undefined.
    if (static_cast<int>(group.size()) < _model.LeastGroup()) return Refuse(group);
    // The group is searched again from its lowest, then leftmost block, so the order of bursting
    // doesn't depend on which block was touched.
    Turn(_model.FindGroup(std::ranges::min(group, {}, [](auto& block) {
                            return std::pair(block.Cell.Row, block.Cell.Column);
                          }).Cell));
  }
  /// It means the block that was seen there, wherever that lies by then.
  void OnEarlyTouch(Cell cell) override { _touched = View().SeenAt(cell); }
  void OnReady() override {
    // Taking the id out makes a touch count once. The block may have moved since, so its cell is
    // looked up now; if it has burst, nothing happens.
    if (auto* block = _model.TryFindBlock(std::exchange(_touched, -1))) OnTouch(block->Cell);
  }
  void ForgetSelection() override { _touched = -1; }

  Task<> Settle(CancellationToken game) override {
    // The two calls run in this order, so columns close over blocks that have already fallen. Both
    // finish before OnTurned.
    auto moves = _model.Fall(), closing = _model.CleanEmptyColumns();
    moves.insert(moves.end(), closing.begin(), closing.end());
    OnTurned.Raise();
    co_await Delay(0.1f, game);
    co_await ShowMoves(std::move(moves), {}, game);
  }

  int _touched = -1;
};
static const NamedComponent<DefaultBoard> defaultBoard("BandChallenge.DefaultBoard");

/// A finger draws a chain from block to block, also diagonally. New blocks fill the board again.
class LinearBoard final : public Board {
 public:
  LinearBoard() : Board(AreaModel::Touch::SidesAndCorners, 3) {}

 private:
  void OnTouch(Cell cell) override {
    ForgetSelection();
    if (auto* block = _model.TryGetBlock(cell)) Add(*block);
  }

  /// Going back along the chain shortens it.
  void OnDraw(Cell cell) override {
    auto* block = _model.TryGetBlock(cell);
    if (_chain.empty() || !block) return;
    // With a chain A, B, C, D, going back to B drops D and C. The last block itself drops nothing.
    if (std::ranges::count(_chain, block->ID, &Block::ID)) {
      while (_chain.back().ID != block->ID) Drop();
      return View().SetLine(_chain);
    }
    auto& end = _chain.back();
    // A block that is not next to the end, diagonals included, doesn't join, even in the right
    // colour.
    if (block->Color == end.Color && std::abs(block->Cell.Row - end.Cell.Row) <= 1 &&
        std::abs(block->Cell.Column - end.Cell.Column) <= 1)
      Add(*block);
  }

  void OnRelease() override {
    // A copy, because forgetting the selection empties _chain.
    auto chain = _chain;
    ForgetSelection();
    static_cast<int>(chain.size()) < _model.LeastGroup() ? Refuse(chain) : Turn(chain);
  }
  void OnReleaseOutside() override { ForgetSelection(); }
  /// Whoever has drawn on already begins again: half a chain would cost him a turn.
  void OnReady() override {
    if (auto cell = View().HeldCell()) OnTouch(*cell);
  }

  bool CanBeLost() const override { return false; }
  bool DropsIn() const override { return true; }
  void ForgetSelection() override {
    while (!_chain.empty()) Drop();
    View().SetLine({});
  }

  void Add(const Block& block) {
    _chain.push_back(block);
    if (auto* shown = View().TryGetBlockView(block.ID)) shown->Select(true);
    View().SetLine(_chain);
    Haptics::Play(HapticType::LightImpact);
    // The value rises with the chain: 0.6 for the first block, 1.0 for the fifth.
    Sound::PlaySound(SoundType::FortuneWheelOnSlot, 0.5f + 0.1f * static_cast<float>(_chain.size()));
  }
  void Drop() {
    if (auto* shown = View().TryGetBlockView(_chain.back().ID)) shown->Select(false);
    _chain.pop_back();
  }

  Task<> Settle(CancellationToken game) override {
    // Falling comes first, so that the empty cells lie on top when the new blocks are spawned. The
    // model is full again before anything is waited for.
    auto moves = _model.Fall();
    auto added = _model.SpawnBlocks();
    OnTurned.Raise();
    co_await Delay(AreaView::burstSeconds + 0.5f, game);
    Sound::PlaySound(SoundType::ClickPrevItemRubberChallenge);
    co_await ShowMoves(std::move(moves), std::move(added), game);
  }

  std::vector<Block> _chain;
};
static const NamedComponent<LinearBoard> linearBoard("BandChallenge.LinearBoard");

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
