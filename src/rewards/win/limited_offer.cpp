#include "puzzle/hud/hud.h"
#include "rewards/win/win.h"
#include "toolkit/date_time.h"

namespace Vadirivu::Win::Boost {

/// Fields in the order of the saved bytes.
class OfferState final : public ToolKit::StateBase {
 public:
  int OfferSkipCount = 0;
  bool IsOfferInProgress = false;
  std::int64_t OfferEndTicks = none;  // by the player's clock

  /// Older records have it in the form of other dates, which is below 0.
  DateTime End() const {
    return OfferEndTicks < 0 ? DateTime::FromBinary(OfferEndTicks) : DateTime{OfferEndTicks};
  }

  int Version() const override { return 1; }

 private:
  void OnReset() override {
    OfferSkipCount = 0;
    IsOfferInProgress = false;
    OfferEndTicks = none;
  }
  static constexpr auto none = std::numeric_limits<std::int64_t>::min();
  STATE_FIELDS(OfferSkipCount, IsOfferInProgress, OfferEndTicks)
};

/// A film pays a fixed number of gems in place of the level's. Whoever has declined it a few times is offered more, for
/// a while.
class FixedGems final : public ModuleProcessorBase<IProcessor> {
  void Show(const CancellationToken& until) override {
    ToolKit::Deserialize(_state, Saver(), SaverKeys::WinScreenLimitedOfferState);
    if (_state.IsOfferInProgress && _state.End() < DateTime::Now()) _state.Reset();
    if (!_state.IsOfferInProgress && _state.OfferSkipCount >= Config().LimitedOffer.SkipCountToTrigger) {
      _state.Reset();
      _state.IsOfferInProgress = true;
      _state.OfferEndTicks = (DateTime::Now() + Config().LimitedOffer.Duration * DateTime::Second).ticks;
    }
    Write();
    Saver().Save();
    PlayEffect(until);
  }

  void Offer(const CancellationToken& until) override {
    auto& screen = Data().screen;
    ShowGems();
    // Its time may end behind the film.
    OmbKitWrapper::OnBeforeAd.Subscribe(until, [this] { _promised = Gems(); });
    if (!IsLimited()) return;
    screen.limitedOffer.Show();
    until.OnCancel([&screen] { screen.limitedOffer.Hide(); });
    CountDown(until).Forget();
  }
  Task<> CountDown(CancellationToken token) {
    for (auto end = _state.End(); end >= DateTime::Now();) {
      Data().screen.limitedOffer.SetRemainingTime(
          TimeSpan(static_cast<double>(end - DateTime::Now()) / DateTime::Second));
      co_await WaitUntil([second = DateTime::Now().Seconds()] { return DateTime::Now().Seconds() != second; },
                         token);
    }
    _state.Reset();
    Write();
    Data().screen.limitedOffer.Hide();
    ShowGems();
  }
  void ShowGems() const { Data().screen.RewardedButton->SetupSign(fmt::format("+{}<sprite=0>", Gems())); }

  Task<int> Earn(int, CancellationToken) override {
    _state.Reset();
    Write();
    co_return _promised;
  }
  void Decline() override {
    ++_state.OfferSkipCount;
    Write();
  }

  /// Each offer comes once, in random order, then all begin anew. Now and then there is none.
  void PlayEffect(const CancellationToken& until) {
    auto& effects = Data().screen.confettiParticleVariants;
    if (effects.empty() ||
        !Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::VariantsConfig>()
             .WinScreenEffectsEnabled)
      return;
    constexpr int none = -1;
    bool isNewRound = _effects.empty();
    if (isNewRound)
      for (int i = none; i < std::ssize(effects); ++i) _effects.push_back(i);
    auto drawn =
        Random::Get().Int(isNewRound ? 1 : 0, static_cast<int>(_effects.size()));  // never begins with none
    int effect = _effects[static_cast<std::size_t>(drawn)];
    _effects.erase(_effects.begin() + drawn);
    if (effect == none) return;
    auto playing = effects[static_cast<std::size_t>(effect)];
    playing->Play();
    until.OnCancel([playing] { playing->Stop(); });
  }

  bool IsLimited() const { return Config().LimitedOffer.IsEnabled != 0 && _state.IsOfferInProgress; }
  int Gems() const { return IsLimited() ? Config().LimitedOffer.Reward : Config().AdReward; }
  void Write() { ToolKit::Serialize(_state, Saver(), SaverKeys::WinScreenLimitedOfferState); }
  static const Tornquil::RemoteConfig::WinScreenConfig& Config() {
    return VodavaVozazu::Config().WinScreenConfig;
  }

  OfferState _state;
  int _promised = 0;  // by the button of the film
  std::vector<int> _effects;
};
static const NamedComponent<FixedGems> offer("Win.Offer");

}  // namespace Vadirivu::Win::Boost
