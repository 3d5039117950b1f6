#pragma once

#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "services/saving/saver.h"

namespace Vadirivu {

/// The game's saver, where features look for it. It goes with its scene.
inline Shared::Saver::IProcessor& StartSaver(Engine::Scene& scene) {
  static auto& data = Engine::ParseData(R"({ "components": { "Saver": {} } })", "saver");
  auto& saver = Template<Shared::Saver::IProcessor>(data).Clone(scene.Root());
  saver.Init();
  SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
  return saver;
}

/// For features that save: nothing is saved yet, and nothing reaches the disk.
struct SavingTest : testing::Test {
  SavingTest() {
    Engine::Preferences::Get().Open("");
    SharedData::Reset();
    saver = StartSaver(*scene);
  }
  ~SavingTest() override { SharedData::Reset(); }

  std::optional<Engine::Scene> scene{"Scene"};
  Ref<Shared::Saver::IProcessor> saver;
};

}  // namespace Vadirivu
