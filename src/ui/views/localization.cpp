/*
 * Looks up a key's text and writes it into a label, either on request or whenever the component is
 * switched on. With automatic updates a loop repeats this each second until the component is
 * switched off.
 */
#include "ui/views/localization.h"

#include "services/publisher/omb_kit_wrapper.h"

namespace Vadirivu::Sprocklet::LocalizatorText {

static const NamedComponent<LocalizationComponent> localized("Localized");

Engine::Label& LocalizationComponent::TextComponent() const {
  return localizationTarget ? *localizationTarget : Object().Get<Engine::Label>();
}

std::string LocalizationComponent::GetLocalization() const {
  return OmbKitWrapper::GetLocalizedString(key);
}
std::string LocalizationComponent::GetText(const std::string& before, const std::string& after) const {
  return before + GetLocalization() + after;
}

void LocalizationComponent::SetTextByKey(std::string newKey) {
  SetKey(std::move(newKey));
  TryLocalize();
}
void LocalizationComponent::SetTextByKey(std::string newKey, const std::string& before,
                                         const std::string& after) {
  // The key is kept for later calls, but `before` and `after` serve this one text.
  SetKey(std::move(newKey));
  TextComponent().text = GetText(before, after);
}

void LocalizationComponent::OnEnable() {
  // Without `isAuto` the updates don't start either, whatever `isAutoUpdate` says.
  if (!isAuto) return;
  TryLocalize();
  // Renewed before its token is taken, because the last switching off cancelled the old one.
  _untilDisabled.Restart();
  if (isAutoUpdate) KeepUpToDate(_untilDisabled.Token()).Forget();
}
Task<> LocalizationComponent::KeepUpToDate(CancellationToken t) const {
  for (;;) {
    // The loop has no exit of its own; cancelling the token here ends it.
    co_await Delay(1, t);
    TryLocalize();
  }
}

}  // namespace Vadirivu::Sprocklet::LocalizatorText
