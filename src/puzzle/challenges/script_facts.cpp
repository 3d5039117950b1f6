#include "engine/script/script.h"
#include "puzzle/challenges/challenges.h"

namespace Vadirivu::VodavaVozazu::Challenges {

static const Engine::Script::Fact challenge("challenge", [] {  // "2.1": the first level of the second one
  auto& info = *Puzzle().info;
  return info.IsChallengeOpened() ? fmt::format("{}.{}", info.ChallengeID + 1, info.ChallengeNumber.Value())
                                  : "none";
});

}  // namespace Vadirivu::VodavaVozazu::Challenges
