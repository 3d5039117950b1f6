#include "plan.h"

#include <stdexcept>

const Pin& Level::PinOf(int id) const {
  for (const Pin& pin : pins)
    if (pin.id == id) return pin;
  throw std::runtime_error(name + ": no pin " + std::to_string(id));
}

std::vector<Vec> WayOf(const PinText& pin) {
  if (!pin.track.empty()) return {ToPlayer(pin.track.front()), ToPlayer(pin.track.back())};
  if (pin.path.empty()) return {ToPlayer(pin.Place())};
  std::vector<Vec> corners, way;
  for (auto& point : pin.path) corners.push_back(ToPlayer(point));
  const int n = corners.size(), stretches = pin.isClosed ? n : n - 1;
  auto corner = [&](int i) { return corners[pin.isClosed ? (i + n) % n : std::clamp(i, 0, n - 1)]; };
  const bool isStraight = pin.curve == Vadirivu::VodavaVozazu::LevelText::Curve::Straight;
  for (int i = 0; i < stretches; ++i)
    for (double t = 0; t < 1; t += 0.05) {
      const Vec a = corner(i - 1), b = corner(i), c = corner(i + 1), d = corner(i + 2);
      way.push_back(isStraight ? Mix(b, c, t)
                               : (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
                                  (b * 3 - a - c * 3 + d) * (t * t * t)) *
                                     0.5);
    }
  if (!pin.isClosed) way.push_back(corners.back());
  return way;
}

Level Freeze(const LevelText& text, double progress) {
  Level level{text.name, {}, {}};
  for (const PinText& pin : text.pins) {
    const auto way = WayOf(pin);
    const bool isDragged = !pin.track.empty();
    level.pins.push_back({pin.id, isDragged ? Mix(way[0], way[1], progress)
                                            : way[std::min<size_t>(progress * way.size(), way.size() - 1)]});
  }
  for (auto& band : text.bands) level.bands.push_back({band.id, band.collection, band.layer, band.pins});
  return level;
}
