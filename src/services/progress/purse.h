#pragma once

#include <functional>

#include "framework/module.h"

namespace Vadirivu {

enum class Currency { Gems, Bands, Keys, Hammers, Dollars };

/// What the player owns. It is booked and saved at once. What flies to its counter afterwards is only held
/// back from the number that is shown:
///
///   Purse::Add(Currency::Gems, 25);
///   Purse::Flying flying(Currency::Gems, 25);  // until this goes, however the flight ends
///   co_await transporter->TransportGem(false).WaitForEnd(token);
///   ...
///   if (Purse::Pay(Currency::Gems, price)) SaveTheSkin();
///
/// What must agree with it, is saved with it. So first write that the chest is open, then add what was in it:
/// else a kill between the two lets it pay twice.
class Purse {
 public:
  static int Get(Currency currency);
  /// For counters.
  static int Shown(Currency currency);

  /// Tells how many there was room for: nobody carries more than three keys. The publisher is told from where
  /// they came, if that has a name.
  static int Add(Currency currency, int amount, const std::string& source = "");
  /// The same, but the next save keeps it, whoever makes that: several things come at once or, after a kill,
  /// not at all. So a level is paid and passed in one.
  static int Book(Currency currency, int amount, const std::string& source = "");
  /// False when there are too few: then nothing is paid. The next save keeps it, with what was bought.
  static bool Pay(Currency currency, int price, const std::string& use = "");
  /// What was earned, or spent if it is below 0.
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

   private:
    Currency _currency;
    int _amount;
  };

 private:
  /// Without a save. Returns the difference.
  static int Write(Currency currency, std::int64_t amount);
};

}  // namespace Vadirivu
