/*
 * Projects points onto a zip, and lets a zip that can be opened beckon after a pause in play.
 */
#include "puzzle/zips/zip.h"

namespace Vadirivu::ZipPuzzle::Zip {

float ZipLock::WorldPointToProgress(const Vector3& point) const {
  auto start = StartPoint(), way = EndPoint() - start;
  float length = glm::dot(way, way);
  // A point 1.5 along a zip of length 3 gives 4.5 / 9 = 0.5. A zip without length counts as open,
  // which avoids dividing by zero.
  return length > 0 ? std::clamp(glm::dot(point - start, way) / length, 0.f, 1.f) : 1;
}

Task<> BeckonWhenIdle(std::vector<Ref<ZipLock>> zips, std::function<bool()> isBusy, CancellationToken token) {
  constexpr double first = 6, next = 4;  // seconds
  auto now = [] { return Engine::FrameLoop::Get().Now(); };
  double due = now() + first;
  for (float pulled = 0;;) {
    co_await WaitUntil(
        [&] {
          float sum = 0;
          for (auto& zip : zips) sum += zip->Progress();
          // Any change in the summed progress starts the 6 seconds anew; after a beckoning it
          // takes 4.
          if (std::exchange(pulled, sum) != sum || isBusy()) due = now() + first;
          return now() > due;
        },
        token);
    auto free = std::ranges::find_if(zips, [](auto& zip) {
      return !zip->IsUnlocked() && !zip->IsHardBlocked() && zip->BlockPoint() >= 1;
    });
    if (free != zips.end()) (*free)->Beckon();
    due = now() + next;
  }
}

static const NamedComponent<SliderTag> tag("Zip.SliderTag");

}  // namespace Vadirivu::ZipPuzzle::Zip
