/*
 * Checks the announcers on screen: spawned praise words, variants picked at random, cheers that
 * take turns, and praise limited by chance and cooldown. Each test clones a widget from JSON,
 * initialises it, triggers it and lets time pass before looking at its children. The amounts of
 * time are chosen to fall between the moments when something appears or goes, so changing a
 * duration in a template can break them.
 */
#include "ui/widgets/announcers.h"

#include <gtest/gtest.h>

#include "fixture.h"
#include "ui/widgets/commendable_text.h"

namespace Vadirivu::AnnouncersTest {

struct Announcers : UiTest {
  // Spawns 20 words without letting time pass and reads each from the newest child. All are still
  // there after 0.9 seconds and gone after 1.1. The words are pasted in as a JSON array.
  std::string Say(const std::string& words) {
    auto& announcer =
        Clone<TextAnnouncer>(R"({ "components": { "Rectangle": {}, "TextAnnouncer": { "spawnRoot": ".",
      "settings": { "announcerTemplate": "ui/screens/parts/praise.json", "words": )" +
                             words + "} } } }");
    announcer.Init();
    announcer.ShowImmediately();
    std::string said;
    for (int i = 0; i < 20; ++i) {
      announcer.Show({0, 0});
      said += announcer.Object().Children().back()->Find("Word")->Get<Engine::Label>().text;
    }
    Pass(0.9f);
    EXPECT_EQ(announcer.Object().Children().size(), 20u);
    Pass(0.2f);
    EXPECT_TRUE(announcer.Object().Children().empty()) << "each goes by itself";
    return said;
  }
};

TEST_F(Announcers, NoWordComesTwiceUnlessItIsTheOnlyOne) {
  EXPECT_EQ(Say(R"(["a"])"), std::string(20, 'a'));
  // Equal entries count as one word, so repeating it is allowed here too.
  EXPECT_EQ(Say(R"(["b", "b"])"), std::string(20, 'b'));
  auto said = Say(R"(["a", "b", "c"])");
  EXPECT_EQ(std::ranges::adjacent_find(said), said.end()) << said;
  EXPECT_EQ(Say("[]").size(), 20 * std::string("Great!").size()) << "what the template says";
}

TEST_F(Announcers, AWordLetsTheLastOneInItsPlaceFade) {
  auto& announcer = Clone<TextAnnouncer>(R"({ "components": { "Rectangle": {}, "TextAnnouncer": {
    "spawnRoot": ".", "spawnPoint": "Point", "settings": { "announcerTemplate": "ui/screens/parts/praise.json", "words": ["a"] } } },
    "children": [{ "name": "Point", "components": { "Rectangle": {} } }] })");
  announcer.Init();
  announcer.ShowImmediately();
  announcer.ShowInSpawnPoint();
  Pass(0.3f);
  // The reference turns empty once the word is destroyed, which is how the end of its fading is
  // noticed below.
  Engine::Ref first = announcer.Object().All<AnnouncerText>().front()->Group();
  announcer.ShowInSpawnPoint();
  Pass(0.1f);
  // The third word must not cut the first one's fade short: it is still half seen now and gone 0.3
  // seconds later, when only the third is left.
  announcer.ShowInSpawnPoint();
  ASSERT_TRUE(first);
  EXPECT_GT(first->alpha, 0);
  EXPECT_LT(first->alpha, 1);
  Pass(0.3f);
  EXPECT_FALSE(first);
  EXPECT_EQ(announcer.Object().All<AnnouncerText>().size(), 1u);
}

TEST_F(Announcers, SomeVariantsAreLeftOut) {
  auto& view = Clone<ContainerAnnouncerView>(R"({ "components": { "Rectangle": {}, "ContainerAnnouncerView": {
    "containers": ["A", "B", "C", "D"] } }, "children": [{ "name": "A" }, { "name": "B" }, { "name": "C" }, { "name": "D" }] })");
  view.Init();
  for (int i = 0; i < 30; ++i) {
    view.ExcludeIDs = {view.LastPlayedID};
    view.ShowImmediately();
    EXPECT_NE(view.LastPlayedID, view.ExcludeIDs[0]);
    int shown = 0;
    for (auto& child : view.Object().Children()) shown += child->IsActive();
    EXPECT_EQ(shown, 1);
  }
  // With every variant excluded, the call still has to return.
  view.ExcludeIDs = {0, 1, 2, 3};
  view.ShowImmediately();
}

TEST_F(Announcers, CheersGoRound) {
  auto& view = Clone<CheerAnnouncerView>(
      R"({ "components": { "Rectangle": {}, "CheerAnnouncerView": { "cheers": ["A", "B"], "period": 1 } },
    "children": [{ "name": "A", "components": { "Rectangle": {}, "View": { "show": [{ "kind": "Wait", "seconds": 0.5 }] } } },
                 { "name": "B", "components": { "Rectangle": {}, "View": { "show": [{ "kind": "Wait", "seconds": 0.5 }] } } }] })");
  view.Init();
  auto seen = [&] {
    std::string names;
    for (auto& child : view.Object().Children())
      if (child->IsActive()) names += child->Name();
    return names;
  };
  view.ShowImmediately();
  std::string all;
  for (int i = 0; i < 6; ++i) {
    // The first step is shorter, so looks fall at 0.25, 0.75, 1.25 and so on, in the middle of
    // each half second. A cheer lasts 0.5 of its period of 1, so every other look finds nothing.
    Pass(i == 0 ? 0.25f : 0.5f);
    all += seen() + ".";
  }
  EXPECT_EQ(all, "A..B..A..");
  view.HideImmediately();
  // Longer than a period, so a cheer still to come would have shown itself.
  Pass(1.2f);
  EXPECT_EQ(seen(), "");
}

TEST_F(Announcers, PraiseIsRare) {
  auto& praise = Clone<AnnouncersCommendableText>(
      R"({ "components": { "AnnouncersCommendableText": { "showChance": 1, "cooldown": 3 } },
    "children": [{ "name": "Boom", "components": { "Rectangle": {}, "CommendableTextObject": {} } }] })");
  auto& text = *praise.Object().Find("Boom");
  auto isSeen = [&] {
    return text.transform.LocalScale().x > 0 && text.Get<Engine::CanvasGroup>().alpha > 0;
  };
  EXPECT_FALSE(isSeen());
  praise.Show("Boom");
  Pass(0.5f);
  EXPECT_TRUE(isSeen());
  Pass(1.2f);
  EXPECT_FALSE(isSeen());
  // Only 1.7 seconds of the 3 have passed, so this one is refused even with a chance of 1.
  praise.Show();
  Pass(0.5f);
  EXPECT_FALSE(isSeen()) << "it cools down";
  praise.StopCooldownTimer();
  praise.showChance = 0;
  // A show that loses by chance starts no cooldown, or the next one would be refused.
  praise.Show();
  Pass(0.5f);
  EXPECT_FALSE(isSeen());
  praise.showChance = 1;
  praise.Show();
  Pass(0.5f);
  EXPECT_TRUE(isSeen());
}

}  // namespace Vadirivu::AnnouncersTest
