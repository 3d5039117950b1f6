/*
 * Runs the room's chests, its row of keys and the rule for what a chest holds. A tap reaches
 * ChestsRewardsView::Open, which draws a reward, lets the chest show it, raises OnReward and then
 * takes a key from the row. The reward depends on how many chests were opened before, not on which
 * one is tapped. SetupBestReward, SetupAttempts and SetupGemRewards must supply the data before
 * the first tap. When keys or chests run out, a signal tells the owner, who keeps the purse and
 * the saved state.
 */
#include "rewards/chest_room.h"

#include <ranges>

#include "services/progress/skins.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Tornquil::UIRefactor::ChestsRoomScreen {

static const NamedComponent<ChestRewardView> chest("ChestRoomChest");
static const NamedComponent<ChestRoomKeys> keyRow("ChestRoomKeys");
static const NamedComponent<ChestsRewardsView> grid("ChestRoomChests");
static const NamedComponent<ChestsRoom> room("ChestRoom");
static const NamedComponent<VodavaVozazu::UI::ChestRoomSplitter> splitter("ChestRoomSplitter");

void ChestRewardView::OnInit() {
  preview->Init();
}

void ChestRewardView::ResetView() {
  _opened = false;
  gemsReward->Object().SetActive(false);
  skinReward->Object().SetActive(false);
  SetInteractable(true);
  onClickAnimator->AnimateOutImmediately();
}

void ChestRewardView::Open(ToolKit::SequenceAnimator& reward, bool isImmediate) {
  _opened = true;
  SetInteractable(false);
  // Set before the object becomes active, because activation is what may start the animation.
  reward.playsOnEnable = !isImmediate;
  reward.Object().SetActive(true);
  // A chest restored from a saved room stops here, without particles, sound or vibration.
  if (isImmediate) return;
  varnsAnimation->Play();
  Sound::PlaySound(SoundType::ChestOpen);
  Haptics::Play(HapticType::Success);
}
void ChestRewardView::SetupGemReward(int count, bool isImmediate) {
  gemsCount->text = std::to_string(count);
  skinReward->Object().SetActive(false);
  Open(*gemsReward, isImmediate);
}
void ChestRewardView::SetupSkinReward(CollectionType collection, int skinId, bool isImmediate) {
  if (skinIcon) skinIcon->sprite = Shop::SkinCollections::Of(collection).Find(skinId).icon;
  preview->SetCollection(collection);
  preview->collection->Set(skinId);
  gemsReward->Object().SetActive(false);
  Open(*skinReward, isImmediate);
}

void ChestRewardView::BounceAnimation() {
  auto& root = GetScaleRoot();
  // An earlier bounce may have been cut short, so the scale starts from 1 again. The whole bounce
  // lasts 0.8 seconds: 0.1 down, 0.1 at rest and 0.6 back.
  root.SetLocalScale(1);
  _bounce = Engine::Sequence::New()
                .Append(Engine::ScaleTo(root, 0.9f, 0.1f))
                .AppendInterval(0.1f)
                .Append(Engine::ScaleTo(root, 1, 0.6f).SetEase(Engine::Ease::OutElastic, 0.5f));
}

void ChestRewardView::OnPointerDown() {
  if (_opened) return;
  onClickAnimator->AnimateIn();
  if (IsInteractable() && IsInteractableInternal) pointerTween = Animate(downMotion);
}
void ChestRewardView::OnPointerUp() {
  // This runs for an opened chest too, so the colour of the press fades even if the chest opened
  // meanwhile. The motion below is skipped then, as Open makes the chest not interactable.
  onClickAnimator->AnimateOut();
  if (IsInteractable() && IsInteractableInternal) pointerTween = Animate(upMotion);
}

void ChestRoomKeys::SetupStartKeys(int count) {
  for (int i = 0; auto& key : keys) {
    key->Reset();
    // The first keys are lit one after another: the third waits 0.3 seconds. The assignment inside
    // the condition also clears the flag of the rest.
    if ((key->IsActive = i < count)) key->Show(0.5f).SetDelay(static_cast<float>(i + 1) * 0.1f);
    ++i;
  }
  _availableKeys = count;
}
bool ChestRoomKeys::GetKey() {
  if (_availableKeys < 1) return false;
  --_availableKeys;
  // Keys go from the end of the row: of three lit keys the third is hidden first. The exchange
  // clears the flag and tells whether the key was lit.
  for (auto& key : keys | std::views::reverse) {
    if (!std::exchange(key->IsActive, false)) continue;
    key->Hide();
    break;
  }
  return true;
}

void ChestsRewardsView::OnInit() {
  for (auto& view : RewardViews)
    view->OnClickEvent.Subscribe(Token(), [this, &chest = *view] { Open(chest); });
}

void ChestsRewardsView::SetupBestReward(const RubberChestRewardState& reward) {
  _best = reward;
  BestRewardPreview->SetupReward(reward);
}
void ChestsRewardsView::SetupAttempts(int passed, int forBest, bool isBestDropped) {
  _passedAttempts = passed;
  _attemptsForBest = forBest;
  SetBestDropped(isBestDropped);
}
void ChestsRewardsView::SetBestDropped(bool isDropped) {
  _isBestDropped = isDropped;
  hidden->SetActive(!isDropped);
  found->SetActive(isDropped);
}

RubberChestRewardState ChestsRewardsView::TakeReward() {
  // The count covers chests opened before this one: with _attemptsForBest at 4, the fifth chest
  // holds the best reward. The flag keeps it from coming twice.
  if (_passedAttempts >= _attemptsForBest && !_isBestDropped) {
    SetBestDropped(true);
    return _best;
  }
  // An empty list of amounts gives a reward of 0 gems.
  return {RubberChestRewardType::Gems, _gemRewards.empty() ? 0 : Random::Get().Pick(_gemRewards)};
}

// A tap without keys opens nothing but raises OnRunOutOfKeys again, so listeners must bear
// repeated calls. If the last key opens the last chest, OnAllOpened is raised instead.
void ChestsRewardsView::Open(ChestRewardView& chest) {
  if (keys->IsKeysAvailable()) {
    auto reward = TakeReward();
    reward.Type == RubberChestRewardType::RubberSkin ? chest.SetupSkinReward(reward.Collection, reward.SkinID)
                                                     : chest.SetupGemReward(reward.Gems);
    // Listeners run while the key and the attempt are not yet counted here, but IsBestDropped
    // already tells of this chest.
    OnReward.Raise(chest, reward);
    keys->GetKey();
    ++_passedAttempts;
  }
  if (keys->IsKeysAvailable() && !AllChestsOpened()) return;
  keys->Hide();
  AllChestsOpened() ? OnAllOpened.Raise() : OnRunOutOfKeys.Raise();
}

void ChestsRewardsView::StartItemsIdleAnimation() {
  // StopItemsIdleAnimation cancels this source, so it is restarted before its token is taken for a
  // new loop.
  _idle.Restart();
  Bounce(_idle.Token()).Forget();
}
Task<> ChestsRewardsView::Bounce(CancellationToken token) {
  while (true) {
    // This wait stands outside the inner loop, so the task still pauses when all chests are opened
    // and none is left to bounce. The token is the way out.
    co_await Delay(3, token);
    for (auto& view : RewardViews) {
      if (view->IsOpened()) continue;
      view->BounceAnimation();
      co_await Delay(0.25f, token);
    }
  }
}

}  // namespace Vadirivu::Tornquil::UIRefactor::ChestsRoomScreen
