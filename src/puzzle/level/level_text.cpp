/*
 * Parsed level text becomes a `Level`, and that becomes the flat record that the game is built
 * from. Reading lays a level's own values over those of the level it is like, then checks the
 * merged result and throws with the whole list of mistakes. The conversion relies on that check:
 * it looks pins up by id and takes a band's first pin without testing for them. It also works out
 * what the text doesn't say, such as most flags, and the kinds of targets a band can reach, by
 * trying throws between its pins.
 */
#include "puzzle/level/level_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <set>

#include "engine/assets/data.h"
#include "engine/tween/ease.h"
#include "puzzle/rules/flight.h"

namespace Vadirivu::VodavaVozazu::LevelText {

namespace {

// A written pair is [y, z], so its first number becomes the height and x stays 0: [4, -2] gives
// (0, 4, -2).
std::vector<Vector3> ToBoard(const std::vector<Vector2>& points) {
  std::vector<Vector3> places;
  for (auto& point : points) places.emplace_back(0, point.x, point.y);
  return places;
}

PinData ToRecord(const Pin& pin) {
  PinData record;
  record.ID = pin.id;
  record.Group = pin.group;
  record.IsBlocked = pin.isBlocked;
  record.Position = {0, pin.Place().x, pin.Place().y};
  record.PathMovePoints = ToBoard(pin.path);
  record.PathMoveType = static_cast<std::uint8_t>(pin.curve);
  record.PathMoveIsClosed = pin.isClosed;
  record.DragPathPoints = ToBoard(pin.track);
  record.PinLockTargetSkin = static_cast<int>(pin.lock);
  return record;
}

/// There and back at one speed.
WaypointData ToWay(const std::vector<Vector2>& path, float speed) {
  return {speed, static_cast<std::uint8_t>(Engine::Ease::Linear), ToBoard(path)};
}

RubberData ToRecord(const Band& band, const Level& level) {
  RubberData record;
  record.ID = band.id;
  record.CollectionID = band.collection;
  record.SpecialCollectionID = band.collection + 1;  // neon: pink, yellow, green, cyan
  // The list holds kinds, not targets. Two stars in reach give one entry, and one star in reach is
  // enough to list the kind for the band.
  for (auto& target : level.targets) {
    int kind = static_cast<int>(target.kind);
    if (CanHit(level, band, target) && !std::ranges::count(record.HittableTargets, kind))
      record.HittableTargets.push_back(kind);
  }
  record.Layer = band.layer;
  record.Tilt = band.tilt;
  record.PinIDs.assign(band.pins.begin(), band.pins.end());
  return record;
}

/// Common to both kinds of zones.
template <class Record>
Record ToRecord(const Zone& zone) {
  Record record;
  record.ID = zone.id;
  record.Position = {0, zone.y, zone.z};
  record.Rotation = {zone.turn, 0, 0};
  record.Size = zone.size;
  // Whether it moves follows from the path alone. The waypoint is filled in either way, with no
  // points for a zone that stands still.
  record.IsMoving = !zone.path.empty();
  record.Waypoint = ToWay(zone.path, zone.speed);
  return record;
}

HittableTargetData ToRecord(const Target& target) {
  HittableTargetData record;
  record.ID = target.id;
  record.Skin = static_cast<std::uint8_t>(target.kind);
  record.Position = {0.5f, target.y, target.z};
  // A track needs two ends to be one. With fewer points the target stays at its own y and z.
  if (target.track.size() < 2) return record;
  Vector2 from = target.track.front(), to = target.track.back(), along = to - from;
  // A moving target is stored as the middle of its track, a length and an angle. The angle is 0
  // towards the player's right, which is negative z, and 90 straight up. A track from [2, 1] to
  // [2, -1] gives the middle (0.5, 2, 0), length 2 and angle 0.
  record.Position = {0.5f, (from.x + to.x) / 2, (from.y + to.y) / 2};
  record.IsMoving = true;
  record.PathLength = glm::length(along);
  record.PathRotation = glm::degrees(std::atan2(along.x, -along.y));
  return record;
}

GateData ToRecord(const Gate& gate) {
  GateData record;
  record.ID = gate.id;
  record.Position = {0, gate.y, gate.z};
  record.Rotation = {gate.turn, 0, 0};
  record.Size = Vector2(1);
  // The sign and the amount are stored apart: a change of -3 becomes true and 3, a change of 2
  // becomes false and 2.
  record.MathOperation = gate.change < 0;
  record.ChangerNumber = std::abs(gate.change);
  record.IsMoving = !gate.path.empty();
  record.Waypoint = ToWay(gate.path, gate.speed);
  return record;
}

/// A board of its own within the level: its pins, and the bands on them.
CompositeLevelPartData ToRecord(const std::vector<int>& pins, int index, const Level& level) {
  CompositeLevelPartData record;
  record.ID = record.nameID = index;
  record.LevelPart.PinsIDs.assign(pins.begin(), pins.end());
  // A band belongs to the part that has its first pin; its other pins aren't looked at. `at(0)`
  // throws for a band without pins, which `FindDamage` has refused before.
  for (auto& band : level.bands)
    if (std::ranges::count(pins, band.pins.at(0))) record.LevelPart.RubberIDs.push_back(band.id);
  return record;
}

}  // namespace

// The small gems have to come first, as `ToRecord` tells the two sorts apart by their index.
std::vector<Vector2> Level::AllGems() const {
  auto all = gems;
  all.insert(all.end(), bigGems.begin(), bigGems.end());
  return all;
}

bool CanHit(const Level& level, const Band& band, const Target& target) {
  // A track is sampled at both ends and at each tenth between them, which makes 11 places. Without
  // a track there is just the one place.
  auto placesOf = [](const std::vector<Vector2>& track, Vector2 place) {
    std::vector<Vector2> places{track.empty() ? place : track.front()};
    for (int i = 1; i <= 10 && !track.empty(); ++i)
      places.push_back(glm::mix(track.front(), track.back(), i / 10.f));
    return places;
  };
  // The pin must exist, as the search result is used at once. A pin that travels by itself and has
  // no track counts at the first point of its path.
  auto placesOfPin = [&](int id) {
    auto& pin = *std::ranges::find(level.pins, id, &Pin::id);
    return placesOf(pin.track, pin.Place());
  };
  // Both directions of each pair are tried, since a throw from one pin over the other differs from
  // the reverse. If both pins and the target have tracks, that is up to 11 * 11 * 11 = 1331 throws
  // for one direction, so the first hit ends the search.
  for (int from : band.pins)
    for (int over : band.pins)
      for (auto& end : placesOfPin(from))
        for (auto& start : placesOfPin(over))
          for (auto& place : placesOf(target.track, {target.y, target.z}))
            if (from != over && Rules::Hits(Rules::Throw(end, start), place, Rules::targetRadius))
              return true;
  return false;
}

/// Mistakes that would break the board, one per line. What it has from another level stands elsewhere.
static std::string FindDamage(const Level& level, const Engine::Data& data) {
  std::string damage;
  // Without a place of its own, a mistake is reported at the level's data as a whole. That happens
  // for bands taken over from another level, which have no entry here.
  auto tell = [&](const Engine::Data* place, const std::string& mistake) {
    damage += (damage.empty() ? "" : "\n") + (place ? *place : data).Place() + ": " + mistake;
  };
  auto itemOf = [](const Engine::Data* list, std::size_t i) { return list ? &list->items[i] : nullptr; };
  auto checkPins = [&](const Engine::Data* list, const std::vector<int>& ids) {
    for (std::size_t i = 0; i < ids.size(); ++i)
      if (!std::ranges::count(level.pins, ids[i], &Pin::id))
        tell(itemOf(list, i), fmt::format("\"{}\" has no pin {}", level.name, ids[i]));
  };
  for (std::size_t i = 0; i < level.bands.size(); ++i) {
    auto& band = level.bands[i];
    auto* described = itemOf(data.Find("bands"), i);
    checkPins(described ? described->Find("pins") : nullptr, band.pins);
    // The set drops repeated ids, so pins [3, 3] count as one and are refused, as is an empty
    // list.
    if (std::set(band.pins.begin(), band.pins.end()).size() < 2) tell(described, "a band needs two pins");
    if (band.layer < 0 || band.layer > highestLayer)
      tell(described ? described->Find("layer") : nullptr,
           fmt::format("layers go from 0 to {}", highestLayer));
  }
  for (std::size_t i = 0; i < level.parts.size(); ++i)
    checkPins(itemOf(data.Find("parts"), i), level.parts[i]);
  return damage;
}

Level Load(const std::string& file) {
  return Read(Engine::LoadData(file));
}
// The other level is read first, through `Load` and so with its own check, and this one's values
// then go on top. Its name is looked up in the folder of this file. The check runs again on the
// merged level, because new pins here can leave inherited bands without theirs.
Level Read(const Engine::Data& data) {
  Level level;
  if (auto* like = data.Find("like"))
    level = Load((std::filesystem::path(data.name).parent_path() / (like->text + ".json")).string());
  Engine::DataReader reader;
  reader.Read(data, level);
  reader.Finish();
  if (auto damage = FindDamage(level, data); !damage.empty()) throw Engine::DataError(damage);
  return level;
}

LevelData ToRecord(const Level& level) {
  LevelData record;
  record.Flags = level.flags;
  // Flags are added and not taken away: one that is written in the text stays, even if nothing in
  // the level calls for it.
  auto set = [&](LevelFlags flag, bool isSet) {
    if (isSet) record.Flags = record.Flags | flag;
  };
  for (auto& pin : level.pins) {
    record.Pins.push_back(ToRecord(pin));
    set(LevelFlags::ColoredPins, pin.group != 0);
    set(LevelFlags::MovablePins, !pin.path.empty());
    set(LevelFlags::DragPins, !pin.track.empty());
    set(LevelFlags::BlockedPins, pin.isBlocked);
  }
  for (auto& band : level.bands) record.Rubbers.push_back(ToRecord(band, level));
  for (auto& zone : level.colorZones) {
    record.ColorZones.push_back(ToRecord<ColorZoneData>(zone));
    record.ColorZones.back().ColorType = zone.collection;
  }
  for (auto& hole : level.blackHoles) record.BlackHoles.push_back(ToRecord<BlackHoleData>(hole));
  set(LevelFlags::ColorZones, !level.colorZones.empty());
  set(LevelFlags::BlackHoles, !level.blackHoles.empty());
  for (auto& target : level.targets) record.HittableTargets.push_back(ToRecord(target));
  set(LevelFlags::HittableTargets, !level.targets.empty());
  for (auto& gate : level.gates) record.Gates.push_back(ToRecord(gate));
  set(LevelFlags::Gates, !level.gates.empty());
  constexpr std::uint8_t oneGem = 1, bigGem = 3;  // of `CollectableType`
  for (auto& gem : level.AllGems()) {
    // The id is the index before the gem is added. With three small gems and a big one, ids 0 to 2
    // are small and id 3 is big.
    auto id = static_cast<std::uint8_t>(record.Gems.size());
    record.Gems.push_back({id, id < level.gems.size() ? oneGem : bigGem, {0, gem.x, gem.y}});
  }
  set(LevelFlags::Gem, !record.Gems.empty());
  for (auto& part : level.parts)
    record.CompositeLevelParts.push_back(
        ToRecord(part, static_cast<int>(record.CompositeLevelParts.size()), level));
  set(LevelFlags::CompositeLevel, !level.parts.empty());
  auto& item = level.zipItem;
  constexpr float behindBands = 0.25f;
  record.ZipItem = {
      static_cast<std::int16_t>(item.id), {behindBands, item.y, item.z}, {0, 90, 0}, Vector3(item.scale)};
  set(LevelFlags::ZipVodavaVozazu, item.id >= 0);
  // For the dish, the waypoint's speed holds the seconds for each way.
  record.Stack = {!level.dish.path.empty(), ToWay(level.dish.path, level.dish.seconds)};
  set(LevelFlags::MovingStack, record.Stack.IsMoving);
  return record;
}

}  // namespace Vadirivu::VodavaVozazu::LevelText
