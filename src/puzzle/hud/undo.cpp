/*
 * Refreshes a list of caught bands every frame, shows the button while it holds any, and lets each
 * click send the last one back to its pin, until the level is won.
 */
#include "puzzle/flow/stuck_points.h"
#include "puzzle/hud/hud.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// While a band is caught, a button takes it home: the last one first.
class OfferUndo final : public Loop {
  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    _stuck.clear();
    RunTick(Phase::PostLateUpdate);  // when all bands have moved
    co_return;
  }
  void OnTick(float deltaTime) override { _stuck.Refresh(Board(), deltaTime); }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    StopTick();
    co_return;
  }

  Task<> Run(AsyncTokenEXT t) override {
    WaitForButton(t).Forget();
    co_await WaitForWin(t);
  }

  Task<> WaitForButton(CancellationToken t) {
    auto& button = *Hud().UndoTurnBtn;
    for (;;) {
      co_await WaitUntil([this] { return !_stuck.empty(); }, t);
      // Lives for one turn of the loop: the button stays through several clicks and goes once the
      // list is empty.
      CancellationSource shown(t);
      ShowUntil(button, shown.Token());
      while (!_stuck.empty())
        if (co_await AsyncWaitForClickUnless(button, [this] { return _stuck.empty(); }, t)) Undo();
    }
  }

  void Undo() {
    if (_stuck.empty()) return;
    int id = _stuck.back().pointId;
    // Taken off at once, so a second click before the next Refresh gets another band: from 4, 9
    // first 9, then 4.
    _stuck.pop_back();
    ReturnToPin(Board(), LevelExtensions::FindPoint(Board(), id));
  }

  StuckPoints _stuck;
};
static const NamedComponent<OfferUndo> offerUndo("Hud.Undo");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
