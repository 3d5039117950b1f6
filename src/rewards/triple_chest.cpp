/*
 * Runs the triple chest and keeps its state, so that a sequence cut short by closing the game can
 * go on. The keeper decides whether it is due and stores the state; the loop reads or builds it in
 * Enter, then calls PlayChest until three chests are open or the player declines. TakeReward pays
 * and at once fills the next chest, so the state is one chest ahead of the screen until Refresh.
 * OnAfterLoop forgets the state, which also ends the offer for this won level.
 */
#include "rewards/triple_chest.h"

#include "rewards/best_reward.h"
#include "rewards/distributors.h"
#include "rewards/give.h"
#include "rewards/keepers.h"
#include "services/progress/info.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "services/sound/sounds.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/chests.h"
#include "ui/widgets/counters.h"

// Up to three chests, one after the other, each for a film. One of them holds the best that is shown above.

namespace Vadirivu::Tornquil::UIRefactor::ChestSequenceScreen {

static const NamedComponent<ChestSequence> screen("TripleChest");
static const NamedComponent<ChestSequenceSplitter> splitter("TripleChestSplitter");

}  // namespace Vadirivu::Tornquil::UIRefactor::ChestSequenceScreen

namespace Vadirivu::Sprocklet::TripleChestKeeper {

constexpr const char* passed = "TripleChest";

bool IProcessor::IsDue() const {
  using namespace Tornquil::RemoteConfig;
  auto& info = SharedData::DI().TryResolve<VodavaVozazu::Game::Info::IProcessor>();
  return RemoteConfigExtensions::CanDisplay(
             RemoteConfig::GetConfig<TripleChestConfig>().TripleChestShowPeriods, info.CurrentLevelNumber) &&
         info.IsFirstTimeLevelPass() && !WonLevel::IsTaken(passed);
}
bool IProcessor::Read(RubberChestSequenceState& state) {
  // The presence of the key is the mark of a sequence left open; Forget removes it.
  if (!Saver().Has<std::string>(SaverKeys::PuzzleChestSequenceState)) return false;
  ToolKit::Deserialize(state, Saver(), SaverKeys::PuzzleChestSequenceState);
  return true;
}
void IProcessor::Write(RubberChestSequenceState& state) {
  ToolKit::Serialize(state, Saver(), SaverKeys::PuzzleChestSequenceState);
}
void IProcessor::Forget() {
  Saver().Clear<std::string>(SaverKeys::PuzzleChestSequenceState);
  // The raised count moves the best prize to the next entry of the remote sequence for the next
  // time, and taking the mark below makes IsDue false for this level.
  Saver().Serialize(Saver().Deserialize(SaverKeys::PuzzleChestSequenceCount, 0) + 1,
                    SaverKeys::PuzzleChestSequenceCount);
  WonLevel::Take(passed);
}
bool IProcessor::FindReward(Distributor::RubberChestReward::IProcessor& rewards,
                            RubberChestSequenceState& state) {
  return Distributor::RubberChestReward::FindReward(rewards, state);
}

}  // namespace Vadirivu::Sprocklet::TripleChestKeeper

namespace Vadirivu::Sprocklet::Game::AsyncLoop::RubberChestSequence {

using namespace Distributor;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::UIConfig,
    Tornquil::RemoteConfig::TripleChestConfig;
using Tornquil::UIRefactor::ChestSequenceScreen::ChestSequence;

struct Settings {
  ToolKit::RewardedKey rewarded;
  ToolKit::EventKey openChestButtonClicked, getButtonClicked, skipButtonClicked, chestSequenceScreenLoaded;
  ToolKit::SoftCurrencyKey gemsSoftCurrency;
  // By default the same test by which Give unlocks a skin in all colours.
  ABValidator skinLevelText{"shop_version", 2};
  float chestMoveSpeed = 1;
  FIELDS(rewarded, openChestButtonClicked, getButtonClicked, skipButtonClicked, chestSequenceScreenLoaded,
         gemsSoftCurrency, skinLevelText, chestMoveSpeed)
};

class Processor final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, ChestSequence> {
  static constexpr int count = 3;

  void OnInit() override {
    rewards.Init();
    _screen = Screen();
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    if (!keeper->IsDue()) co_return LoopResult::Success;
    Enter();
    // The count is checked first: a state saved after the third chest but before Forget holds 3,
    // and no further film is offered.
    while (_state.OpenedCount < count && co_await PlayChest(ScreenToken())) {
    }
    co_return LoopResult::Success;
  }

  void Enter() {
    auto& screen = *_screen;
    _isOpen = true;
    if (keeper->Read(_state)) {
      // ChestReward is a copy of the best prize if this chest holds it, so replacing the best
      // means filling the chest again.
      if (RubberChestReward::ReplaceOwned(*rewards, _state.BestReward) && _state.IsBestReward) FindReward();
    } else {
      _state.Reset();
      rewards->FindBestReward(_state.BestReward);
      FindReward();
    }
    OmbKitWrapper::TrackEvent(settings->chestSequenceScreenLoaded);
    ShowInLoop(Counters().GemCounter());
    Sound::PlaySound(SoundType::RankUp);
    screen.Show();
    screen.BestReward->ShowImmediatelySafe();
    Refresh();
    screen.backgroundParticles->Play();
  }

  void FindReward() { _state.IsBestReward = keeper->FindReward(*rewards, _state); }

  /// What may be in the next chest. Once the best has been found, it is what he gets.
  bool IsBestFound() const { return _state.BestReward.Type == RubberChestRewardType::None; }
  // A best prize of type None means that TakeReward has paid it out, or that the distributor had
  // none to begin with; in both cases the chest's own content is shown.
  const RubberChestRewardState& Promise() const {
    return IsBestFound() ? _state.ChestReward : _state.BestReward;
  }

  void Refresh() {
    auto& screen = *_screen;
    auto& chances = *RemoteConfig::GetConfig<TripleChestConfig>().TripleChestChances;
    if (chances.empty() || IsBestFound()) {
      screen.BestReward->HideChance();
    } else {
      // Past the end the last chance stays: with the list 30, 50 the three chests show 30, 50 and
      // 50.
      auto chance = std::clamp(_state.OpenedCount, 0, static_cast<int>(chances.size()) - 1);
      screen.BestReward->SetupChance(static_cast<float>(chances[static_cast<std::size_t>(chance)]));
    }
    screen.BestReward->SetupReward(Promise());
    screen.ChestReward->SetupReward(_state.ChestReward);
    screen.ChestView->SetupChest(_state.OpenedCount);
  }

  /// Of the prize that is seen, if it is a band.
  void ShowRarity(const RubberChestRewardState& prize) const {
    _screen->SkinLevelText->SetActive(prize.Type == RubberChestRewardType::RubberSkin &&
                                      settings->skinLevelText.Validate());
  }

  /// False when the player has had enough.
  Task<bool> PlayChest(CancellationToken token) {
    auto& screen = *_screen;
    // A move still under way would pull the chest off its idle point.
    _move.Kill();
    screen.ChestView->Object().transform.SetPosition(screen.chestIdlePoint->Position());
    screen.ChestView->Show();
    screen.BestReward->ShowImmediatelySafe();
    ShowRarity(Promise());
    // Rewarded is already true when the state read back was stored after the film and before the
    // prize was taken; the player then opens the chest without a second film.
    if (!_state.Rewarded) {
      float later = RemoteConfig::GetConfig<UIConfig>().TripleChestMaybeLaterDelay;
      if (!co_await OfferFilm({settings->rewarded, "", settings->skipButtonClicked, later}, *screen.RewardBtn,
                              *screen.LaterBtn, token))
        co_return false;
      _state.Rewarded = true;
      keeper->Write(_state);
    }
    screen.BestReward->Hide();
    // OpenedCount does not include this chest yet, so the event carries 0, 1 or 2.
    OmbKitWrapper::TrackEvent(settings->openChestButtonClicked, _state.OpenedCount);

    auto& chest = screen.ChestView->Chest();
    auto move = MoveChest(*screen.chestOpenPoint, 0.4f, token);
    co_await chest.AsyncOpen(token);
    co_await std::move(move);
    // Until now the text belonged to the promise; from here it is about what the chest really
    // held.
    ShowRarity(_state.ChestReward);
    screen.ChestReward->ShowImmediatelySafe();
    screen.GetBtn->Show();
    co_await UIHelper::AsyncWaitForClick(token, *screen.GetBtn);
    screen.GetBtn->Hide();
    OmbKitWrapper::TrackEvent(settings->getButtonClicked);
    // Paid and saved before the flight starts, so the animation has no part in the booking.
    auto gems = TakeReward();
    Fly().AsyncAnimateGemsAddition(gems, 50, 0.05f, Counters().Token()).Forget();

    auto closing = chest.AsyncClose(token);
    std::vector<Task<>> hides;
    for (View* part : std::initializer_list<View*>{&*screen.ChestView, &*screen.ChestReward})
      hides.push_back(ToolKit::AsyncWaitForCompletion(part->Hide(), token));
    co_await WhenAll(std::move(hides));
    co_await std::move(closing);
    // Comes after the old content is hidden: TakeReward has already put the next chest's reward in
    // the state, and drawing it earlier would change the prize before the player's eyes.
    Refresh();
    co_return true;
  }

  /// Saved together with the next chest: a kill can't make this one pay twice. Returns the gems.
  int TakeReward() {
    // A copy, because FindReward below overwrites the state with the next chest's content.
    auto reward = _state.ChestReward;
    Give(reward, keeper->Source(settings->gemsSoftCurrency));
    // The order matters: the best is emptied and the count raised before FindReward, which
    // compares OpenedCount + 1 with the sequence and must not hand out the best twice.
    if (_state.IsBestReward) _state.BestReward.Reset();
    ++_state.OpenedCount;
    _state.Rewarded = false;
    FindReward();
    keeper->Write(_state);
    Saver().Save();
    return reward.Type == RubberChestRewardType::Gems ? reward.Gems : 0;
  }

  Task<> MoveChest(Transform& to, float delay, CancellationToken token) {
    auto& chest = _screen->ChestView->Object().transform;
    float pixels = glm::distance(chest.Position(), to.Position());
    // For example, 600 pixels at a scale of 2 are 300 units, and at a speed of 1500 the move takes
    // 0.2 seconds.
    float distance = pixels / Engine::Canvas::Of(chest.Object()).ScaleFactor();  // as fast on each screen
    _move.Complete();
    _move = Engine::MoveTo(chest, to.Position(), distance / settings->chestMoveSpeed).SetDelay(delay);
    co_await _move.WaitForEnd(std::move(token));
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    // There is nothing to clear away when Enter did not run. After an offer, finished or declined,
    // the state is dropped and that is saved, so chests left unopened are gone.
    if (!std::exchange(_isOpen, false)) co_return;
    keeper->Forget();
    Saver().Save();
    auto& screen = *_screen;
    HideAll(screen, *screen.BestReward, *screen.ChestView, *screen.ChestReward, *screen.GetBtn);
    screen.backgroundParticles->Stop();
  }

  Helpers::RewardsHelper::GemsHelper Fly() const { return {*_screen->GemsTransporter, ""}; }

  Asset<Settings> settings;
  Choice<RubberChestReward::IProcessor> rewards;
  Ref<TripleChestKeeper::IProcessor> keeper;
  FIELDS(settings, rewards, keeper)

  Ref<ChestSequence> _screen;
  RubberChestSequenceState _state;
  Engine::OwnedTween _move{Token()};
  bool _isOpen = false;
};

static const NamedComponent<Processor> loop("Rewards.TripleChest");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop::RubberChestSequence
