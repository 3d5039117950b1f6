/*
 * Runs the debug menu: its opening button, its page buttons and the rows of the page that is
 * shown. The first DebugScreen to be created becomes the one that Get returns; it builds a button
 * for each section and sets the kept rows again. OpenPage throws the old rows away and builds new
 * ones from the section. While the menu is open, the rows are refreshed in each frame, until _open
 * is cancelled. Rows report back through Pressed, which thins the menu, and Answered, which fills
 * the message line.
 */
#include "debug/screen.h"

#include "engine/platform/application.h"
#include "engine/platform/preferences.h"
#include "engine/ui/layout.h"

namespace Vadirivu::Debug {

static const NamedComponent<DebugScreen> screen("DebugScreen");

Ref<DebugScreen> DebugScreen::_first;
std::string DebugScreen::_section;

// Inside a function, so that the list exists as soon as the first KeptRows is constructed,
// whatever the order in which files initialise their statics.
static std::vector<std::function<void(Page& page)>>& Kept() {
  static std::vector<std::function<void(Page & page)>> kept;
  return kept;
}
KeptRows::KeptRows(std::string section, std::function<void(Page& page)> fill)
    : Rows(std::move(section), fill) {
  Kept().push_back(std::move(fill));
}

// The word must outlive the page, as the row refers to it. A new word opens the section again, and
// filling it anew applies the filter.
void AddSearch(Page& page, const std::string& section, std::string& word) {
  page.Text(
      "Find", [&word] { return word; },
      [&word, section](auto& text) {
        word = text;
        DebugScreen::Get().OpenPage(section);
      });
}

/// Overlays beside the menu. Whether they are shown is remembered until the program ends.
static bool isCounterHidden = true, isLoggerHidden = true;

// The pointer to a member lets one function serve both overlays. The screen itself is looked up
// only when the switch is set, since these rows are declared before any screen exists.
static void AddHider(Page& page, const char* name, bool& isHidden, Ref<SceneObject> DebugScreen::* overlay) {
  page.Switch(
      name, [&isHidden] { return isHidden; },
      [&isHidden, overlay](bool isOn) {
        isHidden = isOn;
        (DebugScreen::Get().*overlay)->SetActive(!isOn);
      });
}

// As kept rows, these are applied at the start: both overlays begin hidden because their flags
// begin as true, and a UI that was saved as hidden is hidden again.
static const KeptRows hiderRows("View", [](Page& page) {
  AddHider(page, "Hide frames per second", isCounterHidden, &DebugScreen::counter);
  AddHider(page, "Hide the log", isLoggerHidden, &DebugScreen::console);
  page.Switch("Hide the UI", DebugScreen::IsUIHidden,
              [](bool isOn) { DebugScreen::Get().SetUIHidden(isOn); });
  page.Switch(
      "Hide the button of this menu", [] { return DebugScreen::hideDebugButtonToggleValue; },
      [](bool isOn) { DebugScreen::Get().SetButtonHidden(isOn); });
});

// Each text names the fields in the same order as the list beside it, so the two have to be
// changed together.
void DebugScreen::VisitFields(Engine::FieldVisitor& visitor) {
  visitor.Fields("debugMenuRoot, openDebugScreenButton, closeDebugScreenButton, openDebugButtonCanvasGroup",
                 {debugMenuRoot, openDebugScreenButton, closeDebugScreenButton, openDebugButtonCanvasGroup});
  visitor.Fields(
      "message, page, pageButtons, pageButton, buttonLine, rowViews, firstPages, counter, console",
      {message, page, pageButtons, pageButton, buttonLine, rowViews, firstPages, counter, console});
  visitor.Fields("UISceneObjects, UIAlphaDisable, UIImageAlphaDisable",
                 {UISceneObjects, UIAlphaDisable, UIImageAlphaDisable});
}

void DebugScreen::OnCreate() {
  if (_first) return;
  // Has to come before the kept rows are set, because their setters reach the screen through Get.
  _first = *this;
  CloseDebugMenu();
  openDebugScreenButton->Clicked.Subscribe(Token(), [this] { OpenDebugMenu(); });
  closeDebugScreenButton->Clicked.Subscribe(Token(), [this] { CloseDebugMenu(); });
  AddPageButtons();
  // This page is never shown. It only collects the rows, so that setting each to its own value
  // carries remembered settings over to the objects in the scene.
  Page kept;
  for (auto& fill : Kept()) fill(kept);
  for (auto& row : kept.rows) row.set(row.get());
}

void DebugScreen::AddPageButtons() {
  // The listed pages come first and in their own order; the other sections follow, without
  // repeating one. A listed page gets its button even if it has no rows.
  auto sections = firstPages;
  for (auto& section : Sections())
    if (std::ranges::find(sections, section) == sections.end()) sections.push_back(section);
  for (auto& section : sections) {
    auto& button = pageButton.Clone(*pageButtons);
    button.Object().SetName(section + "Page");
    button.sign->text = section;
    button.Clicked.Subscribe(Token(), [this, section] { OpenPage(section); });
    _pages.Add(section, button);
  }
}

static constexpr const char* lastPageKey = "LAST_DEBUG_TAB";

void DebugScreen::OpenDebugMenu() {
  debugMenuRoot->SetActive(true);
  openDebugScreenButton->Object().SetActive(false);
  _open.Restart();
  // Tied to _open, so closing the menu or disabling this component ends the refreshing.
  Engine::EachFrame(Phase::PostLateUpdate, _open.Token(), [this] {
    for (auto& row : _rows) row->Refresh();
  });
  // The saved section counts only for the first opening; later ones use what was opened last in
  // this run.
  if (_section.empty()) _section = Engine::Preferences::Get().Text(lastPageKey);
  // A saved section may no longer exist; then the first button's page opens.
  if (!_pages.Find(_section)) _section = _pages.empty() ? "" : _pages[0].first;
  OpenPage(_section);
}

void DebugScreen::CloseDebugMenu() {
  _open.Cancel();
  debugMenuRoot->SetActive(false);
  openDebugScreenButton->Object().SetActive(true);
}

void DebugScreen::OpenPage(const std::string& section) {
  _section = section;
  // Ends a fade that is still running, so that the new page isn't seen through a thin menu.
  _peek.Complete();
  Engine::Preferences::Get().Set(lastPageKey, section);  // the next save keeps it
  for (auto& [name, button] : _pages) button->Mark(name == section);
  // The loop relies on Destroy taking the child out of the list at once. The references in _rows
  // belong to the old rows and go with them.
  auto& content = page->content->Object();
  while (!content.Children().empty()) content.Children().back()->Destroy();
  _rows.clear();
  for (auto& row : RowsOf(section)) AddRow(row);
  // Also appears when there are rows but none has a view for its kind, as AddRow skips those.
  Complain(_rows.empty() ? "There is nothing to set here now" : "");
  FitToPage();
}

/// The page begins below the buttons, and the menu is only as high as its content, so that the game stays
/// visible below it.
void DebugScreen::FitToPage() {
  // The new rows have to be laid out first, or the heights below would be those of the previous
  // page.
  Engine::ArrangeNow(*debugMenuRoot);
  auto& root = debugMenuRoot->Get<Engine::Rectangle>();
  auto& view = page->Object().Get<Engine::Rectangle>();
  // With the lower edge of the buttons at -100 this is 124, a gap of 24 included. Content 300 high
  // and a lower margin of 20 then make the menu 444 high, or as high as its surroundings if they
  // are lower.
  float above = 24 - pageButtons->Get<Engine::Rectangle>().OffsetMin().y;
  view.SetOffsetMax({view.OffsetMax().x, -above});
  root.SetHeight(std::min(above + page->content->Height() + view.OffsetMin().y, root.Outer()->Height()));
  page->SetPosition({0, 1});
}

/// Buttons share a line as long as there is room for what they say.
void DebugScreen::AddRow(const Row& row) {
  auto* view = rowViews.Find(row.kind);
  if (!view) return;
  auto* parent = &page->content->Object();
  if (row.kind == RowKind::Button) {
    auto* last = parent->Children().empty() ? nullptr : parent->Children().back().get();
    // Counts the new name, and for each button in the line its name and 6 for its frame. A name of
    // 10 beside buttons of 12 and 9 makes 10 + 18 + 15 = 43 and still fits; one letter more starts
    // a new line.
    std::size_t letters = row.name.size();
    if (last)
      for (auto& button : last->Children()) letters += button->Name().size() + 6;
    // A last child that is itself a RowView is a row of another kind, which ends the line of
    // buttons.
    bool hasRoom = last && !last->TryGet<RowView>() && letters < 44;
    parent = hasRoom ? last : &buttonLine.Clone(*parent);
  }
  auto& added = view->Clone(*parent);
  added.Pressed.Subscribe(Token(), [this] { Peek(); });
  added.Answered.Subscribe(Token(), [this](auto& why) { Complain(why); });
  added.Init(row);
  _rows.push_back(added);
}

/// What a button does happens behind the menu, so that is thin for a moment.
void DebugScreen::Peek() {
  auto& group = debugMenuRoot->Get<Engine::CanvasGroup>();
  group.alpha = 0.3f;
  // Stays thin for one second, then returns within 0.3 seconds. Unscaled time lets it return even
  // while the game stands still.
  _peek = TweenTo(group, &Engine::CanvasGroup::alpha, 1, 0.3f).SetDelay(1).SetUnscaled();
}

void DebugScreen::Complain(const std::string& why) {
  // An accepted value answers with an empty text, so the version replaces an earlier refusal.
  message->text = why.empty() ? "Version " + Engine::Application::version : why;
}

void DebugScreen::SetButtonHidden(bool isHidden) {
  hideDebugButtonToggleValue = isHidden;
  openDebugButtonCanvasGroup->alpha = isHidden ? 0 : 1;
}

static constexpr const char* hideUiKey = "Hide_UI_key_oil34ds90";

bool DebugScreen::IsUIHidden() {
  return Engine::Preferences::Get().Int(hideUiKey) > 0;
}

// Objects in the first list are switched off; groups and images only become transparent and stay
// active. Showing them sets full opacity, whatever they had before, so only opaque ones belong in
// those lists.
void DebugScreen::SetUIHidden(bool isHidden) {
  Engine::Preferences::Get().Set(hideUiKey, isHidden ? 1 : 0);
  Engine::Preferences::Get().Save();
  for (auto& object : UISceneObjects) object->SetActive(!isHidden);
  for (auto& group : UIAlphaDisable) group->alpha = isHidden ? 0 : 1;
  for (auto& image : UIImageAlphaDisable) image->color.a = isHidden ? 0 : 1;
}

}  // namespace Vadirivu::Debug
