#include "band_challenge/game/info.h"

#include "engine/platform/preferences.h"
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
constexpr const char* goalKey = "rubber_challenge_rubbers_need";
constexpr const char* testedKey = "custom_debug_rubber_challenge_rubber_need_for_item";  // testers set it

const ItemModel& IProcessor::NextItem() const {
  static const ItemModel none;
  return items.empty() ? none
                       : items[static_cast<std::size_t>(
                             std::clamp(CrushedItemsCount, 0, static_cast<int>(items.size()) - 1))];
}

/// Whoever has burst all things gets a goal by chance.
static RemoteLinearColorBlocksConditions RandomConditions() {
  using namespace Tornquil::RemoteConfig;
  auto& threshold = *RemoteConfig::GetConfig<LevelConfig>().ConnectRandomConditionsThreshold;
  int least = std::max(threshold.Min, 1);
  RemoteLinearColorBlocksConditions conditions;
  for (int color = 0; color < ColorBlocks::colorCount; ++color)
    conditions.Rubbers.push_back(Random::Get().Int(least, std::max(threshold.Max, least)));
  conditions.Turns = Random::Get().Int(10, 15);
  return conditions;
}

void IProcessor::StartItem(int index) {
  auto& next = NextItem();
  ItemIndex = index;
  ItemAbsoluteProgress = 0;
  auto& saver = SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
  ItemCapacity =
      std::max(saver.Has<int>(testedKey) ? saver.Deserialize<int>(testedKey) : next.RubbersForExplosion, 1);
  LinearColorBlocksConditions conditions(next.Conditions);
  if (CrushedItemsCount >= static_cast<int>(items.size()) || conditions.AllRubbersIsCollected())
    conditions = LinearColorBlocksConditions(RandomConditions());
  Conditions = conditions;
  TurnsCount = conditions.Turns;
  ColorBlocksState = {};
}

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    auto& saver = SharedData::DI().TryResolve<Shared::Saver::IProcessor>();
    StackCount.Subscribe(Token(), [](int count) { SharedData::SoftRubbers = count; });
    CrushedItemsCount = std::max(saver.Deserialize<int>(crushedKey), 0);
    StackCount.Set(std::max(saver.Deserialize<int>(stackKey), 0));
    if (!saver.Has<int>(indexKey)) return StartItem(0);
    ItemIndex = std::clamp(saver.Deserialize<int>(indexKey), -1, static_cast<int>(items.size()) - 1);
    constexpr int most = 1000;  // more bands than anything takes
    ItemAbsoluteProgress = std::clamp(saver.Deserialize<int>(progressKey), 0, most);
    ItemCapacity = std::clamp(saver.Deserialize<int>(capacityKey), 1, most);
    ColorBlocksState = saver.Deserialize<BlocksState>(boardKey);
    ColorBlocksState.Check();
    TurnsCount = saver.Deserialize<int>(turnsKey);
    Conditions = saver.Deserialize<ColorBlocks::Linear::LinearColorBlocksConditions>(goalKey);
  }

  void TakeBalance() override {
    auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
    if (saver.Has<int>(SaverKeys::SoftRubbers))
      StackCount.Set(std::max(saver.Deserialize<int>(SaverKeys::SoftRubbers), 0));
  }

  /// They wait for the screen that pays them.
  void CrushItem(int hammers) override {
    CrushedItemsCount = std::max(CrushedItemsCount, ItemIndex + 1);
    ItemIndex = -1;
    ItemAbsoluteProgress = 0;
    ColorBlocksState = {};
    auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
    if (hammers > 0)
      saver.Serialize(saver.Deserialize<int>(SaverKeys::IdlerRewardScreenHammers) + hammers,
                      SaverKeys::IdlerRewardScreenHammers);
    Save();
  }

  void Save() override {
    auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
    saver.Serialize(CrushedItemsCount, crushedKey);
    saver.Serialize(StackCount.Value(), stackKey);
    saver.Serialize(StackCount.Value(), SaverKeys::SoftRubbers);
    saver.Serialize(ItemIndex, indexKey);
    saver.Serialize(ItemAbsoluteProgress, progressKey);
    saver.Serialize(ItemCapacity, capacityKey);
    saver.Serialize(ColorBlocksState, boardKey);
    saver.Serialize(TurnsCount, turnsKey);
    saver.Serialize(Conditions, goalKey);
    saver.Save();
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
  auto& saver = SharedData::DI().Resolve<Shared::Saver::IProcessor>();
  saver.Serialize(rubbersNeeded, testedKey);
  saver.Serialize(-1, indexKey);
  saver.Serialize(0, progressKey);
  saver.Serialize(31, crushedKey);
  saver.Save();
}

static const Debug::Rows challenge("Challenge", [](Debug::Page& page) {
  page.Number(
      "Bands that a thing needs", [] { return rubbersNeeded; }, [](int bands) { rubbersNeeded = bands; });
  page.Switch("31 things have burst", [] { return areItemsUnlocked; }, UnlockItems);
});

}  // namespace Vadirivu::RubberChallenge::Info
