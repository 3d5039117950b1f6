/*
 * Finds free ids and default names and picks an index by weight, all by plain scans over spans
 * that stay unchanged.
 */
#include "shell/collections.h"

#include "toolkit/text.h"

namespace Vadirivu {

int FindNewId(std::span<const int> ids) {
  if (ids.empty()) return 0;
  int most = std::ranges::max(ids);
  // Distinct ids from -1 up without a gap: -1, 0, 1 are three, so 2 is free.
  if (std::ssize(ids) == most + 2) return most + 1;
  int id = 0;
  while (id < most && std::ranges::count(ids, id)) ++id;
  return id < most ? id : most + 1;
}

std::string FindDefaultName(std::span<const std::string> names, const std::string& prefix,
                            const std::string& between) {
  int number = 0;
  for (auto name : names) {
    if (name.find(prefix) == std::string::npos) continue;
    // An empty prefix would be found forever, as erasing it changes nothing.
    for (auto at = name.find(prefix); at != std::string::npos && !prefix.empty(); at = name.find(prefix))
      name.erase(at, prefix.size());
    number = std::max(number, ParseInt(name).value_or(-1) + 1);
  }
  return prefix + between + std::to_string(number);
}

int PickWeighted(std::span<const float> weights) {
  float sum = 0;
  for (float weight : weights) sum += std::max(weight, 0.f);
  // With weights 1, 0, 3 a draw of 2.5 passes the first, leaves 1.5 and ends at index 2.
  float left = Engine::Random::Get().Float(0, sum);
  int last = weights.empty() ? -1 : 0;  // when all weights are 0, the first
  for (int i = 0; i < std::ssize(weights); ++i) {
    float weight = weights[static_cast<std::size_t>(i)];
    if (weight <= 0) continue;
    last = i;  // rounding may leave a rest behind the last one
    if (left < weight) break;
    left -= weight;
  }
  return last;
}

}  // namespace Vadirivu
