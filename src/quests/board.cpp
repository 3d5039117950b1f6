/*
 * Keeps a row of quests, counts what the player does for them, pays for the finished ones and
 * saves each step. Ticks drive it: the first one after a level is unlocked loads the saved row,
 * and later ones change the day and the red dot. In the daily variant claimed quests stay in their
 * slots, where they count for the chest, until the day passes; in the other a claim brings the
 * next quest at once. `Write` puts the state into the saver, and `Saver().Save()` follows where a
 * change must be kept.
 */
#include "quests/board.h"

#include <set>

#include "band_challenge/game/game.h"
#include "rewards/give.h"
#include "rewards/open_chest.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/progress/wardrobe.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::Quests {

static const NamedComponent<Board> board("Quests");

static int Version() {
  using namespace Tornquil::RemoteConfig;
  return RemoteConfig::GetConfig<LevelConfig>().QuestScreenVersion;
}

Board& Board::Get() {
  return SharedData::DI().Resolve<Board>();
}
bool Board::IsDaily() const {
  return Version() == 2;
}

// What is saved

void Board::State::VisitState(Engine::FieldVisitor& visitor) {
  visitor.Fields("activeQuestsIds", {activeQuestsIds});
  // The flag decides which fields are read, so `Load` sets it before it deserializes.
  if (isDaily) visitor.Fields("lastReloadDay, isRewardCollected", {lastReloadDay, isRewardCollected});
}
void Board::State::OnReset() {
  activeQuestsIds.clear();
  lastReloadDay = {};
  isRewardCollected = false;
}

void Board::Write() {
  ToolKit::Serialize(_state, Saver(), IsDaily() ? SaverKeys::QuestLoadStateV2 : SaverKeys::QuestLoadStateV1);
}
void Board::Load() {
  _state.isDaily = IsDaily();
  ToolKit::Deserialize(_state, Saver(),
                       IsDaily() ? SaverKeys::QuestLoadStateV2 : SaverKeys::QuestLoadStateV1);
  _state.lastReloadDay = _state.lastReloadDay.BegunDay();
  auto& ids = _state.activeQuestsIds;
  // New slots get -1, which like the id of a quest that no longer exists is replaced by the
  // starting quest of that slot.
  ids.resize(start.size(), -1);
  for (std::size_t i = 0; i < ids.size(); ++i)
    if (!Find(ids[i])) ids[i] = start[i];
}

// Its tasks

void Board::OnInit() {
  SharedData::DI().Register<Board>(*this);
  std::set<int> ids;
  // `Find` returns the first match, so a second quest with the same id could never be reached.
  for (auto& quest : quests)
    if (!ids.insert(quest.id).second) Engine::LogError("two quests have the id {}", quest.id);
  // With other versions nothing ticks, so the board never opens and its slots stay empty.
  if (Version() != 1 && Version() != 2) return;
  Wardrobe::SkinUnlocked.Subscribe(Token(), [this](CollectionType, int) { Count(QuestKind::Skins); });
  OmbKitWrapper::RewardAdsShown.Subscribe(Token(), [this] { Count(QuestKind::Ads); });
  // Whoever moves gems saves them, and with them what they count for.
  Purse::Moved.Subscribe(Token(), [this](Currency currency, int amount) {
    if (currency == Currency::Gems && amount > 0 && Add(QuestKind::Gems, amount)) Changed.Raise();
  });
  RunTick();
}

void Board::Open() {
  // Held by pointer, so that the slots can point to them however the list grows.
  for (auto& quest : quests) _quests.push_back(std::make_unique<Quest>(quest));
  Load();
  for (int id : _state.activeQuestsIds)
    if (auto* quest = Find(id)) _slots.push_back(quest);
  // Claimed on the daily board: here nothing else would ever bring the next one.
  for (std::size_t slot = 0; !IsDaily() && slot < _slots.size(); ++slot)
    if (_slots[slot]->Progress() == Progress::Collected) PutNext(slot);
  // Without a day the first tick would pass one and replace the starting quests before they were
  // seen.
  if (SharedData::IsFirstRun && _state.lastReloadDay == DateTime())
    _state.lastReloadDay = DateTime::Now().Date();
  Write();
  RubberChallenge::Challenge().info->ItemCrushed.Subscribe(Token(), [this] { Count(QuestKind::Things); });
}

Quest* Board::Find(int id) {
  auto found = std::ranges::find(_quests, id, [](auto& quest) { return quest->data.id; });
  return found == _quests.end() ? nullptr : found->get();
}

void Board::OnTick(float) {
  // Set back below until a level is unlocked, so `Open` runs once, but is tried at each tick.
  if (!std::exchange(_isOpen, true)) {
    if (PlayerProgress().LastUnlockedLevelNumber <= 0) {
      _isOpen = false;
      return;
    }
    Open();
  }
  // Whoever travels may be a day ahead. Two or more: the clock was wrong then, and would lock the quests.
  auto day = _state.lastReloadDay, today = Today();
  // With the 10th saved, a clock at the 9th changes nothing; at the 8th the day passes and the 8th
  // is saved.
  if (IsDaily() && !isWatched && (day < today || day > today + DateTime::Day)) PassDay();
  if (HasReward() == _isDotShown) return;
  _isDotShown = !_isDotShown;
  SetShowInLoop(*Hud().questButtonRedDot, _isDotShown);
}

void Board::Count(QuestKind kind, int amount, CollectionType color) {
  // Nothing is saved or announced when no slot asks for this.
  if (!Add(kind, amount, color)) return;
  Saver().Save();
  Changed.Raise();
}
bool Board::Add(QuestKind kind, int amount, CollectionType color) {
  bool isCounted = false;
  for (auto* quest : _slots) {
    auto& data = quest->data;
    // The colour matters for bands alone. Each slot that fits gets the whole amount.
    if (data.kind != kind || (kind == QuestKind::Bands && data.color != color)) continue;
    quest->Add(amount);
    isCounted = true;
  }
  return isCounted;
}

void Board::BeginAttempt() {
  for (auto* quest : _slots)
    if (quest->data.kind == QuestKind::Bands) quest->BeginAttempt();
  Saver().Save();
  Changed.Raise();
}
void Board::EndAttempt() {
  for (auto* quest : _slots) quest->EndAttempt();
  Saver().Save();
}

int Board::Claim(std::size_t slot) {
  if (slot >= _slots.size() || !_slots[slot]->Claim()) return 0;
  // Read before `PutNext`, which may put another quest into the slot.
  int gems = _slots[slot]->data.gems;
  Purse::Book(Currency::Gems, gems, income);
  if (!IsDaily()) PutNext(slot);
  Saver().Save();
  Changed.Raise();
  return gems;
}

void Board::PutNext(std::size_t slot) {
  auto isAskedElsewhere = [&](const Quest* next) {
    return std::ranges::any_of(_slots, [&](auto* other) {
      return other != _slots[slot] &&
             std::tie(other->data.kind, other->data.color) == std::tie(next->data.kind, next->data.color);
    });
  };
  // Without days, quests whose kind and colour another slot already asks for are passed over. The
  // number of quests limits the steps, as the chain may be a ring; then a double is accepted.
  auto* next = Find(_slots[slot]->data.next);
  for (std::size_t i = 0; !IsDaily() && next && i < _quests.size() && isAskedElsewhere(next); ++i)
    next = Find(next->data.next);
  // The old quest starts afresh too, for when the chain comes back to it. Without a next one it
  // stays in the slot and begins again.
  _slots[slot]->Restart();
  if (next) _slots[slot] = next;
  _slots[slot]->Restart();
  _state.activeQuestsIds[slot] = _slots[slot]->data.id;
  Write();
}

// Days

DateTime Board::Today() const {
  // With 30 minutes ahead, 23:40 already belongs to tomorrow.
  return (DateTime::Now() + minutesAhead * DateTime::Minute).Date();
}
TimeSpan Board::UntilTomorrow() const {
  // The day is over but hasn't been passed yet, as happens while the board is watched.
  if (_state.lastReloadDay < Today()) return TimeSpan(0);
  // With 30 minutes ahead this is 23:30 of the day that `Today` names.
  auto midnight = Today() + (DateTime::Day - minutesAhead * DateTime::Minute);
  // As points in time: a day on which summer time begins is shorter.
  return TimeSpan(static_cast<double>(midnight.ToBinary() - DateTime::Now().ToBinary()) / DateTime::Second);
}

void Board::PassDay() {
  for (std::size_t slot = 0; slot < _slots.size(); ++slot) PutNext(slot);
  _state.isRewardCollected = false;
  _state.lastReloadDay = Today();
  Write();
  Saver().Save();
  Changed.Raise();
}

// The chest

int Board::ClaimedCount() const {
  return static_cast<int>(std::ranges::count(_slots, Progress::Collected, &Quest::Progress));
}
Board::Chest Board::ChestState() const {
  // Without slots, none claimed out of none would count as all done.
  if (!IsDaily() || _slots.empty() || ClaimedCount() < std::ssize(_slots)) return Chest::Closed;
  return _state.isRewardCollected ? Chest::Taken : Chest::Ready;
}
Board::ChestPrize Board::TakeChest() {
  if (ChestState() != Chest::Ready) return {};
  ChestPrize prize;
  prize.skin = Sprocklet::FindLockedSkin();
  // Marked before the prize is given, so whoever asks for the chest meanwhile finds it taken.
  _state.isRewardCollected = true;
  Write();
  if (!prize.skin.isFound) prize.gems = chestGems;
  Sprocklet::Give({prize.skin.isFound ? RubberChestRewardType::RubberSkin : RubberChestRewardType::Gems,
                   prize.gems, prize.skin.Collection, prize.skin.SkinID},
                  income);
  Saver().Save();
  Changed.Raise();
  return prize;
}

bool Board::HasReward() const {
  return ChestState() == Chest::Ready ||
         std::ranges::count(_slots, Progress::Completed, &Quest::Progress) > 0;
}

}  // namespace Vadirivu::Quests
