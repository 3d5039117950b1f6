#include "puzzle/flow/misses.h"
#include "puzzle/hud/hands.h"
#include "puzzle/hud/hints.h"
#include "ui/views/input_manager.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// Who misses again and again is shown the way: which pin comes next, whenever another one would give a target away. He may still
/// touch what he likes.
class GuideAim final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    if (!IsLevel(LevelFlags::HittableTargets) || Misses::Count() < patience) co_return;
    Guide(t).Forget();
    co_await WaitForWin(t);
  }
  static Task<> Guide(CancellationToken t) {
    for (;;) {
      co_await WaitUntil(IsAtRest, t);
      Hints::Advice advice;
      co_await WaitUntil([&] { return static_cast<bool>((advice = Hints::Find(Board())).band); }, t);
      CancellationSource shown(t);
      if (advice.matters) Hints::Lead(advice, shown.Token()).Forget();
      co_await WaitUntil([] { return LevelExtensions::IsAnyOnItsWay(Board()); }, t);
    }
  }
  /// The player can touch the board, and no lesson tells him what.
  static bool IsAtRest() {
    return !LevelExtensions::IsAnyOnItsWay(Board()) && !LevelExtensions::AnyFail(Board()) &&
           Puzzle().gameplay->input->IsActive() && !InputBlock::IsAny() && !Hands().IsTeaching();
  }

  int patience = 2;  // how often he has to miss
  FIELDS(patience)
};
static const NamedComponent<GuideAim> guideAim("Hud.GuideAim");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
