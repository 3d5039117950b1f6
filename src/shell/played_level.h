#pragma once

namespace Vadirivu::Sprocklet {

/// What loops beside a level ask of it, be it a board or zips. The loop that plays it tells them:
///
///   class Processor final : public AsyncLoopProcessorBase<IProcessor>, PlayedLevel { ... SetCurrent(); }
///
///   co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
class PlayedLevel {
 public:
  PlayedLevel() = default;
  PlayedLevel(const PlayedLevel&) = delete;
  virtual ~PlayedLevel() {
    if (_current == this) _current = nullptr;
  }

  /// Nothing is left to do, though something may still fly.
  virtual bool IsSolved() const { return false; }
  /// The player has done something, perhaps before the game was closed.
  virtual bool HasMoved() const { return false; }

  /// That which was begun last.
  static const PlayedLevel& Current() {
    static const PlayedLevel none;
    return _current ? *_current : none;
  }

 protected:
  void SetCurrent() { _current = this; }

 private:
  static inline PlayedLevel* _current = nullptr;
};

}  // namespace Vadirivu::Sprocklet
