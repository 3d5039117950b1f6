#pragma once

#include "band_challenge/screens/screens.h"

namespace Vadirivu::RubberChallenge::Visit {

/// What an offer consists of.
NAMED_ENUM(OfferKind,         //
           RubbersForAd,      // layout A
           RubbersForEither,  // B: for gems, or for a film when there are too few
           GemsForAd,         // C: gems for a film, bands for gems
           GemsForAdWithGoal  // the same, and what the board still asks for
)

/// The player is out of bands, or out of turns, and may get more. Whoever makes the offer says how much, and books it.
class OfferBase {
 protected:
  ~OfferBase() = default;

  struct Terms {
    int bands = 0, turns = 0, price = 0;  // both together cost so many gems
    int gems = 0;                         // for a film
  };
  /// Each further offer may hold more.
  virtual Terms NextTerms() = 0;
  // Both save, together with what was paid.
  virtual void GiveGoods() = 0;
  virtual void GiveGems() = 0;
  virtual void TrackOffer(const char* /*event*/) {}

  struct Look {
    OfferKind kind{};
    std::string film;
    float later = 1;  // seconds until he can do without
    bool isOnBoard = false;
    bool leadsToFilm = false;  // who taps on what he can't pay is shown the film
  };
  /// Until he has more (true), or does without.
  Task<bool> PlayOffer(Look look, Ref<RubberChallengeOffer> shown, Ref<RubberChallengeMain> screen,
                       CancellationToken token);
};

}  // namespace Vadirivu::RubberChallenge::Visit
