#pragma once

#include <limits>

#include "band_challenge/blocks/area_view.h"

namespace Vadirivu::RubberChallenge::ColorBlocks {

enum class GameState { None, InProgress, Lose, Win };

/// A board of coloured blocks that the player bursts. The outcome of a turn is known and announced at once;
/// then it is shown.
class Board : public ModuleProcessorBase<IModuleProcessor<>> {
 public:
  Board() : Board(AreaModel::Touch::Sides, 2) {}

  Signal<> OnStartTurn;
  Signal<const AreaModel::Block&> OnDestroyBlock;
  Signal<> OnTurned;  // all of them are announced, and the others have fallen
  Signal<> OnEndTurn;

  GameState State() const { return _state; }
  const AreaModel& Model() const { return _model; }
  AreaView& View() const { return *view; }
  /// Without saved blocks it is a new one. It needn't be wider than so many blocks ask for.
  void StartGame(const BlocksState& saved, int leastBlocks = std::numeric_limits<int>::max());
  /// Also in the middle of a turn, which is then abandoned.
  void StopGame();
  bool IsTurning() const { return _isTurning; }
  bool CanTurn() const { return _state == GameState::InProgress && !_isTurning && _takesInput; }
  void SetActiveInput(bool isActive) { _takesInput = isActive; }

 protected:
  Board(AreaModel::Touch touch, int leastGroup) : _model(touch, leastGroup) {}

  virtual void OnTouch(Cell) {}
  /// While the last turn is still seen.
  virtual void OnEarlyTouch(Cell) {}
  /// Such a touch counts now.
  virtual void OnReady() {}
  virtual void OnDraw(Cell) {}
  virtual void OnRelease() {}
  virtual void OnReleaseOutside() {}
  virtual void ForgetSelection() {}
  /// A board that can't be lost never starts without a possible move, either.
  virtual bool CanBeLost() const { return true; }
  /// New blocks fall into their places, or grow there.
  virtual bool DropsIn() const { return false; }
  /// Moves and fills what is left, and begins to show it.
  virtual Task<> Settle(CancellationToken) { co_return; }

  /// Too few of them touch.
  void Refuse(const std::vector<AreaModel::Block>& blocks);
  void Turn(const std::vector<AreaModel::Block>& blocks) { AsyncTurn(blocks, _game.Token()).Forget(); }
  /// Ends when the last one has landed.
  Task<> ShowMoves(std::vector<AreaModel::MoveData> moves, std::vector<AreaModel::Block> added,
                   CancellationToken game);

  AreaModel _model;

 private:
  void OnInit() override;
  void OnReset() override;
  void DropIn(const std::vector<AreaModel::Block>& blocks);
  Task<> AsyncTurn(std::vector<AreaModel::Block> blocks, CancellationToken game);
  void CheckEnd();

  Ref<AreaView> view;
  int rowCount = 7, columnCount = 7;  // at most
  FIELDS(view, rowCount, columnCount)

  GameState _state = GameState::None;
  bool _isTurning = false, _takesInput = true;
  CancellationSource _game{Token()};
};

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
