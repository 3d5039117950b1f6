/*
 * Keeps the commands and facts that static objects register at the start, and plays text files
 * made of them. `Play` first reads the whole file, looks up each name and compares the count of
 * its words with the usage, and runs nothing if that gives mistakes. Then it awaits one command
 * after the other. The first that throws ends the script with its line, the reason and all facts.
 * `WaitFor` and `until` ask again in each frame, up to a deadline on the unscaled clock.
 */
#include "engine/script/script.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "engine/core/log.h"

namespace Engine::Script {

namespace {

struct Entry {
  std::string usage;
  Task<> (*run)(Words words);
};

// Made at the first call, as `Command` objects in other files may register before the statics of
// this file exist.
std::map<std::string, Entry>& Commands() {
  static std::map<std::string, Entry> commands;
  return commands;
}
std::map<std::string, std::function<std::string()>>& Facts() {
  static std::map<std::string, std::function<std::string()>> facts;
  return facts;
}

struct Line {
  std::string place;  // "play.txt:3: press PlayButton"
  const Entry* command;
  Words words;
};

/// How many words a command needs, and how many it takes: "LEFT RIGHT [SECONDS]: ..." are 2 and 3.
std::pair<std::size_t, std::size_t> WordsOf(const std::string& usage) {
  std::size_t needed = 0, most = 0;
  // Only what stands before the colon counts. A usage without one, like that of `kill`, gives 0
  // and 0.
  auto colon = usage.find(':');
  std::istringstream words(colon == std::string::npos ? "" : usage.substr(0, colon));
  for (std::string word; words >> word; ++most)
    if (word[0] != '[') ++needed;
  return {needed, most};
}

/// All mistakes are reported before anything is played.
std::vector<Line> Read(const std::string& file, std::string& mistakes) {
  std::vector<Line> lines;
  std::ifstream stream(file);
  // Some platforms open a directory as if it were a file, and it would then pass for a script
  // without lines.
  if (!stream || std::filesystem::is_directory(file)) mistakes = file + ": can't be read";
  int number = 0;
  for (std::string text; std::getline(stream, text);) {
    ++number;
    // Without a # `find` gives npos, and the whole text stays. Lines with nothing left are skipped
    // but counted, so that the numbers match the file.
    std::istringstream words(text.substr(0, text.find('#')));
    std::string name;
    if (!(words >> name)) continue;
    Line line{fmt::format("{}:{}: {}", file, number, name), nullptr, {}};
    for (std::string word; words >> word; line.words.push_back(word)) line.place += " " + word;

    auto command = Commands().find(name);
    if (command == Commands().end()) {
      mistakes += line.place + ": there is no such command. There are:\n";
      for (auto& [known, entry] : Commands()) mistakes += fmt::format("  {} {}\n", known, entry.usage);
      // An unknown name ends the reading here, while a wrong count of words only adds its message
      // and the reading goes on.
      return {};
    }
    auto [needed, most] = WordsOf(command->second.usage);
    if (line.words.size() < needed || line.words.size() > most)
      mistakes += fmt::format("{}: expected {} {}\n", line.place, name, command->second.usage);
    // Entries of a std::map stay where they are when others are added, so this pointer holds.
    line.command = &command->second;
    lines.push_back(std::move(line));
  }
  return lines;
}

}  // namespace

Command::Command(const char* name, const char* usage, Task<> (*run)(Words words)) {
  Commands()[name] = {usage, run};
}

Fact::Fact(const char* name, std::function<std::string()> tell) {
  Facts()[name] = std::move(tell);
}

std::string AllFacts() {
  std::string all;
  for (auto& [name, tell] : Facts()) all += fmt::format("{}{} {}", all.empty() ? "" : ", ", name, tell());
  return all;
}

float ToNumber(const std::string& word) {
  float number = 0;
  auto end = word.data() + word.size();
  auto [last, error] = std::from_chars(word.data(), end, number);
  // The whole word must be used up: "3x" fails, and so do an empty word, "inf", and "1e99", which
  // is too large for a float.
  if (last != end || error != std::errc() || !std::isfinite(number))
    throw Failure("\"" + word + "\" is no number");
  return number;
}

Task<> WaitFor(std::function<bool()> condition, float seconds, std::string otherwise) {
  double end = FrameLoop::Get().UnscaledNow() + seconds;
  // The condition comes before the clock, so it is asked once even with 0 seconds.
  while (!condition()) {
    if (FrameLoop::Get().UnscaledNow() >= end) throw Failure(otherwise);
    co_await NextFrame();
  }
}

Task<std::string> Play(std::string file) {
  std::string mistakes;
  auto lines = Read(file, mistakes);
  if (!mistakes.empty()) co_return mistakes;
  for (auto& line : lines) {
    std::string failure;
    try {
      co_await line.command->run(line.words);
    } catch (const std::exception& error) {
      failure = error.what();
    } catch (const Cancelled&) {
      failure = "what it waited for was cancelled";
    }
    if (!failure.empty()) co_return fmt::format("{}: {}\n  {}", line.place, failure, AllFacts());
  }
  co_return "";
}

// Commands for every game

static Task<> Wait(Words words) {
  co_await Delay(ToNumber(words[0]));
}
static const Command wait("wait", "SECONDS: of game time", Wait);

static float frameLength = 1 / 60.f;
float FrameLength() {
  return frameLength;
}
static Task<> Rate(Words words) {
  float rate = ToNumber(words[0]);
  if (rate < 1 || rate > 1000) throw Failure("there are 1 to 1000 frames a second");
  frameLength = 1 / rate;
  co_return;
}
static const Command rate("rate", "FRAMES: that come in a second from now on, 60 at first", Rate);

static Task<> Until(Words words) {
  auto fact = Facts().find(words[0]);
  if (fact == Facts().end()) throw Failure("nobody tells this fact");
  double end = FrameLoop::Get().UnscaledNow() + ToNumber(words[2]);
  // Facts are compared as texts: `until time 2.0 5` can succeed, but `until time 2 5` runs into
  // its deadline, as `time` is told with one decimal.
  while (fact->second() != words[1]) {
    if (FrameLoop::Get().UnscaledNow() >= end)
      throw Failure(fmt::format("{} is {} after {} seconds", words[0], fact->second(), words[2]));
    co_await NextFrame();
  }
}
static const Command until("until", "FACT VALUE SECONDS: waits until the game tells so, at most so long",
                           Until);

/// Like a phone that needs the memory: only saved data survives.
static Task<> Kill(Words) {
  // `_Exit` runs no destructors or exit handlers, so what C streams still hold is written out
  // first.
  std::fflush(nullptr);
  std::_Exit(0);
}
static const Command kill("kill", "ends the program at once", Kill);

static Task<> Tell(Words words) {
  fmt::print("TELL {}: {}\n", words[0], AllFacts());
  std::fflush(nullptr);
  co_return;
}
static const Command tell("tell", "LABEL: prints all facts behind it", Tell);

static Task<> KillLater(float seconds) {
  co_await Delay(seconds);
  co_await Tell({"doom"});
  co_await Kill({});
}
static Task<> Doom(Words words) {
  // The number is read before the task is let go, so a wrong one still fails this line of the
  // script.
  KillLater(ToNumber(words[0])).Forget();
  co_return;
}
static const Command doom("doom",
                          "SECONDS: goes on, but so much later tells all facts and ends the program at once",
                          Doom);

static const Fact now("time", [] { return fmt::format("{:.1f}", FrameLoop::Get().Now()); });

}  // namespace Engine::Script
