#pragma once

namespace Vadirivu::Sprocklet {

/// The level that is being played, be it a board or zips, as loops beside it see it. The loop that plays it
/// registers itself:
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

  /// The level that was begun last.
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
