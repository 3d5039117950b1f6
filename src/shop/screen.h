#pragma once

#include "engine/render/particles.h"
#include "shop/items.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/ads_button.h"
#include "ui/widgets/announcers.h"
#include "ui/widgets/tabs.h"

// The shop for skins of bands: a page for each colour, and above them the skin that was chosen last.

namespace Vadirivu::VodavaVozazu::UI {

class PageView : public View {
 public:
  int ID = 0;
  CollectionType Collection() const { return _collection; }
  Vadirivu::UI::ShopPageType PageType() const { return _type; }
  /// Whoever asks first fills the page: all pages at once would take longer than a frame.
  ItemsView& Items() const;
  bool IsFilled() const { return !_fill; }
  using Fill = std::function<void(ItemsView& items)>;
  void Setup(int id, const UISettings::ShopTabData& tab, Fill finish = {});

  FIELDS_OF(View, items)

 protected:
  void OnInit() override;

 private:
  Ref<ItemsView> items;
  CollectionType _collection{};
  Vadirivu::UI::ShopPageType _type{};
  mutable Fill _fill;
};

/// One page is there at a time.
class PagesView : public View {
 public:
  /// `finish` tells what is owned and chosen, once the page is filled.
  PageView& SetupPage(int id, const UISettings::ShopTabData& tab, PageView::Fill finish);
  /// Raised with the chosen skin, or with -1 for none.
  void ChangePage(int id);
  void ResetPages();
  PageView& Current() const { return *_current; }
  const std::vector<Ref<PageView>>& All() const { return _pages; }
  bool HasNew() const;
  /// On the page that is there.
  Task<UnlockedItem> UnlockRandom(std::function<void(CollectionType, int id)> book, CancellationToken token);

  Signal<int, CollectionType> OnSelectItem;
  Signal<PageView&> PageChanged;
  Signal<> OnClickAtLockedItem;

  FIELDS_OF(View, pageTemplate, onlyOneSelectedItem)

 private:
  Template<PageView> pageTemplate;
  bool onlyOneSelectedItem = false;  // on all pages together
  std::vector<Ref<PageView>> _pages;
  Ref<PageView> _current;
};

class VarnShop : public ScreenView {
 public:
  Ref<Vadirivu::Tabs> Tabs;
  Ref<PagesView> Pages;
  Ref<ButtonView> CloseBtn;
  Ref<View> RareContainer, EpicContainer;
  // The three variants of the shop: skins for a film; also for gems; and rare skins besides.
  Ref<AdsButton> UnlockBtnByReward_AVersion, UnlockBtnByReward_BVersion, UnlockRareBtn_CVersion;
  Ref<BuyButtonView> UnlockBtnByGems_BVersion;
  Ref<View> RubberContainer;
  FIELDS_OF(ScreenView, Tabs, Pages, CloseBtn, RareContainer, EpicContainer, UnlockBtnByReward_AVersion,
            UnlockBtnByReward_BVersion, UnlockBtnByGems_BVersion, UnlockRareBtn_CVersion, RubberContainer,
            rubber, skinName, rubberFx, cheer, confetti)

  /// All bands of a colour are the player's.
  void Celebrate();

  /// On show above.
  Rubber::View::IProcessor& Rubber() const { return *rubber; }

 protected:
  void OnInit() override;
  void OnBeforeShow() override;
  void OnAfterShow() override;
  void OnDestroy() override;

 private:
  void Select(int id, CollectionType collection);

  Ref<Rubber::View::IProcessor> rubber;
  Ref<Engine::Label> skinName;
  Engine::OptionalRef<Engine::ParticleSystem> rubberFx, confetti;
  Engine::OptionalRef<TextAnnouncer> cheer;
  bool _isFirstSelect = true;  // what is chosen while it opens is no news
};
using VarnShopSplitter = ScreenSplitter<VarnShop>;

}  // namespace Vadirivu::VodavaVozazu::UI
