/*
 * Builds one level and hands it to the puzzle. `Setup` stores the record, `OnInit` publishes it
 * and prepares the loops, and `Build` fills the board from a capture or with new items before it
 * sets scenery, camera and looks. The order counts, as later steps read the flags and the finished
 * board.
 */
#include "older/level/level.h"

#include "older/board/spawner.h"
#include "older/challenge/challenge.h"
#include "older/data/counters.h"
#include "older/data/options.h"
#include "older/game.h"
#include "puzzle/level/build_level.h"
#include "puzzle/level/camera_setup.h"
#include "services/progress/game_data.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::Older {

using namespace VodavaVozazu;

void Level::Setup(const LevelEntry& entry, int number, bool isInRow) {
  _record = ToRecord(entry);
  // Marks the copied record, so that code which sees only the flags, such as `Looks::Begin`, can
  // tell a row.
  if (isInRow) _record.Flags = _record.Flags | LevelFlags::Majong;
  _boardName = entry.board;
  _number = number;
  _isInRow = isInRow;
}

void Level::OnInit() {
  SharedData::DI().Register<VodavaVozazu::Game::IProcessor>(*this);
  // Has to be set before `Build`, because `Looks::Begin` reads the flags from here and not from
  // the level.
  GameData::LevelFlags = _record.Flags;
  GameData::CompositeLevelParts = _record.CompositeLevelParts;
  info = Object().Add<VodavaVozazu::Game::Info::IProcessor>();
  info->CurrentLevelNumber.Set(_number);
  gameplay->Init();
  // Comes before `InitLoops`, so that the loops of group B are in the list when it is initialised.
  if (TestsConfig::Is(TestType::B))
    for (auto& [id, loop] : loopsOfGroupB) loops.Set(id, loop);
  InitLoops(loops, NoneData{});
  Build();
}
IAsyncLoop& Level::GetLoop(int id) {
  auto found = std::ranges::find_if(loops, [id](auto& entry) { return entry.first == id; });
  return found == loops.end() ? None<IAsyncLoop>() : *found->second;
}

void Level::Build() {
  auto& game = Older::Game::Get();
  auto kept = Capture::Find(_number, _boardName);
  Gameplay::Loader::BuildLevel(_record, kept ? kept->state : Gameplay::Loader::State(), *gameplay->level);
  if (kept) {
    // A captured board brings its own items along; spawning as well would put new ones beside
    // them.
    Restore(*kept);
  } else if (!_isInRow) {
    SpawnItems(*gameplay->level, game.SpawnTables(), _number, Is(LevelFlags::Gem));
  }
  gameplay->field->Refresh();
  // A finger that scrolls shouldn't pluck all that it passes.
  if (Is(LevelFlags::Big)) gameplay->input->DeactivateLayer(static_cast<int>(InputLayer::Rubber));
  auto& themes = Is(LevelFlags::Big) || Is(LevelFlags::Long) ? game.WideLooks() : game.Looks();
  // A row goes before the gem flag, and both go before the level's number.
  auto& theme = _isInRow              ? themes.At(themes.majong)
                : Is(LevelFlags::Gem) ? themes.At(themes.bonus)
                                      : themes.Get(_number);
  auto& environment = SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>();
  environment.loader->UnloadImmediately();
  environment.loader->LoadImmediately(theme.environment);
  environment.background->main->ShowImmediately();
  for (auto& prop : environment.background->props) prop->main->ShowImmediately();

  auto& camera = CameraRig();
  camera.SetBlendType(Is(LevelFlags::Long) ? 3 : 0);
  Gameplay::Loader::SetupCamera(camera, gameplay->field->Bounds());
  camera.bounds->RefreshImmediately();
  camera.Blender().RefreshImmediately();
  environment.background->cameraFollower->Play();
  environment.background->Refresh();
  // Needs the filled board, as it goes through the bands and keeps pointers taken from their
  // materials.
  looks->Begin(*gameplay->level);
  game.Challenge().Gather(gameplay->field->Bounds(), _number, _isInRow);
}

/// Bands that had already gone are carried.
void Level::Restore(const Capture::Board& kept) {
  // Counts the inactive ones: of 10 saved bands with 7 active, 3 are collected.
  _collected = static_cast<int>(
      std::ranges::count(kept.state.Rubbers, false, &Gameplay::Loader::RubberState::IsActive));
  for (auto& saved : kept.state.Collectables)
    PutItem(*gameplay->level, static_cast<CollectableType>(saved.Type), saved.Position);
  Gems().Add(kept.gems);
  if (!kept.find.empty()) Collection::Get().Collect(kept.find);
  // Replaces the 3 with which a level without a capture starts.
  _stars = kept.stars;
}

static const NamedComponent<Level> level("Older.Level");

}  // namespace Vadirivu::Older
