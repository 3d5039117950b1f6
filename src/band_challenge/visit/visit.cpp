/*
 * Plays a visit from the decision whether it takes place to the burst of the thing. Run loads the
 * scene, has a thing chosen if there is none, and then PlayPasses alternates between passes and
 * offers until the thing is ready, the player closes, or he declines. A thing that is ready goes
 * to Crush, which books it before showing anything. Titles, counters and tracking run beside this
 * on the visit's token, and guards clean up on whichever way Run is left. Progress is shared by
 * all of these steps, so the order of changing and saving it matters.
 */
#include "band_challenge/visit/visit.h"

#include <fmt/format.h>

#include "band_challenge/visit/request.h"
#include "engine/core/at_end.h"
#include "engine/input/input.h"
#include "puzzle/level/game.h"
#include "services/progress/game_data.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "stage/camera/camera.h"

namespace Vadirivu::RubberChallenge::Visit {

using namespace Tornquil::RemoteConfig;
using ToolKit::EventKey;

static int Level() {
  return VodavaVozazu::Puzzle().info->CurrentLevelNumber;
}
void Track(const char* event) {
  OmbKitWrapper::TrackEvent(EventKey{ID(event)}, Challenge().info->ItemIndex);
}
// With 1 for `fromLevel`, level 0 isn't reported.
void TrackStep(const char* event, int fromLevel) {
  if (int level = Level(); level >= fromLevel) OmbKitWrapper::TrackLevelStep(level, EventKey{ID(event)});
}

bool VisitBase::IsShown(int level) const {
  return RemoteConfigExtensions::CanDisplay(RemoteConfig::GetConfig<LevelConfig>().RubberChallengeShowPeriods,
                                            level);
}

Task<> VisitBase::Run(AsyncTokenEXT t) {
  bool dropsStack = RemoteConfig::GetConfig<LevelConfig>().ResetRubberStackOnLevelStart();
  // Set up before the first return, so the bands are dropped even if no visit is shown. Guards run
  // in reverse order, so this one comes after `unload`.
  Engine::AtEnd drop([dropsStack] {
    if (!dropsStack) return;
    Progress().StackCount.Set(0);
    Progress().Save();
  });
  // Remembered for the whole visit. A requested one passes by the check of the level and leaves
  // the won level's own visit untaken.
  _isRequested = requested.has_value();
  if (!_isRequested && (!IsShown(Level()) || WonLevel::IsTaken("Visit"))) co_return;
  if (!IsPlayable()) co_return;

  CancellationSource visit(t);  // ends what runs beside it
  auto token = visit.Token();
  Challenge().clearBoard->AsyncRun().Forget();
  Challenge().Load();
  // Cancels first, so that what runs beside the visit stops before the screen and the scene go. It
  // is declared after `visit`, which therefore still exists when this runs.
  Engine::AtEnd unload([this, stay = &visit] {
    stay->Cancel();
    End();
    phase = "none";
    HideInLoop(Screen());
    Challenge().UnloadLater();  // what comes next appears out of this picture
    Sound::Switch(SoundType::BackgroundMusic, musicOutside);
  });
  Sound::Switch(SoundType::BackgroundMusic, music);
  Counters().HideGems(token).Forget();
  Counters().hammersCounterContainer->Counter().Hide();  // nothing flies there
  ShowInLoop(Screen());
  Sound::PlaySound(SoundType::RedadeShow);
  // A negative index means that no thing has been started, so one has to be chosen before LoadItem
  // can put it on the stage.
  bool isNew = Progress().ItemIndex < 0;
  if (isNew && Progress().CrushedItemsCount > 0) Sound::PlaySound(SoundType::ShowRubberChallengeItemSlide);
  if (isNew) co_await SelectItem(token);
  LoadItem();
  if (!Stage().HasItem()) co_return;
  co_await Come(token);
  if (!isNew && !HasBoard()) ShowTitle(token).Forget();
  Begin();
  if (ShowsCount()) CountRubbers(token).Forget();
  CountCarried(token).Forget();
  TrackRubbers(token);
  co_await ShowItem(token);

  auto outcome = co_await PlayPasses(token);
  if (outcome == Outcome::Ready) co_await Crush(token);
  // For visits that end without a burst; Crush has already done this before it pays.
  if (!_isRequested && WonLevel::Take("Visit")) Progress().Save();
  TrackStep("RubberChallengeClosed");
}

Task<Outcome> VisitBase::PlayPasses(CancellationToken token) {
  for (;;) {
    Outcome outcome;
    {
      // Closing and playing run against each other, and the end of this scope cancels the one that
      // is still waiting.
      CancellationSource pass(token);
      auto close = WaitForClose(pass.Token());
      auto play = PlayPass(pass.Token());
      co_await WaitUntil([&] { return close.IsDone() || play.IsDone(); }, token);
      // If both are done in the same frame, the result of the play counts, not the close.
      outcome = play.IsDone() ? co_await std::move(play) : Outcome::Closed;
    }
    Stage().Input().SetUse(InputManager::Use::Nothing);
    Refresh();
    if (outcome == Outcome::Again) continue;
    if (outcome == Outcome::Ready || outcome == Outcome::Closed) {
      // Only closing costs the bands here. A thing that is ready leaves the stack as it is.
      if (outcome == Outcome::Closed) {  // what the player leaves behind is gone
        Progress().StackCount.Set(0);
        Progress().Save();
      }
      co_return outcome;
    }
    // What remains are the outcomes that call for an offer. If it is accepted, another pass
    // follows; if not, the visit is out. The save comes before either.
    co_await BeforeOffer(token);
    Refresh();
    Screen().Announcers->Dismiss();  // no praise beside "Out of moves!"
    bool isAccepted = co_await Offer(token);
    AfterOffer(isAccepted);
    Progress().Save();
    if (!isAccepted) co_return Outcome::Out;
  }
}

/// If it has a button, only a tap on that ends it. It goes when nothing is left to be given up.
Task<bool> VisitBase::WaitForClose(CancellationToken pass) {
  auto isNeedless = [] { return Progress().StackCount <= 0 || Thing().IsReadyToCrush(); };
  if (RemoteConfig::GetConfig<UIConfig>().RubberChallengeCloseButton == 1 && !isNeedless()) {
    Ref<ButtonView> button = Screen().CloseButton;
    ShowInLoop(*button);
    Engine::AtEnd hide([button] { HideInLoop(*button); });
    if (co_await AsyncWaitForClickUnless(*button, isNeedless, pass)) {
      OmbKit::Get().trackChunkCompleted();
      Haptics::Play(HapticType::MediumImpact);
      co_return true;
    }
  }
  // It mustn't simply return: PlayPasses would see a finished task and take it for a close. So it
  // waits until the pass is cancelled.
  co_await Forever(pass);
  co_return false;
}

// The thing

void VisitBase::LoadItem() {
  // Capacity and progress come from the saved state, so a thing begun in an earlier visit goes on
  // where it was left.
  Stage().SetItem(Challenge().CreateItem(Progress().ItemIndex), Progress().ItemCapacity,
                  Progress().ItemAbsoluteProgress);
  TrackStep("RubberChallengeItemLoaded");
  Track("RubberChallengeItemLoaded");
}

/// Words pop up, none of them twice. Whoever already reaches for his bands needs no more of them.
Task<> VisitBase::ShowItem(CancellationToken token) {
  auto now = [] { return Engine::FrameLoop::Get().Now(); };
  auto isTouched = [] { return Engine::Input::Get().IsAnyBusy(); };
  std::vector<int> said;
  for (auto& announcer : Screen().ItemAnnouncers) {
    // The words already said have to be excluded before Show picks one; which one it was can be
    // read only afterwards.
    announcer->ExcludeIDs = said;
    announcer->Show();
    said.push_back(announcer->LastPlayedID);
    double end = now() + 0.4;
    co_await WaitUntil([=] { return now() >= end || isTouched(); }, token);
    // Begun before the touch is looked at, so that the words also leave when the loop is broken
    // off.
    auto hiding = announcer->Hide();
    if (isTouched()) break;
    if (announcer == Screen().ItemAnnouncers.back())  // the next is over it
      co_await WaitUntil([&] { return !hiding.IsPlaying() || isTouched(); }, token);
  }
  Screen().PopupExplodeItText();
}

// Zero if hammers aren't paid in this variant, and also for numbers outside the list: of five
// things, 4 can still pay, while 5 and -1 give 0.
int VisitBase::HammersFor(int item) const {
  bool isPaid = RemoteConfig::GetConfig<VariantsConfig>().IdlerVersion >= 1;
  return isPaid && item >= 0 && item < static_cast<int>(Progress().items.size())
             ? Progress().items[static_cast<std::size_t>(item)].HammersReward
             : 0;
}

Task<> VisitBase::Crush(CancellationToken token) {
  co_await BeforeCrush(token);
  // Paid and saved first; all that follows is only to be seen.
  int index = Progress().ItemIndex;
  int hammers = HammersFor(index);
  Track("RubberChallengeItemCrashed");
  if (!_isRequested) WonLevel::Take("Visit");
  Progress().CrushItem(hammers);

  // Things come again in the list, each with its own sound.
  auto& items = Progress().items;
  if (index >= 0 && index < std::ssize(items)) {
    // The first thing of the same name gives the sound: in a list A, B, A the one at 2 sounds like
    // the one at 0.
    auto first = std::ranges::find(items, items[static_cast<std::size_t>(index)].Name, &ItemModel::Name);
    Sound::Switch(SoundType::RedadeWin, static_cast<int>(first - items.begin()));
  }
  co_await Stage().Burst(HapticType::Success, token);
  // Starts here and is awaited at the very end, so the hammers appear during the slow motion and
  // the praise.
  auto paid = ShowHammers(hammers, token);
  co_await Stage().PlaySlowmotion(token);
  Sound::PlaySound(SoundType::Congrats);
  Screen().Commendable->Show();
  co_await Delay(1, token);
  co_await std::move(paid);
}

/// They fly into the purse once they have been read, and on over whatever comes next. After a kill before
/// that the next win screen pays them.
Task<> VisitBase::ShowHammers(int hammers, CancellationToken token) {
  if (hammers < 1) co_return;
  co_await Delay(0.5f, token);
  Screen().HammersText->SetNumberWithSign(hammers);
  co_await Screen().HammersBonus->Show().WaitForEnd(token);
  ShowInLoop(Counters().GemCounter());  // the hammers stand below it
  co_await Delay(1, token);
  // From here on the hammers are no longer waiting in the progress. What flies is the number this
  // returns, not the one that was shown.
  int paid = Progress().TakeHammers();
  // Runs on the token of the counters rather than the visit's, so the flight outlasts the visit.
  Helpers::RewardsHelper::HammersHelper(*Screen().HammersTransporter, "")
      .AsyncAddHammers(paid, Counters().Token())
      .Forget();
  co_await Screen().HammersBonus->Hide().WaitForEnd(token);
}

// What runs beside the visit

/// It comes when the camera has, and makes room for the count. Over a board the thing itself is there.
Task<> VisitBase::ShowTitle(CancellationToken token) {
  Engine::AtEnd hide([title = Screen().Title] { HideInLoop(*title); });
  ShowInLoop(*Screen().Title);
  // While the player is still choosing there is no thing on the stage, so the title stays for the
  // whole scroll and, without a board, one second longer.
  co_await WaitUntil([] { return Stage().HasItem(); }, token);
  if (!HasBoard()) co_await Delay(1, token);
}

Task<> VisitBase::CountRubbers(CancellationToken token) {
  Screen().PlaceRubberCounter(HasBoard());
  // The title has to be gone first, as the count comes in its place. Over a board it doesn't wait.
  if (!HasBoard()) co_await WaitUntil([] { return !Screen().Title->Object().IsActive(); }, token);
  co_await Screen().CountRubbers(Thing(), token);
}

bool VisitBase::CountsOnlyByHand() {
  return RemoteConfig::GetConfig<LevelConfig>().ColorBlocksVersionIs2();
}
// Outside an offer ShowsCarried decides. During one, the offer with the goal hides the count, and
// the one for gems or a film hides it only where bands count by hand alone; the other two leave it
// visible.
bool VisitBase::IsCarriedShown() const {
  if (Thing().IsReadyToCrush()) return false;
  if (!Challenge().offerScreen->IsVisible()) return ShowsCarried();
  return offer != OfferKind::GemsForAdWithGoal &&
         (offer != OfferKind::RubbersForEither || !CountsOnlyByHand());
}

/// At the top of the screen.
Task<> VisitBase::CountCarried(CancellationToken token) {
  if (!RemoteConfig::GetConfig<LevelConfig>().IsRubberStackOnRubberChallenge()) co_return;
  Ref<UniversalCounter> counter = CarriedCounter();
  Engine::AtEnd hide([counter] { HideInLoop(*counter); });
  for (;;) {
    // Asked in each frame, because the answer changes with the offer screen and with the thing's
    // progress.
    co_await NextFrame(token, Phase::PostLateUpdate);
    if (counter->IsVisible() != IsCarriedShown()) SetShowInLoop(*counter, IsCarriedShown());
  }
}

void VisitBase::TrackRubbers(CancellationToken visit) {
  auto& announcer = *RemoteConfig::GetConfig<UIConfig>().RubberChallengeAnnouncer;
  bool isLesson = Has(VodavaVozazu::GameData::LevelFlags, Sprackle::LevelFlags::Tutorial);
  Thing().OnStartAddRubber.Subscribe(visit, [this, &announcer, isLesson](Rubber&) {
    // Once the thing is ready to burst there is no more praise.
    if (!Thing().IsReadyToCrush()) Screen().Praise(announcer.showChance, announcer.cooldown);
    // The key ends in the number of bands on the thing: with 4 of them, in "_4".
    if (isLesson && Progress().StackCount > 0)
      OmbKitWrapper::TrackTutorialStep(
          ToolKit::OmbKitSettings::I().GetFirstTutorialKey(),
          fmt::format("{}_{}", std::string(EventKey{ID("RubberChallengeRubberStretched")}),
                      Thing().RubbersCount()));
    Refresh();
  });
  // Called for the first completed band of this visit and then no more.
  SubscribeForSingleCall(Thing().OnCompleteAddRubber, visit, [](Rubber&) {
    TrackStep("RubberChallengeFirstRubber", 1);
    OmbKitWrapper::TrackEvent(EventKey{ID("RubberChallengeFirstRubber")}, Level());
  });
}

// Lets the thing hop while nobody touches the screen or moves the row. Whichever of these happens
// starts the waiting anew.
Task<> VisitBase::HintWhenIdle(float first, float next, CancellationToken pass) {
  CancellationSource heard(pass);
  auto& input = Stage().Input();
  auto reset = [this] { ResetIdle(); };
  input.OnTouchDown.Subscribe(heard.Token(), reset);
  input.OnTouchUp.Subscribe(heard.Token(), reset);
  Stage().itemSelector->PositionChanged.Subscribe(heard.Token(), reset);
  ResetIdle();
  for (double hopped = 0;;) {
    co_await WaitUntil(
        [&] {
          // With 4 and 5, and idle since 100, the first hop comes after 104. If it ends at 105,
          // the next comes after 110, but a touch at 107 brings back the shorter patience and
          // makes it 111.
          float patience = hopped > _idleSince ? next : first;
          return !input.IsTouching() &&
                 Engine::FrameLoop::Get().Now() > std::max(_idleSince, hopped) + patience;
        },
        pass);
    // During the scroll the stage has no thing yet, so the selected one in the row hops.
    Ref<Item> item = Stage().HasItem() ? Thing() : Stage().itemSelector->GetSelectedItem();
    double began = Engine::FrameLoop::Get().Now();
    item->Jump();
    co_await WaitUntil([item] { return !item->IsJumping(); }, pass);
    // If he touched the screen during the hop, it isn't counted, and the first patience applies
    // again from that touch.
    if (_idleSince <= began) hopped = Engine::FrameLoop::Get().Now();
  }
}

}  // namespace Vadirivu::RubberChallenge::Visit
