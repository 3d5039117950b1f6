#pragma once

#include "framework/module.h"
#include "toolkit/reactive.h"

namespace Vadirivu::VodavaVozazu::Game::Info {

/// The player's place in the puzzle. After changing it, call `Save`.
class IProcessor : public IModuleProcessor<> {
 public:
  ReactiveProperty<int> LastUnlockedLevelNumber, CurrentLevelNumber;
  ReactiveProperty<int> CurrentSubLevelNumber;  // of a composite level, from 0
  ReactiveProperty<int> ChallengeID{-1};        // index of the open challenge
  ReactiveProperty<int> ChallengeNumber;        // of the level inside it, from 1
  ReactiveProperty<int> SpecialEventLevelID{-1};

  virtual std::vector<int> ChallengeIDs() const { return {}; }

  // Whether such things may lie on the current level, 0 or 1, and with what chance.
  virtual int GemsCount() const { return 0; }
  virtual float GemSpawnChance() const { return 0; }
  virtual int KeysCount() const { return 0; }
  virtual float KeySpawnChance() const { return 0; }
  virtual int JigsawCount() const { return 0; }
  /// Each draws a random number, except for the jigsaw.
  virtual bool CanSpawnKeysOnLevel(int /*level*/) { return false; }
  virtual bool CanSpawnGemsOnLevel(int /*level*/) { return false; }
  virtual bool CanSpawnJigsawOnLevel(int /*level*/) { return false; }

  virtual void Save() {}

  bool IsChallengeOpened() const { return ChallengeID != -1; }
  /// Whether this is the newest level, and not an older one played again.
  bool IsFirstTimeLevelPass() const { return CurrentLevelNumber.Value() == LastUnlockedLevelNumber.Value(); }
};

}  // namespace Vadirivu::VodavaVozazu::Game::Info

namespace Vadirivu {

inline VodavaVozazu::Game::Info::IProcessor& PlayerProgress() {
  return SharedData::DI().Resolve<VodavaVozazu::Game::Info::IProcessor>();
}

}  // namespace Vadirivu
