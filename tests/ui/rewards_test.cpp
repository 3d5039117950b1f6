/*
 * Plays the chest, the fillers, the rank-up screen and the tabs for measured stretches of time and
 * looks at them in between. Pauses are chosen to end shortly before and shortly after something
 * should happen, so a change to the length of a motion means a change to the pauses here. Tasks
 * and motions are kept in locals, so that a test can ask whether they are done while time goes on.
 */
#include <gtest/gtest.h>

#include "fixture.h"
#include "services/progress/purse.h"
#include "ui/screens/reward_screens.h"
#include "ui/widgets/filler.h"
#include "ui/widgets/tabs.h"

namespace Vadirivu::RewardsTest {

using Rewards = UiTest;

TEST_F(Rewards, AChestOpensAfterItHasCrouched) {
  auto& view = Clone<BonusChestView>(R"({ "template": "ui/screens/parts/bonus-chest.json" })");
  view.Init();
  // There are fewer kinds than 7, so the last one is taken.
  view.SetupChest(7);
  view.ShowImmediately();
  Pass(0.4f);
  EXPECT_EQ(view.Chest().Object().Name(), "Chest3") << "the last that there is";
  EXPECT_FALSE(view.Object().Find("Chest1")->IsActive());
  auto& chest = view.Chest();
  auto opening = chest.AsyncOpen(untilEnd.Token());
  // The chest turns open between 0.6 and 0.7 s, after its crouch; the task itself goes on a little
  // longer and is done by 0.85 s.
  Pass(0.6f);
  EXPECT_FALSE(chest.IsOpen());
  Pass(0.1f);
  EXPECT_TRUE(chest.IsOpen());
  EXPECT_FALSE(opening.IsDone());
  Pass(0.15f);
  EXPECT_TRUE(opening.IsDone());
  Pass(0.5f);
  EXPECT_EQ(chest.Object().Find("Open")->transform.LocalScale(), Vector3(1));

  auto closing = chest.AsyncClose(untilEnd.Token());
  Pass(0.35f);
  EXPECT_FALSE(chest.IsOpen());
  CancellationSource once;
  auto cancelled = chest.AsyncOpen(once.Token());
  Pass(0.2f);
  // Cancelled after 0.2 s, before the moment of opening, it must stay shut.
  once.Cancel();
  Pass(1);
  EXPECT_FALSE(chest.IsOpen());

  auto last = chest.AsyncOpen(untilEnd.Token());
  Pass(1);
  view.Hide();
  Pass(1);
  view.SetupChest(2);
  view.Show();
  EXPECT_FALSE(chest.IsOpen()) << "the next one of its kind is shut again";
}

TEST_F(Rewards, AShapeFillsWithItsPercentage) {
  auto& filler =
      Clone<Filler>(R"({ "template": "ui/filling.json", "components": { "Filler": { "fillTime": 0.5 } } })");
  auto& veil =
      Clone<Filler>(R"({ "template": "ui/filling.json", "components": { "Filler": { "isInvert": true } } })");
  auto text = [](Filler& shown) { return shown.Object().Find("Text")->Get<Engine::Label>().text; };
  // Percentages are cut off, not rounded: 0.555 gives 55%, and inverted, 0.445 gives 44%. What is
  // above 1 counts as 1. 0.29f lies a little below 0.29 and must still give 29%. At 0.995 the
  // shape counts as filled although the text says 99%.
  struct {
    float value;
    const char *text, *veiled;
    bool isFilled;
  } cases[] = {{0.555f, "55%", "44%", false}, {0.29f, "29%", "71%", false}, {0.3f, "30%", "70%", false},
               {1.2f, "100%", "0%", true},    {0.995f, "99%", "0%", true},  {0.98f, "98%", "2%", false}};
  for (auto& [value, expected, veiled, isFilled] : cases) {
    filler.ApplyValue(value);
    veil.ApplyValue(value);
    EXPECT_EQ(text(filler), expected);
    EXPECT_EQ(text(veil), veiled);
    EXPECT_EQ(filler.IsFilled(), isFilled) << value;
  }
  filler.ApplyValue(0.2f);
  // With a fillTime of 0.5 s it is under way after 0.45 s and over after 0.55 s.
  auto change = filler.ChangeValue(0.8f, false);
  Pass(0.45f);
  EXPECT_FALSE(change.IsDone());
  Pass(0.1f);
  EXPECT_TRUE(change.IsDone());
  EXPECT_EQ(text(filler), "80%");
}

TEST_F(Rewards, GemsOfARankAreCountedAsTheyLand) {
  auto& screen = Clone<RankUpScreen>(R"({ "template": "rewards/rank-up.json" })");
  screen.Init();
  screen.SetRankData({}, "Band master", 10);
  screen.Show();
  Pass(0.3f);
  EXPECT_EQ(screen.Object().Find("Ribbon")->transform.LocalScale().x, 0);
  EXPECT_NEAR(screen.AnimateShowRank().Duration(), 0.95f, 0.001f);
  Pass(1);
  EXPECT_EQ(screen.Object().Find("Ribbon")->transform.LocalScale().x, 1);
  // Gems that the purse has but does not show yet. The count lies between 0 and 10 while some have
  // landed and others still fly.
  auto missing = [] { return Purse::Get(Currency::Gems) - Purse::Shown(Currency::Gems); };
  auto flight = screen.AnimateMoveGems(10, untilEnd.Token());
  Pass(0.7f);
  EXPECT_GT(missing(), 0);
  EXPECT_LT(missing(), 10);
  EXPECT_FALSE(flight.IsDone());
  Pass(0.5f);
  EXPECT_TRUE(flight.IsDone());
  EXPECT_EQ(missing(), 0);
}

TEST_F(Rewards, OneTabIsOpen) {
  auto& tabs = Clone<Tabs>(
      R"({ "components": { "Rectangle": { "size": [900, 136] }, "StackLayout": {}, "Tabs": { "tab": "ui/tab.json" } } })");
  for (int i = 0; i < 3; ++i) tabs.AddTab(10 + i);
  std::string told;
  // Subscribed before SetupStart, so the expected "12 " also proves that the tab opened at the
  // start is not told as a click.
  tabs.OnTabClick.Subscribe(untilEnd.Token(), [&](int id) { told += std::to_string(id) + " "; });
  tabs.SetupStart(11);
  PassFrame();
  Tap(tabs.Find(12).Object());
  tabs.IgnoreInputs = true;
  Tap(tabs.Find(10).Object());
  EXPECT_EQ(told, "12 ");
  for (auto& tab : tabs.All()) EXPECT_EQ(tab->IsOpen(), tab->ID == 12);
}

TEST_F(Rewards, TabsRiseOneAfterTheOther) {
  auto& tabs = Clone<Tabs>(
      R"({ "components": { "Rectangle": { "size": [900, 136] }, "StackLayout": {}, "Tabs": { "tab": "ui/tab.json", "wave": 17 } } })");
  for (int i = 0; i < 3; ++i) tabs.AddTab(i);
  auto risen = [&] {
    std::string which;
    for (auto& tab : tabs.All())
      if (tab->Object().transform.LocalScale().y > 1.05f) which += std::to_string(tab->ID);
    return which;
  };
  tabs.SetupStart(1);
  std::string order;
  // Looks fifteen times, 0.2 s apart. An id is added at each look that finds its tab raised, so
  // "012" means that each was caught exactly once and in order.
  for (int i = 0; i < 15; ++i, Pass(0.2f)) order += risen();
  EXPECT_EQ(order, "012");
  Pass(0.8f);
  EXPECT_NE(risen(), "") << "again and again";
  // Setting up anew levels all tabs at once, with no frame in between.
  tabs.SetupStart(2);
  EXPECT_EQ(risen(), "");
}

}  // namespace Vadirivu::RewardsTest
