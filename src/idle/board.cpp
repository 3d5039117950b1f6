#include "idle/board.h"

#include <fmt/format.h>

#include "engine/tween/tween.h"

namespace Vadirivu::Idler {

void Board::SetSprite(const Engine::Sprite* sprite) {
  icon->Object().SetActive(sprite != nullptr);
  if (sprite) icon->sprite = *sprite;
}
void Board::SetIcon(ProductType type) {
  SetSprite(icons->products.Find(type));
}
void Board::SetIcon(OtherIconType type) {
  SetSprite(icons->others.Find(type));
}
void Board::SetIcon(CurrencyType type) {
  SetSprite(icons->currencies.Find(type));
}

void Board::SetProgress(int progress, int most) {
  _progress = progress;
  SetText(fmt::format("{}/{}", progress, most));
}
void Board::SetText(const std::string& words) {
  text->Object().SetActive(true);
  text->text = words;
  Object().Get<Engine::Rectangle>().SetSize(size);
}
void Board::SetCountdown(int seconds) {
  SetSprite(&icons->clock);
  SetText(fmt::format("{}:{:02}", seconds / 60 % 60, seconds % 60));
}
void Board::HideText() {
  text->Object().SetActive(false);
  Object().Get<Engine::Rectangle>().SetSize(sizeOfIcon);
}

void Board::Show() {
  if (Object().IsActive()) return;
  Object().SetActive(true);
  auto scale = Object().transform.LocalScale();
  Object().transform.SetLocalScale(scale * 0.6f);
  Engine::ScaleTo(Object().transform, scale, 0.25f).SetEase(Engine::Ease::OutBack);
}

static const NamedComponent<Board> board("Idle.Board");

}  // namespace Vadirivu::Idler
