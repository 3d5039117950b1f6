/*
 * Fills and moves the views of challenges: a list, a row of cards, the offer and the completion.
 * Data comes in through the setup methods, and clicks in the list go out as ids; no challenge's
 * state is changed here. In the row, card i stands at distance * i, so moving the row to -distance
 * * i brings that card to the front. `_selected` is an index into `_data`, not an id, and is -1
 * when the row is empty.
 */
#include "puzzle/challenges/screens.h"

namespace Vadirivu {

static const NamedComponent<ChallengeItemView> item("ChallengeItemView");
static const NamedComponent<ChallengesScroll> scroll("ChallengesScroll");
static const NamedComponent<ChallengeSelector> selector("ChallengeSelector");
static const NamedComponent<ChallengeCard> card("ChallengeCard");
static const NamedComponent<ChallengeCards> cards("ChallengeCards");
static const NamedComponent<ChallengesSelectorScreen> cardsScreen("ChallengesSelectorScreen");
static const NamedComponent<ChallengePreview> preview("ChallengePreview");
static const NamedComponent<ChallengeOffer> offer("ChallengeOffer");
static const NamedComponent<ChallengeOfferSplitter> offerSplitter("ChallengeOfferSplitter");
static const NamedComponent<ChallengeComplete> complete("ChallengeComplete");
static const NamedComponent<ChallengeCompleteSplitter> completeSplitter("ChallengeCompleteSplitter");

/// "Challenge 1" is the one with id 0.
static std::string NameOf(const std::string& localization, int id) {
  return OmbKitWrapper::GetLocalizedString(localization, id + 1);
}

void ChallengeItemView::OnCreate() {
  button->Init();
  button->ShowImmediately();
  // Reads the id at the time of the click, so one subscription is enough for a cell that is later
  // filled with another challenge.
  button->OnClickEvent.Subscribe(Token(), [this] { OnItemClick.Raise(_info.ID); });
}

void ChallengeItemView::UpdateContent(const ChallengeInfo& info) {
  _info = info;
  name->text = NameOf(localization, info.ID);
  challengeNumber->SetRawNumber(info.ID + 1);
  lockState->SetActive(info.State == ChallengeState::Closed);
  completeState->SetActive(info.State == ChallengeState::Complete);
  button->SetInteractable(info.State != ChallengeState::Closed);
}

void ChallengesScroll::OnCreate() {
  list->Fill = [this](SceneObject& cell, int index) {
    auto& item = cell.Get<ChallengeItemView>();
    item.UpdateContent(_infos[static_cast<std::size_t>(index)]);
    // A cell can be filled many times. Subscribing again each time would raise OnClick several
    // times for one click.
    if (!_known.insert(&item).second) return;
    item.OnItemClick.Subscribe(Token(), [this](int id) {
      _isClicked = true;
      _clickedId = id;
      OnClick.Raise(id);
    });
  };
}

ChallengesScroll& ChallengesScroll::SetupData(std::vector<ChallengeInfo> infos) {
  // Has to be in place before SetCount, because Fill reads it by index.
  _infos = std::move(infos);
  list->SetCount(static_cast<int>(_infos.size()));
  return *this;
}
ChallengesScroll& ChallengesScroll::SetupStartItem(int index, float alignment) {
  list->JumpTo(index, alignment);
  return *this;
}

Task<> ChallengesScroll::AsyncWaitForClick(CancellationToken token) {
  // Forgets earlier clicks: only one made after this call ends the wait.
  _isClicked = false;
  co_await WaitUntil([this] { return _isClicked; }, token);
}

void ChallengeSelector::OnBeforeShow() {
  ScreenView::OnBeforeShow();
  BGCloseBtn->ShowImmediately();
  CloseBtn->ShowImmediately();
  panel->Show();
}
void ChallengeSelector::OnBeforeHide() {
  ScreenView::OnBeforeHide();
  HideAll(*panel, *CloseBtn, *BGCloseBtn);
}

void ChallengeCard::Setup(const ChallengeViewData& data) {
  challengeTitle->text = NameOf(localization, data.Id);
  unlockedView->SetActive(data.State != ChallengeState::Closed);
  lockedView->SetActive(data.State == ChallengeState::Closed);
  wonView->SetActive(data.IsWon);
  // Stands in for the picture when there is none.
  flag->SetActive(!data.Thing);
  thing->Object().SetActive(static_cast<bool>(data.Thing));
  thing->sprite = data.Thing;
}

void ChallengeCards::Setup(const std::vector<ChallengeViewData>& data) {
  // Cards are cloned when there are too few and kept when there are too many: after 5 challenges,
  // a call with 3 switches the last two off.
  _data = data;
  while (_cards.size() < data.size()) _cards.push_back(card.Clone(row->Object()));
  int first = 0;
  for (std::size_t i = 0; i < _cards.size(); ++i) {
    auto& card = *_cards[i];
    card.Object().SetActive(i < data.size());
    if (i >= data.size()) continue;
    card.Object().Get<Engine::Rectangle>().SetAnchoredPosition({distance * static_cast<float>(i), 0});
    card.Setup(data[i]);
    // Overwritten on each pass, so the last challenge that isn't closed wins: with complete,
    // offered, closed it ends as 1. If all are closed it stays 0.
    if (data[i].State != ChallengeState::Closed) first = static_cast<int>(i);
  }
  Select(data.empty() ? -1 : first);
  MoveRow(-distance * static_cast<float>(first));
}

int ChallengeCards::SelectedId() const {
  return _selected < 0 ? -1 : _data[static_cast<std::size_t>(_selected)].Id;
}

void ChallengeCards::Select(int index) {
  _selected = index;
  auto data = index < 0 ? ChallengeViewData() : _data[static_cast<std::size_t>(index)];
  bool isUnlocked = data.State != ChallengeState::Closed;
  unlockedFx->SetActive(isUnlocked);
  unlockedTitle->SetActive(isUnlocked);
  lockedTitle->SetActive(!isUnlocked);
  unlockConditionsText->text = OmbKitWrapper::GetLocalizedString(unlockConditionsPrefix, data.UnlockLevel);
  // A negative level means there is no condition to show, even if the challenge is locked.
  !isUnlocked&& data.UnlockLevel >= 0 ? unlockConditionsView->Show() : unlockConditionsView->Hide();
  isUnlocked ? playButton->Show() : playButton->Hide();
}

void ChallengeCards::MoveRow(float x) {
  // A running glide would go on setting x and pull the row away from the finger.
  _move.Kill();
  row->SetAnchoredPosition({x, row->AnchoredPosition().y});
}

bool ChallengeCards::WantsDrag(const Engine::PointerEvent& event) const {
  // Takes mainly sideways movement and leaves the rest. An empty row refuses too: DragEnd's clamp
  // needs at least one card.
  auto moved = glm::abs(event.position - event.start);
  return moved.x > moved.y && _selected >= 0;
}
void ChallengeCards::Drag(const Engine::PointerEvent& event) {
  Vector2 before, now;
  auto& canvas = Engine::Canvas::Of(Object());
  auto& outer = *row->Outer();
  // Both points are converted to the space of the row's parent, in which its position is counted.
  // If either can't be, this step of the drag is dropped.
  if (!canvas.ToLocal(outer, event.position - event.moved, before) ||
      !canvas.ToLocal(outer, event.position, now))
    return;
  MoveRow(row->AnchoredPosition().x + now.x - before.x);
}
void ChallengeCards::DragEnd(const Engine::PointerEvent&) {
  constexpr float enough = 0.15f;  // of the way to the next one
  // The distance dragged, in cards: with a distance of 400, card 1 selected and the row at -480,
  // it is 480 / 400 - 1 = 0.2, enough for the next card. At -440 it is 0.1 and the row returns.
  // Even 2.3 moves on by one card only.
  float from = row->AnchoredPosition().x, gone = -from / distance - static_cast<float>(_selected);
  int steps = std::abs(gone) < enough ? 0 : gone > 0 ? 1 : -1;
  int next = std::clamp(_selected + steps, 0, static_cast<int>(_data.size()) - 1);
  if (next != _selected) Select(next);
  // Runs also when the selection stays, to bring the row back into place. Kept in `_move` so that
  // MoveRow can stop it.
  _move = Engine::TweenFrom(from, -distance * static_cast<float>(next), 0.25f, [this](float x) {
            row->SetAnchoredPosition({x, row->AnchoredPosition().y});
          }).SetEase(Engine::Ease::OutCubic);
}

ChallengePreview& ChallengePreview::Setup(int id) {
  nameSign->text = NameOf(localization, id);
  return *this;
}
ChallengePreview& ChallengePreview::SetupReward(int value) {
  rewardSign->text = std::to_string(value);
  return *this;
}

void ChallengeOffer::OnAfterHide() {
  ScreenView::OnAfterHide();
  ChallengePreview->GetScaleRoot().SetLocalScale(0);
}

void ChallengeComplete::OnInit() {
  RewardGemCounter->SetupMin(0).SetupMax(-1).SetupPrefix("+", false).SetupShowMax(false);
  // GiveReward starts the flight of the gems as its last act and doesn't wait for it, so the
  // transporter is needed beyond the screen.
  GemsTransporter->OutlastScreen();
}

// Expects the number as shown, from 1 on; unlike NameOf it adds nothing to it.
void ChallengeComplete::SetChallenge(int number) {
  challengeCounter->text = OmbKitWrapper::GetLocalizedString(localization, number);
}

}  // namespace Vadirivu
