/*
 * Builds a row of tabs from one template and keeps the chosen one open. A click opens its tab and
 * then raises the signal; SetupStart opens one without it. Each opening also restarts the wave
 * that runs along the row, if it has a height.
 */
#include "ui/widgets/tabs.h"

namespace Vadirivu {

static const NamedComponent<Tab> tabButton("Tab");
static const NamedComponent<Tabs> tabRow("Tabs");

void Tab::OnInit() {
  active->SetActive(_isOpen);
}

Tab& Tab::SetupIcon(const Engine::Sprite& sprite) {
  icon->Object().SetActive(static_cast<bool>(sprite));
  icon->sprite = sprite;
  return *this;
}
Tab& Tab::SetupName(const std::string& text) {
  SetupSign(text);
  return *this;
}
Tab& Tab::SetRedDotActive(bool isActive) {
  isActive ? dot->Show() : dot->Hide();
  return *this;
}

void Tab::SetOpen(bool isOpen) {
  _isOpen = isOpen;
  active->SetActive(isOpen);
  // The wave that Open has just killed may have left the tab stretched.
  Object().transform.SetLocalScale(1);
  _hop.Kill();
  if (isOpen) _hop = Engine::PunchScale(Object().transform, Vector3(0.05f), 0.2f);
}

Tab& Tabs::AddTab(int id) {
  auto& added = tab.Clone(Object());
  added.ID = id;
  added.Object().SetName(fmt::format("Tab{}", id + 1));
  added.Init();
  added.ShowImmediately();
  added.OnClickEvent.Subscribe(Token(), [this, &added] {
    // Holds back clicks only; SetupStart still works.
    if (IgnoreInputs) return;
    Open(added);
    OnTabClick.Raise(added.ID);
  });
  _tabs.push_back(added);
  return added;
}

Tab& Tabs::Find(int id) const {
  auto found = std::ranges::find_if(_tabs, [id](auto& tab) { return tab->ID == id; });
  // An unknown id gives the empty tab, and opening that one closes all the others.
  return found == _tabs.end() ? None<Tab>() : **found;
}

void Tabs::SetupStart(int id) {
  Open(Find(id));
}

void Tabs::Open(Tab& opened) {
  _current = opened;
  _wave.Kill();
  for (auto& tab : _tabs) tab->SetOpen(&*tab == &opened);
  if (wave > 0) StartWave();
}

void Tabs::StartWave() {
  auto round = Engine::Sequence::New();
  round.AppendInterval(0.7f);
  for (auto& tab : _tabs) {
    auto& root = tab->Object().transform;
    // The wave is measured like the height: 10 on a tab 100 high stretches it to 1.1.
    round.Append(Engine::ScaleTo(root, {1, 1 + wave / tab->Rect->Height(), 1}, 0.2f));
    round.Append(Engine::ScaleTo(root, Vector3(1), 0.2f));
  }
  round.AppendInterval(1);
  _wave = round.SetLoops(-1);
}

void Tabs::ResetTabs() {
  // Stopped before the transforms that it moves are destroyed.
  _wave.Kill();
  for (auto& tab : _tabs) tab->Object().Destroy();
  _tabs.clear();
}

}  // namespace Vadirivu
