/*
 * Registers the screens of a win and carries out what they show. The loops call
 * AsyncSetFillAmount, which moves a bar and then celebrates it if it is full. OnAfterHide ends the
 * celebration again, so that the next win begins with a still title, no rays and no sparks.
 */
#include "rewards/win/screens.h"

#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Sprocklet::UI {

static const NamedComponent<LevelComplete> levelComplete("LevelComplete");
static const NamedComponent<LevelCompleteSplitter> levelCompleteSplitter("LevelCompleteSplitter");
static const NamedComponent<CompleteSkinOpen> skinOpened("CompleteSkinOpen");

void LevelComplete::OnInit() {
  PlaceBar.Init();
  RewardedButton.Init();
  Gems.Init();
  rays.Init();
  for (auto* transporter : {&*gemsTransporter, &*hammersTransporter}) {
    transporter->OutlastScreen();
  }
  for (auto* counter : {&*Gems, &*Hammers})
    counter->SetupPrefix("+", false).SetupMin(0).SetupMax(-1).SetupShowMax(false);
  // Stays hidden until a boost such as FixedGems shows it.
  limitedOffer.Hide();
  Rubber->Init();
  Rubber->highlight->Activate();
}

Task<> LevelComplete::AsyncSetFillAmount(Filler& bar, float amount) {
  // The first loop leaves out the sound of the rise, but a full bar still gets its own sound and
  // celebration.
  if (!SharedData::IsFirstLoop) Sound::PlaySound(SoundType::LevelCompleteRise);
  co_await bar.Set(amount, SharedData::IsFirstLoop);
  CheckFilled(bar);
}

void LevelComplete::CheckFilled(Filler& bar) {
  if (!bar.IsFilled()) return;
  Sound::PlaySound(SoundType::LevelCompleteRiseFull);
  Haptics::Play(HapticType::Success);
  bar.EnableAttention(1);
  _title = Engine::ScaleTo(*TitleRectTransform, 1.2f, 0.2f);
  rays->Show();
  rays->EnableAttention(-1);
  sparks->Play();
}

void LevelComplete::OnAfterHide() {
  ScreenView::OnAfterHide();
  sparks->Stop();
  rays->HideImmediatelySafe();
  rays->DisableAttention();
  // Killed before the scale is reset, or a running tween would stretch the title again.
  _title.Kill();
  TitleRectTransform->SetLocalScale(1);
  for (auto* bar : {&*PlaceBar, &*SkinBar}) bar->DisableAttention();
}

void LevelComplete::ShowGetButton() const {
  GetButton->Show();
  GetButton->StartBounce();
}
void LevelComplete::HideGetButton() const {
  GetButton->Hide();
  GetButton->StopBounce();
}
void LevelComplete::PlaySidesConfettiParticles() const {
  for (auto& particles : confettiParticles) particles->Play();
}

void CompleteSkinOpen::OnInit() {
  Rubber->Init();
  Rubber->highlight->Activate();
}

void Dress(VodavaVozazu::Rubber::View::IProcessor& rubber, Tornquil::Shop::CollectionType collection,
           int skin) {
  // Refresh comes last, so that it works with both the new collection and the new skin.
  rubber.SetCollection(collection);
  rubber.collection->Set(skin);
  rubber.Refresh();
}

}  // namespace Vadirivu::Sprocklet::UI
