#pragma once

#include "engine/tween/tween.h"
#include "framework/module.h"
#include "services/progress/shop_items.h"

namespace Vadirivu {

/// Flies the icons of a currency to its counter. A flight ends with its tween.
class IGemsTransporter : public Engine::Component {
 public:
  static constexpr bool isNeeded = false;
  virtual float Duration() const { return 0; }
  /// From its start point; to one side only, or to both.
  virtual Engine::Tween TransportGem(bool /*isOnlyLeft*/) { return {}; }
  virtual Engine::Tween TransportGem(const Vector3& /*from*/) { return {}; }
  virtual Engine::Tween TransportHammer() { return {}; }
};

// A reward is paid and saved at once. Its icons fly afterwards, and the counter follows as they land. Each
// task ends with the last of them.

namespace Helpers {

struct RewardsHelper {
  class GemsHelper {
   public:
    /// The income is reported to the publisher, unless the key is empty.
    GemsHelper(IGemsTransporter& transporter, std::string trackIncomeEventKey)
        : _transporter(transporter), _trackIncomeEventKey(std::move(trackIncomeEventKey)) {}

    Task<> AsyncAddGems(int amount, int animatedGems, float delayBetweenGems, CancellationToken token = {});
    /// Of gems that are paid already.
    Task<> AsyncAnimateGemsAddition(int amount, int animatedGems, float delayBetweenGems,
                                    CancellationToken token = {});

   private:
    Ref<IGemsTransporter> _transporter;
    std::string _trackIncomeEventKey;
  };

  class HammersHelper {
   public:
    HammersHelper(IGemsTransporter& transporter, std::string trackIncomeEventKey)
        : _transporter(transporter), _trackIncomeEventKey(std::move(trackIncomeEventKey)) {}

    Task<> AsyncAddHammers(int amount, CancellationToken token = {});

   private:
    Ref<IGemsTransporter> _transporter;
    std::string _trackIncomeEventKey;
  };
};

}  // namespace Helpers

struct GlobalHelper {
  /// From a point of the screen, where the reward was shown.
  static Task<> AsyncAddGems(IGemsTransporter& transporter, Vector3 from, int count, int animatedGems,
                             std::string eventKey, float delayBetweenGems);
  /// Of gems that are paid already; the first sets out so many seconds later.
  static Task<> AsyncFlyGems(IGemsTransporter& transporter, Vector3 from, int count, int animatedGems,
                             float delayBetweenGems, float later = 0);
};

namespace ChestUtility {

/// The skins that a tab of the shop sells, in its order.
struct ShopTab {
  Tornquil::Shop::CollectionType Collection{};
  std::vector<int> SkinIds;
};

struct LockedSkin {
  bool isFound = false;
  Tornquil::Shop::CollectionType Collection{};
  int SkinID = -1;
  int Position = -1;  // how many skins before it are no longer locked
  bool operator==(const LockedSkin&) const = default;
};

struct Helper {
  /// The next skin that a chest can give: the one with the fewest unlocked skins before it; of equal ones,
  /// the first.
  static LockedSkin TryGetLockedRubberSkin(const std::vector<ShopTab>& tabs);
  static LockedSkin TryGetLockedSkinForCollection(const ShopTab& tab);
};

/// Shows what the best chest holds, on a view with `SetupBestReward`.
template <class TView>
void ShowGemsReward(TView& bestReward, int gems) {
  bestReward.Show();
  bestReward.SetupBestReward(gems);
}
template <class TView>
void ShowSkinReward(TView& bestReward, Tornquil::Shop::CollectionType collection, int skinId) {
  bestReward.Show();
  bestReward.SetupBestReward(collection, skinId);
}

NAMED_ENUM(ChestType, Wood, Red, Gold, Violet)

/// One of the chests of a view that has several looks.
template <class TView>
struct UIChest {
  Ref<TView> view;

  void SetupView(ChestType type) { view->SetupChest(static_cast<int>(type)); }
  Engine::Tween Show() { return view->Show(); }
  Engine::Tween Hide() { return view->Hide(); }
  Task<> AsyncOpen(CancellationToken token) { return view->Chest().AsyncOpen(std::move(token)); }
};

/// Shows a chest and opens it. The caller hides it.
template <class TView>
Task<UIChest<TView>> OpenChestAsync(TView& view, ChestType type, CancellationToken token) {
  UIChest<TView> chest{view};
  chest.SetupView(type);
  co_await chest.Show().WaitForEnd(token);
  co_await chest.AsyncOpen(token);
  co_return chest;
}

}  // namespace ChestUtility

}  // namespace Vadirivu
