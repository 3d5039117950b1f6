/*
 * Runs the cells of a shop page: a cell turns its state into looks, and the page makes the cells,
 * spreads states over them, keeps the choice and draws a random locked one. SetupItems has to come
 * first, since it makes the cells and leaves them locked; SetupItemsStates then puts in what the
 * player has. Changes go through SetupState, which remembers the state before, so that a choice
 * can be taken back. The draw fixes and books its winner before the first light, and ends by
 * choosing that cell as a tap would.
 */
#include "shop/items.h"

#include "engine/input/input.h"
#include "services/progress/skins.h"
#include "services/progress/wardrobe.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::VodavaVozazu::UI {

using enum ShopItemState;

static const NamedComponent<ItemView> itemView("ShopItem");
static const NamedComponent<ItemsView> itemsView("ShopItems");

// ReadyToUnlock counts too, so such a cell can be chosen, shows its band and doesn't keep the page
// from being complete. Locked, LockedByFiller and Fillable don't count.
static bool IsOwned(ShopItemState state) {
  return state == Unlocked || state == Selected || state == ReadyToUnlock;
}

void ItemView::OnInit() {
  preview->Init();
  filler->Init();
  filler->ShowImmediately();
  highlighter->color = highlighter->color.WithAlpha(0);
}

void ItemView::Setup(CollectionType collection, int id, int level) {
  ID = id;
  auto& picture = Tornquil::Shop::SkinCollections::Of(collection).Find(id).icon;
  if (icon) icon->sprite = picture;
  filler->SetupSprite(picture);
  preview->SetCollection(collection);
  preview->collection->Set(id);
  if (openLevel) {
    // The level is -1 for a skin without one, which hides the label. SetupState asks whether the
    // label is active, so Setup has to run before it.
    openLevel->Object().SetActive(level >= 1);
    openLevel->text = OmbKitWrapper::GetLocalizedString("level", level);
  }
}

void ItemView::SetupState(ShopItemState state) {
  // Setting the same state twice must not touch PreviousState: a second Selected would overwrite
  // it with Selected, and SelectItem could no longer put the cell back.
  if (state != _state) PreviousState = _state;
  _state = state;
  // One that waits for a film looks like the player's own.
  looks.Show(state == ReadyToUnlock ? Unlocked : state == LockedByFiller ? Locked : state);
  if (icon) {
    // A locked one is paler, but shows what it is: something to look forward to.
    icon->Object().SetActive(state != Fillable);
    bool isLevelBelow = openLevel && openLevel->Object().IsActive() && !IsOwned(state);
    icon->Object().transform.SetLocalScale(isLevelBelow ? 0.75f : 1);
    icon->color = IsOwned(state) ? Engine::Color{1, 1, 1, 1} : Engine::Color{1, 1, 1, 0.6f};
  }
  if (previewRoot) ShowPreview();
}

void ItemView::ShowPreview() {
  previewRoot->SetActive(IsOwned(_state));
  if (!IsOwned(_state)) return;
  preview->Refresh();
  if (!previewTurn) return;
  previewTurn->SetEnabled(_state == Selected);
  if (_state != Selected) previewTurn->Object().transform.SetLocalRotation({1, 0, 0, 0});
}

Engine::Tween ItemView::AnimateHighlight(float seconds) {
  highlighter->Object().SetActive(true);
  highlighter->color = highlighter->color.WithAlpha(1);
  // It goes late, so a draw that slows down is never without a light.
  _highlight = TweenTo(*highlighter, &Engine::Image::color, highlighter->color.WithAlpha(0), seconds)
                   .SetEase(Engine::Ease::InSine);
  return _highlight;
}

Engine::Tween ItemView::Rotate() {
  auto& root = GetRotateRoot();
  root.SetLocalRotation({1, 0, 0, 0});
  _turn = Engine::LocalTurnTo(root, {0, -360, 0}, 1).SetEase(Engine::Ease::OutElastic);
  return _turn;
}

void ItemView::OnClick(const Engine::PointerEvent& event) {
  ButtonView::OnClick(event);
  if (_state == Unlocked || _state == Selected) {
    // Back to full size first: a quick second tap would otherwise punch from the scale that the
    // first one had reached.
    GetScaleRoot().SetLocalScale(1);
    _punch = Engine::PunchScale(GetScaleRoot(), Vector3(0.08f), 0.4f);
  }
  if (_state == Locked || _state == LockedByFiller) OnClickAtLockedItem.Raise();
}

void ItemsView::SetupItems(const UISettings::ShopTabData& tab) {
  _collection = tab.collection;
  for (int id : tab.skins) {
    auto& item = itemTemplate.Clone(Object());
    if (&item == &None<ItemView>()) return;  // its data is damaged
    item.Object().SetName(fmt::format("Skin{}", id));
    item.Init();
    auto color = isMixed ? static_cast<CollectionType>(Random::Get().Int(0, 4)) : _collection;
    auto* level = tab.openLevels.Find(id);
    item.Setup(color, id, level ? *level : -1);
    item.OnClickAtLockedItem.Subscribe(Token(), [this] { OnClickAtLockedItem.Raise(); });
    item.OnClickEvent.Subscribe(Token(), [this, &item] {
      // The state is read at the tap, so a cell that is unlocked later can be chosen without a new
      // subscription.
      IsOwned(item.State()) ? SelectItem(item) : Haptics::Play(HapticType::MediumImpact);
    });
    item.SetupState(Locked);
    item.ShowImmediately();
    _items.push_back(item);
  }
  if (!isMixed && !_items.empty()) SelectItem(*_items[0]);
}

void ItemsView::SetupItemsStates(const std::vector<ItemStateData>& states) {
  if (states.empty()) return;
  for (auto& item : _items) {
    auto found = std::ranges::find(states, item->ID, &ItemStateData::ID);
    if (found == states.end()) continue;
    // Selected goes through SelectItem, so the first cell, chosen by SetupItems, gives up its
    // place. Set directly, two cells would be chosen at once. Cells without an entry keep their
    // state.
    found->state == Selected ? SelectItem(*item) : item->SetupState(found->state);
  }
  // Looked up after the loop, when the new states are in. With nothing Locked and a single
  // LockedByFiller left, that one becomes Fillable.
  auto filled = Those(LockedByFiller);
  if (!HasLocked() && filled.size() == 1) filled[0]->SetupState(Fillable);
}

void ItemsView::SetupFillableItems(float value) const {
  for (auto& item : _items)
    if (item->State() == LockedByFiller || item->State() == Fillable) item->SetupFillerValue(value);
}

void ItemsView::SelectItem(ItemView& chosen) {
  for (auto& item : _items) {
    if (item->State() != Selected) continue;
    if (&*item == &chosen) return item->SetupState(Selected);
    // A cell that went straight from Locked to Selected, like the winner of a draw, is the
    // player's by now, so it must not fall back to Locked. One that was ReadyToUnlock does go back
    // to that.
    item->SetupState(item->PreviousState == Locked ? Unlocked : item->PreviousState);
  }
  chosen.SetupState(Selected);
  OnSelectItem.Raise(chosen.ID);
}

void ItemsView::UnselectSelectedItem() {
  for (auto* item : Those(Selected)) item->SetupState(Unlocked);
}

// Raises no signal, unlike SelectItem, because V3 calls it while it handles OnSelectItem. A cell
// that loses the tick takes its state from the wardrobe, not from PreviousState.
void ItemsView::MarkWorn(int skin) {
  for (auto& item : _items) {
    if (item->ID == skin)
      item->SetupState(Selected);
    else if (item->State() == Selected)
      item->SetupState(Wardrobe::Get(_collection, item->ID));
  }
}

std::vector<ItemView*> ItemsView::Those(ShopItemState state) const {
  std::vector<ItemView*> found;
  for (auto& item : _items)
    if (item->State() == state) found.push_back(&*item);
  return found;
}
int ItemsView::GetSelected() const {
  auto selected = Those(Selected);
  return selected.empty() ? -1 : selected[0]->ID;
}
bool ItemsView::HasNew() const {
  return !Those(ReadyToUnlock).empty();
}
bool ItemsView::HasLocked() const {
  return !Those(Locked).empty();
}
bool ItemsView::IsComplete() const {
  return std::ranges::all_of(_items, [](auto& item) { return IsOwned(item->State()); });
}
void ItemsView::AttendNew() const {
  for (auto& item : _items) item->SetRedDotActive(item->State() == ReadyToUnlock);
}

// Draws the whole run beforehand; its last step is the winner. With unlockDuration 3 and six
// locked cells the total is 3 / 9 * 6 = 2 s, and the delays grow from startFrequency towards
// endFrequency. Fewer than two cells give no steps, as the rule against the same cell twice in a
// row would never let the loop end. The floor of 0.01 s keeps elapsed growing even if both
// frequencies are 0.
std::vector<ItemsView::Step> ItemsView::PlanRoulette(const std::vector<ItemView*>& locked) const {
  std::vector<Step> steps;
  float total = unlockDuration / 9 * static_cast<float>(locked.size());
  if (locked.size() < 2) return steps;
  for (float elapsed = 0; elapsed < total;) {
    auto* item = Random::Get().Pick(locked);
    if (!steps.empty() && item == &steps.back().item) continue;
    float delay = Engine::Between(startFrequency, endFrequency, elapsed / total, Engine::Ease::InOutSine);
    steps.push_back({*item, std::max(delay, 0.01f)});
    elapsed += steps.back().delay;
  }
  return steps;
}

Task<UnlockedItem> ItemsView::UnlockItem(std::function<void(int)> book, CancellationToken token) {
  auto locked = Those(Locked), filled = Those(LockedByFiller);
  if (locked.empty()) co_return UnlockedItem{-1, _collection, false};
  auto steps = PlanRoulette(locked);
  auto& won = steps.empty() ? *locked[0] : steps.back().item;
  bool isLast = locked.size() == 1;
  book(won.ID);

  // A touch ends the draw.
  bool isTouched = false;
  // The callback writes to the local isTouched, so it gets a source of its own, declared after
  // that variable and destroyed before it.
  CancellationSource drawing(token);
  Engine::EachFrame(Phase::Update, drawing.Token(), [&isTouched] {
    isTouched |= std::ranges::count(Engine::Input::Get().Touches(), Engine::TouchPhase::Began,
                                    &Engine::Touch::phase) > 0;
  });
  for (auto& [item, delay] : steps) {
    item.AnimateHighlight(0.5f);
    Sound::PlaySound(SoundType::ShopSlot);
    double end = Engine::FrameLoop::Get().Now() + delay;
    co_await WaitUntil([&] { return isTouched || Engine::FrameLoop::Get().Now() >= end; }, token);
    if (isTouched) break;
  }
  SelectItem(won);
  if (isLast && !filled.empty()) filled[0]->SetupState(Fillable);
  Sound::PlaySound(SoundType::ShopUnlock);
  auto highlight = won.AnimateHighlight(0.5f);
  auto turn = won.Rotate();
  // The touch that ended the draw must not skip the winner's turn as well; that takes a new one.
  isTouched = false;
  co_await WaitUntil([&] { return isTouched || (!turn.IsPlaying() && !highlight.IsPlaying()); }, token);
  Wardrobe::SkinUnlocked.Raise(_collection, won.ID);
  co_return UnlockedItem{won.ID, _collection, isLast};
}

}  // namespace Vadirivu::VodavaVozazu::UI
