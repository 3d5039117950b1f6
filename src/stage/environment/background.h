#pragma once

#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

// The parts of a background.

namespace Vadirivu::Sprocklet::Environment::Background {

/// Puts the background behind what the camera sees. Only the current one is active.
namespace Positioner {
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual void Refresh() {}
};
}  // namespace Positioner

namespace View::Skin {
class IProcessor : public IActivatableProcessor<> {
 public:
  virtual int GetID() const { return -1; }
  virtual Color GroundColor() const { return {}; }
  virtual void Refresh(const Color& /*tint*/) {}
};
}  // namespace View::Skin

/// How wide the picture is for the player at a depth. In a window that is wider than a phone, the game is
/// played in its middle, and so it is the width of that.
float VisibleWidth(const Camera::IProcessor& camera, float depth);
/// At the depth of the board.
float VisibleWidth(const Camera::IProcessor& camera);

}  // namespace Vadirivu::Sprocklet::Environment::Background
