/*
 * Fills the race screens from a Race. StandingsScreen::Open shows the screen and runs Refresh,
 * which sets the time and hands over to the virtual ShowRacers; ShowPlayer then turns the view to
 * the player. RowsScreen and BoardScreen supply these steps, the first with one row per
 * participant, the second with marks for the levels and ducks between them. On the board, rows of
 * marks and ducks are cached and found by index, so MakeMarks and MakeDucks must run before Paint
 * and the placing of ducks. The other screens take their texts and counts directly from the
 * caller.
 */
#include "races/screens.h"

#include "engine/ui/layout.h"
#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu::Races {

static const NamedComponent<StartScreen> start("Races.Start");
static const NamedComponent<JoinPlayersScreen> joinPlayers("Races.JoinPlayers");
static const NamedComponent<RowsScreen> rowsScreen("Races.Rows");
static const NamedComponent<BoardScreen> boardScreen("Races.Board");
static const NamedComponent<LevelMark> levelMark("Races.LevelMark");
static const NamedComponent<Duck> duckView("Races.Duck");
static const NamedComponent<WinScreen> win("Races.Win");

void StartScreen::Describe(const Race& race) {
  bool isShort = race.Kind() == RaceKind::Duck;
  raceDurationText->text = ToRaceTime(std::chrono::hours(race.Rules().DurationInHours), false, !isShort);
  raceDescriptionText->text = OmbKitWrapper::GetLocalizedString("race_goal", race.Rules().LevelsToComplete);
}

void JoinPlayersScreen::OnInit() {
  progressBar->ShowImmediately();
  playerJoined->ShowImmediately();
}
void JoinPlayersScreen::SetCount(int joined, int all) {
  progressBar->SetMultiplier(static_cast<float>(all));
  progressBar->SetValueImmediately(static_cast<float>(joined) / static_cast<float>(all));
  // A count of zero sets up the bar without a hop, so a caller can start from it.
  if (joined > 0) playerJoined->EnableAttention(1);
}

void StandingsScreen::OnBeforeHide() {
  RaceScreen::OnBeforeHide();
  HideAll(*closeButton, *continueButton, *youLoseView);
}
// The order matters. The lose view is hidden before Refresh, which takes a visible one as a sign
// that the end has already been shown. _isOpening lets the board skip its countdown and draw at
// once. ShowPlayer comes last, when the marks and ducks it scrolls over exist.
void StandingsScreen::Open(const Race& race, bool isOver) {
  raceDescriptionText->text = OmbKitWrapper::GetLocalizedString(goalText, race.Rules().LevelsToComplete);
  youLoseView->HideImmediately();
  ShowInLoop(*this);
  _isOpening = true;
  closeButton->ShowImmediately();
  continueButton->ShowImmediately();
  Refresh(race, isOver);
  ShowPlayer(race);
  _isOpening = false;
}
void StandingsScreen::Refresh(const Race& race, bool isOver) {
  timeText->text = isOver ? OmbKitWrapper::GetLocalizedString("race_finished")
                          : ToRaceTime(race.Remaining(), showsSeconds);
  ShowRacers(race, isOver);
  // The end is presented once: later calls find the lose view visible and stop here, so they don't
  // scroll the list back under the player's finger.
  if (!isOver || youLoseView->IsVisible()) return;
  youLoseView->Show();
  // The board has just changed its lower edge for a finished race, so the scroll position is set
  // again.
  ShowPlayer(race);
}

void RowsScreen::OnInit() {
  for (int id = 1; auto& row : rows) {
    row->ShowImmediately();
    // The first row gets no name here, and names start one behind the ids: row 2 asks for
    // "racer_1".
    if (id > 1) row->SetName(OmbKitWrapper::GetLocalizedString(fmt::format("racer_{}", id - 1)));
    ++id;
  }
}
void RowsScreen::ShowRacers(const Race& race, bool) {
  // The order of Racers is the ranking, while the row belongs to the participant. If participant 3
  // comes first in the list, rows[2] gets number 1 and moves to index 0.
  for (int place = 1; auto& racer : race.State().Racers) {
    // An id of 0 turns into a huge unsigned value and so fails the range check below, as an id
    // beyond the last row does.
    auto row = static_cast<std::size_t>(racer.ParticipantId - 1);
    int goal = race.Rules().LevelsToComplete;
    if (row < rows.size()) {
      racer.IsPlayer ? rows[row]->SetAsPlayer() : rows[row]->SetAsEnemy();
      rows[row]->SetProgress(std::min(racer.CurrentProgress, goal), goal).SetPlaceNumber(place);
      rows[row]->Object().SetPlace(place - 1);
    }
    // A racer without a row still takes up a place, so the numbers after him stay right.
    ++place;
  }
}

void Duck::SetIsPlayer(bool isPlayer) const {
  player->SetActive(isPlayer);
  enemy->SetActive(!isPlayer);
}

void Duck::Vary(int number) const {
  constexpr float golden = 0.618034f;  // neighbours lie far apart, and none over another
  float part = golden * static_cast<float>(number);
  // The fractional part lies from 0 up to 1, so the height runs from -40 to just under 110. Number
  // 0 gives -40, number 1 about 52.7 and number 2 about -4.6.
  enemy->Get<Engine::Rectangle>().SetAnchoredPosition({0, 150 * (part - std::floor(part)) - 40});
  // Without paints the image of the template stays, and the remainder is never taken by zero.
  if (!paints.empty())
    enemy->Get<Engine::Image>().paint = paints[static_cast<std::size_t>(number) % paints.size()];
}

void BoardScreen::MakeMarks(int levels) {
  // Marks are built again when the number of levels differs, and reused otherwise. Ten levels need
  // eleven marks, 0 to 10, of which the last comes from the prize template.
  if (static_cast<int>(_marks.size()) == levels + 1) return;
  for (auto& mark : _marks) mark->Object().Destroy();
  _marks.clear();
  for (int level = 0; level <= levels; ++level) {
    auto& mark = (level < levels ? levelTemplate : prizeTemplate).Clone(*levelsRoot);
    mark.numberText->text = std::to_string(level);
    _marks.push_back(mark);
  }
}

/// Each keeps its place from left to right.
void BoardScreen::MakeDucks(const std::vector<Racer>& racers) {
  // Chosen while there are no ducks yet, so the player's column holds still from one refresh to
  // the next.
  if (_ducks.empty()) _playerX = Random::Get().Float(0.1f, 0.9f);
  // The list grows but doesn't shrink: ShowRacers leaves surplus ducks inactive. A duck's index is
  // the participant's id less one.
  while (_ducks.size() < racers.size()) {
    auto& duck = duckTemplate.Clone(*ducksRoot);
    auto& root = *duck.root;
    // The random shift is made once, at creation, so a refresh doesn't make the ducks jump.
    root.SetAnchoredPosition(root.AnchoredPosition() + Vector2(0, Random::Get().Float(0, 20)));
    duck.Vary(static_cast<int>(_ducks.size()));
    _ducks.push_back(duck);
  }
}

/// The player's height stands out.
void BoardScreen::Paint(int level) const {
  int last = static_cast<int>(_marks.size()) - 1;
  for (int i = 0; i <= last; ++i) {
    // Ordinary levels spread from 0 to 1 below the prize: with eleven marks, mark 9 gets 9/9. With
    // two marks or fewer the divisor would be zero or less, hence the fixed 0.
    float height = last > 1 ? static_cast<float>(i) / static_cast<float>(last - 1) : 0;
    // The player's colour is tested first, so it wins over the prize colour when he has reached
    // the top.
    _marks[static_cast<std::size_t>(i)]->numberText->color =
        i == level  ? currentLevelColor
        : i == last ? prizeLevelColor
                    : Mix(lowestLevelColor, highestLevelColor, height);
  }
}

void BoardScreen::ShowRacers(const Race& race, bool isOver) {
  // Counts calls, not time. With a refreshRate of 5, a drawing sets the counter to 4, the next
  // four calls return here and the fifth draws again. Opening leaves it at 0, so the call after
  // that draws too. A finished race skips the countdown.
  if (!isOver && !_isOpening && _untilRefresh-- > 0) return;
  _untilRefresh = _isOpening ? 0 : refreshRate - 1;
  constexpr float lostHeight = 400;  // behind the consolation
  scroll->Object().Get<Engine::Rectangle>().SetOffsetMin({0, isOver ? lostHeight : 0});
  auto& racers = race.State().Racers;
  int goal = race.Rules().LevelsToComplete;
  MakeMarks(goal);
  MakeDucks(racers);
  // Hidden first and woken one by one below, so ducks without a racer, or beyond the limit of a
  // group, don't linger from an earlier drawing.
  for (auto& duck : _ducks) duck->Object().SetActive(false);

  int level = std::clamp(race.Progress(), 0, goal);
  Paint(level);
  currentLevelText->text = fmt::format("{}/{}", level, goal);
  // One slot for each height from 0 to goal, which is why progress is clamped to that range before
  // it serves as an index.
  std::vector<int> counts(_marks.size());
  ++counts[static_cast<std::size_t>(level)];  // there is always room for the player
  for (auto& racer : racers) {
    auto id = static_cast<std::size_t>(racer.ParticipantId - 1);
    auto progress = static_cast<std::size_t>(std::clamp(racer.CurrentProgress, 0, goal));
    // The counter moves just for rivals in a finished race. With a limit of 5, the player's own
    // height starts at 1 and takes four rivals, other heights take five; those earlier in the list
    // come first.
    if (id >= _ducks.size() || (isOver && !racer.IsPlayer && counts[progress]++ >= maxDucksInOneGroup))
      continue;
    auto& duck = *_ducks[id];
    duck.SetIsPlayer(racer.IsPlayer);
    auto& rectangle = duck.Object().Get<Engine::Rectangle>();
    // Rivals spread by id, so they keep their columns: id 5 of 20 stands at 0.25.
    float x = racer.IsPlayer ? _playerX
                             : static_cast<float>(racer.ParticipantId) / static_cast<float>(racers.size());
    Vector2 place(x, static_cast<float>(progress) / static_cast<float>(goal));
    // Both anchors meet in one point, given as shares of the parent: 3 of 10 levels gives a height
    // of 0.3.
    rectangle.SetAnchors(place, place);
    duck.Object().SetActive(true);
    if (racer.IsPlayer) duck.Object().SetPlace(static_cast<int>(ducksRoot->Children().size()) - 1);
  }
}
void BoardScreen::ShowPlayer(const Race& race) {
  // The marks may have just been made, and the scroll position depends on the size of the content,
  // so the layout is settled first.
  Engine::ArrangeNow(scroll->Object());
  auto goal = static_cast<float>(race.Rules().LevelsToComplete);
  // When it is over, those who have won are more interesting.
  float height = race.IsFinished() ? 1 : std::min(static_cast<float>(race.Progress()) / goal, 1.f);
  scroll->SetPosition({0, height});
}

void WinScreen::OnInit() {
  rewardTransporter->OutlastScreen();
  rewardChestView->SetupChest(chest);
}
void WinScreen::SetPrize(int place, int gems) {
  // The place completes the key: a placeText of "x" and place 2 ask for "x_2".
  raceDescriptionText->text = OmbKitWrapper::GetLocalizedString(fmt::format("{}_{}", placeText, place));
  getMultipliedRewardButton->SetupSign(OmbKitWrapper::GetLocalizedString("get_times", 3));
  rewardText->text = std::to_string(gems);
  // The total starts at the plain prize, until a caller sets another through SetTotal.
  SetTotal(gems);
  rewardChestView->SetupChest(chest);
  Engine::ArrangeNow(Object());
}

}  // namespace Vadirivu::Races
