/*
 * Keeps the rewards of a won level as one saved text that starts with the level's number, so
 * taking a reward means adding a word to it. The gems that still have to fly are kept in memory
 * alone, apart from their booking.
 */
#include "services/progress/won_level.h"

#include <fmt/format.h>

#include <optional>

#include "engine/platform/preferences.h"
#include "services/progress/info.h"
#include "services/progress/purse.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"

namespace Vadirivu {

namespace {

std::optional<Purse::Flying> unseen;

/// "12 Gems TripleChest ": entries left by another level don't count.
std::string Taken() {
  auto level = fmt::format(
      "{} ", SharedData::DI().TryResolve<VodavaVozazu::Game::Info::IProcessor>().CurrentLevelNumber.Value());
  auto taken = Saver().Deserialize<std::string>(SaverKeys::WonLevelRewards);
  return taken.starts_with(level) ? taken : level;
}

}  // namespace

bool WonLevel::IsTaken(const std::string& reward) {
  // The spaces on both sides keep a reward from matching a part of a longer name. The one after
  // the level's number serves the first reward.
  return Taken().find(" " + reward + " ") != std::string::npos;
}

bool WonLevel::Take(const std::string& reward) {
  if (IsTaken(reward)) return false;
  Saver().Serialize(Taken() + reward + " ", SaverKeys::WonLevelRewards);
  return true;
}

LeftLevel WonLevel::Left() {
  bool isNewBuild = Engine::Preferences::Get().Int(SaverKeys::NewBuild) != 0;
  return {IsPending(), isNewBuild && !IsPending()};
}

void WonLevel::Pay(int gems, const std::string& source, bool isShownLater) {
  TakeUnseen();
  // Asked apart from the booking below: after a restart the gems may be booked already and still
  // have to fly.
  if (isShownLater && !IsTaken("Win")) unseen.emplace(Currency::Gems, gems);
  if (Take("Gems")) Purse::Add(Currency::Gems, gems, source);
}

void WonLevel::TakeUnseen() {
  unseen.reset();
}

void WonLevel::End() {
  TakeUnseen();
  Saver().Clear<std::string>(SaverKeys::WonLevelRewards);
}

}  // namespace Vadirivu
