/*
 * Keeps the player's currencies as saved numbers. Three parallel tables hold, for each currency,
 * its key and limit, the amount still flying and a replacement store. Book, Pay and Set change
 * amounts through Write, which clamps them and returns the real difference, and then they raise
 * Moved. Add and Set save at once; after Book or Pay the caller has to see to a save.
 */
#include "services/progress/purse.h"

#include <algorithm>
#include <limits>

#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

namespace {

struct Kind {
  SaverKeys::Key key;
  int most = std::numeric_limits<int>::max();
};
// In the order of Currency, whose value is the index here: Keys is 2 and so finds CollectedKeys
// with its limit of 3.
constexpr Kind kinds[] = {{SaverKeys::SoftGems},
                          {SaverKeys::SoftRubbers},
                          {SaverKeys::CollectedKeys, 3},
                          {SaverKeys::IdlerHammers},
                          {SaverKeys::IdlerDollars}};
int flying[std::size(kinds)] = {};
const Purse::Instead* instead[std::size(kinds)] = {};

const Kind& KindOf(Currency currency) {
  return kinds[static_cast<std::size_t>(currency)];
}
int& FlyingOf(Currency currency) {
  return flying[static_cast<std::size_t>(currency)];
}
const Purse::Instead*& InsteadOf(Currency currency) {
  return instead[static_cast<std::size_t>(currency)];
}

}  // namespace

int Purse::Write(Currency currency, std::int64_t amount) {
  auto& kind = KindOf(currency);
  int before = Get(currency);
  // The sum comes in 64 bits, so a large reward stops at the limit instead of overflowing. With 2
  // keys and 5 more, 7 becomes 3 and the caller is told 1.
  int now = static_cast<int>(std::clamp<std::int64_t>(amount, 0, kind.most));
  if (auto* other = InsteadOf(currency)) {
    // The replacement gets the clamped amount; neither the save nor SharedData is touched.
    other->_set(now);
    return now - before;
  }
  Saver().Serialize(now, kind.key);
  if (currency == Currency::Gems) SharedData::SoftGems = now;
  if (currency == Currency::Bands) SharedData::SoftRubbers = now;
  return now - before;
}

int Purse::Get(Currency currency) {
  if (auto* other = InsteadOf(currency)) return other->_get();
  return Saver().Deserialize(KindOf(currency).key, 0);
}
int Purse::Shown(Currency currency) {
  // Bands that the player throws are saved a little later.
  int owned = currency == Currency::Bands ? SharedData::SoftRubbers : Get(currency);
  return owned - FlyingOf(currency);
}

int Purse::Book(Currency currency, int amount, const std::string& source) {
  int added = Write(currency, std::int64_t{Get(currency)} + amount);
  Moved.Raise(currency, added);
  if (!source.empty()) OmbKitWrapper::TrackSoftIncome(added, Get(currency), source);
  return added;
}
int Purse::Add(Currency currency, int amount, const std::string& source) {
  int added = Book(currency, amount, source);
  Saver().Save();
  return added;
}

bool Purse::Pay(Currency currency, int price, const std::string& use) {
  int before = Get(currency);
  // A price equal to what is owned still passes and leaves 0.
  if (price > before) return false;
  Write(currency, before - price);
  Moved.Raise(currency, -price);
  if (!use.empty()) OmbKitWrapper::TrackSoftOutcome(price, Get(currency), use);
  return true;
}

void Purse::Set(Currency currency, int amount) {
  Moved.Raise(currency, Write(currency, amount));
  Saver().Save();
}

Purse::Instead::Instead(Currency currency, std::function<int()> get, std::function<void(int)> set)
    : _currency(currency), _get(std::move(get)), _set(std::move(set)) {
  InsteadOf(currency) = this;
}
Purse::Instead::~Instead() {
  // A newer replacement may have taken the place; then the older one must not remove it.
  if (InsteadOf(_currency) == this) InsteadOf(_currency) = nullptr;
}

Purse::Flying::Flying(Currency currency, int amount) : _currency(currency), _amount(amount) {
  FlyingOf(currency) += amount;
}
Purse::Flying::~Flying() {
  FlyingOf(_currency) -= _amount;
}

}  // namespace Vadirivu
