/*
 * Keeps the shop's counters in the save and answers questions drawn from them. The total of served
 * customers only grows here; for each building the total at one moment is noted, and later counts
 * are the difference. It also tells which building is the next to unlock and whether the enter
 * tutorial may show.
 */
#include "idle/info.h"

#include "services/publisher/omb_kit_wrapper.h"
#include "services/remote/remote_config.h"
#include "services/saving/saver_keys.h"
#include "services/saving/state_save_loader.h"

namespace Vadirivu::Idler {

namespace {

struct CustomersAtUnlock {
  int building = -1, customers = 0;
  FIELDS(building, customers)
};
struct CustomersRecord final : ToolKit::StateBase {
  std::vector<CustomersAtUnlock> customersPassedFromCashRegisterPerBuilding;
  int Version() const override { return 0; }
  void OnReset() override { customersPassedFromCashRegisterPerBuilding.clear(); }
  STATE_FIELDS(customersPassedFromCashRegisterPerBuilding)
};

// Loads as it is made, so each method that creates one works on the saved state; changes are kept
// only through WriteState.
struct SavedCustomers : Shared::Saver::StateSaveLoader<CustomersRecord> {
  SavedCustomers() : StateSaveLoader(SaverKeys::IdlerCustomersPassedFromCashRegisterPerBuilding) {
    LoadState();
  }
};

}  // namespace

void Info::OnInit() {
  SharedData::DI().Register<Game::Info::IProcessor>(*this);
  ToolKit::OmbKitSettings::idlerLocalizationFallBack = &texts->localizationFallback;
  // A save has all of the shop's numbers from the first start on.
  for (auto* number : {SaverKeys::IdlerRewardScreenHammers, SaverKeys::IdlerLoadsCount,
                       SaverKeys::IdlerCustomersPassedFromCashRegister})
    Saver().Deserialize(number, 0);
}
void Info::OnDispose() {
  // The setting points into texts, so it must not outlast this component.
  ToolKit::OmbKitSettings::idlerLocalizationFallBack = nullptr;
}

int Info::LoadsCount() const {
  return Saver().Deserialize(SaverKeys::IdlerLoadsCount, 0);
}
// Saves at once, while AddCustomerPassed only puts its number into the saver.
void Info::AddLoad() {
  Saver().Serialize(LoadsCount() + 1, SaverKeys::IdlerLoadsCount);
  Saver().Save();
}
int Info::CustomersPassedFromCashRegister() const {
  return std::max(Saver().Deserialize(SaverKeys::IdlerCustomersPassedFromCashRegister, 0), 0);
}
void Info::AddCustomerPassed() {
  Saver().Serialize(CustomersPassedFromCashRegister() + 1, SaverKeys::IdlerCustomersPassedFromCashRegister);
}

int Info::GetCustomersPassedFromCashRegisterBeginWith(int building) const {
  SavedCustomers saved;
  // With 12 customers noted for the building and 15 now, the answer is 3.
  for (auto& before : saved.State.customersPassedFromCashRegisterPerBuilding)
    if (before.building == building) return std::max(CustomersPassedFromCashRegister() - before.customers, 0);
  LogError("you try get passed from cash register customers form building that is not unlocked");
  return 0;
}
void Info::SetCustomersPassedFromCashRegisterPerBuilding(int building) {
  SavedCustomers saved;
  auto& list = saved.State.customersPassedFromCashRegisterPerBuilding;
  // Keeps one entry for a building; a second call replaces the old note and its count starts again
  // from zero.
  std::erase_if(list, [=](auto& entry) { return entry.building == building; });
  list.push_back({building, CustomersPassedFromCashRegister()});
  saved.WriteState();
}

bool Info::CanShowIdlerEnterTutorial() const {
  using namespace Tornquil::RemoteConfig;
  // The first AddLoad makes this false for good, as long as the count stays in the save.
  return RemoteConfig::GetConfig<VariantsConfig>().IdlerVersion >= 1 && LoadsCount() <= 0 &&
         Purse::Get(Currency::Hammers) >= HammersToEnter();
}

// The order of the queue decides: the first locked building, or nothing when none is locked.
std::optional<int> Info::TryGetUnlockingBuilding() const {
  for (int building : data->dataContainer.GetBuildingsUnlockQueue())
    if (SavedStateOf(building) == BuildingState::Locked) return building;
  return std::nullopt;
}
bool Info::IsCurrentUnlockingBuildingSpawner() const {
  auto building = TryGetUnlockingBuilding();
  return building && data->dataContainer.buildingIDToType.Get(*building) == BuildingType::Spawner;
}

static const NamedComponent<Info> info("Idle.Info");

}  // namespace Vadirivu::Idler
