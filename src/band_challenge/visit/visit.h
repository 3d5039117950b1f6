#pragma once

#include "band_challenge/game/game.h"
#include "band_challenge/stage/input.h"
#include "band_challenge/visit/offer.h"
#include "services/publisher/omb_kit_wrapper.h"

// The player comes to the thing that he is about to burst. Three kinds of visits share one frame: a thing is
// chosen, if there is none, and shown; then pass follows pass, with an offer in between, until it bursts or
// the player has enough. All that a pass starts ends with it, on every way out.

namespace Vadirivu::RubberChallenge::Visit {

/// How a pass has ended.
enum class Outcome { Ready, Out, Again, Closed };

class VisitBase : public Loop, OfferBase {
 protected:
  // The parts in which the kinds of visits differ.

  virtual bool IsShown(int level) const;
  /// What is damaged may be missing: then the next level comes at once.
  virtual bool IsPlayable() const { return !Progress().items.empty() && Rubber::Source(); }
  /// Ends when the whole thing can be seen.
  virtual Task<> Come(CancellationToken token) = 0;
  /// Once a visit, when the thing is there.
  virtual void Begin() {}
  virtual void End() {}
  virtual Task<Outcome> PlayPass(CancellationToken pass) = 0;
  /// What flies has landed, and nothing covers the thing.
  virtual Task<> BeforeCrush(CancellationToken) { co_return; }
  virtual Task<> BeforeOffer(CancellationToken) { co_return; }
  virtual void AfterOffer(bool /*isAccepted*/) {}
  /// What is bought besides bands, where turns run out.
  virtual int OfferedTurns() const { return 0; }
  /// How many bands the player still has, while he plays.
  virtual bool ShowsCarried() const { return true; }
  virtual UniversalCounter& CarriedCounter() const { return *Counters().RubbersCounter; }
  virtual bool ShowsCount() const { return true; }
  virtual bool HasBoard() const { return false; }
  /// The thing takes what the goal of the linear board adds up to.
  virtual bool AsksForGoal() const { return false; }
  virtual bool HopsWhenIdle() const { return true; }
  /// Says what is to be done there.
  virtual Task<> ShowItem(CancellationToken token);
  /// Keeps what has changed on the stage.
  virtual void Refresh() = 0;

  /// The thing hops when the player does nothing: for `first` seconds, then every `next`.
  Task<> HintWhenIdle(float first, float next, CancellationToken pass);
  /// When he last did something.
  double IdleSince() const { return _idleSince; }
  void ResetIdle() { _idleSince = Engine::FrameLoop::Get().Now(); }

  OfferKind offer = OfferKind::GemsForAd;
  FIELDS(offer)

  static bool CountsOnlyByHand();

  static Info::IProcessor& Progress() { return *Challenge().info; }
  static Gameplay& Stage() { return *Challenge().gameplay; }
  static RubberChallengeMain& Screen() { return *Challenge().screen; }
  static Item& Thing() { return Stage().GetItem(); }

 private:
  Task<> Run(AsyncTokenEXT t) override;
  Task<Outcome> PlayPasses(CancellationToken token);
  Task<> SelectItem(CancellationToken token);
  static Task<> FillRow(std::size_t count, CancellationToken token);
  Task<> ShowPrices(int needed, CancellationToken token);
  void LoadItem();
  int HammersFor(int item) const;
  Task<> Crush(CancellationToken token);
  Task<> ShowHammers(int hammers, CancellationToken token);

  Task<bool> Offer(CancellationToken token);
  Terms NextTerms() override;
  void GiveGoods() override;
  void GiveGems() override;
  void TrackOffer(const char* event) override;
  Task<> DrawEye(CancellationToken token);

  // Beside the visit
  Task<> ShowTitle(CancellationToken token);
  Task<> CountRubbers(CancellationToken token);
  Task<> CountCarried(CancellationToken token);
  bool IsCarriedShown() const;
  void Praise();
  void TrackRubbers(CancellationToken visit);
  Task<bool> WaitForClose(CancellationToken pass);

  bool _isRequested = false;  // not by a level that was won
  static constexpr int music = 3, musicOutside = 0;
  double _idleSince = 0;
  int _offeredGems = 0;

 protected:
  int _offeredRubbers = 0;
};

/// For messages to the publisher: as steps of a tutorial only on the first two levels.
void Track(const char* event);
void TrackStep(const char* event, int fromLevel = 0);

}  // namespace Vadirivu::RubberChallenge::Visit
