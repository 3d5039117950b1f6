/*
 * Declares the challenge list with its rows, the preview of a single challenge, and the screens
 * for offering and completing one. ChallengesScroll owns the data and hands each row a copy of its
 * entry, while clicks come back as ids through signals. Code that runs a screen works directly
 * with its public references, and the screen's OnInit prepares those widgets for use.
 */
#pragma once

#include <set>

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
//   int clicked = co_await UIHelper::AsyncWaitForClick(t, *screen.StartAdsBtn, *screen.StartBtn,
//   *screen.SkipBtn);

namespace Vadirivu {

/// Saved as a number.
enum class ChallengeState { Closed, Unlocked, ToOffer, Offered, Complete };
// Keep the order of the enum: the states are saved as numbers, so one inserted in the middle would
// shift the meaning of those after it.
VALUES(ChallengeState, Closed, Unlocked, ToOffer, Offered, Complete)

struct ChallengeInfo {
  // Counts from 0; id 4 is shown as 5.
  int ID = 0;
  ChallengeState State{};
};

/// A line of the list.
class ChallengeItemView : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  void UpdateContent(const ChallengeInfo& info);
  // Carries the id of the challenge, not the row in the list.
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
  std::string localization = "challenge";
  // The entry shown last. The click handler takes its id from here.
  ChallengeInfo _info;
};

// A list of challenges that can be awaited: AsyncWaitForClick returns after a click, and ClickedID
// then tells which item it was.
class ChallengesScroll : public Engine::Component, public ToolKit::IAsyncClickable {
 public:
  static constexpr bool isNeeded = false;
  // Takes the list by value and keeps it, so the caller's own may go away.
  ChallengesScroll& SetupData(std::vector<ChallengeInfo> infos);
  /// Where it starts: at the top of the view with 0, in its middle with 0.5, at its end with 1.
  ChallengesScroll& SetupStartItem(int index, float alignment = 1);

  Signal<int> OnClick;  // its id
  // Starts as 0, which is also the id of the first challenge, so read it only after a click.
  int ClickedID() const { return _clickedId; }
  Task<> AsyncWaitForClick(CancellationToken token = {}) override;

  FIELDS(list)

 protected:
  void OnCreate() override;

 private:
  Ref<CellList> list;
  std::vector<ChallengeInfo> _infos;
  // Pointers serve only to recognise a view; they are not followed.
  std::set<ChallengeItemView*> _known;  // whose clicks it hears
  int _clickedId = 0;
  // Set by a click and cleared when a new wait begins.
  bool _isClicked = false;
};

class ChallengePreview : public View {
 public:
  ChallengePreview& Setup(int id);
  ChallengePreview& SetupReward(int value);
  FIELDS_OF(View, icon, nameSign, rewardSign, localization)

 private:
  Engine::OptionalRef<Engine::Image> icon;
  Ref<Engine::Label> nameSign, rewardSign;
  std::string localization = "challenge";
};

class ChallengeOffer : public ScreenView {
 public:
  Ref<AdsButton> StartAdsBtn;
  Ref<ButtonView> StartBtn, SkipBtn;
  // The type is qualified because the member of the same name hides it inside this class.
  Ref<Vadirivu::ChallengePreview> ChallengePreview;
  Ref<Vadirivu::Rays> Rays;
  FIELDS_OF(ScreenView, StartAdsBtn, StartBtn, SkipBtn, ChallengePreview, Rays)

 protected:
  void OnInit() override;
  void OnAfterHide() override;
};
using ChallengeOfferSplitter = ScreenSplitter<ChallengeOffer>;

class ChallengeComplete : public ScreenView {
 public:
  // Writes the number as given, so an id needs one added first.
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
