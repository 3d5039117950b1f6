#include "older/screens/chests.h"

#include "older/data/counters.h"
#include "older/data/skin_sequence.h"
#include "older/game.h"
#include "rewards/chest_room.h"
#include "rewards/triple_chest.h"
#include "services/progress/rewards.h"
#include "services/progress/skins.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Older {

using Tornquil::Shop::SkinRewardSequence;
using Tornquil::UIRefactor::ChestSequenceScreen::ChestSequence;
using Tornquil::UIRefactor::ChestsRoomScreen::ChestRewardView,
    Tornquil::UIRefactor::ChestsRoomScreen::ChestsRoom;

/// The next skin that can be won, or gems when the player has them all.
static RubberChestRewardState BestReward(int gems) {
  SkinRewardSequence skins;
  skins.Init();
  auto& next = skins.CurrentRewardItem();
  if (next.SkinID < 0) return {RubberChestRewardType::Gems, gems};
  return {RubberChestRewardType::RubberSkin, 0, next.Collection, next.SkinID};
}

/// The next save keeps it, with what was written before.
static void Give(const RubberChestRewardState& reward, const char* source) {
  if (reward.Type == RubberChestRewardType::Gems) {
    Gems().Add(reward.Gems);
    OmbKitWrapper::TrackSoftIncome(reward.Gems, Gems().Get(), source);
  } else {
    Wardrobe::Unlock(reward.Collection, reward.SkinID);
    SkinRewardSequence skins;
    skins.Init();
    skins.UpdateCurrentRewardItem(true);
  }
  Gems().Save();
}

// Three chests

constexpr const char *chestsOpen = "CHEST_SCREEN_IS_SHOWN", *winChest = "CHEST_SCREEN_WIN_CHEST",
                     *bonusReceived = "CHEST_SCREEN_BONUS_RECEIVED";
constexpr int chestGems = 50, superPrize = 200, chestCount = 3;
static std::string ChestKey(int index) {
  return "Chest_" + std::to_string(index);
}

bool Chests::IsOpen() {
  return Saver().Deserialize<bool>(chestsOpen);
}

/// False when the player has enough.
static Task<bool> OpenChest(ChestSequence& screen, int index, CancellationToken token) {
  bool isBonus = index == Saver().Deserialize(winChest, 1) && !Saver().Deserialize<bool>(bonusReceived);
  auto best = BestReward(superPrize);
  screen.BestReward->SetupReward(best).SetupChance(50);
  screen.ChestView->SetupChest(index);
  screen.ChestView->Show();
  screen.BestReward->ShowImmediatelySafe();
  if (!co_await OfferFilm({.placement = "ad_rewarded_chest", .later = 3}, *screen.RewardBtn, *screen.LaterBtn,
                          token))
    co_return false;
  screen.BestReward->Hide();

  auto reward = isBonus ? best : RubberChestRewardState{RubberChestRewardType::Gems, chestGems};
  Saver().Serialize(true, ChestKey(index));
  if (isBonus) {
    Saver().Serialize(true, bonusReceived);
    Saver().Serialize(index == 1 ? 2 : 1, winChest);  // the other one the next time
  }
  Give(reward, "triple_chest");
  std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, reward.Gems);
  co_await screen.ChestView->Chest().AsyncOpen(token);
  screen.ChestReward->SetupReward(reward);
  screen.ChestReward->ShowImmediatelySafe();
  screen.GetBtn->Show();
  co_await UIHelper::AsyncWaitForClick(token, *screen.GetBtn);
  screen.GetBtn->Hide();
  Helpers::RewardsHelper::GemsHelper flight(*screen.GemsTransporter, "");
  auto flying = flight.AsyncAnimateGemsAddition(reward.Gems, 10, 0.05f, token);
  unseen.reset();
  co_await std::move(flying);
  screen.ChestReward->Hide();
  co_await screen.ChestView->Hide().WaitForEnd(token);
  co_return true;
}

Task<> Chests::Play(CancellationToken token) {
  auto& screen = UIMain::Get().GetWindow<ChestSequence>();
  Saver().Serialize(true, chestsOpen);
  Saver().Save();
  screen.Show();
  Game::Get().Cover().Drop();
  screen.backgroundParticles->Play();
  for (int i = 0; i < chestCount; ++i)
    if (!Saver().Deserialize<bool>(ChestKey(i)) && !co_await OpenChest(screen, i, token)) break;
  for (int i = 0; i < chestCount; ++i) Saver().Serialize(false, ChestKey(i));
  Saver().Serialize(false, bonusReceived);
  Saver().Serialize(false, chestsOpen);
  Saver().Save();
  for (View* part : std::initializer_list<View*>{&*screen.BestReward, &*screen.ChestView,
                                                 &*screen.ChestReward, &*screen.GetBtn})
    part->HideImmediatelySafe();
  screen.backgroundParticles->Stop();
  co_await screen.Hide().WaitForEnd(token);
}

// The room

constexpr const char *roomOpen = "CHEST_ROOM_DATA_IS_SAVED", *stageKey = "CHEST_ROOM_STAGE",
                     *winStageKey = "CHEST_ROOM_WIN_STAGE", *attemptsKey = "CHEST_ROOM_ATTEMPTS",
                     *bestKey = "CHEST_ROOM_BONUS_RECEIVED";
constexpr int attempts = 3, bestGems = 200;
static std::string ItemKey(std::size_t index) {
  return "ChestRoomItems_" + std::to_string(index);
}

bool ChestRoom::IsOpen() {
  return Saver().Deserialize<bool>(roomOpen);
}
bool ChestRoom::IsDue(int level) {
  return level > 19 && Keys().Get() == 3;
}

std::vector<ChestRoomSaveDataItem> ChestRoom::Load(std::size_t count) {
  auto isKnown = [](const ChestRoomSaveDataItem& item) {
    if (!item.isOpened || item.type != ChestRoomItemType::Varn) return true;
    auto& skins = Tornquil::Shop::SkinCollections::Of(static_cast<CollectionType>(item.collection));
    return item.skin >= 0 && skins.Find(item.skin).id == item.skin;
  };
  std::vector<ChestRoomSaveDataItem> items;
  for (std::size_t i = 0; i < count; ++i)
    items.push_back(Saver().Deserialize<ChestRoomSaveDataItem>(ItemKey(i)));
  if (std::ranges::all_of(items, isKnown)) return items;
  Clear(count);
  Saver().Serialize(false, bestKey);
  return std::vector<ChestRoomSaveDataItem>(count);
}
void ChestRoom::Save(std::size_t chest, const ChestRoomSaveDataItem& item) {
  Saver().Serialize(item, ItemKey(chest));
}
void ChestRoom::Clear(std::size_t count) {
  for (std::size_t i = 0; i < count; ++i) Saver().Clear<ChestRoomSaveDataItem>(ItemKey(i));
}

static RubberChestRewardState RewardOf(const ChestRoomSaveDataItem& item) {
  if (item.type != ChestRoomItemType::Varn) return {RubberChestRewardType::Gems, item.gemValue};
  return {RubberChestRewardType::RubberSkin, 0, static_cast<CollectionType>(item.collection), item.skin};
}

static void Take(Tornquil::UIRefactor::ChestsRoomScreen::ChestsRewardsView& chests, ChestRewardView& opened,
                 const RubberChestRewardState& reward, bool isBest) {
  auto place = std::ranges::find_if(chests.RewardViews, [&](auto& view) { return view == opened; }) -
               chests.RewardViews.begin();
  auto type = reward.Type == RubberChestRewardType::RubberSkin ? ChestRoomItemType::Varn
              : isBest                                         ? ChestRoomItemType::BestGem
                                                               : ChestRoomItemType::Gem;
  ChestRoom::Save(static_cast<std::size_t>(place),
                  {true, type, reward.Gems, static_cast<int>(reward.Collection), reward.SkinID});
  Saver().Serialize(std::max(0, Saver().Deserialize(attemptsKey, attempts) - 1), attemptsKey);
  if (isBest) {
    Saver().Serialize(true, bestKey);
    Saver().Serialize(Saver().Deserialize(winStageKey, 1) == 1 ? 2 : 1, winStageKey);
  }
  Keys().Add(-1);
  Keys().Save();
  Give(reward, "chest_room");
}

Task<> ChestRoom::Play(CancellationToken token) {
  auto& room = UIMain::Get().GetWindow<ChestsRoom>();
  auto& chests = *room.RewardsView;
  if (!IsOpen()) {
    Saver().Serialize(attempts, attemptsKey);
    Saver().Serialize(0, stageKey);
    Saver().Serialize(false, bestKey);
  }
  Saver().Serialize(true, roomOpen);
  Saver().Save();
  CancellationSource visit(token);
  int stage = Saver().Deserialize<int>(stageKey), left = Saver().Deserialize(attemptsKey, attempts);
  auto saved = Load(chests.RewardViews.size());
  auto best = std::ranges::find_if(
      saved, [](auto& item) { return item.isOpened && item.type != ChestRoomItemType::Gem; });
  chests.SetupBestReward(best == saved.end() ? BestReward(bestGems) : RewardOf(*best));
  chests.SetupGemRewards({25, 35});
  // It comes with the last key of the round whose turn it is.
  int winStage = Saver().Deserialize(winStageKey, 1);
  chests.SetupAttempts(stage * attempts + attempts - left, winStage * attempts + attempts - 1,
                       Saver().Deserialize<bool>(bestKey));
  for (std::size_t i = 0; i < saved.size(); ++i) {
    auto& chest = *chests.RewardViews[i];
    chest.ResetView();
    chest.ShowImmediatelySafe();
    if (!saved[i].isOpened) continue;
    auto reward = RewardOf(saved[i]);
    reward.Type == RubberChestRewardType::Gems
        ? chest.SetupGemReward(reward.Gems, true)
        : chest.SetupSkinReward(reward.Collection, reward.SkinID, true);
  }
  chests.OnReward.Subscribe(
      visit.Token(), [&chests, wasBest = chests.IsBestDropped()](auto& chest, auto& reward) mutable {
        bool isBest = chests.IsBestDropped() && !std::exchange(wasBest, chests.IsBestDropped());
        Take(chests, chest, reward, isBest);
      });
  room.SkinLevelText->SetActive(false);
  room.Show();
  Game::Get().Cover().Drop();
  chests.Show();
  chests.BestRewardPreview->ShowImmediatelySafe();
  chests.StartItemsIdleAnimation();
  room.Keys->SetupStartKeys(left);

  for (;;) {
    if (left > 0) room.Keys->Show();
    co_await WaitUntil([&] { return !room.Keys->IsKeysAvailable(); }, token);
    co_await Delay(1, token);
    if (chests.AllChestsOpened()) {
      room.CompleteBtn->Show();
      co_await UIHelper::AsyncWaitForClick(token, *room.CompleteBtn);
      break;
    }
    if (!co_await OfferFilm({.placement = "ad_rewarded_chestroomreward", .later = 3}, *room.GetKeysBtn,
                            *room.SkipBtn, token))
      break;
    left = attempts;
    Saver().Serialize(attempts, attemptsKey);
    Saver().Serialize(++stage, stageKey);
    Saver().Save();
    room.Keys->SetupStartKeys(left);
  }

  Clear(chests.RewardViews.size());
  Saver().Clear<bool>(roomOpen);
  Saver().Clear<int>(attemptsKey);
  Saver().Serialize(0, stageKey);
  Saver().Serialize(false, bestKey);
  Saver().Save();
  chests.StopItemsIdleAnimation();
  room.Keys->HideImmediatelySafe();
  room.CompleteBtn->HideImmediatelySafe();
  co_await room.Hide().WaitForEnd(token);
}

}  // namespace Vadirivu::Older
