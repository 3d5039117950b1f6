/*
 * Plays the chest room from entry to exit and keeps its state in the saver. AsyncLoop resumes a
 * saved room or, with three keys, makes a new one; Enter puts the state on the screen and
 * subscribes to the chests. From then on Take records and pays for each opened chest, Refill
 * trades a watched film for keys, and RefreshButtons chooses which ways on are offered.
 * OnAfterLoop hides the room and forgets its state. Keys are counted both in the purse and in the
 * key row, and the two must move together.
 */
#include "rewards/chest_room.h"
#include "rewards/distributors.h"
#include "rewards/give.h"
#include "rewards/keepers.h"
#include "services/progress/purse.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/counters.h"

// Three keys open a room of chests. It lasts until the player leaves it: even a killed program comes back to
// it.

namespace Vadirivu::Sprocklet::ChestRoomKeeper {

bool IProcessor::Read(RubberChestRoomState& state) {
  // Without a saved room the state passed in stays as it was, so the caller has to reset it before
  // use.
  if (!Saver().Has<std::string>(SaverKeys::PuzzleChestRoomState)) return false;
  ToolKit::Deserialize(state, Saver(), SaverKeys::PuzzleChestRoomState);
  return true;
}
void IProcessor::Write(RubberChestRoomState& state) {
  // This puts the state into the saver; callers follow with Save when it has to be written
  // together with other changes.
  ToolKit::Serialize(state, Saver(), SaverKeys::PuzzleChestRoomState);
}
void IProcessor::Forget() {
  Saver().Clear<std::string>(SaverKeys::PuzzleChestRoomState);
}

/// With the keys of the level, or with those of the first or second film.
int IProcessor::FindBestAttempt() {
  using namespace Tornquil::RemoteConfig;
  int count = std::max(Saver().Deserialize(SaverKeys::PuzzleChestRoomCount, 0), 0);
  // The count rises with each call, so this must be called once per new room, or stages of the
  // sequence are passed over.
  Saver().Serialize(count + 1, SaverKeys::PuzzleChestRoomCount);
  auto& stages = *RemoteConfig::GetConfig<ChestRoomRemoteConfig>().ChestRoomBestRewardSequence;
  // Without a sequence the best reward waits for three opened chests and comes with the fourth.
  if (stages.empty()) return 3;
  int stage = std::clamp(stages[static_cast<std::size_t>(count) % stages.size()], 1, 3);
  // Each stage stands for three keys. Stage 2 gives the bounds 3 and 6: three chests are already
  // open when its first key is used. The clamp above keeps odd settings within stages 1 to 3.
  return Random::Get().Int(3 * stage - 3, 3 * stage);
}

}  // namespace Vadirivu::Sprocklet::ChestRoomKeeper

namespace Vadirivu::Sprocklet::Game::AsyncLoop::RubberChestRoom {

using namespace Distributor;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::UIConfig,
    Tornquil::RemoteConfig::ChestRoomRemoteConfig;
using Tornquil::UIRefactor::ChestsRoomScreen::ChestRewardView,
    Tornquil::UIRefactor::ChestsRoomScreen::ChestsRoom;

struct Settings {
  ToolKit::RewardedKey rewardedKeys;
  ToolKit::EventKey addAttempts, skipButtonClicked, chestRoomScreenLoaded;
  ToolKit::SoftCurrencyKey gemsSoftCurrency;
  ABValidator skinLevelText{"shop_version", 2};
  FIELDS(rewardedKeys, addAttempts, skipButtonClicked, chestRoomScreenLoaded, gemsSoftCurrency, skinLevelText)
};

class Processor final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, ChestsRoom> {
  void OnInit() override {
    rewards.Init();
    _room = Screen();
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    // A saved room comes before the test for keys, so it opens again even if the keys are spent.
    // While the best reward is still hidden it may be replaced; a dropped one stays as saved.
    if (keeper->Read(_state)) {
      if (!_state.IsBestDropped) ReplaceOwned(*rewards, _state.Reward);
    } else if (Purse::Get(Currency::Keys) >= 3) {
      SetupNewState();
    } else {
      // No room was entered, so _isOpen stays false and OnAfterLoop has nothing to hide or forget.
      co_return LoopResult::Success;
    }
    Enter();
    // Refill runs beside the wait below and isn't awaited; the token of the screen ends it.
    Refill(ScreenToken()).Forget();
    // The result is the position in the argument list, so 1 means SkipBtn. Swapping the buttons
    // would track the wrong one.
    if (co_await UIHelper::AsyncWaitForClick(ScreenToken(), *_room->CompleteBtn, *_room->SkipBtn) == 1)
      OmbKitWrapper::TrackEvent(settings->skipButtonClicked);
    co_return LoopResult::Success;
  }

  // The best reward and its attempt are fixed and saved before the room appears, so starting the
  // program again doesn't draw them anew. Reset comes first, because _state may still hold the
  // last room.
  void SetupNewState() {
    _state.Reset();
    _state.BestAttempts = keeper->FindBestAttempt();
    rewards->FindBestReward(_state.Reward);
    keeper->Write(_state);
    Saver().Save();
  }

  void Enter() {
    auto& room = *_room;
    auto& chests = *room.RewardsView;
    // A leftover _needsKeys from the last room could make the first RefreshButtons return before
    // it sets any button.
    _isOpen = true, _needsKeys = false;
    room.GetKeysBtn->Offer(settings->rewardedKeys, ScreenToken());
    // Chests must be reset or reopened before RefreshButtons asks whether all of them are opened.
    RestoreState();
    room.SkinLevelText->SetActive(_state.Reward.Type == RubberChestRewardType::RubberSkin &&
                                  settings->skinLevelText.Validate());
    OmbKitWrapper::TrackEvent(settings->chestRoomScreenLoaded);
    ShowInLoop(Counters().GemCounter());
    Sound::PlaySound(SoundType::RankUp);
    room.Show();
    chests.Show();
    auto& best = *chests.BestRewardPreview;
    _state.Reward.Type == RubberChestRewardType::None ? best.HideImmediatelySafe()
                                                      : best.ShowImmediatelySafe();
    for (auto& chest : chests.RewardViews) chest->Show();
    RefreshButtons();
    chests.StartItemsIdleAnimation();
    chests.OnReward.Subscribe(
        ScreenToken(),
        [this](ChestRewardView& chest, const RubberChestRewardState& reward) { Take(chest, reward); });
    chests.OnRunOutOfKeys.Subscribe(ScreenToken(), [this] { RefreshButtons(); });
    chests.OnAllOpened.Subscribe(ScreenToken(), [this] { RefreshButtons(); });
  }

  void RestoreState() {
    auto& chests = *_room->RewardsView;
    chests.SetupBestReward(_state.Reward);
    // Without a best reward, all chests are like the others.
    bool isBestDropped = _state.IsBestDropped || _state.Reward.Type == RubberChestRewardType::None;
    // With no best reward it is passed as already dropped, which keeps TakeReward from handing out
    // an empty one.
    chests.SetupAttempts(_state.PassedAttempts, _state.BestAttempts, isBestDropped);
    chests.SetupGemRewards(RemoteConfig::GetConfig<ChestRoomRemoteConfig>().ChestRoomDefaultItemsValues);
    // Every chest is closed first, then the saved ones are opened, so nothing stays from the last
    // room.
    for (auto& chest : chests.RewardViews) chest->ResetView();
    for (auto& [index, reward] : _state.Chests) {
      // A saved index that doesn't fit the present number of chests is skipped.
      if (index < 0 || index >= static_cast<int>(chests.RewardViews.size())) continue;
      auto& chest = *chests.RewardViews[static_cast<std::size_t>(index)];
      if (reward.Type == RubberChestRewardType::Gems) chest.SetupGemReward(reward.Gems, true);
      if (reward.Type == RubberChestRewardType::RubberSkin)
        chest.SetupSkinReward(reward.Collection, reward.SkinID, true);
    }
  }

  void Take(ChestRewardView& chest, const RubberChestRewardState& reward) {
    auto& views = _room->RewardsView->RewardViews;
    // The chest is saved by its position in RewardViews, found by address, so the order of that
    // list must stay the same for a room to be restored properly.
    auto place = std::ranges::find(views, &chest, [](auto& view) { return &*view; });
    _state.IsBestDropped = _room->RewardsView->IsBestDropped();
    ++_state.PassedAttempts;
    _state.Chests.push_back({static_cast<int>(place - views.begin()), reward});
    keeper->Write(_state);
    // The key row takes its own key after this handler returns, so paying one here keeps both
    // counts equal. One Save follows the chest, the key and the gift, which puts all three in the
    // same save.
    Purse::Pay(Currency::Keys, 1);
    Give(reward, keeper->Source(settings->gemsSoftCurrency));
    Saver().Save();
    constexpr float turned = 0.2f;  // by then the card shows what flies
    // The gems were given above; this is just their flight. Its fourth argument is capped: 25 gems
    // pass 10, and 4 pass 4.
    if (reward.Type == RubberChestRewardType::Gems)
      GlobalHelper::AsyncFlyGems(*Counters().gemsTransporter, chest.Rect->Center(), reward.Gems,
                                 std::min(reward.Gems, 10), 0.05f, turned)
          .Forget();
  }

  Task<> Refill(CancellationToken token) {
    while (!token.IsCancelled()) {
      co_await _room->GetKeysBtn->AsyncWaitForClick(token);
      // A film that brings no reward gives no keys, and the button is awaited again.
      if (!co_await _room->GetKeysBtn->AsyncWatch(token)) continue;
      // Tracked before the count rises, so the first film reports 0.
      OmbKitWrapper::TrackEvent(settings->addAttempts, _state.PassedStages);
      ++_state.PassedStages;
      keeper->Write(_state);
      // The purse is set to three, not raised by three.
      Purse::Set(Currency::Keys, 3);
      RefreshButtons();
    }
  }

  // Called on entry, after a refill and when keys or chests run out. Between these the key row
  // counts down by itself.
  void RefreshButtons() {
    auto& room = *_room;
    int keys = Purse::Get(Currency::Keys);
    bool areAllOpened = room.RewardsView->AllChestsOpened(), needsKeys = keys < 1 && !areAllOpened;
    // Taps without keys don't delay the way out.
    if (std::exchange(_needsKeys, needsKeys) && needsKeys) return;
    SetShowInLoop(*room.CompleteBtn, areAllOpened);
    // Drops a delayed SkipBtn that is still pending, so it can't appear after keys have come.
    _skip.Restart();
    SetShowInLoop(*room.GetKeysBtn, needsKeys);
    SetDelayedShowInLoop(*room.SkipBtn, needsKeys,
                         RemoteConfig::GetConfig<UIConfig>().ChestRoomMaybeLaterDelay, _skip.Token());
    bool hasKeys = keys >= 1 && !areAllOpened;
    hasKeys ? room.Keys->Show() : room.Keys->Hide();
    // The row is filled from the purse, which brings both counts together again.
    if (hasKeys) room.Keys->SetupStartKeys(keys);
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    // The exchange lets the cleanup run once, and not at all if no room was entered.
    if (!std::exchange(_isOpen, false)) co_return;
    // Cancelled before the hiding, or a pending SkipBtn could show up after the room has gone.
    _skip.Cancel();
    auto& room = *_room;
    room.RewardsView->StopItemsIdleAnimation();
    HideAll(Counters().GemCounter(), room, *room.CompleteBtn, *room.SkipBtn, *room.GetKeysBtn,
            *room.RewardsView, *room.Keys);
    for (auto& chest : room.RewardsView->RewardViews) chest->Hide();
    // The saved room is dropped here, on the way out. A program killed earlier doesn't get this
    // far, so it finds the room again.
    keeper->Forget();
    Saver().Save();
  }

  Asset<Settings> settings;
  Choice<RubberChestReward::IProcessor> rewards;
  Ref<ChestRoomKeeper::IProcessor> keeper;
  FIELDS(settings, rewards, keeper)

  Ref<ChestsRoom> _room;
  RubberChestRoomState _state;
  CancellationSource _skip{Token()};
  // _isOpen marks a room that still has to be cleaned up; _needsKeys holds what the last
  // RefreshButtons found.
  bool _isOpen = false, _needsKeys = false;
};

static const NamedComponent<Processor> loop("Rewards.ChestRoom");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop::RubberChestRoom
