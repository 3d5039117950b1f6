/*
 * Fills the list of challenges and sets up the screens that offer and complete one. A click
 * travels from the button of a ChallengeItemView through its OnItemClick to ChallengesScroll,
 * which notes the id and raises its own OnClick. Ids count from 0 all along that path, and one is
 * added only where a number is written for the player.
 */
#include "ui/screens/challenge_screens.h"

#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu {

static const NamedComponent<ChallengeItemView> item("ChallengeItemView");
static const NamedComponent<ChallengesScroll> scroll("ChallengesScroll");
static const NamedComponent<ChallengePreview> preview("ChallengePreview");
static const NamedComponent<ChallengeOffer> offer("ChallengeOffer");
static const NamedComponent<ChallengeOfferSplitter> offerSplitter("ChallengeOfferSplitter");
static const NamedComponent<ChallengeComplete> complete("ChallengeComplete");
static const NamedComponent<ChallengeCompleteSplitter> completeSplitter("ChallengeCompleteSplitter");

/// "Challenge 1" is the one with id 0.
static std::string NameOf(const std::string& localization, int id) {
  return fmt::format("{} {}", OmbKitWrapper::GetLocalizedString(localization), id + 1);
}

void ChallengeItemView::OnCreate() {
  button->Init();
  button->ShowImmediately();
  // Subscribed once, on creation; the id is read at the click, so an item refilled with another
  // challenge raises the new one.
  button->OnClickEvent.Subscribe(Token(), [this] { OnItemClick.Raise(_info.ID); });
}

void ChallengeItemView::UpdateContent(const ChallengeInfo& info) {
  _info = info;
  name->text = NameOf(localization, info.ID);
  challengeNumber->SetRawNumber(info.ID + 1);
  lockState->SetActive(info.State == ChallengeState::Closed);
  completeState->SetActive(info.State == ChallengeState::Complete);
  // Only a closed challenge refuses clicks; a complete one still takes them.
  button->SetInteractable(info.State != ChallengeState::Closed);
}

void ChallengesScroll::OnCreate() {
  list->Fill = [this](SceneObject& cell, int index) {
    auto& item = cell.Get<ChallengeItemView>();
    item.UpdateContent(_infos[static_cast<std::size_t>(index)]);
    // A cell can be filled more than once, but is subscribed to only the first time. Otherwise one
    // click would raise OnClick several times.
    if (!_known.insert(&item).second) return;
    item.OnItemClick.Subscribe(Token(), [this](int id) {
      _isClicked = true;
      _clickedId = id;
      OnClick.Raise(id);
    });
  };
}

ChallengesScroll& ChallengesScroll::SetupData(std::vector<ChallengeInfo> infos) {
  // Replaced before the count is set, since Fill looks up its rows in here by index.
  _infos = std::move(infos);
  list->SetCount(static_cast<int>(_infos.size()));
  return *this;
}
ChallengesScroll& ChallengesScroll::SetupStartItem(int index, float alignment) {
  list->JumpTo(index, alignment);
  return *this;
}

Task<> ChallengesScroll::AsyncWaitForClick(CancellationToken token) {
  // Forgets earlier clicks, so that only one made from now on ends the wait.
  _isClicked = false;
  co_await WaitUntil([this] { return _isClicked; }, token);
}

ChallengePreview& ChallengePreview::Setup(int id) {
  nameSign->text = NameOf(localization, id);
  return *this;
}
ChallengePreview& ChallengePreview::SetupReward(int value) {
  rewardSign->text = std::to_string(value);
  return *this;
}

void ChallengeOffer::OnInit() {
  ScreenView::OnInit();
  StartAdsBtn->Init();
  StartBtn->Init();
  SkipBtn->Init();
  ChallengePreview->Init();
  Rays->Init();
}
void ChallengeOffer::OnAfterHide() {
  ScreenView::OnAfterHide();
  // Leaves the preview at zero size, so it stays unseen on the next show until something scales it
  // up.
  ChallengePreview->GetScaleRoot().SetLocalScale(0);
}

void ChallengeComplete::OnInit() {
  ScreenView::OnInit();
  Roulette->Init();
  RewardGemCounter->Init();
  RewardGemCounter->SetupMin(0).SetupMax(-1).SetupPrefix("+", true).SetupShowMax(false);
  GemsTransporter->Init();
  RewardedButton->Init();
  MultButton->Init();
  SkipButton->Init();
}

void ChallengeComplete::SetChallenge(int number) {
  auto text = OmbKitWrapper::GetLocalizedString(localization);
  // The search goes on from the digits just written. They hold no '^', so the loop ends once the
  // last mark is replaced; with 12, "^ of ^" becomes "12 of 12".
  for (auto at = text.find('^'); at != std::string::npos; at = text.find('^', at))
    text.replace(at, 1, std::to_string(number));
  challengeCounter->text = text;
}

}  // namespace Vadirivu
