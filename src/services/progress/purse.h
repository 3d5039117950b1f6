#pragma once

#include <functional>

#include "framework/module.h"

namespace Vadirivu {

enum class Currency { Gems, Bands, Keys, Hammers, Dollars };

/// What the player owns. It is booked and saved at once. Icons that still fly to the counter are only held
/// back from the number that is shown:
///
///   Purse::Add(Currency::Gems, 25);
///   Purse::Flying flying(Currency::Gems, 25);  // until this goes, however the flight ends
///   co_await transporter->TransportGem(false).WaitForEnd(token);
///   ...
///   if (Purse::Pay(Currency::Gems, price)) SaveTheSkin();
///
/// Save everything that belongs together at once: first write that the chest is open, then add what was in
/// it. Otherwise a kill between the two would make it pay twice.
class Purse {
 public:
  static int Get(Currency currency);
  /// The number to show on counters.
  static int Shown(Currency currency);

  /// Returns how many there was room for: nobody carries more than three keys. If `source` has a name, the
  /// publisher gets a report.
  static int Add(Currency currency, int amount, const std::string& source = "");
  /// The same, but without saving: it reaches the disk with the next save, together with everything else that
  /// was written. So a level is rewarded and passed in one step.
  static int Book(Currency currency, int amount, const std::string& source = "");
  /// False when there are too few: then nothing is paid. The next save keeps it, with what was bought.
  static bool Pay(Currency currency, int price, const std::string& use = "");
  /// Raised with what was earned, or with a negative number for what was spent.
  static inline Signal<Currency, int> Moved;
  /// For developers.
  static void Set(Currency currency, int amount);

  /// Where a currency lies as long as this lives, for a game that shares today's screens but not its gems.
  /// The next save has to keep what is set.
  class Instead {
   public:
    Instead(Currency currency, std::function<int()> get, std::function<void(int)> set);
    Instead(const Instead&) = delete;
    ~Instead();

   private:
    friend Purse;
    Currency _currency;
    std::function<int()> _get;
    std::function<void(int)> _set;
  };

  class Flying {
   public:
    Flying(Currency currency, int amount);
    Flying(const Flying&) = delete;
    ~Flying();
    int Amount() const { return _amount; }

   private:
    Currency _currency;
    int _amount;
  };

 private:
  /// Sets it without saving. Returns the difference.
  static int Write(Currency currency, std::int64_t amount);
};

}  // namespace Vadirivu
