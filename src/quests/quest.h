#pragma once

#include "engine/ui/sprite.h"
#include "services/progress/shop_items.h"
#include "services/saving/state_save_loader.h"

namespace Vadirivu::Quests {

NAMED_ENUM(QuestKind, Gems, Bands, Things, Challenges, Levels, Skins, Ads)

using Tornquil::Shop::CollectionType;

/// One line of `quests/quests.json`.
struct QuestData {
  int id = 0;
  QuestKind kind{};
  CollectionType color{};  // of bands
  int target = 1, gems = 0;
  std::string title;  // key of its text, where "^" is the target
  Engine::Sprite icon;
  int next = 0;  // takes its place afterwards; by default it comes again itself
  FIELDS(id, kind, color, target, gems, title, icon, next)
};

NAMED_ENUM(Progress, InProgress, Completed, Collected)

struct QuestState final : ToolKit::StateBase {
  Quests::Progress Progress{};
  int Count = 0;
  int Version() const override { return -7; }
  STATE_FIELDS(Progress, Count)

 protected:
  void OnReset() override { Progress = Quests::Progress::InProgress, Count = 0; }
};

/// A quest that counts while it is on the board. Its changes reach the disk with the next save.
class Quest {
 public:
  explicit Quest(const QuestData& data);

  const QuestData& data;
  Quests::Progress Progress() const { return _saved.State.Progress; }
  int Count() const { return _saved.State.Count; }

  void Add(int amount);
  /// False when there is nothing to claim, or no more.
  bool Claim();
  /// From the beginning.
  void Restart();

  /// An abandoned attempt at a level takes back what it has counted, but not rewards that were already
  /// claimed.
  void BeginAttempt();
  void EndAttempt();

 private:
  void Judge();

  Shared::Saver::StateSaveLoader<QuestState> _saved;
};

}  // namespace Vadirivu::Quests
