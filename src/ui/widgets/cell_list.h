#pragma once

#include "engine/ui/scroll_view.h"
#include "framework/module.h"

namespace Vadirivu {

/// A list of any length, of which only the cells exist that are seen:
///
///   "CellList": { "cell": "ui/list-row.json", "scroll": ".", "cellSize": 170 }
///
///   list->Fill = [this](SceneObject& cell, int index) { cell.Get<RowView>().Show(_rows[index]); };
///   list->SetCount(5000);
///   list->JumpTo(4000, 0.5f);
class CellList : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// A cell comes to be seen, or is refreshed.
  std::function<void(SceneObject& cell, int index)> Fill;

  void SetCount(int count);
  int Count() const { return _count; }
  /// Fills all that are seen anew.
  void Refresh();
  /// Puts a cell at the top of the view with 0, in its middle with 0.5, at its end with 1.
  void JumpTo(int index, float alignment);

  FIELDS(cell, scroll, cellSize)

 protected:
  void OnEnable() override;
  void OnDisable() override { _untilDisabled.Cancel(); }

 private:
  void Update();

  Template<> cell;
  Ref<Engine::ScrollView> scroll;
  float cellSize = 100;  // with the room between two
  int _count = 0;
  std::map<int, Ref<SceneObject>> _seen;
  std::vector<Ref<SceneObject>> _free;
  CancellationSource _untilDisabled{Token()};
};

}  // namespace Vadirivu
