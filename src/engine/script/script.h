#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "engine/core/vector.h"

// A script plays the game in place of a player: a list of lines such as `press PlayButton`, one after the
// other. Any part of the game adds words of its own, beside what they do:
//
//   static Task<> GoToLevel(Script::Words words) {...}
//   static const Script::Command level("level", "NUMBER: goes to a level", GoToLevel);
//   static const Script::Fact number("level", [] { return std::to_string(Progress().Level()); });

namespace Engine::Script {

using Words = std::vector<std::string>;  // behind the command's own

/// Ends a command that can't be done, with what the player would see instead.
struct Failure : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Command {
  /// The usage begins with the words that it needs, in capitals: "NUMBER: goes to a level". Those in brackets
  /// may be left out.
  Command(const char* name, const char* usage, Task<> (*run)(Words words));
};

/// A fact about the game. `until` waits for it.
struct Fact {
  Fact(const char* name, std::function<std::string()> tell);
};

/// For commands that wait: if the game never gets that far, the script fails instead of hanging.
Task<> WaitFor(std::function<bool()> condition, float seconds, std::string otherwise);

/// "level 3, screen Map": for messages.
std::string AllFacts();

/// Reads a number among the words of a command, or throws a `Failure` that says so.
float ToNumber(const std::string& word);

/// Touches a place of the screen, as `hand` and `tremble` say.
Task<> Tap(Vector2 place);

/// Of the frames that are played, in seconds: `rate` changes it.
float FrameLength();

/// Where `shot` puts its pictures; by default `build/pictures`. Without one, none are drawn.
void SetPicturesFolder(std::string folder);
/// Of the screen, as PNG.
Task<> TakePicture(std::string file);

/// Plays a file. It ends with an empty text, or with the line that failed and why.
Task<std::string> Play(std::string file);

}  // namespace Engine::Script
