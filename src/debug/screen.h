#pragma once

#include "debug/row_view.h"
#include "engine/ui/scroll_view.h"

namespace Vadirivu::Debug {

/// Rows whose values are kept: when the menu starts, it sets them again.
struct KeptRows : Rows {
  KeptRows(std::string section, std::function<void(Page& page)> fill);
};

/// For long pages: a filter. The page's `fill` leaves out all rows that don't contain this word.
void AddSearch(Page& page, const std::string& section, std::string& word);

/// The menu for developers and testers: a small button that opens pages of rows, one for each section of
/// `services/debug/rows.h`. Nothing in the game depends on it. `--debug` starts the game with it.
class DebugScreen final : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  /// The first one that exists. Any others do nothing.
  static DebugScreen& Get() { return *_first; }

  void OpenDebugMenu();
  void CloseDebugMenu();
  void OpenPage(const std::string& section);

  // The button that opens it can be invisible: it still takes touches. That lasts until the program ends.
  static inline bool hideDebugButtonToggleValue = false;
  void SetButtonHidden(bool isHidden);
  /// Whether the game's own UI is visible. This is saved.
  static bool IsUIHidden();
  void SetUIHidden(bool isHidden);

  // For developers, beside the menu.
  Ref<SceneObject> counter, console;

  void VisitFields(Engine::FieldVisitor& visitor);

 private:
  void OnCreate() override;
  void OnDisable() override { _open.Cancel(); }
  void AddPageButtons();
  void AddRow(const Row& row);
  void FitToPage();
  void Peek();
  void Complain(const std::string& why);

  Ref<SceneObject> debugMenuRoot;
  Ref<MenuButton> openDebugScreenButton, closeDebugScreenButton;
  Ref<Engine::CanvasGroup> openDebugButtonCanvasGroup;
  Ref<Engine::Label> message;
  Ref<Engine::ScrollView> page;  // the one that is shown
  Ref<SceneObject> pageButtons;
  Template<MenuButton> pageButton;
  Template<> buttonLine;  // in which buttons stand side by side
  ListedDictionary<RowKind, Template<RowView>> rowViews;
  std::vector<std::string> firstPages;

  std::vector<Ref<SceneObject>> UISceneObjects;
  std::vector<Ref<Engine::CanvasGroup>> UIAlphaDisable;
  std::vector<Ref<Engine::Image>> UIImageAlphaDisable;

  static Ref<DebugScreen> _first;
  static std::string _section;  // that was opened last
  ListedDictionary<std::string, Ref<MenuButton>> _pages;
  std::vector<Ref<RowView>> _rows;
  CancellationSource _open{Token()};
  Engine::OwnedTween _peek{Token()};
};

}  // namespace Vadirivu::Debug
