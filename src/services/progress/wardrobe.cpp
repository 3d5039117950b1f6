/*
 * Keeps which skins the player has and which one each colour wears. This is stored twice, as a
 * state for each skin and as the worn id for each colour; Wear writes both so that they agree, and
 * Unlock and Tidy go through it. Skins outside the catalogue don't count as owned and can't be
 * won. Nothing here calls Save, so that is left to the caller.
 */
#include "services/progress/wardrobe.h"

#include "services/progress/skins.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

using Tornquil::Shop::SkinCollections;

/// Of each colour. A new player has it, though nobody has written so.
constexpr int freeSkin = 0;

/// Other versions have other skins.
static bool IsKnown(Wardrobe::CollectionType color, int skin) {
  return SkinCollections::Of(color).Find(skin).id >= 0;
}

static void Write(Wardrobe::CollectionType color, int skin, Wardrobe::State state) {
  Saver().Serialize(static_cast<int>(state), SaverKeys::GetShopItemStateKey(color, skin));
}

static Wardrobe::State Read(Wardrobe::CollectionType color, int skin) {
  return static_cast<Wardrobe::State>(Saver().Deserialize(SaverKeys::GetShopItemStateKey(color, skin), 0));
}

Wardrobe::State Wardrobe::Get(CollectionType color, int skin) {
  auto state = Read(color, skin);
  // Without a saved state the free skin reads as locked, so its state is worked out from what is
  // worn.
  if (skin != freeSkin || state != State::Locked) return state;
  return Worn(color) == freeSkin ? State::Selected : State::Unlocked;
}
bool Wardrobe::Has(CollectionType color, int skin) {
  auto state = Get(color, skin);
  return IsKnown(color, skin) && (state == State::Unlocked || state == State::Selected);
}
bool Wardrobe::CanWin(CollectionType color, int skin) {
  return IsKnown(color, skin) && !Has(color, skin);
}
int Wardrobe::Worn(CollectionType color) {
  int skin = Saver().Deserialize(SaverKeys::GetCollectionSkinKey(color), freeSkin);
  return IsKnown(color, skin) ? skin : freeSkin;
}

void Wardrobe::Wear(CollectionType color, int skin) {
  // Read before the new id is written: the old skin has to be unmarked, and SkinWorn is raised
  // only for a real change.
  int worn = Worn(color);
  if (worn != skin) Write(color, worn, State::Unlocked);
  for (auto& other : SkinCollections::Of(color).skins)
    if (other.id != skin && Get(color, other.id) == State::Selected) Write(color, other.id, State::Unlocked);
  Write(color, skin, State::Selected);
  Saver().Serialize(skin, SaverKeys::GetCollectionSkinKey(color));
  if (worn != skin) SkinWorn.Raise(color, skin);
}

bool Wardrobe::Unlock(CollectionType color, int skin) {
  // CanWin also accepts a skin that is ReadyToUnlock, so it is turned away separately.
  if (!CanWin(color, skin) || Get(color, skin) == State::ReadyToUnlock) return false;
  Wear(color, skin);
  SkinUnlocked.Raise(color, skin);
  return true;
}
void Wardrobe::UnlockAll(int skin) {
  for (auto color : Tornquil::Shop::allCollections) Unlock(color, skin);
}
void Wardrobe::Mark(CollectionType color, int skin, State state) {
  // Once the skin is owned nothing is written, so a late mark can't lock it again.
  if (CanWin(color, skin)) Write(color, skin, state);
}

bool Wardrobe::WasInFiller(CollectionType color, int skin) {
  return Saver().Deserialize(SaverKeys::GetShopItemUsedInFillerKey(color, skin), false);
}
void Wardrobe::MarkInFiller(CollectionType color, int skin) {
  Saver().Serialize(true, SaverKeys::GetShopItemUsedInFillerKey(color, skin));
}

// Uses Read because Get would report an unwritten free skin as selected. If 0 is stored as worn
// but only 4 is marked, 4 is put on; if 2 is worn and both 2 and 5 are marked, 2 stays and Wear
// unmarks 5.
void Wardrobe::Tidy(CollectionType color) {
  int worn = Worn(color), last = -1;
  for (auto& skin : SkinCollections::Of(color).skins)
    if (Read(color, skin.id) == State::Selected) last = skin.id;
  // Just reading which skin is worn stores 0. So a 0 doesn't count against a skin that is marked as worn.
  bool isMarked = Read(color, worn) == State::Selected;
  Wear(color, isMarked || last < 0 ? worn : last);
}

}  // namespace Vadirivu
