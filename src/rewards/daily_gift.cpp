/*
 * Offers one gift a day from a row of days, then books and shows the one the player takes.
 * Processor asks IsDue first, which also reads the saved state; Open needs that state to find
 * today's place in the row, fills the days and waits for a click. Closing moves just the date on,
 * while a claim goes to CollectGems or CollectChest, which raise the count before the prize
 * appears. After its last day the row begins again, with the day numbers running on.
 */
#include "rewards/best_reward.h"
#include "rewards/give.h"
#include "rewards/open_chest.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "toolkit/date_time.h"
#include "ui/screens/reward_screens.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/reward_view.h"
#include "ui/widgets/ui_settings.h"

// Something for each day on which the player comes. A claim leads on to the next gift; if the player closes
// the window instead, the same gift comes again on another day.

namespace Vadirivu::UIRefactor::DailyRewardScreen {

using ChestUtility::ChestType;

enum class ViewState { Passed, Current, NonPassed };
NAMED_ENUM(RewardType, Gems, Chest)

class Day : public ButtonView {
 public:
  Vadirivu::UIRefactor::DailyRewardScreen::RewardType RewardType{};
  int GemsCount = 0;         // in a golden chest, besides the skin
  int SkinFallbackGems = 0;  // when no skin is left
  Vadirivu::ChestUtility::ChestType ChestType = ChestType::Red;
  Ref<Transform> gemsStartPoint;

  void SetDay(int number) { reward->SetTitle(OmbKitWrapper::GetLocalizedString("day", number)); }
  // Both flags are set for each state, the false ones too, so a day ticked in one round of the row
  // loses its tick when the next round begins.
  void SetState(ViewState state) {
    reward->SetHighlighted(state == ViewState::Current);
    reward->SetClaimedImmediately(state == ViewState::Passed);
    titleBg->paint = state == ViewState::Current ? "yellow" : "blue";
    title->letters = state == ViewState::Current ? "ink" : "plain";
  }
  /// The tick falls on it.
  void SetClaimed() { reward->SetClaimed(true); }

  FIELDS_OF(ButtonView, RewardType, GemsCount, SkinFallbackGems, ChestType, gemsStartPoint, reward,
            gemsRewardText, titleBg, title)

 protected:
  void OnInit() override {
    BlockAnimationsOnNonInteractable = true;
    reward->ShowImmediately();
    gemsRewardText.SetNumberWithSign(GemsCount);
  }

 private:
  Ref<RewardView> reward;
  LabelWrapper gemsRewardText;
  Ref<Engine::Image> titleBg;
  Ref<Engine::Label> title;
};

class DailyRewardScreen : public ScreenView {
 public:
  Ref<GemsTransporter> gemsTransporter;
  Ref<View> rewardsPanel;
  Ref<ButtonView> claimButton, closeButton;
  std::vector<Ref<Day>> dailyRewards;
  FIELDS_OF(ScreenView, gemsTransporter, rewardsPanel, claimButton, closeButton, dailyRewards)

 protected:
  void OnInit() override {
    for (auto& day : dailyRewards) day->ShowImmediately();
  }
  // Open hides the two buttons after the click and ComeAfterName can hide the panel, so each
  // showing has to bring these three back.
  void OnBeforeShow() override {
    ScreenView::OnBeforeShow();
    ShowAll(*rewardsPanel, *closeButton, *claimButton);
  }
};

static const NamedComponent<Day> day("DailyGiftDay");
static const NamedComponent<DailyRewardScreen> screen("DailyGift");

}  // namespace Vadirivu::UIRefactor::DailyRewardScreen

namespace Vadirivu::Sprocklet::Game::AsyncLoop::UIDailyReward {

using namespace UIRefactor::DailyRewardScreen;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::LevelConfig;

struct State {
  DateTime lastShowDay;
  int collectedReardsCount = -1;  // one less than were collected
  void Reset() { *this = {}; }
  FIELDS(lastShowDay, collectedReardsCount)
};

class Processor final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, DailyRewardScreen> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    if (IsDue()) co_await Open(ScreenToken());
    co_return LoopResult::Success;
  }

  /// At the first launch it comes after some levels, later at once.
  static bool IsTheMoment() {
    // The level is compared for equality, not as a minimum: a first run that has gone past 4 gets
    // no gift until a later start.
    if (!SharedData::IsFirstRun) return SharedData::IsFirstLoop;
    return SharedData::DI().TryResolve<VodavaVozazu::Game::Info::IProcessor>().CurrentLevelNumber.Value() ==
           4;
  }
  bool IsDue() {
    if (RemoteConfig::GetConfig<LevelConfig>().DailyRewardVersion != 1 || !IsTheMoment()) return false;
    if (Screen().dailyRewards.empty()) return false;  // its data is damaged
    ToolKit::Deserialize(_state, Saver(), SaverKeys::DailyRewardState);
    // The clamp keeps the arithmetic in Open within range whatever was saved: from -1 up, the
    // count plus one is not negative, so the remainder is a valid index, and the upper end keeps
    // the additions from overflowing.
    _state.collectedReardsCount = std::clamp(_state.collectedReardsCount, -1, 100000);
    // Any other day, also an earlier one: the clock may have been wrong.
    return _state.lastShowDay.BegunDay() != DateTime::Now().Date();
  }

  Task<> Open(CancellationToken token) {
    auto& screen = Screen();
    _isOpen = true;
    ShowInLoop(screen);
    auto& days = screen.dailyRewards;
    // With 7 days and a count of 8, nine gifts are taken: current is 9 % 7 = 2, the labels start
    // at 8 + 2 - 2 = 8, and the highlighted day is the tenth. IsDue has refused an empty row, so
    // there is no division by zero.
    int current = (_state.collectedReardsCount + 1) % static_cast<int>(days.size());
    for (int i = 0; auto& day : days) {
      day->SetDay(_state.collectedReardsCount + 2 - current + i);
      day->SetState(i < current    ? ViewState::Passed
                    : i == current ? ViewState::Current
                                   : ViewState::NonPassed);
      ++i;
    }
    if (SharedData::IsNameSeen) co_await ComeAfterName(token);
    screen.claimButton->StartBounce();
    auto& today = *days[static_cast<std::size_t>(current)];
    // The result is the place of the clicked button in this list, so closeButton must stay first
    // for the check for 0 below; today's own tile claims just as the claim button does.
    int clicked =
        co_await UIHelper::AsyncWaitForClick(token, *screen.closeButton, today, *screen.claimButton);
    screen.claimButton->Hide();
    screen.claimButton->StopBounce();
    screen.closeButton->Hide();
    // Set after the click and before the branch, so both ways out write it. If the game ends while
    // the window is still open, the saved day stays old and the gift is still due.
    _state.lastShowDay = DateTime::Now().Date();
    if (clicked == 0) {
      Write();
      Saver().Save();
      co_return;
    }
    // A counter that this gift brings up is hidden again when the token is cancelled; one that was
    // visible before is left alone.
    if (!Counters().GemCounter().IsVisible()) token.OnCancel([] { HideInLoop(Counters().GemCounter()); });
    co_await (today.RewardType == RewardType::Gems ? CollectGems(today, token) : CollectChest(today, token));
  }

  /// Neither could be read while they shine through each other.
  Task<> ComeAfterName(CancellationToken token) {
    auto& panel = *Screen().rewardsPanel;
    auto& button = Screen().claimButton->Object().transform;
    panel.HideImmediately();
    button.SetLocalScale(0);  // and not hidden: it would wake late
    co_await WaitUntil([] { return !SharedData::IsNameSeen; }, token);
    co_await Delay(0.15f, token);
    panel.Show();
    button.SetLocalScale(0.75f);
    Engine::ScaleTo(button, 1, 0.32f).SetEase(Engine::Ease::OutBack);
  }

  Task<> CollectGems(Day& day, CancellationToken token) {
    day.SetClaimed();
    Counters().GemCounter().ShowImmediatelySafe();
    ++_state.collectedReardsCount;
    Write();
    co_await GlobalHelper::AsyncAddGems(*Screen().gemsTransporter, day.gemsStartPoint->Position(),
                                        day.GemsCount, 20, settings->dailyGemRewardSoftCurrency, 0.05f);
    co_await Delay(0.1f, token);
  }

  /// Everything is booked before the chest opens, so a player who closes the game meanwhile loses nothing.
  Task<> CollectChest(Day& day, CancellationToken token) {
    auto skin = FindLockedSkin();
    // With 50 gems in the day and 100 as fallback: no skin left gives 150, a golden chest with a
    // skin gives 50, another chest with a skin gives 0, and Give books nothing for 0.
    int gems = !skin.isFound                      ? day.GemsCount + day.SkinFallbackGems
               : day.ChestType == ChestType::Gold ? day.GemsCount
                                                  : 0;
    ++_state.collectedReardsCount;
    Write();
    if (skin.isFound) Give({RubberChestRewardType::RubberSkin, 0, skin.Collection, skin.SkinID}, "");
    Give({RubberChestRewardType::Gems, gems}, settings->dailyGemRewardSoftCurrency);
    Saver().Save();
    co_await ShowChest(*Screen().rewardsPanel, day.ChestType, skin, gems, token);
  }

  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
    // False here means that Open did not run in this loop, so there is nothing to hide. Otherwise
    // both screens go, since a claim may have ended on the chest screen.
    if (!std::exchange(_isOpen, false)) co_return;
    HideInLoop(Screen());
    UIMain::Get().GetWindow<ChestRewardScreen>().HideImmediatelySafe();
  }

  void Write() { ToolKit::Serialize(_state, Saver(), SaverKeys::DailyRewardState); }

  struct Settings {
    ToolKit::SoftCurrencyKey dailyGemRewardSoftCurrency;
    FIELDS(dailyGemRewardSoftCurrency)
  };
  Asset<Settings> settings;
  FIELDS(settings)

  State _state;
  bool _isOpen = false;
};

static const NamedComponent<Processor> loop("Rewards.DailyGift");

}  // namespace Vadirivu::Sprocklet::Game::AsyncLoop::UIDailyReward
