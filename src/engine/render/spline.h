#pragma once

#include <span>

#include "engine/render/renderer.h"

namespace Engine {

/// A point that a spline runs through. `tangent` and `tangent2` are the ends of its two
/// handles, towards the point before it and the next one; only Bezier splines have any.
struct SplinePoint {
  Vector3 position{0};
  Color color;
  Vector3 normal{0, 1, 0};
  float size = 1;
  Vector3 tangent{0}, tangent2{0};
  bool operator==(const SplinePoint&) const = default;
  FIELDS(position, color, normal, size, tangent, tangent2)
};

NAMED_ENUM(SplineType, CatmullRom, BSpline, Bezier, Linear)

/// A place on a spline.
struct SplineSample {
  Vector3 position{0};
  Vector3 forward{0, 0, 1};  // along it
  Vector3 normal{0, 1, 0};   // across it, as its points say
  Vector3 right{1, 0, 0};
  float size = 1;
  Color color;
  float along = 0;  // its length up to here
};

/// A smooth line through points. What follows it, asks for its samples. All its places are in the world,
/// unless it is local: then they are as its object sees them, and move with it.
class Spline : public Component {
 public:
  bool isLocal = false;
  Matrix ToWorld() const { return isLocal ? Object().transform.ToWorld() : Matrix(1); }

  const std::vector<SplinePoint>& Points() const { return _points; }
  void SetPoints(std::span<const SplinePoint> points);
  void SetPoint(int index, const SplinePoint& point);

  SplineType Type() const { return _type; }
  void SetType(SplineType type);
  /// From the last point back to the first, unless that is the same place.
  bool IsClosed() const { return _isClosed; }
  void SetClosed(bool isClosed);
  /// Steps between two points.
  void SetSampleRate(int rate);
  /// Leaves out samples where it runs straight. Otherwise they lie at equal steps between two points.
  void SetOptimised(bool isOptimised);

  /// It does this by itself when somebody asks for anything below, so there is rarely a reason to call it.
  void RebuildImmediately() const;

  // Places run from 0 to 1 at constant speed.
  float Length(float from = 0, float to = 1) const;
  Vector3 PositionAt(float place) const { return At(place).position; }
  SplineSample At(float place) const;
  float Nearest(const Vector3& point) const;
  /// At a distance from its start. When you walk along it, pass the same `from` each time, at first 0: that
  /// is quicker.
  SplineSample AtDistance(float distance, std::size_t& from) const;

  std::span<const SplineSample> Samples() const;
  int Version() const { return _version; }

  void VisitFields(FieldVisitor& visitor);

 private:
  void Touch();

  std::vector<SplinePoint> _points;
  SplineType _type = SplineType::CatmullRom;
  bool _isClosed = false, _isOptimised = false;
  int _sampleRate = 10;
  int _version = 0;
  mutable bool _isStale = true;
  mutable std::vector<SplineSample> _samples;  // of a closed one, the first again at the end
};

/// uv.x runs from 0 to 1 along it, uv.y round it. With ends, a half ball closes each of them.
void BuildTube(std::span<const SplineSample> samples, float radius, int sides, bool hasEnds, Mesh& mesh);

/// A tube along a spline. uv.x runs from 0 to 1 along it, uv.y round it.
class TubeRenderer : public Renderer {
 public:
  void SetSpline(const Ref<Spline>& spline);
  float radius = 0.15f;  // times the size of the spline's points
  int sides = 8;
  bool hasEnds = true;  // round ones, unless the spline is closed
  /// Of one pattern along it. The tube has as many as fit and keeps them when it is stretched, until they
  /// look wrong. 0 leaves `patternRepeats` alone.
  float patternLength = 0;
  Bounds WorldBounds() const override;

  void VisitFields(FieldVisitor& visitor);

 protected:
  void Prepare(const Camera& camera) override;
  const Mesh* DrawnMesh() const override { return &_tube; }
  const char* PlainShader() const override { return "toon"; }
  Matrix DrawnMatrix() const override { return _spline->ToWorld(); }

 private:
  Ref<Spline> _spline;
  Mesh _tube;
  int _shownVersion = -1;
  float _shownRadius = 0;
  int _shownSides = 0;
};

/// Pieces keep their shape, or bend with the line.
NAMED_ENUM(PieceFit, Place, Extrude)

/// Copies of meshes one behind the other along a spline, bent with it.
class PiecesRenderer : public Renderer {
 public:
  using Fit = PieceFit;
  struct Channel {
    std::string name;
    std::vector<Shared<Mesh>> meshes;  // by turns
    Vector3 meshScale{1};              // of each mesh, before it is placed
    Fit fit = Fit::Extrude;
    bool hasAutoCount = true;  // as many whole turns of all meshes as fit
    float spacing = 1;         // of its own length, that a mesh gets then: links of a chain get less
    int count = 1;
    bool isRandom = false;  // their order
    Vector3 scale{1};       // of each one in its place
    Vector2 offset{0};      // to the right and along the normal
    FIELDS(name, meshes, meshScale, fit, hasAutoCount, spacing, count, isRandom, scale, offset)
  };

  void SetChannels(std::vector<Channel> channels);
  void SetSpline(const Ref<Spline>& spline);
  /// Of all, to the right and along the normal.
  void SetOffset(const Vector2& offset);
  const Vector2& Offset() const { return _offset; }
  Bounds WorldBounds() const override;

  void VisitFields(FieldVisitor& visitor);

 protected:
  void Prepare(const Camera& camera) override;
  const Mesh* DrawnMesh() const override { return &_pieces; }
  const char* PlainShader() const override { return "toon"; }
  Matrix DrawnMatrix() const override { return _spline->ToWorld(); }

 private:
  Ref<Spline> _spline;
  std::vector<Channel> _channels;
  Vector2 _offset{0};
  Mesh _pieces;
  int _shownVersion = -1;
};

}  // namespace Engine
