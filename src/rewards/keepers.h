#pragma once

#include "rewards/distributors.h"

// Where chests are kept between two starts of the program, and which of them holds the best there is. By themselves they do it as
// today's progress wants it; another game lists its own in the data of its loops. What is written reaches the disk with the next save.

namespace Vadirivu::Sprocklet {

namespace ChestRoomKeeper {
class IProcessor : public IModuleProcessor<> {
 public:
  /// False when none was left open.
  virtual bool Read(RubberChestRoomState& state);
  virtual void Write(RubberChestRoomState& state);
  virtual void Forget();
  /// After how many others the best comes in a new room.
  virtual int FindBestAttempt();
  /// What the publisher hears about gems from there.
  virtual std::string Source(std::string usual) const { return usual; }
};
}  // namespace ChestRoomKeeper

namespace TripleChestKeeper {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual bool IsDue() const;
  /// False when they were not left open.
  virtual bool Read(RubberChestSequenceState& state);
  virtual void Write(RubberChestSequenceState& state);
  virtual void Forget();
  /// Fills the next chest. True when it holds the best.
  virtual bool FindReward(Distributor::RubberChestReward::IProcessor& rewards,
                          RubberChestSequenceState& state);
  virtual std::string Source(std::string usual) const { return usual; }
};
}  // namespace TripleChestKeeper

}  // namespace Vadirivu::Sprocklet
