/*
 * Chooses the pictures that stand beside a level, from its flags, the player's progress and the
 * remote settings. A passed level keeps at most the sign of its flags. One still ahead can have up
 * to three mechanics and three rewards, as many as a pin has room for.
 */
#include "map/signs.h"

#include "services/progress/converter.h"
#include "services/progress/info.h"
#include "services/remote/remote_config.h"

namespace Vadirivu::Sprocklet::LevelMenu {

using Sprackle::LevelFlags;

int SignSettings::GetSignIdByFlag(LevelFlags flags) const {
  for (auto& sign : flagsToSignsId)
    if (Has(flags, sign.levelFlag)) return sign.skinId;
  return -1;
}

bool SignSettings::CanShowUnlockSkin(int level) const {
  // The period is checked first, as it divides below. With a period of 5 and three skins, levels
  // 5, 10 and 15 show the sign, and 20 doesn't.
  if (period <= 0 || !ABShopValidator.Validate()) return false;
  return level > 0 && level % period == 0 && level / period <= std::ssize(sequence);
}

LevelSigns SignsOf(int level, const SignSettings& settings, bool isPassed) {
  using namespace Tornquil::RemoteConfig;
  using namespace RemoteConfigExtensions;
  auto& di = SharedData::DI();
  // A level without known flags counts as a plain one, and may have a jigsaw or a key.
  auto flags = di.Resolve<VodavaVozazu::Game::Converter::IProcessor>().level->ToFlags(level).value_or(
      LevelFlags::None);
  LevelSigns signs;
  // A gem is gone once the level is passed, and no other flag's sign takes its place.
  int mechanic = isPassed && Has(flags, LevelFlags::Gem) ? -1 : settings.GetSignIdByFlag(flags);
  if (mechanic != -1) signs.mechanics.push_back(mechanic);
  if (isPassed) return signs;

  auto& info = PlayerProgress();
  constexpr auto full =
      LevelFlags::Gem | LevelFlags::Gates | LevelFlags::ZipLevel | LevelFlags::ZipVodavaVozazu;
  if ((flags & full) == LevelFlags::None) {
    if (info.CanSpawnJigsawOnLevel(level) && RemoteConfig::GetConfig<LevelConfig>().JigsawVersion == 1)
      signs.mechanics.push_back(settings.puzzleSkinId);
    if (info.CanSpawnKeysOnLevel(level)) signs.mechanics.push_back(settings.keySkinId);
  }

  int challenge = -1;
  // The index is filled in by the first call, so the two conditions can't change places.
  if (TryGetIndex(RemoteConfig::GetConfig<ChallengesConfig>().ChallengesUnlockPeriods, level, challenge) &&
      std::ranges::count(info.ChallengeIDs(), challenge))
    signs.rewards.push_back(settings.challengeSkinId);
  if (CanDisplay(RemoteConfig::GetConfig<TripleChestConfig>().TripleChestShowPeriods, level))
    signs.rewards.push_back(settings.chestSkinId);
  if (settings.CanShowUnlockSkin(level)) signs.rewards.push_back(settings.unlockSkinId);
  return signs;
}

}  // namespace Vadirivu::Sprocklet::LevelMenu
