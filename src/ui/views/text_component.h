#pragma once

#include "engine/ui/label.h"
#include "framework/module.h"
#include "toolkit/text.h"

namespace Vadirivu {

/// Writes a label with words before and after its text: "Level 12".
class LabelWrapper {
 public:
  LabelWrapper() = default;
  explicit LabelWrapper(Engine::Label& label);
  virtual ~LabelWrapper() = default;

  virtual Engine::Label& TextComponent() const { return *textComponent; }
  const std::string& Text() const { return TextComponent().text; }

  void SetText(const std::string& text, bool withPrefix = true, bool withPostfix = true);
  void SetRawText(const std::string& text) { SetText(text, false, false); }
  void SetNumber(double number, bool withPrefix = true, bool withPostfix = true);
  void SetRawNumber(double number) { SetNumber(number, false, false); }
  /// "+5", "+0", "-5".
  void SetNumberWithSign(double number, bool withPrefix = true, bool withPostfix = true);
  void SetTime(TimeSpan time, const ClockParts& shown = {}, bool withPrefix = true, bool withPostfix = true);
  void Clear() { TextComponent().text.clear(); }
  void SetPrefix(std::string text) { prefix = std::move(text); }
  void SetPostfix(std::string text) { postfix = std::move(text); }

  FIELDS(textComponent, prefix, postfix)

 protected:
  Engine::OptionalRef<Engine::Label> textComponent;
  std::string prefix, postfix;
};

/// The same as a component; by default it writes the label on its object, even before that was ever shown.
class UITextComponent : public Engine::Component, public LabelWrapper {
 public:
  static constexpr bool isNeeded = false;
  void VisitFields(Engine::FieldVisitor& visitor) { LabelWrapper::VisitFields(visitor); }
  Engine::Label& TextComponent() const override {
    return textComponent ? *textComponent : Object().Get<Engine::Label>();
  }
};

}  // namespace Vadirivu
