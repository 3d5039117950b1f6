/*
 * Checks how a row of shop items changes state when it is set up, tapped or unlocked. The row is
 * written as a string with one letter per item, so a whole page can be set and compared at once.
 * The fixture subscribes to selections before it fills the page, so `told` also holds the choice
 * made during setup.
 */
#include <gtest/gtest.h>

#include "../ui/fixture.h"
#include "shop/screen.h"

namespace Vadirivu::VodavaVozazu::UI {

struct ShopItemsTest : UiTest {
  ShopItemsTest() {
    page.Init();
    page.ShowImmediately();
    items.OnSelectItem.Subscribe(untilEnd.Token(), [this](int id) { told += std::to_string(id) + " "; });
    items.SetupItems({.name = "", .collection = CollectionType::Green, .skins = {0, 1, 2, 3}});
  }
  // A letter's position in "LUSBFR" is the numeric value of its state. SetStates reads the same
  // string backwards, so the two must stay alike and in the order of the enum.
  std::string States() const {
    std::string states;
    for (auto& item : items.All()) states += "LUSBFR"[static_cast<int>(item->State())];
    return states;
  }
  void SetStates(const std::string& states) {
    std::vector<ItemStateData> data;
    for (char state : states)
      data.push_back({static_cast<int>(data.size()),
                      static_cast<ShopItemState>(std::string_view("LUSBFR").find(state))});
    items.SetupItemsStates(data);
  }

  std::string told;
  // Must stay above `items`, which refers into it.
  PageView& page = Clone<PageView>(R"({ "template": "shop/page.json" })");
  ItemsView& items = page.Items();
};

TEST_F(ShopItemsTest, OneIsChosenAndTheOthersAreAsTheyWere) {
  EXPECT_EQ(States(), "SLLL");
  SetStates("USRL");
  EXPECT_EQ(States(), "USRL");
  PassFrame();
  Tap(items.All()[2]->Object());
  EXPECT_EQ(States(), "UUSL");
  // Item 3 is locked and item 2 is already chosen, so neither tap reports anything. Leaving item 2
  // then turns it back to R, not U.
  Tap(items.All()[3]->Object());
  Tap(items.All()[2]->Object());
  Tap(items.All()[0]->Object());
  EXPECT_EQ(States(), "SURL") << "it is new again";
  EXPECT_EQ(told, "0 1 2 0 ");
}

TEST_F(ShopItemsTest, TheLastOneIsFilled) {
  struct {
    // B becomes F when it is the sole B and no L is left; "SUBL" and "SBBU" each miss one
    // condition.
    const char *states, *shown;
  } cases[] = {{"SUBL", "SUBL"}, {"SUBU", "SUFU"}, {"SBBU", "SBBU"}};
  for (auto& [states, shown] : cases) {
    SetStates("SUUU");
    SetStates(states);
    EXPECT_EQ(States(), shown);
  }
}

TEST_F(ShopItemsTest, ChanceIsBookedBeforeItIsSeen) {
  items.SetupUnlockDuration(3);
  SetStates("SLLB");
  int booked = -1;
  auto unlocking = items.UnlockItem([&](int id) { booked = id; }, untilEnd.Token());
  // The callback has run before any time passes, while the selection stays at 0 until the 3
  // seconds are over.
  EXPECT_TRUE(booked == 1 || booked == 2);
  EXPECT_EQ(items.GetSelected(), 0);
  Pass(3);
  ASSERT_TRUE(unlocking.IsDone());
  EXPECT_EQ(items.GetSelected(), booked);

  unlocking = items.UnlockItem([&](int id) { booked = id; }, untilEnd.Token());
  EXPECT_EQ(items.GetSelected(), booked) << "the last one needs no chance";
  EXPECT_EQ(items.All()[3]->State(), ShopItemState::Fillable);
  // No L is left, so the task ends at once and its callback must not run.
  auto none = items.UnlockItem([](int) { FAIL(); }, untilEnd.Token());
  EXPECT_TRUE(none.IsDone());
}

}  // namespace Vadirivu::VodavaVozazu::UI
