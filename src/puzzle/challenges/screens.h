#pragma once

#include <set>

#include "services/publisher/omb_kit_wrapper.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/cell_list.h"
#include "ui/widgets/counters.h"
#include "ui/widgets/roulette.h"
#include "ui/widgets/small_views.h"

// Screens of the challenges, which count from 0 and are shown from 1:
//
//   auto& screen = UIMain::Get().GetWindow<ChallengeOffer>();
//   screen.ChallengePreview->Setup(id).SetupReward(25);
//   ShowInLoop(screen);
//   int clicked = co_await UIHelper::AsyncWaitForClick(t, *screen.StartAdsBtn, *screen.StartBtn, *screen.SkipBtn);

namespace Vadirivu {

/// Saved as a number.
NAMED_ENUM(ChallengeState, Closed, Unlocked, ToOffer, Offered, Complete)

struct ChallengeInfo {
  int ID = 0;
  ChallengeState State{};
};

/// A line of the list.
class ChallengeItemView : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void UpdateContent(const ChallengeInfo& info);
  Signal<int> OnItemClick;
  FIELDS(button, name, icon, lockState, completeState, challengeNumber, localization)

 protected:
  void OnCreate() override;

 private:
  Ref<ButtonView> button;
  Ref<Engine::Label> name;
  Engine::OptionalRef<Engine::Image> icon;
  Ref<SceneObject> lockState, completeState;
  Ref<UITextComponent> challengeNumber;
  std::string localization = "challenge_card";
  ChallengeInfo _info;
};

class ChallengesScroll : public Engine::Component, public ToolKit::IAsyncClickable {
 public:
  static constexpr bool isNeeded = false;
  ChallengesScroll& SetupData(std::vector<ChallengeInfo> infos);
  /// Where it starts: at the top of the view with 0, in its middle with 0.5, at its end with 1.
  ChallengesScroll& SetupStartItem(int index, float alignment = 1);

  Signal<int> OnClick;  // its id
  int ClickedID() const { return _clickedId; }
  Task<> AsyncWaitForClick(CancellationToken token = {}) override;

  FIELDS(list)

 protected:
  void OnCreate() override;

 private:
  Ref<CellList> list;
  std::vector<ChallengeInfo> _infos;
  std::set<ChallengeItemView*> _known;  // whose clicks it hears
  int _clickedId = 0;
  bool _isClicked = false;
};

/// The list, as a panel over the map.
class ChallengeSelector : public ScreenView {
 public:
  Ref<ChallengesScroll> Scroll;
  Ref<ButtonView> CloseBtn, BGCloseBtn;
  FIELDS_OF(ScreenView, panel, Scroll, CloseBtn, BGCloseBtn)

 protected:
  void OnBeforeShow() override;
  void OnBeforeHide() override;

 private:
  Ref<View> panel;
};

struct ChallengeViewData {
  int Id = 0;
  int UnlockLevel = -1;  // that has to be completed first; -1 when none opens it
  ChallengeState State{};
  bool IsWon = false;
  Engine::Sprite Thing;  // that he has taken apart there, once he has won
};

/// A page of the cards.
class ChallengeCard : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void Setup(const ChallengeViewData& data);
  FIELDS(unlockedView, lockedView, wonView, flag, thing, challengeTitle, localization)

 private:
  Ref<SceneObject> wonView, flag;
  Ref<Engine::Image> thing;
  Ref<SceneObject> unlockedView, lockedView;
  Ref<Engine::Label> challengeTitle;
  std::string localization = "challenge_card";
};

/// Cards in a row, of which one is in view: a swipe goes on to the next. The screen around them shows whether
/// it can be played.
class ChallengeCards : public Engine::Component, public Engine::DragListener {
 public:
  static constexpr bool isNeeded = false;
  /// Begins with the last one that can be played.
  void Setup(const std::vector<ChallengeViewData>& cards);
  /// The one in view; -1 when there are none.
  int SelectedId() const;

  FIELDS(card, row, distance, unlockedFx, unlockedTitle, lockedTitle, unlockConditionsView,
         unlockConditionsText, unlockConditionsPrefix, playButton)

 private:
  bool WantsDrag(const Engine::PointerEvent& event) const override;
  void Drag(const Engine::PointerEvent& event) override;
  void DragEnd(const Engine::PointerEvent& event) override;

  void Select(int index);
  void MoveRow(float x);

  Template<ChallengeCard> card;
  Ref<Engine::Rectangle> row;
  float distance = 810;  // from card to card
  Ref<SceneObject> unlockedFx, unlockedTitle, lockedTitle;
  Ref<View> unlockConditionsView;
  Ref<Engine::Label> unlockConditionsText;
  std::string unlockConditionsPrefix = "challenge_opens";
  Ref<ButtonView> playButton;

  std::vector<ChallengeViewData> _data;
  std::vector<Ref<ChallengeCard>> _cards;  // there may be more than are needed
  int _selected = -1;
  Engine::OwnedTween _move{Token()};
};

class ChallengesSelectorScreen : public ScreenView {
 public:
  Ref<ButtonView> CloseButton;
  Ref<ButtonView> PlayButton;
  Ref<View> UnlockConditionsView;
  Ref<ChallengeCards> Challenges;
  FIELDS_OF(ScreenView, CloseButton, PlayButton, UnlockConditionsView, Challenges)
};

class ChallengePreview : public View {
 public:
  ChallengePreview& Setup(int id);
  ChallengePreview& SetupReward(int value);
  FIELDS_OF(View, icon, nameSign, rewardSign, localization)

 private:
  Engine::OptionalRef<Engine::Image> icon;
  Ref<Engine::Label> nameSign, rewardSign;
  std::string localization = "challenge_card";
};

class ChallengeOffer : public ScreenView {
 public:
  Ref<AdsButton> StartAdsBtn;
  Ref<ButtonView> StartBtn, SkipBtn;
  Ref<Vadirivu::ChallengePreview> ChallengePreview;
  Ref<Vadirivu::Rays> Rays;
  FIELDS_OF(ScreenView, StartAdsBtn, StartBtn, SkipBtn, ChallengePreview, Rays)

 protected:
  void OnAfterHide() override;
};
using ChallengeOfferSplitter = ScreenSplitter<ChallengeOffer>;

class ChallengeComplete : public ScreenView {
 public:
  void SetChallenge(int number);
  Ref<Vadirivu::Roulette> Roulette;
  Ref<UniversalCounter> RewardGemCounter;
  Ref<AdsButton> RewardedButton;
  Ref<ButtonView> MultButton, SkipButton;
  Ref<Vadirivu::GemsTransporter> GemsTransporter;
  FIELDS_OF(ScreenView, Roulette, challengeCounter, localization, RewardGemCounter, RewardedButton,
            MultButton, SkipButton, GemsTransporter)

 protected:
  void OnInit() override;

 private:
  Ref<Engine::Label> challengeCounter;
  std::string localization = "challenge_done";  // "Challenge ^ done!"
};
using ChallengeCompleteSplitter = ScreenSplitter<ChallengeComplete>;

}  // namespace Vadirivu
