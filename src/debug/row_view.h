#pragma once

#include "debug/toggle.h"
#include "engine/ui/label.h"
#include "engine/ui/text_field.h"
#include "services/debug/rows.h"

namespace Vadirivu::Debug {

/// A plain button that also works while the game stands still.
class MenuButton final : public Engine::Component, public Engine::PointerListener {
 public:
  Ref<Engine::Label> sign;
  Ref<Engine::Image> plate;
  Color color, pressedColor, markedColor;
  Signal<> Clicked;
  void Mark(bool isMarked) {
    if (std::exchange(_isMarked, isMarked) != isMarked) Paint();
  }
  FIELDS(sign, plate, color, pressedColor, markedColor)

 private:
  void PointerDown(const Engine::PointerEvent&) override { plate->color = pressedColor; }
  void PointerUp(const Engine::PointerEvent&) override { Paint(); }
  void PointerClick(const Engine::PointerEvent&) override { Clicked.Raise(); }
  void Paint() { plate->color = _isMarked ? markedColor : color; }
  bool _isMarked = false;
};

/// A row on the screen. Each kind has only the parts that it needs.
class RowView final : public Engine::Component {
 public:
  void Init(Row row);
  /// Shows the value as it is now.
  void Refresh();
  Signal<> Pressed;                     // only a button
  Signal<const std::string&> Answered;  // why a value has been refused, or nothing

  FIELDS(name, value, toggle, field, button, less, more, choices, choice)

 private:
  void Set(const std::string& value);
  void Add(int step);

  Engine::OptionalRef<Engine::Label> name, value;
  Engine::OptionalRef<UIBuilder::UIToggle> toggle;
  Engine::OptionalRef<Engine::TextField> field;
  Engine::OptionalRef<MenuButton> button, less, more;
  Ref<SceneObject> choices;
  Template<MenuButton> choice;

  Row _row;
  std::vector<Ref<MenuButton>> _choices;
  bool _isRefreshing = false;
};

}  // namespace Vadirivu::Debug
