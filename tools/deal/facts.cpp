/*
 * Collects what the rules for the order of levels need to know, by asking the game itself. Reader
 * does all its work in the constructor: it reads each distinct board and notes which level has it,
 * then reads what each level's place brings, and at last measures the boards in parallel. ReadList
 * hands the finished list over. The configuration, the shared services and the gameplay loader
 * must be ready before it is called.
 */
#include "facts.h"

#include <atomic>
#include <filesystem>
#include <thread>

#include "../levels/curve.h"
#include "engine/assets/data.h"
#include "map/signs.h"
#include "puzzle/level/collectable_placer.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_store.h"
#include "puzzle/level/level_text.h"
#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::LevelOrder {

namespace {

using namespace Tornquil::RemoteConfig;
using namespace RemoteConfigExtensions;
using Sprackle::LevelFlags;

// Level 1 is at index 0, so callers subtract one.
const std::vector<Sprackle::LevelModel>& Names() {
  return RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence;
}

/// Loads each board once.
class Reader {
 public:
  Reader() {
    Engine::DataReader reader;
    reader.Read(Engine::LoadData("map/signs.json"), _signs);
    int length = static_cast<int>(Names().size());
    for (int level = 1; level <= length; ++level) {
      // A new name gets the next free index, a known one keeps its own: the names A, B, A give the
      // order 0, 1, 0 and two boards.
      auto [known, isNew] = _boards.try_emplace(Names()[level - 1].Name, list.boards.size());
      if (isNew) ReadBoard(known->first);
      list.order.push_back(static_cast<int>(known->second));
    }
    // Places come after all boards. A board adds at most one drawing, so the drawings of boards
    // stay below the number of boards, and the judge of the order uses them as indices into a
    // table of that size. Drawings known only from challenges get numbers behind these.
    for (int level = 1; level <= length; ++level) ReadPlace(level);
    FindCalm();
  }

  List list;

 private:
  void ReadBoard(const std::string& name) {
    int id = VodavaVozazu::ToGameplayID(name);
    auto flags = VodavaVozazu::LevelSettings::Load().GetFlags(id).value_or(LevelFlags::None);
    auto has = [&](LevelFlags flag) { return Has(flags, flag); };
    Board board{.name = name, .sign = _signs.GetSignIdByFlag(flags)};
    board.isZip = has(LevelFlags::ZipLevel);
    board.hasParts = has(LevelFlags::CompositeLevel);
    board.leadsToBlocks = has(LevelFlags::ColorZones) || has(LevelFlags::BlackHoles);
    board.hasOwnSurroundings = has(LevelFlags::NeonRubbers) || has(LevelFlags::Gem);
    std::string drawing = name;
    // Zip boards get an empty entry too, because FindCalm pairs texts and boards by index.
    auto& text = _texts.emplace_back();
    if (!board.isZip) {
      text = VodavaVozazu::LevelText::Load("levels/" + name + ".json");
      // A board that is like another counts as the same drawing, so the rules notice when it comes
      // again under a different name.
      if (!text.like.empty()) drawing = text.like;
      board.bands = static_cast<int>(text.bands.size());
      auto& loader = *VodavaVozazu::Puzzle().gameplay->loader;
      // The board is really loaded into the game, to count the places left free on it; the one
      // before has to go first.
      loader.UnloadImmediately();
      loader.LoadImmediately(id);
      board.room =
          static_cast<int>(VodavaVozazu::Gameplay::Loader::FindFreePlaces(VodavaVozazu::Board()).size());
    }
    board.drawing = DrawingOf(drawing);
    list.boards.push_back(board);
  }
  int DrawingOf(const std::string& name) {
    return _drawings.try_emplace(name, _drawings.size()).first->second;
  }

  void ReadPlace(int level) {
    auto& config = RemoteConfig::GetConfig<LevelConfig>();
    auto& levels = *SharedData::DI().Resolve<VodavaVozazu::Game::Converter::IProcessor>().level;
    auto& chests = *RemoteConfig::GetConfig<TripleChestConfig>().TripleChestShowPeriods;
    Place place{.surroundings = levels.ToSettingEnvironmentID(level)};
    // Two yes-or-no answers added up, so 0, 1 or 2 things need a free place on the board.
    place.finds =
        CanSpawn(config.SpawnKeyPeriodsOnLevel, level) + CanSpawn(config.SpawnJigsawPeriodsOnLevel, level);
    place.hasVisit = CanDisplay(config.RubberChallengeShowPeriods, level);
    place.isChestOfParts = !chests.empty() && CanDisplay(chests.back(), level);
    // The progress is back at 0 on the next level when this one completes a rank.
    bool isRankFull = levels.ToSettingAbsoluteProgress(level + 1) == 0;
    place.isBusy = place.finds || place.hasVisit || isRankFull || CanDisplay(chests, level);

    auto& sequences = RemoteConfig::GetConfig<RemoteSequencesConfig>();
    auto& periods = RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods;
    constexpr int near = 25;
    // Looks 25 levels to both sides but not below level 1: level 10 takes in 1 to 35. Levels that
    // unlock no challenge, or one past the end of the sequence, add nothing.
    for (int other = std::max(level - near, 1); other <= level + near; ++other)
      if (int index; TryGetIndex(periods, other, index) && index < std::ssize(sequences.ChallengeSequence))
        for (auto& name : sequences.ChallengeSequence[index].Levels)
          place.inChallenge.push_back(DrawingOf(name));
    list.places.push_back(std::move(place));
  }

  /// On all cores.
  void FindCalm() {
    // Workers draw indices from this counter, so each board is measured once and written by one
    // thread, without a lock. The threads are declared after it and join when they are destroyed,
    // so it outlives them.
    std::atomic<std::size_t> next = 0;
    std::vector<std::jthread> workers;
    // The number of cores may be reported as 0, hence at least one worker.
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
      workers.emplace_back([&] {
        for (std::size_t k; (k = next++) < _texts.size();)
          list.boards[k].isCalm =
              VodavaVozazu::LevelTool::MeasureLoss(_texts[k]) < VodavaVozazu::LevelTool::leastStake;
      });
  }

  Sprocklet::LevelMenu::SignSettings _signs;
  std::map<std::string, std::size_t> _boards;
  std::map<std::string, int> _drawings;
  std::vector<VodavaVozazu::LevelText::Level> _texts;
};

}  // namespace

List ReadList() {
  return std::move(Reader().list);
}

}  // namespace Vadirivu::LevelOrder
