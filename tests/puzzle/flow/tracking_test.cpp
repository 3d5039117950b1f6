#include "flow.h"
#include "services/publisher/omb_kit.h"
#include "shell/played_level.h"

namespace Vadirivu::VodavaVozazu::Test {

using testing::ElementsAre, testing::IsEmpty;

struct Publisher final : OmbKit {
  Publisher() { Use(this); }
  ~Publisher() override { Use(nullptr); }
  void Track(const std::string& what, const std::vector<std::string>& values) override {
    heard.push_back(what);
    for (auto& value : values) heard.back() += " " + value;
  }
  std::vector<std::string> heard;
};

struct AnyLevel final : Sprocklet::PlayedLevel {
  AnyLevel() { SetCurrent(); }
  bool IsSolved() const override { return isSolved; }
  bool HasMoved() const override { return hasMoved; }
  bool isSolved = false, hasMoved = false;
};

TEST_F(Flow, ThePublisherHearsOfEachAttemptOnce) {
  Publisher publisher;
  AnyLevel level;
  auto hear = [&] { return std::exchange(publisher.heard, {}); };
  info->CurrentLevelNumber.Set(1);
  auto& end = Loop("TrackEnd");
  auto begin = [&] {
    Loop("TrackStart").AsyncRun().Forget();
    if (!end.IsActive()) end.AsyncRun().Forget();
    Loop("TrackFirstMove").AsyncRun().Forget();
    Wait(0.1f);
  };
  begin();
  EXPECT_THAT(hear(), ElementsAre("level started 1", "tutorial step Level 1 Level_1_event_level_started"));
  begin();
  EXPECT_THAT(hear(), IsEmpty());
  level.hasMoved = true;
  Wait(0.1f);
  EXPECT_THAT(hear(),
              ElementsAre("event event_first_move 1", "tutorial step Level 1 Level_1_event_first_move"));

  info->CurrentLevelNumber.Set(18);
  level.hasMoved = false;
  end.Fail();  // the player begins anew
  Wait(0.1f);
  begin();
  EXPECT_THAT(hear(), ElementsAre("level started 18"));
  level.isSolved = true;
  Wait(0.1f);
  level.isSolved = false;
  begin();
  EXPECT_THAT(hear(), ElementsAre("level started 18"));
  Loop("TrackFirstMove").Cancel();

  // The game was closed in the middle: it is the same attempt, and its first move is known at once.
  level.hasMoved = true;
  begin();
  EXPECT_THAT(hear(), ElementsAre("event event_first_move 18"));

  // The game was closed behind the win: the board comes back as it was.
  level.isSolved = true;
  Wait(0.1f);
  begin();
  EXPECT_THAT(hear(), IsEmpty());
}

}  // namespace Vadirivu::VodavaVozazu::Test
