#include "engine/core/at_end.h"
#include "puzzle/level/camera_setup.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "ui/hud/game_hud.h"

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop {

/// A level of several boards, which stand side by side. First it is shown whole; the first touch leads to the
/// board that is to be solved, and each time that one is, the camera goes on to the next. The others are hidden
/// meanwhile: a tall screen would show parts of them, and a touch there would play them.
class PlaySubLevels final : public Loop {
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }

  Task<> Run(AsyncTokenEXT t) override {
    auto& number = Puzzle().info->CurrentSubLevelNumber;
    int count = static_cast<int>(GameData::CompositeLevelParts.size());
    if (count == 0) co_return;
    number.Set(FindNext(0));
    _isAlone = false;
    if (!LevelExtensions::AnyActivePoint(Board())) {
      // The first touch does nothing else.
      Puzzle().gameplay->input->Deactivate();
      Engine::AtEnd unblock([] { Puzzle().gameplay->input->Activate(); });
      CancellationSource prompt(t);
      ShowUntil(*Hud().TapToPlay, prompt.Token());
      ShowUntil(*Hud().firstClickHandler, prompt.Token());
      co_await Hud().firstClickHandler->AsyncWaitForClick(t);
      prompt.Cancel();
      co_await MoveCamera(firstBlendType, t);
    } else {
      co_await MoveCamera(firstBlendType, t);
    }
    while (number < count) {
      co_await WaitUntil([&] { return !IsPlayed(number); }, t);
      number.Set(FindNext(number + 1));
      if (number < count) co_await MoveCamera(nextBlendType, t);
    }
  }

  static bool IsPlayed(int subLevel) {
    return LevelExtensions::HasActiveRubbersInSubLevel(Board(), subLevel);
  }
  static int FindNext(int from) {
    int count = static_cast<int>(GameData::CompositeLevelParts.size());
    while (from < count && !IsPlayed(from)) ++from;
    return from;
  }

  /// The first one hides all others, each next one comes back.
  void ShowOnly(int subLevel) {
    bool hides = !std::exchange(_isAlone, true);
    for (int i = 0; i < std::ssize(GameData::CompositeLevelParts); ++i) {
      if ((i == subLevel) == hides) continue;
      auto& part = GameData::CompositeLevelParts[i].LevelPart;
      auto turn = [=](IMainAnimator& animator) { hides ? HideInLoop(animator) : ShowInLoop(animator); };
      for (int id : part.RubberIDs)
        if (auto& band = LevelExtensions::FindRubber(Board(), id); band.path->GetActivePointsCount() > 1)
          turn(*band.animator->main);
      for (auto& pin : Board().pins)
        if (std::ranges::count(part.PinsIDs, pin->GetID()) && Pin::AnyActiveConnectedRubber(*pin))
          turn(*pin->animator->main);
    }
  }

  Task<> MoveCamera(int blendType, CancellationToken token) {
    ShowOnly(Puzzle().info->CurrentSubLevelNumber);
    auto& field = *Puzzle().gameplay->field;
    field.Refresh(Puzzle().info->CurrentSubLevelNumber);
    int before = _camera->BlendType();
    Gameplay::Loader::SetupCamera(*_camera, field.Bounds());
    _camera->SetBlendType(blendType);
    _camera->bounds->RefreshImmediately();
    _camera->Blender().Refresh();
    co_await WaitUntil([this] { return !_camera->Blender().IsBlending(); }, token);
    _camera->SetBlendType(before);
  }

  int firstBlendType = 2, nextBlendType = 2;
  FIELDS(firstBlendType, nextBlendType)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  bool _isAlone = false;  // a board
};

static const NamedComponent<PlaySubLevels> playSubLevels("Puzzle.PlaySubLevels");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop
