/*
 * Plays through whole screens: a gallery whose button pays gems, the same gallery at several
 * window sizes, and the logo's appearance. Pictures are saved under build/pictures for someone to
 * look at; no assertion compares them.
 */
#include <gtest/gtest.h>

#include "../saving.h"
#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "fixture.h"
#include "services/progress/purse.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "ui/splash/splash.h"
#include "ui/views/buttons.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/ui_settings.h"

namespace Vadirivu::GalleryTest {

struct Gallery : UiTest {
  UIMain& ui = Template<UIMain>("ui/gallery-root.json").Clone(scene->Root());
  ScreenView& gallery = At<ScreenView>("UI/Gallery");
  HUD& hud = At<HUD>("UI/HUD");
  // The comma runs ui.Init() before the saver starts. Members are built in the order they are
  // declared, so this one has to stay below ui.
  Shared::Saver::IProcessor& saver = (ui.Init(), StartSaver(*scene));

  static void Photograph(const std::string& name) {
    Engine::MakeHiddenContext();
    Engine::RenderWorld::Get().SavePicture("build/pictures/" + name + ".png");
  }
};

TEST_F(Gallery, AScreenOpensTakesAClickAndPaysGems) {
  Purse::Set(Currency::Gems, 100);
  auto& counter = hud.SourceGemCounter();
  auto& button = At<ButtonView>("UI/Gallery/Panel/Body/List/Content/Row1/Get");
  // Waits for whichever button is clicked first and yields its place in the list: 0 for Close, 1
  // for the paying button.
  auto clicked =
      UIHelper::AsyncWaitForClick(untilEnd.Token(), At<ButtonView>("UI/Gallery/Panel/Close"), button);

  gallery.Show();
  Pass(0.6f);
  // While it fades out the button must already ignore taps, or the gems would be paid too early.
  button.Hide();
  Tap(button.Object());
  EXPECT_FALSE(clicked.IsDone()) << "it hides";
  EXPECT_EQ(hud.gemsTransporter->FlyingCount(), 0);
  button.Show();
  Pass(0.5f);
  Tap(button.Object());
  PassFrame();
  ASSERT_TRUE(clicked.IsDone());
  EXPECT_EQ(clicked.await_resume(), 1);

  EXPECT_EQ(saver.Deserialize<int>(SaverKeys::SoftGems), 125) << "saved before anything flies";
  EXPECT_EQ(counter.Value(), 100);
  Pass(0.55f);
  EXPECT_EQ(hud.gemsTransporter->FlyingCount(), 11) << "10 icons of 2, and one of 5";
  Photograph("flying-gems");
  Pass(0.35f);
  // Some icons have landed and some have not, so the counter is between the old 100 and the saved
  // 125.
  EXPECT_GT(counter.Value(), 100);
  EXPECT_LT(counter.Value(), 125);
  Pass(1);
  EXPECT_EQ(hud.gemsTransporter->FlyingCount(), 0);
  EXPECT_EQ(counter.Value(), 125);
}

TEST_F(Gallery, LooksRightOnEveryScreen) {
  Purse::Set(Currency::Gems, 1250);
  for (auto size : {Vector2(540, 960), Vector2(1080, 2400), Vector2(270, 480)}) {
    Engine::Screen::Get().Resize(size);
    gallery.Show();
    Pass(1.5f);
    Photograph(fmt::format("ui-{}x{}", size.x, size.y));
    gallery.HideImmediately();
  }
}

TEST_F(UiTest, TheLogoIsPutTogether) {
  auto& ui = Template<UIMain>("ui/root.json").Clone(scene->Root());
  ui.Init();
  auto& logo = At<LogoView>("UI/Logo");
  logo.Init();
  At<ScreenView>("UI/Logo").ShowImmediately();
  auto appearance = logo.AnimateAppearance(untilEnd.Token());
  // The appearance takes more than 1 second and at most 3.
  Pass(1);
  EXPECT_FALSE(appearance.IsDone());
  Pass(2);
  EXPECT_TRUE(appearance.IsDone());
  Gallery::Photograph("logo");
}

}  // namespace Vadirivu::GalleryTest
