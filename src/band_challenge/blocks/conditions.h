#pragma once

#include "engine/core/fields.h"
#include "services/remote/remote_models.h"
#include "services/saving/saver.h"

namespace Vadirivu::RubberChallenge::ColorBlocks::Linear {

/// What the player still has to do on the linear board: how many blocks of each colour, or of any (-1),
/// within how many turns.
struct LinearColorBlocksConditions {
  struct Count {
    int Color = 0, Left = 0;
    FIELDS(Color, Left)
  };
  std::vector<Count> Rubbers;
  int Turns = 0;

  LinearColorBlocksConditions() = default;
  explicit LinearColorBlocksConditions(const RemoteLinearColorBlocksConditions& remote);

  /// Counts burst blocks, first towards the goal of their own colour. False when none of them counts any
  /// more.
  bool TryClampDifferentRubbers(int colorId, int difference);
  /// Nothing when that colour was never asked for.
  const Count* Find(int colorId) const;
  int GetAllRubbersCount() const;
  bool AllRubbersIsCollected() const { return GetAllRubbersCount() < 1; }

  FIELDS(Rubbers, Turns)
};
SAVED_AS(LinearColorBlocksConditions,
         "Vadirivu.RubberChallenge.ColorBlocks.Linear.LinearColorBlocksConditions")

}  // namespace Vadirivu::RubberChallenge::ColorBlocks::Linear
