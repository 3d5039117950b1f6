#pragma once

#include <unordered_map>

#include "engine/core/signal.h"
#include "engine/core/vector.h"

namespace Engine {

NAMED_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)

/// Whatever wants to know whether a finger taps, drags or only rests asks it here: nobody else measures how far it has gone,
/// or for how long it stays.
struct Touch {
  int finger = 0;
  TouchPhase phase = TouchPhase::Began;
  Vector2 position{0};  // pixels from the lower left of the screen
  Vector2 start{0};     // where it came down
  Vector2 moved{0};     // in this frame
  float seconds = 0;    // since it began
  /// Further than a finger that taps: it drags. Old hands tremble.
  bool hasMoved = false;
  bool isAlone = true;  // no other finger has come down since
  bool isQuick = true;  // for less than a second there, and no other finger came with it or after it
  float stays = 0;      // seconds since it last went further than it may tremble
  Vector2 stay{0};      // where

  bool IsDown() const { return phase < TouchPhase::Ended; }
  /// Whether it goes that far in this frame.
  bool IsGoing() const { return hasMoved && stays == 0; }
  /// It only holds the device, or something on the screen.
  bool IsResting() const { return stays >= 1; }
  /// A hand that rests on the glass while others play.
  bool IsPalm() const { return seconds >= 1 && !isAlone; }
};

/// What the fingers do. `Phase::Input` fixes it for the whole frame. The left mouse button is finger 0.
///
/// Every touch shows each of its beginning and its end in a frame of its own, even when both came in one. What it still went
/// is seen before its end, so nobody loses the last stretch of a quick finger, however long the frames are. A tap in a test:
///
///   Input::Get().Press(0, {270, 480});
///   Input::Get().Release(0);
class Input {
 public:
  static Input& Get();

  /// In the order in which they began.
  const std::vector<Touch>& Touches() const { return _touches; }
  const Touch* Find(int finger) const;
  bool IsAnyDown() const;
  /// Whether a finger does something: a hand that holds the device may rest on the glass all the while.
  bool IsAnyBusy() const;
  /// Also while no button is held. Fingers take it along.
  Vector2 MousePosition() const { return _mouse; }
  /// Of this frame; 1 is one notch away from the player.
  float Wheel() const { return _wheel; }
  /// Letters, in `Phase::Input`. "\b" takes the last one back, "\n" is the end, and "\x1b" the way out.
  Signal<const std::string&> Typed;
  bool wantsText = false;  // then a phone shows its keyboard

  // The window, a script or a test calls these, at any time.

  void Press(int finger, Vector2 position);
  void Move(int finger, Vector2 position);
  void Release(int finger);
  void Cancel();  // all touches: the window has lost the player
  void MoveMouse(Vector2 position) { _nextMouse = position; }
  void TurnWheel(float notches) { _nextWheel += notches; }
  void Type(std::string letters) { _letters.push_back(std::move(letters)); }
  /// Gives each touch a new number, as screens do: so scripts find whoever waits for finger 0.
  bool isTouchScreen = false;
  /// Whether the screen can be touched at all, or a mouse does everything.
  bool hasFingers = true;
  /// As if nothing had ever been touched.
  void Reset();

 private:
  Input();
  void BeginFrame();
  void Judge(Touch& touch) const;
  void Tell(int finger, TouchPhase phase, Vector2 position);
  int NumberOf(int finger);

  std::vector<Touch> _touches, _told;
  std::vector<std::string> _letters;
  std::unordered_map<int, int> _numbers;
  int _lastNumber = 0;
  Vector2 _mouse{0}, _nextMouse{0};
  float _wheel = 0, _nextWheel = 0;
};

}  // namespace Engine
