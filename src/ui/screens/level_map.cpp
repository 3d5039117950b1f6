/*
 * Builds a list of levels from templates: the view clones elements and the lines between them into
 * their containers, and each element then switches its own parts. Nothing is kept about what was
 * cloned, so the caller holds on to the returned references.
 */
#include "ui/screens/level_map.h"

namespace Vadirivu::UI::SubElements::LevelMap {

static const NamedComponent<LevelSignsView> signs("LevelSignsView");
static const NamedComponent<LevelMapElementView> element("LevelMapElementView");
static const NamedComponent<LevelMapView> map("LevelMapView");

void LevelSignsView::ResetSigns() const {
  for (auto& [id, image] : skins) image->SetActive(false);
}
void LevelSignsView::SetSign(int id) const {
  // An id without a picture is passed over. Signs add up until ResetSigns hides them all.
  if (auto* image = skins.Find(id)) (*image)->SetActive(true);
}
void LevelSignsView::Lean(const Vector2& pivot, float left, float right) const {
  signsLayout->Object().Get<Engine::Rectangle>().SetPivot(pivot);
  signsLayout->padding.x = left;
  signsLayout->padding.z = right;
}

void LevelMapElementView::SetLocked(bool isLocked) const {
  lockedView->SetActive(isLocked);
  unlockedView->SetActive(!isLocked);
}
void LevelMapElementView::SetLevelNumber(int number) const {
  for (auto& text : levelNumberTexts) text->SetNumber(number);
}

LevelMapElementView& LevelMapView::CreateLevelView() const {
  return elementTemplate.Clone(*elementsContainer);
}
Engine::Line& LevelMapView::CreateLevelsConnector(Engine::Rectangle& first, Engine::Rectangle& second) const {
  auto& line = elementsConnectorTemplate.Clone(*elementsConnectorsContainer);
  line.through = {first, second};
  return line;
}
float LevelMapView::GetNormalizedPositionY(float worldY) const {
  float bottom = elementsViewportBottomPoint->Position().y, top = elementsViewportTopPoint->Position().y;
  // With the ends at 100 and 900, a height of 300 gives 0.25 and one of 50 gives 0. Equal ends
  // would divide by zero, hence the check.
  return bottom == top ? 0 : std::clamp((worldY - bottom) / (top - bottom), 0.f, 1.f);
}

}  // namespace Vadirivu::UI::SubElements::LevelMap
