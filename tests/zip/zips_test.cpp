/*
 * Plays zip levels with simulated fingers and checks what the game reports afterwards; the last
 * two tests check how block points are worked out and whether the stored levels can be read and
 * won. The fixture clones a zip game into the scene. Tests then load a level by name, turn a
 * progress along a zip into a screen point, and press, move or release a finger there. Short waits
 * after these steps let the game take in one event before the next. Input, camera bounds and the
 * sound mute outlive a single level, so they are reset or compared with values taken earlier.
 */
#include "../puzzle/flow/flow.h"
#include "engine/input/input.h"
#include "puzzle/zips/lock_points.h"
#include "services/saving/saver_keys.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "toolkit/geometry.h"
#include "zip/game.h"

namespace Vadirivu::ZipPuzzle {

using testing::ElementsAre, testing::FloatNear, testing::IsEmpty, testing::SizeIs;

/// Levels of zips beside the puzzle of the game, played by fingers.
class Zips : public VodavaVozazu::Test::Flow {
 protected:
  Zips() {
    // Input is one object for the whole program, so fingers still down from an earlier test would
    // count here too.
    Engine::Input::Get().Reset();
    StartZips();
  }
  // Also runs after a restart, when the reference must point to a new game. Init comes before the
  // input is activated.
  void StartZips() {
    zips = Template<Game::IProcessor>("zip/zip.json").Clone(scene->Root());
    zips->Init();
    zips->input->Activate();
  }
  void Restart() {
    Flow::Restart();
    StartZips();
  }

  void Load(const char* name) { zips->loader->LoadImmediately(VodavaVozazu::ToGameplayID(name)); }
  Zip::ZipLock& ZipAt(std::size_t index) const { return *zips->container->Zips().at(index); }
  std::vector<float> Progress() const {
    std::vector<float> all;
    for (auto& zip : zips->container->Zips()) all.push_back(zip->Progress());
    return all;
  }

  // Goes in a straight line from start to end: 0 is the start, 0.5 the middle, and 1.05 lies a
  // twentieth of the length past the end. Nothing is clamped, so a finger can be put beyond a zip.
  Vector2 OnScreen(const Zip::ZipLock& zip, float progress) const {
    auto& camera = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().main;
    return Vector2(
        camera.WorldToScreenPoint(zip.StartPoint() + (zip.EndPoint() - zip.StartPoint()) * progress));
  }
  void Press(int finger, const Zip::ZipLock& zip, float progress) const {
    Engine::Input::Get().Press(finger, OnScreen(zip, progress));
    Wait(0.01f);
  }
  void Move(int finger, const Zip::ZipLock& zip, float progress) const {
    Engine::Input::Get().Move(finger, OnScreen(zip, progress));
    Wait(0.01f);
  }
  static void LetGo(int finger) {
    Engine::Input::Get().Release(finger);
    Wait(0.03f);
  }
  // Starts where the zip stands now, so a second pull goes on from the first. From 0 to 1.05 the
  // finger visits 0, 0.1 and so on, and the move after the loop makes sure that it ends exactly on
  // the target.
  void Pull(const Zip::ZipLock& zip, float to = 1.05f) const {
    Press(0, zip, zip.Progress());
    for (float way = zip.Progress(); way < to; way += 0.1f) Move(0, zip, way);
    Move(0, zip, to);
    LetGo(0);
  }

  Ref<Game::IProcessor> zips;
};

/// Whoever hesitates sees what he can pull. That is no move of his.
TEST_F(Zips, AHintMovesNothing) {
  Load("straps");
  ZipAt(0).Beckon();
  Wait(0.12f);
  EXPECT_GT(ZipAt(0).CurrentProgress(), 0.02f);
  EXPECT_FALSE(zips->container->AnyZipsMoved());
  // The finger goes down where the hint has brought the slider, not at the progress that counts as
  // played.
  Press(0, ZipAt(0), ZipAt(0).CurrentProgress());
  Move(0, ZipAt(0), 1.05f);
  LetGo(0);
  EXPECT_TRUE(ZipAt(0).IsUnlocked()) << "a finger takes over";
}

/// A small thing is played from nearer, and the next board isn't.
TEST_F(Zips, AThingHasItsOwnFraming) {
  auto& seen = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().bounds->viewRect;
  // A copy, because the reference follows the camera: the width must grow while the level is shown
  // and be exactly this again after unloading.
  float before = seen.width;
  InitLoops(zips->loops, NoneData{});
  Load("first-zip");
  auto show = (**zips->loops.Find(ID("ShowZips"))).AsyncRun();
  Wait(4);
  EXPECT_TRUE(show.IsDone());
  EXPECT_GT(seen.width, before + 0.1f);
  zips->loader->UnloadImmediately();
  EXPECT_EQ(seen.width, before);
}

/// In the first level one zip lies across that of the thing.
TEST_F(Zips, AZipIsHeldUntilTheOneAcrossItIsOpen) {
  std::vector<HapticType> felt;
  CancellationSource until;
  Haptics::Played.Subscribe(until.Token(), [&](HapticType kind) {
    if (kind != HapticType::Selection) felt.push_back(kind);
  });
  Load("first-zip");
  auto &red = ZipAt(0), &gold = ZipAt(1);
  float held = gold.BlockPoint();
  // With these numbers the stop is at 2.05 / 4.2, about 0.488 of the way.
  EXPECT_NEAR(held, (2.1f + 0.3f - 0.35f) / 4.2f, 0.01f) << "it stops before the red one, not under it";

  Press(0, gold, 0);
  Move(0, gold, 0.3f);
  EXPECT_NEAR(gold.CurrentProgress(), 0.3f, 0.01f) << "in the same frame";
  // The finger asks for 0.9, far past the stop near 0.488. The progress falls back at once to
  // about 0.388, while the slider that is seen is still on its way there, so the two values differ
  // for a moment.
  Move(0, gold, 0.9f);
  EXPECT_THAT(felt, ElementsAre(HapticType::MediumImpact));
  EXPECT_NEAR(gold.Progress(), held - 0.1f, 0.001f);
  EXPECT_GT(gold.CurrentProgress(), held - 0.05f) << "it swings back";
  Move(0, gold, 1);
  LetGo(0);
  Wait(0.4f);
  EXPECT_NEAR(gold.CurrentProgress(), held - 0.1f, 0.001f) << "the finger has lost it";

  Pull(red);
  EXPECT_TRUE(red.IsUnlocked());
  EXPECT_EQ(gold.BlockPoint(), Zip::ZipLock::Free);
  // Its slider still flies over the other one.
  Pull(gold);
  EXPECT_FALSE(zips->container->HasLockedZips());
  // One impact came from the bump, and two more have been felt by the time both zips are open.
  EXPECT_THAT(felt, SizeIs(3));
}

TEST_F(Zips, OnlyTheFirstFingerDrags) {
  Load("straps");
  auto &first = ZipAt(0), &second = ZipAt(1);
  Press(0, first, 0);
  Press(1, second, 0);
  // The second finger is down and moving, but the first one has the drag, so the other zips must
  // stay at exactly 0.
  Move(1, second, 0.5f);
  Move(0, first, 0.4f);
  EXPECT_THAT(Progress(), ElementsAre(FloatNear(0.4f, 0.03f), 0, 0, 0));
  LetGo(1);
  Move(0, first, 0.6f);
  EXPECT_NEAR(first.Progress(), 0.6f, 0.03f);

  // A thumb that only rests there gives way.
  Wait(1.1f);
  // The first finger is still down but hasn't moved for 1.1 seconds. The second has to press anew
  // to take over; its earlier press was already let go.
  Press(1, second, 0);
  Move(1, second, 0.3f);
  EXPECT_NEAR(second.Progress(), 0.3f, 0.03f);

  // The system takes the finger away.
  Engine::Input::Get().Reset();
  // After the reset no finger is down, though none was released. A drag that still waited for its
  // finger would block the pull that follows.
  Wait(0.02f);
  Pull(second, 0.5f);
  EXPECT_NEAR(second.Progress(), 0.5f, 0.03f);
}

/// A finger covers the last bit of the way.
TEST_F(Zips, LetGoShortOfTheEndTheyOpen) {
  Load("straps");
  // The limit for opening lies between the two pulls: 0.8 isn't enough, 0.96 is.
  Pull(ZipAt(0), 0.8f);
  EXPECT_FALSE(ZipAt(0).IsUnlocked());
  Pull(ZipAt(0), 0.96f);
  EXPECT_TRUE(ZipAt(0).IsUnlocked());
}

TEST_F(Zips, SoundAsFastAsTheyArePulled) {
  Template<Sound>("services/sounds.json").Clone(scene->Root());
  Sound::SystemMute = false;
  Load("straps");
  auto& zip = ZipAt(0);
  // Shared by all calls of the lambda, so each goes on where the last one stopped. The steps add
  // up to 15 * (0.006 + 0.02 + 0 + 0.02) = 0.69, which leaves the zip short of opening.
  float way = 0;
  auto pull = [&](float step) {
    for (int i = 0; i < 15; ++i) Move(0, zip, way += step);
    return Sound::GetSoundVolume(SoundType::ZipOpen);
  };
  Press(0, zip, 0);
  float slow = pull(0.006f), fast = pull(0.02f);
  EXPECT_GT(slow, 0.1f);
  EXPECT_GT(fast, slow + 0.1f);
  EXPECT_LT(pull(0), 0.1f) << "at rest";
  pull(0.02f);
  LetGo(0);
  EXPECT_EQ(Sound::GetSoundVolume(SoundType::ZipOpen), 0);
  // The mute is static and would stay off for later tests. A failed EXPECT doesn't leave the
  // function, so this line is still reached after one.
  Sound::SystemMute = true;
}

TEST_F(Zips, ComeBackAsTheyWereLeft) {
  auto isSaved = [this] { return saver->Has<Save::ZipGameplayStateData>(SaverKeys::ZipPuzzleGameplayState); };
  Load("scarf");
  auto colors = [this] { return std::vector{ZipAt(0).ColorID(), ZipAt(1).ColorID()}; };
  auto before = colors();
  Pull(ZipAt(1));
  // One zip is open and one is halfway, so both kinds of state have to survive the restart.
  Pull(ZipAt(0), 0.4f);
  Wait(2);
  auto left = Progress();
  Restart();
  Load("scarf");
  EXPECT_EQ(Progress(), left);
  EXPECT_EQ(colors(), before);
  EXPECT_TRUE(ZipAt(1).IsUnlocked());
  EXPECT_TRUE(ZipAt(1).destroyAnimator->IsPlaying()) << "it isn't seen any more";
  EXPECT_GE(ZipAt(0).BlockPoint(), 1) << "and holds nothing";

  // One that opens is saved at once.
  Pull(ZipAt(0));
  // There is no wait before this restart, unlike the first one, so the opening must have been
  // saved by itself.
  Restart();
  Load("scarf");
  EXPECT_TRUE(ZipAt(0).IsUnlocked());

  // Another level begins afresh, and so does an abandoned one.
  zips->loader->UnloadImmediately();
  Load("hush");
  Pull(ZipAt(1), 0.3f);
  zips->loader->UnloadImmediately();
  Load("hush");
  EXPECT_FALSE(zips->container->AnyZipsMoved());

  // One that is won is kept as it is, for its rewards, and forgotten when it goes.
  for (auto& zip : zips->container->Zips())
    if (!zip->IsUnlocked()) zip->Restore(1);
  // Restore has put the remaining zips at their end without a finger. Frames run before the
  // restart, so the game can notice that the level is won.
  Wait(0.02f);
  Restart();
  Load("hush");
  EXPECT_FALSE(zips->container->HasLockedZips());
  zips->loader->UnloadImmediately();
  EXPECT_FALSE(isSaved());

  // Damage costs the level's state, not the game.
  saver->Serialize(std::string("?"), SaverKeys::ZipPuzzleGameplayState);
  zips->loader->UnloadImmediately();
  Load("scarf");
  EXPECT_THAT(Progress(), SizeIs(3));
}

TEST_F(Zips, TheNextLevelMayComeBeforeTheLastHasGone) {
  auto& bounds = *SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>().bounds;
  float offset = bounds.boundsOffset;
  Load("scarf");
  // Nobody waits for this unload, so it is still running when the next level is loaded. It must
  // then take away neither the four new zips nor their saved state.
  zips->loader->AsyncUnload({}).Forget();
  Wait(0.1f);
  EXPECT_THAT(zips->container->Zips(), SizeIs(3)) << "still seen";
  Load("straps");
  Wait(0.6f);
  EXPECT_THAT(zips->container->Zips(), SizeIs(4));
  EXPECT_TRUE(saver->Has<Save::ZipGameplayStateData>(SaverKeys::ZipPuzzleGameplayState));
  zips->loader->AsyncUnload({}).Forget();
  Wait(0.6f);
  EXPECT_THAT(zips->container->Zips(), IsEmpty());
  EXPECT_EQ(bounds.boundsOffset, offset);
}

TEST(LockPoints, AreAtTheFirstLineThatCrosses) {
  class Stick final : public Zip::ZipLock {
   public:
    // Seen from the front, the stick runs from (0, 0) to (10, 0), the plane in which the lines
    // below are given. The 5 in depth must not change the result.
    Vector3 StartPoint() const override { return {0, 0, 0}; }
    Vector3 EndPoint() const override { return {5, 0, 10}; }  // as seen from the front, ten to the left
    void SetBlockPoint(float progress) override { blockPoint = progress; }
    float blockPoint = -1;
  } zip;
  auto hold = [&](std::vector<Line> lines) {
    SetLockPoint(zip, lines, 0.02f);
    return zip.blockPoint;
  };
  EXPECT_EQ(hold({}), Zip::ZipLock::Free);
  // The lines at 6 and 4 both cross, and the nearer counts: 4 / 10 - 0.02 = 0.38. The third starts
  // above the stick and never meets it.
  EXPECT_FLOAT_EQ(hold({{{6, -1}, {6, 1}}, {{4, -1}, {4, 1}}, {{5, 1}, {5, 2}}}), 0.38f);
  // The margin is taken off even at the very start, so the result may be below 0.
  EXPECT_FLOAT_EQ(hold({{{0, 0}, {0, 3}}}), -0.02f) << "one that only touches its end holds it too";
  EXPECT_EQ(hold({{{-1, 0}, {11, 0}}, {{5, 0}, {5, 0}}}), Zip::ZipLock::Free) << "one along it doesn't";
}

/// A player must see which zip holds which, and be able to grab each slider.
TEST_F(Zips, LevelsKeepToTheRules) {
  // Distance to the stretch between the ends, not to the endless line. For a zip from (0, 0) to
  // (4, 0) and the point (5, 1), along is 20 / 16, clamped to 1, which gives the distance to the
  // end, about 1.41. Start and end must differ, or it divides by zero.
  auto distance = [](const Vector2& point, const PlacedZip& zip) {
    auto way = zip.end - zip.start;
    float along = std::clamp(glm::dot(point - zip.start, way) / glm::dot(way, way), 0.f, 1.f);
    return glm::distance(point, zip.start + way * along);
  };
  auto& store = VodavaVozazu::LevelSettings::Load();
  EXPECT_THAT(store.zipLevels, SizeIs(testing::Ge(24u)));
  for (auto& [id, level] : store.zipLevels) {
    zips->loader->UnloadImmediately();
    zips->loader->LoadImmediately(id);
    auto& container = *zips->container;
    SCOPED_TRACE(fmt::format("level {}, \"{}\"", id, level.Zips.size()));
    // A failed ASSERT ends the whole test, so the levels after this one aren't looked at; the
    // EXPECTs go on.
    ASSERT_THAT(container.Placed(), SizeIs(level.Zips.size())) << "one crosses another one of its layer";
    ASSERT_FALSE(container.item->zips.empty());
    EXPECT_TRUE(Has(level.Flags, Sprackle::LevelFlags::ZipLevel));

    auto all = container.Placed();
    std::set<int> layers;
    for (auto& placed : all) layers.insert(placed.layer);
    // A set drops duplicates, so the highest layer equals the count just when none is left out: 1,
    // 2, 4 has three layers but ends at 4. This counts on no layer being below 1.
    EXPECT_EQ(*layers.rbegin(), std::ssize(layers)) << "layers run from 1 without gaps";
    for (auto& zip : container.item->zips) {
      auto& table = container.Object().transform;
      auto start = table.PointFromWorld(zip->StartPoint()), end = table.PointFromWorld(zip->EndPoint());
      // The zips of the thing itself join as layer 0, beneath all placed ones, in the same flat
      // coordinates of the table.
      all.push_back({zip, 0, {start.x, start.z}, {end.x, end.z}});
    }
    for (auto& high : all)
      for (auto& low : all) {
        // Of two layers the upper one is always high, so such a pair is judged once. Pairs within
        // a layer come up twice, with the same result.
        if (high.zip == low.zip || high.layer < low.layer) continue;
        SCOPED_TRACE(fmt::format("{} over {}", high.start.x, low.start.x));
        EXPECT_GT(glm::distance(high.start, low.start), 0.99f) << "a thumb would get the wrong slider";
        // Two stretches that don't cross are nearest at an end of one of them, so four distances
        // are enough.
        float between = std::min({distance(high.start, low), distance(high.end, low),
                                  distance(low.start, high), distance(low.end, high)});
        Vector2 cross;
        if (high.layer == low.layer || !LineToLine(high.start, high.end, low.start, low.end, cross)) {
          EXPECT_GT(between, 0.49f) << "they seem to touch";
          continue;
        }
        EXPECT_GT(between, 0.14f) << "they hardly cross";
        EXPECT_GT(distance(low.start, high), 0.54f) << "its slider is hidden";
        EXPECT_NE(high.zip->ColorID(), low.zip->ColorID());
      }

    // Plays the level without fingers: each pass opens whatever isn't held, which may free others
    // for the same pass or the next. It stops when all are open or a pass opens none, as when two
    // zips hold each other.
    for (bool isStuck = false; !isStuck && container.HasLockedZips();) {
      isStuck = true;
      for (auto& zip : container.Zips())
        if (!zip->IsUnlocked() && zip->BlockPoint() >= 1) zip->SetProgressImmediately(1), isStuck = false;
    }
    EXPECT_FALSE(container.HasLockedZips()) << "it can't be won";
  }
}

}  // namespace Vadirivu::ZipPuzzle
