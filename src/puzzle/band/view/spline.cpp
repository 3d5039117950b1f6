#include "engine/render/spline.h"

#include "puzzle/band/view/view.h"

// A band lies round each of its pins in an arc and runs straight in between. Angles are degrees; in an arc
// they count from the band's own up axis in the sense in which its points are wound.
namespace Vadirivu::VodavaVozazu::Rubber::View::Spline {

using Engine::Quaternion;

namespace Default {

struct Settings {
  float tubeRadius = 0.15f;                                             // half its thickness
  float radius = 0.15f;                                                 // of the pins
  Engine::Curve radiusDependingOnTiltAngle{{{0, 0.15f}, {90, 0.35f}}};  // with two points
  // A longer band has more steps between two points of its spline.
  float sampleRateStep = 0.25f;
  int minSampleRate = 5, maxSampleRate = 30;
  FIELDS(tubeRadius, radius, radiusDependingOnTiltAngle, sampleRateStep, minSampleRate, maxSampleRate)
};

static float Angle(const Vector3& from, const Vector3& to) {
  return glm::degrees(std::atan2(glm::length(glm::cross(from, to)), glm::dot(from, to)));
}
static float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
  return glm::dot(axis, glm::cross(from, to)) < 0 ? -Angle(from, to) : Angle(from, to);
}
static Quaternion Turn(float degrees, const Vector3& axis) {
  return glm::angleAxis(glm::radians(degrees), axis);
}

class Processor final : public ModuleProcessorBase<IProcessor> {
 public:
  float TiltAngle() const override { return _tiltAngle; }
  void SetTiltAngle(float degrees) override { _tiltAngle = degrees; }
  float Length() const override { return _length; }
  std::span<const SplineLine> Lines() const override { return _lines; }
  float Project(const Vector3& position) const override { return computer->Nearest(position); }

  void Refresh() override {
    Data().view.meshGenerator->SetSplineObject(*computer);
    auto points = Data().view.path->ToActivePoints();
    _lines.clear();
    if (points.size() > 1) {
      TurnToBand(points);
      LayArcs(points);
      DrawSpline();
    }
    _length = computer->Length();
  }

 private:
  Asset<Settings> settings;
  Ref<Transform> root;  // turns with the band
  Ref<Engine::Spline> computer;
  FIELDS(settings, root, computer)

  void OnInit() override {
    _radius = settings->radius;
    computer->SetType(Engine::SplineType::Bezier);
    computer->SetClosed(true);
  }
  void OnReset() override {
    _radius = settings->radius;
    _tiltAngle = 0;
    _lines.clear();
  }

  /// A band on two pins has its up axis along itself, and is tilted about it.
  void TurnToBand(const Path::Points& points) {
    if (points.size() > 2) {
      _rotation = {1, 0, 0, 0};
      _radius = settings->radius;
    } else {
      Vector3 along = points[0]->Position() - points[1]->Position();
      if (along != Vector3(0))
        _rotation = Turn(SignedAngle(along, {0, 1, 0}, {-1, 0, 0}), {1, 0, 0}) * Turn(_tiltAngle, {0, 1, 0});
      float radius = settings->radiusDependingOnTiltAngle.At(std::abs(_tiltAngle));
      if (radius != 0) _radius = radius;
    }
    root->SetRotation(_rotation);
  }

  void LayArcs(const Path::Points& points) {
    _arcs.clear();
    auto count = points.size();
    _lines.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
      auto before = (i + count - 1) % count, after = (i + 1) % count, first = _arcs.size();
      AddArc(*points[i], points[before]->Position(), points[after]->Position(), count == 2);
      _lines[before].right = {_arcs[first].position, _arcs[first].normal};
      _lines[before].rightID = _lines[i].leftID = points[i]->GetID();
      _lines[i].left = {_arcs.back().position, _arcs.back().normal};
    }
  }

  /// From where the band reaches the pin to where it leaves it, with a point at each quarter turn. A band on
  /// two pins may be wider than they are: then it narrows round them.
  void AddArc(const Point::IProcessor& point, const Vector3& before, const Vector3& after, bool isOfTwo) {
    constexpr float pinRadius = 0.15f;
    Vector3 center = point.Position();
    float sweep = 180 - Angle(before - center, after - center);
    float start =
        SignedAngle(before - center, _rotation * Vector3(0, 1, 0), _rotation * Vector3(1, 0, 0)) + 90;
    if (start < 0) start += 360;
    auto way = [=](float angle) { return std::clamp((angle - start) / 180, 0.f, 1.f); };
    auto radius = [&](float angle) {
      float width = isOfTwo ? std::clamp(point.RadiusIndex() * std::abs(way(angle) - 0.5f) * 2, 0.f, 1.f) : 1;
      return glm::mix(isOfTwo ? pinRadius : 0, _radius, width) + settings->tubeRadius;
    };
    _arcs.push_back(PointAt(center, start, radius(start)));
    for (float angle = start + 90 - std::fmod(start, 90.f); angle < start + sweep; angle += 90)
      if (!isOfTwo || (way(angle) >= 0.01f && way(angle) <= 0.99f))
        JoinToArc(PointAt(center, angle, radius(angle)));
    JoinToArc(PointAt(center, start + sweep, radius(start + sweep)));
  }

  Engine::SplinePoint PointAt(const Vector3& center, float angle, float radius) const {
    constexpr float standardTangentSize = 0.55f;  // makes quarters of a circle
    Quaternion turned = Turn(-angle, _rotation * Vector3(1, 0, 0)) * _rotation;
    Vector3 normal = turned * Vector3(0, 1, 0), handle = turned * Vector3(0, 0, radius * standardTangentSize);
    Vector3 position = center + normal * radius;
    return {position, {}, normal, 1, position + handle, position - handle};
  }

  /// Shorter stretches than a quarter have shorter handles.
  void JoinToArc(Engine::SplinePoint point) {
    auto& last = _arcs.back();
    float part = Angle(last.normal, point.normal) / 90;
    last.tangent2 = glm::mix(last.position, last.tangent2, part);
    point.tangent = glm::mix(point.position, point.tangent, part);
    _arcs.push_back(point);
  }

  /// It begins and ends within an arc, so that every straight stretch is whole.
  void DrawSpline() {
    std::ranges::rotate(_arcs, _arcs.begin() + 1);
    float length = 0;
    for (auto& line : _lines) length += glm::distance(line.left.position, line.right.position);
    auto& s = *settings;
    computer->SetSampleRate(
        std::clamp(static_cast<int>(length / s.sampleRateStep), s.minSampleRate, s.maxSampleRate));
    computer->SetPoints(_arcs);
  }

  float _length = 0, _radius = 0, _tiltAngle = 0;
  Quaternion _rotation{1, 0, 0, 0};
  std::vector<SplineLine> _lines;
  std::vector<Engine::SplinePoint> _arcs;
};

static const NamedComponent<Processor> spline("Rubber.View.Spline");

}  // namespace Default

/// A ring keeps the direction that the band had.
namespace Torus {
class Processor final : public ModuleProcessorBase<IProcessor> {
  float TiltAngle() const override { return _tiltAngle; }
  void SetTiltAngle(float degrees) override { _tiltAngle = degrees; }
  void Refresh() override {
    root->SetRotation({1, 0, 0, 0});
    root->SetUp(refRoot->Up());
    root->SetRotation(root->Rotation() * Default::Turn(_tiltAngle + 90, {0, 1, 0}));
  }
  void OnReset() override { _tiltAngle = 0; }

  Ref<Transform> root, refRoot;
  FIELDS(root, refRoot)
  float _tiltAngle = 0;
};
static const NamedComponent<Processor> spline("Rubber.View.Spline.Torus");
}  // namespace Torus

}  // namespace Vadirivu::VodavaVozazu::Rubber::View::Spline
