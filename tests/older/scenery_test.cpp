/*
 * Checks how a crowd of figures is dealt its reactions and how the looks choose a palette from the
 * stored name.
 */
#include <set>

#include "engine/platform/preferences.h"
#include "older/crowd/crowd.h"
#include "older/level/looks.h"

namespace Vadirivu::Older {

TEST(OlderCrowd, OfAnySizeReactsEachInAnotherWay) {
  for (std::size_t figures : {0u, 1u, 3u, 6u, 9u}) {
    auto dealt = DealReactions(figures, 5);
    ASSERT_EQ(dealt.size(), figures);
    std::set<int> different(dealt.begin(), dealt.end());
    EXPECT_EQ(different.size(), std::min<std::size_t>(figures, 5));
    for (int reaction : dealt) EXPECT_TRUE(reaction >= 0 && reaction < 5) << reaction;
    if (figures == 0 || figures > 5) continue;
    // The last figure must get the smallest number that the others left over: if they hold 0 and
    // 2, it gets 1. Above five figures numbers repeat, so the rule isn't checked there.
    int lowest = 0;
    while (std::find(dealt.begin(), dealt.end() - 1, lowest) != dealt.end() - 1) ++lowest;
    EXPECT_EQ(dealt.back(), lowest) << "the one in front";
  }
}

TEST(OlderLooks, AnUnknownPaletteIsTheFirst) {
  Engine::Scene scene;
  auto& looks =
      Template<Looks>(
          Engine::ParseData(R"({ "components": { "Older.Looks": { "palettes": "older/palettes.json" } } })",
                            "looks"))
          .Clone(scene.Root());
  auto& stored = Engine::Preferences::Get();
  for (auto& [name, type] :
       {std::pair("", "Standard"), {"Matte", "Matte"}, {"Glass", "Standard"}, {"1", "Standard"}}) {
    // The name is read at each call of Palette, so one object serves all cases. A number such as
    // "1" isn't taken as an index.
    stored.Set("MaterialPalette", std::string(name));
    EXPECT_EQ(looks.Palette().type, type) << name;
  }
  stored.Delete("MaterialPalette");
}

}  // namespace Vadirivu::Older
