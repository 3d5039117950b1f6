#include "engine/platform/preferences.h"
#include "framework/module.h"
#include "framework/optimizer.h"
#include "services/publisher/omb_kit.h"
#include "services/saving/saver.h"
#include "services/saving/static_savers.h"
#include "services/sound/sounds.h"
#include "shell/app_version_handler.h"
#include "shell/game.h"

namespace Vadirivu::Sprocklet::Game::StartTest {

using Engine::FrameLoop;

class EmptyGame final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    Data().appVersionHandler->ProcessGameplayData(SharedData::DI().Resolve<Shared::Saver::IProcessor>());
  }
};
static const NamedComponent<EmptyGame> emptyGame("Test.EmptyGame");

struct Start : testing::Test {
  Start() {
    SharedData::Reset();
    Engine::Preferences::Get().DeleteAll();
    Sound::SystemMute = true;
  }
  ~Start() override { Engine::Preferences::Get().DeleteAll(); }

  /// What the publisher hears of a launch.
  static std::string Launch(const std::string& fields = "", const std::string& game = "Test.EmptyGame",
                            int seconds = 6) {
    std::string told;
    Engine::LogListener listener([&](auto, auto& line) {
      // The prefix is 30 characters long, so what remains is the bare name of the stage.
      if (line.starts_with("tutorial step: Initialization ")) told += line.substr(30) + " ";
    });
    Engine::Scene scene;
    // The extra fields go right behind the game's entry, so they must begin with a comma.
    auto& data = Engine::ParseData(
        R"({"components": {"GameStarter": {"appVersionHandler": {"Shell.AppVersionHandler": {}}, "game": {")" +
            game + "\": {}}" + fields + "}}}",
        "boot");
    Template<>(data).Clone(scene.Root());
    for (int i = 0; i < 10 * seconds; ++i) FrameLoop::Get().RunFrame(0.1f);
    return told;
  }
};

TEST_F(Start, TellsItsStagesAtTheFirstLaunchAlone) {
  EXPECT_EQ(Launch(), "init_optimization omb_kit_init_0 init_configs init_game logo_show_ended ");
  EXPECT_TRUE(SharedData::IsFirstRun);
  EXPECT_FALSE(Sound::SystemMute);
  // The preferences of the first launch are still there, so no stage is reported again.
  EXPECT_EQ(Launch(), "");
  EXPECT_FALSE(SharedData::IsFirstRun);
  EXPECT_EQ(Engine::Preferences::Get().Int("new_build"), 0);
}

class BrokenOptimizer final : public ModuleProcessorBase<IOptimizerProcessor<>> {
  void Optimize() override { throw std::runtime_error("no shaders"); }
};
static const NamedComponent<BrokenOptimizer> brokenOptimizer("Test.BrokenOptimizer");

TEST_F(Start, GoesOnWithoutWhatItCanDoWithout) {
  EXPECT_TRUE(Launch(R"(, "optimizer": {"Test.BrokenOptimizer": {}})").ends_with("logo_show_ended "));
}

TEST_F(Start, DoesWithoutAPublisherWhoNeverAnswers) {
  struct : OmbKit {
    float initializedProgress() override { return 0; }
  } silent;
  OmbKit::Use(&silent);
  // The silent kit stays at progress 0, so the start has to stop waiting by itself; 16 seconds
  // leave it time for that, where the usual 6 may not.
  Launch("", "Test.EmptyGame", 16);
  // The kit is a local, so it is taken out of use before it goes.
  OmbKit::Use(nullptr);
  EXPECT_FALSE(Sound::SystemMute);
  EXPECT_FALSE(ToolKit::PrefsSaver::Deserialize<bool>("REMOTE_CONFIG_DATA_SAVED"))
      << "his values still count when they come";
}

class Broken final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override { throw std::runtime_error("no levels"); }
};
static const NamedComponent<Broken> broken("Test.BrokenGame");

TEST_F(Start, SaysWhyThereIsNoGame) {
  std::string errors;
  Engine::LogListener listener([&](auto level, auto& line) {
    if (level == Engine::LogLevel::Error) errors += line + "\n";
  });
  Launch("", "Test.BrokenGame");
  // Exactly one error, with the text of the exception in it.
  EXPECT_EQ(errors, "the game can't start: no levels\n");
}

}  // namespace Vadirivu::Sprocklet::Game::StartTest
