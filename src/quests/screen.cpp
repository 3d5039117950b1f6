/*
 * Shows the quests of the board as rows, with a road that leads to a chest, and lets the player
 * claim both. A loop opens the screen, draws it without animation, then draws it again with
 * animation when the board reports a change; clicks go to the board, and the rows follow from its
 * state. Rows belong to slots and not to quests, so a quest that is replaced hides in its row and
 * the next one appears there. Pressing the chest ends the wait, and its prize comes last.
 */
#include "quests/screen.h"

#include "engine/core/at_end.h"
#include "rewards/open_chest.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/sounds.h"
#include "shell/loops.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::Quests {

static const NamedComponent<QuestRow> questRow("Quests.Row");
static const NamedComponent<QuestScreen> screen("Quests.Screen");

void QuestRow::OnInit() {
  bar->ShowImmediately();
  claimButton->BlockAnimationsOnNonInteractable = true;
}

void QuestRow::Show(const Quest& quest, bool isAnimated) {
  auto& data = quest.data;
  // Kept for WriteTitle and Shows, so the quest must live as long as its row refers to it. The
  // count lets Shows notice a restart, when it falls from 10 to 0.
  _quest = &quest;
  _count = quest.Count();
  WriteTitle();
  icon->sprite = data.icon;
  claimSign->text = fmt::format("+{}<sprite=0>", data.gems);
  bar->SetMultiplier(static_cast<float>(data.target));
  // 3 of 10 fills 0.3 of the bar, and 12 of 10 stops at 1. A target of 0 would otherwise divide by
  // zero.
  float part =
      std::min(static_cast<float>(quest.Count()) / static_cast<float>(std::max(data.target, 1)), 1.f);
  isAnimated ? void(bar->SetValue(part, 0.4f, Engine::Ease::OutSine)) : bar->SetValueImmediately(part);

  bool isClaimed = quest.Progress() == Progress::Collected, isReady = quest.Progress() == Progress::Completed;
  claimPlate->paint = claimSign->paint = isReady || isClaimed ? "green" : "grey";
  claimButton->SetInteractable(isReady);
  auto set = [isAnimated](View& view, bool isShown) {
    if (!isAnimated) return SetShowHideImmediately(view, isShown);
    isShown ? view.Show() : view.Hide();
  };
  set(*claimButton, !isClaimed);
  set(*check, isClaimed);
}

void QuestRow::WriteTitle() {
  title->text = OmbKitWrapper::GetLocalizedString(_quest->data.title, _quest->data.target);
}

void QuestScreen::OnInit() {
  panel->ShowImmediately();
  road->Init();
}

void QuestScreen::ShowTime(TimeSpan time) {
  // Both clocks are set, since the splash takes over from the timer once the chest is taken.
  for (auto* clock : std::initializer_list<LabelWrapper*>{&*timer, &lockSplash->Timer()})
    clock->SetTime(time, {}, false, false);
  for (auto& row : _rows) row->WriteTitle();  // the language may have changed
}

void QuestScreen::Refresh(const Board& board, bool isAnimated) {
  auto& slots = board.Slots();
  while (_rows.size() < slots.size()) {
    auto& row = rowTemplate.Clone(list->Object());
    row.Object().SetName(fmt::format("Quest{}", _rows.size() + 1));
    row.Init();
    row.ShowImmediately();
    // The row isn't in the list yet, so the list's size is still the index of its own slot.
    row.Show(*slots[_rows.size()], false);
    _rows.push_back(row);
  }
  for (std::size_t i = 0; i < slots.size(); ++i) {
    // With animation, a row that shows another quest, or the same one begun anew, has to leave
    // first. One that is already leaving is skipped, or a second change within the delay would
    // start a second Replace.
    if (!isAnimated || _rows[i]->Shows(*slots[i])) {
      _rows[i]->Show(*slots[i], isAnimated);
    } else if (!_rows[i]->isLeaving) {
      Replace(_rows[i], i).Forget();
    }
  }

  constexpr float roadHeight = 270;
  // The active day object also tells that the window hasn't shrunk yet. Without that check each
  // Refresh would take off another 270.
  if (!board.IsDaily() && day->IsActive()) {
    day->SetActive(false);
    list->SetOffsetMax({list->OffsetMax().x, 0});
    auto& window = panel->Object().Get<Engine::Rectangle>();
    window.SetHeight(window.Height() - roadHeight);
  }
  int claimed = board.ClaimedCount();
  doneText->text =
      OmbKitWrapper::GetLocalizedString("quests_done", fmt::format("{}/{}", claimed, slots.size()));
  isAnimated ? road->SetPointsProgress(claimed) : road->SetPointsProgressImmediately(claimed);
  isAnimated ? ShowChestLater().Forget() : ShowChest(board.ChestState(), false);
}

/// The last step is still seen to hop.
Task<> QuestScreen::ShowChestLater() {
  co_await Delay(0.3f, Token());
  // Asks the board again after the delay, as the chest may have changed meanwhile.
  ShowChest(Board::Get().ChestState(), true);
}
void QuestScreen::ShowChest(Board::Chest chest, bool isAnimated) {
  // Nothing restarts while the state is the same. At first _chest is empty and equals no state, so
  // the first call draws everything.
  if (std::exchange(_chest, chest) == chest) return;
  using enum Board::Chest;
  auto set = [isAnimated](View& view, bool isShown) {
    if (!isAnimated) return SetShowHideImmediately(view, isShown);
    isShown ? view.Show() : view.Hide();
  };
  steps->SetActive(chest != Ready);
  if (auto* row = timer->Object().Parent()) row->SetActive(chest != Taken);  // then the splash tells it
  set(*chestButton, chest == Ready);
  set(road->Chest().Checkmark(), chest == Taken);
  chest == Ready ? road->Chest().ShowRays() : road->Chest().HideRaysImmediately();
  chest == Ready ? chestButton->StartBounce() : chestButton->StopBounce();
  chest == Taken ? lockSplash->Show() : lockSplash->Hide();
}

/// The task gives way to the next one, in the same frame, so that the rows below stay where they are.
Task<> QuestScreen::Replace(Ref<QuestRow> row, std::size_t slot) {
  // Set before the wait, so that a Refresh in the meantime already sees it.
  row->isLeaving = true;
  co_await Delay(0.3f, Token());
  row->Hide().OnComplete([row, slot] {
    if (!row) return;
    row->isLeaving = false;
    // Reads the slot when the row is hidden, so it shows the quest that is there by then.
    row->Show(*Board::Get().Slots()[slot], false);
    // QuestRow::Show hides the base method of that name, so it has to be named in full.
    row->View::Show();
  });
}

/// Until the player closes the screen, or anything else hides it.
class OpenQuests final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    auto& screen = UIMain::Get().GetWindow<QuestScreen>();
    auto& board = Board::Get();
    ShowUntil(screen, t);
    board.isWatched = true;
    // Resets the flag at the early returns below too.
    Engine::AtEnd leave([&board] { board.isWatched = false; });
    screen.panel->ShowImmediatelySafe();
    screen.Refresh(board, false);
    screen.closeBtn->ShowImmediately();
    board.Changed.Subscribe(t, [&] { screen.Refresh(board, true); });
    // Comes after the first Refresh, which makes the rows. The handler takes the slot by value, as
    // the quest in it may change while the screen is open.
    for (std::size_t i = 0; i < screen.Rows().size(); ++i)
      screen.Rows()[i]->claimButton->OnClickEvent.Subscribe(t, [&, i] { Claim(screen, board, i); });
    ShowTime(t).Forget();

    bool isChestOpened = false;
    screen.chestButton->OnClickEvent.Subscribe(t, [&] { isChestOpened = true; });
    CancellationSource close(t);
    // Ends on the close button, on a pressed chest, or when something else has hidden the screen;
    // the flag tells the chest from the other two.
    auto closed = AsyncWaitForClickUnless(
        *screen.closeBtn, [&] { return isChestOpened || !screen.IsVisible(); }, close.Token());
    co_await closed;
    if (!isChestOpened) co_return;
    auto prize = board.TakeChest();
    if (!prize.skin.isFound && prize.gems == 0) co_return;
    co_await Sprocklet::ShowChest(*screen.panel, ChestUtility::ChestType::Red, prize.skin, prize.gems, t);
  }

  /// Paid at once; the gems fly afterwards.
  static void Claim(const QuestScreen& screen, Board& board, std::size_t slot) {
    int gems = board.Claim(slot);
    // Nothing was paid, so there is neither sound nor flight.
    if (gems == 0) return;
    Sound::PlaySound(SoundType::GetGems);
    auto& transporter = *screen.gemsTransporter;
    transporter.StartPoint().SetPosition(screen.Rows()[slot]->claimButton->Rect->Center());
    Helpers::RewardsHelper::GemsHelper(transporter, "").AsyncAnimateGemsAddition(gems, 20, 0.05f).Forget();
  }

  static Task<> ShowTime(CancellationToken t) {
    for (;;) {
      UIMain::Get().GetWindow<QuestScreen>().ShowTime(Board::Get().UntilTomorrow());
      co_await Delay(1, t);
    }
  }
};
static const NamedComponent<OpenQuests> openQuests("Quests.Open");

}  // namespace Vadirivu::Quests
