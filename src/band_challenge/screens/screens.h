#pragma once

#include "band_challenge/blocks/conditions.h"
#include "band_challenge/item/item.h"
#include "engine/render/particles.h"
#include "services/variants/choice.h"
#include "ui/views/localization.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/commendable_text.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::RubberChallenge {

/// A place on the screen, by the player's variant.
using RemoteRectPoint = ABSplitter<Ref<Engine::Rectangle>>;

/// Over the thing that bands are to burst.
class RubberChallengeMain final : public ScreenView {
 public:
  Ref<View> Title;
  Ref<UniversalCounter> RubberCounter;  // 7/12
  Ref<TextAnnouncer> Announcers;
  std::vector<Ref<ContainerAnnouncerView>> ItemAnnouncers;
  Ref<CommendableText> Commendable;
  Ref<CheerAnnouncerView> Whoop;
  Ref<ButtonView> CloseButton;
  Ref<View> HammersBonus;
  Ref<UITextComponent> HammersText;
  Ref<GemsTransporter> HammersTransporter;

  void PopupExplodeItText();
  /// By chance, and then not again for so many seconds.
  void Praise(float chance, float cooldown);
  /// "7/12" over the thing, until it is full.
  Task<> CountRubbers(Ref<Item> thing, CancellationToken token);
  /// Out of the way of an offer, and back.
  void MoveRubberCounterUp();
  void MoveRubberCounterDown();
  /// Over the thing, or beside it when a board takes the room.
  void PlaceRubberCounter(bool isOnBoard);

  FIELDS_OF(ScreenView, Title, RubberCounter, Announcers, ItemAnnouncers, Commendable, Whoop, CloseButton,
            HammersBonus, HammersText, HammersTransporter, explodeItText, defaultPositionPoint,
            alternativePositionPoint, boardPositionPoint, boardOfferPoint)

 protected:
  void OnInit() override;
  void OnBeforeShow() override { Announcers->ShowImmediatelySafe(); }

 private:
  void MoveRubberCounter(Engine::Rectangle& to);

  Ref<Engine::Label> explodeItText;
  RemoteRectPoint defaultPositionPoint, alternativePositionPoint;
  Ref<Engine::Rectangle> boardPositionPoint, boardOfferPoint;
  bool _isOnBoard = false;
  double _praiseAgainAt = 0;
  Engine::OwnedTween _move{Token()};
};

/// How many blocks of each colour are still asked for.
class ConditionsView final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  struct Counter {
    Ref<SceneObject> root;
    Engine::OptionalRef<Engine::Label> text;
    Engine::OptionalRef<Engine::Image> completeIcon;
    FIELDS(root, text, completeIcon)
    bool isComplete = false;
  };
  void UpdateConditions(const ColorBlocks::Linear::LinearColorBlocksConditions& conditions,
                        bool isAnimated = true);

  FIELDS(counters)

 private:
  void SetValue(Counter& counter, int value, bool isAnimated);
  ListedDictionary<int, Counter> counters;  // by colour, -1 is any
};

/// A band that is thrown over the screen and bounces off the button that the player should notice.
class WatchAdAnimator final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Engine::Tween Play();
  void Stop();
  /// What it hits.
  void Aim(Engine::Rectangle& button) { bouncingObject = button; }

  FIELDS(movingObjectRoot, picture, sprites, colors, movingObjectTrail, bounceFeedback, fromLeftStartPoint,
         fromRightStartPoint, fromMiddlePoint, toMiddlePoint, toLeftFinishPoint, toRightFinishPoint,
         bouncingObject, launchMinPower, launchMaxPower, jumpInMaxPower, jumpOffMaxPower, jumpInMaxDuration,
         jumpOffMaxDuration, bounceOffMaxPower, bounceOffDuration, bounceOffRotationAmplitude)

 private:
  Ref<Engine::Rectangle> movingObjectRoot;
  Engine::OptionalRef<Engine::Image> picture;
  std::vector<Engine::Sprite> sprites;  // one for each colour
  std::vector<Color> colors;            // of what flies off it
  Engine::OptionalRef<Engine::ParticleSystem> movingObjectTrail, bounceFeedback;
  Ref<Engine::Rectangle> fromLeftStartPoint, fromRightStartPoint, fromMiddlePoint, toMiddlePoint,
      toLeftFinishPoint, toRightFinishPoint, bouncingObject;
  float launchMinPower = 0.8f, launchMaxPower = 1.2f;  // a throw's, by which all else grows
  float jumpInMaxPower = 10, jumpOffMaxPower = 10;     // how high it flies
  float jumpInMaxDuration = 0.5f, jumpOffMaxDuration = 0.5f;
  float bounceOffMaxPower = 10, bounceOffDuration = 0.25f;  // how high the button hops
  float bounceOffRotationAmplitude = 10;
  RandomList<int> _order{{0, 1, 2, 3}};
  Engine::OwnedTween _flight{Token()}, _bounce{Token()};
};

/// Out of bands: more for a film or for gems, in one of three layouts.
class RubberChallengeOffer final : public ScreenView {
 public:
  Ref<AdsButton> AdsBtn_AVersion, AdsBtn_BVersion;
  Ref<BuyButtonView> BuyBtn_BVersion;
  Choice<AdsButton> AdsBtn_CVersion;
  Choice<BuyButtonView> BuyBtn_CVersion;
  Ref<SceneObject> C;
  Ref<ButtonView> SkipBtn;
  Ref<View> Popup;
  Ref<ConditionsView> PopupGoal;
  Ref<RubberChallenge::WatchAdAnimator> WatchAdAnimator;
  /// On a board the title makes room for the thing.
  void Offer(bool isOnBoard);

  FIELDS_OF(ScreenView, AdsBtn_AVersion, AdsBtn_BVersion, AdsBtn_CVersion, BuyBtn_BVersion, BuyBtn_CVersion,
            C, SkipBtn, Popup, PopupGoal, WatchAdAnimator, titles, outOfBands, ribbon, ribbonOnBoard)

 protected:
  void OnInit() override {
    AdsBtn_CVersion.Init();
    BuyBtn_CVersion.Init();
  }

 private:
  std::vector<Ref<Sprocklet::LocalizatorText::LocalizationComponent>> titles;
  std::string outOfBands = "no_bands";  // a text
  Ref<SceneObject> ribbon, ribbonOnBoard;
};

/// Two arrows that nudge towards each other.
class SelectArrows final : public View {
 public:
  ButtonView& Left() const { return *leftArrow; }
  ButtonView& Right() const { return *rightArrow; }
  Signal<> OnPrev, OnNext;
  void SetupIdleAnim();
  void StopIdleAnim();
  FIELDS_OF(View, leftArrow, rightArrow)

 protected:
  void OnInit() override;

 private:
  Ref<ButtonView> leftArrow, rightArrow;
  Engine::OwnedTween _idle{Token()};
};

/// Which thing to burst next.
class RubberChallengeScroll final : public ScreenView {
 public:
  Ref<AdsButton> AdsBtn;
  Ref<ButtonView> GetBtn, InactiveBtn;
  Ref<SelectArrows> Arrows;
  Ref<View> ItemComplete;
  Ref<UniversalCounter> Needs, Pays;  // bands, and hammers
  FIELDS_OF(ScreenView, AdsBtn, GetBtn, InactiveBtn, Arrows, ItemComplete, Needs, Pays)
};

}  // namespace Vadirivu::RubberChallenge
