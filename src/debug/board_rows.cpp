/*
 * Adds rows that try things out on the running board: a swinging ring of springs, a watch on the
 * middle of the screen, a count of crossings, a squeezed band, camera moves and slow frames. The
 * rows are static objects whose functions build a page; the callbacks handed over there do the
 * work when a row is read or used. Rows about bands reach the game through Played(), those about
 * the camera through CameraRig(). What goes on after a press is held in springs, detector and
 * slow, and whether these hold something is also what their switches show.
 */
#include <thread>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/render/spline.h"
#include "engine/tween/tween.h"
#include "puzzle/band/lines.h"
#include "puzzle/level/game.h"
#include "services/debug/rows.h"
#include "stage/camera/camera.h"
#include "stage/camera/step_rule.h"
#include "stage/environment/environment.h"
#include "toolkit/geometry.h"

// What developers try out on the board that is played, be it today's or the older game's.

namespace Vadirivu::Debug {

using VodavaVozazu::Rubber::Physics::Line;

/// Ties the bodies below it to a ring, each to the next.
class SpringRing final : public Engine::Component {
 public:
  FIELDS(strength, damping)

 private:
  void OnCreate() override {
    auto bodies = Object().All<Engine::Body>();
    if (bodies.size() < 2) return Engine::LogError("A ring takes two parts or more");
    // The modulo closes the ring: with 4 bodies the last spring goes from body 3 to body 0. With 2
    // bodies both springs join the same pair, which is then pulled twice as hard. The distance at
    // creation becomes the length at rest, so the ring keeps the form it was placed in.
    for (std::size_t i = 0; i < bodies.size(); ++i) {
      Ref<Engine::Body> one = *bodies[i], next = *bodies[(i + 1) % bodies.size()];
      _springs.push_back({one, next, glm::distance(PlaceOf(*one), PlaceOf(*next))});
    }
    Engine::Physics::Stepping().Subscribe(Token(), [this](float) {
      // The push comes with the first physics step and is given to one body alone; the springs
      // carry it on to the others.
      if (!std::exchange(_isStruck, true)) _springs[0].one->SetVelocity({0, 6, 0});
      for (auto& spring : _springs) Pull(spring);
    });
  }

  struct Spring {
    Ref<Engine::Body> one, other;
    float length;
  };
  static Vector3 PlaceOf(const Engine::Body& body) { return body.Object().transform.Position(); }
  // Stretch and drift both act along the line between the two ends. A spring of length 1 drawn out
  // to 1.1 pulls with 0.1 * 60 = 6 while the ends are at rest to each other. Ends that move apart
  // make drift positive and the pull stronger, ends that come together weaken it, and so the
  // swinging dies down.
  void Pull(const Spring& spring) const {
    Vector3 way = PlaceOf(*spring.other) - PlaceOf(*spring.one), along = Engine::Normalized(way);
    float drift = glm::dot(spring.other->Velocity() - spring.one->Velocity(), along);
    Vector3 force = along * ((glm::length(way) - spring.length) * strength + drift * damping);
    // Equal and opposite forces: a spring alone cannot set the ring as a whole in motion.
    spring.one->AddForce(force);
    spring.other->AddForce(-force);
  }

  float strength = 60, damping = 1;
  std::vector<Spring> _springs;
  bool _isStruck = false;  // so that one sees it swing
};
static const NamedComponent<SpringRing> springRing("Debug.SpringRing");

namespace {

/// A spline goes from one form to another, once, and back to what it follows.
class Morph {
 public:
  explicit Morph(Engine::Spline& spline) : _spline(spline) {}
  void SaveFrom() { _from = _spline->Points(); }
  void SaveTo() { _to = _spline->Points(); }
  // The step function holds a copy of the whole Morph, so the tween may outlive the object on
  // which Play() was called, as it does in Squeeze(). Both forms must have been saved before.
  Engine::Tween Play(float seconds, Engine::Ease ease) const {
    return Engine::TweenFrom(0, 1, seconds,
                             [*this](float part) {
                               // The number of points is that of the first form. Where the second
                               // has fewer, the points beyond its end stay as they were.
                               auto points = _from;
                               for (std::size_t i = 0; i < std::min(points.size(), _to.size()); ++i) {
                                 points[i].position = glm::mix(_from[i].position, _to[i].position, part);
                                 points[i].tangent = glm::mix(_from[i].tangent, _to[i].tangent, part);
                                 points[i].tangent2 = glm::mix(_from[i].tangent2, _to[i].tangent2, part);
                               }
                               _spline->SetPoints(points);
                             })
        .SetEase(ease)
        .SetTarget(*_spline);
  }

 private:
  Ref<Engine::Spline> _spline;
  std::vector<Engine::SplinePoint> _from, _to;
};

/// To half its size, and it springs back.
void Squeeze(VodavaVozazu::Rubber::IProcessor& band) {
  // Takes the first spline below the band. A spline without points is left alone, which also keeps
  // the mean below from dividing by zero.
  auto splines = band.Object().All<Engine::Spline>();
  if (splines.empty() || splines[0]->Points().empty()) return;
  auto& spline = *splines[0];
  Morph morph(spline);
  morph.SaveFrom();
  auto own = spline.Points(), small = own;
  Vector3 middle(0);
  // The middle is the mean of the points. A point 2 away from it ends up 1 away, and the tangents
  // are drawn toward the same middle, so the form stays alike.
  for (auto& point : own) middle += point.position / static_cast<float>(own.size());
  for (auto& point : small)
    for (auto* place : {&point.position, &point.tangent, &point.tangent2})
      *place = glm::mix(middle, *place, 0.5f);
  // SaveTo() reads from the spline itself, so the small form is set for a moment, saved, and
  // replaced by the band's own before the tween starts.
  spline.SetPoints(small);
  morph.SaveTo();
  spline.SetPoints(own);
  // OutBack runs a little past 1 before it settles, so the band gets slightly smaller than half on
  // the way. At the end Refresh() gives the spline back to the band's view.
  morph.Play(0.6f, Engine::Ease::OutBack).OnComplete([&band] { band.view->spline->Refresh(); });
}

const VodavaVozazu::Gameplay::IProcessor& Played() {
  return *VodavaVozazu::Puzzle().gameplay;
}

int CountCrossings() {
  int count = 0;
  auto lines = VodavaVozazu::Rubber::Physics::Lines();
  // With j below i each pair of lines is tested once: 4 lines make 6 tests. Lines with the same ID
  // are passed over. Two bands that cross at two places count as 2.
  for (std::size_t i = 0; i < lines.size(); ++i)
    for (std::size_t j = 0; j < i; ++j) {
      Vector2 place;
      count += lines[i]->GetID() != lines[j]->GetID() &&
               LineToLine(lines[i]->from, lines[i]->to, lines[j]->from, lines[j]->to, place);
    }
  return count;
}

/// Logs when a band comes to the middle of the screen.
Task<> Detect(CancellationToken token) {
  // Only the change from away to there is logged, not each frame of a band that stays. As wasThere
  // starts as false, a band that is in the middle already when the switch is turned on is told at
  // once. The loop has no end of its own; the token ends it.
  for (bool wasThere = false;;) {
    bool isThere = VodavaVozazu::Rubber::Physics::FindLine(Vector2(0), Line::radius) != nullptr;
    if (isThere && !wasThere) Engine::LogInfo("LOSE");
    wasThere = isThere;
    co_await NextFrame(token);
  }
}
std::optional<CancellationSource> detector;

Ref<SceneObject> springs;

const Rows trials("Tools", [](Page& page) {
  page.Switch(
      "Ring of springs", [] { return static_cast<bool>(springs); },
      [](bool isOn) {
        // The former ring goes first, so that the switch has no more than one on the board.
        if (springs) springs->Destroy();
        springs = {};
        if (isOn) springs = Template<>("debug/springs.json").Clone(Played().Object());
      });
  page.Switch(
      "Tell of bands in the middle", [] { return detector.has_value(); },
      [](bool isOn) {
        detector.reset();
        if (isOn) Detect(detector.emplace().Token()).Forget();
      });
  page.Fact("Crossings of bands", [] { return std::to_string(CountCrossings()); });
  page.Button("Squeeze a band", [] {
    // Takes the first band with two or more active points and stops there. If there is none, the
    // button does nothing.
    for (auto& band : Played().level->rubbers)
      if (band->path->GetActivePointsCount() > 1) return Squeeze(*band);
  });
});

// How it is seen

/// Swings toward the first pin, and back.
void LookCloser() {
  auto& pins = Played().level->pins;
  if (pins.empty()) return;
  auto& eye = *CameraRig().main->EngineCamera();
  constexpr float there = 0.2f, back = 0.9f, nearer = 0.85f;
  // Without its x part the way has no sideways share; it is then brought to a length of 0.4,
  // however far off the pin is.
  auto way = Engine::Normalized(pins.front()->root->Position() * Vector3(0, 1, 1)) * 0.4f;
  auto& shaken = eye.Object().transform;
  auto place = shaken.LocalPosition();
  // The target is worked out in world space but LocalMoveTo() takes a place relative to the
  // parent, hence the conversion.
  auto aside = shaken.Object().Parent()->transform.PointFromWorld(shaken.Position() + way);
  float width = eye.fieldOfView;
  // Each Join runs along with the Append before it: 0.2 s there, 0.9 s back. A field of view of 60
  // goes to 51 and returns to 60. Unscaled time lets it run even while the game's time stands
  // still.
  Engine::Sequence::New()
      .Append(TweenTo(eye, &Engine::Camera::fieldOfView, width * nearer, there))
      .Join(LocalMoveTo(shaken, aside, there))
      .Append(TweenTo(eye, &Engine::Camera::fieldOfView, width, back))
      .Join(LocalMoveTo(shaken, place, back))
      .SetUnscaled();
}

const Rows looks("View", [](Page& page) {
  page.Button("Next background", [] {
    auto& shown = *SharedData::DI().Resolve<Sprocklet::Environment::IProcessor>().background;
    constexpr int all = 7;
    // Presets are numbered from 1: 3 is followed by 4, and 7 % 7 + 1 leads back to 1.
    shown.SetPreset(shown.PresetID() % all + 1);
  });
  page.Button("Look closer", LookCloser);
});

/// How the player scrolls and zooms big levels, until the next start of the game.
const Rows travels("Camera", [](Page& page) {
  // The row refers to the camera's own value, so a change counts at once. What is typed is brought
  // into the range: 50 for the speed of moving becomes 3.
  auto add = [&page](const char* name, float& value, float least, float most) {
    page.Number(
        name, [&value] { return value; },
        [&value, least, most](double wanted) {
          value = std::clamp(static_cast<float>(wanted), least, most);
        });
  };
  add("Speed of moving", CameraRig().bounds->scrollSpeed, 0.05f, 3);
  add("Speed of zooming", CameraRig().bounds->zoomSpeed, 0.05f, 20);
  auto* movement = CameraRig().Blender().Movement();
  // Without a movement the page ends after the two speeds.
  if (!movement) return;
  add("Acceleration of the camera", movement->acceleration, 0, 1000);
  add("Top speed of the camera", movement->maxSpeed, 0, 1000);
  add("Softness of the camera", movement->lerpStrength, 0, 1000);
});

// How evenly it runs

const Rows pace("Time", [](Page& page) {
  static std::optional<CancellationSource> slow;
  page.Switch(
      "Slow frames", [] { return slow.has_value(); },
      [](bool isOn) {
        slow.reset();
        if (!isOn) return;
        // The sleep holds up the thread that runs the frame. Its length is drawn anew each time,
        // so frames become uneven and not just slow.
        Engine::EachFrame(Phase::Update, slow.emplace().Token(), [] {
          std::this_thread::sleep_for(std::chrono::milliseconds(Engine::Random::Get().Int(4, 20)));
        });
      });
});

}  // namespace

}  // namespace Vadirivu::Debug
