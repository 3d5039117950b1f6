/*
 * Builds the whole text of a label anew on each write: numbers and times become strings first,
 * then go through `SetText`, which puts the prefix and postfix around them and replaces what stood
 * there.
 */
#include "ui/views/text_component.h"

namespace Vadirivu {

static const NamedComponent<UITextComponent> text("UITextComponent");

LabelWrapper::LabelWrapper(Engine::Label& label) : textComponent(label) {
  if (!textComponent) LogUnexpectedBehaviour("", label);
}

void LabelWrapper::SetText(const std::string& text, bool withPrefix, bool withPostfix) {
  TextComponent().text = (withPrefix ? prefix : "") + text + (withPostfix ? postfix : "");
}

/// Seven digits count, as in a float: whole numbers up to that are written plainly.
static std::string Written(double number) {
  // With an eighth digit before the point the exponent appears: 1234567 gives "1234567", but
  // 12345678 gives "1.234568E+07".
  return fmt::format("{:.7G}", static_cast<float>(number));
}

void LabelWrapper::SetNumber(double number, bool withPrefix, bool withPostfix) {
  SetText(Written(number), withPrefix, withPostfix);
}
void LabelWrapper::SetNumberWithSign(double number, bool withPrefix, bool withPostfix) {
  SetText((number >= 0 ? "+" : "") + Written(number), withPrefix, withPostfix);
}
void LabelWrapper::SetTime(TimeSpan time, const ClockParts& shown, bool withPrefix, bool withPostfix) {
  SetText(ToStringSmart(time, shown), withPrefix, withPostfix);
}

}  // namespace Vadirivu
