/*
 * Builds the puzzle in a scene of its own, so that tests can load levels, run frames and start the
 * game again. Start makes the saver, camera, environment and progress info first and registers the
 * last three for the others to find, then clones the puzzle and takes references to its parts. End
 * throws the scene away but leaves the preferences, which is why Restart finds the saved data.
 * Only the constructor and the destructor wipe them.
 */
#pragma once

#include <gmock/gmock.h>

#include "../../saving.h"
#include "engine/platform/preferences.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "puzzle/level/level_store.h"
#include "services/progress/game_data.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::VodavaVozazu::Test {

using Engine::FrameLoop, Rubber::Point::Flags;

/// A thing to collect, of which the game has none yet.
class Gem final : public ActivatableProcessorBase<Collectable::IProcessor> {
 public:
  CollectableType Type() const override { return Data().type; }
  bool IsCollected() const override { return _isCollected; }
  void SetCollected(bool is) override { _isCollected = is; }
  Vector3 Position() const override { return _place; }
  Vector3 SmartPosition() const override { return _place; }
  void SetPosition(const Vector3& place) override { _place = place; }
  void Revert() override { ++reverted; }
  // Shared by all gems, so a test can count without holding one; Flow sets it back to 0.
  static inline int reverted = 0;

 private:
  Vector3 _place{0};
  bool _isCollected = false;
};
// Makes the class known under the name that the level settings below use for their Gem template.
inline const NamedComponent<Gem> gem("Test.Gem");

/// The puzzle of the game with its camera and environment, but without the main loop. Saved data stays when
/// the program ends.
class Flow : public testing::Test {
 protected:
  Flow() {
    Engine::Preferences::Get().DeleteAll();
    Gem::reverted = 0;
    Start();
  }
  ~Flow() override {
    // The scene goes first, so that nothing it does on its way out can write into the wiped
    // preferences.
    End();
    Engine::Preferences::Get().DeleteAll();
    GameData::LevelFlags = LevelFlags::None;
  }

  void Start() {
    SharedData::Reset();
    SharedData::IsFirstLoop = false;
    scene.emplace();
    // The pointer is never read; it only tells the lambda which T to clone and register.
    auto add = [&]<class T>(T*, const Engine::Data& data) -> T& {
      auto& feature = Template<T>(data).Clone(scene->Root());
      feature.Init();
      SharedData::DI().Register<T>(feature);
      return feature;
    };
    saver = StartSaver(*scene);
    add((Sprocklet::Camera::IProcessor*)nullptr, Engine::LoadData("stage/camera.json"));
    environment =
        add((Sprocklet::Environment::IProcessor*)nullptr, Engine::LoadData("stage/environment.json"));
    add((Game::Info::IProcessor*)nullptr,
        Engine::ParseData(R"({"components": {"Puzzle.Info": {}}})", "progress"));
    puzzle = Template<Game::IProcessor>(Engine::ParseData(R"({
      "template": "puzzle/puzzle.json",
      "children": [{ "name": "Board", "components": { "Puzzle.Gameplay": { "level": { "Puzzle.Level": { "settings": {
        "pinTemplate": "puzzle/board/pin/pin.json", "rubberTemplate": "puzzle/band/band.json",
        "zoneTemplates": { "BlackHole": "puzzle/board/zone/black-hole.json", "Color": "puzzle/board/zone/color.json" },
        "collectableTemplates": { "Gem": { "components": { "Test.Gem": {} } } }
      } } } } } }]
    })",
                                                          "puzzle"))
                 .Clone(scene->Root());
    puzzle->Init();
    InitLoops(puzzle->loops, NoneData{});
    info = puzzle->info;
    level = puzzle->gameplay->level;
    loader = puzzle->gameplay->loader;
  }
  /// As when the program is killed: nothing is notified.
  void End() {
    scene.reset();
    SharedData::Reset();
    Wait(0.1f);
  }
  void Restart() {
    // References taken from the old scene are dead after this. Start renews the members below, but
    // a test must fetch its own again.
    End();
    Start();
  }

  /// A level by its name, wherever it stands.
  void Load(const char* name) {
    auto& levels =
        Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::RemoteSequencesConfig>()
            .LevelSequence;
    // This one is asked for as number 0 and not looked up. The others are numbered from 1, so the
    // first in the sequence loads as 1.
    if (name == std::string_view("first-tap")) return Load(0);
    auto place = std::ranges::find(levels, name, &Sprackle::LevelModel::Name);
    ASSERT_NE(place, levels.end()) << name;
    Load(static_cast<int>(place - levels.begin()) + 1);
  }
  void Load(int number) {
    // Only ever raised: going back to level 3 after 12 leaves 12 unlocked, as when an old level is
    // played again.
    info->LastUnlockedLevelNumber.Set(std::max(info->LastUnlockedLevelNumber.Value(), number));
    info->CurrentLevelNumber.Set(number);
    loader->LoadImmediately(puzzle->converter->level->ToGameplayID(number));
  }
  static void Wait(float seconds) {
    // Counts 60 frames to a second, and a fraction of a frame becomes a whole one: 0.5 gives 30
    // frames, 0.01 gives one.
    for (int i = 0; i < seconds * 60; ++i) FrameLoop::Get().RunFrame();
  }
  IAsyncLoop& Loop(const char* id) const { return **puzzle->loops.Find(ID(id)); }
  Rubber::Point::IProcessor& Point(int band, int index) const {
    // The index isn't checked, so it must be one of the band's points.
    return *LevelExtensions::FindRubber(*level, band).path->Points()[static_cast<std::size_t>(index)];
  }

  Pin::Connector::IProcessor& ConnectorOf(const Rubber::Point::IProcessor& point) const {
    return Pin::FindConnector(LevelExtensions::FindPin(*level, point), point);
  }
  void Release(int band, int index) const { Point(band, index).Collapse(); }

  // Optional, so that End can destroy the scene and Start build a new one in the same fixture.
  std::optional<Engine::Scene> scene;
  Ref<Shared::Saver::IProcessor> saver;
  Ref<Sprocklet::Environment::IProcessor> environment;
  Ref<Game::IProcessor> puzzle;
  Ref<Game::Info::IProcessor> info;
  Ref<Level::IProcessor> level;
  Ref<Gameplay::Loader::IProcessor> loader;
};

}  // namespace Vadirivu::VodavaVozazu::Test
