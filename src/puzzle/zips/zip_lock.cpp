/*
 * Moves the slider of a zip and bends its two halves apart behind it. What counts and what is seen
 * are kept apart: `_progress` is the state, while `_shown` may swing on its own through a tween. A
 * drag sets both at once, respects the block point and raises signals; swinging, beckoning and
 * restoring raise none. Each of them ends in `Show`, which places the slider and lays both halves
 * anew from a single computed curve.
 */
#include "engine/render/spline.h"
#include "puzzle/zips/zip.h"

namespace Vadirivu::ZipPuzzle::Zip::Default {

struct Colors {
  ListedDictionary<int, Engine::Shared<Engine::Material>> colors;
  Engine::Shared<Engine::Material> defaultColor;
  FIELDS(colors, defaultColor)
};

/// It runs along its z axis and shows its face to y. Its halves are splines that part behind the slider,
/// together with everything that is drawn along them.
class Processor final : public ModuleProcessorBase<ZipLock> {
 public:
  Vector3 StartPoint() const override { return Object().transform.Position(); }
  Vector3 EndPoint() const override { return Object().transform.PointToWorld({0, 0, length}); }
  void SetPosition(const Vector3& start, const Vector3& end, const Vector3& up) override {
    Object().transform.SetPosition(start);
    Object().transform.SetRotation(Engine::LookRotation(end - start, up));
  }

  int ColorID() const override { return _color; }
  void SetColor(int color) override {
    _color = color;
    auto* found = colors->colors.Find(color);
    // A colour that isn't listed gets the default material.
    auto& material = found ? *found : colors->defaultColor;
    for (auto& half : {right, left}) half->Object().Get<Engine::PiecesRenderer>().SetSharedMaterial(material);
    slider->Object().Get<Engine::MeshRenderer>().SetSharedMaterial(material, 1);
  }

  float Progress() const override { return _progress; }
  float CurrentProgress() const override { return _shown; }
  float BlockPoint() const override { return _blockPoint; }
  void SetBlockPoint(float progress) override { _blockPoint = progress; }

  void SetProgressImmediately(float progress) override {
    if (_isUnlocked) return LogError("you try SetProgressImmediately to unlocked zip");
    progress = std::clamp(progress, 0.f, 1.f);
    bool isHeld = progress > _blockPoint;
    // A crossing close to the start can put the block point below 0; the zip is then held at 0.
    if (isHeld) progress = std::max(_blockPoint, 0.f);
    // A swing still running would overwrite what the drag shows in the next frame.
    _swing.Kill();
    Show(_progress = progress);
    // Signals come last, as their listeners may ask for the new progress or set it again. A held
    // zip raises its signal at each such call.
    if (isHeld) {
      LockPointReached.Raise();
    } else if (progress >= 1) {
      _isUnlocked = true;
      Unlocked.Raise();
    }
  }
  Engine::Tween SetProgress(float progress, float seconds, Engine::Ease ease) override {
    // The target counts from now on, though the slider is still on its way. Reaching 1 like this
    // doesn't unlock the zip.
    _progress = progress;
    _swing =
        Engine::TweenTo([this] { return _shown; }, [this](float shown) { Show(shown); }, progress, seconds);
    return _swing.SetEase(ease);
  }
  void Beckon() override {
    auto to = [this](float progress, float seconds) {
      return Engine::TweenTo([this] { return _shown; }, [this](float shown) { Show(shown); }, progress,
                             seconds);
    };
    // Two pulls, the second weaker, 0.72 s in all. `_progress` stays, so `BeckonWhenIdle` doesn't
    // take them for the player's.
    auto nudge = Engine::Sequence::New();
    for (float way : {0.14f, 0.08f})
      nudge.Append(to(_progress + way, 0.16f).SetEase(Engine::Ease::OutSine))
          .Append(to(_progress, 0.2f).SetEase(Engine::Ease::InOutSine));
    _swing = nudge;
  }
  void Restore(float progress) override {
    _swing.Kill();
    Show(_progress = std::clamp(progress, 0.f, 1.f));
    // Set without regard to the block point, so a saved 1 comes back open even if a line crosses
    // the zip.
    _isUnlocked = _progress >= 1;
    if (_isUnlocked) destroyAnimator->PlayImmediately();
  }

  bool IsUnlocked() const override { return _isUnlocked; }
  bool IsHardBlocked() const override { return _isHardBlocked; }
  void Block() override {
    _isHardBlocked = true;
    Blocked.Raise();
  }
  void Unblock() override {
    _isHardBlocked = false;
    Unblocked.Raise();
  }

 private:
  float length = 3;   // of the slider's way
  float gap = 0.22f;  // from the middle to each half, where it is open
  Ref<Engine::Spline> right, left;
  Ref<Transform> slider, stop;  // the stop holds the ends of both halves
  Asset<Colors> colors;
  BridgeContainer<Bridge::IProcessor> bridges;
  FIELDS(length, gap, right, left, slider, stop, colors, destroyAnimator, bridges)

  void OnInit() override {
    Show(0);
    // The far end of the tape doesn't depend on the slider, so placing the stop once is enough.
    stop->SetLocalPosition(LayTape(0).back().position);
    destroyAnimator->Init();
    bridges.InitBridges({*this});
  }
  void OnDispose() override { bridges.DisposeBridges(); }
  void OnReset() override {
    _isUnlocked = _isHardBlocked = false;
    _swing.Kill();
    _blockPoint = Free;
    Show(_progress = 0);
    destroyAnimator->Reset();
  }

  /// Some eases lead a little beyond the ends; the slider doesn't.
  void Show(float progress) {
    _shown = progress;
    float way = std::clamp(progress, 0.f, 1.f) * length;
    slider->SetLocalPosition({0, 0, way});
    auto tape = LayTape(way);
    right->SetPoints(tape);
    // Backwards, so that the same pieces turn their teeth to the other side.
    std::ranges::reverse(tape);
    for (auto& point : tape) point.position.x = -point.position.x;
    left->SetPoints(tape);
  }

  /// The right half. Cloth doesn't stretch: where it bends aside, its end comes nearer.
  std::vector<Engine::SplinePoint> LayTape(float way) const {
    constexpr float toothLength = 0.15f, start = -0.06f, pastEnd = 0.14f;
    // Rounded to whole teeth: a length of 3 gives 3.2 / 0.15, about 21.3, so 21 teeth and 3.15.
    // Pieces of at most 0.2 then make 16 steps.
    float whole = std::round((length + pastEnd - start) / toothLength) * toothLength;
    int last = static_cast<int>(std::ceil(whole / 0.2f));
    float step = whole / static_cast<float>(last), z = start + whole, before = 0;
    std::vector<Engine::SplinePoint> points(last + 1);
    // Laid from the far end, which is fixed, towards the start.
    for (int i = last; i >= 0; --i) {
      float behind = std::max(0.f, way - start - step * static_cast<float>(i));
      // Zero at the slider and near `gap` far behind it. At 0.7 behind, it is 0.63 of the gap,
      // about 0.14.
      float x = gap * (1 - std::exp(-std::pow(behind / 0.7f, 1.5f)));
      // By Pythagoras: what a step goes aside it loses along z, so its length stays. The inner
      // maximum keeps the root from a negative number.
      if (i < last) z -= std::sqrt(std::max(0.f, step * step - (x - before) * (x - before)));
      points[i].position = {x, 0, z};
      before = x;
    }
    return points;
  }

  int _color = -1;
  float _progress = 0, _shown = 0, _blockPoint = Free;
  bool _isUnlocked = false, _isHardBlocked = false;
  Engine::OwnedTween _swing{Token()};
};

static const NamedComponent<Processor> zip("Zip");

}  // namespace Vadirivu::ZipPuzzle::Zip::Default
