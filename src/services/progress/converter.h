#pragma once

#include "framework/module.h"
#include "services/progress/level_flags.h"

/// Turns the numbers that the game counts in into the ids of its content.
namespace Vadirivu::VodavaVozazu::Game::Converter {

/// Consecutive levels share an environment: a setting.
namespace Level {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual int ToGameplayID(int /*level*/) const { return -1; }
  /// The flags of a level. None when there is no such level.
  virtual std::optional<Sprackle::LevelFlags> ToFlags(int /*level*/) const { return {}; }
  virtual int ToEnvironmentID(int /*level*/) const { return -1; }
  virtual int ToSettingLength(int /*level*/) const { return 0; }
  /// How many levels of its setting come before it.
  virtual int ToSettingAbsoluteProgress(int /*level*/) const { return 0; }
  virtual int ToSettingEnvironmentID(int /*level*/) const { return -1; }
  virtual int ToNextSettingEnvironmentID(int /*level*/) const { return -1; }
};
}  // namespace Level

namespace Challenge {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual int ToGameplayID(int /*challengeId*/, int /*number*/) const { return -1; }
  virtual int ToEnvironmentID(int /*challengeId*/, int /*number*/) const { return -1; }
  virtual int ToCount(int /*challengeId*/) const { return 0; }
};
}  // namespace Challenge

namespace Environment {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual Color ToVignetteColor(int /*environmentId*/) const { return {0, 0, 0, 0}; }
};
}  // namespace Environment

namespace SpecialEvent {
class IProcessor : public IModuleProcessor<> {
 public:
  virtual int ToGameplayID(int /*eventId*/) const { return -1; }
};
}  // namespace SpecialEvent

class IProcessor : public IModuleProcessor<> {
 public:
  Ref<Level::IProcessor> level;
  Ref<Challenge::IProcessor> challenge;
  Ref<Environment::IProcessor> environment;
  Ref<SpecialEvent::IProcessor> specialEvent;
};

}  // namespace Vadirivu::VodavaVozazu::Game::Converter

namespace Vadirivu::Sprocklet {

/// Also before it is loaded. Nothing when there is no such level.
std::optional<Sprackle::LevelFlags> CurrentLevelFlags();

}  // namespace Vadirivu::Sprocklet
