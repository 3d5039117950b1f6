#include "debug/screen.h"
#include "framework/living_features.h"

namespace Vadirivu::Debug {

static std::string searched;

struct Group {
  int count = 0;
  float age = 0;  // of the oldest
};

/// The running features, each below the one that started it. Equal ones share a line.
static const Rows rows("Features", [](Page& page) {
  AddSearch(page, "Features", searched);
  ListedDictionary<std::string, Group> groups;
  for (auto& feature : LivingFeatures()) {
    auto name = std::string(2 * static_cast<std::size_t>(feature.depth), ' ') + feature.name;
    if (name.ends_with("::Default")) name.erase(name.rfind("::"));
    if (name.find(searched) == name.npos) continue;
    groups.Add(name, {});
    auto& group = *groups.Find(name);
    group = {group.count + 1, std::max(group.age, feature.age)};
  }
  for (auto& [name, group] : groups)
    page.Fact(name, [group] {
      return fmt::format("{}{:.0f} s", group.count > 1 ? fmt::format("x{},  ", group.count) : "", group.age);
    });
});

}  // namespace Vadirivu::Debug
