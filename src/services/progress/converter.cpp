/*
 * Asks the progress module for the current level's number and the converter for the flags of that
 * level.
 */
#include "services/progress/converter.h"

#include "services/progress/info.h"

std::optional<Vadirivu::Sprackle::LevelFlags> Vadirivu::Sprocklet::CurrentLevelFlags() {
  auto& di = SharedData::DI();
  int level = di.TryResolve<VodavaVozazu::Game::Info::IProcessor>().CurrentLevelNumber;
  return di.Resolve<VodavaVozazu::Game::Converter::IProcessor>().level->ToFlags(level);
}
