#include "idle/shop.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/platform/preferences.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu::Idler {

using enum ProductHolderID;
using ProductType::YellowRubber, ProductType::Duck;

struct ToyShop : testing::Test {
  ToyShop() {
    Engine::Preferences::Get().Open("");
    SharedData::Reset();
    saver.Init();
    SharedData::DI().Register<Shared::Saver::IProcessor>(saver);
    auto& info = Template<Info>(Engine::ParseData(R"({ "components": { "Idle.Info": { "data": "idle/shop.json" } } })", "info"))
                     .Clone(scene.Root());
    info.Init();
    Template<>(Engine::ParseData(R"({ "components": { "Canvas": {}, "Rectangle": {}, "UIMain": {} },
      "children": [{ "template": "idle/screen.json" }, { "template": "ui/screens/hud.json" }] })", "ui"))
        .Clone(scene.Root());
    UIMain::Get().Init();
  }
  ~ToyShop() override {
    Leave();
    SharedData::Reset();
  }

  Shop& Enter() {
    world = Template<>("idle/scene.json").Clone(scene.Root());
    auto& shop = world->Get<Shop>();
    shop.Init();
    Wait(0.1f);
    return shop;
  }
  void Leave() {
    if (!world) return;
    world->Get<Shop>().Save();
    world->Destroy();
    world = {};
    Wait(0.1f);
  }
  static void Wait(float seconds) {
    for (int i = 0; i < seconds * 60; ++i) Engine::FrameLoop::Get().RunFrame();
  }
  template <class Condition>
  static bool WaitFor(Condition isMet, float seconds = 30) {
    for (int i = 0; i < seconds * 60 && !isMet(); ++i) Engine::FrameLoop::Get().RunFrame();
    return isMet();
  }

  Engine::Scene scene;
  Shared::Saver::IProcessor& saver =
      Template<Shared::Saver::IProcessor>(Engine::ParseData(R"({ "components": { "Saver": {} } })", "saver")).Clone(scene.Root());
  Ref<SceneObject> world;
};

TEST_F(ToyShop, NoCoinIsLostOrPaidTwice) {
  Purse::Set(Currency::Hammers, 13);
  for (float stay : {0.55f, 0.75f, 1.f, 3.f}) {  // he leaves while the coins fly
    auto& shop = Enter();
    auto& spawner = shop.Find(1);
    shop.player->Warp(spawner.FirstZone().middle);
    Wait(stay);
    EXPECT_EQ(Purse::Get(Currency::Hammers) + spawner.Paid(), 13) << stay;
    Leave();
  }
  auto& shop = Enter();
  EXPECT_TRUE(shop.Find(1).IsUnlocked());
  EXPECT_EQ(shop.Find(2).State(), BuildingState::Locked) << "the next is for sale";
  EXPECT_EQ(Purse::Get(Currency::Hammers), 3);

  // Notes are his when they leave the pile.
  auto& counter = shop.Find(2);
  counter.Unlock();
  for (int i = 0; i < 30; ++i)
    counter.HolderOf(Money).Add(shop.items->Create(ProductType::Money, Vector3(0)), MoveType::Warp);
  Purse::Set(Currency::Dollars, 0);
  shop.player->Warp(counter.Zone(ColliderID::Money).middle);
  Wait(0.4f);
  int left = counter.HolderOf(Money).Count();
  EXPECT_GT(left, 0);
  EXPECT_EQ(Purse::Get(Currency::Dollars), (30 - left) * 5);
  Leave();
  EXPECT_EQ(Enter().Find(2).HolderOf(Money).Count(), left);
}

TEST_F(ToyShop, CustomersAreServedHoweverManyCome) {
  auto& shop = Enter();
  for (int id : {1, 2, 3}) shop.Find(id).Unlock();
  auto& counter = shop.Find(2);
  int served = 0;
  shop.CustomerServed.Subscribe(CancellationToken(),
                                [&](Person&) { ++served; });
  // More than there are places in the line.
  for (int i = 0; i < 13; ++i) {
    auto& customer = shop.CreatePerson(CharacterType::Customer, {4, 2.4f});
    customer.stack->Add(shop.items->Create(YellowRubber, Vector3(0)), MoveType::Warp);
    shop.CustomerReady.Raise(customer);
  }
  Wait(3);
  EXPECT_EQ(served, 0) << "nobody stands behind the counter";
  shop.player->Warp(counter.Zone(ColliderID::Main).middle);
  EXPECT_TRUE(WaitFor([&] { return served >= 13; }, 90));
  EXPECT_GE(counter.HolderOf(Money).Count() + Purse::Get(Currency::Dollars) / 5, 13);
  EXPECT_GE(shop.info->CustomersPassedFromCashRegister(), 13);
}

TEST_F(ToyShop, GoodsGetWhereTheyBelong) {
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4, 5}) shop.Find(id).Unlock();
  auto &factory = shop.Find(4), &toys = shop.Find(5);
  auto& stack = *shop.player->stack;
  shop.player->Warp(shop.Find(1).Zone(ColliderID::Main).middle);
  ASSERT_TRUE(WaitFor([&] { return stack.Count() == 6; }));
  shop.player->Warp(factory.Zone(ColliderID::Input).middle);
  ASSERT_TRUE(WaitFor([&] { return stack.IsEmpty(); }));
  ASSERT_TRUE(WaitFor([&] { return factory.HolderOf(Output).Count() >= 2; }));
  shop.player->Warp(factory.Zone(ColliderID::Output).middle);
  ASSERT_TRUE(WaitFor([&] { return stack.Count() >= 2; }));
  EXPECT_EQ(stack.All()[0]->type, Duck);
  shop.player->Warp(toys.Zone(ColliderID::Main).middle);
  EXPECT_TRUE(WaitFor([&] { return stack.IsEmpty(); }));

  // What lies on the shelves, lies there tomorrow; damage costs that alone.
  int count = toys.HolderOf(Main).Count() + shop.Find(1).HolderOf(Main).Count();
  Leave();
  auto* again = &Enter();
  EXPECT_NEAR(again->Find(5).HolderOf(Main).Count() + again->Find(1).HolderOf(Main).Count(), count, 2);
  Leave();
  saver.Serialize(std::string("//////////////////////////////8="), SaverKeys::IdlerProductHolderState + std::string("5Main"));
  testing::internal::CaptureStderr();
  EXPECT_TRUE(Enter().Find(5).HolderOf(Main).IsEmpty());
  testing::internal::GetCapturedStderr();
}

TEST_F(ToyShop, StaffIsHiredForAWhile) {
  auto& shop = Enter();
  for (int id : {1, 2, 3, 4, 5}) shop.Find(id).Unlock();
  auto& post = shop.Find(19);
  ASSERT_EQ(post.State(), BuildingState::Locked);
  shop.player->Warp(post.FirstZone().middle);
  ASSERT_TRUE(WaitFor([&] { return shop.screen->IsOffering(); }, 2));
  Leave();
  EXPECT_FALSE(UIMain::Get().GetWindow<IdlerScreen>().IsOffering());
}

}  // namespace Vadirivu::Idler
