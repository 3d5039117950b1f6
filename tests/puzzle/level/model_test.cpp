/*
 * Plays each level file on the real board and in the solver's model side by side, tap by tap. A
 * level is loaded, frozen and built as pins and bands; then random live pins are tapped, and the
 * board's answer must equal what the solver expects. The solver's state moves on only when a point
 * was released, so both sides have to agree on that. When the model has won, the board must have
 * no active points left.
 */
#include <filesystem>
#include <set>

#include "../../../tools/levels/solver.h"
#include "../board/board.h"

namespace Vadirivu::VodavaVozazu::BoardTest {

/// The levels are made and measured with a model of the board. It must answer every tap as the game does.
class Levels : public Board {
 protected:
  using Answer = LevelTool::Solver::Answer;

  // Pins come first, because each band looks its pins up by ID. Every ID in a band must belong to
  // a pin that was just added, as the result of the search is used unchecked.
  void Build(const LevelTool::Level& level) {
    for (auto& pin : level.pins) AddPin(pin.id, OnPins(pin.place));
    for (auto& band : level.bands) {
      std::vector<Pin::IProcessor*> on;
      for (int id : band.pins) on.push_back(*std::ranges::find(pins, id, &Pin::IProcessor::GetID));
      bands.push_back(&AddBand(band.id, band.layer, on));
    }
  }
  // The exchange empties the list before the bands are destroyed, so no pointer to a destroyed
  // band is left for the next level.
  void Clear() {
    RemoveAll();
    for (auto* band : std::exchange(bands, {})) band->Object().Destroy();
    Wait(2);
  }

  /// To the right and up, as the pins of the fixture have it.
  static Vector2 OnPins(const Vector2& place) { return {-place.x, place.y}; }

  int CountPoints() const {
    int count = 0;
    for (auto* band : bands) count += band->path->GetActivePointsCount();
    return count;
  }
  bool IsSliding() const {
    return std::ranges::any_of(bands, [](auto* band) {
      return std::ranges::any_of(band->path->Points(), [=](auto& point) {
        return band->animator->collapse->IsPlaying(point->GetID());
      });
    });
  }

  Answer TapPin(const Vector2& place) {
    // Must be counted before the tap, as a released point shows only in the difference.
    int before = CountPoints();
    Tap(place);
    // Collapsing points have to come to rest before the answer is read. The limit of 300 keeps an
    // animation that doesn't end from hanging the test; the expectation below reports it then.
    for (int frame = 0; IsSliding() && frame < 300; ++frame) Wait(1);
    EXPECT_FALSE(IsSliding());
    bool isCaught = false;
    for (auto* pin : pins)
      for (auto& connector : pin->Connectors()) {
        // A stuck point means that the tap was caught. It is put back on its connector and its
        // flag cleared, so the next tap finds the board as it was before, as the model assumes.
        if (!connector->point->Has(Flags::Stuck)) continue;
        isCaught = true;
        connector->point->SetPosition(connector->Position());
        connector->point->Set(Flags::Stuck, false);
      }
    Wait(2);
    // Being caught goes first, whatever the count says. Otherwise fewer points mean a release, and
    // an unchanged count means that the pin was covered.
    return isCaught ? Answer::Caught : CountPoints() < before ? Answer::Released : Answer::Covered;
  }

  std::vector<Rubber::IProcessor*> bands;
};

TEST_F(Levels, AnswerTapsAsTheirModelDoes) {
  // Directories are listed in no particular order; the set sorts the paths, so the levels come in
  // the same order everywhere.
  std::set<std::filesystem::path> files;
  for (auto& file : std::filesystem::directory_iterator("assets/levels")) files.insert(file.path());
  for (auto& file : files) {
    std::mt19937 random(5);  // so each is played the same, whatever others there are
    auto text = LevelText::Load("levels/" + file.filename().string());
    auto level = LevelTool::Freeze(text);
    Build(level);
    LevelTool::Solver solver(level);
    auto state = solver.Start();
    // Random taps may be caught or covered many times over, so the number is limited. A level that
    // isn't won by then still has points, and the check after the loop reports it by name.
    for (int tap = 0; !LevelTool::Solver::IsWon(state) && tap < 300; ++tap) {
      auto live = solver.LivePins(state);
      int pin = live[random() % live.size()];
      auto expected = solver.Try(state, pin);
      ASSERT_EQ(TapPin(OnPins(level.PinOf(pin).place)), expected)
          << level.name << ", pin " << pin << ", tap " << tap;
      // After a caught or covered tap the board is back where it was, so the model's state must
      // stay as well.
      if (expected == Answer::Released) state = solver.After(state, pin);
    }
    EXPECT_EQ(CountPoints(), 0) << level.name;
    Clear();
  }
}

}  // namespace Vadirivu::VodavaVozazu::BoardTest
