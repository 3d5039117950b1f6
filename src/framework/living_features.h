#pragma once

#include <string>
#include <typeinfo>
#include <vector>

#include "engine/scene/scene.h"

// Which features are running, since when, and what has started them: for the debug menu, for scripts
// (`features Pin`), and for finding out why something still runs.
//
//   for (auto& feature : LivingFeatures()) Print(feature.Describe());
//   for (auto* pin : LivingFeatures<Pin::IProcessor>(FeatureOrder::FromLeaves)) pin->Dispose();

namespace Vadirivu {

enum class FeatureOrder { FromRoot, FromLeaves };

struct LivingFeature {
  Engine::Component* feature;
  std::string name;  // "Pin::Connector::Default"
  std::string
      starter;  // the feature in whose start this one was started, also when that has ended; or nobody
  float age;    // seconds, also while the game stands still
  int depth;    // how many of those that live stand above it, each started by the next

  /// "  Pin::Connector::Default, 12.3 s, by Pin::Default: Level/Pins/Pin"
  std::string Describe() const;
};

/// From the root each comes before those that it has started, from the leaves after them. With `below`, only
/// it and what it has started.
std::vector<LivingFeature> LivingFeatures(FeatureOrder order = FeatureOrder::FromRoot,
                                          const Engine::Component* below = nullptr);

/// Only those that are a T.
template <class T>
std::vector<T*> LivingFeatures(FeatureOrder order = FeatureOrder::FromRoot,
                               const Engine::Component* below = nullptr) {
  std::vector<T*> found;
  for (auto& living : LivingFeatures(order, below))
    if (auto* feature = dynamic_cast<T*>(living.feature)) found.push_back(feature);
  return found;
}

/// Exists while a feature is being started.
class FeatureStart {
 public:
  explicit FeatureStart(Engine::Component& feature);
  FeatureStart(const FeatureStart&) = delete;
  ~FeatureStart();
  static void End(const Engine::Component& feature);

 private:
  int _outer;
  const std::type_info* _outerType;
};

}  // namespace Vadirivu
