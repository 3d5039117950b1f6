#pragma once

#include "puzzle/band/parts.h"
#include "services/variants/choice.h"

// Everything that moves or lights up a band.
namespace Vadirivu::VodavaVozazu::Rubber::Animator {

/// Shows or hides the band as a whole.
namespace Main {
class IProcessor : public IMainAnimatorProcessor<> {};
}  // namespace Main

/// How a band looks while another one hangs on it.
namespace Lock {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Show() {}
  virtual void Hide() {}
  virtual void ShowImmediately() {}
  virtual void HideImmediately() {}
};
}  // namespace Lock

/// Lets the straight stretches tremble like plucked strings.
namespace Vibration {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual bool IsLinePlaying(int /*line*/) const { return false; }
  /// No lines mean all. The path's length makes it strong, the tension short and quick; a frequency below 0
  /// comes from the tension.
  virtual void Play(const std::vector<int>& /*lines*/, float /*pathLength*/, float /*tension*/,
                    float /*frequency*/ = -1) {}
  virtual void Stop() {}
  Signal<const std::vector<int>&> Played;
  Signal<> Stopped;
};
}  // namespace Vibration

/// Slides a released point to its neighbours. On the way it may get caught on another band.
namespace Collapse {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying(int /*pointId*/) const { return false; }
  virtual void Play(int /*pointId*/) {}
  virtual void Stop(int /*pointId*/) {}
  Signal<int> Played, Stopped;
};
}  // namespace Collapse

/// Blinks to draw the player's eye.
namespace Attention {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Play() {}
  virtual void Stop() {}
};
}  // namespace Attention

/// Throws the band off the board.
namespace Pusher {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Play(const Vector3& /*force*/) {}
  virtual void Stop() {}
  Signal<> OnComplete;
  Signal<const Vector3&> Played;
};
}  // namespace Pusher

/// A streak of light along the way that the band leaves.
namespace Neon {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Play(const Vector3& /*from*/, const Vector3& /*to*/) {}
  virtual void Stop() {}
};
}  // namespace Neon

/// Makes a collected band disappear.
namespace Collector {
class IProcessor : public IModuleProcessor<PartInData> {
 public:
  virtual bool IsPlaying() const { return false; }
  virtual void Play(std::optional<Vector3> /*target*/) {}
  virtual void Stop() {}
};
}  // namespace Collector

class IProcessor : public IModuleProcessor<PartInData> {
 public:
  IProcessor();
  ~IProcessor() override;

  /// Falls back to the default one when a way to be collected has none of its own.
  virtual Collector::IProcessor& GetCollector(CollectID) const { return None<Collector::IProcessor>(); }

  Ref<Vibration::IProcessor> vibration;
  Ref<Lock::IProcessor> lock;
  Ref<Collapse::IProcessor> collapse;
  Ref<Attention::IProcessor> goodAttention, badAttention;
  Ref<Pusher::IProcessor> pusher;
  Ref<Main::IProcessor> main;
  Choice<Neon::IProcessor> neon;
};

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator
