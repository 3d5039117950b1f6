#include "framework/preload_queue.h"

#include <chrono>

#include "engine/core/failure.h"
#include "engine/core/log.h"

namespace Vadirivu {

PreLoadQueue& PreLoadQueue::Get() {
  static auto& queue = *new PreLoadQueue;  // never freed, as its task may wait when the program ends
  return queue;
}

void PreLoadQueue::Add(const Engine::CancellationToken& until, std::function<void()> piece) {
  _pieces.push_back({until, std::move(piece)});
  if (!std::exchange(_isWorking, true)) Work().Forget();
}

Engine::Task<> PreLoadQueue::AsyncPreLoad(Engine::CancellationToken token) {
  co_await Engine::WaitUntil([this] { return IsEmpty(); }, std::move(token));
}

/// After the picture, so that it delays nothing else in the frame.
Engine::Task<> PreLoadQueue::Work() {
  using Clock = std::chrono::steady_clock;
  while (!IsEmpty()) {
    co_await Engine::NextFrame({}, Engine::Phase::Draw);
    auto end = Clock::now() + std::chrono::duration<float, std::milli>(maxMilliseconds);
    do DoPiece();
    while (!IsEmpty() && Clock::now() < end);
  }
  _isWorking = false;
}

/// A piece may add others.
void PreLoadQueue::DoPiece() {
  auto piece = std::move(_pieces.front());
  _pieces.pop_front();
  if (piece.until.IsCancelled()) return;
  try {
    piece.run();
  } catch (...) {
    Engine::LogError("preparing something ahead has failed: {}", Engine::CaughtFailure());
  }
}

}  // namespace Vadirivu
