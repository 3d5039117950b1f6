/*
 * Puts the stage of each race into one word, for scripts and for a debug page. The page can also
 * join a race or credit a level, whether or not the race is unlocked.
 */
#include "engine/script/script.h"
#include "races/race.h"
#include "services/debug/rows.h"

// What developers and scripts see of the races.

namespace Vadirivu::Races {

static std::string Describe(RaceKind kind) {
  auto& race = FindRace(kind);
  if (!race.IsJoined()) return "none";
  // The goal is asked before the end, as both can hold: at the goal in place 2 is won, in place 4
  // lost.
  return race.HasReachedGoal() ? race.Place() <= 3 ? "won" : "lost"
         : race.IsFinished()   ? "finished"
                               : "running";
}
static const Engine::Script::Fact duckRace("duckrace", [] { return Describe(RaceKind::Duck); });
static const Engine::Script::Fact balloonRace("balloonrace", [] { return Describe(RaceKind::Balloon); });
/// Whether the others have won a level in any race.
static const Engine::Script::Fact rivals("rivals", [] {
  for (auto kind : {RaceKind::Duck, RaceKind::Balloon})
    for (auto& racer : FindRace(kind).State().Racers)
      if (!racer.IsPlayer && racer.CurrentProgress > 0) return "ahead";
  return "waiting";
});

static const Debug::Rows rows("Races", [](Debug::Page& page) {
  for (auto [name, kind] :
       {std::pair("Duck race", RaceKind::Duck), std::pair("Balloon race", RaceKind::Balloon)}) {
    page.Fact(name, [kind] { return Describe(kind); });
    page.Button(fmt::format("Join the {} anew", kind == RaceKind::Duck ? "ducks" : "balloons"),
                [kind] { FindRace(kind).Join(); });
    page.Button(fmt::format("A level more for {}", kind == RaceKind::Duck ? "ducks" : "balloons"), [kind] {
      // Credit ignores the level it counted last, so each press brings a new number, from one
      // counter for both races.
      static int level = 100000;
      FindRace(kind).Credit(level++);
    });
  }
});

}  // namespace Vadirivu::Races
