/*
 * Keeps what the player has reached and derives from it what comes next. OnInit reads the saved
 * values into the fields, and Save writes them back together. The count of burst things decides
 * the next capacity and goal, which StartItem puts into the fields for the thing on the stage;
 * CrushItem ends that thing and may raise the count. The balance of bands is also saved under a
 * shared key, so TakeBalance has to fetch it before it is changed.
 */
#include "band_challenge/game/info.h"

#include "engine/platform/preferences.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_store.h"
#include "services/debug/rows.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::RubberChallenge::Info {

using ColorBlocks::Linear::LinearColorBlocksConditions,
    ColorBlocks::Linear::RemoteLinearColorBlocksConditions, ColorBlocks::BlocksState;

constexpr const char* crushedKey = "rubber_challenge_crushed_items_count";
constexpr const char* stackKey = "rubber_challenge_rubber_count_in_stack";
constexpr const char* indexKey = "rubber_challenge_current_item_index";
constexpr const char* progressKey = "rubber_challenge_rubber_count_in_item";
constexpr const char* capacityKey = "rubber_challenge_rubber_need_for_item";
constexpr const char* boardKey = "rubber_challenge_color_blocks_state";
constexpr const char* turnsKey = "rubber_challenge_turns_count";
constexpr const char* targetKey = "rubber_challenge_target_rubbers_count";
constexpr const char* goalKey = "rubber_challenge_rubbers_need";
constexpr const char* testedKey = "custom_debug_rubber_challenge_rubber_need_for_item";  // testers set it

// With five things, a count of 3 gives items[3], and 5 or more stays at items[4]. The default
// model is static because a reference to it leaves the method.
const ItemModel& IProcessor::NextItem() const {
  static const ItemModel none;
  return items.empty() ? none
                       : items[static_cast<std::size_t>(
                             std::clamp(CrushedItemsCount, 0, static_cast<int>(items.size()) - 1))];
}

/// A player who has burst all things gets a random goal.
static RemoteLinearColorBlocksConditions RandomConditions() {
  using namespace Tornquil::RemoteConfig;
  auto& threshold = *RemoteConfig::GetConfig<LevelConfig>().ConnectRandomConditionsThreshold;
  // At least 1 for each color, so the goal asks for something whatever the config holds. An upper
  // bound below that is raised to it: 0 and 0 become 1 and 1.
  int least = std::max(threshold.Min, 1);
  RemoteLinearColorBlocksConditions conditions;
  for (int color = 0; color < ColorBlocks::colorCount; ++color)
    conditions.Rubbers.push_back(Random::Get().Int(least, std::max(threshold.Max, least)));
  conditions.Turns = Random::Get().Int(10, 15);
  return conditions;
}

// Adds up the bands of the current level and the two after it. If levels 7 to 9 have 10, 12 and 14
// bands, level 7 gives 36.
static int CountNextBands() {
  auto& puzzle = VodavaVozazu::Puzzle();
  int first = puzzle.info->CurrentLevelNumber, bands = 0;
  for (int level = first; level < first + 3; ++level) {
    bool isFound;
    int id = puzzle.converter->level->ToGameplayID(level);
    bands += static_cast<int>(VodavaVozazu::LevelSettings::Load().GetLevelData(id, isFound).Rubbers.size());
  }
  return bands;
}

// A tester's number above 0 comes first, then that of the next thing, then the count of the coming
// levels. The result is at least 1, even if all of these give 0.
int IProcessor::NextCapacity() const {
  int tested = Saver().Has<int>(testedKey) ? Saver().Deserialize<int>(testedKey) : 0;
  int needed = tested > 0 ? tested : NextItem().RubbersForExplosion;
  return std::max(needed > 0 ? needed : CountNextBands(), 1);
}

LinearColorBlocksConditions IProcessor::NextGoal() const {
  // Below 0 while things are left, else the place in laterConditions. With five things, 3 burst
  // gives -2 and the goal of items[3]; 6 burst gives 1 and laterConditions[1], if there is one. A
  // goal with nothing left to collect gives way to a random one.
  int later = CrushedItemsCount - static_cast<int>(items.size());
  LinearColorBlocksConditions conditions;
  if (later < 0) conditions = LinearColorBlocksConditions(NextItem().Conditions);
  if (later >= 0 && later < static_cast<int>(laterConditions.size()))
    conditions = LinearColorBlocksConditions(laterConditions[static_cast<std::size_t>(later)]);
  return conditions.AllRubbersIsCollected() ? LinearColorBlocksConditions(RandomConditions()) : conditions;
}

// Sets the fields but saves nothing. The goal is handed in because NextGoal may draw another one
// at each call; the capacity follows CrushedItemsCount, not index.
void IProcessor::StartItem(int index, const LinearColorBlocksConditions& goal) {
  ItemIndex = index;
  ItemAbsoluteProgress = 0;
  ItemCapacity = NextCapacity();
  Conditions = goal;
  TurnsCount = goal.Turns;
  TargetRubbersCount = goal.GetAllRubbersCount();
  ColorBlocksState = {};
}

/// The name under which the goal was saved at first.
struct FormerConditions : LinearColorBlocksConditions {};
SAVED_AS(FormerConditions, "ColorBlocksConditions")

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    StackCount.Subscribe(Token(), [](int count) { SharedData::SoftRubbers = count; });
    CrushedItemsCount = std::max(Saver().Deserialize<int>(crushedKey), 0);
    StackCount.Set(std::max(Saver().Deserialize<int>(stackKey), 0));
    if (!Saver().Has<int>(indexKey)) return StartItem(0, NextGoal());
    ItemIndex = std::clamp(Saver().Deserialize<int>(indexKey), -1, static_cast<int>(items.size()) - 1);
    constexpr int most = 200;  // more bands than anything takes
    ItemAbsoluteProgress = std::clamp(Saver().Deserialize<int>(progressKey), 0, most);
    ItemCapacity = std::clamp(Saver().Deserialize<int>(capacityKey), 1, most);
    ColorBlocksState = Saver().Deserialize<BlocksState>(boardKey);
    ColorBlocksState.Check();
    TurnsCount = Saver().Deserialize<int>(turnsKey);
    // The key may hold the goal under either type name. The former one is read only if there is
    // none under the present name, which is the one that Save writes.
    Conditions = !Saver().Has<LinearColorBlocksConditions>(goalKey) && Saver().Has<FormerConditions>(goalKey)
                     ? Saver().Deserialize<FormerConditions>(goalKey)
                     : Saver().Deserialize<LinearColorBlocksConditions>(goalKey);
    TargetRubbersCount = Saver().Deserialize(targetKey, Conditions.GetAllRubbersCount());
  }

  void TakeBalance() override {
    if (Saver().Has<int>(SaverKeys::SoftRubbers))
      StackCount.Set(std::max(Saver().Deserialize<int>(SaverKeys::SoftRubbers), 0));
  }

  /// The hammers wait until they are seen.
  void CrushItem(int hammers) override {
    // Needs ItemIndex before it is cleared below. A thing that had burst before doesn't add to the
    // count: with 5 burst, index 2 leaves 5, and index 5 makes 6.
    CrushedItemsCount = std::max(CrushedItemsCount, ItemIndex + 1);
    ItemIndex = -1;
    ItemAbsoluteProgress = 0;
    ColorBlocksState = {};
    if (hammers > 0)
      Saver().Serialize(Saver().Deserialize<int>(SaverKeys::IdlerRewardScreenHammers) + hammers,
                        SaverKeys::IdlerRewardScreenHammers);
    Save();
    ItemCrushed.Raise();
  }

  int TakeHammers() override {
    int hammers = std::max(Saver().Deserialize<int>(SaverKeys::IdlerRewardScreenHammers), 0);
    Saver().Serialize(0, SaverKeys::IdlerRewardScreenHammers);
    return hammers;
  }

  void Save() override {
    Saver().Serialize(CrushedItemsCount, crushedKey);
    Saver().Serialize(StackCount.Value(), stackKey);
    // The same balance under the shared key that TakeBalance reads. An outdated StackCount would
    // overwrite a change made elsewhere: if it holds 40 while 30 is saved, AddRubbers(5) first
    // takes the 30 and then saves 35.
    Saver().Serialize(StackCount.Value(), SaverKeys::SoftRubbers);
    Saver().Serialize(ItemIndex, indexKey);
    Saver().Serialize(ItemAbsoluteProgress, progressKey);
    Saver().Serialize(ItemCapacity, capacityKey);
    Saver().Serialize(ColorBlocksState, boardKey);
    Saver().Serialize(TurnsCount, turnsKey);
    Saver().Serialize(TargetRubbersCount, targetKey);
    Saver().Serialize(Conditions, goalKey);
    Saver().Save();
  }
};

static const NamedComponent<Processor> info("BandChallenge.Info");

// For testers

static bool areItemsUnlocked = false;
static int rubbersNeeded = 15;

/// As if all but the last things had burst. The challenge reads it when it starts.
static void UnlockItems(bool isOn) {
  areItemsUnlocked = isOn;
  Engine::Preferences::Get().Set("unlock_items_5l02li8", isOn ? 1 : 0);
  Saver().Serialize(rubbersNeeded, testedKey);
  Saver().Serialize(-1, indexKey);
  Saver().Serialize(0, progressKey);
  Saver().Serialize(31, crushedKey);
  Saver().Save();
}

static const Debug::Rows challenge("Challenge", [](Debug::Page& page) {
  // This changes only the variable; the number is saved when the switch below is used.
  page.Number(
      "Bands that a thing needs", [] { return rubbersNeeded; }, [](int bands) { rubbersNeeded = bands; });
  page.Switch("31 things have burst", [] { return areItemsUnlocked; }, UnlockItems);
});

}  // namespace Vadirivu::RubberChallenge::Info
