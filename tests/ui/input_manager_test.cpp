/*
 * Checks how touches reach game objects by layer through the input manager. A distributor lists
 * pairs of a listener and a collider for each layer; the collider decides whether a touch hits,
 * and the listener writes what it is told into one shared string. Comparing that string checks who
 * was called and in which order.
 */
#include "ui/views/input_manager.h"

#include <gtest/gtest.h>

#include "fixture.h"

namespace Vadirivu::InputManagerTest {

static std::string heard;

// Listens to touches and writes them down under its name. Its action counts are fixed, 2 for
// Success and 1 otherwise, so that sums over a layer can be foreseen.
class Pin final : public IInput {
 public:
  std::string name;
  bool isBlocking = false;
  bool IsActive() const override { return true; }
  bool IsBlocking() const override { return isBlocking; }
  int GetActionsCount(ToolKit::InputActionType type) const override {
    return type == ToolKit::InputActionType::Success ? 2 : 1;
  }
  void OnInputDown(const ToolKit::InputData&) override { heard += name + " down "; }
  void OnInputClick(const ToolKit::InputData&) override { heard += name + " click "; }
  void OnInputClickFailed(const ToolKit::InputData&) override { heard += name + " failed "; }
  void OnInputUp(const ToolKit::InputData&) override { heard += name + " up "; }
};

/// Hears fingers that come down on its place in the world.
class Spot final : public IInputCollider {
 public:
  Vector3 place{0};
  bool IsActive() const override { return true; }
  ToolKit::IntersectInfo Intersect(const ToolKit::InputData& data) const override {
    // The length of the cross product is the distance between the place and the ray, provided that
    // the ray's direction has length 1.
    return {glm::length(glm::cross(place - data.WorldRay.origin, data.WorldRay.direction)) < 0.1f, 0, 1};
  }
};
struct Eye final : IMainCamera {
  Engine::Camera* EngineCamera() const override { return &Object().Get<Engine::Camera>(); }
  bool IsActive() const override { return true; }
};

/// The left or the right half of the screen.
class Half final : public IInputCollider {
 public:
  bool isLeft = true;
  bool IsActive() const override { return true; }
  ToolKit::IntersectInfo Intersect(const ToolKit::InputData& data) const override {
    // 270 is the middle of the 540 pixels that the fixture sets as width.
    return {(data.TouchPosition.x < 270) == isLeft, 0, 1};
  }
};

struct Distributor final : IInputDistributor {
  std::vector<int> layers{1, 2};
  std::map<int, std::vector<InputObjectData>> inputs;
  std::span<const int> Layers() const override { return layers; }
  // Throws for a layer without an entry, so even an empty layer that is listed in layers needs
  // one.
  std::span<const InputObjectData> Inputs(int layer) const override { return inputs.at(layer); }
};

struct Manager : UiTest {
  SceneObject& object = scene->Root().AddChild("board");
  Distributor& distributor = object.Add<Distributor>();
  // AddPin uses object and distributor, so these members must stay below them. The order of the
  // calls is the order within a layer.
  Pin &left = AddPin(1, "left", true), &right = AddPin(1, "right", false), &below = AddPin(2, "below", true);
  Shared::InputManager::IProcessor& manager =
      Template<Shared::InputManager::IProcessor>(
          Engine::ParseData(R"({ "components": { "InputManager": {} } })", "test"))
          .Clone(scene->Root());

  Manager() {
    manager.Init({distributor, {}});
    manager.Activate();
    // Drops whatever was heard during the setup, since the string is shared by the tests.
    heard.clear();
  }
  Pin& AddPin(int layer, const char* name, bool isLeft) {
    auto& pin = object.Add<Pin>();
    auto& half = object.Add<Half>();
    pin.name = name;
    half.isLeft = isLeft;
    distributor.inputs[layer].push_back({pin, half});
    return pin;
  }
  // Lets a frame pass after each step so that the manager sees press, move and release one by one.
  // Returns what was heard and empties the string for the next touch.
  static std::string Touch(Vector2 from, Vector2 to) {
    Engine::Input::Get().Press(0, from);
    PassFrame();
    Engine::Input::Get().Move(0, to);
    PassFrame();
    Engine::Input::Get().Release(0);
    PassFrame();
    return std::exchange(heard, {});
  }
};

TEST_F(Manager, LetsEachLayerHearItsTouches) {
  EXPECT_EQ(Touch({100, 100}, {100, 100}), "left down below down left click left up below click below up ");
  // The finger leaves the left half before it is lifted, so the click fails, but both pins still
  // hear the up.
  EXPECT_EQ(Touch({100, 100}, {400, 100}), "left down below down left failed left up below failed below up ");
  // A blocking pin in layer 1 keeps the touch from layer 2.
  left.isBlocking = true;
  EXPECT_EQ(Touch({100, 100}, {100, 100}), "left down left click left up ");
  // Both pins of layer 1 are added up: 2 + 2.
  EXPECT_EQ(manager.GetActionsCount(1, ToolKit::InputActionType::Success), 4);
}

TEST_F(Manager, AFingerMeansWhatWasThereAMomentAgo) {
  auto& eye = scene->Root().AddChild("eye");
  eye.Add<Engine::Camera>();
  auto &seen = object.Add<Pin>(), &next = object.Add<Pin>();
  seen.name = "seen", next.name = "next";
  auto &here = object.Add<Spot>(), &beside = object.Add<Spot>();
  here.place = {0, 0, 10}, beside.place = {1, 0, 10};
  // Replaces the pins of the fixture. Layer 2 stays listed, so it gets an empty entry.
  distributor.inputs = {{1, {{seen, here}, {next, beside}}}, {2, {}}};
  manager.Reset();
  manager.Init({distributor, eye.Add<Eye>()});
  manager.Activate();
  // Gives the manager some time with the camera in its old place before it moves.
  Pass(0.5f);
  // The middle of the screen now looks at "beside". A touch right after the move still counts for
  // "here", and only half a second later for the new view.
  eye.transform.SetPosition({1, 0, 0});
  PassFrame();
  EXPECT_EQ(Touch({270, 480}, {270, 480}), "seen down seen click seen up ");
  Pass(0.5f);
  EXPECT_EQ(Touch({270, 480}, {270, 480}), "next down next click next up ");
}

TEST_F(Manager, LeavesSwitchedOffLayersAndTheUiAlone) {
  // Switching off is counted: after two calls a single ActivateLayer is not enough. Reset clears
  // the count.
  manager.DeactivateLayer(1);
  manager.DeactivateLayer(1);
  manager.ActivateLayer(1);
  EXPECT_EQ(Touch({400, 100}, {400, 100}), "");
  manager.Reset();
  EXPECT_EQ(Touch({400, 100}, {400, 100}), "right down right click right up ");

  Clone<SceneObject>(
      R"({ "components": { "Rectangle": { "size": [300, 300] }, "Image": { "takesTouches": true } } })");
  PassFrame();
  EXPECT_EQ(Touch({280, 480}, {500, 100}), "") << "it began on the UI";
  manager.Deactivate();
  EXPECT_EQ(Touch({400, 100}, {400, 100}), "");
}

}  // namespace Vadirivu::InputManagerTest
