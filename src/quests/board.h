#pragma once

#include "framework/module.h"
#include "quests/quest.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "toolkit/date_time.h"
#include "toolkit/text.h"

namespace Vadirivu::Quests {

/// The tasks of today. A chest waits for players who have done them all, and new quests come at midnight of
/// the player's own clock. Another variant has no days: each quest is followed by the next one at once.
///
///   Board::Get().Count(QuestKind::Levels);
///   ...
///   int gems = board.Claim(0);       // paid and saved; let them fly
class Board final : public ModuleProcessorBase<IModuleProcessor<>> {
 public:
  static Board& Get();

  /// In the order of the board. None before the first level is won.
  const std::vector<Quest*>& Slots() const { return _slots; }
  bool IsDaily() const;
  int ClaimedCount() const;

  void Count(QuestKind kind, int amount = 1, CollectionType color = {});
  /// A level begins anew: bands of an abandoned attempt don't count.
  void BeginAttempt();
  void EndAttempt();

  /// 0 when there is nothing to claim.
  int Claim(std::size_t slot);

  enum class Chest { Closed, Ready, Taken };
  Chest ChestState() const;
  struct ChestPrize {
    ChestUtility::LockedSkin skin;  // or else gems
    int gems = 0;
  };
  /// The player has it at once.
  ChestPrize TakeChest();
  /// Until new tasks come.
  TimeSpan UntilTomorrow() const;
  /// No day ends before the player's eyes: he would lose the chest that he is about to open.
  bool isWatched = false;

  /// Something can be claimed.
  bool HasReward() const;
  Signal<> Changed;

  FIELDS(quests, start, minutesAhead, chestGems, income)

 private:
  void OnInit() override;
  void OnTick(float deltaTime) override;
  void Open();
  bool Add(QuestKind kind, int amount, CollectionType color = {});
  void PassDay();
  void PutNext(std::size_t slot);
  Quest* Find(int id);
  DateTime Today() const;
  void Load();
  void Write();

  std::vector<QuestData> quests;
  std::vector<int> start;  // their ids on the first day
  int minutesAhead = 0;    // so much before midnight the day ends
  int chestGems = 50;      // when no skin is left
  ToolKit::SoftCurrencyKey income;

  std::vector<std::unique_ptr<Quest>> _quests;
  std::vector<Quest*> _slots;
  struct State final : ToolKit::StateBase {
    std::vector<int> activeQuestsIds;  // of the slots
    DateTime lastReloadDay;
    bool isRewardCollected = false;
    bool isDaily = true;  // the others have only slots

    int Version() const override { return 1; }
    void VisitState(Engine::FieldVisitor& visitor) override;
    void OnReset() override;
  };
  State _state;
  bool _isOpen = false, _isDotShown = false;
};

}  // namespace Vadirivu::Quests
