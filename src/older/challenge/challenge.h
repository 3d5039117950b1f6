#pragma once

#include "band_challenge/screens/screens.h"
#include "band_challenge/stage/gameplay.h"
#include "band_challenge/visit/offer.h"
#include "older/challenge/progress.h"
#include "older/crowd/crowd.h"
#include "older/data/items.h"

namespace Vadirivu::Older {

/// After a won level the player bursts a thing with the bands that he carries, on today's table. It stays as long as the game.
class Challenge final : public Engine::Component, RubberChallenge::Visit::OfferBase {
 public:
  static constexpr bool isNeeded = false;
  enum class Outcome { Burst, Later };

  void Init(std::vector<int> bandsOfLevels, int again);
  /// After big and long levels the player sweeps for his bands, if there is no crowd.
  void BeginLevel(int number, bool isWide);
  ChallengeProgress& Progress() { return *_progress; }
  const ItemCatalogue& Catalogue() const { return *catalogue; }
  RubberChallenge::Item& CreateItem(int index, SceneObject& parent) const;

  // While a level is played, his bands lie below the board.

  RubberChallenge::Stack& ShowDish(int collected);
  void HideDish();

  /// The win is saved; now it is shown.
  Signal<> HasBurst;

  /// Before a level: a crowd takes its place below the board, if there is to be one, and the player sees all of it.
  void Gather(const Engine::Bounds& board, int level, bool isInRow);
  /// Ends when the camera is at the board.
  Task<> Invite(CancellationToken token);

  /// Until the thing bursts, or the player has enough.
  Task<Outcome> Play(int level, bool isImmediate, CancellationToken token);

  FIELDS(stage, crowdStage, crowd, items, catalogue, screen, offer, scroll, outOfTurn, head, sparks, glitter)

 private:
  using Stage = RubberChallenge::Gameplay;
  RubberChallenge::Item& Thing() const { return _stage->GetItem(); }
  void Enter();
  Task<> PresentDish(CancellationToken token);
  void Exit();
  Task<> Choose(CancellationToken token);
  void LineUp(RubberChallenge::ItemSelector& selector);
  Task<> ShowThing(int level, bool isNew, CancellationToken token);
  Task<> Stretch(CancellationToken token);
  Terms NextTerms() override {
    return {_progress->OfferedBands(), 0, ChallengeProgress::price, _progress->OfferedGems()};
  }
  void GiveGoods() override { _progress->TakeOffer(); }
  void GiveGems() override;
  Task<> Crush(CancellationToken token);

  Ref<Stage> stage, crowdStage;
  Ref<Crowd> crowd;
  std::vector<Template<RubberChallenge::Item>> items;
  Ref<RubberChallenge::RubberChallengeMain> screen;
  Ref<RubberChallenge::RubberChallengeOffer> offer;
  Ref<RubberChallenge::RubberChallengeScroll> scroll;
  Ref<ButtonView> outOfTurn;
  Ref<View> head;                       // over the row of things
  Ref<Engine::ParticleSystem> sparks;   // round the dish that jumps
  Ref<Engine::ParticleSystem> glitter;  // where a thing comes
  Asset<ItemCatalogue> catalogue;

  std::unique_ptr<ChallengeProgress> _progress;
  Ref<Stage> _stage;                    // that of this visit
  Ref<Crowd> _crowd;                    // none on the plain one
  Ref<RubberChallenge::Item> _waiting;  // in the hands of the crowd, until it is its turn
  bool _sweeps = false;
};

}  // namespace Vadirivu::Older
