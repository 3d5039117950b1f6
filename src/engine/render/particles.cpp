/*
 * Lets particles be born, and draws them as quads. `Play` sets the clock, `Emit` drops the dead
 * and calls `Add` for bursts and for the steady rate, and `Add` fixes all that chance decides
 * about a particle. `Prepare` moves nothing: it works out each place, size and colour from the age
 * and fills `_quads`. These are already in world coordinates, which is why `DrawnMatrix` is the
 * identity.
 */
#include "engine/render/particles.h"

#include "engine/core/frame_loop.h"
#include "engine/core/random.h"
#include "engine/render/camera.h"

namespace Engine {

/// Its own source, so that effects never change the course of a seeded game.
static Random& Chance() {
  // Seeded on the first call and shared by all systems, so what one draws changes what the next
  // one gets.
  static Random random = [] {
    Random seeded;
    seeded.Seed(1);
    return seeded;
  }();
  return random;
}
static float Pick(const Range& range) {
  return Chance().Float(range.from, range.to);
}

void Visit(FieldVisitor& visitor, Range& range) {
  visitor.Link(&range, [](DataReader& reader, void* link) {
    auto& range = *static_cast<Range*>(link);
    auto* data = reader.Given();
    // Without data the range keeps the values it has.
    if (!data) return;
    Vector2 both(range.from, range.to);
    float one = 0;
    bool isPair = data->kind == Data::Kind::List;
    isPair ? reader.Read(*data, both) : reader.Read(*data, one);
    // A single 3 becomes the range from 3 to 3.
    range = isPair ? Range{both.x, both.y} : Range{one, one};
  });
}

void ParticleSystem::VisitFields(FieldVisitor& visitor) {
  visitor.Fields("emitter, playsOnEnable, startColor", {_emitter, playsOnEnable, startColor});
  Renderer::VisitFields(visitor);
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  LiveOnes<ParticleSystem>().push_back(this);
  // Others aren't started from here, as each system follows its own `playsOnEnable`.
  if (playsOnEnable) Play(false);
}
void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  std::erase(LiveOnes<ParticleSystem>(), this);
  Stop(false, true);
}

void ParticleSystem::SetColorOverLife(const Gradient& colors) {
  _colorOverLife = colors;
}

void ParticleSystem::Play(bool withChildren) {
  _isEmitting = true;
  // With a delay this lies in the future, and `Emit` bears nothing until then. Particles still
  // flying from an earlier play stay.
  _started = _emittedUntil = FrameLoop::Get().Now() + _emitter->delay;
  _rounds = 0;
  _lastPlace = Object().transform.Position();
  if (!withChildren) return;
  for (auto* system : Object().All<ParticleSystem>())
    if (system != this) system->Play(false);
}

void ParticleSystem::Stop(bool withChildren, bool clears) {
  _isEmitting = false;
  if (clears) _particles.clear();
  if (!withChildren) return;
  for (auto* system : Object().All<ParticleSystem>())
    if (system != this) system->Stop(false, clears);
}

bool ParticleSystem::IsPlaying() const {
  return IsLive() && (_isEmitting || !_particles.empty());
}

void ParticleSystem::Emit(double now) {
  std::erase_if(_particles, [now](auto& particle) { return now >= particle.born + particle.lifetime; });
  auto place = Object().transform.Position();
  // Kept up even while nothing is emitted, or the first births after a delay would be strewn along
  // the whole way moved meanwhile.
  auto from = std::exchange(_lastPlace, place);
  if (!_isEmitting || now < _started) return;

  auto& emitter = *_emitter;
  double duration = std::max(emitter.duration, 0.01f);  // or one frame would have rounds without end
  double end = emitter.isLooping ? now : std::min(now, _started + duration);
  // Rounds due by now, so that a long frame catches up on its bursts: 5 seconds into rounds of 2
  // gives 3.
  auto rounds = emitter.isLooping ? static_cast<int>((now - _started) / duration) + 1 : 1;
  for (; _rounds < rounds; ++_rounds)
    for (int i = 0; i < std::min(emitter.burst, emitter.most); ++i) Add(place, now);
  if (emitter.rate > 0) {
    double last = _emittedUntil, step = 1 / std::min(emitter.rate, 1e5f);
    // Births keep their own times within the frame. With rate 10, last 1.0 and now 1.25, they come
    // at 1.1 and 1.2, at 0.4 and 0.8 of the way; the remaining 0.05 counts towards the next frame.
    // Time moves on even when `Add` finds no room, so no backlog builds up.
    for (; _emittedUntil + step <= end; _emittedUntil += step) {
      float t = now > last ? static_cast<float>((_emittedUntil + step - last) / (now - last)) : 1;
      Add(glm::mix(from, place, t), _emittedUntil + step);
    }
  }
  // After the births above, so that a frame reaching past the end still gives those due before it.
  if (!emitter.isLooping && now >= _started + duration) _isEmitting = false;
}

void ParticleSystem::Add(const Vector3& place, double born) {
  auto& emitter = *_emitter;
  if (std::ssize(_particles) >= emitter.most) return;
  auto& chance = Chance();
  Vector3 offset(0), direction = chance.OnUnitSphere();
  switch (emitter.shape) {
    case EmitterShape::Point:
      break;
    case EmitterShape::Sphere:
      // The cube root spreads them evenly through the volume: an eighth of it lies within half the
      // radius, and 0.125 gives 0.5.
      offset = direction * emitter.size.x * std::cbrt(chance.Float());
      break;
    case EmitterShape::Circle:
      offset = Vector3(chance.InsideUnitCircle() * emitter.size.x, 0);
      direction = Normalized(offset);
      break;
    case EmitterShape::Cone: {
      auto across = chance.InsideUnitCircle();
      offset = Vector3(across * emitter.size.x, 0);
      // Place and direction share `across`: at the rim a particle leaves at the full angle, in the
      // middle straight ahead.
      direction = Normalized(Vector3(across * std::tan(glm::radians(emitter.angle)), 1));
      break;
    }
    case EmitterShape::Box:
      offset = emitter.size *
               Vector3(chance.Float(-0.5f, 0.5f), chance.Float(-0.5f, 0.5f), chance.Float(-0.5f, 0.5f));
      direction = {0, 0, 1};
      break;
  }
  auto color = startColor.At(chance.Float());
  if (!emitter.colors.empty()) {
    auto& chosen = chance.Pick(emitter.colors);
    color = {color.r * chosen.r, color.g * chosen.g, color.b * chosen.b, color.a * chosen.a};
  }
  // The lifetime stays above 0 because `Prepare` divides by it.
  Particle particle{offset,
                    direction * Pick(emitter.speed),
                    Pick(emitter.startRotation),
                    Pick(emitter.spin),
                    Pick(emitter.tumbling),
                    Pick(emitter.startSize),
                    color,
                    born,
                    std::max(Pick(emitter.lifetime), 1e-3f)};
  // Turned into world coordinates once, at birth. The 0 in the vector leaves out the emitter's
  // position, since `place` already holds the one for that moment. Other particles stay in the
  // emitter's coordinates and follow it through `toWorld` in `Prepare`.
  if (emitter.isInWorld) {
    auto& transform = Object().transform;
    auto rotation = transform.Rotation();
    float scale = transform.Scale().x;
    particle.position = place + Vector3(transform.ToWorld() * Vector4(offset, 0));
    particle.velocity = rotation * (particle.velocity * scale);
    particle.size *= scale;
  }
  _particles.push_back(particle);
}

/// A particle's place follows from its age alone, so they needn't be moved while they aren't drawn.
void ParticleSystem::Prepare(const Camera& camera) {
  auto& emitter = *_emitter;
  auto& colors = _colorOverLife ? *_colorOverLife : emitter.colorOverLife;
  double now = FrameLoop::Get().Now();
  auto view = (emitter.liesFlat ? Object() : camera.Object()).transform.Rotation();
  Vector3 right = view * Vector3(1, 0, 0), up = view * Vector3(0, 1, 0), toViewer = view * Vector3(0, 0, -1);
  auto toWorld = emitter.isInWorld ? Matrix(1) : Object().transform.ToWorld();
  float scale = emitter.isInWorld ? 1 : glm::length(Vector3(toWorld[0]));

  _quads.Clear();
  for (auto& particle : _particles) {
    auto age = static_cast<float>(now - particle.born), life = age / particle.lifetime;
    // `Emit` removes the dead only when it runs, so some may still be here.
    if (age < 0 || life >= 1) continue;
    // Speed fades as exp(-drag * age), and these are its integrals, for the starting speed and for
    // gravity. With drag 2 at age 1 they are about 0.43 and 0.28, without drag 1 and 0.5.
    float slowed = emitter.drag > 0 ? (1 - std::exp(-emitter.drag * age)) / emitter.drag : age;
    float fallen = emitter.drag > 0 ? (age - slowed) / emitter.drag : age * age / 2;
    Vector3 position =
        toWorld * Vector4(particle.position + particle.velocity * slowed + emitter.gravity * fallen, 1);

    // Half the size, as `x` and `y` reach from the middle to the edges.
    float size =
        particle.size * scale * (emitter.sizeOverLife.IsEmpty() ? 1 : emitter.sizeOverLife.At(life)) / 2;
    float angle = glm::radians(particle.rotation + particle.spin * age);
    Vector3 x = (right * std::cos(angle) + up * std::sin(angle)) * size;
    Vector3 y = (up * std::cos(angle) - right * std::sin(angle)) * size;
    float light = 1;
    if (particle.tumbling != 0) {
      // Turning over is shown by squeezing the height. With tumbling 0.5 and no rotation, it is
      // edge-on at age 0.5 and upside down, showing its back, at age 1.
      float side = std::cos(6.2832f * (particle.tumbling * age + particle.rotation / 360));
      y *= side;
      light = side > 0 ? 1 : 0.8f;  // its back is darker
    }
    if (emitter.stretch > 0) {
      // The speed at this age; 1 - drag * slowed equals exp(-drag * age).
      auto velocity = particle.velocity * (1 - emitter.drag * slowed) + emitter.gravity * slowed;
      auto way = Vector3(toWorld * Vector4(velocity, 0));
      // Without its part towards the viewer, the way lies in the plane of the quad.
      way -= toViewer * glm::dot(way, toViewer);
      if (auto along = Normalized(way); along != Vector3(0)) {
        // Replaces the rotation above. Each half grows by half the stretch: speed 4 and stretch
        // 0.1 add 0.4 to the whole length.
        y = along * size + way * emitter.stretch * 0.5f;
        x = glm::cross(along, toViewer) * size;
      }
    }
    auto tint = colors.At(life);
    auto& color = particle.color;
    auto packed = PackColor(
        {color.r * tint.r * light, color.g * tint.g * light, color.b * tint.b * light, color.a * tint.a});
    _quads.AddQuad({position - x - y, toViewer, {0, 1}, packed}, {position + x - y, toViewer, {1, 1}, packed},
                   {position - x + y, toViewer, {0, 0}, packed},
                   {position + x + y, toViewer, {1, 0}, packed});
  }
  _quads.Changed();
}

static const NamedComponent<ParticleSystem> particles("ParticleSystem");

}  // namespace Engine
