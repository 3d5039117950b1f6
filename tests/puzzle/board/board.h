/*
 * Sets up pins and bands in a scene and lets tests play them through the engine's input. Press,
 * Drag and Release change the input and run frames; in each frame a task collects the inputs of
 * all connectors of the known pins and hands them with the current touches to the touch layer.
 * Pins come first, then the bands that register on them.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/input/input.h"
#include "puzzle/band/rubber.h"
#include "puzzle/board/pin/pin.h"

namespace Vadirivu::VodavaVozazu::BoardTest {

using Engine::FrameLoop, Pin::Connector::ConnectionState, Rubber::Point::Flags;

/// Pins with their bands, played by touches. Places are width and height as the player sees them.
class Board : public testing::Test {
 protected:
  Board() {
    SharedData::IsFirstLoop = false;
    // The input is shared by all tests, so a touch left from an earlier one has to go.
    Engine::Input::Get().Reset();
    Engine::EachFrame(Phase::PreLateUpdate, _until.Token(), [this] { Touch(); });
  }

  Pin::IProcessor& AddPin(int id, const Vector2& place) {
    auto& pin = Template<Pin::IProcessor>("puzzle/board/pin/pin.json").Clone(scene.Root());
    pin.Init();
    pin.SetID(id);
    pin.animator->main->ShowImmediately();
    pin.root->SetPosition(OnBoard(place));
    // Touch only asks the pins in this list.
    pins.push_back(&pin);
    return pin;
  }

  Rubber::IProcessor& AddBand(int id, int layer, std::vector<Pin::IProcessor*> on) {
    auto& band = Template<Rubber::IProcessor>("puzzle/band/band.json").Clone(scene.Root());
    band.Init();
    band.SetID(id);
    for (auto* pin : on) EXPECT_TRUE(pin->TryRegister(band, layer));
    band.animator->main->ShowImmediately();
    Wait(2);
    return band;
  }

  void RemoveAll() {
    // The list is emptied before the pins are destroyed, so that no later frame looks for inputs
    // on them.
    for (auto* pin : std::exchange(pins, {})) {
      pin->Reset();
      pin->Object().Destroy();
    }
  }

  // The board is the plane x = 0 and width runs towards -z: (2, 3) becomes (0, 3, -2).
  static Vector3 OnBoard(const Vector2& place) { return {0, place.y, -place.x}; }
  // The origin is the middle of a screen of 540 by 960, so (1, 0) lies at pixel (330, 480).
  static Vector2 OnScreen(const Vector2& place) { return place * pixelsPerUnit + Vector2(270, 480); }

  static void Wait(int frames) {
    for (; frames > 0; --frames) FrameLoop::Get().RunFrame();
  }
  // A second is counted as 60 frames; adding 0.5 rounds, so that 0.3 seconds are 18 frames in
  // spite of float errors.
  static void WaitSeconds(float seconds) { Wait(static_cast<int>(seconds * 60 + 0.5f)); }

  static void Tap(const Vector2& place) {
    Press(place);
    Release();
  }
  static void Press(const Vector2& place) {
    Engine::Input::Get().Press(0, OnScreen(place));
    Wait(1);
  }
  static void Drag(const Vector2& place) {
    Engine::Input::Get().Move(0, OnScreen(place));
    Wait(1);
  }
  static void Release() {
    Engine::Input::Get().Release(0);
    Wait(2);
  }

  static constexpr float pixelsPerUnit = 60;
  struct LastFrame {
    ~LastFrame() { FrameLoop::Get().RunFrame(); }
  } lastFrame;  // in which all tasks of the scene leave
  Engine::Scene scene;
  std::vector<Pin::IProcessor*> pins;

 private:
  void Touch() {
    std::vector<InputObjectData> inputs;
    for (auto* pin : pins)
      for (auto& connector : pin->Connectors())
        for (auto& input : connector->GetAllInputs()) inputs.push_back({*input, *input->collider});
    // Undoes OnScreen, then looks along +x from 20 in front of the board, so a ray meets the plane
    // at the touched place.
    auto rayThrough = [](const Vector2& pixel) {
      Vector2 place = (pixel - Vector2(270, 480)) / pixelsPerUnit;
      return Engine::Ray{OnBoard(place) - Vector3(20, 0, 0), {1, 0, 0}};
    };
    _layer.Process(inputs, CurrentTouches(rayThrough, [](auto&) { return false; }),
                   [](int) { return false; });
  }
  TouchLayer _layer;
  CancellationSource _until;
};

}  // namespace Vadirivu::VodavaVozazu::BoardTest
