/*
 * Runs the loops of the screen above the board and checks which counters, words, buttons and
 * flying things the player sees. A test plays a level, starts a loop with Beside or builds one
 * from JSON, and then changes the board or raises an event by hand instead of waiting for a band
 * to fly. Many end with Fail, after which the loop has to be done and its part of the screen
 * empty. The loops read a good deal from saved values, so some tests restart in the middle.
 */
#include "above_a_level.h"
#include "engine/physics/physics.h"
#include "puzzle/flow/stuck_points.h"
#include "puzzle/hud/hands.h"
#include "puzzle/hud/hints.h"
#include "services/debug/rows.h"
#include "services/progress/jigsaws.h"
#include "services/publisher/omb_kit.h"

namespace Vadirivu::VodavaVozazu::Test {

TEST_F(AboveALevel, CollectedBandsAreCountedAcrossAKill) {
  // The bar holds a fraction and the number that stands for full. A value of 0.5 with a multiplier
  // of 6 reads "3/6".
  auto text = [] {
    auto& bar = *Hud().RubbersCounterProgressBar;
    return fmt::format("{:.0f}/{:.0f}", bar.Value() * bar.Multiplier(), bar.Multiplier());
  };
  auto collect = [&](std::size_t band, int count) { level->rubbers[band]->provider->Collect({}, count); };
  // Builds a new loop in each call, as the test needs another one after the restart.
  auto countBands = [&]() -> IAsyncLoop& {
    auto& loop = Template<Sprocklet::Game::AsyncLoop::IProcessor>(
                     Engine::ParseData(R"({ "components": { "Hud.CountBands": {} } })", "bar"))
                     .Clone(scene->Root());
    loop.Init();
    return loop;
  };
  Play("sandwich");
  countBands().AsyncRun().Forget();
  // One and two make three, and three of the five bands are still there, so the bar has to read 3
  // of 6.
  collect(0, 1);
  collect(1, 2);
  EXPECT_EQ(text(), "3/6") << "a gate has added one";
  saver->Save();

  Restart();
  Open();
  auto& bar = countBands();
  auto run = bar.AsyncRun();
  EXPECT_EQ(text(), "0/0") << "there is no board yet";
  Play("sandwich");
  EXPECT_EQ(text(), "0/5") << "this board has all five again, so none was collected";
  // A negative count must not push the number below zero, nor the total below the five bands of
  // the board.
  collect(2, -7);
  EXPECT_EQ(text(), "0/5");
  // Nine are collected and three bands are left, which makes 12. These three add one each below
  // and fill the bar.
  collect(3, 9);
  EXPECT_EQ(text(), "9/12") << "never full before the last band";
  for (std::size_t band : {0, 1, 4}) collect(band, 1);
  EXPECT_EQ(text(), "12/12");
  bar.Fail();
  Wait(0.5f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(Hud().RubbersCounterProgressBar->IsVisible());
  EXPECT_EQ(saver->Deserialize<int>(SaverKeys::RubbersCollectedOnLevel), 0) << "it is given up";
}

TEST_F(AboveALevel, TheNumberComesBackWhenThePromptHasGone) {
  Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::UIConfig>().MainMenuVersion = 1;
  Play("crossed");
  Beside("ShowLevelNumber").AsyncRun().Forget();
  Wait(0.5f);
  Hud().LevelCounter->Hide();  // the prompt does that
  Wait(0.8f);
  EXPECT_TRUE(Hud().LevelCounter->IsVisible());
}

// A film is ready at any time and is over, watched to its end, before showRewarded returns.
struct Films final : OmbKit {
  bool isRewardedAvailable(const std::string&) override { return true; }
  void showRewarded(const std::string&, std::function<void(bool)> onClosed) override { onClosed(true); }
};

TEST_F(AboveALevel, AFilmIsWorthAHintWhereverTheBandLies) {
  Films films;
  OmbKit::Use(&films);
  Play("crossed");
  auto &free = LevelExtensions::FindRubber(*level, 2), &caught = LevelExtensions::FindRubber(*level, 1);
  EXPECT_TRUE(Hints::CanHint(free));
  EXPECT_FALSE(Hints::CanHint(caught)) << "it would get caught";
  EXPECT_EQ(Hints::Find(*level, &MainCamera()).band, free);
  auto& eye = MainCamera().EngineCamera()->Object().transform;
  // The camera stays there for the rest of the test. The button further down therefore has to be
  // offered for a band that Find refuses with this view.
  eye.SetPosition(eye.Position() - Vector3(0, 6, 0));
  EXPECT_FALSE(Hints::Find(*level, &MainCamera()).band) << "behind the buttons";

  auto& hints =
      Template<IAsyncLoop>(Engine::ParseData(R"({ "components": { "Hud.HintsForFilms": {} } })", "hints"))
          .Clone(scene->Root());
  auto run = hints.AsyncRun();
  Wait(1);
  EXPECT_FALSE(Hud().HintBtn->IsVisible()) << "he hasn't begun";
  // Band 1 gets caught on band 2 and locks it, so neither can be let go until the point is back on
  // its pin.
  Release(1, 0);
  Wait(1);
  EXPECT_FALSE(Hud().HintBtn->IsVisible()) << "nothing can be let go";
  ReturnToPin(*level, Point(1, 0));
  Wait(1);
  EXPECT_TRUE(Hud().HintBtn->IsVisible());
  {
    // The hand points for as long as this block lasts; its end takes the lesson away and the
    // button may return.
    CancellationSource lesson;
    PointAt(*Hands().obliqueHand, *free.path->Points()[0], lesson.Token());
    Wait(1);
    EXPECT_FALSE(Hud().HintBtn->IsVisible()) << "he is told already";
  }
  Wait(1);
  EXPECT_TRUE(Hud().HintBtn->IsVisible());
  Hud().HintBtn->AdsButton().OnClickEvent.Raise();
  Wait(0.1f);
  EXPECT_TRUE(free.animator->goodAttention->IsPlaying());
  EXPECT_TRUE(Hands().tinyHand->IsVisible()) << "who has paid sees the pin";
  EXPECT_FALSE(Hud().HintBtn->IsVisible());
  hints.Fail();
  Wait(0.1f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(free.animator->goodAttention->IsPlaying() || Hands().tinyHand->IsVisible())
      << "nothing is left behind";
}

TEST_F(AboveALevel, AHintIsOfferedToWhoeverHesitates) {
  using namespace Tornquil::RemoteConfig;
  // A period that begins at the present level, so that the button may be offered here.
  RemoteConfig::GetConfig<UIConfig>().HintButtonDisplayPeriods = {{.FromLevel = info->CurrentLevelNumber}};
  // Shifts a point by 0.01 up and down ten times a second. A pin that sways by itself must not
  // count as a move of the player, or he would never seem to hesitate.
  auto waitOnMovingPins = [&](int seconds) {
    for (int i = 0; i < 10 * seconds; ++i) {
      Point(1, 0).SetPosition(Point(1, 0).Position() + Vector3(0, i % 2 ? 0.01f : -0.01f, 0));
      Wait(0.1f);
    }
  };
  // The second round lets go of nothing: it finds the board as the first one left it, with band 2
  // gone. In both the button has to come between 4 and 7 seconds.
  for (bool comesBack : {false, true}) {  // to a board that he has left half-played
    Restart();
    Open();
    Play("crossed");
    Beside("OfferHints").AsyncRun().Forget();
    if (!comesBack) Release(2, 0);
    waitOnMovingPins(4);
    EXPECT_FALSE(Hud().HintBtn->IsVisible());
    waitOnMovingPins(3);
    EXPECT_TRUE(Hud().HintBtn->IsVisible()) << comesBack;
  }
}

TEST_F(AboveALevel, AWordTellsWhetherABandFoundItsZone) {
  // Stands in for the ring of a band, with a colour that the test can change between two hits.
  struct Ring final : Rubber::ICollectable {
    int CollectionID() const override { return color; }
    int color = 0;
  };
  Play("paint-pots");
  auto run = Beside("JudgeAim").AsyncRun();
  auto& object = scene->Root().AddChild("Ring");
  auto& ring = object.Add<Ring>();
  auto& body = object.Add<Engine::Body>();
  auto& zone = *level->zones[0];
  // Raises the hit on the zone directly and returns which of the two words is up, the praise
  // first.
  auto seen = [&](int color) {
    ring.color = color;
    zone.collider->RubberCollectableCollided.Raise(ring, body);
    return std::pair(Hud().DoubleAnnouncer->IsVisible(), Hud().WrongZoneAnnouncer->IsVisible());
  };
  int home = zone.view->SkinID();
  EXPECT_EQ(seen(home), std::pair(true, false));
  Wait(0.4f);
  // The praise may still be on the screen after 0.4 seconds. The new word has to replace it, not
  // join it.
  EXPECT_EQ(seen(home + 1), std::pair(false, true));
  Wait(1.5f);
  EXPECT_FALSE(Hud().DoubleAnnouncer->IsVisible() || Hud().WrongZoneAnnouncer->IsVisible());
  // Shown once more, so that Fail below has a word to take away.
  EXPECT_EQ(seen(home + 1), std::pair(false, true));
  Beside("JudgeAim").Fail();
  Wait(0.5f);
  EXPECT_TRUE(run.IsDone());
  EXPECT_FALSE(Hud().WrongZoneAnnouncer->IsVisible());
}

TEST_F(AboveALevel, OnlyAWinWithoutALostBandIsPerfect) {
  // What the first band brings in: 0 means that it is lost. Then there is one loss, no text, and
  // Celebrate is done at once; with 1 there is no loss and the text is shown.
  for (int last : {0, 1}) {
    Play("crossed");
    auto aim = Beside("JudgeAim").AsyncRun();
    for (std::size_t i = 0; i < level->rubbers.size(); ++i)
      level->rubbers[i]->provider->Collect({}, i > 0 ? 1 : last);
    auto run = Beside("Celebrate").AsyncRun();
    Wait(0.1f);
    EXPECT_EQ(Hud().levelCompleteText->IsVisible(), last > 0);
    EXPECT_EQ(run.IsDone(), last == 0);
    EXPECT_EQ(CurrentLosses().lost, 1 - last);
    Beside("JudgeAim").Fail();
    Wait(2);
  }
}

/// A phone closes games all the time.
TEST_F(AboveALevel, ABoardThatWasLeftKnowsItsLossesAndShowsThePurse) {
  Play("crossed");
  Beside("JudgeAim").AsyncRun().Forget();
  level->rubbers[0]->provider->Collect({}, 0);
  saver->Save();
  for (int lost : {1, 0}) {
    Restart();
    Open();
    Play("crossed");
    // With one end gone the board counts as begun, and the loss that was saved belongs to it. The
    // second round leaves the board untouched, so the same saved loss must not be counted.
    if (lost > 0) Point(1, 0).Deactivate();
    Beside("JudgeAim").AsyncRun().Forget();
    Beside("ShowPurse").AsyncRun().Forget();
    Wait(0.3f);
    EXPECT_EQ(CurrentLosses().lost, lost) << "a fresh board has lost none";
    EXPECT_TRUE(Counters().GemCounter().IsVisible());
  }
}

/// On the board until it is found.
class Thing final : public ActivatableProcessorBase<Collectable::IProcessor> {
 public:
  CollectableType Type() const override { return type; }
  bool IsCollected() const override { return isCollected; }
  Vector3 Position() const override { return place; }
  void SetPosition(const Vector3& position) override { place = position; }
  CollectableType type = CollectableType::Key;
  Vector3 place{0};
  bool isCollected = false;
};

struct Finds : AboveALevel {
  // Puts two things on the board. The board gets pointers to them, while the returned references
  // let the test change them.
  std::vector<Ref<Thing>> Place(CollectableType type) {
    std::vector<Ref<Thing>> two;
    for (int i = 0; i < 2; ++i) {
      two.push_back(scene->Root().AddChild("Thing").Add<Thing>());
      two[i]->type = type;
      level->collectables.push_back(*two[i]);
    }
    return two;
  }
  // Runs before the destructor of Flow, so the board no longer lists these things when it is taken
  // down.
  ~Finds() override { level->collectables.clear(); }
};

TEST_F(Finds, PartsOfPicturesShareOneSlot) {
  Tornquil::RemoteConfig::RemoteConfig::GetConfig<Tornquil::RemoteConfig::LevelConfig>().JigsawVersion = 1;
  Play("crossed");
  auto pieces = Place(CollectableType::Jigsaw);
  auto& album = VodavaVozazu::UI::JigsawCollectionData::I();
  album.Init();
  auto run = Beside("CollectJigsaws").AsyncRun();
  auto flying = [] { return Hud().FlyingJigs->Children().size(); };
  auto& slot = *Hud().JigsawView;
  for (auto& piece : pieces) {
    // Hidden before the first piece is found, and there from then on, also for the second.
    EXPECT_EQ(slot.IsVisible(), piece != pieces[0]);
    album.UnlockNextPart();
    piece->isCollected = true;
    Wait(0.4f);
  }
  EXPECT_EQ(flying(), 2);
  // The pieces set out 0.4 seconds apart. At this moment the first has been under way for 1.95
  // seconds and has landed, the second for 1.55 and has not.
  Wait(1.15f);
  EXPECT_EQ(flying(), 1);
  EXPECT_TRUE(slot.IsVisible()) << "for the second one";
  Wait(1);
  EXPECT_EQ(flying(), 0);
  EXPECT_FALSE(slot.IsVisible());

  // Back on the board, so that it can be found a second time by a loop that is then failed in
  // mid-flight.
  pieces[0]->isCollected = false;
  Beside("CollectJigsaws").Fail();
  Wait(0.1f);
  run = Beside("CollectJigsaws").AsyncRun();
  album.UnlockNextPart();
  pieces[0]->isCollected = true;
  Wait(0.4f);
  Beside("CollectJigsaws").Fail();
  Wait(0.5f);
  EXPECT_EQ(flying(), 0) << "nothing is left of a level that is given up";
  EXPECT_FALSE(slot.IsVisible());
}

TEST_F(Finds, KeysFlyToTheOthers) {
  Play("crossed");
  // One key was found earlier. With the two on this board the row ends at three.
  saver->Serialize(1, SaverKeys::CollectedKeys);
  auto keys = Place(CollectableType::Key);
  auto run = Beside("CollectKeys").AsyncRun();
  auto seen = [] {
    return std::ranges::count_if(Hud().Keys->Object().All<ChestKey>(),
                                 [](auto* key) { return key->IsActive; });
  };
  EXPECT_FALSE(Hud().Keys->IsVisible());
  for (auto& key : keys) key->isCollected = true;
  Release(2, 0);
  Wait(0.5f);
  // The distance from the camera: a smaller one lies nearer and is drawn in front.
  auto depth = [](const Vector3& place) { return MainCamera().WorldToScreenPoint(place).z; };
  for (auto& point : Board().rubbers[1]->path->Points())
    EXPECT_LT(depth(keys[1]->place), depth(point->Position())) << "no band hides it on its way";
  // The last band goes while the keys are still flying. The loop has to bring them home before it
  // ends, though the level is won.
  Release(1, 0);
  Wait(0.5f);
  auto pixel = MainCamera().WorldToScreenPoint(keys[1]->place);
  EXPECT_LT(pixel.x, 80);
  EXPECT_GT(pixel.y, 700);
  EXPECT_EQ(seen(), 2) << "one fills the row, the other waits";
  Wait(1);
  EXPECT_FALSE(run.IsDone()) << "though the level is won";
  Wait(2);
  EXPECT_TRUE(run.IsDone());
  EXPECT_EQ(seen(), 3);
  EXPECT_FALSE(Hud().Keys->IsVisible());
}

TEST_F(Finds, AFlightCanBeTriedAgainAndAgain) {
  Play("crossed");
  auto keys = Place(CollectableType::Key);
  auto seen = [&keys] { return Vector2(MainCamera().WorldToScreenPoint(keys[0]->place)); };
  auto start = seen();
  auto run = Beside("CollectKeys").AsyncRun();
  // The first flight leaves the key up at the row. The second one has to begin at its old place on
  // the board again, within 20 pixels.
  for (int i = 0; i < 2; ++i) {
    for (auto& row : Debug::RowsOf("View"))
      if (row.Word() == "LetAFindFlyToTheKeys") row.set("");
    Wait(0.05f);
    EXPECT_LT(glm::distance(seen(), start), 20);
    Wait(1);
    EXPECT_GT(seen().y, 700);
  }
}

}  // namespace Vadirivu::VodavaVozazu::Test
