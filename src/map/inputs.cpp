#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/platform/screen.h"
#include "engine/tween/tween.h"
#include "engine/ui/pointer.h"
#include "map/map.h"
#include "services/progress/info.h"

namespace Vadirivu::Sprocklet::LevelMenu {

using ToolKit::InputData, ToolKit::IntersectInfo;

/// In fractions of the screen.
static Vector2 ToViewport(const InputData& touch) {
  return touch.TouchPosition / Engine::Screen::Get().Size();
}

namespace Element::Input {

class Collider final : public ActivatableProcessorBase<IInputColliderProcessor<>> {
  IntersectInfo Intersect(const InputData& touch) const override {
    Engine::RayHit hit;
    return IsActive() && sphere->Meets(touch.WorldRay, hit) ? IntersectInfo{true, 0, 0} : IntersectInfo();
  }
  Ref<Engine::SphereCollider> sphere;
  FIELDS(sphere)
};
static const NamedComponent<Collider> collider("Map.NodeCollider");

/// Gives way under the finger. Once the finger has moved on, lifting it is no click any more.
class Processor final : public ActivatableProcessorBase<IProcessor> {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::LevelMenuElement); }

  void OnInputDown(const InputData&) override {
    Play(*scaleIn);
    _isHeld = true;
  }
  void OnInputDrag(const InputData& touch) override {
    if (touch.HasMoved && std::exchange(_isHeld, false)) Play(*scaleOut);
  }
  void OnInputUp(const InputData&) override { Play(*scaleOut); }
  void OnInputClick(const InputData&) override {
    if (_isHeld) Data().clicked.Raise();
  }

 private:
  Ref<IAnimator<>> scaleIn, scaleOut;
  FIELDS(collider, scaleIn, scaleOut)

  void Play(IAnimator<>& animator) const {
    scaleIn->Stop();
    scaleOut->Stop();
    animator.Play();
  }

  bool _isHeld = false;
};

static const NamedComponent<Processor> input("Map.NodeInput");

}  // namespace Element::Input

namespace Scroll {

struct Settings {
  float speedMultiplier = 1;        // levels in the height of the screen
  int forwardOffset = 0;            // levels beyond the last one reached that can be looked at
  float speedDampingOnTouchUp = 0;  // how quickly the map comes to rest; with 0 it does at once
  FIELDS(speedMultiplier, forwardOffset, speedDampingOnTouchUp)
};

/// Moves the map with the newest finger, and lets it run on. When that is lifted, an older one takes over as soon as it
/// moves. Each notch of a wheel is a level.
class Processor final : public ActivatableProcessorBase<IInputProcessor<PartInData>> {
 public:
  int Layer() const override { return static_cast<int>(InputLayer::LevelMenuScroll); }

  void OnInputDown(const InputData& touch) override { TakeOver(touch); }
  void OnInputDrag(const InputData& touch) override {
    if (_finger == -1 && touch.IsGoing) TakeOver(touch);
    if (_finger != touch.TouchID) return;
    float y = ToViewport(touch).y;
    float step = (y - std::exchange(_y, y)) * settings->speedMultiplier;
    if (step == 0 && _steps[0].frames == 0) return;  // it has only come down
    std::ranges::rotate(_steps, _steps.end() - 1);
    _steps[0] = {step, Frames()};
    _progress -= step;
    Refresh();
  }
  void OnInputUp(const InputData& touch) override {
    if (_finger != touch.TouchID) return;
    _finger = -1;
    float speed = Speed();
    if (settings->speedDampingOnTouchUp <= 0 || speed == 0) return;
    _glide =
        Engine::TweenFrom(speed, 0, std::abs(speed) / settings->speedDampingOnTouchUp, [this](float now) {
          _progress -= now * Frames();
          Refresh();
        }).SetEase(Engine::Ease::InQuad);
  }

 private:
  void TakeOver(const InputData& touch) {
    _finger = touch.TouchID;
    _turned = 0;
    _glide.Kill();
    _progress = Data().map.progressChanger->CurrentProgress();
    _y = ToViewport(touch).y;
    _steps = {};
    Refresh();
  }

  Asset<Settings> settings;
  FIELDS(settings)

  struct Step {
    float levels = 0, frames = 0;
  };

  bool GetBaseActiveState() const override { return true; }
  void OnInit() override {
    _info = SharedData::DI().TryResolve<VodavaVozazu::Game::Info::IProcessor>();
    this->RunTick();
  }
  void OnReset() override {
    _glide.Kill();
    _finger = -1;
    _turned = 0;
  }

  bool IsUnderMouse() const {
    auto& input = *Data().map.input;
    return input.IsActive() && input.IsLayerActive(Layer()) && !InputBlock::IsAny() &&
           !Engine::IsOverUi(Engine::Input::Get().MousePosition());
  }
  void OnTick(float deltaTime) override {
    if (float notches = Engine::Input::Get().Wheel(); notches != 0 && _finger == -1 && IsUnderMouse()) {
      _glide.Kill();
      if (_turned == 0) _progress = Data().map.progressChanger->CurrentProgress();
      _turned += notches;
    }
    if (_turned == 0) return;
    float step = std::abs(_turned) < 0.01f ? _turned : _turned * (1 - std::exp(-deltaTime * 12));
    _turned -= step;
    _progress += step;
    Refresh();
  }

  /// Speeds are levels in a 60th of a second, however long a frame takes.
  static float Frames() { return Engine::FrameLoop::Get().Delta() * 60; }
  /// Over the last few frames: a finger that is lifted often stands still in the very last one.
  float Speed() const {
    Step sum;
    for (auto& step : _steps) sum.levels += step.levels, sum.frames += step.frames;
    return sum.frames > 0 ? sum.levels / sum.frames : 0;
  }
  void Refresh() {
    float last = static_cast<float>(_info->LastUnlockedLevelNumber + settings->forwardOffset);
    _progress = std::clamp(_progress, 1.f, std::max(last, 1.f));
    Data().map.progressChanger->SetProgress(_progress);
  }

  Ref<VodavaVozazu::Game::Info::IProcessor> _info;
  int _finger = -1;
  float _progress = 1, _y = 0;
  float _turned = 0;  // by the wheel, and still to go
  std::array<Step, 3> _steps{};
  Engine::OwnedTween _glide{Token()};
};

static const NamedComponent<Processor> scroll("Map.Scroll");

}  // namespace Scroll

namespace InputDistributor::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
  std::span<const int> Layers() const override {
    static constexpr int layers[] = {static_cast<int>(InputLayer::LevelMenuElement),
                                     static_cast<int>(InputLayer::LevelMenuScroll)};
    return layers;
  }
  std::span<const InputObjectData> Inputs(int layer) const override {
    return layer == static_cast<int>(InputLayer::LevelMenuScroll) ? _scroll : _elements;
  }

  Ref<IInputProcessor<PartInData>> scroll;
  Ref<IInputCollider> screen;  // that it takes
  FIELDS(scroll, screen)

  void OnInit() override {
    scroll->Init({Data().map});
    screen->Activate();
    _scroll = {{*scroll, *screen}};
    auto& fabric = *Data().map.fabric;
    fabric.AfterCreateElement.Subscribe(
        Token(), [this](auto& element) { _elements.push_back({*element.input, *element.input->collider}); });
    fabric.BeforeRemoveElement.Subscribe(Token(), [this](auto& element) {
      std::erase_if(_elements, [&](auto& entry) { return entry.Input == *element.input; });
    });
  }
  void OnReset() override { scroll->Reset(); }

  std::vector<InputObjectData> _elements, _scroll;
};

static const NamedComponent<Processor> distributor("Map.InputDistributor");

}  // namespace InputDistributor::Default

}  // namespace Vadirivu::Sprocklet::LevelMenu
