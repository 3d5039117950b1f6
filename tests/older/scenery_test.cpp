#include <set>

#include "older/crowd/crowd.h"

namespace Vadirivu::Older {

TEST(OlderCrowd, OfAnySizeReactsEachInAnotherWay) {
  for (std::size_t figures : {0u, 1u, 3u, 6u, 9u}) {
    auto dealt = DealReactions(figures, 5);
    ASSERT_EQ(dealt.size(), figures);
    std::set<int> different(dealt.begin(), dealt.end());
    EXPECT_EQ(different.size(), std::min<std::size_t>(figures, 5));
    for (int reaction : dealt) EXPECT_TRUE(reaction >= 0 && reaction < 5) << reaction;
    if (figures == 0 || figures > 5) continue;
    int lowest = 0;
    while (std::find(dealt.begin(), dealt.end() - 1, lowest) != dealt.end() - 1) ++lowest;
    EXPECT_EQ(dealt.back(), lowest) << "the one in front";
  }
}

}  // namespace Vadirivu::Older
