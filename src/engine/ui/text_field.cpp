/*
 * Lets the player edit a label's text, one field at a time. Begin subscribes to the typed letters,
 * Take changes _typed, and Enter or Leave ends it.
 */
#include "engine/ui/text_field.h"

#include "engine/input/input.h"

namespace Engine {

static const NamedComponent<TextField> textField("TextField");

/// The one that takes the letters.
static Ref<TextField>& Current() {
  static Ref<TextField> current;
  return current;
}

bool TextField::IsTyping() const {
  return Current() && Current() == *this;
}

void TextField::Begin() {
  if (IsTyping()) return;
  // The old field must leave while it is still the current one, or Leave would do nothing and its
  // text would not come back.
  Current()->Leave();
  Current() = *this;
  _before = _typed = label->text;
  _isFresh = true;
  _typing.Restart();
  Input::Get().wantsText = true;
  Input::Get().Typed.Subscribe(_typing.Token(), [this](auto& letters) { Take(letters); });
  Show();
  Begun.Raise();
}

void TextField::Take(const std::string& letters) {
  if (letters == "\n") return Enter();
  if (letters == "\x1b") return Leave();
  bool isFirst = std::exchange(_isFresh, false);
  if (letters == "\b") {
    // All bytes of the last letter.
    while (!_typed.empty() && (_typed.back() & 0xc0) == 0x80) _typed.pop_back();
    // Then the leading byte: of C3 A9, A9 goes above and C3 here.
    if (!_typed.empty()) _typed.pop_back();
  } else {
    if (isFirst && replaces) _typed.clear();
    _typed += letters;
  }
  Show();
}

void TextField::Show() const {
  label->text = _typed + "|";
}

void TextField::Enter() {
  if (!IsTyping()) return;
  // A copy, since a listener may call Begin again, which overwrites _typed.
  auto typed = _typed;
  Leave();
  Entered.Raise(typed);
}

void TextField::Leave() {
  if (!IsTyping()) return;
  Current() = {};
  _typing.Cancel();
  Input::Get().wantsText = false;
  label->text = _before;
}

}  // namespace Engine
