/*
 * Checks what the animators of a band do to its colour, outline, shape and size, and above all
 * that they give everything back. Several of them can run on one band at once, so the tests start
 * them in different orders, let frames pass with Wait and compare the shown material with the
 * colour taken before anything played. Later tests follow a band as it is collected, thrown out of
 * a gate or followed by a neon streak.
 */
#include "bands.h"
#include "engine/render/particles.h"
#include "engine/render/renderer.h"
#include "services/progress/game_data.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::VodavaVozazu::Rubber::BandTest {

class Animators : public Bands {
 protected:
  // This reads the material that the renderer is showing, so it includes whatever an animation has
  // laid over the band's own colour.
  Color Shown() {
    return band.view->Object().Find("Tube")->Get<Engine::Renderer>().ShownMaterial().GetColor(
        Engine::PropertyId("_Color"));
  }
  float Trembling() {
    float widest = 0;
    auto& material = band.view->Object().Find("Tube")->Get<Engine::Renderer>().ShownMaterial();
    // The farthest offset in the map, whatever its direction, is the width of the trembling; a
    // band at rest gives 0.
    for (auto& offset : material.GetArray(Engine::PropertyId("_VibrationMap")))
      widest = std::max(widest, glm::length(offset));
    return widest;
  }

  IProcessor& band = Add(1, 0, {{-3, 0}, {3, 0}});
  Animator::IProcessor& animator = *band.animator;
  // Taken while the fixture is built and nothing plays yet, so band has to stand before it.
  Color own = Shown();
};

TEST_F(Animators, ColorsComeBackWhateverLiesOverThem) {
  animator.goodAttention->Play();
  Wait(15);
  EXPECT_NE(Shown(), own);
  animator.lock->Show();
  Wait(20);
  EXPECT_FALSE(animator.lock->IsPlaying());
  animator.badAttention->Play();
  // Playing it again while it runs must not leave a second run behind: after 60 frames it has
  // ended, while goodAttention still goes on.
  animator.badAttention->Play();
  Wait(60);
  EXPECT_FALSE(animator.badAttention->IsPlaying()) << "it blinks twice";
  EXPECT_TRUE(animator.goodAttention->IsPlaying()) << "it goes on until it is stopped";
  animator.goodAttention->Stop();
  animator.lock->Hide();
  Wait(30);
  EXPECT_EQ(Shown(), own);

  animator.lock->Show();
  animator.goodAttention->Play();
  Wait(5);
  // Reset comes while the lock and the blinking are both under way. The band is then dressed in
  // red with skin 0 as at the start, so own is still the colour to expect.
  band.Reset();
  band.view->SetCollection(View::CollectionType::Red);
  band.view->collection->Set(0);
  Wait(60);
  EXPECT_EQ(Shown(), own) << "nothing of it reaches the next level";
}

TEST_F(Animators, ShiningOutlineKeepsItsColorBelowBothBlinks) {
  auto& highlight = *band.view->highlight;
  highlight.SetIntensity(2);
  auto outline = highlight.Color();
  // Both orders matter: the blink that starts second finds the outline already tinted and must not
  // take that for the colour to return to. Only goodAttention needs a Stop, as the other ends by
  // itself.
  for (auto [first, second] : {std::pair(animator.goodAttention, animator.badAttention),
                               std::pair(animator.badAttention, animator.goodAttention)}) {
    first->Play();
    Wait(5);
    second->Play();
    Wait(3);
    EXPECT_NE(highlight.Color(), outline);
    animator.goodAttention->Stop();
    Wait(60);
    EXPECT_EQ(highlight.Color(), outline);
    EXPECT_EQ(Shown(), own);
  }
}

TEST_F(Animators, LockGivesBackTheOutline) {
  auto& highlight = *band.view->highlight;
  highlight.Activate();
  animator.lock->Show();
  // The second Show finds the outline already off. If it noted that as the state to restore, Hide
  // would leave the outline dark.
  animator.lock->Show();
  EXPECT_FALSE(highlight.IsActive());
  animator.lock->Hide();
  EXPECT_TRUE(highlight.IsActive());
}

TEST_F(Animators, PluckedBandTremblesAndComesToRest) {
  int stopped = 0;
  animator.vibration->Stopped.Subscribe({}, [&] { ++stopped; });
  animator.vibration->Play({1}, 6, 20);
  EXPECT_TRUE(animator.vibration->IsLinePlaying(1));
  EXPECT_FALSE(animator.vibration->IsLinePlaying(0));
  EXPECT_TRUE(band.view->IsViewType(RubberViewType::Default)) << "with enough steps to bend";
  float widest = 0;
  // A trembling line keeps passing through its rest position, so a single frame could show almost
  // nothing; the widest of 20 frames is what counts.
  for (int frame = 0; frame < 20; ++frame) {
    Wait(1);
    widest = std::max(widest, Trembling());
  }
  EXPECT_GT(widest, 0.1f);
  EXPECT_LT(widest, 0.21f);
  Wait(60);
  EXPECT_EQ(stopped, 1);
  EXPECT_EQ(Trembling(), 0);
  EXPECT_TRUE(band.view->IsViewType(RubberViewType::Optimised));

  ASSERT_TRUE(Tap(band, 10));
  animator.vibration->Play({}, 6, 20);
  EXPECT_FALSE(animator.vibration->IsPlaying()) << "not while it slides";
}

// It only counts the flashes, so each way of disappearing can be checked for whether it makes the
// screen flash.
class Hud final : public Sprocklet::UI::GameHUD {
 public:
  void BounceVignette() override { ++flashes; }
  int flashes = 0;
};

TEST_F(Animators, BandsDisappearInTheirOwnWays) {
  auto& hud = scene.Root().AddChild("HUD").Add<Hud>();
  auto& body = band.view->material->Root();
  struct Way {
    CollectID id;
    float seconds;
    int flashes;
  };
  for (auto& [id, seconds, flashes] :
       {Way{CollectID::BlackHole, 0.3f, 1}, Way{CollectID::ColorCorrect, 0.15f, 0},
        Way{CollectID::ColorIncorrect, 0.2f, 1}}) {
    hud.flashes = 0;
    animator.GetCollector(id).Play(Vector3(0, 4, 1));
    // At 60 frames a second, 0.3 s are 18 frames: after 16 the band must still be there, and 6
    // frames later it must be gone.
    Wait(static_cast<int>(seconds * 60) - 2);
    EXPECT_TRUE(band.view->Object().IsActive());
    Wait(6);
    EXPECT_FALSE(band.view->Object().IsActive()) << static_cast<int>(id);
    EXPECT_EQ(hud.flashes, flashes) << static_cast<int>(id);
    if (id == CollectID::BlackHole) EXPECT_LT(glm::distance(body.Position(), {0, 4, 1}), 1e-3f);
    band.Reset();
    EXPECT_NEAR(body.Scale().x, 1, 1e-4f);
    // The collector has switched the band's object off, so it must be shown again before the next
    // way is tried.
    animator.main->ShowImmediately();
  }
  // An id with no collector of its own shares the one for None.
  EXPECT_EQ(&animator.GetCollector(CollectID::GatePlus), &animator.GetCollector(CollectID::None));
  animator.GetCollector(CollectID::None).Play({});
  Wait(12);
  EXPECT_NEAR(body.Scale().x, 0, 1e-4f);
  auto& stars = band.Object().Find("Effects/Stars")->Get<Engine::ParticleSystem>();
  EXPECT_TRUE(stars.IsPlaying()) << "they outlast it";
  Wait(40);
  EXPECT_FALSE(stars.IsPlaying());
}

TEST_F(Animators, BandsOutOfAGateFlyAndShrinkAway) {
  auto& dropped = Template<IProcessor>("puzzle/band/dropped-band.json").Clone(scene.Root());
  dropped.Init();
  dropped.view->SetCollection(View::CollectionType::Green);
  auto& ring = dropped.view->material->Root();
  auto& look = ring.Object().Find("Ring")->Get<Engine::Renderer>().ShownMaterial();
  EXPECT_TRUE(ring.Object().IsActive());
  EXPECT_EQ(look.GetColor(Engine::PropertyId("_Color")), dropped.view->material->MainColor().Value());
  int completed = 0;
  dropped.animator->pusher->OnComplete.Subscribe({}, [&] { ++completed; });
  dropped.animator->pusher->Play({0, 5, 0});
  // The flight lasts between 30 and 50 frames: by the first check the ring has risen but not
  // arrived, by the second it has reported once and shrunk to nothing.
  Wait(30);
  EXPECT_GT(ring.Position().y, 0.3f);
  EXPECT_EQ(completed, 0);
  Wait(20);
  EXPECT_EQ(completed, 1);
  EXPECT_EQ(ring.Scale().x, 0);
}

TEST_F(Animators, NeonBandsLeaveAStreak) {
  auto& trails = *band.Object().Find("Laser/Trails");
  for (auto flags : {Sprackle::LevelFlags::None, Sprackle::LevelFlags::NeonRubbers}) {
    GameData::LevelFlags = flags;
    // The dot acts on the holder, the arrow on the animator inside. The holder is reset so that
    // the flags just set count for this pass.
    animator.neon.Reset();
    animator.neon->Play({0, 0, -3}, {0, 0, 3});
    EXPECT_EQ(trails.IsActive(), flags != Sprackle::LevelFlags::None);
  }
  Wait(15);
  EXPECT_NEAR(trails.transform.Position().z, 3, 1e-3f);
  animator.neon->Reset();
  EXPECT_FALSE(trails.IsActive());
  // The flags are global and would otherwise reach the tests that run later.
  GameData::LevelFlags = Sprackle::LevelFlags::None;
}

}  // namespace Vadirivu::VodavaVozazu::Rubber::BandTest
