/*
 * Checks the model behind the colour boards: how blocks group, fall, close up and are filled in
 * again, and how damaged states and odd goals are put right. Boards are written as text through
 * Draw and ModelOf and read back through Seen, with the top row first, although the model counts
 * its rows from the bottom.
 */
#include "band_challenge/blocks/area_model.h"

#include <gmock/gmock.h>

#include "band_challenge/blocks/conditions.h"

namespace Vadirivu::RubberChallenge::ColorBlocks {

using testing::ElementsAre;

/// A board as one sees it: the first row is the uppermost, a dot is empty.
static BlocksState Draw(std::vector<std::string> rows) {
  // Colors runs row by row from the lowest, hence the way backwards. The first row gives the
  // width, so there has to be one.
  BlocksState state{static_cast<int>(rows.size()), static_cast<int>(rows[0].size()), {}};
  for (auto row = rows.rbegin(); row != rows.rend(); ++row)
    for (char cell : *row) state.Colors.push_back(cell == '.' ? -1 : cell - '0');
  return state;
}
static std::vector<std::string> Seen(const AreaModel& model) {
  std::vector<std::string> rows;
  for (int row = model.RowCount(); row-- > 0;) {
    rows.emplace_back();
    for (int column = 0; column < model.ColumnCount(); ++column) {
      auto* block = model.TryGetBlock({row, column});
      rows.back() += block ? static_cast<char>('0' + block->Color) : '.';
    }
  }
  return rows;
}
static AreaModel ModelOf(AreaModel::Touch touch, int leastGroup, const std::vector<std::string>& rows) {
  AreaModel model(touch, leastGroup);
  model.SetSize(static_cast<int>(rows.size()), static_cast<int>(rows[0].size()));
  model.SpawnBlocks(Draw(rows));
  return model;
}
static std::vector<std::pair<int, int>> Cells(const std::vector<AreaModel::Block>& blocks) {
  std::vector<std::pair<int, int>> cells;
  for (auto& block : blocks) cells.emplace_back(block.Cell.Row, block.Cell.Column);
  return cells;
}

TEST(AreaModel, BlocksOfOneColourHangTogetherAsTheBoardSays) {
  std::vector<std::string> rows{"110",  //
                                "021",  //
                                "012"};
  auto sides = ModelOf(AreaModel::Touch::Sides, 2, rows);
  EXPECT_THAT(Cells(sides.FindGroup({0, 0})), ElementsAre(std::pair(0, 0), std::pair(1, 0)));
  // A lone block is a group for FindGroup, while FindGroups leaves out those below the least size.
  EXPECT_EQ(sides.FindGroup({0, 1}).size(), 1u);
  EXPECT_EQ(sides.FindGroups().size(), 2u);

  auto corners = ModelOf(AreaModel::Touch::SidesAndCorners, 3, rows);
  // The ones hang together from 0,1 over 1,2 to 2,1 by corners, and on to 2,0 by a side. Zeros and
  // twos come to pairs at most.
  EXPECT_THAT(Cells(corners.FindGroup({0, 1})),
              ElementsAre(std::pair(0, 1), std::pair(1, 2), std::pair(2, 1), std::pair(2, 0)));
  EXPECT_EQ(corners.FindGroups().size(), 1u) << "a pair is no move there";
}

TEST(AreaModel, WhatBurstsMakesRoom) {
  auto model = ModelOf(AreaModel::Touch::Sides, 2,
                       {"0.1.",  //
                        "2.3.",  //
                        "1.0.",  //
                        "1.2."});
  model.Destroy({0, 0});
  model.Destroy({1, 0});
  // Column 0 holds 1, 1, 2, 0 from below. Without its ones, the 2 falls from row 2 to 0 and the 0
  // from row 3 to 1.
  auto falls = model.Fall();
  ASSERT_EQ(falls.size(), 2u);
  EXPECT_EQ(falls[0].FromPosition, (Cell{2, 0}));
  EXPECT_EQ(falls[0].ToPosition, (Cell{0, 0}));
  EXPECT_EQ(falls[1].ToPosition, (Cell{1, 0}));

  // Column 1 is empty, so the four blocks of column 2 move into it.
  auto closes = model.CleanEmptyColumns();
  ASSERT_EQ(closes.size(), 4u);
  EXPECT_EQ(closes[0].FromPosition, (Cell{0, 2}));
  EXPECT_EQ(closes[0].ToPosition, (Cell{0, 1}));
  EXPECT_THAT(Seen(model), ElementsAre(".1..", ".3..", "00..", "22.."));
  EXPECT_TRUE(model.HasMove());
  EXPECT_EQ(model.BlockCount(), 6);
  EXPECT_THROW(model.Destroy({3, 3}), std::runtime_error);
}

/// Without a move, nobody could go on.
TEST(AreaModel, WhatIsNewAlwaysHasAMove) {
  Random::Get().Seed(3);
  for (int round = 0; round < 300; ++round) {
    AreaModel model(AreaModel::Touch::SidesAndCorners, 3);
    // On the small board all four cells touch, yet four random colours needn't have three alike.
    model.SetSize(round % 2 ? 2 : 7, round % 2 ? 2 : 7);
    int size = model.RowCount() * model.ColumnCount();
    ASSERT_EQ(model.SpawnBlocks().size(), static_cast<std::size_t>(size));
    ASSERT_TRUE(model.HasMove());
    auto group = model.FindGroups()[0];
    for (auto& block : group) model.Destroy(block.Cell);
    model.Fall();
    auto added = model.SpawnBlocks();
    ASSERT_EQ(added.size(), group.size());
    ASSERT_GE(added[0].ID, size) << "ids never come again";
    ASSERT_TRUE(model.HasMove());
  }
}

TEST(AreaModel, SavedBoardsFitWhateverTheBoardIsNow) {
  AreaModel model(AreaModel::Touch::Sides, 2);
  model.SetSize(2, 3);
  // Three rows of two meet two rows of three: the top row is cut off, and the third column stays
  // empty.
  model.SpawnBlocks(Draw({"33", "12", "0."}));
  EXPECT_THAT(Seen(model), ElementsAre("12.", "0.."));
  EXPECT_EQ(model.GetState(), Draw({"12.", "0.."}));

  // Three colours for four cells, negative sizes whose product still fits the count, and a colour
  // out of range.
  for (auto damaged : {BlocksState{2, 2, {0, 1, 2}}, BlocksState{-1, -1, {0}}, BlocksState{1, 1, {7}}}) {
    damaged.Check();
    EXPECT_TRUE(damaged.IsEmpty());
  }
}

TEST(Conditions, ABlockCountsForItsColourFirst) {
  // Three of any colour and two of colour 0 make 5; the -1 counts as nothing, and no turns become
  // one.
  Linear::LinearColorBlocksConditions goal({3, {2, -1, 0, 0, 50}, 0});
  EXPECT_EQ(goal.GetAllRubbersCount(), 5) << "no block has the fifth colour";
  EXPECT_EQ(goal.Turns, 1);
  // Two blocks fill the goal of colour 0, the third takes one from the three of any colour.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(goal.TryClampDifferentRubbers(0, 1));
  EXPECT_EQ(goal.Find(0)->Left, 0);
  EXPECT_EQ(goal.Find(-1)->Left, 2);
  EXPECT_TRUE(goal.TryClampDifferentRubbers(1, 2));
  EXPECT_FALSE(goal.TryClampDifferentRubbers(1, 1));
  EXPECT_TRUE(goal.AllRubbersIsCollected());
}

}  // namespace Vadirivu::RubberChallenge::ColorBlocks
