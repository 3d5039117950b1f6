#include "puzzle/rules/slide.h"

namespace Vadirivu::VodavaVozazu::Rules {

constexpr float threshold = 0.08f;  // nearer than this is there

SlideStep Slide(Vector3& place, float& speed, const Vector3& end, const std::optional<Obstacle>& ahead,
                float seconds, const SlideSpeed& limits) {
  Vector3 way = end - place, direction = Engine::Normalized(way);
  float rest = glm::length(way);
  speed = std::clamp(speed + seconds * limits.acceleration, limits.startSpeed, limits.maxSpeed);

  // A line near one neighbour can lie farther along than the slide goes. Without this limit the point would
  // overshoot, and might swing round its end for ever.
  if (ahead) rest = std::clamp(glm::dot(ahead->place - place, direction), 0.f, rest);

  float step = std::min(seconds * speed, rest);
  place += direction * step;
  bool isThere = rest - step < threshold;
  if (!isThere) return SlideStep::OnTheWay;
  if (!ahead) return SlideStep::Arrived;
  return ahead->isBusy ? SlideStep::OnTheWay : SlideStep::Caught;  // before a busy line it waits
}

float WindingAngle(const Vector3& from, const Vector3& to) {
  Vector3 axis = glm::cross(from, to);
  float angle = glm::degrees(std::atan2(glm::length(axis), glm::dot(from, to)));
  return axis.x > 0 ? -angle : angle;
}

}  // namespace Vadirivu::VodavaVozazu::Rules
