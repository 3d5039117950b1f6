#pragma once

#include "framework/module.h"

namespace Vadirivu {

/// What screens can ask the older game. In today's game nothing answers.
class UIDataAccessor : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual int CurrentLevel() const { return 0; }
  virtual int CurrentChallengeIndex() const { return 0; }  // from 1
  // Within the levels that share an environment.
  virtual int CurrentLevelInSetting() const { return 0; }
  virtual int LevelsCountInSetting() const { return 0; }
  virtual int KeysCount() const { return 0; }
  virtual int GemsCount() const { return 0; }
  virtual int LevelCollectedGems() const { return 0; }
  virtual int CurrentChallengeRubbers() const { return 0; }
  virtual int ChallengeRubbersMax() const { return 0; }
};

/// Messages between its screens and its level.
class UIGameBus : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual void AddGems(int /*count*/) {}
  virtual void LoadNextLevel() {}
  void RubberChallengeCounterUpdate(int current, int max) {
    OnRubberChallengeCounterUpdate.Raise(current, max);
  }
  Signal<int, int> OnRubberChallengeCounterUpdate;
};

}  // namespace Vadirivu
