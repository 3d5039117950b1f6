/*
 * Loads boards, lets bands go and checks what the board, the saved state and the player's progress
 * look like afterwards. The tests of saving follow one path: load, change something, wait until
 * the board has been saved, Restart, load the same level and compare. Pins, points and bands are
 * looked up afresh after a Restart, through lambdas or the fixture, and what has to outlive it is
 * copied into a local first. The tests that add a level to the shared list take it out again
 * before they end.
 */
#include "engine/render/renderer.h"
#include "flow.h"
#include "puzzle/band/lines.h"
#include "puzzle/level/collectable_placer.h"
#include "puzzle/level/level_text.h"
#include "puzzle/level/state.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::VodavaVozazu::Test {

using Gameplay::Loader::State, LevelExtensions::FindRubber;

/// The saved state of the current level.
static State SavedState() {
  // The saver is resolved in each call and nothing is kept between calls, so two calls in one test
  // show what was stored at those two moments.
  State state;
  ToolKit::Deserialize(state, SharedData::DI().Resolve<Shared::Saver::IProcessor>(),
                       SaverKeys::PuzzleGameplayState);
  return state;
}

/// Level 2 has two crossed bands: the first one gets caught on the second.
TEST_F(Flow, APointThatWasOnItsWayHomeFindsItAfterARestart) {
  Load("crossed");
  Release(1, 0);
  Wait(0.8f);
  ASSERT_TRUE(Point(1, 0).Has(Flags::Stuck));
  // Set by hand, since this test has started no AutoReturn yet that would mark the point as on its
  // way.
  Point(1, 0).Set(Flags::Busy, true);
  // This takes the test from 0.8 to 1.3 seconds after the release. A board is saved after about
  // one second, so the save falls into the time in which the point is Busy.
  Wait(0.5f);
  Restart();

  Load("crossed");
  EXPECT_TRUE(Point(1, 0).Has(Flags::Stuck));
  // Busy belongs to a movement that ended with the restart, so it must not come back. Stuck must,
  // because the point is still away from its pin.
  EXPECT_FALSE(Point(1, 0).Has(Flags::Busy));
  // Band 1 lies caught on band 2, and that lock has to be rebuilt from the loaded state too.
  EXPECT_TRUE(FindRubber(*level, 2).provider->IsLocked());
  Loop("AutoReturn").AsyncRun().Forget();
  // Still Stuck after 0.9 seconds and home after 1.3: the return has to end between these two
  // moments.
  Wait(0.9f);
  EXPECT_TRUE(Point(1, 0).Has(Flags::Stuck));
  Wait(0.4f);
  // Compares the whole set of flags, so a leftover Busy fails here as well as a leftover Stuck.
  EXPECT_EQ(Point(1, 0).GetFlags(), Flags::None);
  EXPECT_FALSE(FindRubber(*level, 2).provider->IsLocked());
  EXPECT_LT(glm::distance(Point(1, 0).Position(), ConnectorOf(Point(1, 0)).Position()), 0.001f);
}

/// In level 5 a pin swings by itself, in level 21 the player can drag one.
TEST_F(Flow, PinsStandWhereTheyWereAfterARestart) {
  // Takes the first pin for which hasWay is true. The level must have one, as the result is
  // dereferenced at once: one star for the iterator, one for the pointer that the list holds.
  auto pinWith = [this](auto hasWay) -> Pin::IProcessor& {
    return **std::ranges::find_if(level->pins, hasWay);
  };
  auto swings = [](auto& pin) { return !pin->pathMover->Path().empty(); };
  auto canBeDragged = [](auto& pin) { return !pin->dragPath->Points().empty(); };
  Load("pendulum");
  Wait(1.01f);  // saved a moment ago
  float progress = pinWith(swings).pathMover->Progress();
  // Without this the comparison after the restart would prove nothing: a pin that began again at 0
  // would be within the tolerance of 0.05 too.
  EXPECT_GT(progress, 0.05f);
  Restart();
  Load("pendulum");
  EXPECT_NEAR(pinWith(swings).pathMover->Progress(), progress, 0.05f);

  loader->UnloadImmediately();
  Load("bow");
  pinWith(canBeDragged).dragPath->SetPinInProgress(0.6f);
  Wait(1.1f);
  auto place = pinWith(canBeDragged).root->Position();
  Restart();
  Load("bow");
  EXPECT_LT(glm::distance(pinWith(canBeDragged).root->Position(), place), 0.01f);
}

// One end of the band is gone while the other still holds. The pin of the lost end has to be
// hidden again after loading, though nothing flies then that could hide it.
TEST_F(Flow, APinWhoseBandHasLetGoIsAwayAfterARestart) {
  auto isSeen = [this] {
    return LevelExtensions::FindPin(*level, Point(1, 0)).root->Object().Find("Body")->IsActive();
  };
  Load("rocket");
  EXPECT_TRUE(isSeen());
  Point(1, 0).Deactivate();
  Wait(1.1f);
  Restart();
  Load("rocket");
  EXPECT_TRUE(FindRubber(*level, 1).HasActivePoints());
  EXPECT_FALSE(isSeen());
}

/// Also after a restart.
TEST_F(Flow, ABlockedPinIsFreeWhenTheBandOnTopHasGone) {
  // The ID of the pin and the ID of the band that blocks it. IDs are not positions in the lists,
  // so both are searched for.
  static constexpr int seal = 9, top = 4;
  auto isBlocked = [this] {
    auto pin = std::ranges::find(level->pins, seal, &Pin::IProcessor::GetID);
    return (*pin)->Connectors()[0]->IsHardLocked();
  };
  Load("letter");
  EXPECT_TRUE(isBlocked());
  // Both ends are taken off and the band is collected by hand, so the result depends on no flight.
  for (int point : {0, 1}) Point(top, point).Deactivate();
  FindRubber(*level, top).provider->Collect(Rubber::CollectID::None, 1);
  Wait(1.1f);
  EXPECT_FALSE(isBlocked());
  Restart();
  Load("letter");
  EXPECT_FALSE(isBlocked());
}

/// In level 5 one swings.
TEST_F(Flow, ABandFliesWhereItPointsNow) {
  Load("pendulum");
  // Gives the swinging pin time to leave the place where it was when the level was built. A
  // direction remembered from then would differ from the one measured next.
  Wait(1.7f);
  // End 1 is let go below, so the band is pulled towards end 0: the way is place 0 minus place 1.
  auto way = Engine::Normalized(Point(3, 0).Position() - Point(3, 1).Position());
  Vector3 flight{0};
  // Declared after flight and so destroyed before it, as the handler writes into that local
  // variable.
  CancellationSource scope;
  FindRubber(*level, 3).animator->pusher->Played.Subscribe(scope.Token(),
                                                           [&](auto& force) { flight = force; });
  Release(3, 1);
  Wait(0.6f);
  // If nothing is played, flight stays zero, the product is 0 and the test fails. For two vectors
  // of length one, 0.99 allows about 8 degrees between them.
  EXPECT_GT(glm::dot(flight, way), 0.99f);
}

/// In the very first level all pins are low; from level 1 on they are as high as the bands that they hold.
TEST_F(Flow, PinsLookAsTheirOwnLevelWantsIt) {
  // Going back and forth shows that the height from one level doesn't stick to the pins of the
  // next.
  for (int number : {0, 1, 0, 1}) {
    Load(number);
    for (auto& pin : level->pins) {
      // A first connector on layer 2 gives 0.6, so the head has to stand at x = -0.6. In level 0
      // the layer doesn't matter.
      float top = number == 0 ? 0 : 0.3f * static_cast<float>(pin->Connectors()[0]->Layer());
      EXPECT_NEAR(pin->Object().Find("Body/Head")->transform.LocalPosition().x, -top, 0.001f) << number;
    }
    loader->UnloadImmediately();
  }
}

TEST_F(Flow, PinsBearTheSignOfTheZoneForTheirTopBand) {
  // An inactive sign gives an empty optional, which differs from any colour but equals another
  // empty one.
  auto signOf = [this](int pin) -> std::optional<Engine::Color> {
    auto& object = level->pins[static_cast<std::size_t>(pin)]->Object();
    auto& sign = *object.Find("Body/Head/Facing/Sway/Knob/Sign");
    if (!sign.IsActive()) return std::nullopt;
    return sign.Get<Engine::SpriteRenderer>().GetColor();
  };
  Load("zo1");  // on pin 0 green over blue
  Wait(0.1f);
  // Pins 0 and 2 are asked for a sign first, since two missing signs would compare as equal.
  EXPECT_TRUE(signOf(0) && signOf(2) && signOf(0) == signOf(1) && signOf(0) != signOf(2));
  Release(1, 0);
  Wait(2);
  // With the green band gone, pin 0 shows the blue one below it, which is what pin 2 has shown
  // from the start.
  EXPECT_TRUE(signOf(0) && signOf(0) == signOf(2));
  for (auto* board : {"harvest", "crossed"}) {  // the first has no zone for the band on its first pin
    loader->UnloadImmediately();
    Load(board);
    Wait(0.1f);
    EXPECT_FALSE(signOf(0)) << board;
  }
}

/// The bands of other levels come back in it.
TEST_F(Flow, NeonBandsHaveColoursOfTheirOwn) {
  auto palm = LevelText::Load("levels/neon-palm.json");
  auto& levels = LevelSettings::Load().levels;
  levels.emplace_back(ToGameplayID("neon"), LevelText::ToRecord(palm));
  // An ordinary level goes first, so that there are used bands that can come back with their old
  // look.
  Load(3);
  loader->UnloadImmediately();
  loader->LoadImmediately(ToGameplayID("neon"));
  // The level is built by now, so the entry can leave the shared list before a check fails.
  levels.pop_back();
  for (auto& band : palm.bands) {
    auto& rubber = FindRubber(*level, band.id);
    auto& ring = rubber.view->material->Root().Object();
    // Skins count from one above the collection: collection 2 has to show skin 3, while the ring
    // itself still reports 2.
    EXPECT_EQ(rubber.view->SpecialSkinId(), band.collection + 1);
    EXPECT_EQ(ring.Get<Rubber::ICollectable>().CollectionID(), band.collection);
  }
}

/// The arrow is the only band that can hit the star: who would fetch a key with it loses the level.
TEST_F(Flow, KeysDontLieBehindABandThatHasToHitATarget) {
  Load("archer");
  auto places = Gameplay::Loader::FindFreePlaces(*level);
  // An empty list would let the loop below pass without checking a single place.
  EXPECT_FALSE(places.empty());
  for (auto& place : places) EXPECT_GT(std::abs(place.z), 0.2f);
}

/// Two of its bands point at the hole in the middle: the ring that fetches something there is lost.
TEST_F(Flow, KeysLieBeforeAHoleOnlyIfNoOtherPlaceIsLeft) {
  Load("galaxy");
  // Only the last place is checked, so worse ones may stand before it. Twenty calls are made
  // because one good answer could be luck.
  for (int i = 0; i < 20; ++i) EXPECT_GT(std::abs(Gameplay::Loader::FindFreePlaces(*level).back().y), 2);
}

/// Seen from below the board, as the player sees it.
TEST_F(Flow, NoBandCoversAKeyWhereThereIsRoom) {
  for (auto* name : {"telephone", "parrot", "cactus", "ice-fishing", "goldfish"}) {
    loader->UnloadImmediately();
    Load(name);
    for (int i = 0; i < 20; ++i) {
      auto place = Gameplay::Loader::FindFreePlaces(*level).back();
      for (auto* line : Rubber::Physics::Lines()) {
        // The higher a band lies, the further it is shifted in the player's view. At height 2 a
        // place at y = 1 is compared as if it were at 0.2.
        Vector2 seen(place.z, place.y - 0.4f * line->height);
        EXPECT_GT(Distance(*line, seen), 0.6f) << name << ", at " << place.y << " " << place.z;
      }
    }
  }
}

TEST_F(Flow, ALevelThatIsGivenUpTakesItsGemsBack) {
  Load("crossed");
  auto& gem = level->CreateCollectable(CollectableType::Gem);
  gem.SetPosition({0, 1, 2});
  gem.SetCollected(true);
  Wait(0.1f);  // long before the first time that the board is saved
  loader->UnloadImmediately();
  EXPECT_EQ(Gem::reverted, 1);

  Wait(2.5f);  // nothing of the old board comes late
  auto state = SavedState();
  // The points of the board that was given up are not kept, but its gem is, at its place and
  // uncollected again.
  EXPECT_TRUE(state.Points.empty());
  ASSERT_EQ(state.Collectables.size(), 1u);
  EXPECT_FALSE(state.Collectables[0].IsCollected);
  EXPECT_EQ(state.Collectables[0].Position, Vector3(0, 1, 2));
}

TEST_F(Flow, AnOlderLevelThatIsWonAgainKeepsItsGems) {
  info->LastUnlockedLevelNumber.Set(9);
  Load("crossed");
  level->CreateCollectable(CollectableType::Gem).SetCollected(true);
  Wait(1.2f);
  EXPECT_EQ(SavedState().GameplayID, ToGameplayID("crossed"));
  // Band 2 goes first, because band 1 would get caught on it.
  for (int band : {2, 1}) {
    Release(band, 0);
    Wait(3);
  }
  EXPECT_FALSE(LevelExtensions::HasActiveAnimatedRubbers(*level));
  EXPECT_EQ(SavedState().GameplayID, ToGameplayID("crossed")) << "until its end is saved";
  loader->UnloadImmediately();
  EXPECT_EQ(Gem::reverted, 0);
  // -1 stands for no level. The win is settled by unloading, and in contrast to a level that is
  // given up no gem is reverted.
  EXPECT_EQ(SavedState().GameplayID, -1);
}

TEST_F(Flow, DamagedSavesCostTheLevelAlone) {
  // Written under the key from which the board is loaded, so that Load meets a state that it can't
  // read. The level then has to begin with both bands.
  saver->Serialize("no text of bytes!", SaverKeys::PuzzleGameplayState);
  Restart();
  Load("crossed");
  EXPECT_EQ(LevelExtensions::GetActiveRubbersCount(*level), 2);
}

/// Each level is shown in its own environment, though it is built after that.
TEST_F(Flow, TheEnvironmentIsThatOfTheChosenLevel) {
  using namespace Tornquil::RemoteConfig;
  LevelData neon;
  neon.Flags = LevelFlags::NeonRubbers;
  LevelSettings::Load().levels.emplace_back(ToGameplayID("neon"), neon);
  auto& sequence = RemoteConfig::GetConfig<RemoteSequencesConfig>().LevelSequence;
  auto before = std::exchange(sequence, {{"tick"}, {"neon"}, {"crossed"}});
  // Number 2 picks the second entry of the sequence, neon, and expects preset 7. Its neighbours
  // expect 1, so a change is seen in both directions.
  for (auto [number, id] : {std::pair(1, 1), {2, 7}, {3, 1}}) {
    info->CurrentLevelNumber.Set(number);
    for (auto* loop : {"UnloadEnvironment", "LoadEnvironment"}) {
      Loop(loop).AsyncRun().Forget();
      Wait(1);
    }
    EXPECT_EQ(std::get<0>(environment->loader->LoadedPreset()), id) << number;
  }
  // The checks above are EXPECT and not ASSERT, so the shared settings are put back even after a
  // failure.
  sequence = before;
  LevelSettings::Load().levels.pop_back();
}

TEST_F(Flow, ProgressIsKept) {
  EXPECT_EQ(info->CurrentLevelNumber, 0);
  EXPECT_EQ(info->ChallengeID, -1);
  EXPECT_EQ(info->ChallengeNumber, 1);
  info->LastUnlockedLevelNumber.Set(12);
  info->CurrentLevelNumber.Set(7);
  info->SpecialEventLevelID.Set(3);
  info->Save();
  Restart();
  EXPECT_EQ(info->LastUnlockedLevelNumber, 12);
  EXPECT_EQ(info->CurrentLevelNumber, 7);
  EXPECT_FALSE(info->IsFirstTimeLevelPass());
  EXPECT_EQ(info->SpecialEventLevelID, -1) << "an event is over with the program";
}

TEST_F(Flow, TheBoardAnswersQuestions) {
  using namespace LevelExtensions;
  // ask() fills the fields by position, so their order here has to match the order of the calls
  // there. The comparison covers all of them at once.
  struct Answers {
    int bands, empty;
    bool isPlayed, isInPlay, hasMoved, hasFailed, isCollected;
    bool operator==(const Answers&) const = default;
  };
  auto ask = [this] {
    Wait(0.01f);  // one of them answers once a frame
    return Answers{GetActiveRubbersCount(*level),    EmptyRubbersCount(*level), HasActiveRubbers(*level),
                   HasActiveAnimatedRubbers(*level), AnyActivePoint(*level),    AnyFail(*level),
                   AllRubbersCollected(*level)};
  };
  // Before any board is loaded there is nothing to play, and nothing left to collect counts as all
  // collected.
  EXPECT_EQ(ask(), (Answers{0, 0, false, false, false, false, true}));
  Load("crossed");
  EXPECT_EQ(ask(), (Answers{2, 0, true, true, false, false, false}));
  Release(1, 0);
  Wait(0.8f);
  EXPECT_EQ(ask(), (Answers{2, 0, true, true, true, true, false}));
  EXPECT_EQ(&FindFailPoint(*level), &Point(1, 0));
  Loop("CollectRubbers").AsyncRun().Forget();
  Loop("AutoReturn").AsyncRun().Forget();
  Wait(1.3f);
  Release(2, 0);
  Wait(1.5f);
  // Band 1 is back on its pin and band 2 is gone: one active, one empty. The failure is over, but
  // the player has still moved.
  EXPECT_EQ(ask(), (Answers{1, 1, true, true, true, false, false}));
  Release(1, 0);
  Wait(3);
  EXPECT_EQ(ask(), (Answers{0, 2, false, false, true, false, true}));
  loader->UnloadImmediately();
  Load("crossed");
  EXPECT_FALSE(AnyActivePoint(*level)) << "begun anew in the same frame";
}

/// Runs until it is failed.
class Endless final : public AsyncLoopProcessorBase<Game::AsyncLoop::IProcessor> {
  Task<LoopResult> AsyncLoop(AsyncTokenEXT t) override {
    // The condition is never true, so the wait can end only through the token.
    co_await WaitUntil([] { return false; }, t);
    co_return LoopResult::Success;
  }
};
// Registers the name under which the JSON of the next test asks for this loop.
static const NamedComponent<Endless> endless("Test.Endless");

TEST_F(Flow, AStandInFailsTheLoopThatItHasStarted) {
  auto& data = Engine::ParseData(R"({ "components": { "Puzzle.SplitByLevel": { "AB": {
    "elements": { "Long + Big": "Giant", "Big": "Big" }, "fallbackModule": "Rest" } } },
    "children": [{ "name": "Giant", "components": { "Test.Endless": {} } }, { "name": "Big", "components": { "Test.Endless": {} } },
                 { "name": "Rest", "components": { "Test.Endless": {} } }] })",
                                 "splitter");
  auto& splitter = Template<Game::AsyncLoop::IProcessor>(data).Clone(scene->Root());
  splitter.Init();
  // Joins the names of all children that run, so two at once would show up as "GiantBig" and none
  // as an empty text.
  auto running = [&] {
    std::string names;
    for (auto& child : splitter.Object().Children())
      if (child->Get<Endless>().IsActive()) names += child->Name();
    return names;
  };
  // The first flags fit both "Long + Big" and "Big", and the entry that names more of them has to
  // win; Gem is in no entry and changes nothing. Long alone fits none, so the fallback runs.
  for (auto [flags, name] : {std::pair(LevelFlags::Big | LevelFlags::Long | LevelFlags::Gem, "Giant"),
                             {LevelFlags::Big, "Big"},
                             {LevelFlags::Long, "Rest"}}) {
    GameData::LevelFlags = flags;
    auto run = splitter.AsyncRun();
    Wait(0.1f);
    EXPECT_EQ(running(), name);
    // In the first round these flags would now choose "Big". If Fail chose anew, "Giant" would go
    // on running.
    GameData::LevelFlags = LevelFlags::Tutorial | LevelFlags::Big;  // another level, by now
    splitter.Fail();
    Wait(0.1f);
    EXPECT_EQ(running(), "");
    EXPECT_TRUE(run.IsDone());
  }
}

}  // namespace Vadirivu::VodavaVozazu::Test
