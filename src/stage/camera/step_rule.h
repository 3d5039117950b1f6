#pragma once

#include <algorithm>

#include "engine/core/fields.h"

namespace Vadirivu::Sprocklet::Camera::Blender {

NAMED_ENUM(BlenderType, None, SpeedAndLerp, ConstSpeed, DynamicSpeed, Lerp)

/// How one value goes to its target: at once, at a speed, or by a part of what is left.
struct StepSettings {
  BlenderType type = BlenderType::None;
  float speed = 1;                                           // of ConstSpeed
  float initialSpeed = 1, maxSpeed = 10, acceleration = 10;  // of those that speed up
  float lerpStrength = 8;  // the part of the way in a second, of those with Lerp
  FIELDS(type, speed, initialSpeed, maxSpeed, acceleration, lerpStrength)
};

class StepRule {
 public:
  explicit StepRule(const StepSettings& settings = {}) : _settings(settings), _speed(settings.initialSpeed) {}

  /// The step to take in this frame toward a target that is so far away.
  float Blend(float distance, float delta) {
    float lerp = distance * std::clamp(_settings.lerpStrength * delta, 0.f, 1.f);
    switch (_settings.type) {
      case BlenderType::None:
        return distance;
      case BlenderType::Lerp:
        return lerp;
      case BlenderType::ConstSpeed:
        return Limit(_settings.speed * delta, distance);
      case BlenderType::DynamicSpeed:
        return SpeedUp(delta) ? Limit(_speed * delta, distance) : 0;
      case BlenderType::SpeedAndLerp:
        if (!SpeedUp(delta)) return 0;
        float step = std::min(_speed * delta, lerp);
        _speed = step / delta;  // so it slows down softly, and speeds up from there
        return step;
    }
    return distance;
  }
  StepSettings& Settings() { return _settings; }
  void Reset() { _speed = _settings.initialSpeed; }

 private:
  static float Limit(float step, float distance) { return step < 0 ? 0 : std::min(step, distance); }
  bool SpeedUp(float delta) {
    if (delta == 0) return false;
    float speed = _speed + _settings.acceleration * delta;
    _speed = speed < _settings.initialSpeed ? _settings.initialSpeed : std::min(speed, _settings.maxSpeed);
    return true;
  }

  StepSettings _settings;
  float _speed;
};

}  // namespace Vadirivu::Sprocklet::Camera::Blender
