/*
 * Turns the text of a level into places on the board at one moment. WayOf lists the places that a
 * pin comes by, Freeze takes from them the one for the given progress and then copies the bands.
 * Zones go through FieldOf, which swaps their axes and has Turn give their direction.
 */
#include "plan.h"

#include <stdexcept>

namespace Vadirivu::VodavaVozazu::LevelTool {

const Pin& Level::PinOf(int id) const {
  auto pin = std::ranges::find(pins, id, &Pin::id);
  if (pin == pins.end()) throw std::runtime_error(name + ": no pin " + std::to_string(id));
  return *pin;
}

Vector2 Turn(Vector2 way, float angle) {
  float c = std::cos(angle), s = std::sin(angle);
  return {way.x * c - way.y * s, way.x * s + way.y * c};
}

Rules::Field FieldOf(const LevelText::Zone& zone, bool isRound) {
  return {{zone.z, zone.y}, zone.size, Turn({1, 0}, -glm::radians(zone.turn)), isRound};
}

std::vector<Vector2> WayOf(const LevelText::Pin& pin) {
  if (!pin.track.empty()) return {OnBoard(pin.track.front()), OnBoard(pin.track.back())};
  if (pin.path.empty()) return {OnBoard(pin.Place())};
  std::vector<Vector2> way;
  int count = static_cast<int>(pin.path.size()), stretches = pin.isClosed ? count : count - 1;
  // A closed path wraps round, so corner -1 of four is corner 3. An open one repeats its end
  // corners, so the curve has neighbours there too.
  auto corner = [&](int i) {
    return OnBoard(pin.path[pin.isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)]);
  };
  for (int i = 0; i < stretches; ++i)
    for (int step = 0; step < 20; ++step) {
      float t = static_cast<float>(step) / 20;
      Vector2 a = corner(i - 1), b = corner(i), c = corner(i + 1), d = corner(i + 2);
      way.push_back(pin.curve == LevelText::Curve::Straight
                        ? glm::mix(b, c, t)
                        : (b * 2.f + (c - a) * t + (a * 2.f - b * 5.f + c * 4.f - d) * (t * t) +
                           (b * 3.f - a - c * 3.f + d) * (t * t * t)) /
                              2.f);
    }
  // The steps stop at 19/20 of a stretch, so an open path still lacks its last corner. Three
  // corners give 2 * 20 + 1 = 41 places, a single one just itself.
  if (!pin.isClosed) way.push_back(OnBoard(pin.path.back()));
  return way;
}

Level Freeze(const LevelText::Level& text, float progress) {
  Level level{text.name, {}, {}};
  for (auto& pin : text.pins) {
    auto way = WayOf(pin);
    // Progress 1 gives an index one past the end, hence the min below. With 41 places, 0.5 gives
    // 20, the middle corner.
    auto index = static_cast<std::size_t>(progress * static_cast<float>(way.size()));
    level.pins.push_back(
        {pin.id,
         pin.track.empty() ? way[std::min(index, way.size() - 1)] : glm::mix(way[0], way[1], progress),
         pin.isBlocked});
  }
  for (auto& band : text.bands) level.bands.push_back({band.id, band.collection, band.layer, band.pins});
  return level;
}

}  // namespace Vadirivu::VodavaVozazu::LevelTool
