/*
 * Gives debugging and scripts a hand on skins: a page whose button and number row change the
 * wardrobe and save at once, and two facts that answer as text. The first fact counts in the
 * wardrobe, the second looks at the bands on the board.
 */
#include "engine/script/script.h"
#include "puzzle/level/game.h"
#include "services/debug/rows.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"
#include "services/saving/saver.h"

namespace Vadirivu::Debug {

namespace {

using Tornquil::Shop::allCollections;

void UnlockAllSkins() {
  for (auto& collection : Tornquil::Shop::SkinCollections::All())
    for (auto& skin : collection->skins)
      Wardrobe::Mark(collection->collectionType, skin.id, Wardrobe::State::Unlocked);
  Saver().Save();
}

const Rows skins("Skins", [](Page& page) {
  page.Button("All skins", UnlockAllSkins);
  // The row shows the skin of the first colour but writes to all of them, so colours that wore
  // different skins agree after one edit.
  page.Number(
      "Worn skin", [] { return Wardrobe::Worn(allCollections[0]); },
      [](int skin) {
        for (auto color : allCollections) Wardrobe::Wear(color, skin);
        Saver().Save();
      });
});

const Engine::Script::Fact ownedSkins("skins", [] {  // that the player has, without the free ones
  std::ptrdiff_t count = 0;
  for (auto& collection : Tornquil::Shop::SkinCollections::All())
    count += std::ranges::count_if(collection->skins, [&](auto& skin) {
      // Counted per collection: a skin owned in two of them adds two.
      return skin.id > 0 && Wardrobe::Has(collection->collectionType, skin.id);
    });
  return std::to_string(count);
});

const Engine::Script::Fact dressed("dressed",
                                   [] {  // bands of the board that wear another skin than the free one
                                     auto& rubbers = VodavaVozazu::Board().rubbers;
                                     return std::to_string(std::ranges::count_if(rubbers, [](auto& rubber) {
                                       return rubber->view->collection->GetSkinID() > 0;
                                     }));
                                   });

}  // namespace

}  // namespace Vadirivu::Debug
