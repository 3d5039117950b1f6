#pragma once

#include "older/board/capture.h"
#include "older/data/levels.h"
#include "older/level/looks.h"
#include "puzzle/level/game.h"

namespace Vadirivu::Older {

/// A level from its first picture to its last. As long as it lasts, it is registered as the puzzle.
class Level final : public ModuleProcessorBase<VodavaVozazu::Game::IProcessor>, Sprocklet::ILoopDistributor {
 public:
  /// Call it before `Init`.
  void Setup(const LevelEntry& entry, int number, bool isInRow);

  /// Ends when the next level should come. Which one that is, is saved by then.
  Task<> Play(CancellationToken token);

  Task<> Lose();

  int Number() const { return _number; }
  /// Bands that are gone from the board.
  int Collected() const { return _collected; }
  /// With which it goes on.
  int Stars() const { return _stars; }
  bool IsInRow() const { return _isInRow; }
  bool Is(LevelFlags flag) const { return Sprackle::Has(_record.Flags, flag); }
  const VodavaVozazu::Level::IProcessor& Board() const { return *gameplay->level; }

  Ref<Older::Looks> looks;
  FIELDS(loops, loopsOfGroupB, gameplay, looks)

 private:
  void OnInit() override;
  IAsyncLoop& GetLoop(int id) override;
  void Build();
  Task<bool> PlayBoard(CancellationToken token);
  Task<bool> IsBegunAnew(CancellationToken token) const;
  Task<> PlayInRow(CancellationToken token);
  Task<> Greet(CancellationToken token);
  Task<> Announce(CancellationToken token) const;
  Task<> HideBoard(float delay, CancellationToken token);
  void Restore(const Capture::Board& kept);
  void Book();

  ListedDictionary<ID, Ref<IAsyncLoopProcessor<>>> loopsOfGroupB;  // beside the others, or in place of one

  std::string _boardName;
  int _number = 0, _collected = 0, _stars = 3;
  bool _isInRow = false;
  VodavaVozazu::LevelData _record;
};

}  // namespace Vadirivu::Older
