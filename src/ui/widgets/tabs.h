#pragma once

#include "ui/views/buttons.h"

// A row of tabs, of which one is open:
//
//   "Tabs": { "tab": "ui/tab.json" }
//
//   for (int i = 0; i < 4; ++i) tabs->AddTab(i).SetupIcon(icons[i]);
//   tabs->OnTabClick.Subscribe(Token(), [this](int id) { pages->ChangePage(id); });
//   tabs->SetupStart(0);

namespace Vadirivu {

class Tab : public ButtonView {
 public:
  int ID = 0;
  Tab& SetupIcon(const Engine::Sprite& sprite);
  Tab& SetupName(const std::string& text);
  Tab& SetRedDotActive(bool isActive);
  void SetOpen(bool isOpen);
  bool IsOpen() const { return _isOpen; }

  FIELDS_OF(ButtonView, active, icon, dot)

 protected:
  void OnInit() override;

 private:
  Ref<SceneObject> active;  // covers the look of a closed one
  Ref<Engine::Image> icon;
  Ref<View> dot;
  bool _isOpen = false;
  Engine::OwnedTween _hop{Token()};
};

class Tabs : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  Tab& AddTab(int id);
  /// Opens it without raising a signal.
  void SetupStart(int id);
  void ResetTabs();

  /// The player opened one.
  Signal<int> OnTabClick;
  bool IgnoreInputs = false;

  Tab& Current() const { return *_current; }
  Tab& Find(int id) const;
  const std::vector<Ref<Tab>>& All() const { return _tabs; }

  FIELDS(tab, wave)

 private:
  void Open(Tab& opened);
  void StartWave();

  Template<Tab> tab;
  float wave = 0;  // how much each rises, one after the other, while nobody touches them
  Engine::OwnedTween _wave{Token()};
  std::vector<Ref<Tab>> _tabs;
  Ref<Tab> _current;
};

}  // namespace Vadirivu
