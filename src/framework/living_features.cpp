/*
 * Keeps a record of each started feature until it ends, and builds a tree of who started whom from
 * the records. A FeatureStart marks its feature as the current one while it exists, so starts
 * nested inside it are recorded under that feature. LivingFeatures joins the records by their
 * numbers into a list with depths, which the script command prints.
 */
#include "framework/living_features.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <unordered_map>

#include "engine/core/log.h"
#include "engine/scene/template.h"
#include "engine/script/script.h"

namespace Vadirivu {

namespace {

// The starter is kept as a number, since its address could be used anew after it has ended; its
// type stays for the name.
struct Start {
  int number, starter;  // counted from 1; 0 is nobody
  const std::type_info* starterType;
  double time;
};

/// Never freed: features still end when the program does.
std::unordered_map<const Engine::Component*, Start>& Starts() {
  static auto& starts = *new std::unordered_map<const Engine::Component*, Start>;
  return starts;
}

int lastNumber = 0, current = 0;
const std::type_info* currentType = nullptr;

/// "Pin::Connector::Default" for its class.
std::string ShortName(const std::type_info* type) {
  if (!type) return "nobody";
  auto name = Engine::NameOf(*type);
  // Each prefix is tried once, in this order, so several can go from one name:
  // "Shared::Pin::Default::Processor" becomes "Pin::Default".
  for (std::string_view before : {"Vadirivu::", "VodavaVozazu::", "Sprocklet::", "Shared::"})
    if (name.starts_with(before)) name.erase(0, before.size());
  for (std::string_view behind : {"::Processor"})
    if (name.ends_with(behind)) name.erase(name.size() - behind.size());
  return name;
}

}  // namespace

FeatureStart::FeatureStart(Engine::Component& feature) : _outer(current), _outerType(currentType) {
  // Recorded before current changes. If feature 1 starts 2 and then 3, both get starter 1, as the
  // destructor for 2 has set current back.
  Starts()[&feature] = {++lastNumber, current, currentType, Engine::FrameLoop::Get().UnscaledNow()};
  current = lastNumber;
  currentType = &typeid(feature);
}
// Runs also when a start throws, so later features aren't put under the failed one.
FeatureStart::~FeatureStart() {
  current = _outer;
  currentType = _outerType;
}
void FeatureStart::End(const Engine::Component& feature) {
  Starts().erase(&feature);
}

std::string LivingFeature::Describe() const {
  return fmt::format("{:{}}{}, {:.1f} s, by {}: {}", "", 2 * depth, name, age, starter,
                     feature->Object().Path());
}

std::vector<LivingFeature> LivingFeatures(FeatureOrder order, const Engine::Component* below) {
  using Entry = std::pair<const Engine::Component*, Start>;
  std::map<int, Entry> living;  // in the order in which they were started
  for (auto& entry : Starts()) living.emplace(entry.second.number, entry);
  std::map<int, std::vector<const Entry*>> startedBy;
  for (auto& [number, entry] : living) {
    // Without below, a feature whose starter has ended moves to the top. Key 0 is free for these
    // roots, because numbers start at 1.
    bool isTop = below ? entry.first == below : !living.contains(entry.second.starter);
    if (isTop) startedBy[0].push_back(&entry);
    if (entry.second.starter) startedBy[entry.second.starter].push_back(&entry);
  }

  std::vector<LivingFeature> listed;
  double now = Engine::FrameLoop::Get().UnscaledNow();
  auto list = [&](auto& self, int starter, int depth) -> void {
    for (auto* entry : startedBy[starter]) {
      auto& [feature, start] = *entry;
      auto& type = typeid(*feature);
      LivingFeature line{const_cast<Engine::Component*>(feature), ShortName(&type),
                         ShortName(start.starterType), static_cast<float>(now - start.time), depth};
      if (order == FeatureOrder::FromRoot) listed.push_back(line);
      self(self, start.number, depth + 1);
      // If 1 started 2 and 3, this order gives 2, 3, 1: siblings stay in the order of their start.
      if (order == FeatureOrder::FromLeaves) listed.push_back(std::move(line));
    }
  };
  list(list, 0, 0);
  return listed;
}

static Engine::Task<> Print(Engine::Script::Words words) {
  for (auto& feature : LivingFeatures()) {
    auto line = feature.Describe();
    // The word is sought in the whole line, so it also matches a starter or a path.
    if (words.empty() || line.find(words[0]) != line.npos) std::puts(line.c_str());
  }
  co_return;
}
static const Engine::Script::Command features("features",
                                              "[WORD]: lists the features that live, or those with the word",
                                              Print);

}  // namespace Vadirivu
