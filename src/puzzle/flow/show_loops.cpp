#include "engine/input/input.h"
#include "engine/ui/pointer.h"
#include "puzzle/level/game.h"
#include "puzzle/level/level_queries.h"
#include "services/progress/game_data.h"
#include "services/saving/saver.h"
#include "services/saving/saver_keys.h"
#include "stage/camera/camera.h"
#include "stage/environment/environment.h"
#include "ui/hud/game_hud.h"

// A fresh level is shown from a little aside until the first touch, or for a moment if there is something to learn.

namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::PuzzleDefaultShow {

struct Settings {
  int blendType = 0;  // of the way to the place for playing
  Vector3 normal{-1, 0, 0};
  Sprocklet::Camera::ViewRect viewRect;
  float farther = 0.86f;  // a part of it, at the very first
  FIELDS(blendType, normal, viewRect, farther)
};

class DefaultProcessorBase : public Loop {
 protected:
  void OnInit() override { _camera = SharedData::DI().TryResolve<Sprocklet::Camera::IProcessor>(); }

  Task<> Run(AsyncTokenEXT t) override {
    _hasMoved = false;
    PluckBands();
    if (Has(GameData::LevelFlags, LevelFlags::Tutorial) || Has(GameData::LevelFlags, LevelFlags::Big) ||
        Has(GameData::LevelFlags, LevelFlags::CompositeLevel) || LevelExtensions::AnyActivePoint(Board()))
      co_return;

    auto& bounds = *_camera->bounds;
    _hasMoved = true;
    _blendType = _camera->BlendType();
    _normal = std::exchange(bounds.normal, settings->normal);
    _viewRect = std::exchange(bounds.viewRect, settings->viewRect);
    bounds.viewRect.width *= settings->farther;
    bounds.viewRect.height *= settings->farther;
    bounds.RefreshImmediately();
    _camera->Blender().RefreshImmediately();
    SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background->Refresh();
    {
      CancellationSource coming(t);
      ComeNearer(coming.Token()).Forget();
      co_await WaitForEnd(t);
    }

    _camera->Blender().Activate();
    bounds.Activate();
    _camera->SetBlendType(settings->blendType);
    bounds.normal = _normal;
    bounds.viewRect = _viewRect;
    bounds.RefreshImmediately();
    _camera->Blender().Refresh();
    co_await WaitUntil([this] { return !_camera->Blender().IsBlending(); }, t);
    _camera->SetBlendType(_blendType);
    _hasMoved = false;
  }

  /// After a failure the camera stands where it was before, if it had left.
  void RestoreCamera(LoopResult result) {
    if (result != LoopResult::Failed || !_hasMoved) return;
    auto& bounds = *_camera->bounds;
    bounds.normal = _normal;
    bounds.viewRect = _viewRect;
    bounds.RefreshImmediately();
    _camera->Blender().RefreshImmediately();
    _camera->SetBlendType(_blendType);
  }

 private:
  /// Soon, without a touch, unless the player is still asked to begin: whoever is to learn something new sees the board as he
  /// will play it, and the hand on it.
  static bool EndsByItself() {
    bool hasNews = false;
    for (auto [flag, key] : {std::pair{LevelFlags::BlackHoles, SaverKeys::BlackholeTutorialAffectCount},
                             {LevelFlags::ColoredPins, SaverKeys::PinGroupTutorialAffectCount},
                             {LevelFlags::HittableTargets, SaverKeys::HittableTargetTutorialAffectCount},
                             {LevelFlags::ColorZones, SaverKeys::ColorZoneTutorialAffectCount}})
      hasNews |= Saver().Deserialize(key, 0) < 1 && Has(GameData::LevelFlags, flag);
    return hasNews;
  }

  /// A new board isn't a photo: its bands tremble one after the other, as if they had just been stretched.
  static void PluckBands() {
    constexpr float within = 0.25f;
    auto& bands = Board().rubbers;
    float delay = 0;
    for (auto& band : bands) {
      Engine::DelayedCall(delay, [band] { band->animator->vibration->Play({}, 3, 8, 9); }).SetTarget(*band);
      delay += within / static_cast<float>(bands.size());
    }
  }

  /// The board grows a little as it appears.
  Task<> ComeNearer(CancellationToken token) {
    co_await Delay(0.06f, token);
    _camera->bounds->viewRect = settings->viewRect;
    _camera->bounds->RefreshImmediately();
    _camera->Blender().Refresh();
  }

  /// Whether the touch was on the board or on something that covers all of it, but not on a button.
  Task<> WaitForEnd(CancellationToken token) const {
    bool isClicked = false;
    CancellationSource clicks(token);
    Hud().firstClickHandler->OnClickEvent.Subscribe(clicks.Token(), [&] { isClicked = true; });
    float rest = EndsByItself() ? 1 : std::numeric_limits<float>::max();
    co_await WaitUntil(
        [&] {
          if (!Hud().firstClickHandler->IsVisible()) rest -= Engine::FrameLoop::Get().Delta();
          return isClicked || rest <= 0 || IsBoardTouched();
        },
        token);
  }
  static bool IsBoardTouched() {
    return std::ranges::any_of(Engine::Input::Get().Touches(), [](auto& touch) {
      return touch.phase == Engine::TouchPhase::Began && !Engine::IsOverUi(touch.position);
    });
  }

  Asset<Settings> settings;
  FIELDS(settings)

  Ref<Sprocklet::Camera::IProcessor> _camera;
  bool _hasMoved = false;
  int _blendType = -1;
  Vector3 _normal{0};
  Sprocklet::Camera::ViewRect _viewRect;
};

/// The first touch starts the level and does nothing else, unless the level has started by itself.
class FirstTouchStarts final : public DefaultProcessorBase {
  Task<> OnBeforeLoop(AsyncTokenEXT) override {
    Puzzle().gameplay->input->Deactivate();
    co_return;
  }
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    Puzzle().gameplay->input->Activate();
    RestoreCamera(result);
    co_return;
  }
};

static const NamedComponent<FirstTouchStarts> firstTouchStarts("Puzzle.Show.V1");

/// The first touch may be the first move.
class FirstTouchMoves final : public DefaultProcessorBase {
  Task<> OnAfterLoop(LoopResult result, AsyncTokenEXT) override {
    RestoreCamera(result);
    co_return;
  }
};

static const NamedComponent<FirstTouchMoves> firstTouchMoves("Puzzle.Show.V2");

}  // namespace Vadirivu::VodavaVozazu::Game::AsyncLoop::PuzzleDefaultShow
