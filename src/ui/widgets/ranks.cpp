/*
 * Fills in one row of a ranking: whose it is, its place, name and progress. The setters return the
 * row, so calls can be chained.
 */
#include "ui/widgets/ranks.h"

namespace Vadirivu {

static const NamedComponent<RankRow> row("RankRow");

RankRow& RankRow::SetIsPlayer(bool isPlayer) {
  for (auto& object : playerObjects) object->SetActive(isPlayer);
  for (auto& object : enemyObjects) object->SetActive(!isPlayer);
  return *this;
}
RankRow& RankRow::SetPlaceNumber(int place) {
  places.Show(place);
  return *this;
}
RankRow& RankRow::SetProgress(int current, int total) {
  // At least 1, so a total of 0 doesn't divide by zero. 2 of 5 gives 0.4.
  auto all = static_cast<float>(std::max(total, 1));
  float progress = static_cast<float>(current) / all;
  bar->SetMultiplier(all);
  // Nobody ever falls back, so this is a new race.
  progress < bar->ViewValue() ? bar->SetValueImmediately(progress) : void(bar->SetValue(progress, 0.4f));
  return *this;
}
RankRow& RankRow::SetName(const std::string& name) {
  nameText->text = name;
  return *this;
}

}  // namespace Vadirivu
