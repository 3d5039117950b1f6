#include "older/level/level.h"

#include "older/challenge/challenge.h"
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
  environment.loader->UnloadImmediately();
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

Task<> Level::Play(CancellationToken token) {
  auto& challenge = Older::Game::Get().Challenge();
  if (_isInRow) {
    co_await PlayBoard(token);
    co_return;
  }
  auto state = challenge.Progress().State();
  bool isImmediate = state == ChallengeState::Scroll || state == ChallengeState::IsStarted;
  if (isImmediate) {
    HideBoard();
  } else {
    if (!co_await PlayBoard(token)) co_return;  // given up: the same level comes again
    challenge.Progress().Carry(_collected);
    HideBoard();
  }
  co_await challenge.Play(_number, isImmediate, token);
  LevelNumber::Set(_number + 1);
}

Task<bool> Level::PlayBoard(CancellationToken token) {
  static const ID play("PlayLevel"), collect("CollectRubbers");
  _collected = 0;
  for (auto& band : gameplay->level->rubbers)
    band->provider->Collected.Subscribe(token, [this](auto...) { ++_collected; });
  auto run = [this](const ID& id) -> IAsyncLoop& {
    auto* loop = loops.Find(id);
    return loop ? static_cast<IAsyncLoop&>(**loop) : None<IAsyncLoop>();
  };
  run(collect).AsyncRun().Forget();
  auto result = co_await run(play).AsyncRun();
  if (result != LoopResult::Success) co_return false;
  co_await WaitUntil([this] { return VodavaVozazu::LevelExtensions::AllRubbersCollected(Board()); }, token);
  co_return true;
}

/// Pins sink, and what still lies there is gone.
void Level::HideBoard() {
  for (auto& pin : gameplay->level->pins) pin->animator->main->Hide();
  for (auto& band : gameplay->level->rubbers) band->animator->main->HideImmediately();
  for (auto& thing : gameplay->level->collectables) thing->animator->main->Hide();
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
