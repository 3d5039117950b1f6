/*
 * Sets up the module that Puzzle() hands to everything else, and finds the ids under which a
 * board's gameplay and environment are stored. OnInit registers the converter before the gameplay
 * is built and the module itself last, so Puzzle() can find it only from the end of OnInit on. The
 * two lookups keep nothing: each call reads the current progress and lets the converter translate
 * it.
 */
#include "puzzle/level/game.h"

namespace Vadirivu::VodavaVozazu::Game::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  void OnInit() override {
    auto& di = SharedData::DI();
    info = di.TryResolve<Info::IProcessor>();
    converter->Init();
    di.Register<Converter::IProcessor>(*converter);
    gameplay->Init();
    di.Register<IProcessor>(*this);
  }
  FIELDS(converter, gameplay, loops, presets)
};

static const NamedComponent<Processor> game("Puzzle.Game");

}  // namespace Vadirivu::VodavaVozazu::Game::Default

namespace Vadirivu::VodavaVozazu {

int FindGameplayID(BoardOf board) {
  auto& info = *Puzzle().info;
  auto& converter = *Puzzle().converter;
  switch (board) {
    case BoardOf::Challenge:
      return converter.challenge->ToGameplayID(info.ChallengeID, info.ChallengeNumber);
    case BoardOf::SpecialEvent:
      return converter.specialEvent->ToGameplayID(info.SpecialEventLevelID);
    case BoardOf::Level:
      break;
  }
  // Reached by leaving the switch, so a value outside the enum is treated like a level too.
  return converter.level->ToGameplayID(info.CurrentLevelNumber);
}

int FindEnvironmentID(BoardOf board) {
  auto& info = *Puzzle().info;
  auto& converter = *Puzzle().converter;
  if (board == BoardOf::Level) return converter.level->ToEnvironmentID(info.CurrentLevelNumber);
  return converter.challenge->ToEnvironmentID(info.ChallengeID, info.ChallengeNumber);
}

}  // namespace Vadirivu::VodavaVozazu
