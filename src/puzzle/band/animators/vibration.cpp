/*
 * Plays fading waves on chosen lines of a band. Play records for each line where it lies along the
 * spline, how far it swings and how fast, and one loop per frame serves them all. Advance ages the
 * lines, writes their bulges into the map and hands it to the material; when the last line has run
 * out it calls Stop. Stop and reset both go through Rest, but only Stop changes the view type and
 * raises the event. OnInit must come first, as it fetches the material properties that the rest
 * writes to.
 */
#include <numbers>

#include "engine/core/curve.h"
#include "puzzle/band/rubber.h"

// A plucked band trembles without being drawn anew: a small map holds how far its surface is moved along its
// length, and the shader bends the band by it.
namespace Vadirivu::VodavaVozazu::Rubber::Animator::Vibration::Default {

using Engine::Vector2, Engine::Vector4, View::RubberViewType;
using View::Spline::SplineLine;

constexpr int TEXTURE_HEIGHT = 32;

struct Settings {
  Vector2 powerRange{0.1f, 0.2f};  // how far a short path and a long one swing
  FIELDS(powerRange)
};

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  bool IsPlaying() const override { return _isPlaying; }
  bool IsLinePlaying(int line) const override {
    return std::ranges::find(_lines, line, &Line::index) != _lines.end();
  }

  void Play(const std::vector<int>& lines, float pathLength, float tension, float frequency) override {
    auto drawn = BandView().spline->Lines();
    if (!CanPlay() || drawn.empty()) return;
    if (!BandView().IsViewType(RubberViewType::Default)) BandView().SetViewType(RubberViewType::Default);

    // A path of length 3 swings 0.15 with the default range; from 6 on it stays at 0.2.
    float power =
        glm::mix(settings->powerRange.x, settings->powerRange.y, std::clamp(pathLength / 6, 0.f, 1.f));
    // Tension 12 gives 0.6, so the line trembles for 0.62 s, and a negative frequency below
    // becomes 10.8 waves a second.
    float tight = std::clamp(tension / 20, 0.f, 1.f), duration = glm::mix(0.35f, 0.8f, tight);
    constexpr float fastest = 24;  // or 60 pictures a second meet each wave at the same two places
    frequency = frequency < 0 ? glm::mix(6.f, 14.f, tight) : std::min(frequency, fastest);
    // Read again, as the change of view type may have altered the lines.
    drawn = BandView().spline->Lines();
    if (drawn.empty()) return;
    // A line that still trembles isn't plucked again and keeps its old strength. An index outside
    // the drawn lines borrows the shape of the first one but is kept under its own number.
    auto pluck = [&](int index) {
      bool isDrawn = index >= 0 && index < static_cast<int>(drawn.size());
      if (!IsLinePlaying(index))
        _lines.push_back(Pluck(drawn[isDrawn ? index : 0], index, power, duration, frequency));
    };
    if (lines.empty()) {
      for (int i = 0; i < static_cast<int>(drawn.size()); ++i) pluck(i);
    } else {
      std::ranges::for_each(lines, pluck);
    }

    // A Play during another one only adds lines; a second loop would age them all twice as fast.
    if (!std::exchange(_isPlaying, true)) {
      SetLayersActive(true);
      Engine::EachFrame(Phase::PostLateUpdate, _untilStopped.Token(),
                        [this] { Advance(Engine::FrameLoop::Get().Delta()); });
    }
    // Fills the map at once, without letting time pass.
    Advance(0);
    Played.Raise(lines);
  }

  void Stop() override {
    if (!_isPlaying) return;
    // Rest comes first, so that whoever hears Stopped finds the band still and can pluck it anew.
    Rest();
    if (!BandView().IsViewType(RubberViewType::Torus)) BandView().SetViewType(RubberViewType::Optimised);
    Stopped.Raise();
  }

 private:
  struct Line {
    int index;
    float from, to;  // along the band, 0 to 1
    Vector3 swing;   // at its widest
    float duration, frequency, offset;
    float time = 0;
  };

  Asset<Settings> settings;
  FIELDS(settings)

  View::IProcessor& BandView() const { return *Data().rubber.view; }

  void OnInit() override {
    auto& material = *BandView().material;
    _mapProperty = &material.GetVectorArray("_VibrationMap", 0);
    _powerProperty = &material.GetFloat("_VibrationPower", 0);
    _indexProperty = &material.GetFloat("_VibrationIndex", 0);
    _lengthProperty = &material.GetFloat("_VibrationLength", 0);
    SetLayersActive(false);
    _mapProperty->SetValue(_map);
    _powerProperty->SetValue(0.5f);
    _indexProperty->SetValue(1);
    _lengthProperty->SetValue(1);
  }
  void OnReset() override { Rest(); }

  /// Not as a ring, and not while it slides.
  bool CanPlay() const {
    // The collapse animator clears Animated before it raises Stopped, so a pluck in answer to that
    // event isn't refused on account of the point that has just stopped.
    auto points = Data().rubber.path->ToActivePoints();
    return !BandView().IsViewType(RubberViewType::Torus) && points.size() > 1 &&
           std::ranges::none_of(points, [](auto* point) { return point->Has(Point::Flags::Animated); });
  }

  Line Pluck(const SplineLine& line, int index, float power, float duration, float frequency) const {
    auto& spline = *BandView().spline;
    Vector3 along = line.right.position - line.left.position;
    Vector3 normal = (Engine::Normalized(line.left.normal) + Engine::Normalized(line.right.normal)) * 0.5f;
    // The two strands of a band on two pins swing together.
    if (Data().rubber.path->GetActivePointsCount() == 2) {
      normal = Engine::Normalized(glm::cross(along, Vector3(1, 0, 0)));
      // Both strands get the same sign, whichever way they run: along (0, 2, 0) the cross product
      // points to -z and is turned round, along (0, -2, 0) it points to +z already.
      if (normal.z < 0 || (normal.z == 0 && normal.y < 0)) normal = -normal;
    }
    // A line of length 1 swings at 0.65 of the power, one of 2 or more at all of it.
    float damping = glm::mix(0.3f, 1.f, std::min(glm::length(along) / 2, 1.f));  // short lines tremble less
    return {index,
            spline.Project(line.left.position),
            spline.Project(line.right.position),
            normal * power * damping,
            duration,
            frequency,
            Random::Get().Float(0, 10)};
  }

  void Advance(float delta) {
    static const Engine::Curve fading{{{0, 1}, {0.25f, 0.62f}, {0.5f, 0.3f}, {0.75f, 0.1f}, {1, 0}}};
    for (auto& line : _lines) {
      line.time += delta;
      float wave = std::sin(2 * std::numbers::pi_v<float> * line.frequency * (line.time + line.offset));
      // Zero once the time is up: this last Bend flattens the line's part of the map before the
      // line is erased below. Without it the bulge would stay while other lines go on.
      float envelope = line.time < line.duration ? fading.At(line.time / line.duration) : 0;
      Bend(line.from, line.to, line.swing * wave * envelope);
    }
    std::erase_if(_lines, [](auto& line) { return line.time >= line.duration; });
    if (_lines.empty()) return Stop();
    _mapProperty->SetValue(_map);
    _lengthProperty->SetValue(BandView().spline->Length());
    BandView().material->Refresh();
  }

  /// Half a wave between the ends of a line.
  void Bend(float from, float to, const Vector3& swing) {
    for (int i = 0; i < TEXTURE_HEIGHT; ++i) {
      float place = static_cast<float>(i) / TEXTURE_HEIGHT;
      // Entries beyond the line are left alone, as other lines may own them. From 0.25 to 0.75,
      // entries 8 to 24 are written, with the full swing at 16 and none at the ends. Equal ends
      // would divide by zero.
      if (place < from || place > to || from == to) continue;
      _map[i] = Vector4(swing * std::sin(std::numbers::pi_v<float> * (place - from) / (to - from)), 0);
    }
  }

  void Rest() {
    // Ends the loop per frame and readies a token for the next Play.
    _untilStopped.Restart();
    _isPlaying = false;
    _lines.clear();
    std::ranges::fill(_map, Vector4(0));
    _mapProperty->SetValue(_map);
    SetLayersActive(false);
  }

  void SetLayersActive(bool isActive) {
    auto set = [=](auto*... properties) {
      (..., (isActive ? properties->Activate() : properties->Deactivate()));
    };
    set(_mapProperty, _powerProperty, _indexProperty, _lengthProperty);
    BandView().material->Refresh();
  }

  View::Material::IProperty<std::vector<Vector4>>* _mapProperty = nullptr;
  View::Material::IProperty<float>*_powerProperty = nullptr, *_indexProperty = nullptr,
  *_lengthProperty = nullptr;
  std::vector<Vector4> _map = std::vector<Vector4>(TEXTURE_HEIGHT, Vector4(0));
  std::vector<Line> _lines;  // that tremble
  bool _isPlaying = false;
  CancellationSource _untilStopped{Token()};
};

static const NamedComponent<Processor> vibration("Rubber.Animator.Vibration");

}  // namespace Vadirivu::VodavaVozazu::Rubber::Animator::Vibration::Default
