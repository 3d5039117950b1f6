#pragma once

#include "quests/board.h"
#include "ui/views/buttons.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/road.h"
#include "ui/widgets/small_views.h"

namespace Vadirivu::Quests {

/// A task with its progress, and what it pays.
class QuestRow : public View {
 public:
  void Show(const Quest& quest, bool isAnimated);
  /// A task that follows itself begins anew, which makes it another one.
  bool Shows(const Quest& quest) const { return _quest == &quest && quest.Count() >= _count; }
  void WriteTitle();
  bool isLeaving = false;
  Ref<ButtonView> claimButton;
  FIELDS_OF(View, icon, title, bar, claimButton, claimPlate, claimSign, check)

 protected:
  void OnInit() override;

 private:
  Ref<Engine::Image> icon, claimPlate;
  Ref<Engine::Label> title, claimSign;
  Ref<ProgressBarBase> bar;
  Ref<View> check;
  const Quest* _quest = nullptr;
  int _count = 0;
};

/// All tasks of the board, a row for each, and the road to the chest.
class QuestScreen : public ScreenView {
 public:
  void Refresh(const Board& board, bool isAnimated);
  void ShowTime(TimeSpan time);
  /// One for each task, in their order.
  const std::vector<Ref<QuestRow>>& Rows() const { return _rows; }

  Ref<ButtonView> closeBtn, chestButton;
  Ref<View> panel;
  Ref<Vadirivu::GemsTransporter> gemsTransporter;
  FIELDS_OF(ScreenView, closeBtn, chestButton, panel, gemsTransporter, list, rowTemplate, day, doneText,
            timer, road, steps, lockSplash)

 protected:
  void OnInit() override;

 private:
  Task<> Replace(Ref<QuestRow> row, std::size_t slot);
  Task<> ShowChestLater();
  void ShowChest(Board::Chest chest, bool isAnimated);

  Ref<Engine::Rectangle> list;
  Template<QuestRow> rowTemplate;
  Ref<SceneObject> day;
  Ref<Engine::Label> doneText;
  Ref<UITextComponent> timer;
  Ref<Road> road;
  Ref<SceneObject> steps;  // of the road, until the chest waits
  Ref<QuestsLockSplash> lockSplash;
  std::vector<Ref<QuestRow>> _rows;
  std::optional<Board::Chest> _chest;  // as it is shown
};

}  // namespace Vadirivu::Quests
