/*
 * Holds the screen of the shop: pages, one of them visible, and a sample band that wears the
 * choice. A tab click goes to ChangePage, which shows the page and raises OnSelectItem with what
 * is chosen there; Select then dresses the band. A page gets its cells at the first call of
 * Items(), so code that must not fill one has to ask IsFilled first.
 */
#include "shop/screen.h"

#include "engine/ui/layout.h"
#include "services/progress/skins.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::UI {

static const NamedComponent<PageView> page("ShopPage");
static const NamedComponent<PagesView> pages("ShopPages");
static const NamedComponent<VarnShop> shop("SkinShop");
static const NamedComponent<VarnShopSplitter> splitter("SkinShopSplitter");

void PageView::OnInit() {
  items->ShowImmediately();
}

void PageView::Setup(int id, const UISettings::ShopTabData& tab, Fill finish) {
  ID = id;
  _collection = tab.collection;
  _type = tab.type;
  // The tab is copied, as this runs later, when the caller's may be gone.
  _fill = [this, tab, finish = std::move(finish)](ItemsView& items) {
    items.SetupItems(tab);
    // More skins than there is room for are drawn smaller.
    float room = Rect->Size().y, needed = items.Object().Get<Engine::GridLayout>().NaturalSize().y;
    // Measured after SetupItems, since the size depends on the cells. With room for 600 and 800
    // needed, the scale is 0.75.
    if (needed > room) items.Object().transform.SetLocalScale(room / needed);
    if (finish) finish(items);
  };
}

ItemsView& PageView::Items() const {
  // Emptied before it is called, so a call of Items() from within gets the cells and doesn't fill
  // them twice.
  if (auto fill = std::exchange(_fill, nullptr)) fill(*items);
  return *items;
}

PageView& PagesView::SetupPage(int id, const UISettings::ShopTabData& tab, PageView::Fill finish) {
  auto& page = pageTemplate.Clone(Object());
  page.Object().SetName(fmt::format("Page{}", id + 1));
  page.Init();
  page.Setup(id, tab, [this, &page, finish = std::move(finish)](ItemsView& items) {
    finish(items);
    // What is chosen until now, the player hasn't touched.
    items.OnClickAtLockedItem.Subscribe(Token(), [this] { OnClickAtLockedItem.Raise(); });
    // Where the pages share one choice, the others give theirs up before the signal goes on. Pages
    // without cells are left out, because Items() would fill them.
    items.OnSelectItem.Subscribe(Token(), [this, &page](int item) {
      if (onlyOneSelectedItem)
        for (auto& other : _pages)
          if (&*other != &page && other->IsFilled()) other->Items().UnselectSelectedItem();
      OnSelectItem.Raise(item, page.Collection());
    });
  });
  _pages.push_back(page);
  return page;
}

void PagesView::ChangePage(int id) {
  for (auto& page : _pages) {
    if (page->ID != id) {
      page->Hide();
      continue;
    }
    Sound::PlaySound(SoundType::ShopOpenTab);
    page->ShowImmediatelySafe();
    // Set before the signals, as V3's listener asks for the current page.
    _current = page;
    PageChanged.Raise(*page);
    OnSelectItem.Raise(page->Items().GetSelected(), page->Collection());
  }
}

void PagesView::ResetPages() {
  for (auto& page : _pages) page->Object().Destroy();
  _pages.clear();
  // It would otherwise refer to a destroyed page.
  _current = {};
}

bool PagesView::HasNew() const {
  return std::ranges::any_of(_pages, [](auto& page) { return page->Items().HasNew(); });
}

Task<UnlockedItem> PagesView::UnlockRandom(std::function<void(CollectionType, int)> book,
                                           CancellationToken token) {
  auto shown = std::ranges::find_if(_pages, [](auto& page) { return page->IsVisible(); });
  // With no page visible `book` isn't called, so nothing is paid, and isLast keeps the caller from
  // showing its buttons again.
  if (shown == _pages.end()) co_return UnlockedItem{-1, CollectionType::Blue, true};
  auto collection = (*shown)->Collection();
  co_return co_await (*shown)->Items().UnlockItem(
      [book = std::move(book), collection](int id) { book(collection, id); }, std::move(token));
}

void VarnShop::OnInit() {
  Tabs->OnTabClick.Subscribe(Token(), [this](int id) { Pages->ChangePage(id); });
  Pages->OnSelectItem.Subscribe(Token(),
                                [this](int id, CollectionType collection) { Select(id, collection); });
  rubber->Init();
  rubber->highlight->Activate();
}

void VarnShop::OnBeforeShow() {
  ScreenView::OnBeforeShow();
  // Choices that arrive until the screen is fully shown dress the band without effects.
  _isFirstSelect = true;
}
void VarnShop::OnAfterShow() {
  ScreenView::OnAfterShow();
  _isFirstSelect = false;
}
void VarnShop::OnDestroy() {
  RubberContainer->DisableAttention();
  ScreenView::OnDestroy();
}

void VarnShop::Celebrate() {
  Sound::PlaySound(SoundType::Congrats);
  Haptics::Play(HapticType::Success);
  confetti->Play();
  cheer->ShowImmediatelySafe();
  cheer->ShowInSpawnPoint();
}

void VarnShop::Select(int id, CollectionType collection) {
  if (id < 0) return;  // nothing is chosen on that page: the last one stays
  auto& name = Tornquil::Shop::SkinCollections::Of(collection).Find(id).itemName;
  skinName->text = name.empty() ? "" : OmbKitWrapper::GetLocalizedString(name);
  auto& worn = *rubber->collection;
  // The same skin in the same colour ends here, so going back to a page doesn't play the effects
  // again.
  if (worn.GetID() == static_cast<int>(collection) && worn.GetSkinID() == id) return;
  rubber->SetCollection(collection);
  rubber->collection->Set(id);
  if (_isFirstSelect) return;
  RubberContainer->DisableAttention();
  RubberContainer->EnableAttention(1);
  rubberFx->Play();
}

}  // namespace Vadirivu::VodavaVozazu::UI
