/*
 * Puts an icon, words, a countdown or a title on a floating sign and lets it grow or shrink. The
 * scale at rest is read once and later scales are worked out from it, so a half-finished tween
 * can't distort them. Showing, growing and yielding end in the same tween.
 */
#include "idle/board.h"

#include <fmt/format.h>

#include "engine/tween/tween.h"

namespace Vadirivu::Idler {

void Board::SetSprite(const Engine::Sprite* sprite) {
  icon->Object().SetActive(sprite != nullptr);
  if (sprite) icon->sprite = *sprite;
}
void Board::SetIcon(ProductType type) {
  auto* found = icons->products.Find(type);
  if (!found && icon && type != ProductType::None)
    Engine::TellDamage("idle/icons.json has no picture of " + NameOf(type));
  SetSprite(found);
}
void Board::SetIcon(OtherIconType type) {
  SetSprite(icons->others.Find(type));
}
void Board::SetIcon(CurrencyType type) {
  SetSprite(icons->currencies.Find(type));
}

void Board::SetIcon(BackgroundIconType type) {
  // Without a picture the plate stays as it was, where the other icons would be hidden.
  if (auto* plate = icons->backgrounds.Find(type)) Object().Get<Engine::Image>().sprite = *plate;
}

void Board::SetProgress(int progress, int most) {
  _progress = progress;
  SetText(fmt::format("{}/{}", progress, most));
}
void Board::SetText(const std::string& words) {
  text->Object().SetActive(true);
  text->text = words;
  if (bar) track->SetActive(false);
  Object().Get<Engine::Rectangle>().SetSize(size);
}
void Board::SetCountdown(int seconds, float passed) {
  SetSprite(&icons->clock);
  // 125 seconds read 2:05.
  SetText(fmt::format("{}:{:02}", seconds / 60 % 60, seconds % 60));
  if (!bar) return;
  // SetText has just hidden the track, so this must come after it.
  track->SetActive(true);
  bar->SetFillAmount(passed);
}
void Board::SetTitle(const std::string& words) {
  if (title) title->text = words;
}
void Board::HideText() {
  text->Object().SetActive(false);
  Object().Get<Engine::Rectangle>().SetSize(sizeOfIcon);
}

void Board::Show() {
  if (Object().IsActive()) return;
  Object().SetActive(true);
  Object().transform.SetLocalScale(Scale() * 0.6f);
  Grow();
}
void Board::SetBig(bool isBig) {
  // Acting on a change alone lets callers repeat the call in each frame without starting the tween
  // anew.
  if (std::exchange(_isBig, isBig) != isBig) Grow();
}
void Board::SetYielding(bool isYielding) {
  if (std::exchange(_isYielding, isYielding) != isYielding) Grow();
}
Vector2 Board::Size() {
  Scale();  // knows the size at rest
  // Yielding is left out: the size stays the full one while the board shrinks to nothing.
  return Object().Get<Engine::Rectangle>().Size() * _scale * (_isBig ? 1.2f : 1.f);
}

float Board::Scale() {
  // 0 means not read yet. The first reading has to come before Show or a tween changes the scale,
  // or a passing size would count as rest.
  if (_scale == 0) _scale = Object().transform.LocalScale().x;
  return _isYielding ? 0 : _scale * (_isBig ? 1.2f : 1.f);
}
void Board::Grow() {
  float scale = Scale();
  Engine::KillTweens(Object().transform);
  Engine::ScaleTo(Object().transform, scale, _isYielding ? 0.12f : 0.25f)
      .SetEase(_isYielding ? Engine::Ease::InQuad : Engine::Ease::OutBack);
}

static const NamedComponent<Board> board("Idle.Board");

}  // namespace Vadirivu::Idler
