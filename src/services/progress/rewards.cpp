#include "services/progress/rewards.h"

#include "framework/processor_di.h"
#include "services/publisher/omb_kit.h"
#include "services/publisher/omb_kit_wrapper.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

namespace {

using Transporter = Ref<IGemsTransporter>;

void AddAndSave(int amount, ToolKit::ISaver& saver) {
  SharedData::SoftGems += amount;
  SharedData::TempGems -= amount;
  saver.Serialize(SharedData::SoftGems, SaverKeys::SoftGems);
  saver.Save();
}

/// One icon, which brings its share to the counter.
Task<> FlyGems(Transporter transporter, int gems, float delay, CancellationToken token) {
  co_await Delay(delay, token);
  Sound::PlaySound(SoundType::Pop);
  co_await transporter->TransportGem(false).WaitForEnd(token);
  SharedData::TempGems += gems;
  Sound::PlaySound(SoundType::UiGemCollect);
}

Task<> FlyHammer(IHammersInfo& info, Transporter transporter, float delay, CancellationToken token) {
  co_await Delay(delay, token);
  Sound::PlaySound(SoundType::Pop);
  co_await transporter->TransportHammer().WaitForEnd(token);
  info.HammerLanded();
  Sound::PlaySound(SoundType::UiGemCollect);
}

Task<> PlayCollectSound(float delay) {
  co_await Delay(delay);
  Sound::PlaySound(SoundType::UiGemCollect);
}

Task<> Land(Engine::Tween flight, int gems) {
  co_await flight.WaitForEnd();
  SharedData::TempGems += gems;
}

}  // namespace

namespace Helpers {

void RewardsHelper::TryTrackSoftIncome(int amount, int total, const std::string& eventKey) {
  if (!eventKey.empty()) OmbKit::Get().trackSoftIncome(amount, total, eventKey);
}

void RewardsHelper::GemsHelper::AddAndSaveGems(int amount) {
  AddAndSave(amount, _saver);
}

Task<> RewardsHelper::GemsHelper::AsyncAddGems(int amount, int animatedGems, float delayBetweenGems,
                                               CancellationToken token) {
  AddAndSaveGems(amount);
  TryTrackSoftIncome(amount, SharedData::SoftGems, _trackIncomeEventKey);
  return AsyncAnimateGemsAddition(amount, animatedGems, delayBetweenGems, std::move(token));
}

Task<> RewardsHelper::GemsHelper::AsyncAnimateGemsAddition(int amount, int animatedGems,
                                                           float delayBetweenGems, CancellationToken token) {
  int count = std::min(animatedGems, amount);
  std::vector<Task<>> flights;
  int rest = amount;
  for (int i = 0; i < count; ++i, rest -= amount / count)
    flights.push_back(FlyGems(_transporter, amount / count, delayBetweenGems * i, token));
  if (count <= 0) {
    SharedData::TempGems += rest;  // nothing flies, so the counter shows it at once
  } else if (rest > 0) {
    flights.push_back(FlyGems(_transporter, rest, delayBetweenGems * count, token));
  }
  return WhenAll(std::move(flights));
}

Task<> RewardsHelper::HammersHelper::AsyncAddHammers(int amount, CancellationToken token) {
  _info.AddHammers(amount);
  TryTrackSoftIncome(amount, _info.Hammers(), _trackIncomeEventKey);
  std::vector<Task<>> flights;
  for (int i = 0; i < amount; ++i) flights.push_back(FlyHammer(_info, _transporter, 0.05f * i, token));
  return WhenAll(std::move(flights));
}

}  // namespace Helpers

Task<> GlobalHelper::AsyncAddGems(IGemsTransporter& transporter, Vector3 from, int count, int animatedGems,
                                  ToolKit::ISaver& saver, std::string eventKey, float delayBetweenGems) {
  AddAndSave(count, saver);
  OmbKitWrapper::TrackSoftIncome(count, SharedData::SoftGems, eventKey);
  animatedGems = std::max(animatedGems, 1);
  delayBetweenGems = std::max(delayBetweenGems, 0.01f);
  int share = count / animatedGems;

  std::vector<Task<>> landings;
  for (int i = 0; i * delayBetweenGems <= transporter.Duration() + delayBetweenGems * animatedGems; ++i)
    landings.push_back(PlayCollectSound(delayBetweenGems * i));
  for (int i = 0; i < animatedGems; ++i) {
    co_await Delay(delayBetweenGems);
    landings.push_back(Land(transporter.TransportGem(from), share));
  }
  co_await WhenAll(std::move(landings));
  SharedData::TempGems += count - share * animatedGems;
}

namespace ChestUtility {

using Tornquil::Shop::ShopItemState;

LockedSkin Helper::TryGetLockedSkinForCollection(ToolKit::ISaver& saver, const ShopTab& tab) {
  int position = 0;
  for (int id : tab.SkinIds) {
    int state = saver.Deserialize(SaverKeys::GetShopItemStateKey(tab.Collection, id), 0);
    if (saver.Deserialize(SaverKeys::GetShopItemUsedInFillerKey(tab.Collection, id), false)) continue;
    if (state == static_cast<int>(ShopItemState::Locked)) return {true, tab.Collection, id, position};
    ++position;
  }
  return {};
}

LockedSkin Helper::TryGetLockedRubberSkin(ToolKit::ISaver& saver, const std::vector<ShopTab>& tabs) {
  LockedSkin best;
  for (auto& tab : tabs) {
    auto skin = TryGetLockedSkinForCollection(saver, tab);
    if (skin.isFound && (!best.isFound || skin.Position < best.Position)) best = skin;
  }
  return best;
}

}  // namespace ChestUtility

}  // namespace Vadirivu
