#include "ui/widgets/chests.h"

#include "services/sound/haptics.h"
#include "services/sound/sounds.h"
#include "ui/views/ui_main.h"

namespace Vadirivu {

static const NamedComponent<ChestView> chest("ChestView");
static const NamedComponent<BonusChestView> bonusChest("BonusChestView");
static const NamedComponent<ChestKey> key("ChestKey");

void ChestView::OnInit() {
  SetOpen(false);
}

void ChestView::OnBeforeShow() {
  View::OnBeforeShow();
  _motion.Kill();
  SetOpen(false);
}

/// The other picture continues from where this one is.
void ChestView::SetOpen(bool isOpen) {
  auto &from = isOpen ? *closed : *opened, &to = isOpen ? *opened : *closed;
  to.SetLocalScale(_isOpen == isOpen ? Vector3(1) : from.LocalScale());
  from.SetLocalScale(0);  // and not switched off, as then it would first be drawn in the frame that shows it
  for (auto* picture : {&from, &to}) picture->SetLocalRotation({1, 0, 0, 0});  // it may have shaken
  _isOpen = isOpen;
}

ToolKit::MotionTarget ChestView::Moved() const {
  return ToolKit::MotionTarget(_isOpen ? *opened : *closed);
}

/// It crouches, and springs up as another picture.
void ChestView::Turn(bool isOpen) {
  _motion = crouch.Start(Moved()).OnComplete([this, isOpen] {
    SetOpen(isOpen);
    if (isOpen) {
      Sound::PlaySound(SoundType::ChestOpen);
      Haptics::Play(HapticType::Success);
    }
    _motion = burst.Start(Moved());
  });
}

Task<> ChestView::AsyncOpen(CancellationToken token) {
  _motion = wait.Start(Moved());
  co_await Delay(openDelay, token);
  Turn(true);
  co_await Delay(openDuration, token);
  openFx->Play();
}

Task<> ChestView::AsyncClose(CancellationToken token) {
  co_await Delay(closeDelay, token);
  Turn(false);
  openFx->Stop();
  co_await Delay(closeDuration, token);
}

void BonusChestView::OnInit() {
  SetupChest(0);
}

ChestView& BonusChestView::Chest() const {
  return chests.empty() ? None<ChestView>() : *chests[static_cast<std::size_t>(_chosen)];
}

void BonusChestView::SetupChest(int index) {
  _chosen = std::clamp(index, 0, std::max(static_cast<int>(chests.size()) - 1, 0));
  // Two would shine through each other.
  for (auto& chest : chests) &*chest == &Chest() ? void(ShowInLoop(*chest)) : chest->HideImmediately();
}

void BonusChestView::OnBeforeShow() {
  View::OnBeforeShow();
  Chest().ShowImmediately();  // shut, also where the last one went open
}
void BonusChestView::OnAfterShow() {
  View::OnAfterShow();
  stars->Play();
}
void BonusChestView::OnBeforeHide() {
  View::OnBeforeHide();
  stars->Stop();
}

Engine::Tween ChestKey::Fade(float alpha, float seconds) {
  _fade = TweenTo(*keyImage, &Engine::Image::color, keyImage->color.WithAlpha(alpha), seconds);
  return _fade;
}
Engine::Tween ChestKey::Show(float seconds) {
  return Fade(1, seconds);
}
void ChestKey::Hide() {
  Fade(0, 0.5f);
}
void ChestKey::Reset() {
  _fade.Kill();
  keyImage->color = Color{1, 1, 1, 0};
}

}  // namespace Vadirivu
