#include <set>

#include "debug/screen.h"
#include "engine/platform/preferences.h"
#include "services/publisher/omb_kit.h"
#include "services/remote/remote_value.h"

// The remote values, and with them the variants of features that this player has. A changed value stays until
// the program has another version.

namespace Vadirivu::Debug {

namespace {

using Form = AnyRemoteValue::Form;

/// In one line, as JSON may come in several.
std::string ToText(const Form& form) {
  auto text = std::visit([](auto& value) { return fmt::format("{}", value); }, form);
  for (std::size_t end; (end = text.find('\n')) != text.npos;)
    text.replace(end, text.find_first_not_of(" \n", end) - end, " ");
  return text;
}

void Store(const std::string& key, Form form) {
  auto& store = Engine::Preferences::Get();
  store.Set(key, std::move(form));
  store.Save();
  for (auto* value : AnyRemoteValue::All())
    if (value->key == key) value->Read();
}

void AddValue(Page& page, const std::string& key) {
  auto get = [key] { return ToText(*AnyRemoteValue::Find(key)); };
  auto form = AnyRemoteValue::Find(key);
  if (std::holds_alternative<std::string>(*form)) {
    page.Text(key, get, [key](auto& text) { Store(key, text); });
  } else {
    bool isWhole = std::holds_alternative<int>(*form);
    page.Number(
        key, [get] { return std::strtod(get().c_str(), nullptr); },
        [key, isWhole](double number) {
          Store(key, isWhole ? Form(static_cast<int>(number)) : Form(static_cast<float>(number)));
        });
  }
}

std::string searched;

const Rows remote("Remote", [](Page& page) {
  AddSearch(page, "Remote", searched);
  std::set<std::string> keys;
  for (auto* value : AnyRemoteValue::All()) keys.insert(value->key);
  for (auto& [key, value] : OmbKit::Get().gameConfig) keys.insert(key);
  for (auto& key : keys)
    if (key.find(searched) != key.npos) AddValue(page, key);
});

}  // namespace

}  // namespace Vadirivu::Debug
