#pragma once

#include "engine/ui/label.h"
#include "ui/views/view.h"

// A pointer that runs over multipliers until the player stops it:
//
//   { "template": "ui/roulette.json",
//     "components": { "Roulette": { "config": { "rouletteMults": [2, 4, 6, 4, 2] } } } }
//
//   roulette->SetupSlotPassesBeforeStop(Random::Get().Int(5, 11));
//   roulette->Roll();
//   co_await UIHelper::AsyncWaitForClick(t, *button);
//   EventAwaiter<int> stopped;
//   roulette->OnRouletteStop.Subscribe(t, stopped);
//   roulette->StopRoll();
//   gems *= co_await stopped.WaitCall(t);

namespace Vadirivu {

struct RouletteConfig {
  float moveBetweenTwoSlotsDuration = 0.22f;  // while it runs
  float slotTimeEnd = 0.18f;                  // while it stops; each slot is lit as long
  Engine::Curve mainTweenCurve;               // bends the time of its way there and back
  bool shuffleMults = false;
  std::vector<int> rouletteMults{2, 3, 5, 3, 2};
  std::vector<std::string> paints{"blue", "green", "purple", "pink", "yellow"};  // of x2, x3 ... x6 and more

  FIELDS(moveBetweenTwoSlotsDuration, slotTimeEnd, mainTweenCurve, shuffleMults, rouletteMults, paints)
};

class RouletteSlot : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Fill(int multiplier, const std::string& paint);
  int Multiplier() const { return _multiplier; }

  void ClearAttention();
  void SlotAttention(float seconds);      // the pointer passes
  void SlotLastAttention(float seconds);  // it stops here: the frame stays

  FIELDS(text, background, frame)

 private:
  void Punch(float seconds, float delay);

  Engine::OptionalRef<Engine::Label> text;
  Engine::OptionalRef<Engine::Image> background, frame;
  int _multiplier = 2;
  Engine::OwnedTween _light{Token()}, _punch{Token()};
};

class Roulette : public View {
 public:
  /// The multiplier under the pointer.
  Signal<int> OnRouletteStop;

  /// From the first slot on.
  void Roll();
  /// The pointer stands still where it is, as long as a film decides whether it stops there.
  void SetHeld(bool isHeld);
  /// The pointer passes some more slots and stops. Ignored unless it runs. Returns at once where it will
  /// stop.
  int StopRoll();
  void SetupSlotPassesBeforeStop(int passes) { _passesBeforeStop = passes; }
  bool IsRolling() const { return _isRolling; }
  int CurrentSlot() const { return _current; }

  FIELDS_OF(View, config, slots, pointer)

 protected:
  void OnInit() override;
  void OnBeforeShow() override;
  void OnAfterHide() override;

 private:
  void PrepareForRoll();
  void Stop();
  /// Lets the pointer go on by so many slots. It turns round at the ends.
  Engine::Sequence Travel(int steps, float seconds);
  int Count() const { return static_cast<int>(slots.size()); }

  Asset<RouletteConfig> config;
  std::vector<Ref<RouletteSlot>> slots;  // from the left, 100 apart as their parent sees them
  Ref<Engine::Rectangle> pointer;
  int _current = 0, _goal = 0, _direction = 1, _passesBeforeStop = 1;
  bool _isRolling = false;
  Engine::OwnedTween _move{Token()};
};

}  // namespace Vadirivu
