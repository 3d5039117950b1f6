#pragma once

#include "band_challenge/game/backdrop.h"
#include "band_challenge/game/info.h"
#include "band_challenge/screens/screens.h"
#include "band_challenge/stage/gameplay.h"
#include "services/variants/choice.h"
#include "shell/mode.h"

namespace Vadirivu::RubberChallenge {

namespace Game {

/// The band challenge as its loops and others see it.
class IProcessor : public Sprocklet::Mode::IProcessor {
 public:
  Ref<Info::IProcessor> info;
  Ref<Gameplay> gameplay;
  // For all visits.
  Ref<RubberChallengeMain> screen;
  Choice<RubberChallengeOffer> offerScreen;
  Choice<RubberChallengeScroll> scrollScreen;
  Ref<TutorialHands> hands;
  Choice<Backdrop::IProcessor> backdrop;
  Ref<IAsyncLoop> clearBoard;  // of the level that was played here

  /// A new copy of a thing, by its place in the list of those that there are. Its owner destroys it.
  virtual Item& CreateItem(int /*index*/) { return None<Item>(); }
  /// Makes one of the things once, as the first time takes longer than a frame: while a cover hides that.
  virtual void ReadItem() {}

  /// Prepares the stage for a visit, and clears it again. That also ends what is left of an earlier visit.
  virtual void Load() {}
  virtual void Unload() {}
  /// What has been played is seen a little longer, so that the next scene can appear out of it.
  virtual void UnloadLater() {}
};

}  // namespace Game

inline Game::IProcessor& Challenge() {
  return SharedData::DI().Resolve<Game::IProcessor>();
}

}  // namespace Vadirivu::RubberChallenge
