/*
 * Puts real screens and loops, built from two JSON texts, over a board and drives them as a player
 * would. Click presses a button through the input, and a film reports within the call that it was
 * watched. The fixture keeps both texts, so Kill can open everything anew after a restart.
 */
#pragma once

#include "../puzzle/flow/flow.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit.h"
#include "shell/mode.h"
#include "ui/views/ui_main.h"

namespace Vadirivu::VodavaVozazu::Test {

/// Loops that open screens over a board. Each film is watched to its end.
struct Screens : Flow {
  Screens(std::string screens, std::string loops) : _screens(std::move(screens)), _loops(std::move(loops)) {
    Engine::Screen::Get().Resize({540, 960});
    OmbKit::Use(&films);
    Open();
  }
  // The kit points at films, a member of this fixture, and must let go of it before it is
  // destroyed.
  ~Screens() override { OmbKit::Use(nullptr); }

  // The screens are put right before the HUD in the list, so a text that is not empty has to end
  // with a comma.
  void Open() {
    ui =
        Template<UIMain>(
            Engine::ParseData(
                R"({ "layer": 5, "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} }, "children": [)" +
                    _screens + R"({ "template": "ui/screens/hud.json" }] })",
                "screens"))
            .Clone(scene->Root());
    ui->Init();
    mode = Template<Sprocklet::Mode::IProcessor>(Engine::ParseData(_loops, "loops")).Clone(scene->Root());
    InitLoops(mode->loops, NoneData{});
  }
  void Kill() {
    Restart();
    Open();
  }
  // The id must be among the mode's loops, as the result of Find is dereferenced at once.
  IAsyncLoop& Loop(const char* id) const { return **mode->loops.Find(ID(id)); }
  void Click(const std::string& path) const {
    auto* button = ui->Object().Find(path);
    ASSERT_TRUE(button) << path;
    EXPECT_TRUE(button->Get<ClickableView>().IsVisible()) << path;
    // A button may still be asleep while its screen opens, so it gets up to 20 * 0.1 = 2 seconds
    // to wake.
    for (int i = 0; i < 20 && !Engine::IsAwake(*button); ++i) Wait(0.1f);
    auto place = ui->Canvas().ToScreen(button->Get<Engine::Rectangle>().Center());
    Engine::Input::Get().Press(0, place);
    Engine::Input::Get().Release(0);
    Wait(0.1f);
  }

  struct Films final : OmbKit {
    bool areThereAny = true;
    bool isRewardedAvailable(const std::string&) override { return areThereAny; }
    void showRewarded(const std::string&, std::function<void(bool)> onClosed) override { onClosed(true); }
  } films;
  Ref<UIMain> ui;
  Ref<Sprocklet::Mode::IProcessor> mode;

 private:
  std::string _screens, _loops;
};

}  // namespace Vadirivu::VodavaVozazu::Test
