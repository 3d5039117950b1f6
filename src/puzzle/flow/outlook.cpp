/*
 * Copies the live level into a Foresight board and lets the forecast answer for it. Read runs
 * while the object is built and fills the lists of bands, points and targets in step with that
 * board, so a place in a list is also the index there. Queries about a band or a target first turn
 * it into such an index, and give a fixed answer for one that isn't listed. FindDrag uses no such
 * copy: it tries places on the live level.
 */
#include "puzzle/flow/outlook.h"

namespace Vadirivu::VodavaVozazu {

using Rules::OnBoard;

namespace {

// Gives 21 samples from 0 to 1, both ends included, 0.05 apart.
constexpr int steps = 20;  // along each track

template <class Place>
Foresight::Zone ToZone(const Place& zone, Vector2 size) {
  return {{OnBoard(zone.Position()), size, OnBoard(zone.Rotation() * Vector3(0, 0, 1))}};
}

void AddZones(const Level::IProcessor& level, std::vector<Foresight::Zone>& zones) {
  for (auto& zone : level.zones) {
    if (zone->mover->IsActive()) continue;  // nobody can tell where it will be
    auto& seen = zones.emplace_back(ToZone(*zone, zone->Size()));
    if (zone->Type() == ZoneType::Color) seen.home = zone->view->SkinID();
    seen.field.isRound = zone->Type() == ZoneType::BlackHole;
  }
  for (auto& gate : level.gates) {
    if (gate->mover->IsActive()) continue;
    zones.push_back(ToZone(*gate, Rules::gateSize * gate->Size()));
    // The result for one band, less that band: 3 gives a change of 2, and 0 gives -1.
    zones.back().change = Gate::GetRubbersTranslateValue(*gate, 1) - 1;
  }
}

}  // namespace

// Read fills the three lists, so they must be declared before _foresight: members are built in the
// order of their declaration.
Outlook::Outlook(const Level::IProcessor& level) : _foresight(Read(level)) {}

/// What locks a band there. One hit opens all locks of its kind, even if that is still on its way to them.
static int LockOf(const Level::IProcessor& level, const Pin::IProcessor& pin,
                  const Pin::Connector::IProcessor& connector) {
  if (!connector.IsHardLocked()) return Foresight::Hold::free;
  auto& lock = *pin.pinLockTarget->view;
  // A hard lock whose view is off has no kind that a hit could be matched with.
  if (!lock.IsActive()) return Foresight::Hold::never;
  bool isOpening = std::ranges::any_of(level.hittableTargets, [&](auto& target) {
    return !target->view->IsActive() && target->view->SkinID() == lock.SkinID();
  });
  return isOpening ? Foresight::Hold::free : lock.SkinID();
}

Foresight::Board Outlook::Read(const Level::IProcessor& level) {
  Foresight::Board board;
  for (auto& pin : level.pins) {
    auto& seen = board.pins.emplace_back();
    seen.place = OnBoard(pin->root->Position());
    seen.group = pin->GroupID();
    if (auto way = pin->pathMover->Path(); way.size() > 1)
      for (auto& place : way) seen.way.push_back(OnBoard(place));
    if (auto track = pin->dragPath->Points(); track.size() > 1)
      for (int i = 0; i <= steps; ++i)
        seen.track.push_back(OnBoard(glm::mix(track[0], track[1], static_cast<float>(i) / steps)));
  }
  for (auto& band : level.rubbers) {
    // Leaving a band out here shifts the later ones: indices in _bands don't follow level.rubbers.
    if (band->path->GetActivePointsCount() < 2) continue;
    _bands.push_back(band);
    auto& points = _points.emplace_back();
    auto& seen = board.bands.emplace_back();
    seen.color = band->view->collection->GetID();
    // i also fits board.pins, where the loop above added one entry for each pin, in the same
    // order.
    for (int i = 0; i < std::ssize(level.pins); ++i)
      for (auto& connector : level.pins[i]->Connectors()) {
        if (connector->rubber != band || !connector->point->IsActive()) continue;
        // Pushed together with the hold below, so that FindHold's result is an index into holds.
        points.push_back(&*connector->point);
        seen.height = Rules::Height(connector->point->Position());
        seen.holds.push_back({i, LockOf(level, *level.pins[i], *connector)});
      }
  }
  for (auto& target : level.hittableTargets) {
    if (!target->view->IsActive()) continue;
    _targets.push_back(target);
    auto& seen = board.targets.emplace_back();
    seen.kind = target->view->SkinID();
    seen.places.push_back(OnBoard(target->view->Position()));
    // These follow the present place, so a target on an active path has 22 places and any other
    // has one.
    for (int i = 0; target->path->IsActive() && i <= steps; ++i)
      seen.places.push_back(OnBoard(target->path->Evaluate(static_cast<float>(i) / steps)));
  }
  AddZones(level, board.zones);
  return board;
}

int Outlook::FindBand(const Rubber::IProcessor& band) const {
  // An unlisted band gives the size of _bands, which callers must check before they use it as an
  // index.
  return static_cast<int>(std::ranges::find_if(_bands, [&](auto& seen) { return seen == band; }) -
                          _bands.begin());
}
int Outlook::FindHold(int band, const Rubber::Point::IProcessor& point) const {
  // band must be a valid index here, so callers check it first.
  return static_cast<int>(std::ranges::find(_points[band], &point) - _points[band].begin());
}

bool Outlook::ComesOff(const Rubber::IProcessor& band) const {
  int index = FindBand(band);
  return index < std::ssize(_bands) && _foresight.ComesOff(index);
}
bool Outlook::IsOutOfReach(const HittableTarget::IProcessor& target) const {
  auto seen = std::ranges::find_if(_targets, [&](auto& each) { return each == target; });
  // A target that was already hit when Read ran isn't listed, and so doesn't count as out of
  // reach.
  return seen != _targets.end() && !_foresight.IsInLine(static_cast<int>(seen - _targets.begin()));
}
bool Outlook::IsWise(const Rubber::IProcessor& band, const Rubber::Point::IProcessor& point) {
  int index = FindBand(band);
  return index < std::ssize(_bands) && _foresight.IsWise(index, FindHold(index, point));
}
int Outlook::BandsAfter(const Rubber::IProcessor& band, const Rubber::Point::IProcessor& point) const {
  int index = FindBand(band);
  return index < std::ssize(_bands) ? _foresight.BandsAfter(index, FindHold(index, point)) : 0;
}

std::vector<std::pair<Ref<Rubber::IProcessor>, Ref<HittableTarget::IProcessor>>> Outlook::FindAims() const {
  std::vector<std::pair<Ref<Rubber::IProcessor>, Ref<HittableTarget::IProcessor>>> aims;
  for (int band = 0; band < std::ssize(_bands); ++band)
    for (int target = 0; target < std::ssize(_targets); ++target)
      if (_foresight.PointsAt(band, target)) aims.emplace_back(_bands[band], _targets[target]);
  return aims;
}

namespace {

/// Whether some band could hit a target, if it stood here and a pin there.
bool CanBeHit(const Level::IProcessor& level, const Vector3& target, const Pin::IProcessor* moved = nullptr,
              const Vector3& movedTo = {}) {
  for (auto& band : level.rubbers) {
    std::vector<Vector3> places;
    for (auto& point : band->path->ToActivePoints()) {
      bool isMoved = moved && std::ranges::any_of(moved->Connectors(), [&](auto& connector) {
                       return connector->point == *point;
                     });
      places.push_back(isMoved ? movedTo : point->Position());
    }
    for (auto& from : places)
      for (auto& over : places)
        if (WayTo(OnBoard(target), OnBoard(from), OnBoard(over))) return true;
  }
  return false;
}

}  // namespace

std::optional<Drag> FindDrag(const Level::IProcessor& level) {
  for (auto& target : level.hittableTargets) {
    auto place = target->view->Position();
    if (!target->view->IsActive() || CanBeHit(level, place)) continue;
    // Goes along the tracks from their start, so a target gets the drag with the smallest part
    // that helps; at equal parts its own path comes before the pins.
    for (int i = 0; i <= steps; ++i) {
      float part = static_cast<float>(i) / steps;
      if (target->path->IsActive())
        if (auto to = target->path->Evaluate(part); CanBeHit(level, to)) return Drag{place, to};
      for (auto& pin : level.pins) {
        auto track = pin->dragPath->Points();
        if (track.size() < 2) continue;
        // The pin is tried at a place on its track, but the drag starts where it stands now.
        if (auto to = glm::mix(track[0], track[1], part); CanBeHit(level, place, &*pin, to))
          return Drag{pin->root->Position(), to};
      }
    }
  }
  // Empty when each standing target can be hit already, or when no sampled place helps.
  return {};
}

}  // namespace Vadirivu::VodavaVozazu
