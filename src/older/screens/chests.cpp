/*
 * Supplies and saves the rewards of two bonus screens, the three chests and the chest room.
 * `Level::Play` asks whether one is open or due; the keepers then turn saved keys into the state
 * of the screen with `Read`, store it with `Write` and clear it with `Forget`. Both screens take
 * their best reward from the same sequence of skins, so a skin found in one moves the other on as
 * well. When it lies in a chest is told by a turn that changes between 1 and 2 and outlives
 * `Forget`.
 */
#include "older/screens/chests.h"

#include "older/data/counters.h"
#include "older/data/skin_sequence.h"
#include "rewards/keepers.h"
#include "services/progress/skins.h"
#include "services/saving/saver_keys.h"

// Today's loops play both. What their chests hold, and how that is saved, is told here.

namespace Vadirivu::Older {

using Tornquil::Shop::SkinCollections, Tornquil::Shop::SkinRewardSequence;
using Kind = RubberChestRewardType;

/// The next skin that can be won, or gems when the player has them all.
static RubberChestRewardState BestReward() {
  // The sequence is loaded anew each time, so it shows what the other screen may have changed. A
  // negative id means that no skin is left.
  SkinRewardSequence skins;
  skins.Init();
  auto& next = skins.CurrentRewardItem();
  if (next.SkinID < 0) return {Kind::Gems, 200};
  return {Kind::RubberSkin, 0, next.Collection, next.SkinID};
}
/// The best was found. The next one has another colour, and comes earlier or later.
static void ChangeBest(const char* foundKey, const char* turnKey) {
  SkinRewardSequence skins;
  skins.Init();
  skins.UpdateCurrentRewardItem(true);
  Saver().Serialize(true, foundKey);
  // A turn that was never saved counts as 1, so the first change makes it 2, and the next one 1
  // again.
  Saver().Serialize(Saver().Deserialize(turnKey, 1) == 1 ? 2 : 1, turnKey);
}

class ChestRewards final : public ModuleProcessorBase<Sprocklet::Distributor::RubberChestReward::IProcessor> {
  bool FindBestReward(RubberChestRewardState& state) override {
    state = BestReward();
    return true;
  }
  // What lies in a chest without the best reward.
  void FindReward(RubberChestRewardState& state) override { state = {Kind::Gems, 50}; }
};
static const NamedComponent<ChestRewards> chestRewards("Older.ChestRewards");

// Three chests

constexpr const char *chestsOpen = "CHEST_SCREEN_IS_SHOWN", *winChest = "CHEST_SCREEN_WIN_CHEST",
                     *bonusReceived = "CHEST_SCREEN_BONUS_RECEIVED", *chestPaid = "CHEST_SCREEN_IS_PAID";
static std::string ChestKey(int index) {
  return "Chest_" + std::to_string(index);
}

bool Chests::IsOpen() {
  return Saver().Deserialize<bool>(chestsOpen);
}
void Chests::Open(int level) {
  // Level 13 and those before it open nothing; 14 is the first that does. The flag stays until
  // `Forget`, so `Level::Play` opens the screen again after a restart.
  if (level > 13) Saver().Serialize(true, chestsOpen);
}

class ChestsKeeper final : public ModuleProcessorBase<Sprocklet::TripleChestKeeper::IProcessor> {
  static constexpr int count = 3;

  bool IsDue() const override { return true; }
  bool Read(RubberChestSequenceState& state) override {
    state.Reset();
    // Counts up to the first closed chest, which is enough because `Write` stores the opened ones
    // without a gap.
    while (state.OpenedCount < count && Saver().Deserialize<bool>(ChestKey(state.OpenedCount)))
      ++state.OpenedCount;
    state.Rewarded = Saver().Deserialize<bool>(chestPaid);
    // Once the bonus was received, the sequence already stands at the next skin, which doesn't
    // belong to this visit.
    if (!Saver().Deserialize<bool>(bonusReceived)) state.BestReward = BestReward();
    state.IsBestReward = FindReward(None<ChestRewards>(), state);
    Write(state);
    Saver().Save();
    return true;
  }
  void Write(RubberChestSequenceState& state) override {
    // Just the number is kept: 2 opened are stored as true, true, false.
    for (int i = 0; i < count; ++i) Saver().Serialize(i < state.OpenedCount, ChestKey(i));
    Saver().Serialize(state.Rewarded, chestPaid);
    Saver().Serialize(true, chestsOpen);
  }
  void Forget() override {
    for (int i = 0; i < count; ++i) Saver().Serialize(false, ChestKey(i));
    // The turn in `winChest` is not among them, so the next visit has the best in the other chest.
    for (auto* key : {chestPaid, bonusReceived, chestsOpen}) Saver().Serialize(false, key);
    Saver().Serialize(true, "CHEST_SCREEN_IS_SKIPED");
  }
  bool FindReward(Sprocklet::Distributor::RubberChestReward::IProcessor& rewards,
                  RubberChestSequenceState& state) override {
    // On entry `IsBestReward` still speaks of the chest before. If that held the best, the
    // sequence moves on now, before the next reward is chosen.
    if (state.IsBestReward) ChangeBest(bonusReceived, winChest);  // that was the last one
    // Turn 1 means the second chest, 2 the third, never the first. `bonusReceived` is needed too:
    // after a find in the second chest the turn becomes 2, and the third, with 2 opened, would
    // match again.
    bool isBest =
        state.OpenedCount == Saver().Deserialize(winChest, 1) && !Saver().Deserialize<bool>(bonusReceived);
    isBest ? void(state.ChestReward = state.BestReward) : rewards.FindReward(state.ChestReward);
    return isBest;
  }
  std::string Source(std::string) const override { return "triple_chest"; }
};
static const NamedComponent<ChestsKeeper> chestsKeeper("Older.ChestsKeeper");

// The room

constexpr const char *roomOpen = "CHEST_ROOM_DATA_IS_SAVED", *stageKey = "CHEST_ROOM_STAGE",
                     *winStageKey = "CHEST_ROOM_WIN_STAGE", *attemptsKey = "CHEST_ROOM_ATTEMPTS",
                     *bestKey = "CHEST_ROOM_BONUS_RECEIVED";
// Keys for one stage; the nine chests of the room make three stages.
constexpr int attempts = 3;
static std::string ItemKey(std::size_t index) {
  return "ChestRoomItems_" + std::to_string(index);
}

bool ChestRoom::IsOpen() {
  return Saver().Deserialize<bool>(roomOpen);
}
bool ChestRoom::IsDue(int level) {
  // From level 20 on, and with exactly three keys.
  return level > 19 && Keys().Get() == 3;
}

/// Gems, when there is no such skin.
static RubberChestRewardState RewardOf(const ChestRoomSaveDataItem& chest) {
  // A skin is saved by the key of its shop item, so it is found by comparing the keys of all
  // skins. When none matches, the gems of the chest are returned.
  if (chest.type == ChestRoomItemType::Varn)
    for (auto color : Tornquil::Shop::allCollections)
      for (auto& skin : SkinCollections::Of(color).skins)
        if (SaverKeys::GetShopItemStateKey(color, skin.id) == chest.skinName)
          return {Kind::RubberSkin, 0, color, skin.id};
  return {Kind::Gems, chest.gemValue};
}

/// As earlier releases have saved one.
struct EarlierChest {
  bool isOpened = false;
  ChestRoomItemType type{};
  int gemValue = 0, collection = 0, skin = -1;
  FIELDS(isOpened, type, gemValue, collection, skin)
};
// The name is part of what is saved: with another one, those chests would not be found.
SAVED_AS(EarlierChest, "Vadirivu.UI.ChestRoom.ChestRoomSaveDataItem")

static ChestRoomSaveDataItem ReadChest(const std::string& key) {
  // An earlier chest is turned into today's form and its old entry cleared. Its collection and id
  // become the one key by which a skin is now known.
  if (!Saver().Has<EarlierChest>(key)) return Saver().Deserialize<ChestRoomSaveDataItem>(key);
  auto earlier = Saver().Deserialize<EarlierChest>(key);
  Saver().Clear<EarlierChest>(key);
  auto color = static_cast<Tornquil::Shop::CollectionType>(earlier.collection);
  return {earlier.isOpened ? ChestRoomItemState::Unlocked : ChestRoomItemState::Locked, earlier.type,
          earlier.gemValue,
          earlier.type == ChestRoomItemType::Varn ? SaverKeys::GetShopItemStateKey(color, earlier.skin) : ""};
}

ChestRoom::Chests ChestRoom::Load(std::size_t count) {
  Chests chests;
  for (std::size_t i = 0; i < count; ++i) chests.push_back(ReadChest(ItemKey(i)));
  // Each opened chest with a skin must still lead to one, and `RewardOf` returns gems if it
  // doesn't. A single failure closes all chests again, and the best counts as not found.
  if (std::ranges::all_of(chests, [](auto& chest) {
        return !chest.IsOpen() || chest.type != ChestRoomItemType::Varn ||
               RewardOf(chest).Type == Kind::RubberSkin;
      }))
    return chests;
  Write(Chests(count));
  Saver().Serialize(false, bestKey);
  return Chests(count);
}
void ChestRoom::Write(const Chests& chests) {
  for (std::size_t i = 0; i < chests.size(); ++i) Saver().Serialize(chests[i], ItemKey(i));
}

class RoomKeeper final : public ModuleProcessorBase<Sprocklet::ChestRoomKeeper::IProcessor> {
  static constexpr int count = 9;

  bool Read(RubberChestRoomState& state) override {
    if (!ChestRoom::IsOpen()) return false;
    int left = Saver().Deserialize(attemptsKey, attempts);
    // The player's keys follow the attempts left in the room, 3 if none were saved.
    Keys().Set(left);
    state.Reset();
    state.PassedStages = Saver().Deserialize<int>(stageKey);
    // Stage 1 with 2 attempts left gives (1 + 1) * 3 - 2 = 4 passed. `Write` turns this round: 6 -
    // 4 = 2 left.
    state.PassedAttempts = (state.PassedStages + 1) * attempts - left;
    // Turn 1 gives 5, and turn 2 gives 8.
    state.BestAttempts = FindBestAttempt();
    state.Reward = BestReward();
    auto chests = ChestRoom::Load(count);
    for (int i = 0; auto& chest : chests) {
      // The index is the place in the room, so closed chests are counted too.
      if (chest.IsOpen()) state.Chests.push_back({i, RewardOf(chest)});
      // After the best was found, the sequence already names the next one. The reward of this
      // visit is therefore taken from the chest that held it.
      if (chest.IsOpen() && chest.type != ChestRoomItemType::Gem) state.Reward = RewardOf(chest);
      ++i;
    }
    state.IsBestDropped = Saver().Deserialize<bool>(bestKey);
    return true;
  }
  void Write(RubberChestRoomState& state) override {
    // `Write` can run again after the find. The saved flag lets the sequence move on once, where
    // each further call would skip a skin.
    if (state.IsBestDropped && !Saver().Deserialize<bool>(bestKey)) ChangeBest(bestKey, winStageKey);
    auto& best = state.Reward;
    // Closed chests carry the skin as well, but `RewardOf` reads it just for the type `Varn`.
    ChestRoomSaveDataItem closed;
    if (best.Type == Kind::RubberSkin)
      closed.skinName = SaverKeys::GetShopItemStateKey(best.Collection, best.SkinID);
    ChestRoom::Chests chests(count, closed);
    for (auto& [index, reward] : state.Chests) {
      // Gems are compared with the best: if that is 200 gems, a chest with 200 is `BestGem` and
      // one with 50 is `Gem`. If the best is a skin, its gems are 0, so 50 remain `Gem`.
      auto type = reward.Type == Kind::RubberSkin ? ChestRoomItemType::Varn
                  : reward.Gems == best.Gems      ? ChestRoomItemType::BestGem
                                                  : ChestRoomItemType::Gem;
      chests[static_cast<std::size_t>(index)] = {ChestRoomItemState::Unlocked, type, reward.Gems,
                                                 closed.skinName};
    }
    ChestRoom::Write(chests);
    Saver().Serialize(state.PassedStages, stageKey);
    Saver().Serialize((state.PassedStages + 1) * attempts - state.PassedAttempts, attemptsKey);
    Saver().Serialize(std::ssize(state.Chests) < count, "CHEST_ROOM_HAS_CLOSED_ITEMS");
    Saver().Serialize(true, roomOpen);
  }
  void Forget() override {
    // Cleared entries read as defaults, so the next room starts closed with 3 attempts.
    // `winStageKey` stays and keeps the changed turn.
    for (std::size_t i = 0; i < count; ++i) Saver().Clear<ChestRoomSaveDataItem>(ItemKey(i));
    Saver().Clear<bool>(roomOpen);
    Saver().Clear<int>(attemptsKey);
    Saver().Serialize(0, stageKey);
    Saver().Serialize(false, bestKey);
    Saver().Serialize(true, "CHEST_ROOM_IS_SKIPED");
  }
  /// With the last key of the first film, or of the second.
  int FindBestAttempt() override { return Saver().Deserialize(winStageKey, 1) * attempts + attempts - 1; }
  std::string Source(std::string) const override { return "chest_room"; }
};
static const NamedComponent<RoomKeeper> roomKeeper("Older.ChestRoomKeeper");

}  // namespace Vadirivu::Older
