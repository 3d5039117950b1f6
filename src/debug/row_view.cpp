/*
 * Shows one row of a debug page and carries input back to its value. Init connects the parts that
 * the row has, and their input ends in Set, which hands a text to the row's setter, raises
 * Answered with the refusal or an empty text, and refreshes. Refresh reads the value back, so the
 * row shows what was really accepted.
 */
#include "debug/row_view.h"

#include "engine/ui/layout.h"

namespace Vadirivu::Debug {

static const NamedComponent<MenuButton> menuButton("Debug.Button");
static const NamedComponent<RowView> rowView("Debug.Row");

void RowView::Init(Row row) {
  _row = std::move(row);
  Object().SetName(_row.Word());
  if (name) name->text = _row.name;
  if (button)
    button->Clicked.Subscribe(Token(), [this] {
      Pressed.Raise();
      Set("");
    });
  if (less) less->Clicked.Subscribe(Token(), [this] { Add(-1); });
  if (more) more->Clicked.Subscribe(Token(), [this] { Add(1); });
  if (field) field->Entered.Subscribe(Token(), [this](auto& text) { Set(text); });
  if (toggle)
    toggle->OnValueChange.Subscribe(Token(), [this](bool isOn) {
      // Refresh moves the toggle too, which raises this same signal; without the flag, showing a
      // value would also set it.
      if (!_isRefreshing) Set(isOn ? "on" : "off");
    });
  if (auto* grid = choices->TryGet<Engine::GridLayout>()) {
    // All in one line, or four per line, or three when they are long.
    auto count = static_cast<int>(_row.choices.size());
    grid->columns = count <= 6 ? count : 4;
    auto longest = std::ranges::max(_row.choices, {}, &std::string::size).size();
    // Seven choices get four columns. With a longest text of 12 letters that makes 48 and stays;
    // with 13 it makes 52, so there are three.
    if (grid->columns > 3 && longest * static_cast<std::size_t>(grid->columns) > 50) grid->columns = 3;
    auto columns = static_cast<float>(grid->columns);
    // Makes the cells and the gaps between them fill the width: 320 wide with gaps of 10 and three
    // columns gives 330 / 3 - 10 = 100.
    grid->cell.x = (choices->Get<Engine::Rectangle>().Width() + grid->spacing.x) / columns - grid->spacing.x;
  }
  for (auto& text : _row.choices) {
    auto& made = choice.Clone(*choices);
    made.Object().SetName(_row.Word() + text);
    made.sign->text = text;
    // The text is kept by reference, so the choices of _row must not change after this.
    made.Clicked.Subscribe(Token(), [this, &text] { Set(text); });
    _choices.push_back(made);
  }
  Refresh();
}

void RowView::Set(const std::string& value) {
  std::string refusal;
  try {
    // A setter refuses a value by throwing; the message becomes the answer.
    _row.set(value);
  } catch (const std::exception& error) {
    refusal = error.what();
  }
  Answered.Raise(refusal);
  Refresh();
}

void RowView::Add(int step) {
  // Nine digits are enough to bring back any float exactly, and still print 0.1 + 1 as 1.1.
  Set(fmt::format("{:.9g}", std::strtod(_row.get().c_str(), nullptr) + step));
}

void RowView::Refresh() {
  auto shown = _row.get();
  // The menu refreshes its rows in each frame, which would otherwise overwrite what is being
  // typed.
  if (value && !(field && field->IsTyping())) value->text = shown;
  for (std::size_t i = 0; i < _choices.size(); ++i) _choices[i]->Mark(_row.choices[i] == shown);
  _isRefreshing = true;
  if (toggle) toggle->SetValueImmediately(shown == "on");
  _isRefreshing = false;
}

}  // namespace Vadirivu::Debug
