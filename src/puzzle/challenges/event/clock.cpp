#include "engine/input/input.h"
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

/// Offers the special event once. Some seconds after the player has first seen its button it opens, wherever he plays
/// meanwhile. After as many more it is over: of those, only the ones count in which he is at the map or at its screen, and has
/// just touched it. So it doesn't end while he ponders over a board, or while his telephone lies there. Whoever has started it by
/// then, plays it to its end.
class Processor final : public ActivatableProcessorBase<IProcessor> {
  static constexpr int seconds = 30;
  static constexpr double attention = 10;  // seconds after a touch

  void OnInit() override {
    using namespace Tornquil::RemoteConfig;
    if (RemoteConfig::GetConfig<LevelConfig>().SpecialEvent != 1) return;
    Offer(Token()).Forget();
    WatchTouches(Token()).Forget();
  }

  Task<> WatchTouches(CancellationToken t) {
    for (;; co_await NextFrame(t))
      if (Engine::Input::Get().IsAnyBusy()) _touched = Engine::FrameLoop::Get().Now();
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
      if (Button().IsVisible() && (IsUnlocked() || left > seconds - 4)) Button().EnableAttention(1);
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
    if (_event.isInited && !IsUnlocked()) return true;
    bool isSeen = Screen().IsVisible() || (Button().IsVisible() && !InputBlock::IsAny());
    if (!IsUnlocked()) return isSeen;
    bool isThere = Screen().IsVisible() || UIMain::Get().GetWindow<LevelMenuScreen>().IsVisible();
    return isSeen && isThere && Engine::FrameLoop::Get().Now() - _touched < attention;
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
  double _touched = -attention;
};
static const NamedComponent<Processor> specialEvent("Bridge.SpecialEvent");

}  // namespace Vadirivu::Sprocklet::Game::Bridge::SpecialEvent::V1
