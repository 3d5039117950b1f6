#include "puzzle/challenges/event/event.h"
#include "puzzle/hud/hud.h"
#include "shell/game.h"
#include "ui/screens/level_screens.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1 {

void State::Save(ToolKit::ISaver& saver) {
  ToolKit::Serialize(*this, saver, SaverKeys::SpecialEventButtonState);
  saver.Save();
}

void State::Load(ToolKit::ISaver& saver) {
  ToolKit::Deserialize(*this, saver, SaverKeys::SpecialEventButtonState);
  bool isState = state >= SpecialEventState::None && state <= SpecialEventState::Ended;
  bool hasTimes = unlockTime.ticks && eventEndTime.ticks;
  if (isState && hasTimes == isInited) return;
  LogError("saved \"{}\" is impossible, it starts afresh", SaverKeys::SpecialEventButtonState);
  Reset();
}

/// Offers the special event once. It opens after some seconds, and is over after as many more. Only those count in which the
/// player sees its button: what passes beside a level, in the toy shop, or while the game is closed, takes nothing from him. Once
/// it is open, only the map counts, or it would end while somebody ponders over a board. Whoever has started it by then, plays it
/// to its end.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  static constexpr int seconds = 30;

  void OnInit() override {
    using namespace Tornquil::RemoteConfig;
    if (RemoteConfig::GetConfig<LevelConfig>().SpecialEvent == 1) Offer(Token()).Forget();
  }

  Task<> Offer(CancellationToken t) {
    if (!IsOffered()) co_return;
    ShowLook();
    while (IsOffered()) {
      int left =
          _event.isInited
              ? std::clamp(Saver().Deserialize(SaverKeys::SpecialEventSecondsLeft, seconds), 0, seconds)
              : seconds;
      for (auto* timer : {&*Screen().Timer, &*Button().Timer})
        timer->SetTime(TimeSpan(left), {.hours = false, .doubleDigits = false}, false, false);
      if (!IsPassing()) {
        co_await Delay(0.2f, t);  // meanwhile he may have started it
        continue;
      }
      if (!_event.isInited) StartClock();
      co_await Delay(1, t);
      if (!IsOffered() || !IsPassing()) continue;
      // The chest rocks when it comes, and as long as it is open: else the player would miss its short while.
      if (IsUnlocked() || left > seconds - 4) Button().EnableAttention(1);
      if (left > 0) {
        Saver().Serialize(left - 1, SaverKeys::SpecialEventSecondsLeft);  // the next save keeps it
      } else if (IsUnlocked()) {
        _event.state = SpecialEventState::Ended;
        _event.Save(Saver());
      } else {
        _event.state = SpecialEventState::Unlocked;
        _event.eventEndTime = DateTime::Now() + seconds * DateTime::Second;
        Saver().Serialize(seconds, SaverKeys::SpecialEventSecondsLeft);
        _event.Save(Saver());
        ShowLook();
      }
    }
    Button().Hide();
    Screen().Hide();
  }

  /// The player may have started it since the last look.
  bool IsOffered() {
    _event.Load(Saver());
    bool isOffered = _event.state == SpecialEventState::None || IsUnlocked();
    if (std::exchange(_event.canShow, isOffered) != isOffered) _event.Save(Saver());
    return isOffered;
  }
  bool IsUnlocked() const { return _event.state == SpecialEventState::Unlocked; }

  bool IsPassing() const {
    if (Screen().IsVisible()) return true;
    if (!Button().IsVisible() || InputBlock::IsAny()) return false;  // something lies over it
    return !IsUnlocked() || UIMain::Get().GetWindow<LevelMenuScreen>().IsVisible();
  }

  void StartClock() {
    auto now = DateTime::Now();
    _event.showDay = now.Date();
    _event.unlockTime = now + seconds * DateTime::Second;
    _event.eventEndTime = _event.unlockTime + seconds * DateTime::Second;
    _event.isInited = true;
    Saver().Serialize(seconds, SaverKeys::SpecialEventSecondsLeft);
    _event.Save(Saver());
  }
  void ShowLook() const {
    auto look = IsUnlocked() ? SpecialEventViewType::Unlocked : SpecialEventViewType::Locked;
    Button().SetState(look);
    Screen().SetState(look);
  }

  static SpecialEventButtonView& Button() { return *Hud().SpecialEventBtn; }
  static SpecialEventScreen& Screen() { return UIMain::Get().GetWindow<SpecialEventScreen>(); }

  State _event;
};
static const NamedComponent<Processor> specialEvent("Bridge.SpecialEvent");

}  // namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1
