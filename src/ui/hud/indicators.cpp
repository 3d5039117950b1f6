/*
 * Runs the small indicators of the screen above the board. Keys and JigsawView keep no count: the
 * IsActive flag of each ChestKey is the state, which ShowLast sets and HideLast clears.
 * TapToPlayView runs an endless tween from before it is shown until after it is hidden.
 */
#include "ui/hud/indicators.h"

namespace Vadirivu {

static const NamedComponent<TapToPlayView> tapToPlay("TapToPlayView");
static const NamedComponent<VignetteView> vignette("VignetteView");
static const NamedComponent<Keys> keyRow("Keys");
static const NamedComponent<JigsawView> jigsaw("JigsawView");

void TapToPlayView::OnInit() {
  _originalScale = text->LocalScale();
}
void TapToPlayView::OnBeforeShow() {
  View::OnBeforeShow();
  // The tween is killed at whatever size it has reached, so each showing starts from the original
  // one.
  text->SetLocalScale(_originalScale);
  _bounce = Engine::ScaleTo(*text, _originalScale + bounceScale, bounceDuration)
                .SetEase(bounceEase)
                .SetLoops(-1, Engine::LoopKind::Yoyo);
}
void TapToPlayView::OnAfterHide() {
  View::OnAfterHide();
  _bounce.Kill();
}

void VignetteView::SetupColor(const Color& color) {
  for (auto& part : partsImages) part->color = color;
}

void Keys::SetupStart(int count) {
  for (int i = 0; i < std::ssize(keys); ++i) {
    auto& key = *keys[static_cast<std::size_t>(i)];
    key.IsActive = i < count;
    key.IsActive ? void(key.Show(0)) : key.Hide();
  }
}

Engine::Tween Keys::ShowLast(float seconds) {
  for (auto& key : keys)
    if (!std::exchange(key->IsActive, true)) return key->Show(seconds);
  return Engine::Sequence::New();
}

void Keys::HideLast() {
  if (keys.empty()) return;
  // Carried keys fill the row from the front, so the last one stands before the first missing one:
  // with two of three, index 1 goes. With none carried, the first key is taken, as there is
  // nothing before it.
  auto missing = std::ranges::find_if(keys, [](auto& key) { return !key->IsActive; });
  auto& last = **(missing == keys.begin() ? missing : missing - 1);
  last.Hide();
  last.IsActive = false;
}

void JigsawView::SetupImage(const Engine::Sprite& sprite) {
  pattern->sprite = sprite;
  piece->Image().sprite = sprite;
}
Engine::Tween JigsawView::ShowLast(float seconds) {
  // When the piece is already there, the caller still gets a tween, an empty one.
  return std::exchange(piece->IsActive, true) ? Engine::Sequence::New() : piece->Show(seconds);
}
void JigsawView::HideLast() {
  piece->Hide();
  piece->IsActive = false;
}
void JigsawView::Reset() {
  piece->Reset();
  piece->IsActive = false;
}

}  // namespace Vadirivu
