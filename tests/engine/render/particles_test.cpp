/*
 * Plays particle systems cloned from data and checks when they count as playing, alone and with
 * children, and how values in data override those of a template. Time is advanced by Wait(), which
 * runs whole frames and so may go past the asked time by part of a frame.
 */
#include "engine/render/particles.h"

namespace Engine {

static ParticleSystem& Clone(Scene& scene) {
  auto& data = ParseData(R"({
    "components": { "ParticleSystem": { "playsOnEnable": false, "emitter": { "duration": 0.2, "lifetime": 0.3, "speed": [1, 2] } } },
    "children": [{ "components": { "ParticleSystem": { "playsOnEnable": false, "emitter": { "duration": 0.2, "lifetime": 1 } } } }]
  })",
                         "burst.json");
  // The template is temporary, but the clone belongs to the scene and lives as long as that.
  return Template<ParticleSystem>(data).Clone(scene.Root());
}

static void Wait(float seconds) {
  for (float end = static_cast<float>(FrameLoop::Get().Now()) + seconds;
       static_cast<float>(FrameLoop::Get().Now()) < end;)
    FrameLoop::Get().RunFrame();
}

TEST(Particles, PlayWithTheirChildrenUntilTheLastHasGone) {
  Scene scene;
  auto& parent = Clone(scene);
  auto& child = parent.Object().Children()[0]->Get<ParticleSystem>();
  EXPECT_FALSE(parent.IsPlaying());
  parent.Play();
  EXPECT_TRUE(parent.IsPlaying() && child.IsPlaying());
  // The parent's particles live 0.3 s and the child's 1 s. The parent doesn't count as playing on
  // account of its child.
  Wait(0.4f);
  EXPECT_FALSE(parent.IsPlaying());
  EXPECT_TRUE(child.IsPlaying());
  parent.Stop(true, true);
  EXPECT_FALSE(child.IsPlaying());
}

TEST(Particles, KeepWhatATemplateSaysOfThem) {
  Scene scene;
  auto& particles = Template<ParticleSystem>(ParseData(R"({
    "template": { "components": { "ParticleSystem": { "emitter": { "burst": 3, "lifetime": 7, "colors": ["#ff0000", "#00ff00"] } } } },
    "components": { "ParticleSystem": { "emitter": { "burst": 5, "colors": ["#0000ff"] } } }
  })",
                                                       "burst.json"))
                        .Clone(scene.Root());
  auto& emitter = particles.GetEmitter();
  EXPECT_EQ(emitter.burst, 5);
  EXPECT_EQ(emitter.lifetime.from, 7);
  // A list replaces the template's list as a whole, while lifetime, which isn't named, is kept.
  EXPECT_EQ(emitter.colors, (std::vector{Color{0, 0, 1, 1}}));
}

TEST(Particles, EndWhenTheirObjectIsSwitchedOff) {
  Scene scene;
  auto& particles = Clone(scene);
  particles.Play();
  Wait(0.1f);
  particles.Object().SetActive(false);
  // Switching on again doesn't resume what was ended, and playsOnEnable is false.
  particles.Object().SetActive(true);
  EXPECT_FALSE(particles.IsPlaying());
}

}  // namespace Engine
