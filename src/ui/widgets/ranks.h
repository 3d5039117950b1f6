#pragma once

#include "ui/widgets/looks.h"
#include "ui/widgets/progress_bars.h"

namespace Vadirivu {

/// One of several who race: place, face, name and how far.
///
///   { "template": "ui/ranked-list.json" }          // five of them, `Racer1` the first
///
///   row->SetAsPlayer().SetPlaceNumber(2).SetProgress(3, 5);
class RankRow : public View {
 public:
  RankRow& SetAsPlayer() { return SetIsPlayer(true); }
  RankRow& SetAsEnemy() { return SetIsPlayer(false); }
  /// None, for a place that has no badge.
  RankRow& SetPlaceNumber(int place);
  RankRow& SetProgress(int current, int total);
  RankRow& SetName(const std::string& name);

  FIELDS_OF(View, playerObjects, enemyObjects, places, avatar, nameText, bar)

 protected:
  void OnInit() override { bar->ShowImmediately(); }

 private:
  RankRow& SetIsPlayer(bool isPlayer);

  std::vector<Ref<SceneObject>> playerObjects, enemyObjects;  // seen only on his row, or on the others'
  Looks<int> places;
  Ref<Engine::Image> avatar;
  Ref<Engine::Label> nameText;
  Ref<ProgressBarBase> bar;
};

}  // namespace Vadirivu
