/*
 * Drives the two ways to pick a challenge, the list and the cards, and the scrolling list by
 * itself. Choose builds a loop from a piece of JSON, starts it and hands back its running task; a
 * test then presses buttons and looks at whether the task is done and which challenge was saved.
 * The last test needs no level: it fills the list with thousands of entries and taps the few cells
 * that exist.
 */
#include "../../ui/fixture.h"
#include "../hud/above_a_level.h"
#include "puzzle/challenges/challenges.h"

namespace Vadirivu::VodavaVozazu::Test {

using namespace Challenges;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::ChallengesConfig;

/// The first challenge is open at its third level, and the player looks at the others.
struct Selectors : AboveALevel {
  Selectors()
      : AboveALevel("puzzle/hud/hud.json", R"({ "template": "puzzle/challenges/list.json" },
          { "template": "puzzle/challenges/cards.json" }, { "template": "puzzle/challenges/offer.json" },)") {
    auto& config = RemoteConfig::GetConfig<ChallengesConfig>();
    periods = *config.ChallengesUnlockPeriods;
    // Two of them open nothing.
    config.ChallengesUnlockPeriods = {{.FromLevel = 5, .ToLevel = 1000, .Interval = 0},
                                      {.FromLevel = 9, .ToLevel = 8, .Interval = 1},
                                      {.FromLevel = 10, .ToLevel = 19, .Interval = 10},
                                      {.FromLevel = 40, .ToLevel = 1000, .Interval = 10}};
    Begin(0);
    info->ChallengeNumber.Set(3);
    SetState(1, ChallengeState::Unlocked);
    info->Save();
  }
  ~Selectors() override { RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods = periods; }

  Task<LoopResult> Choose(const char* loop) {
    auto& chooser = Template<IAsyncLoopProcessor<>>(
                        Engine::ParseData(fmt::format(R"({{ "components": {{ {} }} }})", loop), "loop"))
                        .Clone(scene->Root());
    chooser.Init();
    auto run = chooser.AsyncRun();
    // Gives the screen time to appear; the loop itself is still waiting for a choice.
    Wait(0.5f);
    return run;
  }
  static void Press(ButtonView& button) {
    // The click goes straight to the button, past the input, so it also arrives where something
    // covers the button.
    static_cast<Engine::PointerListener&>(button).PointerClick({});
    Wait(0.5f);
  }
  std::pair<int, int> SavedChallenge() {
    // Starting again first makes sure that the numbers come from the saved data and not from
    // memory.
    Restart();
    return {info->ChallengeID, info->ChallengeNumber};
  }

  std::vector<Tornquil::RemoteConfig::Models::DisplayPeriod> periods;
};

constexpr auto list =
    R"("Challenges.ChooseFromList": { "offer": { "Challenges.Offer": { "placement": "Challenge" } } })";

TEST_F(Selectors, ADeclinedOfferLeavesTheOpenChallenge) {
  auto run = Choose(list);
  auto rows = ui->Object().All<ChallengeItemView>();
  // Stops the test before rows[2] is read from a list that is too short.
  ASSERT_GE(rows.size(), 3u);
  EXPECT_FALSE(rows[2]->Object().All<ButtonView>()[0]->IsInteractable());
  Press(*rows[1]->Object().All<ButtonView>()[0]);
  auto& offer = UIMain::Get().GetWindow<ChallengeOffer>();
  EXPECT_TRUE(offer.IsVisible());
  Wait(3);
  Press(*offer.SkipBtn);
  EXPECT_FALSE(offer.IsVisible());
  EXPECT_FALSE(run.IsDone()) << "the list is still there";
  EXPECT_EQ(SavedChallenge(), std::pair(0, 3));
}

TEST_F(Selectors, AChosenCardBeginsWithItsFirstLevel) {
  SetState(1, ChallengeState::Complete);
  auto run = Choose(R"("Challenges.ChooseCard": {})");
  auto& screen = UIMain::Get().GetWindow<ChallengesSelectorScreen>();
  // The card at first is challenge 1, though challenge 0 is the one in play.
  EXPECT_EQ(screen.Challenges->SelectedId(), 1);
  Press(*screen.PlayButton);
  EXPECT_TRUE(run.IsDone());
  EXPECT_EQ(SavedChallenge(), std::pair(1, 1));
  // Playing again replaces Complete by Offered, so the victory can't be read from this state
  // alone.
  EXPECT_EQ(StateOf(1), ChallengeState::Offered);
  EXPECT_TRUE(IsWon(1)) << "also while it is played again";
}

TEST_F(Selectors, ALockedCardTellsItsLevel) {
  for (int id : {0, 1}) SetState(id, ChallengeState::Closed);
  auto run = Choose(R"("Challenges.ChooseCard": {})");
  auto& screen = UIMain::Get().GetWindow<ChallengesSelectorScreen>();
  EXPECT_FALSE(screen.PlayButton->IsVisible());
  auto text = [&] { return screen.UnlockConditionsView->Object().All<Engine::Label>()[0]->text; };
  // The card names the last level to pass, one below the level that opens it: 9 for 10, and 39 for
  // 40 on the next card.
  EXPECT_THAT(text(), testing::EndsWith(" 9"));
  Engine::DragListener& cards = *screen.Challenges;
  Engine::PointerEvent swipe{.position = {100, 480}, .start = {400, 480}, .moved = {-300, 0}};
  cards.Drag(swipe);
  cards.DragEnd(swipe);
  EXPECT_THAT(text(), testing::EndsWith(" 39"));
  Press(*screen.CloseButton);
  EXPECT_TRUE(run.IsDone());
}

using ChallengeList = UiTest;
TEST_F(ChallengeList, HasOnlyTheCellsThatAreSeen) {
  auto& screen = Clone(R"({ "template": "puzzle/challenges/list.json" })");
  auto& panel = screen.Find("Panel")->Get<View>();
  panel.Init();
  panel.ShowImmediately();
  auto& list = screen.Find("Panel/Body/Scroll")->Get<ChallengesScroll>();
  std::vector<ChallengeInfo> infos;
  for (int i = 0; i < 5000; ++i)
    infos.push_back({i, i < 4000 ? ChallengeState::Unlocked : ChallengeState::Closed});
  list.SetupData(infos).SetupStartItem(3998, 0);
  PassFrame();
  auto& content = *screen.Find("Panel/Body/Scroll/Content");
  EXPECT_LT(content.Children().size(), 10u);
  auto row = [&](const std::string& name) -> SceneObject& {
    // Cells that are switched off are passed over, whatever name they still carry.
    for (auto& cell : content.Children())
      if (cell->IsActive() && cell->Find("Name")->Get<Engine::Label>().text == name) return *cell;
    ADD_FAILURE() << name;
    return None<SceneObject>();
  };
  auto click = list.AsyncWaitForClick(untilEnd.Token());
  Tap(*row("Challenge 4001").Find("Button"));
  EXPECT_FALSE(click.IsDone()) << "it is locked";
  Tap(*row("Challenge 3999").Find("Button"));
  EXPECT_TRUE(click.IsDone());
  EXPECT_EQ(list.ClickedID(), 3998);

  list.SetupStartItem(0, 0);
  Tap(*row("Challenge 2").Find("Button"));
  EXPECT_EQ(list.ClickedID(), 1);
  // The name follows the id and not the place in the list: the only entry has id 7 and reads
  // "Challenge 8".
  list.SetupData({{7, ChallengeState::Complete}});
  EXPECT_TRUE(row("Challenge 8").Find("CompleteState")->IsActive());
}

}  // namespace Vadirivu::VodavaVozazu::Test
