#include "puzzle/challenges/event/event.h"
#include "puzzle/hud/hud.h"
#include "shell/game.h"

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

/// Offers the special event once. It opens a while after the player has first seen its button, and is over
/// another while after he has seen it open: what passes beside a level, or while the game is closed, takes
/// nothing from him. Whoever has started it by then, plays it to its end.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  static constexpr auto untilUnlocked = 30 * DateTime::Second, untilOver = 30 * DateTime::Second;

  void OnInit() override {
    using namespace Tornquil::RemoteConfig;
    if (RemoteConfig::GetConfig<LevelConfig>().SpecialEvent == 1) Offer(Token()).Forget();
  }

  Task<> Offer(CancellationToken t) {
    if (!IsOffered()) co_return;
    ShowLook();
    while (IsOffered()) {
      if (!_event.isInited) {
        co_await WaitUntilSeen(t);
        StartClock();
      }
      auto left = (IsUnlocked() ? _event.eventEndTime : _event.unlockTime) - DateTime::Now();
      if (left > std::max(untilUnlocked, untilOver)) {  // the clock was wrong when it began
        _event.Reset();
        _event.Save(Saver());
        ShowLook();
      } else if (left >= 0) {
        for (auto* timer : {&*Screen().Timer, &*Button().Timer})
          timer->SetTime(TimeSpan(static_cast<double>(left) / DateTime::Second),
                         {.hours = false, .doubleDigits = false}, false, false);
        co_await Delay(1, t);
      } else if (IsUnlocked()) {
        _event.state = SpecialEventState::Ended;
        _event.Save(Saver());
      } else {
        co_await WaitUntilSeen(t);
        _event.state = SpecialEventState::Unlocked;
        _event.eventEndTime = DateTime::Now() + untilOver;
        _event.Save(Saver());
        ShowLook();
      }
    }
    Button().Hide();
    Screen().Hide();
  }
  static Task<> WaitUntilSeen(CancellationToken t) {
    co_await WaitUntil([] { return Button().IsVisible(); }, t);
  }

  /// The player may have started it since the last look.
  bool IsOffered() {
    _event.Load(Saver());
    bool isOffered = _event.state == SpecialEventState::None || IsUnlocked();
    if (std::exchange(_event.canShow, isOffered) != isOffered) _event.Save(Saver());
    return isOffered;
  }
  bool IsUnlocked() const { return _event.state == SpecialEventState::Unlocked; }

  void StartClock() {
    auto now = DateTime::Now();
    _event.showDay = now.Date();
    _event.unlockTime = now + untilUnlocked;
    _event.eventEndTime = _event.unlockTime + untilOver;
    _event.isInited = true;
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
