/*
 * Runs a visit to the shop in three variants on a common base. OnBeforeLoop fills tabs and pages
 * from the presets and subscribes, the variant's AsyncShopVersionLoop waits for clicks, and
 * OnAfterLoop hides what was shown. A chosen skin comes from the pages' signal to SelectItem,
 * which dresses the board, changes the wardrobe and saves. A random skin goes through
 * UnlockRandom, where booking, payment and saving happen in one callback before the draw is seen.
 * The variants differ in their buttons, in what a choice reaches and in how a skin is booked.
 */
#include "engine/core/at_end.h"
#include "puzzle/level/game.h"
#include "services/progress/purse.h"
#include "services/progress/reward_states.h"
#include "services/progress/wardrobe.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "shop/screen.h"
#include "ui/views/screen_loop.h"
#include "ui/widgets/counters.h"

// A visit to the shop, until it is closed. The bands on the board wear a chosen skin at once.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::UIVarnShop {

using namespace UI;
using Tornquil::RemoteConfig::RemoteConfig, Tornquil::RemoteConfig::UIConfig,
    Tornquil::RemoteConfig::LevelConfig;
using PageType = Vadirivu::UI::ShopPageType;

struct Settings {
  ToolKit::RewardedKey rewarded, rareRewarded;
  ToolKit::EventKey shopLoaded, shopOpenSkin, shopOpenRareSkin, shopClosed, randomUnlockByGemsClicked;
  ToolKit::SoftCurrencyKey gemsSoftCurrency;
  bool keepsPage = false;  // from one visit to the next
  FIELDS(keepsPage, rewarded, rareRewarded, shopLoaded, shopOpenSkin, shopOpenRareSkin, shopClosed,
         randomUnlockByGemsClicked, gemsSoftCurrency)
};

static int GetGemsPrice() {
  return RemoteConfig::GetConfig<LevelConfig>().ShopGemsForRandomUnlock;
}

/// All bands of the board in this colour, or in any. Neon ones shine as before.
static void DressLevel(std::optional<CollectionType> collection, int skin) {
  for (auto& rubber : Board().rubbers) {
    auto& worn = *rubber->view->collection;
    bool isMeant = !collection || worn.GetID() == static_cast<int>(*collection);
    if (isMeant && rubber->view->SpecialSkinId() < 0) worn.Set(skin);
  }
}

// A variant's loop returns Success when the shop is closed by its button and Failed when the token
// is cancelled. The fields outlive a visit: that is how _page can bring back the last page when
// keepsPage is set.
class DefaultProcessorBase : public ScreenLoopProcessorBase<IAsyncLoopProcessor<>, VarnShopSplitter> {
 protected:
  virtual Task<LoopResult> AsyncShopVersionLoop(CancellationToken token) = 0;
  virtual void SetupScreen();
  /// That unlock a random skin.
  virtual std::vector<View*> Buttons() = 0;
  virtual void RefreshButtons() {}
  // Refreshed before it is shown, so that a button doesn't appear with the look of an older
  // balance.
  void SetButtons(bool areShown) {
    if (areShown) RefreshButtons();
    for (auto* button : Buttons()) SetShowInLoop(*button, areShown);
  }
  /// The page that was opened may still have locked ones.
  virtual void OnPage(bool hasLocked) { SetButtons(hasLocked); }
  /// Leads on from a locked skin.
  virtual View& GetRewardButton() = 0;
  virtual void SelectItem(int id, CollectionType collection);
  /// Makes it the player's. The code that takes the payment saves.
  virtual void Book(CollectionType collection, int id) { Wardrobe::Wear(collection, id); }

  VarnShop& Shop() { return *_screen; }

  /// After a film; saved before the random choice is shown.
  static Task<bool> ShowFilm(AdsButton& button, std::string event, CancellationToken token) {
    // Without a full film it ends here with false, before the event, and the callers give nothing.
    if (!co_await button.AsyncWatch(token)) co_return false;
    OmbKitWrapper::TrackEvent(event);
    co_return true;
  }
  /// Without a price, a film has paid. The tabs stay shut meanwhile.
  Task<UnlockedItem> UnlockRandom(int price, CancellationToken token) {
    // Besides shutting the tabs, this tells V3's SelectItem that a draw is running. The guard
    // below opens them again on every way out, also when the await throws.
    Shop().Tabs->IgnoreInputs = true;
    Engine::AtEnd open([tabs = Shop().Tabs] { tabs->IgnoreInputs = false; });
    SetButtons(false);
    Shop().CloseBtn->Hide();
    // Skin, payment and save follow each other without an await, so no save can hold one without
    // the other. It is called only once a locked cell has been found: a page without one costs
    // nothing. A price of 0 leaves the purse alone.
    auto book = [this, price](CollectionType collection, int id) {
      Book(collection, id);
      if (price > 0) Purse::Pay(Currency::Gems, price, settings->gemsSoftCurrency);
      Saver().Save();
    };
    auto unlocked = co_await Shop().Pages->UnlockRandom(book, token);
    Shop().CloseBtn->Show();
    // After the last locked skin the buttons stay away, as there is nothing left to draw.
    if (!unlocked.isLast) SetButtons(true);
    // Stricter than isLast: a skin that is still being filled isn't Locked, but keeps the page
    // from being complete, so there is no party yet.
    if (Shop().Pages->Current().Items().IsComplete()) Shop().Celebrate();
    co_return unlocked;
  }

  static const std::vector<UISettings::ShopTabData>& Presets() {
    return UISettings::I().GetShopTabPresets(RemoteConfig::GetConfig<UIConfig>().ShopVersion);
  }

  Asset<Settings> settings;
  FIELDS(settings)

 private:
  void TidyWardrobe(CollectionType collection) const;
  void OnTabClicked(int id);

  void OnInit() override {
    _screen = Screen().CurrentScreen();
    _screen->HideEnded.Subscribe(Token(), [this] { Clear(); });
  }
  /// What it shows, fades with it: so it goes only then, or when the next visit is quicker.
  void Clear() {
    Shop().Tabs->ResetTabs();
    Shop().Pages->ResetPages();
  }
  // The loop runs under the screen's token, like the subscriptions of OnBeforeLoop, so they end
  // together.
  Task<LoopResult> AsyncLoop(AsyncTokenEXT) override { return AsyncShopVersionLoop(ScreenToken()); }
  Task<> OnBeforeLoop(AsyncTokenEXT t) override;
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT t) override;

  Ref<VarnShop> _screen;
  RubberFillerSequenceState _fillerSkinState;
  bool _hasFillerSkin = false, _hidesGems = false;
  int _page = 0;
};

void DefaultProcessorBase::TidyWardrobe(CollectionType collection) const {
  // Tidied first and marked afterwards, so the skin that is being filled ends as LockedByFiller
  // whatever the tidying made of it. Other colours are only tidied.
  Wardrobe::Tidy(collection);
  auto& filled = _fillerSkinState.Reward;
  if (_hasFillerSkin && filled.Collection == collection)
    Wardrobe::Mark(filled.Collection, filled.SkinID, ShopItemState::LockedByFiller);
}

void DefaultProcessorBase::SetupScreen() {
  int id = 0;
  for (auto& tab : Presets()) {
    Shop().Tabs->AddTab(id).SetupIcon(tab.icon).SetupName(OmbKitWrapper::GetLocalizedString(tab.name));
    TidyWardrobe(tab.collection);
    // A page has the same number as its tab, which is how a click finds it. The callback runs when
    // the page's cells are first asked for and reads the wardrobe as it is then, which is why the
    // tidying comes before. It keeps a reference to the preset, so the preset has to outlive the
    // page.
    Shop().Pages->SetupPage(id++, tab, [this, &tab](ItemsView& items) {
      std::vector<ItemStateData> states;
      for (int id : tab.skins) states.push_back({id, Wardrobe::Get(tab.collection, id)});
      items.SetupItemsStates(states);
      // Value is the filled part, but the missing part is wanted here: a Value of 0.3 goes in as
      // 0.7, and the cell turns it back into 0.3 for its filler.
      items.SetupFillableItems(1 - _fillerSkinState.Value);
      items.SetupUnlockDuration(RemoteConfig::GetConfig<UIConfig>().ShopRandomRewardAnimationDuration);
    });
  }
  Saver().Save();
}

void DefaultProcessorBase::SelectItem(int id, CollectionType collection) {
  // ChangePage sends -1 for a page on which nothing is chosen.
  if (id < 0) return;
  // Opening a page also brings its choice here, so the board is dressed even if the skin is worn
  // already. Only the wardrobe and the save are spared then.
  DressLevel(collection, id);
  if (Wardrobe::Worn(collection) == id) return;
  Wardrobe::Wear(collection, id);
  Saver().Save();
}

void DefaultProcessorBase::OnTabClicked(int id) {
  _page = id;
  auto page = std::ranges::find(Shop().Pages->All(), id, [](auto& page) { return page->ID; });
  // An unknown page counts as one without locked skins, so its buttons are hidden.
  OnPage(page != Shop().Pages->All().end() && (*page)->Items().HasLocked());
}

Task<> DefaultProcessorBase::OnBeforeLoop(AsyncTokenEXT t) {
  co_await ScreenLoopProcessorBase::OnBeforeLoop(t);
  // Read before SetupScreen, which needs it for the wardrobe and the fillers. Without a saved
  // state the old struct stays as it was, so TidyWardrobe asks _hasFillerSkin before it believes
  // it.
  _hasFillerSkin = Saver().Has<std::string>(SaverKeys::PuzzleSkinFillerSequenceState);
  if (_hasFillerSkin)
    ToolKit::Deserialize(_fillerSkinState, Saver(), SaverKeys::PuzzleSkinFillerSequenceState);
  OmbKitWrapper::TrackEvent(settings->shopLoaded);

  auto& shop = Shop();
  Clear();
  ShowInLoop(shop);
  SetupScreen();
  ShowAll(*shop.Pages, *shop.CloseBtn, *shop.RubberContainer);
  // Asked before the counter is shown, or the answer would be lost. OnAfterLoop hides it only if
  // it was hidden before the visit.
  _hidesGems = !Counters().GemCounter().IsVisible();
  ShowInLoop(Counters().GemCounter());
  shop.Pages->OnSelectItem.Subscribe(
      ScreenToken(), [this](int id, CollectionType collection) { SelectItem(id, collection); });
  shop.Tabs->OnTabClick.Subscribe(ScreenToken(), [this](int id) { OnTabClicked(id); });
  shop.Pages->OnClickAtLockedItem.Subscribe(ScreenToken(), [this] {
    // Switched off first, so that another tap on a locked skin starts it anew.
    GetRewardButton().DisableAttention();
    GetRewardButton().EnableAttention(1);
  });
  int page = settings->keepsPage ? _page : 0;
  shop.Tabs->SetupStart(page);
  // The page changes before OnTabClicked, because V3's OnPage looks at the current one. The
  // subscriptions are in place by now, so the choice of the first page reaches SelectItem too.
  shop.Pages->ChangePage(page);
  OnTabClicked(page);
}

Task<> DefaultProcessorBase::OnAfterLoop(LoopResult result, AsyncTokenEXT t) {
  co_await ScreenLoopProcessorBase::OnAfterLoop(result, t);
  OmbKitWrapper::TrackEvent(settings->shopClosed);
  auto& shop = Shop();
  HideAll(shop, *shop.Pages, *shop.CloseBtn, *shop.RubberContainer);
  if (_hidesGems) HideInLoop(Counters().GemCounter());
  shop.RubberContainer->DisableAttention();
  SetButtons(false);
}

/// For a film.
namespace V1 {

class Processor final : public DefaultProcessorBase {
  AdsButton& Reward() { return *Shop().UnlockBtnByReward_AVersion; }

  Task<LoopResult> AsyncShopVersionLoop(CancellationToken token) override {
    while (!token.IsCancelled()) {
      // The result is the place of the clicked button among the arguments: 0 is the film, 1
      // closes.
      if (co_await UIHelper::AsyncWaitForClick(token, Reward(), *Shop().CloseBtn) == 1)
        co_return LoopResult::Success;
      if (co_await ShowFilm(Reward(), settings->shopOpenSkin, token)) co_await UnlockRandom(0, token);
    }
    co_return LoopResult::Failed;
  }
  void SetupScreen() override {
    Reward().Offer(settings->rewarded, ScreenToken());
    DefaultProcessorBase::SetupScreen();
  }
  std::vector<View*> Buttons() override { return {&Reward()}; }
  View& GetRewardButton() override { return Reward(); }
};

static const NamedComponent<Processor> loop("Shop.V1");

}  // namespace V1

/// Also for gems.
namespace V2 {

class Processor : public DefaultProcessorBase {
 protected:
  AdsButton& Reward() { return *Shop().UnlockBtnByReward_BVersion; }
  BuyButtonView& Gems() { return *Shop().UnlockBtnByGems_BVersion; }

  Task<LoopResult> AsyncShopVersionLoop(CancellationToken token) override {
    while (!token.IsCancelled()) {
      int clicked = co_await UIHelper::AsyncWaitForClick(token, Reward(), Gems(), *Shop().CloseBtn);
      if (clicked == 2) co_return LoopResult::Success;
      co_await (clicked == 0 ? UnlockForFilm(token) : UnlockForGems(token));
    }
    co_return LoopResult::Failed;
  }
  Task<> UnlockForFilm(CancellationToken token) {
    if (co_await ShowFilm(Reward(), settings->shopOpenSkin, token)) co_await UnlockRandom(0, token);
  }
  Task<> UnlockForGems(CancellationToken token) {
    OmbKitWrapper::TrackEvent(settings->randomUnlockByGemsClicked);
    // The price is read once, so the check and the payment use the same number even if the config
    // changes during the draw.
    if (int price = GetGemsPrice(); Purse::Get(Currency::Gems) >= price) co_await UnlockRandom(price, token);
  }

  void SetupScreen() override {
    Reward().Offer(settings->rewarded, ScreenToken());
    Gems().SetPriceText(fmt::format("<sprite=0>{}", GetGemsPrice()));
    DefaultProcessorBase::SetupScreen();
  }
  // With a price of 100 and a balance of 80 the gem button is shown inactive and takes no clicks.
  // SetButtons calls this each time the buttons come back, so a purchase that leaves too little
  // shows at once.
  void RefreshButtons() override {
    bool isEnough = Purse::Get(Currency::Gems) >= GetGemsPrice();
    isEnough ? Gems().ShowActive() : Gems().ShowInactive();
    Gems().SetInteractable(isEnough);
  }
  std::vector<View*> Buttons() override { return {&Reward(), &Gems()}; }
  View& GetRewardButton() override { return Reward(); }
};

static const NamedComponent<Processor> loop("Shop.V2");

}  // namespace V2

/// One skin for all colours, and pages of rare skins, which an offer has to unlock first.
namespace V3 {

// Keeps the skin that is looked at in _selectedID, apart from the one that is worn, since a rare
// skin can be chosen before it is the player's.
class Processor final : public V2::Processor {
  AdsButton& Rare() { return *Shop().UnlockRareBtn_CVersion; }

  Task<LoopResult> AsyncShopVersionLoop(CancellationToken token) override {
    while (!token.IsCancelled()) {
      // The rare button moves the others along: gems are 2 and closing is 3 here, so the loop of
      // V2 can't be used as it is.
      int clicked = co_await UIHelper::AsyncWaitForClick(token, Reward(), Rare(), Gems(), *Shop().CloseBtn);
      if (clicked == 3) co_return LoopResult::Success;
      co_await (clicked == 0   ? UnlockForFilm(token)
                : clicked == 1 ? UnlockRare(token)
                               : UnlockForGems(token));
    }
    co_return LoopResult::Failed;
  }
  Task<> UnlockRare(CancellationToken token) {
    if (!co_await ShowFilm(Rare(), settings->shopOpenRareSkin, token)) co_return;
    // Wears the skin first: the ticks and dots are then set from the wardrobe, and in the other
    // order would show the state before the film.
    SelectInAll(_selectedID);
    MarkWorn();
    RefreshDots();
    HideInLoop(Rare());
  }

  void SetupScreen() override {
    Rare().Offer(settings->rareRewarded, ScreenToken());
    // The rare button isn't among Buttons(), so SetButtons(false) passes it by at the end of a
    // visit. It goes with the screen's token.
    ScreenToken().OnCancel([this] { HideInLoop(Rare()); });
    V2::Processor::SetupScreen();
    RefreshDots();
  }
  // Needs the tabs and pages to exist, so it follows the base's SetupScreen. It asks for the cells
  // of each page, which fills them all now and not at their first opening.
  void RefreshDots() {
    for (auto& page : Shop().Pages->All()) {
      Shop().Tabs->Find(page->ID).SetRedDotActive(page->Items().HasNew());
      page->Items().AttendNew();
    }
  }
  View& GetRewardButton() override {
    return Shop().Pages->Current().PageType() == PageType::Rare ? Rare() : Reward();
  }

  // A tab click brings no colour. Red can stand for the others, as SelectInAll and Book write a
  // skin to all of them.
  void OnPage(bool) override { ShowForPage(_selectedID, CollectionType::Red); }
  /// Nothing is sold where nothing is locked.
  void ShowForPage(int id, CollectionType collection) {
    auto& page = Shop().Pages->Current();
    auto type = page.PageType();
    SetShowInLoop(*Shop().RareContainer, type == PageType::Rare);
    SetShowInLoop(*Shop().EpicContainer, type == PageType::Epic);
    SetButtons(type == PageType::Default && page.Items().HasLocked());
    // With no skin looked at yet, the rare button stays as it was.
    if (id >= 0)
      SetShowInLoop(Rare(),
                    type == PageType::Rare && Wardrobe::Get(collection, id) == ShopItemState::ReadyToUnlock);
  }

  void SelectItem(int id, CollectionType collection) override {
    // The draw also ends in a choice. Showing the page's buttons then would bring them back while
    // UnlockRandom keeps them hidden.
    if (!Shop().Tabs->IgnoreInputs) ShowForPage(id, collection);
    if (id < 0) return;
    _selectedID = id;
    // A skin that isn't the player's only moves the shop's sample band. MarkWorn takes the tick
    // back from its cell, and neither the board nor the wardrobe changes.
    Wardrobe::Has(collection, id) ? SelectInAll(id) : MarkWorn();
  }
  void MarkWorn() {
    for (auto& page : Shop().Pages->All()) page->Items().MarkWorn(Wardrobe::Worn(page->Collection()));
  }
  void SelectInAll(int id) {
    if (id < 0) return;
    DressLevel({}, id);
    for (auto color : Tornquil::Shop::allCollections)
      if (Wardrobe::Worn(color) != id) Wardrobe::Wear(color, id);
    Saver().Save();
  }
  void Book(CollectionType, int id) override {
    for (auto color : Tornquil::Shop::allCollections) Wardrobe::Wear(color, id);
  }

  int _selectedID = -1;
};

static const NamedComponent<Processor> loop("Shop.V3");

}  // namespace V3

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::UIVarnShop
