#pragma once

#include "puzzle/band/view/view.h"
#include "services/progress/shop_items.h"
#include "ui/views/ui_main.h"
#include "ui/widgets/filler.h"
#include "ui/widgets/looks.h"
#include "ui/widgets/ui_settings.h"

// The cells of a page of the shop. They only show what they are given:
//
//   items->SetupItems(tab);
//   items->SetupItemsStates({{0, ShopItemState::Unlocked}, {3, ShopItemState::Selected}});
//   items->OnSelectItem.Subscribe(Token(), [](int skin) { Wear(skin); });

namespace Vadirivu::VodavaVozazu::UI {

using Tornquil::Shop::CollectionType, Tornquil::Shop::ShopItemState;
using Vadirivu::UI::UISettings;

struct ItemStateData {
  int ID = 0;
  ShopItemState state{};
};

class ItemView : public ButtonView {
 public:
  int ID = -1;
  /// What it was before it was chosen.
  ShopItemState PreviousState = ShopItemState::Locked;
  ShopItemState State() const { return _state; }
  bool IsLocked() const { return _state == ShopItemState::Locked; }

  void Setup(CollectionType collection, int id, int openLevel);
  void SetupState(ShopItemState state);
  /// How much of it is still missing.
  void SetupFillerValue(float left) { filler->SetupStartValue(1 - left, false); }
  void SetRedDotActive(bool isActive) { SetShowInLoop(*redDot, isActive); }
  Engine::Tween AnimateHighlight(float seconds);
  Engine::Tween Rotate();

  Signal<> OnClickAtLockedItem;

  FIELDS_OF(ButtonView, looks, icon, preview, previewRoot, previewTurn, filler, redDot, highlighter,
            openLevel)

 protected:
  void OnInit() override;
  void OnClick(const Engine::PointerEvent& event) override;

 private:
  void ShowPreview();

  Looks<ShopItemState> looks;
  Engine::OptionalRef<Engine::Image> icon;  // the skin as a picture,
  Ref<Rubber::View::IProcessor> preview;    // or on a band, which turns while it is chosen
  Ref<SceneObject> previewRoot;
  Engine::OptionalRef<RotateAnimator> previewTurn;
  Ref<Filler> filler;
  Ref<View> redDot;
  Ref<Engine::Image> highlighter;
  Engine::OptionalRef<Engine::Label> openLevel;

  ShopItemState _state = ShopItemState::Locked;
  Engine::OwnedTween _punch{Token()}, _highlight{Token()}, _turn{Token()};
};

/// The outcome of unlocking a random skin.
struct UnlockedItem {
  int ID = -1;  // there was none
  CollectionType collection = CollectionType::Blue;
  bool isLast = false;  // nothing is locked any more
};

class ItemsView : public View {
 public:
  void SetupItems(const UISettings::ShopTabData& tab);
  void SetupItemsStates(const std::vector<ItemStateData>& states);
  void SetupFillableItems(float value) const;
  void SetupUnlockDuration(float seconds) { unlockDuration = seconds; }

  /// Choosing the same skin again notifies nobody.
  void SelectItem(ItemView& item);
  void UnselectSelectedItem();
  /// Only the skin that the player wears has the tick, whatever he has looked at.
  void MarkWorn(int skin);
  int GetSelected() const;  // or -1
  bool HasNew() const;
  bool HasLocked() const;
  /// All are the player's.
  bool IsComplete() const;
  void AttendNew() const;

  /// A frame runs over the locked cells, stops at a random one and chooses it. `book` is called with it
  /// before anything moves: then it is the player's, whatever happens meanwhile.
  Task<UnlockedItem> UnlockItem(std::function<void(int id)> book, CancellationToken token);

  Signal<int> OnSelectItem;
  Signal<> OnClickAtLockedItem;

  const std::vector<Ref<ItemView>>& All() const { return _items; }

  FIELDS_OF(View, itemTemplate, isMixed, startFrequency, endFrequency, unlockDuration)

 private:
  struct Step {
    ItemView& item;
    float delay;
  };
  std::vector<Step> PlanRoulette(const std::vector<ItemView*>& locked) const;
  std::vector<ItemView*> Those(ShopItemState state) const;

  Template<ItemView> itemTemplate;
  bool isMixed = false;  // each cell has a colour by chance, and none is chosen by itself
  float startFrequency = 0.08f, endFrequency = 0.4f;  // seconds from cell to cell
  float unlockDuration = 3;                           // for nine locked cells

  CollectionType _collection{};
  std::vector<Ref<ItemView>> _items;
};

}  // namespace Vadirivu::VodavaVozazu::UI
