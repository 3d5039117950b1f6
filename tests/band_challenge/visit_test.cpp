/*
 * Plays whole visits to the band challenge with touches in screen pixels and compares the progress
 * they leave. Come chooses the kind of visit by a level flag and returns when the player has
 * something to do; a test then taps, draws, or ends the loop with Fail. Kill builds the game anew
 * from what was saved, which shows that bands are booked before they land. The later tests run the
 * level loops that bring bands into the dish.
 */
#include "../puzzle/flow/flow.h"
#include "band_challenge/blocks/board.h"
#include "band_challenge/game/game.h"
#include "band_challenge/levels/half_played.h"
#include "band_challenge/screens/screens.h"
#include "band_challenge/stage/input.h"
#include "band_challenge/visit/request.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "services/progress/purse.h"
#include "services/publisher/omb_kit.h"
#include "shell/game.h"

namespace Vadirivu::RubberChallenge {

using ColorBlocks::Board, ColorBlocks::GameState;
using Sprackle::LevelFlags;
using testing::ElementsAre, testing::Each;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::RemoteSequencesConfig;

/// The challenge of the game, without the levels that lead to it.
struct Visits : VodavaVozazu::Test::Flow {
  Visits() {
    Engine::Screen::Get().Resize({540, 960});
    Engine::Input::Get().Reset();
    // Copied from the kit in use, so this has to come before films takes its place.
    films.gameConfig = OmbKit::Get().gameConfig;
    OmbKit::Use(&films);
    Open();
    Progress().ItemCapacity = 28;  // more than one turn gives
  }
  ~Visits() override {
    // films dies with the fixture, so it can't stay in use. The requested level outlives the
    // fixture and would reach the next test.
    OmbKit::Use(nullptr);
    Visit::requested.reset();
  }

  void Open() {
    auto& ui = Template<UIMain>(Engine::ParseData(R"({
      "layer": 5, "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} }, "children": [{ "template": "ui/screens/hud.json" }]
    })",
                                                  "ui"))
                   .Clone(scene->Root());
    ui.Init();
    game = Template<Game::IProcessor>("band_challenge/band_challenge.json").Clone(scene->Root());
    game->Init();
    InitLoops(game->loops, NoneData{});
  }
  /// As when the program is killed: nothing is notified.
  void Kill() {
    Restart();
    Open();
  }
  void ShowCloseButton() {
    RemoteConfig::GetConfig<Tornquil::RemoteConfig::UIConfig>().RubberChallengeCloseButton = 1;
  }
  IAsyncLoop& Loop(const char* id) const { return **game->loops.Find(ID(id)); }
  Info::IProcessor& Progress() const { return *game->info; }
  Gameplay& Stage() const { return *game->gameplay; }
  int RubbersInSight() {
    // The dish may count more bands than it shows, for example 40 with only 20 to be seen. The
    // difference is right only while it shows them all.
    return static_cast<int>(scene->Root().All<Rubber>().size()) - Stage().stack->RubberCount();
  }

  /// Starts the visit that follows a level with this flag, and waits until there is something to do.
  Task<LoopResult> Come(LevelFlags level) const {
    Visit::requested = level;
    // The flag has to be set before the loop starts, as it decides what the visit will be. The
    // wait gives up after 12 seconds without an error, so a test that needs a certain phase has to
    // check it.
    auto visit = Loop("BandChallenge").AsyncRun();
    for (int i = 0; i < 1200 && !IsIn("stretch") && !IsIn("board") && !IsIn("scroll"); ++i) Wait(0.01f);
    Wait(1);
    return visit;
  }
  static bool IsIn(std::string_view phase) { return Visit::phase == phase; }
  static void Tap(Vector2 place) {
    Engine::Input::Get().Press(0, place);
    // A frame has to pass while the finger is down, or press and release would fall into the same
    // one.
    Wait(0.01f);
    Engine::Input::Get().Release(0);
    Wait(0.05f);
  }
  static void Click(View& button) {
    for (int i = 0; i < 300 && !button.IsVisible(); ++i) Wait(0.01f);
    // This leaves only Click, not the test that called it, which goes on without the tap.
    ASSERT_TRUE(button.IsVisible());
    Tap(Engine::Canvas::Of(button.Object()).ToScreen(button.Rect->Center()));
  }
  template <class T>
  static T& Screen() {
    return Engine::FindLive<T>();
  }
  Board& BoardOf(GameState state = GameState::InProgress) const {
    for (auto* board : game->Object().All<Board>())
      if (board->State() == state) return *board;
    // None gives one shared object, so a test can compare addresses to see that there is no board.
    return None<Board>();
  }
  /// Bursts the largest group, and tells how large it was.
  int Burst() const {
    // Needs a board in progress with at least one group, as the largest of none can't be read. The
    // groups are a copy, so the size still holds after the tap has changed the model.
    auto& board = BoardOf();
    auto groups = board.Model().FindGroups();
    auto& group = *std::ranges::max_element(groups, {}, [](auto& group) { return group.size(); });
    Tap(board.View().ViewportPoint(group[0].Cell) * Engine::Screen::Get().Size());
    return static_cast<int>(group.size());
  }

  struct Films final : OmbKit {
    bool isRewardedAvailable(const std::string&) override { return true; }
    // The film counts as seen before this call returns, so no test has to wait for one.
    void showRewarded(const std::string&, std::function<void(bool)> onClosed) override { onClosed(true); }
  } films;
  Ref<Game::IProcessor> game;
};

/// A board that nobody can go on with.
static ColorBlocks::BlocksState Stuck() {
  ColorBlocks::BlocksState state{7, 9, {}};
  // The colour is the column plus twice the row, modulo 4. Beside a 0 lies a 1, above it a 2, and
  // at its upper corners a 3 and a 1, so no two neighbours are alike.
  for (int i = 0; i < 63; ++i) state.Colors.push_back((i % 9 + i / 9 * 2) % 4);
  return state;
}

TEST_F(Visits, ThingsWithoutALookAreLeftOutWithTheirGoals) {
  auto& sequences = RemoteConfig::GetConfig<RemoteSequencesConfig>();
  auto& items = sequences.RubberChallengeItemsSequence;
  auto& goals = sequences.RubberChallengeColorBlocksConditions;
  // A goal belongs to the item at the same index: the 99 goes with the unknown first thing, and
  // the cake gets the 11. Its capacity of -5 and its 0 turns are both raised to 1.
  items = {{"Unheard", 0, 99, 9}, {"Cake", 0, -5, -1}, {"Balloon", 0, 7, 3}};
  goals = {{99, {}, 1}, {11, {}, 0}, {0, {0, 0, 0, 0, 9}, 4}};
  Open();
  ASSERT_EQ(Progress().items.size(), 2u);
  EXPECT_EQ(Progress().ItemCapacity, 1);
  EXPECT_EQ(Progress().Conditions.GetAllRubbersCount(), 11);
  EXPECT_EQ(Progress().TurnsCount, 1);
  Progress().CrushItem(0);
  // The balloon's own goal asks only for nine of a fifth colour, which no block has. Left like
  // that, it would ask for nothing.
  Progress().StartItem(1, Progress().NextGoal());
  EXPECT_EQ(Progress().ItemCapacity, 7);
  EXPECT_GT(Progress().Conditions.GetAllRubbersCount(), 0) << "of colours that there are";

  items.clear(), goals.clear();
  Open();
  EXPECT_GE(Progress().items.size(), 6u) << "all that can be seen";
  Progress().StartItem(0, Progress().NextGoal());
  EXPECT_GT(Progress().ItemCapacity, 1);
}

TEST_F(Visits, ABoardThatWentUnderAFingerTakesTheNextOne) {
  auto visit = Come(LevelFlags::ColorZones);
  // Finger 7, because Burst taps with finger 0. It is lifted only after its board has gone, and
  // mustn't keep the next board from listening.
  Engine::Input::Get().Press(7, BoardOf().View().ViewportPoint({3, 3}) * Engine::Screen::Get().Size());
  Wait(0.1f);
  Loop("BandChallenge").Fail();
  Wait(2);
  Engine::Input::Get().Release(7);
  visit = Come(LevelFlags::ColorZones);
  auto before = BoardOf().Model().GetState();
  Burst();
  EXPECT_NE(BoardOf().Model().GetState(), before);
  Loop("BandChallenge").Fail();
  Wait(1);
}

TEST_F(Visits, AThumbThatRestsOnABoardIsInNobodysWay) {
  auto visit = Come(LevelFlags::ColorZones);
  Engine::Input::Get().Press(7, BoardOf().View().ViewportPoint({0, 0}) * Engine::Screen::Get().Size());
  Wait(2);
  auto before = BoardOf().Model().GetState();
  Burst();
  EXPECT_NE(BoardOf().Model().GetState(), before);
  Engine::Input::Get().Release(7);
  Loop("BandChallenge").Fail();
  Wait(1);
}

TEST_F(Visits, TheDishHoldsWhatIsCarriedHoweverOftenItIsLoaded) {
  Progress().AddRubbers(40);
  for (int i = 0; i < 3; ++i) {
    // The first round loads afresh, the second over a dish that is still loaded, the third after
    // an unload. Each must end with 40, not with a sum of several loads.
    game->Load();
    Stage().stack->SetRubberCount(Progress().StackCount);
    Stage().stack->Activate();
    EXPECT_EQ(Stage().stack->RubberCount(), 40);
    if (i == 1) game->Unload();
  }
  Wait(3);
  EXPECT_EQ(Stage().stack->Rubbers().size(), 20u);
  EXPECT_EQ(Stage().stack->RubberCount(), 40) << "an earlier visit takes nothing away";
  // 34 are left, still more than the 20 that are shown, so the gaps are filled. A band that was
  // popped is no longer the dish's to remove.
  for (int i = 0; i < 6; ++i) Stage().stack->PopRubber()->Object().Destroy();
  EXPECT_EQ(Stage().stack->Rubbers().size(), 20u) << "the others follow";
  Purse::Set(Currency::Bands, 5);
  Progress().AddRubbers(1);
  // A band that is carried also counts in the purse: 5 and 1.
  EXPECT_EQ(Purse::Get(Currency::Bands), 6);
}

TEST_F(Visits, ABandInTheAirGoesWithItsThing) {
  Progress().AddRubbers(5);
  auto visit = Come(LevelFlags::None);
  // Each tap on the dish sends off one band, and the visit ends while they are under way. Of the
  // five, two belong to the thing and three stay in the dish, though no band object is left.
  Tap({270, 150});
  Tap({270, 150});
  EXPECT_TRUE(Stage().GetItem().IsAnimated());
  EXPECT_TRUE(Screen<RubberChallengeMain>().Announcers->IsVisible()) << "he can be praised";
  Loop("BandChallenge").Fail();
  Wait(2);
  EXPECT_TRUE(visit.IsDone());
  EXPECT_EQ(scene->Root().All<Rubber>().size(), 0u);
  EXPECT_EQ(Progress().ItemAbsoluteProgress, 2);
  EXPECT_EQ(Progress().StackCount, 3);
}

/// Each finger on the dish counts for itself.
TEST_F(Visits, NoFingerStopsAnother) {
  struct Finger {
    float comes, goes;  // in steps of a twentieth of a second
    Vector2 from, to;   // it is there after four steps
    bool returns = false;
    float rests = 0;  // steps before it goes
  };
  struct Case {
    const char* what;
    std::vector<Finger> fingers;
    int bands;
    int counts = 0;  // from this step on
  };
  // Pixels of the 540 x 960 screen, with y going up. The first two lie on the dish.
  const Vector2 left(230, 150), right(310, 150), half(250, 300), thing(270, 560), corner(20, 60),
      side(20, 150);
  ShowCloseButton();
  Progress().AddRubbers(20);
  auto visit = Come(LevelFlags::None);
  auto& close = *Screen<RubberChallengeMain>().CloseButton;
  ASSERT_TRUE(close.IsVisible());
  auto button = Engine::Canvas::Of(close.Object()).ToScreen(close.Rect->Center());
  auto& input = Engine::Input::Get();
  // Together the cases take 14 bands, fewer than the 20 in the dish and the 28 the thing holds, so
  // neither runs out on the way. A finger that stops half way arrives after four steps: eleven
  // steps of rest, 0.55 seconds, give nothing, while 24 steps, 1.2 seconds, give a band.
  for (auto& [what, fingers, bands, counts] : {
           Case{"taps overlap", {{0, 4, left, left}, {2, 6, right, right}, {5, 8, left, left}}, 3},
           {"it came too early", {{0, 6, left, left}}, 1, 3},
           {"one draws half way, the other taps", {{0, 10, left, half}, {5, 7, right, right}}, 1},
           {"one rests, the other draws", {{0, 6, left, left}, {1, 6, right, thing}}, 2},
           {"a hand shifts its grip, another draws", {{0, 40, corner, {45, 63}}, {25, 31, left, thing}}, 1},
           {"it stops half way", {{0, 15, left, half}}, 0},
           {"it stops there for a second", {{0, 28, left, half}}, 1},
           {"it holds at the end of its way", {{0, 20, left, {270, 540}}}, 2},
           {"it comes down from the thing, and goes back", {{0, 8, thing, left, true}}, 1},
           {"a flick", {{0, 3, left, half}}, 1},
           {"it draws beside the dish", {{0, 8, side, {20, 560}}}, 1},
           {"a hand quickly shifts its grip", {{0, 40, side, {20, 260}}}, 0},
           {"it has rested since before, and shifts", {{0, 40, left, {230, 190}, false, 25}}, 0, 22},
           {"it comes off a button", {{0, 40, button, thing}}, 0},
       }) {
    int before = Progress().ItemAbsoluteProgress;
    for (int step = 0; step <= 40; ++step) {
      // Until the step in counts, touches are of no use. A finger that came at step 0 is then
      // already down when stretching begins at step 3.
      Stage().Input().SetUse(step < counts ? InputManager::Use::Nothing : InputManager::Use::Stretch);
      for (int i = 0; auto& [comes, goes, from, to, returns, rests] : fingers) {
        auto now = static_cast<float>(step);
        // This is 1 four steps after the finger sets off and 2 after eight. For a finger that
        // returns, 1 - |1 - way| makes 0, 1, 0 of 0, 1, 2, so it goes there and back; the others
        // stay at 1.
        float way = std::max(now - comes - rests, 0.f) / 4;
        // Steps are small whole numbers, which a float holds exactly, so comparing with == misses
        // none.
        if (now == comes) input.Press(i, from);
        if (now > comes && now < goes)
          input.Move(i, glm::mix(from, to, returns ? 1 - std::abs(1 - way) : std::min(way, 1.f)));
        if (now == goes) input.Release(i);
        ++i;
      }
      // A case lasts 41 steps, about two seconds. No finger goes later than step 40, so none is
      // still down when the next case begins.
      Wait(0.05f);
    }
    EXPECT_EQ(Progress().ItemAbsoluteProgress - before, bands) << what;
  }
  Loop("BandChallenge").Fail();
  Wait(2);
}

/// Each colour has its own look, and stretching makes no new one.
TEST_F(Visits, BandsShareTheLookOfTheirSkin) {
  Template<Rubber> rubber("band_challenge/rubber/rubber.json");
  auto lookOf = [](Rubber& band) {
    return band.Object().All<Engine::MeshRenderer>()[0]->SharedMaterials()[0];
  };
  std::vector<Engine::Shared<Engine::Material>> looks;
  for (auto colour :
       {CollectionType::Red, CollectionType::Yellow, CollectionType::Green, CollectionType::Blue}) {
    auto &one = rubber.Clone(scene->Root()), &other = rubber.Clone(scene->Root());
    one.SetSkin(colour, 0), other.SetSkin(colour, 0);
    // From 0 to 1 in tenths. If stretching gave the band a material of its own, the two would
    // differ afterwards.
    for (int i = 0; i <= 10; ++i) one.SetStretch(static_cast<float>(i) / 10);
    EXPECT_EQ(lookOf(one), lookOf(other));
    EXPECT_EQ(std::ranges::count(looks, lookOf(one)), 0);
    looks.push_back(lookOf(one));
  }
}

TEST_F(Visits, WhoeverClosesABoardKeepsWhatHasBurst) {
  ShowCloseButton();
  // Room enough that neither burst fills the thing, which would end it and start its count anew.
  Progress().ItemCapacity = 60;
  Progress().AddRubbers(3);
  auto visit = Come(LevelFlags::ColorZones);
  int burst = Burst();
  Wait(0.3f);
  EXPECT_GT(RubbersInSight(), 0);
  // Taken while bands still fly: the board is saved at the burst, not at the landing.
  auto saved = Progress().ColorBlocksState;
  Click(*Screen<RubberChallengeMain>().CloseButton);
  Wait(2);
  ASSERT_TRUE(visit.IsDone());
  // Bands still in the air are counted for the thing. The three from the dish are not added to it.
  EXPECT_EQ(Progress().ItemAbsoluteProgress, burst);
  EXPECT_EQ(Progress().StackCount, 0) << "the dish stays behind";
  EXPECT_EQ(scene->Root().All<Rubber>().size(), 0u);
  Wait(10);  // nothing goes on without a thing

  Kill();
  visit = Come(LevelFlags::ColorZones);
  EXPECT_EQ(Stage().GetItem().RubbersCount(), burst);
  EXPECT_EQ(BoardOf().Model().GetState(), saved);
  burst += Burst();
  // Time for the bands to land. If landing booked them a second time, more than the two bursts
  // would be found after the kill.
  Wait(5);
  Kill();
  EXPECT_EQ(Progress().ItemAbsoluteProgress, burst) << "a band that has landed counts once";
}

TEST_F(Visits, ALostBoardLeadsToAnOfferAndTakesNothing) {
  ShowCloseButton();
  Purse::Set(Currency::Gems, 70);
  Progress().AddRubbers(3);
  Progress().ItemCapacity = 60;
  // Bands may pass from the dish to the thing, so only the sum tells whether one was lost.
  auto owned = [&] { return Progress().StackCount + Progress().ItemAbsoluteProgress; };
  auto comeToOffer = [&] {
    // The visit goes on with the saved board, so a stuck one is put there. A second after the
    // board has come it is still shown, and two seconds later the offer has taken its place.
    Progress().ColorBlocksState = Stuck();
    auto visit = Come(LevelFlags::ColorZones);
    EXPECT_TRUE(IsIn("board")) << "he sees it first";
    Wait(2);
    EXPECT_TRUE(IsIn("offer"));
    return visit;
  };
  auto visit = comeToOffer();
  EXPECT_EQ(Progress().StackCount, 3);
  Click(*Screen<RubberChallengeOffer>().BuyBtn_BVersion);
  int bought = owned();
  EXPECT_GT(bought, 3);
  EXPECT_EQ(Progress().StackCount, 3) << "the others slip over the thing";

  // What was paid, and what was got for it, are saved in one.
  Kill();
  // The offer took 50 of the 70 gems. If only one half of the trade had been saved, either this or
  // the next line would fail.
  EXPECT_EQ(Purse::Get(Currency::Gems), 20);
  EXPECT_EQ(owned(), bought);

  visit = comeToOffer();
  Click(*Screen<RubberChallengeOffer>().SkipBtn);
  Wait(2);
  EXPECT_TRUE(visit.IsDone());
  EXPECT_EQ(owned(), bought);
  // If the stuck board stayed saved, the next visit would begin with it again.
  EXPECT_TRUE(Progress().ColorBlocksState.IsEmpty());
}

TEST_F(Visits, ATapGivesOneBandAndAHoldAllOfThemAlsoToAFingerThatTrembles) {
  Progress().AddRubbers(15);
  Progress().ItemCapacity = 12;
  auto visit = Come(LevelFlags::None);
  auto touch = [](int swings) {
    Engine::Input::Get().Press(0, {270, 150});
    for (int i = 0; i < swings; ++i) {
      // The finger swings by 16 pixels, twelve times a second. Three swings last a quarter of a
      // second and are still a tap; 36 last three seconds and are a hold. After the one band of
      // the tap, the hold gives the other 11 that the thing takes, out of 14 left.
      Engine::Input::Get().Move(0, {270, i % 2 ? 142 : 158});
      Wait(1 / 12.f);
    }
    Engine::Input::Get().Release(0);
    Wait(0.2f);
  };
  touch(3);
  EXPECT_EQ(Progress().ItemAbsoluteProgress, 1);
  touch(36);
  Wait(1);
  EXPECT_EQ(Progress().CrushedItemsCount, 1) << "also the first time, as he is told to hold";
  Loop("BandChallenge").Fail();
  Wait(1);
}

TEST_F(Visits, AStoppedBoardIsOver) {
  auto visit = Come(LevelFlags::ColorZones);
  // Kept from here on, as BoardOf looks for a board in progress and wouldn't find this one once it
  // has stopped.
  auto& board = BoardOf();
  int ended = 0;
  CancellationSource until;
  board.OnEndTurn.Subscribe(until.Token(), [&] { ++ended; });
  Burst();
  // The turn of the burst has only just begun, and its end mustn't be told any more.
  board.StopGame();
  Wait(2);
  EXPECT_EQ(ended, 0);
  EXPECT_EQ(board.State(), GameState::None);
  EXPECT_EQ(board.Model().BlockCount(), 0);
  Loop("BandChallenge").Fail();
  Wait(1);
}

TEST_F(Visits, TheLinearBoardAsksForNoMoreThanTheThingStillTakes) {
  Progress().ItemCapacity = 54;
  Progress().ItemAbsoluteProgress = 49;  // of a board that was lost
  // These ask for 28 bands, but the thing takes only 54 - 49 = 5 more. The goals are cut to 5, and
  // the target is 49 + 5 = 54.
  Progress().Conditions.Rubbers = {{-1, 2}, {0, 7}, {1, 7}, {2, 7}, {3, 5}};
  auto visit = Come(LevelFlags::BlackHoles);
  EXPECT_EQ(Progress().Conditions.GetAllRubbersCount(), 5);
  EXPECT_EQ(Progress().TargetRubbersCount, 54);
  Loop("BandChallenge").Fail();
  Wait(1);
}

/// It asks for chains of three, so pairs are no move.
TEST_F(Visits, TheLinearBoardAlwaysGoesOn) {
  ColorBlocks::BlocksState pairs{7, 7, {}};
  // Even rows read 0011223 and odd ones 2233001. Equal colours touch only in pairs, even across
  // corners, so this board has no chain of three and can't be played as it was saved.
  for (int i = 0; i < 49; ++i) pairs.Colors.push_back((i % 7 / 2 + i / 7 % 2 * 2) % 4);
  Progress().ColorBlocksState = pairs;
  auto visit = Come(LevelFlags::BlackHoles);
  EXPECT_EQ(BoardOf().Model().LeastGroup(), 3);
  EXPECT_TRUE(BoardOf().Model().HasMove());

  // Several blocks count at once, and the numbers still come to rest in their own size.
  auto& goals = *BoardOf().Object().All<ConditionsView>().front();
  // A copy, so that counting down for the view leaves the goals of the visit alone.
  auto left = Progress().Conditions;
  for (int i = 0; i < 3; ++i, Wait(0.02f)) {
    left.TryClampDifferentRubbers(0, 1);
    goals.UpdateConditions(left);
  }
  Wait(1);
  for (auto* number : goals.Object().All<Engine::Label>())
    EXPECT_EQ(number->Object().transform.LocalScale(), Vector3(1));

  // Ending a visit ends the one that runs, even if another kind would be chosen by now.
  Visit::requested = LevelFlags::None;
  // The request has just changed to another kind of visit, so Fail must reach the running one
  // without asking the request again.
  Loop("BandChallenge").Fail();
  Wait(1);
  EXPECT_TRUE(visit.IsDone());
  EXPECT_TRUE(IsIn("none"));
  EXPECT_EQ(&BoardOf(), &None<Board>());
}

TEST_F(Visits, ALevelsBandsArePaidHoweverTheirFlightEnds) {
  info->CurrentLevelNumber.Set(3);
  auto reward = Loop("RewardBands").AsyncRun();
  Wait(0.4f);
  EXPECT_EQ(RubbersInSight(), 1);
  // Stopping takes the flying band out of sight, but it is still booked.
  Loop("RewardBands").Fail();
  Wait(0.5f);
  EXPECT_EQ(RubbersInSight(), 0);
  EXPECT_EQ(Progress().StackCount, 1);
  EXPECT_TRUE(Loop("RewardBands").AsyncRun().IsDone()) << "once for each level";
  info->CurrentLevelNumber.Set(4);
  reward = Loop("RewardBands").AsyncRun();
  Wait(0.4f);
  // Killed in flight: the second band was saved before it could land.
  Kill();
  EXPECT_EQ(Progress().StackCount, 2);
  EXPECT_EQ(Purse::Get(Currency::Bands), 2);
}

/// A level is played with the dish beside it.
TEST_F(Visits, CollectedBandsFallIntoTheDish) {
  Progress().AddRubbers(2);
  auto& dish = *Stage().stack;
  for (const char* kind : {"PuzzleStack", "MovingStack"}) {
    Load("ice-cream");
    int before = Progress().StackCount;
    auto run = Loop(kind).AsyncRun();
    Wait(0.1f);
    EXPECT_EQ(dish.RubberCount(), before);
    level->rubbers[0]->provider->Collect(VodavaVozazu::Rubber::CollectID::GatePlus, 3);
    // The first band has become three, and each of the others may still bring one, so the counter
    // has to reach up to the sum of all of them.
    int left = static_cast<int>(level->rubbers.size()) - 1;
    EXPECT_EQ(dish.Counter().MaxValue(), before + 3 + left) << "it isn't full before the last band";
    level->rubbers[1]->provider->Collect(VodavaVozazu::Rubber::CollectID::GateMinus, -1);
    // The count is booked at once, 3 - 1 = 2 more, while the dish follows later: it first shows
    // fewer than before and catches up within the next 0.65 seconds.
    EXPECT_EQ(Progress().StackCount, before + 2);
    EXPECT_LT(dish.RubberCount(), before) << "the first gate still throws them out";
    Wait(0.65f);
    EXPECT_EQ(dish.RubberCount(), before + 2);
    auto& tray = dish.Object().Find("Tray")->transform;
    EXPECT_NE(tray.LocalScale(), Vector3(1)) << "it swells";
    Loop(kind).Fail();
    Wait(0.5f);
    EXPECT_TRUE(run.IsDone());
    EXPECT_EQ(Progress().StackCount, before) << "those of an attempt that was given up are none";
    EXPECT_EQ(tray.LocalScale(), Vector3(1));
    loader->UnloadImmediately();
    EXPECT_EQ(scene->Root().All<Rubber>().size(), 0u);
  }
}

/// A killed game goes on with the bands that its board has brought, also with one that still flew. Begun anew,
/// the level takes back those, and none of the others.
TEST_F(Visits, ABoardTakesBackWhatItHasBrought) {
  auto begin = [&] {
    Load("ice-cream");
    auto run = Loop("PuzzleStack").AsyncRun();
    Wait(0.1f);
    return run;
  };
  Progress().AddRubbers(2);
  begin().Forget();
  level->rubbers[0]->provider->Collect(VodavaVozazu::Rubber::CollectID::None, 1);
  EXPECT_EQ(Progress().StackCount, 3) << "booked before it lands";
  Kill();
  Load("ice-cream");
  // Makes the board look as if bands 0 and 1 had left it. Band 0 was booked before the kill and
  // band 1 was not, so starting the loop adds just one: 3 + 1 = 4.
  for (std::size_t gone : {0, 1})
    for (auto& point : level->rubbers[gone]->path->Points()) point->Deactivate();
  auto run = Loop("PuzzleStack").AsyncRun();
  Wait(0.1f);
  EXPECT_EQ(Progress().StackCount, 4);
  for (std::size_t i : {0, 1})
    EXPECT_EQ(static_cast<int>(Stage().stack->Rubbers()[i]->GetCollection()),
              level->rubbers[i]->view->collection->GetID())
        << "in their own colours";
  Progress().AddRubbers(5);
  // Of the nine, the two that this board brought go back. The two from before and the five added
  // meanwhile stay.
  Loop("PuzzleStack").Fail();
  Wait(0.5f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_EQ(Progress().StackCount, 7);

  // The board was saved before its band had gone.
  loader->UnloadImmediately();
  begin().Forget();
  level->rubbers[0]->provider->Collect(VodavaVozazu::Rubber::CollectID::None, 1);
  EXPECT_EQ(Progress().StackCount, 8);
  Kill();
  // The board has all its bands again although one of them is booked, so that one is taken off: 8
  // - 1 = 7.
  begin().Forget();
  EXPECT_EQ(Progress().StackCount, 7) << "it comes again";
}

TEST(HalfPlayedBoard, BringsEachBandOnce) {
  // What is due is gone less settled: 3 - 2 = 1 band is still to come. If the board is older than
  // the booking, bands are taken back, but no more than were booked: 2 - 3 gives -1 with three
  // booked and 0 with none. If no band is gone, all that was booked goes back, as with the 5 in
  // the last case.
  struct Case {
    const char* what;
    int gone, settled, booked, due;
  };
  for (auto& [what, gone, settled, booked, due] : {
           Case{"nothing has happened", 0, 0, 0, 0},
           {"all have landed", 3, 3, 3, 0},
           {"one was on its way to the dish", 3, 2, 2, 1},
           {"one has gone into a hole", 3, 3, 2, 0},
           {"a gate has made four of one, another one flew", 2, 1, 4, 1},
           {"the board is older than its last band", 2, 3, 3, -1},
           {"and that one had ended in a hole", 2, 3, 0, 0},
           {"all bands are back on the board", 0, 2, 5, -5},
       })
    EXPECT_EQ(Levels::StillDue({gone, settled, booked}), due) << what;
}

/// Its place on the screen is the same on all boards, and the camera keeps it free.
TEST_F(Visits, TheDishStandsBelowTheBoard) {
  auto& camera = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
  for (Vector2 size : {Vector2(540, 960), Vector2(540, 1200), Vector2(1024, 768)}) {
    Engine::Screen::Get().Resize(size);
    for (const char* name : {"ice-cream", "sandwich"}) {
      Load(name);
      auto run = Loop("PuzzleStack").AsyncRun();
      Wait(1);
      auto dish = camera.main->WorldToViewportPoint(Stage().stack->Root().Position());
      EXPECT_NEAR(dish.x, 0.5f, 0.01f);
      // Viewport heights are parts of the screen's height, so a length given in screen widths is
      // multiplied by the aspect. At 9:16 the second term is 0 and the dish stands at 0.5625 *
      // 0.195, about 0.11. On a narrower picture it moves up.
      float width = Sprocklet::Camera::PlayedAspect();
      EXPECT_NEAR(dish.y, width * (0.195f + 0.2f * (1 / width - 16 / 9.f)), 0.01f);
      for (auto& pin : level->pins)
        EXPECT_GT(camera.main->WorldToViewportPoint(pin->root->Position()).y, dish.y + 0.125f * width)
            << name;
      Loop("PuzzleStack").Fail();
      Wait(0.5f);
      EXPECT_EQ(camera.bounds->lowerEdge, 0) << "the next one needs it all";
      loader->UnloadImmediately();
    }
  }
}

/// It rocks beside a board on which nothing has happened for a while.
TEST_F(Visits, TheDishCallsAnIdlePlayer) {
  // The idler below works only for this value of the key, so it has to be set before the idler is
  // made.
  films.gameConfig["rubber_stack_version"] = 0;
  Template<Sprocklet::Game::Bridge::IProcessor>(
      Engine::ParseData(
          R"({ "components": { "Bridge.StackIdler": { "AB": { "abKey": "rubber_stack_version", "value": 0 }, "Delay": 2 } } })",
          "idler"))
      .Clone(scene->Root())
      .Init();
  Progress().AddRubbers(2);
  auto rocks = [&](float seconds) {
    bool has = false;
    // Goes on to the end even when a rocking was seen, so that the times of several calls add up.
    for (; seconds > 0; seconds -= 0.1f) {
      Wait(0.1f);
      has |= std::abs(Stage().stack->Object().Find("Tray")->transform.LocalEuler().x) > 0.5f;
    }
    return has;
  };
  Load("ice-cream");
  auto run = Loop("PuzzleStack").AsyncRun();
  // With a delay of 2, nothing moves up to 1.9 seconds, and the next half second brings the
  // rocking.
  EXPECT_FALSE(rocks(1.9f));
  EXPECT_TRUE(rocks(0.5f));
  // A change on the board starts the delay anew. The old rocking gets 1.6 seconds to end, 0.3 more
  // make 1.9, which is still quiet, and the following second contains the next call.
  level->rubbers[0]->path->Points()[0]->Changed.Raise();
  Wait(1.6f);
  EXPECT_FALSE(rocks(0.3f)) << "he has gone on";
  EXPECT_TRUE(rocks(1));
  loader->UnloadImmediately();
  Wait(2);
  EXPECT_FALSE(rocks(3)) << "the level is over";
  Loop("PuzzleStack").Fail();
  Wait(0.5f);
}

TEST_F(Visits, TheNextThingIsFreeAndOldOnesCostAFilm) {
  const auto things = Progress().items.size();
  auto buttons = [&](std::size_t crushed) {
    Progress().CrushedItemsCount = static_cast<int>(crushed);
    // No thing is begun, so the visit opens with the choice of one.
    Progress().ItemIndex = -1;
    auto visit = Come(LevelFlags::None);
    auto& shown = Screen<RubberChallengeScroll>();
    std::string seen;
    for (std::size_t item = 0; item < things; ++item) {
      Stage().itemSelector->SetPosition(static_cast<float>(item));
      // The buttons need a moment to change after the selector has moved.
      Wait(0.7f);
      seen += shown.GetBtn->IsVisible()        ? 'g'
              : shown.AdsBtn->IsVisible()      ? 'a'
              : shown.InactiveBtn->IsVisible() ? '-'
                                               : '?';
    }
    Loop("BandChallenge").Fail();
    Wait(1);
    return seen;
  };
  EXPECT_EQ(buttons(0), "g" + std::string(things - 1, '-'));
  // With two things crushed, these two cost a film, the third is free and the later ones are
  // locked. This needs at least three things, or the subtraction would wrap around.
  EXPECT_EQ(buttons(2), "aag" + std::string(things - 3, '-'));
  // Once only the last thing is new, all are free, and a count beyond the end of the list does the
  // same.
  EXPECT_EQ(buttons(things - 1), std::string(things, 'g'));
  EXPECT_EQ(buttons(31), std::string(things, 'g')) << "there were more once";
}

}  // namespace Vadirivu::RubberChallenge
