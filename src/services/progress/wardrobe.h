#pragma once

#include "framework/module.h"
#include "services/progress/shop_items.h"

namespace Vadirivu {

/// Which skins of bands the player has, and which one each colour wears. Each colour wears exactly one, and
/// what he has is never taken away.
///
///   Wardrobe::Unlock(CollectionType::Red, 3);                     // and wears it
///   Purse::Pay(Currency::Gems, price);                            // its save keeps both
///   ...
///   band.SetSkin(Wardrobe::Worn(CollectionType::Red));
///
/// It writes, but doesn't save: the code that gives a skin away saves it together with the payment.
class Wardrobe {
 public:
  using CollectionType = Tornquil::Shop::CollectionType;
  using State = Tornquil::Shop::ShopItemState;

  static State Get(CollectionType color, int skin);
  static bool Has(CollectionType color, int skin);
  /// False for what he has, and for skins of another version.
  static bool CanWin(CollectionType color, int skin);
  static int Worn(CollectionType color);

  /// He may wear a skin that he didn't have; then he has it.
  static void Wear(CollectionType color, int skin);
  /// Unlocks and wears it, and raises the signals. False when he can't win it, or can unlock it in the shop.
  static bool Unlock(CollectionType color, int skin);
  /// In all colours.
  static void UnlockAll(int skin);
  /// Sets the state of a skin that he can win. Else it does nothing.
  static void Mark(CollectionType color, int skin, State state);

  /// The skin bar has led to it once, though perhaps it was declined.
  static bool WasInFiller(CollectionType color, int skin);
  static void MarkInFiller(CollectionType color, int skin);

  /// The first that can still be won: with a `Collection` and a `SkinID`. Nothing when there is none.
  template <class List>
  static auto* FindLocked(const List& skins, bool wasInFiller = false) {
    auto found = std::ranges::find_if(skins, [=](auto& skin) {
      return Get(skin.Collection, skin.SkinID) == State::Locked &&
             WasInFiller(skin.Collection, skin.SkinID) == wasInFiller;
    });
    return found == skins.end() ? nullptr : &*found;
  }

  /// The free skin is worn at first. Older saves mark several skins as worn: only one of them stays so.
  static void Tidy(CollectionType color);

  static inline Signal<CollectionType, int> SkinUnlocked;
  /// Raised when a colour wears another skin than before.
  static inline Signal<CollectionType, int> SkinWorn;
};

}  // namespace Vadirivu
