#pragma once

#include "puzzle/hud/hands.h"

namespace Vadirivu::VodavaVozazu::Tutorials {

/// Teaches one thing beside a level, and gets out of the way. It waits for its moment, shows, and ends with the
/// right touch:
///
///   class Knots final : public Tutorial {
///    public:
///     Knots() : Tutorial(SaverKeys::KnotTutorialAffectCount, LevelFlags::Knots) {}
///
///    private:
///     Task<> Teach(CancellationToken t) override {
///       co_await WaitForInput(t);
///       PointAt(*Hands().tinyHand, point, t);                   // whatever it shows goes with `t`
///       co_await WaitUntil([&] { return !point->IsActive(); }, t);
///     }
///   };
class Tutorial : public Loop {
 protected:
  /// The key of how often it was shown, and what a level must have.
  Tutorial(const char* key, LevelFlags flags) : _key(key), _flags(flags) {}

  virtual Task<> Teach(CancellationToken t) = 0;
  /// Whether the level has everything that the lesson needs.
  virtual bool IsPossible() const { return true; }
  /// How often it is shown.
  virtual int Limit() const { return 1; }
  /// Counts that it was shown. A lesson that calls this itself isn't counted again at its end.
  void Count();
  int TimesShown() const { return _count; }

 private:
  Task<> Run(AsyncTokenEXT t) final;

  const char* _key;
  const LevelFlags _flags;
  int _count = 0;
};

using VodavaVozazu::Hands, VodavaVozazu::PointAt, VodavaVozazu::Swipe;

/// The board takes touches, and no other lesson keeps them to some pins.
bool IsBoardFree();
Task<> WaitForInput(CancellationToken t);

// All of these end with their token.

/// Darkens all else. The places have a spot each, or one light round all.
void LightUp(std::vector<Ref<Transform>> places, const CancellationToken& until, bool isOne = false);
/// The other pins take no touches.
void TouchOnly(const std::vector<Ref<Pin::IProcessor>>& pins, const CancellationToken& until);
/// Fingers only move the view.
void TouchOnlyCamera(const CancellationToken& until);

/// The point at which the highest band holds a pin, or the missing one.
Pin::Connector::IProcessor& TopOf(const Pin::IProcessor& pin);
/// The player has let the band go here, or tried to.
bool IsTouched(const Rubber::Point::IProcessor& point);

}  // namespace Vadirivu::VodavaVozazu::Tutorials
