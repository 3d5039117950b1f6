#pragma once

#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "ui/views/ui_main.h"

namespace Vadirivu {

/// For parts that tests describe in place.
template <class T>
struct Holder final : Engine::Component {
  Ref<T> held;
  FIELDS(held)
};

/// A scene that time passes in.
struct UiTest : testing::Test {
  UiTest() {
    Engine::Screen::Get().Resize({540, 960});
    Engine::Input::Get().Reset();
    SharedData::IsFirstLoop = false;
  }
  ~UiTest() override {
    untilEnd.Cancel();
    scene.reset();
    Pass(0.05f);
    SharedData::Reset();
  }

  static void Pass(float seconds) {
    for (int i = 0; i < seconds * 60 - 0.5f; ++i) Engine::FrameLoop::Get().RunFrame();
  }
  static void PassFrame() { Engine::FrameLoop::Get().RunFrame(); }

  /// On a canvas of its own, from data that is written like a file.
  template <class T = SceneObject>
  T& Clone(const std::string& data) {
    auto& canvas = scene->Root().AddChild("canvas");
    canvas.layer = Engine::uiLayer;
    canvas.Add<Engine::Rectangle>();
    canvas.Add<Engine::Canvas>();
    return Template<T>(Engine::ParseData(data, "test")).Clone(canvas);
  }
  /// By its path from the root.
  template <class T>
  T& At(const std::string& path) {
    auto* object = scene->Root().Find(path);
    EXPECT_TRUE(object) << path;
    return object ? object->Get<T>() : None<T>();
  }
  static void Tap(const SceneObject& object) {
    auto place = Engine::Canvas::Of(object).ToScreen(object.Get<Engine::Rectangle>().Center());
    Engine::Input::Get().Press(0, place);
    Engine::Input::Get().Release(0);
    PassFrame();
    PassFrame();
  }

  std::optional<Engine::Scene> scene{"Scene"};
  CancellationSource untilEnd;  // for what waits
};

}  // namespace Vadirivu
