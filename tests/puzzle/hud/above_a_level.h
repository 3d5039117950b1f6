/*
 * Adds the screens of the game and a set of loops to the board that Flow offers. The constructor
 * calls Open, a test fetches a loop with Beside, and Play loads a level and makes it the current
 * one. After a Restart a test calls Open again before it plays.
 */
#pragma once

#include "../flow/flow.h"
#include "puzzle/hud/hud.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu::VodavaVozazu::Test {

/// The screen above the board, and loops beside it.
class AboveALevel : public Flow {
 protected:
  /// `screens` has a comma behind each.
  explicit AboveALevel(const char* loops = "puzzle/hud/hud.json", const char* screens = "")
      : loops(loops), screens(screens) {
    Open();
  }
  // A test may have set a kit that was a local variable of its own and is gone by now.
  ~AboveALevel() override { OmbKit::Use(nullptr); }

  void Open() {
    ui = Template<UIMain>(Engine::ParseData(R"({
      "layer": 5, "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} },
      "children": [{ "template": "map/screen.json" }, { "template": "ui/screens/hud.json" }, { "template": "ui/hud/game-hud.json" }, { "template": "rewards/rank-up.json" }, )" +
                                                screens + R"({ "template": "ui/screens/tutorial-hands.json" }]
    })",
                                            "ui"))
             .Clone(scene->Root());
    ui->Init();
    mode = Template<Sprocklet::Mode::IProcessor>(Engine::LoadData(loops)).Clone(scene->Root());
    mode->Init();
    InitLoops(mode->loops, NoneData{});
  }
  IAsyncLoop& Beside(const char* id) const { return **mode->loops.Find(ID(id)); }
  /// Like a level that is being played.
  void Play(const char* name) {
    Load(name);
    play.SetCurrent();
  }

  // Keeps nothing itself: both answers are read from the present board, so they stay right after
  // another Load.
  struct Played final : PlayedLevel {
    bool IsSolved() const override { return !LevelExtensions::HasActiveRubbers(Board()); }
    bool HasMoved() const override { return LevelExtensions::AnyActivePoint(Board()); }
    using PlayedLevel::SetCurrent;
  };
  Played play;

  std::string loops, screens;
  Ref<UIMain> ui;
  Ref<Sprocklet::Mode::IProcessor> mode;
};

}  // namespace Vadirivu::VodavaVozazu::Test
