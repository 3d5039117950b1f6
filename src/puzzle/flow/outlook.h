#pragma once

#include "puzzle/level/foresight.h"
#include "puzzle/level/level.h"

namespace Vadirivu::VodavaVozazu {

/// The board as it stands, thought ahead: for hints, and for scripts that play. Make a new one after each move.
///
///   Outlook outlook(level);
///   if (outlook.IsWise(band, point)) ...
class Outlook {
 public:
  explicit Outlook(const Level::IProcessor& level);

  /// The whole band would come off now, pin after pin.
  bool ComesOff(const Rubber::IProcessor& band) const;
  /// No band that is left has two pins in line with it.
  bool IsOutOfReach(const HittableTarget::IProcessor& target) const;
  /// All targets can still be hit, as far as anybody sees.
  bool CanWin() { return _foresight.CanWin(); }
  /// That stays so if the player lets go there.
  bool IsWise(const Rubber::IProcessor& band, const Rubber::Point::IProcessor& point);
  /// How many bands can still be brought home then, as far as that is up to the player.
  int BandsAfter(const Rubber::IProcessor& band, const Rubber::Point::IProcessor& point) const;
  /// Targets that one throw would hit now, each with the band that has two pins left for it.
  std::vector<std::pair<Ref<Rubber::IProcessor>, Ref<HittableTarget::IProcessor>>> FindAims() const;

 private:
  int FindBand(const Rubber::IProcessor& band) const;
  int FindHold(int band, const Rubber::Point::IProcessor& point) const;
  Foresight::Board Read(const Level::IProcessor& level);

  std::vector<Ref<Rubber::IProcessor>> _bands;
  std::vector<std::vector<const Rubber::Point::IProcessor*>> _points;  // of each
  std::vector<Ref<HittableTarget::IProcessor>> _targets;
  Foresight _foresight;
};

struct Drag {
  Vector3 from, to;
};
/// Of a pin or a target on a track, when nothing points at some target yet.
std::optional<Drag> FindDrag(const Level::IProcessor& level);

}  // namespace Vadirivu::VodavaVozazu
