/*
 * Keeps the player's place in the puzzle and decides which extras a level may hold. OnInit reads
 * the place from the Saver and repairs it; Save writes it back. The counts and chances describe
 * the current level, while the CanSpawn methods judge a given one. What may spawn follows from the
 * remote config's periods and the open challenge, and for keys and jigsaw parts also from a level
 * that the Saver marks as giving none.
 */
#include "services/progress/info.h"

#include "services/progress/jigsaws.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::VodavaVozazu::Game::Info::Default {

using namespace RemoteConfigExtensions;
using Periods = std::vector<SpawnPeriod>;

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  // Ids are positions in the config's sequence: three challenges give 0, 1 and 2.
  std::vector<int> ChallengeIDs() const override {
    std::vector<int> ids(
        RemoteConfig::GetConfig<Tornquil::RemoteConfig::RemoteSequencesConfig>().ChallengeSequence.size());
    for (std::size_t i = 0; i < ids.size(); ++i) ids[i] = static_cast<int>(i);
    return ids;
  }

  int GemsCount() const override { return Count(Config().SpawnGemPeriodsOnLevel); }
  float GemSpawnChance() const override {
    return GetChance(Config().SpawnGemPeriodsOnLevel, CurrentLevelNumber);
  }
  int KeysCount() const override {
    return MayGive(SaverKeys::LevelWithoutKeys, CurrentLevelNumber) ? Count(Config().SpawnKeyPeriodsOnLevel)
                                                                    : 0;
  }
  float KeySpawnChance() const override {
    return GetChance(Config().SpawnKeyPeriodsOnLevel, CurrentLevelNumber);
  }
  int JigsawCount() const override {
    return HasPartsToFind() && MayGive(SaverKeys::LevelWithoutPieces, CurrentLevelNumber)
               ? Count(Config().SpawnJigsawPeriodsOnLevel)
               : 0;
  }

  // The draw comes last, so no random number is used up on a level that can't have keys.
  bool CanSpawnKeysOnLevel(int level) override {
    return MayGive(SaverKeys::LevelWithoutKeys, level) && IsLucky(Config().SpawnKeyPeriodsOnLevel, level);
  }
  bool CanSpawnGemsOnLevel(int level) override { return IsLucky(Config().SpawnGemPeriodsOnLevel, level); }
  bool CanSpawnJigsawOnLevel(int level) override {
    return !IsChallengeOpened() && CanSpawn(Config().SpawnJigsawPeriodsOnLevel, level) && HasPartsToFind() &&
           MayGive(SaverKeys::LevelWithoutPieces, level);
  }

  void Save() override {
    Saver().Serialize(LastUnlockedLevelNumber.Value(), SaverKeys::LastUnlockedPuzzleLevelNumber);
    Saver().Serialize(CurrentLevelNumber.Value(), SaverKeys::CurrentPuzzleLevelNumber);
    Saver().Serialize(CurrentSubLevelNumber.Value(), SaverKeys::CurrentPuzzleSubLevelNumber);
    Saver().Serialize(ChallengeID.Value(), SaverKeys::PuzzleChallengeID);
    Saver().Serialize(ChallengeNumber.Value(), SaverKeys::PuzzleChallengeNumber);
    Saver().Save();
  }

 private:
  using RemoteConfig = Tornquil::RemoteConfig::RemoteConfig;
  static const Tornquil::RemoteConfig::LevelConfig& Config() {
    return RemoteConfig::GetConfig<Tornquil::RemoteConfig::LevelConfig>();
  }

  // The key holds one level number, the one that gives nothing. Without an entry -1 is read, which
  // no level from 0 on equals.
  static bool MayGive(const char* emptyLevel, int level) {
    return Saver().Deserialize(emptyLevel, -1) != level;
  }
  static bool HasPartsToFind() { return UI::JigsawCollectionData::I().HasLockedParts(); }

  void OnInit() override {
    Load(LastUnlockedLevelNumber, SaverKeys::LastUnlockedPuzzleLevelNumber, 0);
    // A missing current level falls back to the newest one, so that one must be loaded first.
    Load(CurrentLevelNumber, SaverKeys::CurrentPuzzleLevelNumber, LastUnlockedLevelNumber);
    // When one of them was damaged, the other one tells. Level 0 only leads to the first one, so it would come for ever.
    int last = std::max({LastUnlockedLevelNumber.Value(), CurrentLevelNumber.Value(), 0});
    LastUnlockedLevelNumber.Setup(last);
    // Saved as 12 and 0, last is 12, and 0 < 1 moves the current level to 12. A replayed level 5
    // stays, and so does 0 for a new player, where last is 0.
    if (CurrentLevelNumber < std::min(last, 1)) CurrentLevelNumber.Setup(last);
    Load(CurrentSubLevelNumber, SaverKeys::CurrentPuzzleSubLevelNumber, 0);
    Load(ChallengeID, SaverKeys::PuzzleChallengeID, -1);
    Load(ChallengeNumber, SaverKeys::PuzzleChallengeNumber, 1);
    // What can't be won would stay open for ever.
    if (!std::ranges::count(ChallengeIDs(), ChallengeID.Value())) ChallengeID.Setup(-1);
    if (ChallengeNumber < 1) ChallengeNumber.Setup(1);
    Load(SpecialEventLevelID, SaverKeys::SpecialEventLevelID, -1);
  }

  void Load(ReactiveProperty<int>& value, const char* key, int otherwise) {
    value.Setup(Saver().Deserialize(key, otherwise));
  }

  // The bool becomes 0 or 1. An open challenge or a special event level gives 0, whatever the
  // periods say.
  int Count(const Periods& periods) const {
    return !IsChallengeOpened() && SpecialEventLevelID == -1 && CanSpawn(periods, CurrentLevelNumber);
  }
  // Draws anew once the level qualifies, so asking twice about the same level can give two
  // answers.
  bool IsLucky(const Periods& periods, int level) const {
    return !IsChallengeOpened() && CanSpawn(periods, level) &&
           Random::Get().Float() <= GetChance(periods, level);
  }
};

static const NamedComponent<Processor> info("Puzzle.Info");

}  // namespace Vadirivu::VodavaVozazu::Game::Info::Default
