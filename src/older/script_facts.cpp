/*
 * Offers scripts six named facts about the older game, each worked out as text at the moment it is
 * asked for.
 */
#include "engine/script/script.h"
#include "older/challenge/challenge.h"
#include "older/game.h"

namespace Vadirivu::Older {

/// Of the older game, as long as it is played.
static Engine::Script::Fact Tell(const char* name, std::function<std::string()> fact) {
  // Checked at each call and before the fact runs, as several facts reach through the game and
  // would find nothing there.
  return {name, [fact] { return &Game::Get() == &None<Game>() ? "none" : fact(); }};
}
static const ChallengeProgress& Burst() {
  return Game::Get().Challenge().Progress();
}
static const auto facts = {
    Tell("olderLevel", [] { return std::to_string(LevelNumber::Get()); }),
    Tell("olderGems", [] { return std::to_string(Gems().Get()); }),
    Tell("olderKeys", [] { return std::to_string(Keys().Get()); }),
    Tell("olderBursts", [] { return std::to_string(Burst().Crashes()); }),
    Tell("olderThing", [] { return Burst().Current().name; }),
    Tell("olderOnItem", [] { return std::to_string(Burst().OnItem()); }),
};

}  // namespace Vadirivu::Older
