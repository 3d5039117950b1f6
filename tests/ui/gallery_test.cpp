#include <gtest/gtest.h>

#include <filesystem>

#include "engine/render/hidden_context.h"
#include "engine/render/render_world.h"
#include "fixture.h"
#include "services/saver.h"
#include "ui/buttons.h"
#include "ui/counters.h"
#include "ui/splash.h"

namespace Vadirivu::GalleryTest {

struct Gallery : UiTest {
  UIMain& ui = Template<UIMain>("ui/root.json").Clone(scene->Root());
  ScreenView& gallery = At<ScreenView>("UI/Gallery");
  HUD& hud = At<HUD>("UI/HUD");
  Gallery() { ui.Init(); }

  static void Photograph(const std::string& name) {
    std::filesystem::create_directories("build/pictures");
    Engine::MakeHiddenContext();
    Engine::RenderWorld::Get().SavePicture("build/pictures/" + name + ".png");
  }
};

TEST_F(Gallery, AScreenOpensTakesAClickAndPaysGems) {
  auto& button = At<ButtonView>("UI/Gallery/Bottom/PlayButton");
  gallery.Show();
  Pass(0.6f);
  button.Hide();
  auto clicked = UIHelper::AsyncWaitForClick(untilEnd.Token(), button, At<ButtonView>("UI/Gallery/Panel/Close"));
  Tap(button.Object());
  EXPECT_FALSE(clicked.IsDone()) << "it hides";
  button.Show();
  Pass(0.1f);
  Tap(button.Object());
  PassFrame();
  EXPECT_TRUE(clicked.IsDone());
}

TEST_F(Gallery, LooksRightOnEveryScreen) {
  hud.SourceGemCounter().SetupMax(-1).SetupStartImmediately(1250);
  hud.GemCounter().ShowImmediately();
  for (auto size : {Vector2(540, 960), Vector2(1080, 2400), Vector2(270, 480)}) {
    Engine::Screen::Get().Resize(size);
    gallery.Show();
    Pass(1.5f);
    Photograph(fmt::format("ui-{}x{}", size.x, size.y));
    gallery.HideImmediately();
  }
}

TEST_F(Gallery, PutsTheLogoTogether) {
  auto& logo = At<LogoView>("UI/Logo");
  logo.Init();
  At<ScreenView>("UI/Logo").ShowImmediately();
  auto appearance = logo.AnimateAppearance(untilEnd.Token());
  Pass(1);
  Photograph("logo-half");
  EXPECT_FALSE(appearance.IsDone());
  Pass(2);
  Photograph("logo");
  EXPECT_TRUE(appearance.IsDone());
}

}  // namespace Vadirivu::GalleryTest
