#pragma once

#include "ui/views/text_component.h"

namespace Vadirivu::Sprocklet::LocalizatorText {

/// Writes a label in the player's language. All texts are in `assets/services/texts/`.
///
///   "Label": { "size": 84 }, "Localized": { "key": "play" }
class LocalizationComponent : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;

  Engine::Label& TextComponent() const;
  LabelWrapper Text() const { return LabelWrapper(TextComponent()); }

  void TryLocalize() const { TextComponent().text = GetText(prefix, postfix); }
  std::string GetLocalization() const;
  std::string GetText(const std::string& before, const std::string& after) const;
  void SetTextByKey(std::string newKey);
  /// The next `TryLocalize` restores its own prefix and postfix.
  void SetTextByKey(std::string newKey, const std::string& before, const std::string& after);
  void SetKey(std::string newKey) { key = std::move(newKey); }
  const std::string& GetKey() const { return key; }

  FIELDS(key, isAuto, isAutoUpdate, postfix, prefix, localizationTarget)

 private:
  void OnEnable() override;
  void OnDisable() override { _untilDisabled.Cancel(); }
  Task<> KeepUpToDate(CancellationToken t) const;

  std::string key, postfix, prefix;
  bool isAuto = true;         // whenever it is switched on, or else only when code asks for it
  bool isAutoUpdate = false;  // and then every second
  Engine::OptionalRef<Engine::Label> localizationTarget;  // or else the label beside it
  CancellationSource _untilDisabled{Token()};
};

}  // namespace Vadirivu::Sprocklet::LocalizatorText
