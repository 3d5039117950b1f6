/*
 * Runs the screens that hand over a rank reward or the contents of a chest. RankUpScreen shrinks
 * its parts before it shows, pops them in with one sequence, and later sends gems off one by one
 * with sounds alongside. These flights are display only and add nothing to the purse.
 */
#include "ui/screens/reward_screens.h"

#include "services/progress/purse.h"
#include "services/sound/sounds.h"

namespace Vadirivu {

static const NamedComponent<RankUpScreen> rankUp("RankUpScreen");
static const NamedComponent<ChestRewardScreen> chestReward("ChestRewardScreen");

void RankUpScreen::OnInit() {
  gemCounter->SetupPrefix("+", false).SetupMin(0).SetupMax(-1).SetupShowMax(false);
  gemCounter->ShowImmediately();
  gemsTransporter->OutlastScreen();
}

void RankUpScreen::OnBeforeShow() {
  ScreenView::OnBeforeShow();
  Shrink();
}

void RankUpScreen::Shrink() const {
  for (auto* part : {&*rankRect, &*rankName, &gemCounter->GetScaleRoot(), &ClaimButton->GetScaleRoot()})
    part->SetLocalScale(0);
}

void RankUpScreen::SetRankData(const Engine::Sprite& picture, const std::string& name, int reward) {
  rankImage->sprite = picture;
  rankText->text = name;
  gemCounter->SetupStartImmediately(reward);
}

Engine::Tween RankUpScreen::AnimateShowRank() {
  ClaimButton->ShowImmediately();
  // Back to zero, so that the growth starts from nothing on a repeated call too.
  Shrink();
  auto grow = [](Transform& part, float seconds) {
    return Engine::ScaleTo(part, 1, seconds).SetEase(Engine::Ease::OutBack);
  };
  _show = Engine::Sequence::New()
              .Insert(0, grow(*rankRect, 0.75f))
              .Insert(0, grow(ClaimButton->GetScaleRoot(), 0.5f))
              .Insert(0.2f, grow(*rankName, 0.75f))
              .Insert(0, grow(gemCounter->GetScaleRoot(), 0.5f));
  return _show;
}

Task<> RankUpScreen::AnimateMoveGems(int count, CancellationToken token) {
  constexpr float step = 0.05f;
  std::vector<Task<>> all;
  // Sounds go on until the last gem lands: 10 gems with a flight of 1 s give 1.5 / 0.05 = 30, and
  // the loop plays 0 to 30. The small addend keeps a quotient like 29.9999 from being cut to 29.
  int sounds =
      static_cast<int>((gemsTransporter->Duration() + static_cast<float>(count) * step) / step + 1e-3f);
  for (int i = 0; i <= sounds; ++i) all.push_back(PlayCollectGemDelayed(static_cast<float>(i) * step, token));
  for (int i = 0; i < count; ++i) all.push_back(MoveGem(static_cast<float>(i) * step, token));
  co_await WhenAll(std::move(all));
}

Task<> RankUpScreen::PlayCollectGemDelayed(float delay, CancellationToken token) {
  co_await Delay(delay, token);
  Sound::PlaySound(SoundType::UiGemCollect);
}

Task<> RankUpScreen::MoveGem(float delay, CancellationToken token) {
  // Made before the delay, so it lives through both the wait and the flight of its gem.
  Purse::Flying flying(Currency::Gems, 1);
  co_await Delay(delay, token);
  co_await gemsTransporter->TransportGem(false).WaitForEnd(token);
}

void ChestRewardScreen::OnInit() {
  GemsTransporter->OutlastScreen();
}
void ChestRewardScreen::ShowGetButton() const {
  getButton->Show();
  getButton->StartBounce();
}
void ChestRewardScreen::HideGetButton() const {
  getButton->Hide();
  getButton->StopBounce();
}

}  // namespace Vadirivu
