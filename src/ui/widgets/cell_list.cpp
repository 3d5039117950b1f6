/*
 * Works out which indices the view covers, takes back the cells of those outside and gives them to
 * those that come in. A cell is either in `_seen` under its index or switched off in `_free`, and
 * a new one is cloned just when `_free` is empty. This runs each frame while enabled, and at once
 * after a new count, a refresh or a jump.
 */
#include "ui/widgets/cell_list.h"

namespace Vadirivu {

static const NamedComponent<CellList> list("CellList");

void CellList::OnEnable() {
  _untilDisabled.Restart();
  Engine::EachFrame(Phase::LateUpdate, _untilDisabled.Token(), [this] { Update(); });
}

void CellList::SetCount(int count) {
  _count = std::max(count, 0);
  scroll->content->SetHeight(static_cast<float>(_count) * cellSize);
  Refresh();
}

void CellList::Refresh() {
  // `Update` fills only cells that newly appear, so all are given back first.
  for (auto& [index, shown] : _seen) {
    shown->SetActive(false);
    _free.push_back(shown);
  }
  _seen.clear();
  Update();
}

void CellList::JumpTo(int index, float alignment) {
  float view = scroll->Object().Get<Engine::Rectangle>().Height(), all = scroll->content->Height() - view;
  if (all <= 0) return;
  // With cells of 100, a view of 500 and 50 cells, index 10 at 0.5 gives 1000 - 200 = 800 of 4500,
  // so the position is about 0.82; 1 is the top.
  float top = static_cast<float>(index) * cellSize - alignment * (view - cellSize);
  scroll->SetPosition({scroll->Position().x, 1 - std::clamp(top / all, 0.f, 1.f)});
  Update();
}

/// Cells that have left the view are used for those that come.
void CellList::Update() {
  auto& content = *scroll->content;
  float view = scroll->Object().Get<Engine::Rectangle>().Height();
  float above = (1 - scroll->Position().y) * std::max(content.Height() - view, 0.f);
  int first = std::max(static_cast<int>(std::floor(above / cellSize)), 0);
  int behind = std::min(static_cast<int>(std::ceil((above + view) / cellSize)), _count);
  std::erase_if(_seen, [&](auto& cell) {
    if (cell.first >= first && cell.first < behind) return false;
    cell.second->SetActive(false);
    _free.push_back(cell.second);
    return true;
  });
  for (int i = first; i < behind; ++i) {
    if (_seen.contains(i)) continue;
    if (_free.empty()) {
      _free.push_back(cell.Clone(content.Object()));
      _free.back()->Get<Engine::Rectangle>().SetAnchor(Engine::Anchor::Top);
    }
    auto shown = _free.back();
    _free.pop_back();
    _seen[i] = shown;
    shown->Get<Engine::Rectangle>().SetAnchoredPosition({0, -static_cast<float>(i) * cellSize});
    shown->SetActive(true);
    if (Fill) Fill(*shown, i);
  }
}

}  // namespace Vadirivu
