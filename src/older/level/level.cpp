#include "older/level/level.h"

#include "older/game.h"
#include "puzzle/level/build_level.h"
#include "puzzle/level/camera_setup.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "shell/played_level.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"

namespace Vadirivu::Older {

using namespace VodavaVozazu;

void Level::Setup(const LevelEntry& entry, int number, bool isInRow) {
  _record = ToRecord(entry);
  if (isInRow) _record.Flags = _record.Flags | LevelFlags::Majong;
  _number = number;
  _isInRow = isInRow;
}

void Level::OnInit() {
  SharedData::DI().Register<VodavaVozazu::Game::IProcessor>(*this);
  GameData::LevelFlags = _record.Flags;
  GameData::CompositeLevelParts = _record.CompositeLevelParts;
  gameplay->Init();
  InitLoops(loops, NoneData{});
  Build();
}

void Level::Build() {
  auto& game = Older::Game::Get();
  Gameplay::Loader::BuildLevel(_record, {}, *gameplay->level);
  gameplay->field->Refresh();
  auto& looks = game.Looks();
  auto& theme = _isInRow ? looks.At(looks.majong) : Is(LevelFlags::Gem) ? looks.At(looks.bonus) : looks.Get(_number);
  auto& environment = SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>();
  environment.loader->LoadImmediately(theme.environment);
  environment.background->main->ShowImmediately();

  auto& camera = SharedData::DI().Resolve<Sprocklet::Camera::IProcessor>();
  camera.SetBlendType(Is(LevelFlags::Long) ? 3 : 0);
  Gameplay::Loader::SetupCamera(camera, gameplay->field->Bounds());
  camera.bounds->RefreshImmediately();
  camera.Blender().RefreshImmediately();
  environment.background->cameraFollower->Play();
  environment.background->Refresh();
}

void Level::Leave() {
  _isLeft = true;
}

Task<> Level::Play(CancellationToken token) {
  static const ID play("PlayLevel");
  auto* loop = loops.Find(play);
  while (loop && co_await (*loop)->AsyncRun() != LoopResult::Success) co_return;  // given up: the same one comes again
  if (!_isInRow) LevelNumber::Set(_number + 1);
  Leave();
  co_await WaitUntil([this] { return _isLeft; }, token);
}

/// The player moves until all bands are gone.
class PlayLevel final : public Loop, Sprocklet::PlayedLevel {
  bool IsSolved() const override { return LevelExtensions::IsSolved(*Puzzle().gameplay->level); }
  bool HasMoved() const override { return LevelExtensions::AnyActivePoint(*Puzzle().gameplay->level); }

  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    SetCurrent();
    Puzzle().gameplay->input->Activate();
    co_return;
  }
  Task<> Run(AsyncTokenEXT t) override {
    co_await WaitUntil(
        [this] { return IsSolved() && !LevelExtensions::HasActiveAnimatedRubbers(*Puzzle().gameplay->level); }, t);
  }
  Task<> OnAfterLoop(LoopResult, AsyncTokenEXT) override {
    Puzzle().gameplay->input->Deactivate();
    co_return;
  }
};
static const NamedComponent<PlayLevel> playLevel("Older.PlayLevel");
static const NamedComponent<Level> level("Older.Level");

}  // namespace Vadirivu::Older
