#pragma once

#include <deque>

#include "engine/core/task.h"

namespace Vadirivu {

/// Does work ahead that would stall the frame in which it is needed: as much per frame as its budget allows,
/// but at least one piece. Pools are filled by it:
///
///   _pins.PreLoad(40);
///   co_await PreLoadQueue::Get().AsyncPreLoad(token);   // who wants to know when all is there
class PreLoadQueue {
 public:
  static PreLoadQueue& Get();

  /// Of each frame.
  float maxMilliseconds = 16;

  /// Left out once the token is cancelled.
  void Add(const Engine::CancellationToken& until, std::function<void()> piece);
  bool IsEmpty() const { return _pieces.empty(); }
  /// Goes on when the queue is empty.
  Engine::Task<> AsyncPreLoad(Engine::CancellationToken token);

 private:
  Engine::Task<> Work();
  void DoPiece();

  struct Piece {
    Engine::CancellationToken until;
    std::function<void()> run;
  };
  std::deque<Piece> _pieces;
  bool _isWorking = false;
};

}  // namespace Vadirivu
