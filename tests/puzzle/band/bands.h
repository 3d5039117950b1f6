#pragma once

#include <gmock/gmock.h>

#include "puzzle/band/rubber.h"

// Bands play on pins that are mere points here.
namespace Vadirivu::VodavaVozazu::Rubber::BandTest {

using Engine::FrameLoop, Engine::Scene, Point::Flags, View::RubberViewType;
using testing::ElementsAre;

class Bands : public testing::Test {
 protected:
  Bands() { SharedData::IsFirstLoop = false; }

  /// Points are numbered 10 * band + 0, 1, 2...; places are width and height on the board.
  IProcessor& Add(int id, int layer, std::vector<Vector2> places) {
    auto& band = Template<IProcessor>("puzzle/band/band.json").Clone(scene.Root());
    band.Init();
    Place(band, id, layer, places);
    return band;
  }
  void Place(IProcessor& band, int id, int layer, std::vector<Vector2> places) {
    band.SetID(id);
    for (int i = 0; i < static_cast<int>(places.size()); ++i) {
      auto& point = Template<Point::IProcessor>(
                        Engine::ParseData(R"({ "components": { "Rubber.Point": {} } })", "point"))
                        .Clone(scene.Root());
      point.Init();
      point.SetID(10 * id + i);
      point.Activate();
      point.SetPosition({-0.3f * static_cast<float>(layer), places[i].y, places[i].x});
      band.path->Add(point);
    }
    band.animator->main->ShowImmediately();
    Wait(2);
  }

  static void Wait(int frames) {
    for (; frames > 0; --frames) FrameLoop::Get().RunFrame();
  }
  static int WaitUntilFree(IProcessor& band, int pointId) {
    int frames = 0;
    for (; band.animator->collapse->IsPlaying(pointId) && frames < 600; ++frames) Wait(1);
    return frames;
  }
  static bool Tap(IProcessor& band, int pointId) {
    band.path->Find(pointId).Collapse();
    return band.animator->collapse->IsPlaying(pointId);
  }
  /// Like a pin that brings a caught point back.
  static void Return(IProcessor& band, int pointId, const Vector3& position) {
    band.path->Find(pointId).SetPosition(position);
    band.path->Find(pointId).Set(Flags::Stuck, false);
    Wait(2);
  }

  struct LastFrame {
    ~LastFrame() { FrameLoop::Get().RunFrame(); }
  } lastFrame;  // in which all tasks of the scene leave
  Scene scene;
};

}  // namespace Vadirivu::VodavaVozazu::Rubber::BandTest
