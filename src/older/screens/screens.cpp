/*
 * Runs the panels of the older game as tasks: each Play fills its widgets, shows the screen, waits
 * for clicks and returns when the player is done with it. Where gems are won here, they go into
 * the purse before they fly, so that the show can be broken off without losing them. A
 * Purse::Flying keeps the counter from showing them too early and is let go once their flight has
 * begun. RowOffer, RowList and CollectionPanel hide themselves, through HideAtEnd also when their
 * task is cancelled; FinishScreen and RowWon are handed to the game's cover instead.
 */
#include "older/screens/screens.h"

#include "engine/core/at_end.h"
#include "older/data/counters.h"
#include "older/data/options.h"
#include "older/game.h"
#include "services/progress/rewards.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/sound/haptics.h"
#include "services/sound/sounds.h"

namespace Vadirivu::Older {

/// To the counter: ten, however many were paid.
static Task<> Fly(GemsTransporter& transporter, int gems, CancellationToken token) {
  Helpers::RewardsHelper::GemsHelper flight(transporter, "");
  return flight.AsyncAnimateGemsAddition(gems, 10, 0.05f, std::move(token));
}

/// Also when the level ends under it: else it would stay open, and nobody would hear its buttons.
static auto HideAtEnd(View& panel) {
  // The caller has to keep the result in a variable until its task ends. After an ordinary Hide
  // the panel is no longer visible, and nothing more happens.
  return Engine::AtEnd([panel = Ref(panel)] {
    if (panel && panel->IsVisible()) panel->Hide();
  });
}

// The way to the next theme

Task<> FinishScreen::Fill(float to) {
  auto filling = filler->ChangeValue(to, false);
  Sound::PlaySound(SoundType::LevelCompleteRise);
  co_await std::move(filling);
  // What follows is only for a full bar, when the next theme is reached.
  if (!filler->IsFilled()) co_return;
  title->SetText(OmbKitWrapper::GetLocalizedString("older_theme"));
  filler->SetPercentageTextImmediately(false);
  filler->EnableAttention(1);
  rays->Show();
  Engine::PunchScale(title->Object().Parent()->transform, Vector3(0.15f), 0.6f);
  sparkles->Play();
  Sound::PlaySound(SoundType::LevelCompleteRiseFull);
}

Task<> FinishScreen::Play(int level, std::optional<Purse::Flying>& unseen, int lit, CancellationToken token) {
  constexpr int more = 20;
  // Without unseen gems this is 0: the reward's label stays away and nothing flies at the end.
  int gems = unseen ? unseen->Amount() : 0;
  auto& looks = Game::Get().Looks();
  auto& theme = looks.Next(level);
  // The first theme has one level more: that for learning.
  int index = looks.IndexInTheme(level) + looks.IsFirst(level),
      count = looks.CountInTheme(level) + looks.IsFirst(level);
  float from = count > 0 ? static_cast<float>(std::max(0, index)) / static_cast<float>(count) : 0;
  // The theme's last level gives exactly 1, which Fill needs for its celebration. A theme without
  // levels fills from 0 to 1.
  float to = count > 0 ? std::min(1.f, static_cast<float>(index + 1) / static_cast<float>(count)) : 1;
  title->SetText(OmbKitWrapper::GetLocalizedString("level_complete"));
  auto showReward = [this](int amount) {
    reward->SetText("+" + std::to_string(amount));
    reward->Object().Parent()->SetActive(amount > 0);
  };
  showReward(gems);
  filler->SetupSprite(theme.fillerIcon).SetupBackGround(true, theme.fillerIcon).SetupStartValue(from, true);
  rays->HideImmediatelySafe();
  starRow->SetActive(lit >= 0);
  // With `lit` 2 the first two are enabled; with -1 none, and their row is off as well.
  for (int i = 0; auto& star : stars) star->SetEnabled(i++ < lit);
  Show();
  filler->SetPercentageTextImmediately(true).ShowImmediatelySafe();
  getMore->SetupSign("+" + std::to_string(more)).SetInteractable(true);
  CancellationSource open(token);
  getMore->Offer("ad_rewarded_finish", open.Token());
  getMore->Show();
  // The way on comes later only if there is a film to offer.
  DelayedShowInLoop(*next, getMore->IsAdsReady() ? 1.5f : 0, token);
  Fill(to).Forget();  // whoever touches a button meanwhile is heard
  // 0 is the first button named, the film. A film that earns nothing leads back to waiting, and
  // after a paid one only `next` is left to touch.
  while (co_await UIHelper::AsyncWaitForClick(token, *getMore, *next) == 0) {
    if (!co_await getMore->AsyncWatch(token)) continue;
    Purse::Add(Currency::Gems, more, "complete_level_reward");
    auto flight = Fly(*transporter, more, token);
    showReward(gems + more);
    getMore->Hide();
    co_await std::move(flight);
  }
  getMore->Hide();
  next->Hide();
  if (gems > 0) {
    // The level's own gems have waited until now. Their hold is dropped only when the flight is
    // under way, so the counter rises with it.
    auto flight = Fly(*transporter, gems, token);
    unseen.reset();
    co_await std::move(flight);
  }
  Game::Get().Cover().Keep(*this);
}

// Rows of majong levels

Task<bool> RowOffer::Play(Row& row, bool isForFilm, CancellationToken token) {
  name->SetText(OmbKitWrapper::GetLocalizedString(row.Entry().title));
  reward->SetText(std::to_string(row.Entry().reward));
  icon->sprite = row.Entry().icon;
  auto hide = HideAtEnd(*this);
  Show();
  constexpr float later = 1.5f;
  bool isWanted = false;
  if (isForFilm) {
    isWanted =
        co_await OfferFilm({.placement = "ad_rewarded_startchallenge", .later = later}, *film, *skip, token);
  } else {
    // Here no film is asked for, so this branch has to show both buttons itself, the refusal 1.5
    // seconds later.
    CancellationSource open(token);
    ShowUntil(*start, open.Token());
    DelayedShowInLoop(*skip, later, open.Token());
    open.Token().OnCancel([skip = skip] { HideInLoop(*skip); });
    isWanted = co_await UIHelper::AsyncWaitForClick(token, *start, *skip) == 0;
  }
  if (isWanted) {
    // Done before the wait for hiding, so a cancellation during that wait can't undo the choice.
    row.Start();
    row.Confirm();
  }
  co_await Hide().WaitForEnd(token);
  co_return isWanted;
}

Task<> RowWon::Play(const RowEntry& row, CancellationToken token) {
  constexpr const char* source = "challenge_complete_reward";
  Purse::Add(Currency::Gems, row.reward, source);  // whatever happens afterwards
  // Nothing is awaited between Add and this, so the counter, which looks once in each frame, can't
  // show the gems too early.
  std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, row.reward);
  name->SetText(OmbKitWrapper::GetLocalizedString(row.title));
  reward->SetText("+" + std::to_string(row.reward));
  Show();
  roulette->ShowImmediatelySafe();
  roulette->SetupSlotPassesBeforeStop(0);  // it stops where he has touched
  roulette->Roll();
  get->Show();
  CancellationSource open(token);
  DelayedShowInLoop(*cancel, 3, open.Token());
  int multiplier = 1;
  if (co_await UIHelper::AsyncWaitForClick(token, *get, *cancel) == 0) {
    // Cancels the delayed showing of `cancel`, and gives a fresh token for the subscription below.
    open.Restart();  // it is too late to say no
    cancel->Hide();
    get->SetInteractable(false);
    bool hasStopped = false;
    // Subscribed before StopRoll, so that no stop is missed. The handler writes into locals of
    // this task, hence its token, which is cancelled as soon as the value is there. A value of 0
    // counts as 1.
    roulette->OnRouletteStop.Subscribe(
        open.Token(), [&](int value) { multiplier = std::max(1, value), hasStopped = true; });
    roulette->StopRoll();
    co_await WaitUntil([&] { return hasStopped; }, token);
    get->SetInteractable(true);
  }
  open.Cancel();
  // The hold grows before the rest is added. With a reward of 50 and a multiplier of 3, 50 are in
  // the purse already, 100 follow, and 150 are held back and fly.
  unseen.emplace(Currency::Gems, row.reward * multiplier);
  if (multiplier > 1) Purse::Add(Currency::Gems, row.reward * (multiplier - 1), source);
  reward->SetText("+" + std::to_string(row.reward * multiplier));
  reward->Object().transform.SetLocalScale(1.3f);
  Engine::ScaleTo(reward->Object().transform, 1, 0.3f);
  co_await Delay(0.6f, token);
  auto flight = Fly(*transporter, row.reward * multiplier, token);
  unseen.reset();
  HideAll(*get, *cancel);
  co_await std::move(flight);
  Haptics::Play(HapticType::LightImpact);
  Game::Get().Cover().Keep(*this);
}

Task<Row*> RowList::Play(Rows& rows, CancellationToken token) {
  // These two take the numbers 0 and 1 of the click, so rows begin at 2.
  std::vector<ToolKit::IAsyncClickable*> buttons{&*close, &*beside};
  for (std::size_t i = 0; i < cells.size(); ++i) {
    auto& cell = cells[i];
    // Also covers more cells than rows: with 4 rows the cells 0 to 2 are used and all others
    // switched off.
    bool isListed = i + 1 < rows.all.size();  // not the one for developers
    cell.button->Object().SetActive(isListed);
    if (!isListed) continue;
    auto& row = rows.all[i];
    cell.name->SetText(OmbKitWrapper::GetLocalizedString(row.Entry().title));
    cell.icon->sprite = row.Entry().icon;
    cell.locked->SetActive(!row.IsUnlocked());
    cell.complete->SetActive(row.IsComplete());
    cell.button->ShowImmediatelySafe();
    // A locked row can't be chosen but still goes into the list of buttons, or the numbers after
    // it would no longer match the rows.
    cell.button->SetInteractable(row.IsUnlocked());
    buttons.push_back(&*cell.button);
  }
  close->ShowImmediatelySafe();
  beside->ShowImmediatelySafe();
  auto hide = HideAtEnd(*this);
  Show();
  int clicked = co_await UIHelper::AsyncWaitForClick(token, buttons);
  co_await Hide().WaitForEnd(token);
  // Click 4 is row 2. The pointer leads into `rows.all`, so it holds only as long as that vector
  // isn't changed.
  co_return clicked < 2 ? nullptr : &rows.all[static_cast<std::size_t>(clicked - 2)];
}

// The collection

constexpr const char* seenKey = "COLLECTION_ITEMS_SEEN_ITEMS";

static int CountFound() {
  auto& collection = Collection::Get();
  return static_cast<int>(
      std::ranges::count_if(collection.Items(), [&](auto& item) { return collection.IsFound(item.name); }));
}
bool CollectionPanel::HasNews() {
  // Only numbers are compared, not which things were found.
  return CountFound() != Engine::Preferences::Get().Int(seenKey);
}

bool CollectionPanel::HasAny() {
  return CountFound() > 0;
}

/// Missing things are shown as shadows.
Task<> CollectionPanel::Play(CancellationToken token) {
  auto& collection = Collection::Get();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    bool isThere = i < collection.Items().size();
    cells[i]->Object().SetActive(isThere);
    if (!isThere) continue;
    auto& item = collection.Items()[i];
    bool isFound = collection.IsFound(item.name);
    cells[i]->sprite = item.icon;
    cells[i]->isSilhouette = !isFound;
    cells[i]->color = isFound ? Color(1) : Color(0.45f, 0.52f, 0.72f, 0.6f);
    // `rays` goes by the same index as `cells`, so it needs an entry for each thing that has a
    // cell.
    rays[i]->SetActive(isFound);
  }
  Keep(seenKey, CountFound());
  close->ShowImmediatelySafe();
  beside->ShowImmediatelySafe();
  auto hide = HideAtEnd(*this);
  CancellationSource open(token);
  Show();
  // Not awaited, so the panel can be closed while the prize is still on its way.
  PayPrize(open.Token()).Forget();
  co_await UIHelper::AsyncWaitForClick(token, *close, *beside);
  co_await Hide().WaitForEnd(token);
}

/// Once, to whoever has found all.
Task<> CollectionPanel::PayPrize(CancellationToken token) {
  constexpr const char* paidKey = "COLLECTION_IS_PAID";
  constexpr int gems = 100;
  bool isPaid = Saver().Deserialize<bool>(paidKey);
  prize->SetActive(!isPaid);
  paid->SetActive(isPaid);
  if (isPaid || Collection::Get().FindMissing()) co_return;
  // Marked before the pause below, so that opening the panel again can't pay a second time, even
  // if this task was cancelled meanwhile.
  Saver().Serialize(true, paidKey);
  Purse::Add(Currency::Gems, gems, "collection_reward");
  std::optional<Purse::Flying> unseen(std::in_place, Currency::Gems, gems);
  co_await Delay(0.6f, token);  // he sees what it is for
  auto flight = Fly(*transporter, gems, token);
  unseen.reset();
  prize->SetActive(false);
  paid->SetActive(true);
  co_await std::move(flight);
}

static const NamedComponent<FinishScreen> finish("Older.Finish");
static const NamedComponent<RowOffer> rowOffer("Older.RowOffer");
static const NamedComponent<RowWon> rowWon("Older.RowWon");
static const NamedComponent<RowList> rowList("Older.RowList");
static const NamedComponent<CollectionPanel> collectionPanel("Older.Collection");

}  // namespace Vadirivu::Older
