#include "puzzle/hud/hud.h"
#include "rewards/win/win.h"
#include "services/progress/purse.h"
#include "services/progress/won_level.h"
#include "services/variants/splitter_loops.h"

namespace Vadirivu::Win {

using Tornquil::RemoteConfig::LevelConfig, Tornquil::RemoteConfig::RemoteConfig;
using VodavaVozazu::Puzzle;

Task<bool> OfferFilm(const Film& film, AdsButton& take, ButtonView& decline, CancellationToken token,
                     bool mayRetry) {
  float later = VodavaVozazu::Config().FinishScreenMaybeLaterDelay;
  return Vadirivu::OfferFilm({film.placement, film.taken, film.declined, later, mayRetry}, take, decline,
                             std::move(token));
}

void TrackStep(int level, const std::string& event) {
  if (level == 0 || level == 1)
    OmbKitWrapper::TrackTutorialStep(ToolKit::OmbKitSettings::I().GetLevelKey(level),
                                     fmt::format("Level_{}_{}", level, event));
}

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
    if (WonLevel::IsTaken("Win") || (!paysByItself && !RemoteConfigExtensions::CanDisplay(periods, level)))
      co_return;
    auto& config = RemoteConfig::GetConfig<LevelConfig>();
    int gems = fixedGems > 0 ? fixedGems : config.GemsPerLevel, hammers = WaitingHammers();
    // Otherwise the player has already seen the level's own gems.
    bool isLevelUnseen = config.EndLevelGemsCollectionType == 1;
    int owed = isLevelUnseen ? config.GemsPerLevel : 0;
    std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, owed);
    if (!alwaysShowsHammers) TrackStep(level, settings->loaded);
    OmbKitWrapper::TrackEvent(settings->loaded);

    auto& screen = *_screen;
    Open(level, gems, hammers, t);
    if (!bar->FillsBesideButtons()) co_await bar->Fill();
    bool isBoosted = boost->IsEarned() || co_await Choose(level, t);
    int total = gems;
    if (isBoosted) total = co_await boost->Earn(gems, t);
    if (!isBoosted) boost->Decline();

    // Everything is booked at once, and counted on the screen when it lands.
    if (!isBoosted && fixedGems > 0 && !isLevelUnseen) total = 0;
    int more = total - (paysByItself ? owed : gems);
    if (fixedGems == 0) more = std::max(more, 0);
    WonLevel::Take("Win");
    Saver().Clear<int>(SaverKeys::CollectedGems);
    if (hammers > 0) Saver().Clear<int>(SaverKeys::IdlerRewardScreenHammers);
    if (more > 0) Purse::Book(Currency::Gems, more, settings->income);
    if (more < 0) Purse::Pay(Currency::Gems, -more);  // the level had booked more than this screen has shown
    std::optional<Purse::Flying> earned(std::in_place, Currency::Gems, more);
    Helpers::RewardsHelper::HammersHelper(*screen.hammersTransporter, "")
        .AsyncAddHammers(hammers, Counters().Token())
        .Forget();
    co_await boost->Reveal(t);
    if (isBoosted) screen.Gems->SetupStart(total);
    unseen.reset();
    earned.reset();
    if (owed + more > 0)
      Helpers::RewardsHelper::GemsHelper(*screen.gemsTransporter, "")
          .AsyncAnimateGemsAddition(owed + more, 50, 0.05f, Counters().Token())
          .Forget();
    if (more > 0) co_await Delay(settings->rest, t);
    if (!paysByItself && !tracksEachChoice) TrackStep(level, settings->closed);
  }

  void Open(int level, int gems, int hammers, const CancellationToken& t) {
    auto& screen = *_screen;
    ShowInLoop(Counters().GemCounter());  // it stays for what still flies there
    ShowUntil(screen, t);
    bar->Show(level, t);
    boost->Show(t);
    ShowUntil(*screen.Gems, t);
    screen.Gems->SetupStart(gems);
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
    if (tracksEachChoice && !paysByItself)
      for (ButtonView* button : std::initializer_list<ButtonView*>{&*screen.RewardedButton, &*screen.SkipBtn})
        button->OnClickEvent.Subscribe(buttons.Token(),
                                       [this, level] { TrackStep(level, settings->closed); });
    screen.RewardedButton->SetupSign(OmbKitWrapper::GetLocalizedString(settings->sign));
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
  // After every level, and also what the level has paid before. Its end is no step of the first levels.
  bool paysByItself = false;
  int fixedGems = 0;  // in place of the level's; without a film only where the level hasn't paid before
  bool alwaysShowsHammers = false;  // nor is its beginning, then
  bool tracksEachChoice =
      false;  // its end is a step with each press of a button, not once behind the payment
  FIELDS(settings, bar, boost, paysByItself, fixedGems, alwaysShowsHammers, tracksEachChoice)

  Ref<LevelComplete> _screen;
};
static const NamedComponent<Screen> screen("Win.Screen");

/// Another one when hammers are waiting.
class SplitByHammers final : public Splitters::QuestionLoopBase<Sprocklet::Game::AsyncLoop::IProcessor> {
  bool IsSpecial() const override {
    return Saver().Deserialize<int>(SaverKeys::IdlerRewardScreenHammers) > 0;
  }
};
static const NamedComponent<SplitByHammers> splitByHammers("Win.SplitByHammers");

}  // namespace Vadirivu::Win
