#include "puzzle/level/level_text.h"

#include "engine/assets/data.h"

namespace Vadirivu::VodavaVozazu::LevelText {

namespace {

std::vector<Vector3> ToBoard(const std::vector<Vector2>& points) {
  std::vector<Vector3> places;
  for (auto& point : points) places.emplace_back(0, point.x, point.y);
  return places;
}

PinData ToRecord(const Pin& pin) {
  PinData record;
  record.ID = pin.id;
  record.Group = pin.group;
  record.Position = {0, pin.Place().x, pin.Place().y};
  record.PathMovePoints = ToBoard(pin.path);
  record.PathMoveType = static_cast<std::uint8_t>(pin.curve);
  record.PathMoveIsClosed = pin.isClosed;
  record.DragPathPoints = ToBoard(pin.track);
  return record;
}

RubberData ToRecord(const Band& band) {
  RubberData record;
  record.ID = band.id;
  record.CollectionID = record.SpecialCollectionID = band.collection;
  record.Layer = band.layer;
  record.PinIDs.assign(band.pins.begin(), band.pins.end());
  return record;
}

/// What both kinds of zones have.
template <class Record>
Record ToRecord(const Zone& zone) {
  Record record;
  record.ID = zone.id;
  record.Position = {0, zone.y, zone.z};
  record.Rotation = {zone.turn, 0, 0};
  record.Size = zone.size;
  record.IsMoving = !zone.path.empty();
  record.Waypoint.Speed = zone.speed;
  record.Waypoint.Waypoints = ToBoard(zone.path);
  return record;
}

}  // namespace

Level Load(const std::string& file) {
  Level level;
  Engine::DataReader reader;
  reader.Read(Engine::LoadData(file), level);
  reader.Finish();
  return level;
}

LevelData ToRecord(const Level& level) {
  LevelData record;
  record.Flags = level.flags;
  auto set = [&](LevelFlags flag, bool isSet) {
    if (isSet) record.Flags = record.Flags | flag;
  };
  for (auto& pin : level.pins) {
    record.Pins.push_back(ToRecord(pin));
    set(LevelFlags::ColoredPins, pin.group != 0);
    set(LevelFlags::MovablePins, !pin.path.empty());
    set(LevelFlags::DragPins, !pin.track.empty());
  }
  for (auto& band : level.bands) record.Rubbers.push_back(ToRecord(band));
  for (auto& zone : level.colorZones) {
    record.ColorZones.push_back(ToRecord<ColorZoneData>(zone));
    record.ColorZones.back().ColorType = zone.collection;
  }
  for (auto& hole : level.blackHoles) record.BlackHoles.push_back(ToRecord<BlackHoleData>(hole));
  set(LevelFlags::ColorZones, !level.colorZones.empty());
  set(LevelFlags::BlackHoles, !level.blackHoles.empty());
  return record;
}

}  // namespace Vadirivu::VodavaVozazu::LevelText
