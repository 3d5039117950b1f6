/*
 * Looks up a config value by its name: it visits the fields and copies the one that matches.
 */
#include "services/publisher/game_config.h"

namespace Vadirivu {

namespace {

struct Finder final : Engine::FieldVisitor {
  explicit Finder(std::string_view key) : key(key) {}
  void Field(std::string_view name, Engine::AnyField value) override {
    // The field calls back `Integer`, `Floats` or `Text`, as its type needs, and that leaves a
    // copy in `found`. For an unknown key `found` stays empty.
    if (name == key) value.visit(*this, value.value);
  }
  void Integer(std::int64_t& value, int, bool) override { found = static_cast<int>(value); }
  void Floats(float* value, int) override { found = *value; }
  void Text(std::string& value) override { found = value; }

  std::string_view key;
  std::optional<Engine::Preferences::Value> found;
};

}  // namespace

std::optional<Engine::Preferences::Value> FindValue(OmbKitGameConfig& config, std::string_view key) {
  Finder finder(key);
  config.VisitFields(finder);
  return finder.found;
}

}  // namespace Vadirivu
