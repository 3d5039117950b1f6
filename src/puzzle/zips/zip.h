#pragma once

#include "engine/tween/tween.h"
#include "framework/module.h"

// A zip opens by its slider, which the player drags from its start to its end. Zips that lie across it may
// hold it: then it has a block point, which it can't pass. At its end it is open for good.
//
//   zip.SetProgressImmediately(zip.WorldPointToProgress(point));  // it follows a finger
//   zip.Unlocked.Subscribe(t, [this] { ++_open; });               // heard inside that call

namespace Vadirivu::ZipPuzzle::Zip {

class ZipLock : public IModuleProcessor<> {
 public:
  // In the world. Its length is its own.
  virtual Vector3 StartPoint() const { return Vector3(0); }
  virtual Vector3 EndPoint() const { return Vector3(0); }
  float Length() const { return glm::distance(StartPoint(), EndPoint()); }
  /// `end` only gives the direction; its face shows where `up` points.
  virtual void SetPosition(const Vector3& /*start*/, const Vector3& /*end*/, const Vector3& /*up*/) {}

  /// Zips of things have colours of their own, which is -1.
  virtual int ColorID() const { return -1; }
  virtual void SetColor(int) {}

  /// From 0, closed, to 1, open: where it is or swings to, and what is seen on the way.
  virtual float Progress() const { return 0; }
  virtual float CurrentProgress() const { return 0; }
  /// As a drag does it: not past its block point, and at 1 it is unlocked.
  virtual void SetProgressImmediately(float) {}
  /// Swings there, even past its block point, without raising signals.
  virtual Engine::Tween SetProgress(float /*progress*/, float /*seconds*/, Engine::Ease) { return {}; }
  /// Its slider shows that it can be pulled.
  virtual void Beckon() {}
  /// As it was saved: at once, and without raising signals.
  virtual void Restore(float /*progress*/) {}
  /// Of the nearest place on it.
  float WorldPointToProgress(const Vector3& point) const;

  static constexpr float Free = 2;  // a block point that nothing reaches
  virtual float BlockPoint() const { return Free; }
  virtual void SetBlockPoint(float) {}

  virtual bool IsUnlocked() const { return false; }
  Signal<> LockPointReached, Unlocked;

  /// Closed to fingers until it is unblocked: those who touch it call `OnBlockedPress` and leave it alone.
  virtual bool IsHardBlocked() const { return false; }
  virtual void Block() {}
  virtual void Unblock() {}
  void OnBlockedPress() { BlockedPressed.Raise(*this); }
  Signal<> Blocked, Unblocked;
  Signal<ZipLock&> BlockedPressed;

  /// Its parts fly away. Zips of things stay.
  Ref<IAnimatorProcessor<>> destroyAnimator;
};

/// Whoever has pulled nothing for a while sees what can be pulled: he may have forgotten how, and only tap. Not while it
/// `isBusy`.
Task<> BeckonWhenIdle(std::vector<Ref<ZipLock>> zips, std::function<bool()> isBusy, CancellationToken token);

/// Leads from the collider of a slider to its zip.
class SliderTag final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Ref<ZipLock> zip;
  FIELDS(zip)
};

/// Ties the zip to something else, for as long as it lives.
namespace Bridge {
struct InData {
  ZipLock& zip;
};
class IProcessor : public IActivatableProcessor<InData> {};
}  // namespace Bridge

}  // namespace Vadirivu::ZipPuzzle::Zip
