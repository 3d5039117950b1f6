/*
 * Derives the buying order from the chain of unlocks, and finds the place where a building stands
 * from its id.
 */
#include "idle/data.h"

namespace Vadirivu::Idler {

std::vector<int> DataContainer::GetBuildingsUnlockQueue() const {
  std::vector<int> queue;
  // Stops at an id already queued, so a ring in the data ends: 4, 7, 4 gives 4 and 7.
  for (int id = startBuildingID; id >= 0 && std::ranges::count(queue, id) == 0;) {
    queue.push_back(id);
    auto next = std::ranges::find(contentUnlockQueue, id, &ContentContainer::onBuildingUnlocked);
    bool isLast = next == contentUnlockQueue.end() || next->buildingsToShow.empty();
    id = isLast ? -1 : next->buildingsToShow[0];
  }
  return queue;
}

SiteData Plan::SiteOf(int building, const SectionData** section) const {
  if (section) *section = nullptr;
  if (auto* site = sites.Find(building)) return *site;
  for (auto& colour : sections)
    for (auto& [name, id] : colour.sites) {
      auto* found = id == building ? this->section.Find(name) : nullptr;
      if (!found) continue;
      if (section) *section = &colour;
      // Shifts a copy, as the colours share one layout: with z 10, a body at y 2 comes to 12.
      auto site = *found;
      site.body.y += colour.z;
      for (auto& [zone, area] : site.zones) area.y += colour.z;
      for (auto& [point, place] : site.points) place.y += colour.z;
      for (auto& place : site.customers) place.y += colour.z;
      return site;
    }
  return {};
}

}  // namespace Vadirivu::Idler
