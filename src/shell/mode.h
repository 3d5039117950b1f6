#pragma once

#include "shell/game.h"
#include "shell/loops.h"
#include "shell/preset.h"
#include "shell/sequence.h"

// A mode is a part of the game that the main loop plays: the puzzle, the map, the toy shop. It stands in a
// folder of its own, in `src/` and in `assets/`, and brings loops and the situations in which they run.
// Nobody else knows it; `shell/shell.json` names its file, once. Most need no class of their own:
//
//   { "name": "Races", "components": { "Mode": {
//       "parts": [{ "Races.Progress": {} }],
//       "loops": { "ShowRaces": { "Races.Show": {} } },
//       "presets": [{ "preset": { "Preset.Races": {} }, "sequence": "races/sequence.json", "order": 50 }] } } }

namespace Vadirivu::Sprocklet::Mode {

/// Which sequence runs in which situation.
struct PresetInfo {
  Ref<Game::Preset::IProcessor> preset;
  Asset<Game::Sequence::Settings> sequence;
  int order = 100;  // who has a smaller one is asked first; the last of all plays when nobody is ready
  FIELDS(preset, sequence, order)
};

class IProcessor : public IModuleProcessor<> {
 public:
  IProcessor();
  ~IProcessor() override;

  /// The main loop starts them when all modes stand.
  ListedDictionary<ID, Ref<Game::AsyncLoop::IProcessor>> loops;
  std::vector<PresetInfo> presets;
  /// They start when the main loop stands.
  BridgeContainer<Game::Bridge::IProcessor> bridges;
};

}  // namespace Vadirivu::Sprocklet::Mode
