#include "puzzle/zips/zip.h"

namespace Vadirivu::ZipPuzzle::Zip {

float ZipLock::WorldPointToProgress(const Vector3& point) const {
  auto start = StartPoint(), way = EndPoint() - start;
  float length = glm::dot(way, way);
  return length > 0 ? std::clamp(glm::dot(point - start, way) / length, 0.f, 1.f) : 1;
}

void BeckonNext(const std::vector<Ref<ZipLock>>& zips) {
  auto next = std::ranges::find_if(
      zips, [](auto& zip) { return !zip->IsUnlocked() && !zip->IsHardBlocked() && zip->BlockPoint() >= 1; });
  if (next != zips.end()) (*next)->Beckon();
}

static const NamedComponent<SliderTag> tag("Zip.SliderTag");

}  // namespace Vadirivu::ZipPuzzle::Zip
