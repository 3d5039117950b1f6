#include "engine/script/script.h"
#include "older/challenge/challenge.h"
#include "older/game.h"

namespace Vadirivu::Older {

using Engine::Script::Fact;

static std::string Tell(int number) {
  return &Game::Get() == &None<Game>() ? "none" : std::to_string(number);
}
static const Fact level("olderLevel", [] { return Tell(LevelNumber::Get()); });
static const Fact gems("olderGems", [] { return Tell(Gems().Get()); });
static const Fact keys("olderKeys", [] { return Tell(Keys().Get()); });
static const Fact bursts("olderBursts", [] {
  return &Game::Get() == &None<Game>() ? "none"
                                       : std::to_string(Game::Get().Challenge().Progress().Crashes());
});
static const Fact thing("olderThing", [] {
  return &Game::Get() == &None<Game>() ? "none" : Game::Get().Challenge().Progress().Current().name;
});
static const Fact onItem("olderOnItem", [] {
  return &Game::Get() == &None<Game>() ? "none" : std::to_string(Game::Get().Challenge().Progress().OnItem());
});

}  // namespace Vadirivu::Older
