/*
 * Creates things of the challenge in front of the board and bursts or strains them on demand. What
 * is burst hangs on the game and removes itself after 2.8 seconds, while the one to be thrown
 * hangs on the level and stays until it is switched off or the level goes.
 */
#include "older/challenge/challenge.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"

// Things burst without bands.

namespace Vadirivu::Older {

namespace {

using Debug::Page;

std::set<int> shown;  // those whose burst was seen since the program began

/// Before the board, and gone soon.
void Burst(int item, const Vector3& place) {
  auto& thing = Game::Get().Challenge().CreateItem(item, Game::Get().Object());
  thing.Root().SetPosition(place);
  thing.Crush();
  shown.insert(item);
  Engine::Sequence::New().AppendInterval(2.8f).SetTarget(thing).OnComplete(
      [&thing] { thing.Object().Destroy(); });
}
constexpr Vector3 middle{-2, 0, 0};

/// Things that normally come only once, side by side.
void BurstOnce(const std::vector<int>& items) {
  // Centres the line: three things get -3, 0 and 3, a single one 0. One that was already shown
  // still takes its place, which stays empty.
  float side = -1.5f * static_cast<float>(items.size() - 1);
  for (int item : items) {
    if (!shown.contains(item)) Burst(item, middle + Vector3(0, 0, -side));
    side += 3;
  }
}
int Next(const char* pool) {
  return Game::Get().Challenge().Catalogue().Pool(pool).First();
}

Ref<RubberChallenge::Item> thrown;

const Debug::Rows tools("Tools", [](Page& page) {
  if (&Game::Get() == &None<Game>()) return;
  page.Button("Burst what is sold", [] { BurstOnce({Next("Common"), Next("Rare"), Next("Reward")}); });
  page.Button("Burst what comes next", [] { BurstOnce({Next("Fixed")}); });
  page.Button("Burst the current thing", [] { BurstOnce({Game::Get().Challenge().Progress().Item()}); });
  page.Button("Burst the first thing", [] { Burst(0, middle); });
  page.Button("Burst all things", [] {
    int count = static_cast<int>(Game::Get().Challenge().Catalogue().things.size());
    // Two columns, filled row by row: things 0 and 1 stand at height 3, 2 and 3 at 0, 4 and 5 at
    // -3.
    for (int i = 0; i < count; ++i) Burst(i, middle + Vector3(0, 3 - 3 * (i / 2), i % 2 ? -1.5f : 1.5f));
  });
  page.Switch(
      "Thing to be thrown", [] { return static_cast<bool>(thrown); },
      [](bool isOn) {
        // Switching on also removes the last one, so there is at most one.
        if (thrown) thrown->Object().Destroy();
        thrown = {};
        if (!isOn) return;
        auto& challenge = Game::Get().Challenge();
        thrown = challenge.CreateItem(challenge.Progress().Item(), Game::Get().Level().Object());
        thrown->Root().SetPosition(middle);
        thrown->Strain(0.5f);
      });
  // The page has these buttons just when a thing hangs there while it is built.
  if (!thrown) return;
  page.Button("Relax it", [] { thrown->Relax(0.25f); });
  page.Button("Throw its pieces", [] { thrown->Crush(); });
  page.Button("Put them back", [] { thrown->Reset(); });
});

}  // namespace

}  // namespace Vadirivu::Older
