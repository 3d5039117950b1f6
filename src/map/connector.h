#pragma once

#include "map/node.h"

/// The step from a level to the next one: a band round both.
namespace Vadirivu::Sprocklet::LevelMenu::ElementConnector {

class IProcessor : public IActivatableProcessor<> {
 public:
  virtual void Join(Element::IProcessor& /*lower*/, Element::IProcessor& /*upper*/) {}
  /// Of the lower level, or -1.
  virtual int FirstNumber() const { return -1; }
  /// Whether its levels still follow each other.
  virtual bool IsJoined() const { return false; }
  /// Call it when the two levels have moved: the band is laid anew, and its state is `None`.
  virtual void RefreshView() {}

  virtual LevelMenu::State State() const { return LevelMenu::State::None; }
  virtual void SetState(LevelMenu::State) {}
  virtual void SetStateImmediately(LevelMenu::State) {}
  virtual bool IsSwitchingState() const { return false; }
};

}  // namespace Vadirivu::Sprocklet::LevelMenu::ElementConnector
