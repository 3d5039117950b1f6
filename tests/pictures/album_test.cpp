#include "../saving.h"
#include "../ui/fixture.h"
#include "engine/platform/preferences.h"
#include "pictures/screen.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit.h"
#include "services/saving/saver.h"
#include "shell/mode.h"

namespace Vadirivu::Pictures {

// Each film is at hand and reports success before showRewarded returns, so a click earns its
// reward without any waiting.
struct Films final : OmbKit {
  bool isRewardedAvailable(const std::string&) override { return true; }
  void showRewarded(const std::string&, std::function<void(bool)> onClosed) override { onClosed(true); }
};

struct Album : UiTest {
  Album() {
    Engine::Preferences::Get().DeleteAll();
    OmbKit::Use(&films);
    InitLoops(mode.loops, NoneData{});
    album.Init();
    album.Refresh();
  }
  // The kit was given a pointer to a member of this fixture, so it has to be let go before films
  // is destroyed.
  ~Album() override { OmbKit::Use(nullptr); }
  IAsyncLoop& Loop(const char* id) const { return **mode.loops.Find(ID(id)); }
  void Click(ClickableView& button) {
    EXPECT_TRUE(button.IsVisible());
    static_cast<Engine::PointerListener&>(button).PointerClick({});
    Pass(0.1f);
  }

  Films films;
  Shared::Saver::IProcessor& saver = StartSaver(*scene);
  UIMain& ui = Clone<UIMain>(R"({ "components": { "Rectangle": {}, "UIMain": {} }, "children": [
    { "template": "ui/screens/hud.json" }, { "template": "pictures/screen.json" }] })");
  Sprocklet::Mode::IProcessor& mode =
      Clone<Sprocklet::Mode::IProcessor>(R"({ "template": "pictures/pictures.json" })");
  // Members are built in the order they stand in. The comma makes Init run before the window is
  // asked for, and picture below needs screen.
  AlbumScreen& screen = (ui.Init(), ui.GetWindow<AlbumScreen>());
  FullView& picture = *screen.picture;
  JigsawCollectionData& album = JigsawCollectionData::I();
};

TEST_F(Album, APictureIsFilledAndPaid) {
  // Five parts come from here and the button brings the one that fills the picture.
  for (int i = 0; i < 5; ++i) album.UnlockNextPart();
  album.Refresh();
  auto run = Loop("Album").AsyncRun();
  Pass(0.5f);
  ASSERT_EQ(screen.Previews().size(), album.jigsaws.size());
  Click(*screen.Previews()[0]);
  Click(*picture.getAnotherPartBtn);
  Pass(1);
  EXPECT_FALSE(picture.closeBtn->IsVisible()) << "it is full";
  Click(*picture.getMultipliedRewardBtn);
  EXPECT_EQ(Purse::Get(Currency::Gems), 900);
  Pass(1);
  EXPECT_FALSE(picture.nextBtn->IsVisible());
  // The purse has all 900 at once while the number on show still counts up; the button for the
  // next picture waits as well.
  EXPECT_LT(Purse::Shown(Currency::Gems), 900);
  Pass(2.5f);
  EXPECT_EQ(Purse::Shown(Currency::Gems), 900);
  Click(*picture.nextBtn);
  EXPECT_FALSE(picture.IsVisible());
  Click(*screen.Previews()[1]);
  EXPECT_TRUE(picture.getAnotherPartBtn->IsVisible());
  Click(*picture.closeBtn);
  Click(*screen.CloseBtn);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(screen.IsVisible());
}

TEST_F(Album, WhatWasFoundIsShownOnce) {
  EXPECT_TRUE(Loop("ShowFoundPart").AsyncRun().IsDone()) << "nothing";
  album.UnlockNextPart();
  // Init reads the album again, so the found part must come from what was saved.
  album.Init();  // as after a kill
  auto run = Loop("ShowFoundPart").AsyncRun();
  Pass(1.5f);
  EXPECT_FALSE(screen.list->IsVisible());
  Click(*picture.closeBtn);
  EXPECT_TRUE(run.IsDone());
  EXPECT_TRUE(Loop("ShowFoundPart").AsyncRun().IsDone());
}

}  // namespace Vadirivu::Pictures
