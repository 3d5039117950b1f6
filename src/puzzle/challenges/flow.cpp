#include "puzzle/challenges/challenges.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "shell/info.h"
#include "ui/splash/splash.h"

// From the offer of a challenge to the reward for it.

namespace Vadirivu::VodavaVozazu::Challenges {

/// Its levels are only for those who have accepted it.
class Start final : public AsyncLoopProcessorBase<IAsyncLoopProcessor<>> {
  void OnInit() override {
    show->Init();
    offer->Init();
  }

  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    auto& info = *Puzzle().info;
    int id = info.ChallengeID;
    if (id == -1) co_return LoopResult::Failed;
    if (StateOf(id) == ChallengeState::Offered) co_return LoopResult::Success;
    if (co_await show->AsyncRun() != LoopResult::Success) co_return LoopResult::Failed;
    auto result = co_await offer->AsyncRun();
    if (result == LoopResult::Success) {
      SetState(id, ChallengeState::Offered);
      info.Save();
      co_return result;
    }
    info.ChallengeID.Set(-1);
    info.Save();
    co_await ToolKit::AsyncWaitForCompletion(ShowInLoop(*Counters().splashView), t);
    co_return result;
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    HideInLoop(*Counters().splashView);
    co_return;
  }
  void OnFail() override {
    offer->Fail();
    show->Fail();
  }

  Ref<IAsyncLoopProcessor<>> show;  // what comes before the offer, if anything
  Ref<IOffer> offer;
  FIELDS(show, offer)
};
static const NamedComponent<Start> start("Challenges.Start");

/// Tells the publisher of each level that is won, once: a board that comes back as won was told of.
class EndCheckpoint final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil([] { return PlayedLevel::Current().IsSolved(); }, t);
    if (!WonLevel::Take("ChallengeEvent")) co_return;
    Saver().Save();
    OmbKitWrapper::TrackEvent(event, Puzzle().info->ChallengeID, Puzzle().info->ChallengeNumber, 0);
  }
  ToolKit::EventKey event;
  FIELDS(event)
};
static const NamedComponent<EndCheckpoint> endCheckpoint("Challenges.EndCheckpoint");

/// On to the next level, or after the last one to the reward. Until then the board stays won: a kill leads back to it.
class End final : public Loop {
  void OnInit() override { reward->Init(); }

  Task<> Run(AsyncTokenEXT) override {
    auto& info = *Puzzle().info;
    int id = info.ChallengeID;
    if (id == -1) co_return;
    if (info.ChallengeNumber < Puzzle().converter->challenge->ToCount(id)) {
      info.ChallengeNumber.Set(info.ChallengeNumber + 1);
      WonLevel::End();
      Saver().Clear<std::string>(SaverKeys::PuzzleGameplayState);
      info.Save();
      co_return;
    }
    co_await reward->AsyncRun();
    if (info.ChallengeID == id) Complete();  // else it was completed when it paid
  }

  Ref<IAsyncLoopProcessor<>> reward;
  FIELDS(reward)
};
static const NamedComponent<End> end("Challenges.End");

/// After the last level of a challenge that the player has chosen on the map, he is back there: the rest of the sequence is
/// for those that were offered.
class PuzzleChallengeToLevelMenuThrow final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    constexpr auto key = SaverKeys::PuzzleChallengeEntryPoint;
    if (Puzzle().info->IsChallengeOpened() ||
        Saver().Deserialize(key, PuzzleChallengeEntryPoint::Popup) != PuzzleChallengeEntryPoint::Scroll)
      co_return;
    SharedData::DI().Resolve<Sprocklet::Game::Info::IProcessor>().AskForMap();
    Saver().Serialize(PuzzleChallengeEntryPoint::Popup, key);
    Saver().Save();
    Fail();
  }
};
static const NamedComponent<PuzzleChallengeToLevelMenuThrow> backToMap("Challenges.BackToMap");

/// How far the challenge is, until the first move.
class ShowProgress final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    int id = Puzzle().info->ChallengeID, count = Puzzle().converter->challenge->ToCount(id);
    Hud().ChallengeBar->SetupCurrentLevel(Puzzle().info->ChallengeNumber - 1).SetupLevelsCount(count);
    Hud().ChallengeCounter->SetupStartImmediately(id + 1);
    if (count > 1) {
      ShowUntil(*Hud().ChallengeBar, t);
      ShowUntil(*Hud().ChallengeCounter, t);
    }
    co_await WaitUntil([] { return PlayedLevel::Current().HasMoved(); }, t);
  }
};
static const NamedComponent<ShowProgress> showProgress("Challenges.Progress");

}  // namespace Vadirivu::VodavaVozazu::Challenges
