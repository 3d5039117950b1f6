#include "older/screens/chests.h"

#include "older/data/counters.h"
#include "older/data/skin_sequence.h"
#include "older/game.h"
#include "rewards/chest_room.h"
#include "rewards/give.h"
#include "rewards/triple_chest.h"
#include "services/progress/rewards.h"
#include "services/progress/skins.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Older {

using Tornquil::Shop::SkinCollections, Tornquil::Shop::SkinRewardSequence;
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

/// With all that was written before.
static void GiveAndSave(const RubberChestRewardState& reward, const char* source) {
  Sprocklet::Give(reward, source);
  if (reward.Type == RubberChestRewardType::RubberSkin) {
    SkinRewardSequence skins;
    skins.Init();
    skins.UpdateCurrentRewardItem(true);
  }
  Saver().Save();
}

// Three chests

constexpr const char *chestsOpen = "CHEST_SCREEN_IS_SHOWN", *winChest = "CHEST_SCREEN_WIN_CHEST",
                     *bonusReceived = "CHEST_SCREEN_BONUS_RECEIVED";
constexpr int chestGems = 50, superPrize = 200;
constexpr float chances[] = {20, 35, 50};
static std::string ChestKey(std::size_t index) {
  return "Chest_" + std::to_string(index);
}

bool Chests::IsOpen() {
  return Saver().Deserialize<bool>(chestsOpen);
}

/// It is saved before anybody sees it.
static RubberChestRewardState TakeChest(int index, const RubberChestRewardState& best) {
  bool isBonus = index == Saver().Deserialize(winChest, 1) && !Saver().Deserialize<bool>(bonusReceived);
  auto reward = isBonus ? best : RubberChestRewardState{RubberChestRewardType::Gems, chestGems};
  Saver().Serialize(true, ChestKey(static_cast<std::size_t>(index)));
  if (isBonus) {
    Saver().Serialize(true, bonusReceived);
    Saver().Serialize(index == 1 ? 2 : 1, winChest);  // the other one the next time
  }
  GiveAndSave(reward, "triple_chest");
  return reward;
}

/// False when the player has enough.
static Task<bool> OpenChest(ChestSequence& screen, int index, CancellationToken token) {
  auto best = BestReward(superPrize);
  screen.BestReward->SetupReward(best).SetupChance(chances[index]);
  screen.ChestView->SetupChest(index);
  screen.ChestView->Show();
  screen.BestReward->ShowImmediatelySafe();
  if (!co_await OfferFilm({.placement = "ad_rewarded_chest", .later = 3}, *screen.RewardBtn, *screen.LaterBtn,
                          token))
    co_return false;
  screen.BestReward->Hide();

  auto reward = TakeChest(index, best);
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
  for (std::size_t i = 0; i < std::size(chances); ++i)
    if (!Saver().Deserialize<bool>(ChestKey(i)) && !co_await OpenChest(screen, static_cast<int>(i), token))
      break;
  for (std::size_t i = 0; i < std::size(chances); ++i) Saver().Serialize(false, ChestKey(i));
  Saver().Serialize(false, bonusReceived);
  Saver().Serialize(false, chestsOpen);
  Saver().Serialize(true, "CHEST_SCREEN_IS_SKIPED");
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

static std::string SkinNameOf(const RubberChestRewardState& reward) {
  return reward.Type == RubberChestRewardType::RubberSkin
             ? SaverKeys::GetShopItemStateKey(reward.Collection, reward.SkinID)
             : "";
}
/// Gems, when there is no such skin.
static RubberChestRewardState RewardOf(const ChestRoomSaveDataItem& chest) {
  if (chest.type == ChestRoomItemType::Varn)
    for (auto color : Tornquil::Shop::allCollections)
      for (auto& skin : SkinCollections::Of(color).skins)
        if (SaverKeys::GetShopItemStateKey(color, skin.id) == chest.skinName)
          return {RubberChestRewardType::RubberSkin, 0, color, skin.id};
  return {RubberChestRewardType::Gems, chest.gemValue};
}

/// As earlier releases have saved one.
struct EarlierChest {
  bool isOpened = false;
  ChestRoomItemType type{};
  int gemValue = 0, collection = 0, skin = -1;
  FIELDS(isOpened, type, gemValue, collection, skin)
};
SAVED_AS(EarlierChest, "Vadirivu.UI.ChestRoom.ChestRoomSaveDataItem")

static ChestRoomSaveDataItem ReadChest(const std::string& key) {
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
  if (std::ranges::all_of(chests, [](auto& chest) {
        return !chest.IsOpen() || chest.type != ChestRoomItemType::Varn ||
               RewardOf(chest).Type == RubberChestRewardType::RubberSkin;
      }))
    return chests;
  Write(Chests(count));
  Saver().Serialize(false, bestKey);
  return Chests(count);
}
void ChestRoom::Write(const Chests& chests) {
  for (std::size_t i = 0; i < chests.size(); ++i) Saver().Serialize(chests[i], ItemKey(i));
}

/// Until the player leaves it, also if the game is closed meanwhile.
class RoomVisit {
 public:
  explicit RoomVisit(ChestsRoom& room) : _room(room) {}

  Task<> Play(CancellationToken token) {
    if (!ChestRoom::IsOpen()) Start(0);
    Saver().Serialize(true, roomOpen);
    Saver().Save();
    CancellationSource visit(token);
    Fill();
    Chests().OnReward.Subscribe(visit.Token(), [this](auto& chest, auto& reward) { Take(chest, reward); });
    _room.SkinLevelText->SetActive(false);
    _room.Show();
    Game::Get().Cover().Drop();
    Chests().Show();
    Chests().BestRewardPreview->ShowImmediatelySafe();
    Chests().StartItemsIdleAnimation();
    int left = Saver().Deserialize(attemptsKey, attempts);
    do {
      _room.Keys->SetupStartKeys(std::exchange(left, attempts));
      if (_room.Keys->IsKeysAvailable()) _room.Keys->Show();
      co_await WaitUntil([this] { return !_room.Keys->IsKeysAvailable(); }, token);
      co_await Delay(1, token);
    } while (co_await GoesOn(token));
    Leave();
    co_await _room.Hide().WaitForEnd(token);
  }

 private:
  Tornquil::UIRefactor::ChestsRoomScreen::ChestsRewardsView& Chests() const { return *_room.RewardsView; }

  static void Start(int stage) {
    Saver().Serialize(attempts, attemptsKey);
    Saver().Serialize(stage, stageKey);
    if (stage == 0) Saver().Serialize(false, bestKey);
    Saver().Save();
  }

  void Fill() {
    auto& views = Chests().RewardViews;
    _chests = ChestRoom::Load(views.size());
    auto best = std::ranges::find_if(
        _chests, [](auto& chest) { return chest.IsOpen() && chest.type != ChestRoomItemType::Gem; });
    _best = best == _chests.end() ? BestReward(bestGems) : RewardOf(*best);
    Chests().SetupBestReward(_best);
    Chests().SetupGemRewards({25, 35});
    // It comes with the last key of the round whose turn it is.
    int passed =
        (Saver().Deserialize<int>(stageKey) + 1) * attempts - Saver().Deserialize(attemptsKey, attempts);
    Chests().SetupAttempts(passed, Saver().Deserialize(winStageKey, 1) * attempts + attempts - 1,
                           Saver().Deserialize<bool>(bestKey));
    for (std::size_t i = 0; i < views.size(); ++i) {
      views[i]->ResetView();
      views[i]->ShowImmediatelySafe();
      if (!_chests[i].IsOpen()) continue;
      auto reward = RewardOf(_chests[i]);
      reward.Type == RubberChestRewardType::Gems
          ? views[i]->SetupGemReward(reward.Gems, true)
          : views[i]->SetupSkinReward(reward.Collection, reward.SkinID, true);
    }
  }

  void Take(const ChestRewardView& opened, const RubberChestRewardState& reward) {
    bool isBest = Chests().IsBestDropped() && !Saver().Deserialize<bool>(bestKey);
    auto& views = Chests().RewardViews;
    auto place = std::ranges::find(views, &opened, [](auto& view) { return &*view; }) - views.begin();
    for (auto& chest : _chests) chest.skinName = SkinNameOf(_best);
    auto& chest = _chests[static_cast<std::size_t>(place)];
    chest.state = ChestRoomItemState::Unlocked;
    chest.type = !isBest                                            ? ChestRoomItemType::Gem
                 : reward.Type == RubberChestRewardType::RubberSkin ? ChestRoomItemType::Varn
                                                                    : ChestRoomItemType::BestGem;
    chest.gemValue = reward.Gems;
    ChestRoom::Write(_chests);
    Saver().Serialize(std::max(0, Saver().Deserialize(attemptsKey, attempts) - 1), attemptsKey);
    Saver().Serialize(!Chests().AllChestsOpened(), "CHEST_ROOM_HAS_CLOSED_ITEMS");
    if (isBest) {
      Saver().Serialize(true, bestKey);
      Saver().Serialize(Saver().Deserialize(winStageKey, 1) == 1 ? 2 : 1, winStageKey);
    }
    Purse::Pay(Currency::Keys, 1);
    GiveAndSave(reward, "chest_room");
  }

  /// For a film there are more keys.
  Task<bool> GoesOn(CancellationToken token) {
    if (Chests().AllChestsOpened()) {
      _room.CompleteBtn->Show();
      co_await UIHelper::AsyncWaitForClick(token, *_room.CompleteBtn);
      co_return false;
    }
    if (!co_await OfferFilm({.placement = "ad_rewarded_chestroomreward", .later = 3}, *_room.GetKeysBtn,
                            *_room.SkipBtn, token))
      co_return false;
    Start(Saver().Deserialize<int>(stageKey) + 1);
    co_return true;
  }

  void Leave() {
    for (std::size_t i = 0; i < _chests.size(); ++i) Saver().Clear<ChestRoomSaveDataItem>(ItemKey(i));
    Saver().Clear<bool>(roomOpen);
    Saver().Clear<int>(attemptsKey);
    Saver().Serialize(0, stageKey);
    Saver().Serialize(false, bestKey);
    Saver().Serialize(true, "CHEST_ROOM_IS_SKIPED");
    Saver().Save();
    Chests().StopItemsIdleAnimation();
    _room.Keys->HideImmediatelySafe();
    _room.CompleteBtn->HideImmediatelySafe();
  }

  ChestsRoom& _room;
  ChestRoom::Chests _chests;
  RubberChestRewardState _best;
};

Task<> ChestRoom::Play(CancellationToken token) {
  RoomVisit visit(UIMain::Get().GetWindow<ChestsRoom>());
  co_await visit.Play(std::move(token));
}

}  // namespace Vadirivu::Older
