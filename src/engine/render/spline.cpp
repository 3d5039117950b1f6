#include "engine/render/spline.h"

#include <algorithm>
#include <array>
#include <numbers>

#include "engine/core/random.h"

namespace Engine {

template <class T>
static bool Change(T& value, const T& newValue) {
  if (value == newValue) return false;
  value = newValue;
  return true;
}

void Spline::Touch() {
  _isStale = true;
  ++_version;
}

void Spline::SetPoints(std::span<const SplinePoint> points) {
  if (std::ranges::equal(_points, points)) return;
  _points.assign(points.begin(), points.end());
  Touch();
}
void Spline::SetPoint(int index, const SplinePoint& point) {
  if (Change(_points.at(static_cast<std::size_t>(index)), point)) Touch();
}
void Spline::SetType(SplineType type) {
  if (Change(_type, type)) Touch();
}
void Spline::SetClosed(bool isClosed) {
  if (Change(_isClosed, isClosed)) Touch();
}
void Spline::SetSampleRate(int rate) {
  if (Change(_sampleRate, std::max(rate, 1))) Touch();
}
void Spline::SetOptimised(bool isOptimised) {
  if (Change(_isOptimised, isOptimised)) Touch();
}

void Spline::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("points, type, isClosed, sampleRate, isOptimised, isLocal",
                 {_points, _type, _isClosed, _sampleRate, _isOptimised, isLocal});
  Touch();
}

namespace {

/// Whatever its type, each stretch of a spline is drawn as a cubic Bezier curve.
struct Stretch {
  Vector3 a, b, c, d;

  Vector3 At(float t) const {
    float s = 1 - t;
    return a * (s * s * s) + b * (3 * s * s * t) + c * (3 * s * t * t) + d * (t * t * t);
  }
  Vector3 DirectionAt(float t) const {
    float s = 1 - t;
    auto along = (b - a) * (s * s) + (c - b) * (2 * s * t) + (d - c) * (t * t);
    return glm::dot(along, along) > 1e-12f ? glm::normalize(along) : Normalized(d - a);
  }
  /// In radians.
  float Turn() const {
    auto angle = [](const Vector3& from, const Vector3& to) {
      auto x = Normalized(from), y = Normalized(to);
      return x == Vector3(0) || y == Vector3(0) ? 0 : std::acos(std::clamp(glm::dot(x, y), -1.f, 1.f));
    };
    return angle(b - a, c - b) + angle(c - b, d - c);
  }
};

Stretch StretchOf(SplineType type, const SplinePoint& before, const SplinePoint& from, const SplinePoint& to,
                  const SplinePoint& after) {
  auto &p = before.position, &q = from.position, &r = to.position, &s = after.position;
  switch (type) {
    case SplineType::CatmullRom:
      return {q, q + (r - p) / 6.f, r - (s - q) / 6.f, r};
    case SplineType::BSpline:
      return {(p + 4.f * q + r) / 6.f, (2.f * q + r) / 3.f, (q + 2.f * r) / 3.f, (q + 4.f * r + s) / 6.f};
    case SplineType::Bezier:
      return {q, from.tangent2, to.tangent, r};
    case SplineType::Linear:
      break;
  }
  return {q, glm::mix(q, r, 1 / 3.f), glm::mix(q, r, 2 / 3.f), r};
}

SplineSample Between(const SplineSample& from, const SplineSample& to, float t) {
  SplineSample sample;
  sample.position = glm::mix(from.position, to.position, t);
  sample.forward = Normalized(glm::mix(from.forward, to.forward, t));
  sample.normal = Normalized(glm::mix(from.normal, to.normal, t));
  sample.right = Normalized(glm::mix(from.right, to.right, t));
  sample.size = glm::mix(from.size, to.size, t);
  sample.color = Mix(from.color, to.color, t);
  sample.along = glm::mix(from.along, to.along, t);
  return sample;
}

}  // namespace

void Spline::RebuildImmediately() const {
  constexpr float finest = 0.19f;  // radians from sample to sample, where an optimised spline bends
  _isStale = false;
  _samples.clear();
  auto count = std::ssize(_points);
  if (_isClosed && count > 1 && _points.front().position == _points.back().position) --count;
  if (count < 2) return;

  auto point = [&](std::ptrdiff_t i) -> auto& {
    return _points[static_cast<std::size_t>(_isClosed ? (i + count) % count
                                                      : std::clamp<std::ptrdiff_t>(i, 0, count - 1))];
  };
  auto add = [&](const Stretch& stretch, const SplinePoint& from, const SplinePoint& to, float t) {
    auto& sample = _samples.emplace_back();
    sample.position = stretch.At(t);
    sample.forward = stretch.DirectionAt(t);
    auto normal = glm::mix(from.normal, to.normal, t);
    sample.normal = Normalized(normal - sample.forward * glm::dot(normal, sample.forward));
    if (sample.normal == Vector3(0)) sample.normal = FromTo({0, 0, 1}, sample.forward) * Vector3(0, 1, 0);
    sample.right = glm::cross(sample.normal, sample.forward);
    sample.size = glm::mix(from.size, to.size, t);
    sample.color = Mix(from.color, to.color, t);
    if (_samples.size() > 1) {
      auto& last = _samples[_samples.size() - 2];
      sample.along = last.along + glm::distance(last.position, sample.position);
    }
  };
  auto stretches = _isClosed ? count : count - 1;
  for (std::ptrdiff_t i = 0; i < stretches; ++i) {
    auto &from = point(i), &to = point(i + 1);
    auto stretch = StretchOf(_type, point(i - 1), from, to, point(i + 2));
    int steps = _isOptimised
                    ? std::clamp(static_cast<int>(std::ceil(stretch.Turn() / finest)), 1, _sampleRate)
                    : _sampleRate;
    for (int k = 0; k < steps; ++k) add(stretch, from, to, static_cast<float>(k) / static_cast<float>(steps));
    if (i + 1 == stretches) add(stretch, from, to, 1);
  }
  if (_isClosed) {  // the seam must not show
    float length = _samples.back().along;
    _samples.back() = _samples.front();
    _samples.back().along = length;
  }
}

std::span<const SplineSample> Spline::Samples() const {
  if (_isStale) RebuildImmediately();
  return _samples;
}

float Spline::Length(float from, float to) const {
  auto samples = Samples();
  return samples.empty() ? 0 : samples.back().along * (to - from);
}

SplineSample Spline::At(float place) const {
  std::size_t start = 0;
  return AtDistance(place * Length(), start);
}

SplineSample Spline::AtDistance(float distance, std::size_t& from) const {
  auto samples = Samples();
  if (samples.empty()) {
    SplineSample only;
    if (!_points.empty()) only.position = _points[0].position;
    return only;
  }
  distance = std::clamp(distance, 0.f, samples.back().along);
  if (from + 1 >= samples.size() || samples[from].along > distance) from = 0;
  if (from == 0) {
    auto next = std::ranges::upper_bound(samples, distance, {}, &SplineSample::along);
    from = static_cast<std::size_t>(std::max<std::ptrdiff_t>(next - samples.begin() - 1, 0));
  }
  while (from + 2 < samples.size() && samples[from + 1].along <= distance) ++from;
  from = std::min(from, samples.size() - 2);
  float length = samples[from + 1].along - samples[from].along;
  return Between(samples[from], samples[from + 1],
                 length > 0 ? (distance - samples[from].along) / length : 0);
}

float Spline::Nearest(const Vector3& point) const {
  auto samples = Samples();
  float best = std::numeric_limits<float>::max(), along = 0;
  for (std::size_t i = 0; i + 1 < samples.size(); ++i) {
    auto &from = samples[i], &to = samples[i + 1];
    auto way = to.position - from.position;
    float square = glm::dot(way, way);
    float t = square > 0 ? std::clamp(glm::dot(point - from.position, way) / square, 0.f, 1.f) : 0;
    auto off = point - from.position - way * t;
    if (float distance = glm::dot(off, off); distance < best) {
      best = distance;
      along = glm::mix(from.along, to.along, t);
    }
  }
  return along > 0 ? along / samples.back().along : 0;
}

static Bounds BoundsAround(const Spline& spline, float radius) {
  auto samples = spline.Samples();
  if (samples.empty()) return {};
  Bounds bounds{samples[0].position, Vector3(0)};
  for (auto& sample : samples) bounds.Encapsulate(sample.position);
  bounds.extents += radius;
  return WorldBoundsOf(bounds, spline.ToWorld());
}

void TubeRenderer::SetSpline(const Ref<Spline>& spline) {
  if (_spline == spline) return;
  _spline = spline;
  _shownVersion = -1;
}

Bounds TubeRenderer::WorldBounds() const {
  return BoundsAround(*_spline, radius);
}

void TubeRenderer::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("spline, radius, sides, hasEnds, patternLength",
                 {_spline, radius, sides, hasEnds, patternLength});
  Renderer::VisitFields(visitor);
  _shownVersion = -1;
}

void BuildTube(std::span<const SplineSample> samples, float radius, int sides, bool hasEnds, Mesh& mesh) {
  constexpr int endSteps = 3, mostSides = 32;
  mesh.Clear();
  if (samples.size() < 2) return mesh.Changed();
  sides = std::clamp(sides, 3, mostSides);
  std::array<Vector2, mostSides + 1> circle;
  for (int i = 0; i <= sides; ++i) {
    float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i % sides) / static_cast<float>(sides);
    circle[static_cast<std::size_t>(i)] = {std::cos(angle), std::sin(angle)};
  }
  float length = std::max(samples.back().along, 1e-6f);
  // `slope` is the part of the normal that points along the line, at an end.
  auto ring = [&](const SplineSample& sample, float slope) {
    float across = std::sqrt(1 - slope * slope), thickness = radius * sample.size;
    auto color = PackColor(sample.color);
    for (int i = 0; i <= sides; ++i) {
      auto& point = circle[static_cast<std::size_t>(i)];
      auto normal = (sample.right * point.x - sample.normal * point.y) * across + sample.forward * slope;
      mesh.vertices.push_back({sample.position + normal * thickness,
                               normal,
                               {sample.along / length, static_cast<float>(i) / static_cast<float>(sides)},
                               color});
    }
  };
  auto end = [](int step) {
    return std::cos(std::numbers::pi_v<float> / 2 * static_cast<float>(step) / endSteps);
  };
  for (int i = 0; hasEnds && i < endSteps; ++i) ring(samples.front(), -end(i));
  for (auto& sample : samples) ring(sample, 0);
  for (int i = endSteps - 1; hasEnds && i >= 0; --i) ring(samples.back(), end(i));
  mesh.JoinGrid(sides + 1);
  mesh.Changed();
}

void TubeRenderer::Prepare(const Camera&) {
  if (_shownVersion == _spline->Version() && _shownRadius == radius && _shownSides == sides) return;
  _shownVersion = _spline->Version();
  _shownRadius = radius;
  _shownSides = sides;
  BuildTube(_spline->Samples(), radius, sides, hasEnds && !_spline->IsClosed(), _tube);
  if (patternLength <= 0) return;
  float fitting = std::max(std::round(_spline->Length() / patternLength), 1.f);
  if (fitting > 1.7f * patternRepeats || fitting < 0.6f * patternRepeats) patternRepeats = fitting;
}

void PiecesRenderer::SetSpline(const Ref<Spline>& spline) {
  if (_spline == spline) return;
  _spline = spline;
  _shownVersion = -1;
}
void PiecesRenderer::SetChannels(std::vector<Channel> channels) {
  _channels = std::move(channels);
  _shownVersion = -1;
}
void PiecesRenderer::SetOffset(const Vector2& offset) {
  if (Change(_offset, offset)) _shownVersion = -1;
}

Bounds PiecesRenderer::WorldBounds() const {
  return BoundsAround(*_spline, 0.3f);
}

void PiecesRenderer::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("spline, channels, offset", {_spline, _channels, _offset});
  Renderer::VisitFields(visitor);
  _shownVersion = -1;
}

/// A mesh lies along its z axis. `start` and `room` are what it gets of the line.
static void AddPiece(const Spline& spline, const PiecesRenderer::Channel& channel, const Mesh& piece,
                     const Vector2& offset, float start, float room, Mesh& into) {
  auto first = into.vertices.size();
  auto& bounds = piece.Bounds();
  float depth = std::max(bounds.extents.z * 2, 1e-6f), length = std::max(spline.Length(), 1e-6f);
  bool bends = channel.fit == PiecesRenderer::Fit::Extrude;
  std::size_t from = 0;
  auto middle = spline.AtDistance(start + room / 2, from);
  auto size = channel.meshScale * channel.scale;
  for (auto vertex : piece.vertices) {
    auto place = (vertex.position - Vector3(0, 0, bounds.center.z)) * size;
    auto along = start + room / 2 + (bends ? place.z / (depth * size.z) * room * channel.scale.z : 0);
    auto sample = bends ? spline.AtDistance(along, from) : middle;
    auto turn = [&](const Vector3& v) {
      return sample.right * v.x + sample.normal * v.y + sample.forward * v.z;
    };
    vertex.position =
        sample.position + turn({(place.x + offset.x) * sample.size, (place.y + offset.y) * sample.size,
                                bends ? 0 : place.z * sample.size});
    vertex.normal = Normalized(turn(vertex.normal / size));
    vertex.uv.x = along / length;
    into.vertices.push_back(vertex);
  }
  for (auto index : piece.indices) into.indices.push_back(static_cast<std::uint16_t>(first + index));
}

void PiecesRenderer::Prepare(const Camera&) {
  if (_shownVersion == _spline->Version()) return;
  _shownVersion = _spline->Version();
  _pieces.Clear();
  float length = _spline->Length();
  Random chance;
  chance.Seed(1);  // the same ones in each frame
  for (auto& channel : _channels) {
    if (channel.meshes.empty() || length <= 0) continue;
    float turn = 0;  // what all meshes need, one after the other
    auto roomOf = [&](const Mesh& mesh) {
      return std::max(mesh.Bounds().extents.z * 2 * channel.meshScale.z * channel.spacing, 1e-3f);
    };
    for (auto& mesh : channel.meshes) turn += roomOf(*mesh);
    auto perTurn = static_cast<float>(channel.meshes.size());
    float turns = std::clamp(std::round(length / turn), 1.f, 1e4f);
    int count = channel.hasAutoCount ? static_cast<int>(turns * perTurn) : channel.count;
    float stretch = length / (turn * static_cast<float>(count) / perTurn), start = 0;
    for (int i = 0; i < count; ++i) {
      auto& meshes = channel.meshes;
      auto& own = meshes[static_cast<std::size_t>(i) % meshes.size()];
      auto& piece = channel.isRandom ? chance.Pick(meshes) : own;
      float room = roomOf(*own) * stretch;
      if (_pieces.vertices.size() + piece->vertices.size() > Mesh::MostVertices) break;
      AddPiece(*_spline, channel, *piece, channel.offset + _offset, start, room, _pieces);
      start += room;
    }
  }
  _pieces.Changed();
}

static const NamedComponent<Spline> spline("Spline");
static const NamedComponent<TubeRenderer> tube("TubeRenderer");
static const NamedComponent<PiecesRenderer> pieces("PiecesRenderer");

}  // namespace Engine
