/*
 * Runs the screen of a won level from opening to payout. A Bill holds the sum on show and what the
 * level has already booked; the boost may change that sum, and Rest works out the difference still
 * to be settled. Pay books it before the gems fly, so the animations only catch up with the purse.
 * The fields of Screen choose the bar, the boost and the way of counting.
 */
#include "puzzle/hud/hud.h"
#include "rewards/win/win.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/variants/splitter_loops.h"

namespace Vadirivu::Win {

using Tornquil::RemoteConfig::LevelConfig, Tornquil::RemoteConfig::RemoteConfig;
using VodavaVozazu::Puzzle;

// Callers read true as a film taken. The inner call is qualified because the plain name would find
// this function first.
Task<bool> OfferFilm(const Film& film, AdsButton& take, ButtonView& decline, CancellationToken token,
                     bool mayRetry) {
  float later = VodavaVozazu::Config().FinishScreenMaybeLaterDelay;
  return Vadirivu::OfferFilm({film.placement, film.taken, film.declined, later, mayRetry}, take, decline,
                             std::move(token));
}

// With 20 booked by the level, a sum tripled to 60 leaves 40, and an unboosted 20 leaves 0. Beside
// a level already seen nothing is taken off, so 20 leave 20. An own sum of 10 for an unseen level
// gives -10, which Pay takes back.
int Rest(const Bill& bill) {
  if (bill.isOwnSum && bill.isLevelSeen && !bill.isBoosted) return 0;
  int rest = bill.shown - (bill.isBesideLevel && bill.isLevelSeen ? 0 : bill.booked);
  // A boost may yield less than the level has booked; only an own sum may then cost the player
  // gems.
  return bill.isOwnSum ? rest : std::max(rest, 0);
}

/// When the first two levels report the end of this screen.
NAMED_ENUM(EndStep, None, Paid, Pressed)

struct Settings {
  Win::Film film;
  ToolKit::EventKey loaded, closed;
  ToolKit::SoftCurrencyKey income;
  std::string sign = "get_more";  // of the film's button: the key of its text
  float rest = 0.4f;              // seconds in which the sum of a film is read
  FIELDS(film, loaded, closed, income, sign, rest)
};

class Screen final : public Loop {
  void OnInit() override {
    _screen = UIMain::Get().GetWindow<LevelComplete>();
    bar->Init({*_screen});
    boost->Init({*_screen});
  }

  Task<> Run(AsyncTokenEXT t) override {
    WonLevel::TakeUnseen();
    int level = Puzzle().info->CurrentLevelNumber;
    auto& periods = *VodavaVozazu::Config().FinishScreenShowPeriods;
    // Pay marks the win as taken, so a second run for the same level ends here. The periods count
    // only for a screen that doesn't pay by itself.
    if (WonLevel::IsTaken("Win") || (!paysByItself && !RemoteConfigExtensions::CanDisplay(periods, level)))
      co_return;
    auto& config = RemoteConfig::GetConfig<LevelConfig>();
    Bill bill{.shown = fixedGems > 0 ? fixedGems : config.GemsPerLevel,
              .booked = config.GemsPerLevel,
              .isLevelSeen = config.EndLevelGemsCollectionType != 1,
              .isBesideLevel = paysByItself,
              .isOwnSum = fixedGems > 0};
    // Gems of the level that are booked but not yet shown; they fly together with the rest below.
    int hammers = WaitingHammers(), unseen = bill.isLevelSeen ? 0 : bill.booked;
    std::optional<Purse::Flying> ofLevel(std::in_place, Currency::Gems, unseen);
    if (tracksStart) OmbKitWrapper::TrackLevelStep(level, settings->loaded);
    OmbKitWrapper::TrackEvent(settings->loaded);

    Open(level, bill.shown, hammers, t);
    if (!bar->FillsBesideButtons()) co_await bar->Fill();
    bill.isBoosted = boost->IsEarned() || co_await Choose(level, t);
    // Earn takes the whole sum on show and returns the whole new one, not the addition; Rest
    // relies on that.
    if (bill.isBoosted) bill.shown = co_await boost->Earn(bill.shown, t);
    if (!bill.isBoosted) boost->Decline();

    int rest = Rest(bill);
    // Comes before the waits below, so the booking doesn't depend on the animations reaching their
    // end.
    Pay(rest, hammers);
    std::optional<Purse::Flying> earned(std::in_place, Currency::Gems, rest);
    Helpers::RewardsHelper::HammersHelper(*_screen->hammersTransporter, "")
        .AsyncAddHammers(hammers, Counters().Token())
        .Forget();
    co_await boost->Reveal(t);
    // Not before Reveal, or the counter would give away where the wheel stops.
    if (bill.isBoosted) _screen->Gems->SetupStart(bill.shown);
    ofLevel.reset();
    earned.reset();
    // An own sum of 10 against 20 unseen has a rest of -10, so 10 fly. They use the counters'
    // token, not the one of this run.
    if (unseen + rest > 0)
      Helpers::RewardsHelper::GemsHelper(*_screen->gemsTransporter, "")
          .AsyncAnimateGemsAddition(unseen + rest, 50, 0.05f, Counters().Token())
          .Forget();
    if (rest > 0) co_await Delay(settings->rest, t);
    if (tracksEnd == EndStep::Paid && !bar->LeadsOn()) OmbKitWrapper::TrackLevelStep(level, settings->closed);
  }

  /// Everything is booked at once, and counted on the screen when it lands.
  void Pay(int gems, int hammers) {
    WonLevel::Take("Win");
    Saver().Clear<int>(SaverKeys::CollectedGems);
    if (hammers > 0) Saver().Serialize(0, SaverKeys::IdlerRewardScreenHammers);
    if (gems > 0) Purse::Book(Currency::Gems, gems, settings->income);
    if (gems < 0) Purse::Pay(Currency::Gems, -gems);
  }

  void Open(int level, int gems, int hammers, const CancellationToken& t) {
    auto& screen = *_screen;
    ShowInLoop(Counters().GemCounter());  // it stays for what still flies there
    ShowUntil(screen, t);
    bar->Show(level, t);
    boost->Show(t);
    ShowUntil(*screen.Gems, t);
    screen.Gems->SetupStart(gems);
    // With 12 bands and 3 lost it reads 9/12; without losses it isn't shown.
    if (auto losses = VodavaVozazu::CurrentLosses(); losses.lost > 0) {
      screen.SavedText->text = OmbKitWrapper::GetLocalizedString(
          "bands_saved", fmt::format("{}/{}", losses.bands - losses.lost, losses.bands));
      ShowUntil(*screen.Saved, t);
    }
    if (hammers == 0 && !alwaysShowsHammers) return;
    ShowInLoop(Counters().hammersCounterContainer->Counter());
    ShowUntil(*screen.Hammers, t);
    screen.Hammers->SetupStart(hammers);
  }

  Task<bool> Choose(int level, CancellationToken t) {
    auto& screen = *_screen;
    CancellationSource buttons(t);
    if (tracksEnd == EndStep::Pressed)
      for (ButtonView* button : std::initializer_list<ButtonView*>{&*screen.RewardedButton, &*screen.SkipBtn})
        button->OnClickEvent.Subscribe(
            buttons.Token(), [this, level] { OmbKitWrapper::TrackLevelStep(level, settings->closed); });
    screen.RewardedButton->SetupSign(OmbKitWrapper::GetLocalizedString(settings->sign));
    // Comes after the sign above, because a boost may replace it, as FixedGems does with its
    // number of gems.
    boost->Offer(buttons.Token());
    if (bar->FillsBesideButtons()) bar->Fill().Forget();  // who touches early needn't touch again
    co_return co_await OfferFilm(settings->film, *screen.RewardedButton, *screen.SkipBtn, t);
  }

  static int WaitingHammers() {
    return std::max(Saver().Deserialize<int>(SaverKeys::IdlerRewardScreenHammers), 0);
  }

  Asset<Settings> settings;
  Engine::OptionalRef<Bar::IProcessor> bar;
  Ref<Boost::IProcessor> boost;
  bool paysByItself = false;  // after every level, and on top of what that has paid
  int fixedGems = 0;          // in place of the level's; `Rest` tells what that means
  bool alwaysShowsHammers = false;
  bool tracksStart = true;
  EndStep tracksEnd = EndStep::Paid;
  FIELDS(settings, bar, boost, paysByItself, fixedGems, alwaysShowsHammers, tracksStart, tracksEnd)

  Ref<LevelComplete> _screen;
};
static const NamedComponent<Screen> screen("Win.Screen");

/// Another one when hammers are waiting.
class SplitByHammers final : public Splitters::QuestionLoopBase<Sprocklet::Game::AsyncLoop::IProcessor> {
  // Pay sets this count to 0, so the question has to be asked before the screen has paid.
  bool IsSpecial() const override {
    return Saver().Deserialize<int>(SaverKeys::IdlerRewardScreenHammers) > 0;
  }
};
static const NamedComponent<SplitByHammers> splitByHammers("Win.SplitByHammers");

}  // namespace Vadirivu::Win
