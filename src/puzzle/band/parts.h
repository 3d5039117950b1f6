#pragma once

#include "puzzle/band/path.h"

// The parts of a band, besides its path, its view and its animators.
namespace Vadirivu::VodavaVozazu::Rubber {

class IProcessor;
/// Every part finds the others through its band.
struct PartInData {
  IProcessor& rubber;
};

/// How a flying band is collected: "rubber_collect" of zones, gates and bands.
NAMED_ENUM(CollectID, None = -1, BlackHole = 1, ColorCorrect = 2, ColorIncorrect = 3, GatePlus = 4,
           GateMinus = 5)

/// The part of a band that a zone, a gate or the stack collects. It lies on the object of the flying ring's
/// body.
class ICollectable : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual int GetID() const { return -1; }  // the band's
  virtual int CollectionID() const { return -1; }
  virtual int SkinID() const { return -1; }
  virtual bool IsCollected() const { return false; }
  /// Only the first call counts, until the band is used again. The target is where the band goes, for
  /// collectors that draw it in.
  virtual void Collect(CollectID, int /*count*/, std::optional<Vector3> /*target*/ = {}) {}
};

/// Marks the colliders of bands: only they can pick up a collectable.
class RubberTag final : public Engine::Component {};

namespace Provider {

/// The state of a band as a whole: which bands hold it, and whether it was collected.
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual int GetID() const { return -1; }
  virtual void SetID(int) {}

  virtual bool IsCollected() const { return false; }
  virtual void Collect(CollectID, int /*count*/) {}

  /// While points of other bands hang on it.
  bool IsLocked() const { return !LockIDs().empty(); }
  virtual std::span<const int> LockIDs() const { return {}; }  // those points
  virtual void Lock(Point::IProcessor&) {}
  virtual void Unlock(Point::IProcessor&) {}
  /// A flying band hit one of its lines.
  virtual void Collide(int /*line*/) {}

  Signal<int> OnCollided;  // with the line
  Signal<CollectID, int, std::optional<Vector3>> Collected;
  Signal<> Locked, Unlocked;
};

}  // namespace Provider

namespace Physics {

/// A straight stretch of a band as others run into it.
class ITag {
 public:
  virtual int GetID() const = 0;  // the band's
  virtual int LineIndex() const = 0;
  /// Its band is just sliding, so nothing can hang on it.
  virtual bool IsBusy() const = 0;
  virtual void LockBy(Point::IProcessor&) = 0;
  virtual void UnlockBy(Point::IProcessor&) = 0;
  virtual void Collide() = 0;

 protected:
  ~ITag() = default;
};

struct IntersectData {
  Vector3 position{0};  // where the point would hang
  ITag* tag = nullptr;  // on which line, if on any; good for this frame
};

/// Lets other bands run into this one, and finds the one that it would run into itself.
class IProcessor : public IActivatableProcessor<PartInData> {
 public:
  virtual int GetID() const { return -1; }
  /// Searches the area that the band would leave if it let go of this point.
  virtual bool TryIntersect(int /*pointId*/, IntersectData&) const { return false; }
  /// The same for a point that is dragged to a position.
  virtual bool TryIntersect(int /*pointId*/, const Vector3& /*position*/, IntersectData&) const {
    return false;
  }
  /// Lays its lines anew, as the band is drawn now.
  virtual void Refresh() {}

  Signal<int> Locked;  // by a point of another band, on that line
};

}  // namespace Physics

/// Ties the parts of a band together. It is active from the start.
namespace Bridge {
class IProcessor : public IActivatableProcessor<PartInData> {};
}  // namespace Bridge

}  // namespace Vadirivu::VodavaVozazu::Rubber
