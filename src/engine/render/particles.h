#pragma once

#include "engine/render/renderer.h"

namespace Engine {

NAMED_ENUM(EmitterShape, Point, Sphere, Circle, Cone, Box)

/// A range, from which each particle gets a random value. In data one number, or `[0.5, 1]`.
struct Range {
  float from = 0, to = 0;
};
void Visit(FieldVisitor& visitor, Range& range);

/// How particles start, move and end.
struct Emitter {
  float duration = 1;
  bool isLooping = false;
  float delay = 0;
  float rate = 0;  // a second
  int burst = 10;  // at the start of each round
  int most = 200;  // at a time

  EmitterShape shape = EmitterShape::Sphere;
  Vector3 size{0.1f};  // of a sphere or circle its radius is x
  float angle = 25;    // of the cone round the forward axis

  Range lifetime{0.5f, 1}, speed{1, 2}, startSize{0.1f, 0.2f}, startRotation,
      spin;  // degrees, degrees a second
  Vector3 gravity{0};
  float drag = 0;             // the part of its speed that it loses in a second, about
  std::vector<Color> colors;  // one by chance; none is white
  Gradient colorOverLife;
  Curve sizeOverLife;     // times its size; empty is 1
  float stretch = 0;      // along its way, in seconds of its speed
  Range tumbling;         // how often a second it turns over, as paper does
  bool isInWorld = true;  // stays where it was born when the emitter moves on
  bool liesFlat = false;  // across the emitter's forward axis; else it faces the viewer

  FIELDS(duration, isLooping, delay, rate, burst, most, shape, size, angle, lifetime, speed, startSize,
         startRotation, spin, gravity, drag, colors, colorOverLife, sizeOverLife, stretch, tumbling,
         isInWorld, liesFlat)
};

/// Small pictures that fly. They cost next to nothing while nobody draws them.
class ParticleSystem : public Renderer {
 public:
  bool playsOnEnable = true;

  /// From the start.
  void Play(bool withChildren = true);
  /// No new ones; those that fly end their life, unless they are cleared.
  void Stop(bool withChildren = true, bool clears = false);
  /// Until the last particle has gone.
  bool IsPlaying() const;

  /// Times the colours of the emitter: for particles born from now on.
  Gradient startColor;
  void SetStartColor(const Color& color) { startColor = Gradient(color, color); }
  const Emitter& GetEmitter() const { return *_emitter; }
  void SetColorOverLife(const Gradient& colors);

  void VisitFields(FieldVisitor& visitor);

 protected:
  friend void AdvanceEffects();
  void Emit(double now);
  void Prepare(const Camera& camera) override;
  const Mesh* DrawnMesh() const override { return &_quads; }
  Matrix DrawnMatrix() const override { return Matrix(1); }
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct Particle {
    Vector3 position, velocity;
    float rotation, spin, tumbling, size;
    Color color;
    double born;
    float lifetime;
  };

  Asset<Emitter> _emitter;
  std::optional<Gradient> _colorOverLife;
  void Add(const Vector3& place, double born);

  std::vector<Particle> _particles;
  bool _isEmitting = false;
  double _started = 0, _emittedUntil = 0;
  int _rounds = 0;  // whose burst has been
  Vector3 _lastPlace{0};
  Mesh _quads;
};

/// Lets particles be born and trails grow: once a frame, after everything has moved.
void AdvanceEffects();

}  // namespace Engine
