#include <chrono>
#include <thread>

#include "engine/core/random.h"
#include "engine/platform/window.h"
#include "older/challenge/challenge.h"
#include "older/game.h"
#include "older/level/level.h"
#include "services/debug/rows.h"

// Experiments for developers in the older game.

namespace Vadirivu::Older {

namespace {

using Debug::Page;

// Things burst without bands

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
  float side = -1.5f * static_cast<float>(items.size() - 1);
  for (int item : items) {
    if (!shown.contains(item)) Burst(item, middle + Vector3(0, 0, -side));
    side += 3;
  }
}
int Next(const char* pool) {
  return Game::Get().Challenge().Catalogue().Pool(pool).First();
}

// Slow frames

bool isSleepy = false;
void Sleep(bool isOn) {
  static std::optional<CancellationSource> sleeping;
  sleeping.reset();
  if (!(isSleepy = isOn)) return;
  sleeping.emplace();
  Engine::EachFrame(Phase::Update, sleeping->Token(), [] {
    std::this_thread::sleep_for(std::chrono::milliseconds(Engine::Random::Get().Int(4, 20)));
  });
}

Ref<SceneObject> hand;
bool isPointerShown = true;

const Debug::Rows tools("Tools", [](Page& page) {
  page.Switch("Slow frames", [] { return isSleepy; }, Sleep);
  if (&Game::Get() == &None<Game>()) return;
  page.Switch(
      "Hand at the pointer", [] { return static_cast<bool>(hand); },
      [](bool isOn) {
        if (hand) hand->Destroy();
        hand = {};
        if (isOn) hand = Template<>("older/hand.json").Clone(Game::Get().Object());
      });
  page.Switch(
      "Pointer of the system", [] { return isPointerShown; },
      [](bool isOn) { Engine::SetCursorShown(isPointerShown = isOn); });
  page.Button("Burst what is sold", [] { BurstOnce({Next("Common"), Next("Rare"), Next("Reward")}); });
  page.Button("Burst what comes next", [] { BurstOnce({Next("Fixed")}); });
  page.Button("Burst the current thing", [] { BurstOnce({Game::Get().Challenge().Progress().Item()}); });
  page.Button("Burst the first thing", [] { Burst(0, middle); });
  page.Button("Burst all things", [] {
    int count = static_cast<int>(Game::Get().Challenge().Catalogue().things.size());
    for (int i = 0; i < count; ++i) Burst(i, middle + Vector3(0, 3 - 3 * (i / 2), i % 2 ? -1.5f : 1.5f));
  });
});

}  // namespace

}  // namespace Vadirivu::Older
