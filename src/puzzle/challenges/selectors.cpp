#include "puzzle/challenges/challenges.h"
#include "ui/views/screen_loop.h"

// On the map the player chooses a challenge, also one that he has been through. It is played at once when one of these
// loops succeeds.

namespace Vadirivu::VodavaVozazu::Challenges {

/// 1 is the list, else there are cards: the data of the button on the map splits by it.
static const RemoteInt selectorVersion("challenge_selector_version", 0);

/// From a list, for a film.
class ChooseFromList final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, ChallengeSelector> {
  void OnInit() override { offer->Init(); }

  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    ShowUntil(Screen(), ScreenToken());
    co_await NextFrame(t);
    std::vector<ChallengeInfo> infos;
    for (int id : Puzzle().info->ChallengeIDs()) infos.push_back({id, StateOf(id)});
    Screen().Scroll->SetupData(std::move(infos)).SetupStartItem(0, 0);
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    auto& screen = Screen();
    auto& info = *Puzzle().info;
    while (co_await UIHelper::AsyncWaitForClick(ScreenToken(), *screen.Scroll, *screen.CloseBtn,
                                                *screen.BGCloseBtn) == 0) {
      int id = screen.Scroll->ClickedID(), before = info.ChallengeID;
      info.ChallengeID.Set(id);
      if (co_await offer->AsyncRun() == LoopResult::Success) {
        Begin(id);
        co_return LoopResult::Success;
      }
      info.ChallengeID.Set(before);
      info.Save();
      if (t.IsCancelled()) break;
    }
    co_return LoopResult::Failed;
  }
  void OnFail() override { offer->Fail(); }

  Ref<IOffer> offer;
  FIELDS(offer)
};
static const NamedComponent<ChooseFromList> chooseFromList("Challenges.ChooseFromList");

/// From cards, for nothing.
class ChooseCard final : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, ChallengesSelectorScreen> {
  Task<> OnBeforeLoop(AsyncTokenEXT t) override {
    co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
    ShowUntil(Screen(), ScreenToken());
    ShowUntil(*Screen().CloseButton, ScreenToken());
    std::vector<ChallengeViewData> cards;
    for (int id : Puzzle().info->ChallengeIDs()) {
      bool isWon = IsWon(id);
      cards.push_back(
          {id, FindUnlockLevel(id), StateOf(id), isWon, isWon ? DrawThing(id) : Engine::Sprite()});
    }
    Screen().Challenges->Setup(cards);
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override {
    if (co_await UIHelper::AsyncWaitForClick(ScreenToken(), *Screen().CloseButton, *Screen().PlayButton) == 0)
      co_return LoopResult::Failed;
    Begin(Screen().Challenges->SelectedId());
    co_return LoopResult::Success;
  }

  /// The level that the player has to complete first; -1 when none opens it.
  static int FindUnlockLevel(std::int64_t id) {
    using namespace Tornquil::RemoteConfig;
    for (auto& period : *RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods) {
      if (period.Interval < 1 || period.ToLevel < period.FromLevel) continue;
      auto count = (std::int64_t{period.ToLevel} - period.FromLevel) / period.Interval + 1;
      if (id < count) return static_cast<int>(period.FromLevel + id * period.Interval - 1);
      id -= count;
    }
    return -1;
  }
};
static const NamedComponent<ChooseCard> chooseCard("Challenges.ChooseCard");

}  // namespace Vadirivu::VodavaVozazu::Challenges
