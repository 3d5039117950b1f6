#pragma once

#include "idle/building.h"
#include "services/progress/purse.h"
#include "services/progress/toy_shop.h"
#include "services/saving/byte_record.h"

namespace Vadirivu::Idler {

/// Reads the saved state, also while nobody is in the shop.
std::optional<BuildingState> SavedStateOf(int building);

inline Currency PurseOf(CurrencyType currency) {
  return currency == CurrencyType::Dollar ? Currency::Dollars : Currency::Hammers;
}

/// How far the shop has come. It lives as long as the game.
class Info final : public ModuleProcessorBase<Game::Info::IProcessor> {
 public:
  Asset<ShopData> data;

  int LoadsCount() const;
  /// Also during that visit.
  bool IsIdlerLoadFirstTime() const { return LoadsCount() < 2; }
  void AddLoad();
  int CustomersPassedFromCashRegister() const;
  void AddCustomerPassed();
  /// Since a building was bought.
  int GetCustomersPassedFromCashRegisterBeginWith(int building) const;
  void SetCustomersPassedFromCashRegisterPerBuilding(int building);

  bool CanShowIdlerEnterTutorial() const override;
  int HammersToEnter() const override { return data->dataContainer.hammersToUnlockIdler; }
  bool IsCurrentUnlockingBuildingSpawner() const override;
  /// The first that is for sale.
  std::optional<int> TryGetUnlockingBuilding() const;

  static Info& Get() { return static_cast<Info&>(SharedData::DI().Resolve<Game::Info::IProcessor>()); }

 private:
  void OnInit() override;
  void OnDispose() override;

  struct IdlerLocalizationFallBack {
    ListedDictionary<std::string, std::string> localizationFallback;
    FIELDS(localizationFallback)
  };
  Asset<IdlerLocalizationFallBack> texts;
  FIELDS(data, texts)
};

}  // namespace Vadirivu::Idler
