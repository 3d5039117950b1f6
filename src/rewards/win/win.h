#pragma once

#include "framework/module.h"
#include "rewards/win/screens.h"
#include "services/publisher/omb_kit_wrapper.h"

// A won level pays its gems, and a film makes more of them. Kinds of this screen differ in what stands in its middle
// and in what the film does; data puts them together:
//
//   "WinOffer": { "Win.Screen": { "settings": {...}, "bar": "Win.PlaceBar", "boost": "Win.Offer" } }
//
// The level's own gems are the player's since its last band has let go (`WonLevel::Pay`). Here they fly to their
// counter; only what the film adds is paid, before it is seen.

namespace Vadirivu::Win {

using Sprocklet::UI::LevelComplete;

struct InData {
  LevelComplete& screen;
};

/// What stands in the middle.
namespace Bar {
class IProcessor : public IModuleProcessor<InData> {
 public:
  /// Shows it as long as the token lasts. What it writes is saved with the payment.
  virtual void Show(int /*level*/, const CancellationToken&) {}
  /// Ends when it stands.
  virtual Task<> Fill() { co_return; }
  /// Then the buttons come while it fills.
  virtual bool FillsBesideButtons() const { return false; }
  /// Another screen follows at once, and reports the end of both.
  virtual bool LeadsOn() const { return false; }
};

struct Way {
  float from = 0, to = 0;
  bool operator==(const Way&) const = default;
};
/// Of the levels that share a place, with the one before the first.
Way FindWay(int level);
}  // namespace Bar

/// What a film does.
namespace Boost {
class IProcessor : public IModuleProcessor<InData> {
 public:
  virtual void Show(const CancellationToken&) {}
  /// With the buttons, and as long as they are there.
  virtual void Offer(const CancellationToken&) {}
  /// It was earned before the game was closed. Nothing else is offered then.
  virtual bool IsEarned() const { return false; }
  /// Ends, when it is time to pay, with all that the level pays. What it writes is saved with that.
  virtual Task<int> Earn(int gems, CancellationToken) { co_return gems; }
  /// It is paid.
  virtual Task<> Reveal(CancellationToken) { co_return; }
  /// Saved with the payment.
  virtual void Decline() {}
};
}  // namespace Boost

/// With the way round it, which comes a little later.
struct Film {
  ToolKit::RewardedKey placement;
  ToolKit::EventKey taken, declined;
  FIELDS(placement, taken, declined)
};
Task<bool> OfferFilm(const Film& film, AdsButton& take, ButtonView& decline, CancellationToken token,
                     bool mayRetry = true);

/// What the player gets for a won level, when it comes to pay.
struct Bill {
  int shown = 0;               // the gems that this screen has added up
  int booked = 0;              // those that the level has paid before
  bool isLevelSeen = false;    // they have flown already, so the player won't miss them here
  bool isBesideLevel = false;  // then this screen pays on top of them
  bool isOwnSum = false;       // it counts in its own gems, not in the level's
  bool isBoosted = false;
};
/// What is still to be paid. Below zero, the level has booked more than the screen has shown.
int Rest(const Bill& bill);

}  // namespace Vadirivu::Win
