#pragma once

#include "band_challenge/blocks/conditions.h"
#include "engine/render/particles.h"
#include "ui/views/localization.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/commendable_text.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/tutorial_hands.h"

namespace Vadirivu::RubberChallenge {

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

  void PopupExplodeItText();
  /// Out of the way of an offer, and back.
  void MoveRubberCounterUp();
  void MoveRubberCounterDown();
  /// Over the thing, or beside it when a board takes the room.
  void PlaceRubberCounter(bool isOnBoard);

  FIELDS_OF(ScreenView, Title, RubberCounter, Announcers, ItemAnnouncers, Commendable, Whoop, CloseButton,
            HammersBonus, HammersText, explodeItText, defaultPositionPoint, alternativePositionPoint,
            boardPositionPoint)

 private:
  void MoveRubberCounter(Engine::Rectangle& to);

  Ref<Engine::Label> explodeItText;
  Ref<Engine::Rectangle> defaultPositionPoint, alternativePositionPoint, boardPositionPoint;
  bool _isOnBoard = false;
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

  FIELDS(movingObjectRoot, picture, sprites, colors, movingObjectTrail, bounceFeedback, fromLeftStartPoint,
         fromRightStartPoint, fromMiddlePoint, toMiddlePoint, toLeftFinishPoint, toRightFinishPoint,
         bouncingObject)

 private:
  Ref<Engine::Rectangle> movingObjectRoot;
  Engine::OptionalRef<Engine::Image> picture;
  std::vector<Engine::Sprite> sprites;  // one for each colour
  std::vector<Color> colors;            // of what flies off it
  Engine::OptionalRef<Engine::ParticleSystem> movingObjectTrail, bounceFeedback;
  Ref<Engine::Rectangle> fromLeftStartPoint, fromRightStartPoint, fromMiddlePoint, toMiddlePoint,
      toLeftFinishPoint, toRightFinishPoint, bouncingObject;
  RandomList<int> _order{{0, 1, 2, 3}};
  Engine::OwnedTween _flight{Token()}, _bounce{Token()};
};

/// Out of bands: more for a film or for gems, in one of three layouts.
class RubberChallengeOffer final : public ScreenView {
 public:
  Ref<AdsButton> AdsBtn_AVersion, AdsBtn_BVersion, AdsBtn_CVersion;
  Ref<BuyButtonView> BuyBtn_BVersion, BuyBtn_CVersion;
  Ref<SceneObject> C;
  Ref<ButtonView> SkipBtn;
  Ref<View> Popup;
  Ref<ConditionsView> PopupGoal;
  Ref<RubberChallenge::WatchAdAnimator> WatchAdAnimator;
  /// What the player is out of: turns, or bands.
  void Offer(bool areTurns);

  FIELDS_OF(ScreenView, AdsBtn_AVersion, AdsBtn_BVersion, AdsBtn_CVersion, BuyBtn_BVersion, BuyBtn_CVersion,
            C, SkipBtn, Popup, PopupGoal, WatchAdAnimator, title, goods, band, turn)

 private:
  Ref<Sprocklet::LocalizatorText::LocalizationComponent> title;
  std::vector<Ref<Engine::Image>> goods;  // on the buttons
  Engine::Sprite band, turn;
};

/// Two arrows that nudge towards each other.
class SelectArrows final : public View {
 public:
  ButtonView& Left() const { return *leftArrow; }
  ButtonView& Right() const { return *rightArrow; }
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
  FIELDS_OF(ScreenView, AdsBtn, GetBtn, InactiveBtn, Arrows, ItemComplete)
};

}  // namespace Vadirivu::RubberChallenge
