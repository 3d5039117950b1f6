#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"

// What happens to the pins while a level is played.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// A pin that holds nothing any more disappears.
class PinHide final : public Loop {
  Task<> Run(AsyncTokenEXT t) override {
    _hidden.clear();
    for (auto& pin : Board().pins)
      for (auto& connector : pin->Connectors())
        connector->StateChanged.Subscribe(t, [this, t, pin](auto, int band) { OnChanged(pin, band, t); });
    co_await WaitUntil([] { return LevelExtensions::AllRubbersCollected(Board()); }, t);
  }

  void OnChanged(const Ref<Pin::IProcessor>& pin, int band, const CancellationToken& token) {
    // Doesn't rely on the states of its connectors: a lock that opens changes them before it has gone.
    bool holdsAny =
        std::ranges::any_of(pin->Connectors(), [](auto& other) { return other->point->IsActive(); });
    if (!holdsAny && _hidden.insert(pin->GetID()).second) Hide(pin, band, token).Forget();
  }

  Task<> Hide(Ref<Pin::IProcessor> pin, int band, CancellationToken token) {
    if (leavesLast && !LevelExtensions::HasActiveRubbers(Board())) co_return;
    co_await Delay(hideDelay, token);
    pin->animator->lock->Hide();
    co_await WaitWhilePlaying(*pin->animator->lock, token);
    pin->pathMover->Hide();
    pin->dragPath->Hide();
    co_await AsyncPlay(pin->animator->GetStandard(animatorId), band, token);
    pin->animator->main->HideImmediately();
  }

  ID animatorId;
  float hideDelay = 0.2f;
  bool leavesLast = false;  // once the level is solved, another loop clears the board
  FIELDS(animatorId, hideDelay, leavesLast)

  std::set<int> _hidden;
};
static const NamedComponent<PinHide> pinHide("Puzzle.PinHide");

/// Pins look as the level wants it.
class PinsSkin final : public Loop {
  Task<> Run(AsyncTokenEXT) override {
    for (auto& pin : Board().pins) pin->view->SetSkin(SkinId);
    co_return;
  }
  int SkinId = 0;
  FIELDS(SkinId)
};
static const NamedComponent<PinsSkin> pinsSkin("Puzzle.PinsSkin");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
