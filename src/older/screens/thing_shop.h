#pragma once

#include "older/challenge/progress.h"
#include "older/data/items.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"

namespace Vadirivu::Older {

/// Sells things to burst out of turn: two for gems, one for a film.
class ThingShop final : public ScreenView {
 public:
  /// Whether the player took one; then it is the next to burst, even if he leaves at once. After the first
  /// visit no hand beckons any more.
  Task<bool> Play(const ItemCatalogue& items, ChallengeProgress& progress, bool isAgain,
                  CancellationToken token);
  FIELDS_OF(ScreenView, common, rare, reward, buyCommon, buyRare, film, moreGems, close)

 private:
  struct Card {
    Ref<Engine::Image> icon;
    Ref<Engine::Label> name;
    FIELDS(icon, name)
  };
  void Refresh();
  bool Buy(int price);
  /// As long as it is open, one thing after the other draws the eye.
  Task<> Beckon(CancellationToken token);
  /// On the first visit a hand taps the first button.
  Task<> Introduce(CancellationToken token);

  Card common, rare, reward;
  Ref<BuyButtonView> buyCommon, buyRare;
  Ref<AdsButton> film, moreGems;
  Ref<ButtonView> close;
  int _commonPrice = 0, _rarePrice = 0;
};

}  // namespace Vadirivu::Older
