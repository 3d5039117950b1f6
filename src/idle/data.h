#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "framework/module.h"
#include "services/publisher/omb_kit_wrapper.h"

// All numbers of the toy shop, as `idle/shop.json` has them. Places are given as seen from above: x to the
// right of the screen, z up it.

namespace Vadirivu::Idler {

NAMED_ENUM(ProductType, None = -1, RedRubber, Crab, Duck, Octopus, Turtle, BlueRubber, GreenRubber,
           YellowRubber, Money, Hammer)

NAMED_ENUM(BuildingType, None = -1, Factory, Spawner, Shelf, CashRegister, TrashBin)

NAMED_ENUM(CharacterType, None = -1, Player, Cashier, WorkerYellow, Customer, WorkerRed, WorkerGreen,
           WorkerBlue)
inline bool IsWorker(CharacterType type) {
  using enum CharacterType;
  return type == WorkerYellow || type == WorkerRed || type == WorkerGreen || type == WorkerBlue;
}
inline bool CanBeCashier(CharacterType type) {
  return type == CharacterType::Player || type == CharacterType::Cashier;
}

NAMED_ENUM(CurrencyType, None = -1, Hammer, Dollar)

NAMED_ENUM(ProductHolderID, None = -1, Main, Input, Output, Money)

/// Where somebody stands who wants something of a building.
NAMED_ENUM(ColliderID, Main, Input, Output, Money)

NAMED_ENUM(PointID, GetProductPoint, GiveProductPoint, CashierPoint, BoxSpawnPoint, DestroyInTrashBinPoint)

struct BuildingUnlockData {
  int currencyToUnlock = 0;
  CurrencyType currencyType = CurrencyType::Dollar;
  FIELDS(currencyToUnlock, currencyType)
};

struct ContentContainer {
  int onBuildingUnlocked = -1;
  std::vector<int> buildingsToShow;  // the first is the next one to be bought, the others are offers
  int addCustomersCount = 0;
  FIELDS(onBuildingUnlocked, buildingsToShow, addCustomersCount)
};

struct DataContainer {
  int dollarsPerMoneyItem = 1, hammersToUnlockIdler = 0, startBuildingID = -1;
  ListedDictionary<int, BuildingType> buildingIDToType;
  ListedDictionary<int, ProductType> buildingIDToGiveProduct;
  ListedDictionary<ProductType, int> productToCostInMoneyItems;
  ListedDictionary<CharacterType, int> workerToItsLifetimeInSeconds;
  BuildingUnlockData fallBackBuildingsUnlockData;
  ListedDictionary<int, BuildingUnlockData> buildingsUnlockData;
  std::vector<ContentContainer> contentUnlockQueue;
  FIELDS(dollarsPerMoneyItem, hammersToUnlockIdler, startBuildingID, buildingIDToType,
         buildingIDToGiveProduct, productToCostInMoneyItems, workerToItsLifetimeInSeconds,
         fallBackBuildingsUnlockData, buildingsUnlockData, contentUnlockQueue)

  /// Buildings in the order in which they are bought.
  std::vector<int> GetBuildingsUnlockQueue() const;
  BuildingUnlockData PriceOf(int building) const {
    auto* price = buildingsUnlockData.Find(building);
    return price ? *price : fallBackBuildingsUnlockData;
  }
};

struct ProductListItem {
  ProductType productType{};
  int productCount = 1;
  FIELDS(productType, productCount)
};
struct ProductsArray {
  std::vector<ProductListItem> products;
  FIELDS(products)
};
/// What customers ask for while this is the last shelf.
struct ProductListContent {
  int buildingID = -1;
  std::vector<ProductsArray> fixedProductLists, productsLists;
  FIELDS(buildingID, fixedProductLists, productsLists)
};
struct CustomerData {
  float customersSpawnAreaRadius = 0, customersSpawnDelayOnLoad = 0;
  std::vector<ProductsArray> fixedProductLists;
  std::vector<ProductListContent> productsListsPerBuildings;
  FIELDS(customersSpawnAreaRadius, customersSpawnDelayOnLoad, fixedProductLists, productsListsPerBuildings)
};

struct PostData {
  CharacterType workerToUnlock{};
  int workerUnlockerCooldownSeconds = 0;
  ToolKit::RewardedKey rewarded;
  FIELDS(workerToUnlock, workerUnlockerCooldownSeconds, rewarded)
};

struct CameraData {
  float pitch = 50, cameraDistanceFromPlayer = 24, startCameraFov = 34, cameraFovAfterFirstClick = 40;
  float zoomFov = 36, zoomDistance = 19, overviewDistance = 48, lookDuration = 1.2f, moveAtDuration = 0.9f;
  float sidewaysFollow = 0.22f;
  Vector2 followBetween{-8.3f, 15};
  FIELDS(pitch, cameraDistanceFromPlayer, startCameraFov, cameraFovAfterFirstClick, zoomFov, zoomDistance,
         overviewDistance, lookDuration, moveAtDuration, sidewaysFollow, followBetween)
};

struct ShopSettings {
  ListedDictionary<ProductType, ProductType> requiredProduct;  // of which a toy is made
  float respawnDelay = 1, productCreateDuration = 1, delayBetweenIterations = 0.1f;
  float GetAndGiveProducts = 0.05f, GiveMoney = 0.02f, DestroyProducts = 0.5f,
        delayBetweenDistractions = 0.05f;
  float rotateDuration = 0.2f;
  ListedDictionary<BuildingType, ListedDictionary<ProductHolderID, int>> holders;
  ListedDictionary<CharacterType, int> stacks;
  ListedDictionary<CharacterType, float> speeds;
  int boxCapacity = 6;
  CameraData camera;
  std::vector<int> zooms;  // the camera shows these when they can be bought
  FIELDS(requiredProduct, respawnDelay, productCreateDuration, delayBetweenIterations, GetAndGiveProducts,
         GiveMoney, DestroyProducts, delayBetweenDistractions, rotateDuration, holders, stacks, speeds,
         boxCapacity, camera, zooms)

  ProductType ToyOf(ProductType rubber) const {
    auto* toy = requiredProduct.FindKey(rubber);
    return toy ? *toy : ProductType::None;
  }
};

/// Seen from above. In data: `[x, z, width, depth]`, by its middle.
struct Area {
  Vector2 middle{0}, size{0};
  explicit Area(const Vector4& data = Vector4(0)) : middle(data.x, data.y), size(data.z, data.w) {}
  bool IsEmpty() const { return size.x <= 0; }
  /// Whether it and a circle overlap.
  bool Meets(const Vector2& point, float radius) const {
    return glm::length(glm::max(glm::abs(point - middle) - size / 2.f, Vector2(0))) < radius;
  }
};

struct SiteData {
  Vector4 body{0};  // nobody walks through it
  ListedDictionary<ColliderID, Vector4> zones;
  ListedDictionary<PointID, Vector2> points;
  std::vector<Vector2> customers;
  FIELDS(body, zones, points, customers)
};

/// Four buildings and a post in one colour.
struct SectionData {
  Engine::Shared<Engine::Material> paint;
  float z = 0;
  ListedDictionary<std::string, int> sites;
  FIELDS(paint, z, sites)
};

struct Plan {
  Vector4 floor{0};
  std::vector<Vector4> outside;
  ListedDictionary<std::string, SiteData> section;
  ListedDictionary<std::string, Vector4> scenery;  // in each section, with its toy shelf
  std::vector<SectionData> sections;
  ListedDictionary<int, SiteData> sites;
  ListedDictionary<std::string, std::vector<Vector2>> points;
  FIELDS(floor, outside, section, scenery, sections, sites, points)

  /// Where a building stands, with its place in the shop. An empty one when there is none.
  SiteData SiteOf(int building, const SectionData** section = nullptr) const;
};

struct ShopData {
  DataContainer dataContainer;
  CustomerData customerControllerData;
  ListedDictionary<int, PostData> workerUnlockers;
  ShopSettings settings;
  Plan plan;
  FIELDS(dataContainer, customerControllerData, workerUnlockers, settings, plan)
};

}  // namespace Vadirivu::Idler
