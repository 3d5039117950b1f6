/*
 * Lets scripts read which quests are on the board and how many are claimed, and adds a debug
 * button that fills them all.
 */
#include "engine/script/script.h"
#include "quests/board.h"
#include "services/debug/rows.h"

namespace Vadirivu::Quests {

/// "1-12-22-32": those of today.
static const Engine::Script::Fact quests("quests", [] {
  std::string ids;
  for (auto* quest : Board::Get().Slots()) ids += (ids.empty() ? "" : "-") + std::to_string(quest->data.id);
  return ids;
});
static const Engine::Script::Fact claimed("claimed",
                                          [] { return std::to_string(Board::Get().ClaimedCount()); });

static const Debug::Rows rows("Quests", [](Debug::Page& page) {
  page.Button("Finish all quests", [] {
    // Asks for the full target instead of what is lacking, so the present count needn't be known.
    for (auto* quest : Board::Get().Slots())
      Board::Get().Count(quest->data.kind, quest->data.target, quest->data.color);
  });
});

}  // namespace Vadirivu::Quests
