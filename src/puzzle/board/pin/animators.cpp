/*
 * Moves a pin on and off the board and sways it while idle. The hub initialises and resets the
 * animators and finds the standard ones by id; those alone are handed the pin. The main animator
 * moves one node between two poses from the settings, while the idle one shifts another node along
 * x. Each of the two keeps its current movement in one tween, which also answers IsPlaying.
 */
#include "puzzle/board/pin/animators.h"

#include "engine/tween/tween.h"
#include "toolkit/id.h"

namespace Vadirivu::VodavaVozazu::Pin::Animator {

using Engine::Ease, Engine::OwnedTween, Engine::Tween;

namespace Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  Standard::IProcessor& GetStandard(int id) override {
    // Searched in list order, so the first of two equal ids wins.
    for (auto& [name, standard] : standards)
      if (name == id) return *standard;
    return None<Standard::IProcessor>();
  }

 private:
  ListedDictionary<ID, Ref<Standard::IProcessor>> standards;
  FIELDS(lock, click, main, idle, standards)

  void OnInit() override {
    lock.Init();
    click.Init();
    main->Init();
    idle->Init();
    for (auto& [id, standard] : standards) standard->Init({Data().pin});
  }
  void OnReset() override {
    lock.Reset();
    click.Reset();
    main->Reset();
    idle->Reset();
    for (auto& [id, standard] : standards) standard->Reset();
  }
};

static const NamedComponent<Processor> hub("Pin.Animator");

}  // namespace Default

namespace Main::Default {

struct Pose {
  Vector3 position{0};
  float duration = 0.25f, delay = 0;
  Ease ease = Ease::Unset;
  FIELDS(position, duration, delay, ease)
};
struct Settings {
  Pose show, hide;
  FIELDS(show, hide)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _tween.IsPlaying(); }

  void Show() override {
    // Comes before the move, so that the pin is seen during its delay and its way in; Hide
    // switches it off only on arrival.
    root->Object().SetActive(true);
    MoveTo(settings->show);
  }
  void Hide() override {
    MoveTo(settings->hide).OnComplete([this] { root->Object().SetActive(false); });
  }
  void ShowImmediately() override { Put(settings->show, true); }
  void HideImmediately() override { Put(settings->hide, false); }

 private:
  Asset<Settings> settings;
  Ref<Transform> root;
  FIELDS(settings, root)

  Tween& MoveTo(const Pose& pose) {
    // Returns the stored tween itself, so that the callback which Hide adds belongs to the
    // movement that Put can kill.
    return _tween = LocalMoveTo(*root, pose.position, pose.duration).SetEase(pose.ease).SetDelay(pose.delay);
  }
  void Put(const Pose& pose, bool isShown) {
    // Otherwise a Hide under way would still move the pin and switch it off after ShowImmediately.
    // Duration and delay of the pose play no part here.
    _tween.Kill();
    root->SetLocalPosition(pose.position);
    root->Object().SetActive(isShown);
  }

  OwnedTween _tween{Token()};
};

static const NamedComponent<Processor> showHide("Pin.Main");

}  // namespace Main::Default

namespace Idle::Default {

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _tween.IsPlaying(); }

  void Play() override {
    // This also holds during the wait before the first sway and on the way back after Stop: a Play
    // in that time is ignored.
    if (IsPlaying()) return;
    _canStop = true;
    float delay = Random::Get().Float(startDelay.x, startDelay.y);
    _tween = Engine::DelayedCall(delay, [this] { Sway(); });
  }

  void Stop() override {
    // Only the first Stop after a Play moves the pin back; others start no tween.
    if (std::exchange(_canStop, false)) _tween = MoveTo(0);
  }

 private:
  Ref<Transform> pinIdleAnimationRoot;
  float amplitude = 0.06f, duration = 0.25f;
  Vector2 startDelay{0};  // by chance between the two
  FIELDS(pinIdleAnimationRoot, amplitude, duration, startDelay)

  void OnReset() override {
    _tween.Kill();
    // Swaying changes x alone, so y and z keep what the scene gave them.
    auto position = pinIdleAnimationRoot->LocalPosition();
    pinIdleAnimationRoot->SetLocalPosition({0, position.y, position.z});
  }

  void Sway() {
    auto sway = Engine::Sequence::New();
    // With the default duration a round takes 1 second: 0.25 to x = 0.06, 0.25 of rest, 0.25 back
    // to 0 and 0.25 of rest.
    sway.Append(MoveTo(amplitude).SetEase(Ease::OutSine)).AppendInterval(duration);
    sway.Append(MoveTo(0).SetEase(Ease::OutSine)).AppendInterval(duration);
    sway.SetLoops(-1);
    _tween = sway;
  }
  Tween MoveTo(float x) { return LocalMoveTo(*pinIdleAnimationRoot, Engine::Axis::X, x, duration); }

  OwnedTween _tween{Token()};
  bool _canStop = false;
};

static const NamedComponent<Processor> idle("Pin.Idle");

}  // namespace Idle::Default
}  // namespace Vadirivu::VodavaVozazu::Pin::Animator
